/*
 * Turns a password, a provider's token or nothing at all into a session row and the tokens that go
 * with it. SignIn counts the try in a transaction of its own, then finds the user id, then begins
 * the session; the tries noted in the Entry are given back in that last step, so a failed sign-in
 * has paid for its try. An access token is checked by signature and time, and CallerOf then reads
 * whether its session still exists. Session rows hold copies of account fields, so a change to an
 * account also has to end its sessions.
 */
#include "backend/core/accounts.h"

#include "backend/core/codes.h"
#include "backend/core/name_rule.h"
#include "backend/core/refusal.h"

namespace BackendParts {

namespace {
// The session lives count from the last Renew, not from the sign-in: a kept session ends after 400
// days without one, another after 2 days.
constexpr int64_t AccessLife = Ticks::Hour, KeptSessionLife = 400 * Ticks::Day, UnkeptSessionLife = 2 * Ticks::Day;
constexpr int64_t NetworkLife = 30 * Ticks::Day;
// MostOwnIds includes the user's own id, so a session has room for 31 others.
constexpr size_t UserIdLength = 28, SecretLength = 43, MostOwnIds = 32, MostHomes = 64;
constexpr size_t LongestAddress = 254, ShortestPassword = 6, LongestPassword = 128;
constexpr std::string_view AccessMark = "access.", ProofMark = "proof.";  // so that neither passes for the other

// Needs something on both sides of the last @: "a@b" passes, "@b" and "a@" are refused. Whatever
// looks an address up through here can therefore end in BadAddress, too.
std::string RowOfAddress(std::string_view address) {
    const size_t at = address.rfind('@');
    // The test for npos has to stay: npos + 1 wraps around to 0, so that an address without any @
    // would pass the other two comparisons.
    Allow(at != address.npos && at > 0 && at + 1 < address.size() && NameRule::Length(address) <= LongestAddress,
          BackendError::BadAddress);
    // Provider identities are hashed into the same group of rows by CheckProvider, with the
    // provider's name in front, and the prefix here keeps addresses apart from them.
    return SideRow::Key(SideRow::SignInNames, Codes::Hash("address:" + NameRule::AddressKey(address)));
}

// Empty where nobody has the address, which the callers take as the sign that there is no account.
std::string OwnerOf(Rows& rows, std::string_view address) { return Values::Text(rows.Get(RowOfAddress(address))); }

// Of a network address
const std::string SignInsOf = "signIns/", NewAccountsOf = "newAccounts/";

std::string CountersOfAccount(const std::string& userId) { return "passwords/" + userId; }
std::string RowOfAccount(const std::string& userId) { return SideRow::Key(SideRow::Accounts, userId); }
// Whoever reads the database finds the hash and can't get a renewal token back from it.
std::string RowOfSession(std::string_view renewalToken) { return SideRow::Key(SideRow::Sessions, Codes::Hash(renewalToken)); }
// Also under the other ids that the session has proven.
std::string RowOfSessionOf(std::string_view userId, const std::string& session) {
    // An index from a user id to sessions, so that ChangeAccount finds them without going through
    // all session rows. AddIdProofs writes it and EndSession removes it.
    return SideRow::Key(SideRow::SessionsOf, userId, session);
}

// Anything but a true counts as not kept, a missing field included.
int64_t LifeOf(const Value& session) { return Values::Child(session, "isKept") == true ? KeptSessionLife : UnkeptSessionLife; }

// Empty until SetPassword has drawn a proofKey for the account.
std::string OwnPartOfKey(Rows& rows, const std::string& userId) {
    rows.Fetch({}, {RowOfAccount(userId)});  // without holding it, since many may ask
    return Values::Text(rows.Get(RowOfAccount(userId)), "proofKey");
}

// Tells later whether an id was proven under the key that is still in force. An id proven before
// the first SetPassword has the mark true; afterwards the account's mark is eight characters of a
// hash, the two differ, and AddIdProofs drops the id.
Value MarkOfKey(Rows& rows, const std::string& userId) {
    const std::string own = OwnPartOfKey(rows, userId);
    return own.empty() ? Value(true) : Value(Codes::Hash(own).substr(0, 8));
}

// So little of a network's hash that millions of addresses share it: it tells nobody where a child lives, and still keeps out
// almost all who guess elsewhere.
std::string MarkOfNetwork(const std::string& hash) { return hash.substr(0, 2); }

// Devices and networks from which an account has signed in
bool IsHome(Rows& rows, const std::string& userId, const std::string& place) {
    return !place.empty() && !rows.Get(SideRow::Key(SideRow::Homes, userId, place)).is_null();
}

// With 64 places remembered, a new one is left out and the sign-in goes on without it, while a
// known one is still written again with its full life.
void RememberHome(Rows& rows, const std::string& userId, const std::string& place, int64_t life) {
    const std::string homes = SideRow::Key(SideRow::Homes, userId);
    const bool hasRoom = IsHome(rows, userId, place) || rows.KeysBelow(homes, MostHomes).size() < MostHomes;
    if (!place.empty() && hasRoom) rows.Put(SideRow::Key(homes, place), true, life);
}

// Both ends are allowed: 6 and 128 pass, 5 and 129 are refused.
void CheckNewPassword(std::string_view password) {
    const size_t length = NameRule::Length(password);
    Allow(length >= ShortestPassword && length <= LongestPassword, BackendError::BadPassword);
}
}  // namespace

// The key is looked for and drawn in one write transaction, so that a second start on the same
// database finds the first one's key. With another key, no access token or id proof given out
// before would verify.
Accounts::Accounts(Transactor& transactor) : m_Transactor(transactor) {
    m_Transactor.Write([this](Visit& visit) {
        Value& key = visit.rows.Edit(std::string(SigningKeyRow));
        if (key.is_null()) key = Codes::Random(SecretLength);
        m_Key = Values::Text(key);
    });
}

// Renewing needs neither a count nor an Entry, since the renewal token is itself the proof. The
// other ways end in BeginSession.
Value Accounts::SignIn(const BackendRequest& request, const Value& proof, const RequestOrigin& origin) {
    const std::string_view way = request.path;
    Value user;
    if (way == SignInWay::Renew) {
        m_Transactor.Write([&](Visit& visit) { user = Renew(visit.rows, Values::Text(proof, "renewalToken"), proof); });
        return user;
    }
    const std::string device = Values::Text(proof, "device");
    // The Entry refers to the proof without copying it, so it must not outlive this call.
    Entry entry{.proof = proof,
                .network = Codes::Hash(origin.networkAddress),
                .device = device.empty() ? "" : Codes::Hash("device:" + device)};
    // A transaction of its own, so that the count stands even if the check after it fails. Without
    // a network address there is nobody to count against.
    if (!origin.networkAddress.empty()) m_Transactor.Write([&](Visit& visit) { CountTry(visit, way, entry); });
    // No account row is written for this id, and by its absence BeginSession knows that the
    // session is anonymous.
    if (way == SignInWay::Anonymous) return BeginSession(Codes::Random(UserIdLength), entry);
    if (way == SignInWay::Create) return BeginSession(Create(entry, request.id), entry);
    return BeginSession(way == SignInWay::Password ? CheckPassword(entry) : CheckProvider(way, entry), entry);
}

// New accounts and sign-ins have separate limits for each network. What is put into entry.spent is
// refunded by BeginSession; the price of a new account is not put there and stays paid.
void Accounts::CountTry(const Visit& visit, std::string_view way, Entry& entry) {
    const BackendLimits& limits = visit.settings.limits;
    const std::string signIns = SignInsOf + entry.network;
    const bool isCreation = way == SignInWay::Create;
    if (isCreation || way == SignInWay::Anonymous) {
        // After a wrong password the game tries to make the account, too.
        if (isCreation && !OwnerOf(visit.rows, Values::Text(entry.proof, "address")).empty()) return;
        Require(visit.Spend(NewAccountsOf + entry.network, limits.newAccounts), BackendError::TooManyTries);
        // Gives back the try that the password sign-in before this one has cost, though this
        // request itself spent none on that counter.
        if (isCreation) entry.spent.insert(signIns);  // the game has asked for it first, which was no guess
    } else if (visit.Spend(signIns, limits.signIns)) {
        entry.spent.insert(signIns);
    } else {  // one who guesses must not lock the whole school out
        // With the network's tries used up, a password still gets through from a device or network
        // mark known to that account. Nothing is noted as spent then, and CheckPassword goes on to
        // count against the account.
        Require(way == SignInWay::Password && IsAtHome(visit.rows, entry), BackendError::TooManyTries);
    }
}

// The signed text is the mark, the session row, the user id and the end, with dots between. In
// "access.S.U.5000" the end is what follows the last dot, and the session is what lies between the
// mark and the next dot, so a session's row name must not contain a dot.
std::string Accounts::SessionOf(const BackendRequest& request) const {
    const auto text = Codes::Verified(request.token, m_Key);
    Allow(text && text->starts_with(AccessMark), BackendError::NoSession);
    const size_t dot = text->rfind('.');
    const bool isFresh = m_Transactor.Settings().now() < Values::Whole(text->substr(dot + 1));
    // The session's row is not read here, so a token can pass although its session has ended.
    // CallerOf finds that out.
    Allow(isFresh || request.operation == EBackendOperation::SignOut, BackendError::TokenExpired);
    return text->substr(AccessMark.size(), text->find('.', AccessMark.size()) - AccessMark.size());
}

// Reads from the back: in "access.S.U.5000" the last dot closes the user id and the dot before it
// opens it, which gives U. An id proof is signed with the same key where the account has no part
// of its own, hence the test of the mark.
std::string Accounts::UserIdIn(std::string_view accessToken) const {
    const std::string text = Codes::Verified(accessToken, m_Key).value_or("");
    if (!text.starts_with(AccessMark)) return "";
    const size_t end = text.rfind('.'), begin = text.rfind('.', end - 1) + 1;
    return text.substr(begin, end - begin);
}

// Reads the session alone, not the account: the administrator's name and the rest are as they were
// when the session began. Own ids count by their presence, and their marks are not compared here.
Caller Accounts::CallerOf(Rows& rows, const std::string& session) {
    const Value& fields = rows.Get(session);
    Allow(!fields.is_null(), BackendError::NoSession);
    Caller caller{.userId = Values::Text(fields, "userId"),
                  .isAnonymous = Values::Child(fields, "isAnonymous") == true,
                  .administratorName = Values::Text(fields, "administrator")};
    for (const auto& id : Values::Children(Values::Child(fields, "ownIds"))) caller.ownIds.emplace_back(id.key());
    return caller;
}

void Accounts::EndSession(Rows& rows, const std::string& session) {
    // A copy, because the row that it comes from is removed below.
    const Value fields = rows.Get(session);
    for (const auto& id : Values::Children(Values::Child(fields, "ownIds"))) rows.Put(RowOfSessionOf(id.key(), session), nullptr);
    rows.Put(session, nullptr);
}

// A new password ends the proofs of all who knew the old one: from then on the account has a part in their key.
std::string Accounts::KeyOfProof(Rows& rows, const std::string& userId) const {
    const std::string own = OwnPartOfKey(rows, userId);
    // The part is mixed in by hashing, so that a single changed field of the account makes its
    // older proofs fail, with no list of ended proofs to keep.
    return own.empty() ? m_Key : Codes::Hash(m_Key + own);
}

// Builds the session's own ids anew: first those it has, as far as their marks still hold, then
// those from the proofs. What is not valid is passed over without an error, so one outdated proof
// doesn't spoil a renewal.
Value Accounts::AddIdProofs(Rows& rows, const std::string& session, const Value& proofs) const {
    const Value fields = rows.Get(session);
    // The marks stay on the server; the answer has just true for an id.
    Values::Object kept, answer;  // each id with the mark of the key that has proven it
    const auto add = [&](const std::string& id, const Value& mark) {
        kept[id] = mark;
        answer[id] = true;
        // The index entry gets the session's life again, so that it doesn't run out before the
        // session does.
        rows.Put(RowOfSessionOf(id, session), true, LifeOf(fields));
    };
    for (const auto& [id, mark] : Values::Children(Values::Child(fields, "ownIds"))) {
        // The session's own user id stays whatever its mark is, because it came from the sign-in
        // and not from a proof.
        if (id == Values::Text(fields, "userId") || mark == MarkOfKey(rows, id)) add(id, mark);
    }
    for (const auto& proof : Values::Children(proofs)) {
        const std::string text = Values::Text(proof.value());
        if (!text.starts_with(ProofMark) || kept.size() >= MostOwnIds) continue;
        // The id has to be taken out before the signature is checked, as the key depends on it:
        // "proof.U.x" gives U. Nothing is added until the whole text has verified with that key.
        const std::string id = text.substr(ProofMark.size(), text.rfind('.') - ProofMark.size());
        if (IsValidBackendKey(id) && Codes::Verified(text, KeyOfProof(rows, id))) add(id, MarkOfKey(rows, id));
    }
    // Replaces the whole list, which is how ids with an outdated mark leave the session.
    rows.Edit(session).at("ownIds") = kept;
    return answer;
}

std::string Accounts::UserIdOf(std::string_view address) {
    std::string userId;
    m_Transactor.Read([&](Visit& visit) { userId = OwnerOf(visit.rows, address); });
    return userId;
}

bool Accounts::SetAdministrator(std::string_view address, const std::string& name) {
    return ChangeAccount(address, {{"administrator", name}});
}

// The new proofKey changes what KeyOfProof gives, so that id proofs of this account from before no
// longer verify. The slow hash is made before the transaction begins.
bool Accounts::SetPassword(std::string_view address, const std::string& password) {
    CheckNewPassword(password);
    return ChangeAccount(address, {{"password", Codes::HashPassword(password, m_Transactor.Settings().hashesCheaply)},
                                   {"proofKey", Codes::Random(SecretLength)}});
}

bool Accounts::IsAtHome(Rows& rows, const Entry& entry) {
    const std::string userId = OwnerOf(rows, Values::Text(entry.proof, "address"));
    return !userId.empty() && (IsHome(rows, userId, MarkOfNetwork(entry.network)) || IsHome(rows, userId, entry.device));
}

// The try is counted before the slow part, so that many at once can't pass the limit, and no row is held meanwhile. A device that
// the account has signed in from before has tries of its own, so that nobody who guesses elsewhere locks its owner out.
std::string Accounts::CheckPassword(Entry& entry) {
    std::string userId;
    m_Transactor.Write([&](Visit& visit) {
        userId = OwnerOf(visit.rows, Values::Text(entry.proof, "address"));
        Allow(!userId.empty(), BackendError::NoUser);
        // Held before the tries, as where the session begins: else two devices at once would wait for each other.
        entry.passwordHash = Values::Text(visit.rows.Get(RowOfAccount(userId)), "password");
        // Devices unknown to the account share the one counter "others", so a guesser gains
        // nothing by naming a new device for each try.
        const std::string device = IsHome(visit.rows, userId, entry.device) ? entry.device : "others";
        const std::string counter = SideRow::Key(CountersOfAccount(userId), device);
        Require(visit.Spend(counter, visit.settings.limits.wrongPasswords), BackendError::TooManyTries);
        entry.spent.insert(counter);
    });
    // Outside the transaction. If it fails, the try stays spent; if it succeeds, BeginSession
    // refunds it.
    Allow(Codes::IsPassword(Values::Text(entry.proof, "password"), entry.passwordHash), BackendError::WrongPassword);
    return userId;
}

// Repeated because its answer was lost, it signs in: or a new pupil would find the own name taken.
std::string Accounts::Create(Entry& entry, const std::string& requestId) {
    const std::string address = Values::Text(entry.proof, "address"), password = Values::Text(entry.proof, "password");
    // Bound to the address as well as the request, and a repeated request still has to show the
    // right password.
    const std::string answered = SideRow::Key(SideRow::Answered, RowOfAddress(address), Codes::Hash(requestId));
    bool isRepeated = false;
    m_Transactor.Read([&](Visit& visit) { isRepeated = !visit.rows.Get(answered).is_null(); });
    if (isRepeated) return CheckPassword(entry);
    // Asked here to spare the slow hash, and again inside the write below, because somebody else
    // may take the address while the hash is being made.
    Allow(UserIdOf(address).empty(), BackendError::AddressInUse);
    CheckNewPassword(password);
    const std::string hash = Codes::HashPassword(password, m_Transactor.Settings().hashesCheaply);
    const std::string userId = Codes::Random(UserIdLength);
    m_Transactor.Write([&](Visit& visit) {
        Allow(OwnerOf(visit.rows, address).empty(), BackendError::AddressInUse);
        visit.rows.Put(RowOfAddress(address), Value(userId));
        visit.rows.Put(RowOfAccount(userId), Values::Object{{"password", hash}});
        // Without a request id nothing is remembered, and a repetition ends in AddressInUse.
        if (!requestId.empty()) visit.rows.Put(answered, true, SideRow::AnswerLife);
    });
    return userId;
}

// The provider's token is checked before the transaction, so no row is held during that. The first
// sign-in of a subject draws a user id and costs the network one of its new accounts; later ones
// find the same id.
std::string Accounts::CheckProvider(std::string_view provider, const Entry& entry) {
    const BackendSettings& settings = m_Transactor.Settings();
    Allow(static_cast<bool>(settings.checkProvider), "this provider is not set up");
    const auto identity = settings.checkProvider({.provider = std::string(provider),
                                                  .token = Values::Text(entry.proof, "token"),
                                                  .rawNonce = Values::Text(entry.proof, "nonce")},
                                                 settings.now());
    Allow(identity && !identity->subject.empty(), "the provider's token is not valid");

    std::string userId;
    m_Transactor.Write([&](Visit& visit) {
        Value& known =
            visit.rows.Edit(SideRow::Key(SideRow::SignInNames, Codes::Hash(std::string(provider) + ":" + identity->subject)));
        if (known.is_null()) {
            Require(visit.Spend(NewAccountsOf + entry.network, settings.limits.newAccounts), BackendError::TooManyTries);
            known = Codes::Random(UserIdLength);
        }
        userId = Values::Text(known);
        // The account row is replaced as a whole at each such sign-in, so it holds the latest
        // display name and nothing else.
        visit.rows.Edit(RowOfAccount(userId)) = Values::Object{{"displayName", identity->displayName}};
    });
    return userId;
}

// An anonymous account is nothing but its session.
Value Accounts::BeginSession(const std::string& userId, const Entry& entry) {
    const Value& proof = entry.proof;
    const std::string renewalToken = Codes::Random(SecretLength);
    Value user;
    // One transaction for the last check, the end of the old session, the new session and the
    // refunds, so that no half of it can remain.
    m_Transactor.Write([&](Visit& visit) {
        const Value& account = visit.rows.Get(RowOfAccount(userId));
        // The hash is empty for the ways that checked no password, and then there is nothing to
        // compare.
        const bool isStillIt = entry.passwordHash.empty() || Values::Text(account, "password") == entry.passwordHash;
        Allow(isStillIt, BackendError::WrongPassword);  // or it was changed while the old one was being checked
        // The device's earlier session ends, even if it was another user's.
        EndSession(visit.rows, RowOfSession(Values::Text(proof, "renewalToken")));
        visit.rows.Put(RowOfSession(renewalToken), Values::Object{{"userId", userId},
                                                                  {"isAnonymous", account.is_null()},
                                                                  {"displayName", Values::Text(account, "displayName")},
                                                                  {"administrator", Values::Text(account, "administrator")},
                                                                  {"isKept", Values::Child(proof, "isKept") == true},
                                                                  {"ownIds", Values::Object{{userId, true}}}});
        user = Renew(visit.rows, renewalToken, proof);
        // Not before here is the sign-in known to be honest.
        for (const std::string& counter : entry.spent) visit.Refund(counter);
        if (account.is_null()) return;
        RememberHome(visit.rows, userId, MarkOfNetwork(entry.network), NetworkLife);
        RememberHome(visit.rows, userId, entry.device, KeptSessionLife);
    });
    return user;
}

// Gives a new access token and extends the session, while the renewal token stays the same.
// BeginSession uses it, too, to make the first answer.
Value Accounts::Renew(Rows& rows, const std::string& renewalToken, const Value& proof) const {
    const std::string session = RowOfSession(renewalToken);
    const Caller caller = CallerOf(rows, session);
    rows.SetLife(session, LifeOf(rows.Get(session)));
    const std::string access =
        std::string(AccessMark) + session + "." + caller.userId + "." + std::to_string(rows.Now() + AccessLife);
    const Value ownIds = AddIdProofs(rows, session, Values::Child(proof, "idProofs"));
    return Values::Object{{"userId", caller.userId},
                          {"isAnonymous", caller.isAnonymous},
                          {"displayName", Values::Text(rows.Get(session), "displayName")},
                          {"ownIds", ownIds},
                          {"accessToken", Codes::Signed(access, m_Key)},
                          {"renewalToken", renewalToken},
                          {"idProof", Codes::Signed(std::string(ProofMark) + caller.userId, KeyOfProof(rows, caller.userId))}};
}

// Whoever is signed in has to show the password again, and other accounts of those devices to prove anew that they had this one.
bool Accounts::ChangeAccount(std::string_view address, const Values::Object& changes) {
    // Finds accounts by their address, so anonymous ones are out of its reach.
    const std::string userId = UserIdOf(address);
    if (userId.empty()) return false;
    m_Transactor.Write([&](Visit& visit) {
        for (const auto& [field, value] : changes) visit.rows.Edit(RowOfAccount(userId)).as_object()[field] = value;
        const std::string tries = SideRow::Key(SideRow::Tries, CountersOfAccount(userId));
        // Clears the counters of wrong passwords, so that an owner who was locked out can sign in
        // at once.
        for (const std::string& device : visit.rows.KeysBelow(tries)) visit.rows.Put(SideRow::Key(tries, device), nullptr);
        for (const std::string& session : visit.rows.KeysBelow(SideRow::Key(SideRow::SessionsOf, userId))) {
            // The user's own sessions end, since they hold copies of the old fields. Sessions of
            // others lose this id right away, as CallerOf doesn't compare marks. The index may
            // also name a session that is gone, which is passed over.
            if (Values::Text(visit.rows.Get(session), "userId") == userId) {
                EndSession(visit.rows, session);
            } else if (!visit.rows.Get(session).is_null()) {
                visit.rows.Edit(session).at("ownIds").as_object().erase(userId);
            }
        }
    });
    return true;
}

}  // namespace BackendParts
