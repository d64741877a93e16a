#include "backend/core/accounts.h"

#include "backend/core/codes.h"
#include "backend/core/name_rule.h"
#include "backend/core/refusal.h"

namespace BackendParts {

namespace {
constexpr int64_t AccessLife = Ticks::Hour, KeptSessionLife = 400 * Ticks::Day, UnkeptSessionLife = 2 * Ticks::Day;
constexpr size_t UserIdLength = 28, SecretLength = 43, MostOwnIds = 32;
constexpr size_t LongestAddress = 254, ShortestPassword = 6, LongestPassword = 128;
constexpr std::string_view AccessMark = "access.", ProofMark = "proof.";  // so that neither passes for the other

std::string RowOfAddress(std::string_view address) {
    const size_t at = address.rfind('@');
    Allow(at != address.npos && at > 0 && at + 1 < address.size() && NameRule::Length(address) <= LongestAddress,
          BackendError::BadAddress);
    return SideRow::Key(SideRow::SignInNames, Codes::Hash("address:" + NameFilter::Lower(address)));
}

// Of a network address
const std::string SignInsOf = "signIns/", NewAccountsOf = "newAccounts/";

std::string CounterOfAccount(const std::string& userId) { return "passwords/" + userId; }
std::string RowOfAccount(const std::string& userId) { return SideRow::Key(SideRow::Accounts, userId); }
std::string RowOfSession(std::string_view renewalToken) { return SideRow::Key(SideRow::Sessions, Codes::Hash(renewalToken)); }

void CheckNewPassword(std::string_view password) {
    const size_t length = NameRule::Length(password);
    Allow(length >= ShortestPassword && length <= LongestPassword, BackendError::BadPassword);
}
}  // namespace

Accounts::Accounts(Transactor& transactor) : m_Transactor(transactor) {
    m_Transactor.Write([this](Visit& visit) {
        Value& key = visit.rows.Edit(std::string(SigningKeyRow));
        if (key.is_null()) key = Codes::Random(SecretLength);
        m_Key = Values::Text(key);
    });
}

Value Accounts::SignIn(const BackendRequest& request, const Value& proof, const RequestOrigin& origin) {
    const std::string_view way = request.path;
    Value user;
    if (way == SignInWay::Renew) {
        m_Transactor.Write([&](Visit& visit) { user = Renew(visit.rows, Values::Text(proof, "renewalToken"), proof); });
        return user;
    }
    const bool makesAccount = way == SignInWay::Anonymous || way == SignInWay::Create;
    const std::string counter = (makesAccount ? NewAccountsOf : SignInsOf) + Codes::Hash(origin.networkAddress);
    if (!origin.networkAddress.empty()) {
        m_Transactor.Write([&](Visit& visit) {
            const BackendLimits& limits = visit.settings.limits;
            Require(visit.Spend(counter, makesAccount ? limits.newAccounts : limits.signIns), BackendError::TooManyTries);
        });
    }
    if (way == SignInWay::Anonymous) return BeginSession(Codes::Random(UserIdLength), proof);
    if (way == SignInWay::Create) return BeginSession(Create(proof, request.id), proof);
    return BeginSession(way == SignInWay::Password ? CheckPassword(proof) : CheckProvider(way, proof, origin), proof, counter);
}

std::string Accounts::SessionOf(const BackendRequest& request) const {
    const auto text = Codes::Verified(request.token, m_Key);
    Allow(text && text->starts_with(AccessMark), BackendError::NoSession);
    const size_t dot = text->rfind('.');
    const bool isFresh = m_Transactor.Settings().now() < Values::Whole(text->substr(dot + 1));
    Allow(isFresh || request.operation == EBackendOperation::SignOut, BackendError::TokenExpired);
    return text->substr(AccessMark.size(), dot - AccessMark.size());
}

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
    const std::string userId = Values::Text(rows.Get(session), "userId");
    if (userId.empty()) return;
    rows.Put(session, nullptr);
    rows.Put(SideRow::Key(SideRow::SessionsOf, userId, session), nullptr);
}

Value Accounts::AddIdProofs(Rows& rows, const std::string& session, const Value& proofs) const {
    Values::Object& ownIds = rows.Edit(session).at("ownIds").as_object();
    for (const auto& proof : Values::Children(proofs)) {
        const auto text = Codes::Verified(Values::Text(proof.value()), m_Key);
        if (text && text->starts_with(ProofMark) && ownIds.size() < MostOwnIds) ownIds[text->substr(ProofMark.size())] = true;
    }
    return ownIds;
}

std::string Accounts::UserIdOf(std::string_view address) {
    std::string userId;
    m_Transactor.Read([&](Visit& visit) { userId = Values::Text(visit.rows.Get(RowOfAddress(address))); });
    return userId;
}

bool Accounts::SetAdministrator(std::string_view address, const std::string& name) {
    return ChangeAccount(address, "administrator", name);
}

bool Accounts::SetPassword(std::string_view address, const std::string& password) {
    CheckNewPassword(password);
    return ChangeAccount(address, "password", Codes::HashPassword(password, m_Transactor.Settings().hashesCheaply));
}

// The try is counted before the slow part, so that many at once can't pass the limit, and no row is held meanwhile. The
// session's beginning gives it back.
std::string Accounts::CheckPassword(const Value& proof) {
    std::string userId, hash;
    m_Transactor.Write([&](Visit& visit) {
        userId = Values::Text(visit.rows.Get(RowOfAddress(Values::Text(proof, "address"))));
        Allow(!userId.empty(), BackendError::NoUser);
        Require(visit.Spend(CounterOfAccount(userId), visit.settings.limits.wrongPasswords), BackendError::TooManyTries);
        hash = Values::Text(visit.rows.Get(RowOfAccount(userId)), "password");
    });
    Allow(Codes::IsPassword(Values::Text(proof, "password"), hash), BackendError::WrongPassword);
    return userId;
}

// Repeated because its answer was lost, it signs in: or a new pupil would find the own name taken.
std::string Accounts::Create(const Value& proof, const std::string& requestId) {
    const std::string address = Values::Text(proof, "address"), password = Values::Text(proof, "password");
    const std::string answered = SideRow::Key(SideRow::Answered, RowOfAddress(address), Codes::Hash(requestId));
    bool isRepeated = false;
    m_Transactor.Read([&](Visit& visit) { isRepeated = !visit.rows.Get(answered).is_null(); });
    if (isRepeated) return CheckPassword(proof);
    Allow(UserIdOf(address).empty(), BackendError::AddressInUse);
    CheckNewPassword(password);
    const std::string hash = Codes::HashPassword(password, m_Transactor.Settings().hashesCheaply);
    const std::string userId = Codes::Random(UserIdLength);
    m_Transactor.Write([&](Visit& visit) {
        Allow(visit.rows.Get(RowOfAddress(address)).is_null(), BackendError::AddressInUse);
        visit.rows.Put(RowOfAddress(address), Value(userId));
        visit.rows.Put(RowOfAccount(userId), Values::Object{{"password", hash}});
        if (!requestId.empty()) visit.rows.Put(answered, true, SideRow::AnswerLife);
    });
    return userId;
}

std::string Accounts::CheckProvider(std::string_view provider, const Value& proof, const RequestOrigin& origin) {
    const BackendSettings& settings = m_Transactor.Settings();
    Allow(static_cast<bool>(settings.checkProvider), "this provider is not set up");
    const auto identity = settings.checkProvider(
        {.provider = std::string(provider), .token = Values::Text(proof, "token"), .rawNonce = Values::Text(proof, "nonce")},
        settings.now());
    Allow(identity && !identity->subject.empty(), "the provider's token is not valid");

    std::string userId;
    m_Transactor.Write([&](Visit& visit) {
        Value& known =
            visit.rows.Edit(SideRow::Key(SideRow::SignInNames, Codes::Hash(std::string(provider) + ":" + identity->subject)));
        if (known.is_null()) {
            Require(visit.Spend(NewAccountsOf + Codes::Hash(origin.networkAddress), settings.limits.newAccounts),
                    BackendError::TooManyTries);
            known = Codes::Random(UserIdLength);
        }
        userId = Values::Text(known);
        visit.rows.Edit(RowOfAccount(userId)) = Values::Object{{"displayName", identity->displayName}};
    });
    return userId;
}

// An anonymous account is nothing but its session.
Value Accounts::BeginSession(const std::string& userId, const Value& proof, const std::string& refunded) {
    const std::string renewalToken = Codes::Random(SecretLength);
    Value user;
    m_Transactor.Write([&](Visit& visit) {
        const Value& account = visit.rows.Get(RowOfAccount(userId));
        EndSession(visit.rows, RowOfSession(Values::Text(proof, "renewalToken")));
        visit.rows.Put(RowOfSession(renewalToken), Values::Object{{"userId", userId},
                                                                  {"isAnonymous", account.is_null()},
                                                                  {"displayName", Values::Text(account, "displayName")},
                                                                  {"administrator", Values::Text(account, "administrator")},
                                                                  {"isKept", Values::Child(proof, "isKept") == true},
                                                                  {"ownIds", Values::Object{{userId, true}}}});
        user = Renew(visit.rows, renewalToken, proof);
        visit.Refund(CounterOfAccount(userId));
        if (!refunded.empty()) visit.Refund(refunded);
    });
    return user;
}

Value Accounts::Renew(Rows& rows, const std::string& renewalToken, const Value& proof) const {
    const std::string session = RowOfSession(renewalToken);
    const Caller caller = CallerOf(rows, session);
    const int64_t life = Values::Child(rows.Get(session), "isKept") == true ? KeptSessionLife : UnkeptSessionLife;
    rows.SetLife(session, life);
    rows.Put(SideRow::Key(SideRow::SessionsOf, caller.userId, session), true, life);
    const std::string access = std::string(AccessMark) + session + "." + std::to_string(rows.Now() + AccessLife);
    const Value ownIds = AddIdProofs(rows, session, Values::Child(proof, "idProofs"));
    return Values::Object{{"userId", caller.userId},
                          {"isAnonymous", caller.isAnonymous},
                          {"displayName", Values::Text(rows.Get(session), "displayName")},
                          {"ownIds", ownIds},
                          {"accessToken", Codes::Signed(access, m_Key)},
                          {"renewalToken", renewalToken},
                          {"idProof", Codes::Signed(std::string(ProofMark) + caller.userId, m_Key)}};
}

// Whoever is signed in has to show the password again.
bool Accounts::ChangeAccount(std::string_view address, std::string_view field, const std::string& value) {
    const std::string userId = UserIdOf(address);
    if (userId.empty()) return false;
    m_Transactor.Write([&](Visit& visit) {
        visit.rows.Edit(RowOfAccount(userId)).as_object()[field] = value;
        visit.rows.Put(SideRow::Key(SideRow::Tries, CounterOfAccount(userId)), nullptr);
        for (const std::string& session : visit.rows.KeysBelow(SideRow::Key(SideRow::SessionsOf, userId))) {
            EndSession(visit.rows, session);
        }
    });
    return true;
}

}  // namespace BackendParts
