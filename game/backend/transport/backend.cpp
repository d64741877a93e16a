/*
 * Sends the game's reads, writes, sign-ins and other calls to the backend and brings the answers
 * back. Store calls end in Backend::Send, which first lets collected writes go out and then adds
 * to one queue; sign-ins and sign-outs go into the same queue directly, after Disconnect.
 * BeginFrame, or AwaitReplies where no frame follows, receives and delivers the replies. What a
 * session's answer holds is shared out among the queue, the kept session and m_User.
 */
#include "game/backend/transport/backend.h"

#include "backend/core/codes.h"
#include "game/backend/transport/call_queue.h"
#include "game/backend/transport/kept_session.h"

namespace {
using enum EBackendOperation;

constexpr float MostSecondsToWait = 2;
constexpr int MostTransactionTries = 25;
constexpr int64_t AnyFrame = std::numeric_limits<int64_t>::max();

std::string AsJson(const StoreChanges& children) { return StoreValue(children).AsJson(); }
}  // namespace

void Store::Read(std::string_view path, Reply reply) { Send(EBackendOperation::Read, path, "", std::move(reply)); }
void Store::Exists(std::string_view path, Reply reply) { Send(EBackendOperation::Exists, path, "", std::move(reply)); }
void Store::Remove(std::string_view path, Reply reply) { Send(EBackendOperation::Remove, path, "", std::move(reply)); }

void Store::Update(std::string_view path, const StoreChanges& changes, Reply reply) {
    Send(EBackendOperation::Update, path, AsJson(changes), std::move(reply));
}

void Store::Set(std::string_view path, const StoreValue& value, Reply reply) {
    Send(EBackendOperation::Set, path, value.AsJson(), std::move(reply));
}

void Store::Add(std::string_view path, int amount, Reply reply) {
    Send(EBackendOperation::Add, path, std::to_string(amount), std::move(reply));
}

void Store::Transact(std::string_view path, std::function<StoreValue(Json)> change, Reply reply) {
    TryTransaction(std::string(path), std::move(change), std::move(reply), MostTransactionTries);
}

// One try reads the node, applies the change to what it read and asks for a swap that names both
// the old and the new value. It calls itself from the reply until a swap is answered with true, an
// error comes or the tries run out. The lambdas copy what they need, since this call has returned
// by then.
void Store::TryTransaction(std::string path, std::function<StoreValue(Json)> change, Reply reply, int triesLeft) {
    const auto onRead = [=, this](const Answer& read) {
        if (!read.IsDone()) return reply(read);
        const StoreValue changed = change(read.value.Root());
        const auto onSwapped = [=, this](const Answer& swapped) {
            if (!swapped.IsDone()) return reply(swapped);
            if (swapped.value.Root().AsBool() == true) return reply({Outcome::Done, JsonDocument(changed.AsJson())});
            // The count starts at 25 and falls by 1 with each lost swap, so the 25th one ends as
            // Failed with Busy.
            if (triesLeft == 1) return reply({.error = std::string(BackendError::Busy)});
            TryTransaction(path, change, reply, triesLeft - 1);
        };
        Send(Swap, path, AsJson({{"from", read.value.Root()}, {"to", changed}}), Reply(onSwapped));
    };
    Read(path, Reply(onRead));
}

void Store::Send(EBackendOperation operation, std::string_view path, std::string value, Reply reply) {
    m_Backend.Send({.operation = operation, .path = std::string(path), .value = std::move(value), .database = m_Database},
                   std::move(reply));
}

// The members are set in the order of their declaration: the line is asked for its name and place
// before the queue takes it over.
Backend::Backend(std::unique_ptr<BackendLine> line)
    : m_IsOnThisDevice(line->IsOnThisDevice()),
      m_Kept(std::make_unique<KeptSession>(line->Name(), keepsSession)),
      m_Calls(std::make_unique<CallQueue>(std::move(line))) {}

Backend::~Backend() = default;

void Backend::BeginFrame() {
    // The budget for waiting is renewed once a frame; AwaitReplies only draws on it.
    m_SecondsToWait = MostSecondsToWait;
    m_Calls->Receive(0);
    m_Calls->DeliverReplies(Time::FrameCount());
}

void Backend::AwaitReplies() {
    SendCollectedWrites();
    // Writes that wait for a new token take a second round.
    for (int round = 0; round < 2; ++round) {
        const double start = Clock::SteadySeconds();
        m_Calls->Receive(m_SecondsToWait);
        // If the first round takes 1.5 of 2 seconds, the second may wait 0.5; the lower bound of 0
        // catches a round that overran.
        m_SecondsToWait = std::max(m_SecondsToWait - static_cast<float>(Clock::SteadySeconds() - start), 0.f);
    }
    // The frame limit is lifted, so that replies to calls of this very frame are delivered too.
    m_Calls->DeliverReplies(AnyFrame);
}

void Backend::Quit() {
    AwaitReplies();
    Disconnect();
    // Disconnect has cancelled what was still open, and those replies have to be heard as well.
    m_Calls->DeliverReplies(AnyFrame);
}

bool Backend::IsReachable() const { return m_Calls->IsReachable(); }
bool Backend::HasOpenCalls() const { return m_Calls->HasOpenCalls(); }

void Backend::SignInAnonymously(Reply reply) {
    if (!m_Kept->Get().isAnonymous) return SignIn(SignInWay::Anonymous, {}, std::move(reply));
    SignInAgain(Reply([this, reply](const Answer& answer) {
        // Only a denied renewal leads to a new account. After a time-out or without a line the
        // kept guest must stay, or the player would start over under another id.
        if (answer.outcome != Outcome::Denied) return reply(answer);
        SignIn(SignInWay::Anonymous, {}, reply);
    }));
}

void Backend::SignInWithEmail(std::string_view address, std::string_view password, Reply reply) {
    SignIn(SignInWay::Password, {{"address", address}, {"password", password}}, std::move(reply));
}

void Backend::CreateUserWithEmail(std::string_view address, std::string_view password, Reply reply) {
    SignIn(SignInWay::Create, {{"address", address}, {"password", password}}, std::move(reply));
}

void Backend::SignInWithCredential(const ProviderCredential& credential, Reply reply) {
    SignIn(credential.provider, {{"token", credential.token}, {"nonce", credential.rawNonce}}, std::move(reply));
}

void Backend::SignInAgain(Reply reply) { SignIn(SignInWay::Renew, {}, std::move(reply)); }

void Backend::Disconnect() {
    SendCollectedWrites();
    m_Calls->EndSession();
    m_User.reset();
}

void Backend::SignOut() {
    // Read before Disconnect ends the session in the queue. The sign-out request carries the token
    // itself, as nobody is signed in by then.
    const std::string token = m_Calls->AccessToken();
    Disconnect();
    m_Kept->End();
    if (!token.empty()) m_Calls->Add({.operation = EBackendOperation::SignOut, .token = token}, {});
}

void Backend::ForgetKeptAccount() { m_Kept->EndAccountOnDisk(); }

void Backend::Call(std::string_view function, const StoreChanges& arguments, Reply reply) {
    Send({.operation = EBackendOperation::Call, .path = std::string(function), .value = AsJson(arguments)}, std::move(reply));
}

void Backend::Get(std::string_view page, Reply reply) {
    Send({.operation = EBackendOperation::Get, .path = std::string(page)}, std::move(reply));
}

void Backend::Upload(std::string_view path, std::string_view bytes, std::string_view type, Reply reply) {
    const StoreChanges file{{"type", type}, {"base64", Codes::ToBase64(bytes)}};
    Send({.operation = EBackendOperation::Upload, .path = std::string(path), .value = AsJson(file)}, std::move(reply));
}

void Backend::Address(std::string_view path, Reply reply) {
    Send({.operation = EBackendOperation::Address, .path = std::string(path)}, std::move(reply));
}

void Backend::Send(BackendRequest request, Reply reply) {
    SendCollectedWrites();
    m_Calls->Add(std::move(request), Reply([this, reply = std::move(reply)](const Answer& answer) {
                     reply(answer);
                     if (answer.outcome == Outcome::TimedOut && afterTimeOut) afterTimeOut();
                     // Cancelled alone can also come from Disconnect; only together with NoSession
                     // does it mean that the backend has ended the session.
                     const bool isSessionOver = answer.outcome == Outcome::Cancelled && answer.error == BackendError::NoSession;
                     if (isSessionOver && afterSessionEnd) afterSessionEnd();
                 }));
}

void Backend::SendCollectedWrites() {
    // The writes that beforeEachCall makes pass through Send and return here; without the flag it
    // would be started again without end.
    if (m_IsSendingCollected || !beforeEachCall) return;
    const RaisedFlag sending(m_IsSendingCollected);
    beforeEachCall();
}

void Backend::SignIn(std::string_view way, StoreChanges proof, Reply reply) {
    // m_User is empty from here on, so a sign-in that fails leaves nobody signed in.
    Disconnect();
    const SessionMemory kept = m_Kept->Get();
    StoreChanges idProofs;
    // The keys count up from the present size: three proofs get 0, 1 and 2.
    for (const std::string& idProof : kept.idProofs) idProofs.emplace(std::to_string(idProofs.size()), idProof);
    proof.insert({{"renewalToken", kept.renewalToken},
                  {"idProofs", StoreValue(idProofs)},
                  {"isKept", keepsSession},
                  {"device", m_Kept->DeviceName()}});

    // The caller gets no sight of the tokens.
    const auto onAnswer = [this, reply = std::move(reply)](const Answer& answer) {
        if (answer.IsDone() && !TakeSession(answer.value.Root())) return reply({.error = "the answer can't be read"});
        reply({.outcome = answer.outcome, .error = answer.error});
    };
    m_Calls->Add({.operation = EBackendOperation::SignIn, .path = std::string(way), .value = AsJson(proof)}, Reply(onAnswer));
}

bool Backend::TakeSession(Json session) {
    // Checked before anything is stored: an unreadable answer leaves m_User empty and the kept
    // session as it was.
    if (!IsValidBackendKey(session["userId"].Text()) || session["accessToken"].Text().empty()) return false;
    m_User = {.userId = std::string(session["userId"].Text()),
              .isAnonymous = session["isAnonymous"].AsBool().value_or(true),
              .displayName = std::string(session["displayName"].Text())};
    for (const auto [id, isOwn] : session["ownIds"]) m_User->ownIds.emplace_back(id);
    m_Calls->BeginSession(session);
    m_Kept->Begin(std::string(session["renewalToken"].Text()), m_User->isAnonymous, std::string(session["idProof"].Text()));
    return true;
}
