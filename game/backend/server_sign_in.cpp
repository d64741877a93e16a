// The ServerManager's ways to sign in. One that is refused falls back to the anonymous account; a pupil is asked again.
// One that gets no answer ends the try, and is remembered for the next: a bad line signs nobody out.

#include "backend/core/name_rule.h"
#include "engine/data/unicode.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/apple_sign_in_manager.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/backend/account/sign_in_pop_up.h"
#include "game/backend/awaited_answer.h"
#include "game/backend/connection/server_connector_pop_up.h"
#include "game/backend/known_players.h"
#include "game/backend/server_manager.h"
#include "game/backend/transport/backend.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/saved.h"

namespace {
using enum EServerManagerEvent;
using EFailure = ServerManager::ESignInFailure;

constexpr int FirstBuildWithAccounts = 1190800;
// FailureOf looks for these texts anywhere inside an error. One that is found means the backend
// has answered and said no, whatever the outcome says.
constexpr std::string_view Refusals[] = {BackendError::AddressInUse, BackendError::NoUser, BackendError::WrongPassword,
                                         BackendError::BadAddress, BackendError::BadPassword};

struct ProviderSignIn {
    ProviderCredential credential;
    EServerManagerEvent start, fail, success;
};

// Picks the credential and the events to report for one try. Everything but Facebook and Google is
// taken for Apple, the one way here that also hands over a nonce.
ProviderSignIn SignInOf(ESocialLogin provider) {
    const PlayerSignInManager& signIn = *PlayerSignInManager::Instance();
    if (provider == ESocialLogin::Facebook) {
        return {{SignInWay::Facebook, signIn.FacebookAccessToken()},
                Server_SignInFacebook_Start,
                Server_SignInFacebook_Fail,
                Server_SignInFacebook_Success};
    }
    if (provider == ESocialLogin::Google) {
        return {{SignInWay::Google, signIn.GoogleIdToken()},
                Server_SignInGoogle_Start,
                Server_SignInGoogle_Fail,
                Server_SignInGoogle_Success};
    }
    const AppleSignInManager& apple = *AppleSignInManager::Instance();
    return {{SignInWay::Apple, apple.IdToken(), apple.RawNonce()},
            Server_SignInApple_Start,
            Server_SignInApple_Fail,
            Server_SignInApple_Success};
}

bool Holds(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

// Too many tries are looked for first, as a Denied outcome would otherwise count them as Refused.
// Without a known text only Denied is a refusal; the rest, such as TimedOut, gives NoAnswer, which
// keeps the remembered sign-in.
EFailure FailureOf(const Answer& answer) {
    if (Holds(answer.error, BackendError::TooManyTries)) return EFailure::TooManyTries;
    const bool isNamed = std::ranges::any_of(Refusals, [&](std::string_view refusal) { return Holds(answer.error, refusal); });
    return isNamed || answer.outcome == Outcome::Denied ? EFailure::Refused : EFailure::NoAnswer;
}

// Too many tries pass, and may have been a stranger's.
void ForgetIfRefused(EFailure failure) {
    if (failure == EFailure::Refused || failure == EFailure::NoAccount)
        PlayerSignInManager::Instance()->SetSocialSignInType(ESocialLogin::None);
}

void Report(EServerManagerEvent event) { AnalyticsManager::Instance()->SendServerManagerEvent(event); }

void LogSignIn(const auto&... parts) {
    if (Tuner::Instance()->outputSignIn) Log::Info(parts...);
}
}  // namespace

// Call it before SignIn, which takes the pupil's branch by this flag. keepsSession goes along with
// each sign-in request, so it has to be off before the first one is sent.
void ServerManager::SetMultiAccountDevice(const std::string& username, const std::string& password) {
    m_IsMultiAccountDevice = true;
    m_MultiAccountUsername = username;
    m_MultiAccountPassword = password;
    Client().keepsSession = false;
}

void ServerManager::SetUserEmailSignIn(const std::string& email, const std::string& password, bool makesAccount) {
    m_IsUserEmailSignIn = true;
    m_MakesAccount = makesAccount;
    m_UserEmail = email;
    m_UserPassword = password;
}

std::string ServerManager::UserName() const {
    if (!IsVerifiedUserConnection()) return "";
    return UserNameIn(m_IsMultiAccountDevice ? SignInAddress(m_MultiAccountUsername) : m_UserEmail);
}

std::string ServerManager::SignInAddress(std::string_view typed) const {
    if (typed.find('@') != typed.npos) return std::string(Unicode::Trim(typed));
    return ClassroomEmail(Unicode::Trim(BackendParts::NameRule::UserName(typed)));
}

// The classroom domain is what ClassroomEmail makes of an empty name. Cutting a domain of 14
// characters off an address of 20 leaves the first 6; an address outside that domain gives an
// empty name.
std::string ServerManager::UserNameIn(const std::string& address) const {
    const std::string domain = ClassroomEmail("");
    return address.ends_with(domain) ? address.substr(0, address.size() - domain.size()) : "";
}

// Clears what the last try left, then picks one way to go on. m_UserId has to be empty by then,
// because the routines take a filled one as success. The order of the branches is the precedence:
// pupil, requested e-mail, remembered provider, and last the anonymous account, which also takes a
// remembered e-mail sign-in that was not requested anew.
void ServerManager::SignIn() {
    CheckGameUpdateToNewSignInDesign();
    DropRecord();
    m_UserId.clear();
    m_IsAnonymousUser = true;
    isSaveAnothers = false;
    m_SignInFailure = EFailure::None;

    const PlayerSignInManager& signIn = *PlayerSignInManager::Instance();
    if (m_IsMultiAccountDevice && m_MultiAccountUsername.empty()) {
        SwitchState(EState::SignInRetry);
    } else if (m_IsMultiAccountDevice) {
        m_StateRoutine = SignInPupil();
    } else if (m_IsUserEmailSignIn) {
        m_StateRoutine = SignInRequestedEmail();
    } else if (signIn.IsSocialLoggedIn() && !signIn.IsUserEmailLoggedIn()) {
        m_StateRoutine = SignInWithCredential(signIn.SocialLogin());
    } else {
        m_StateRoutine = SignInAnonymously();
    }
}

void ServerManager::CheckGameUpdateToNewSignInDesign() {
    SaveManager& save = *SaveManager::Instance();
    // A build version of 0 or less does not count as an old game; 1190799 does, 1190800 no longer.
    if (save.GetBuildVersion() > 0 && save.GetBuildVersion() < FirstBuildWithAccounts) save.SetGameUpdateNewSignInDesign(true);
}

Routine ServerManager::SignInPupil() {
    AnalyticsManager& analytics = *AnalyticsManager::Instance();
    const std::string address = SignInAddress(m_MultiAccountUsername), name = UserNameIn(address);
    // The pop-up stays on its page, so at a second try the new pupil would find the own name taken.
    const auto popUp = SignInPopUp::Instance();
    if (popUp && popUp->PageType() == SignInPopUp::EPageType::Create && address != m_CreatedPupil) {
        co_await CreateUserWithEmail(address, m_MultiAccountPassword);
        // A creation without an answer may still have made the account. At the next try its
        // address is then taken by the same pupil, so the password is tried before the name is
        // called taken.
        const bool isOwn = address == m_UnansweredPupil || name.empty();  // two pupils may want one name, but no address
        if (isOwn && Holds(m_SignInError, BackendError::AddressInUse)) {
            co_await SignInUserWithEmail(address, m_MultiAccountPassword);
        }
        if (m_UserId.empty()) {
            if (m_SignInFailure == EFailure::NoAnswer) m_UnansweredPupil = address;
            analytics.SendMultiAccountCreateFailEvent(name);
        } else {
            analytics.SendMultiAccountCreateSuccessEvent(name);
            m_CreatedPupil = address;
        }
    } else {
        co_await SignInUserWithEmail(address, m_MultiAccountPassword);
        // What nobody is called may be a mistyped address, or a password.
        const bool isName = !Holds(m_SignInError, BackendError::NoUser);
        if (m_UserId.empty()) analytics.SendMultiAccountSignInFailEvent(isName ? name : "");
    }

    if (!m_UserId.empty()) co_return SwitchState(EState::PlayerCountry);
    // This comes before the texts, since without an answer nothing is known about the name or the
    // password. What matches none of them, such as too many tries, ends in SignInRetry, for which
    // AskPupilAgain shows no error.
    if (m_SignInFailure == EFailure::NoAnswer) co_return ChangeToOfflineMode();
    if (Holds(m_SignInError, BackendError::AddressInUse)) co_return SwitchState(EState::SignInUsernameTaken);
    if (Holds(m_SignInError, BackendError::NoUser)) co_return SwitchState(EState::SignInWrongUsername);
    SwitchState(Holds(m_SignInError, BackendError::WrongPassword) ? EState::SignInWrongPassword : EState::SignInRetry);
}

void ServerManager::AskPupilAgain(EState state) {
    m_PlayingPupil.clear();  // or the next guess would open this save, once the line is silent
    if (const auto overlay = ServerConnectorPopUp::Instance()) overlay->Hide();
    SignInPopUp& popUp = *SignInPopUp::Instance();
    if (m_MultiAccountUsername.empty()) popUp.Reset();
    popUp.ShowPopUp();
    if (state == EState::SignInUsernameTaken) popUp.ShowErrorUsernameTaken();
    if (state == EState::SignInWrongUsername) popUp.ShowErrorWrongUsername();
    if (state == EState::SignInWrongPassword) popUp.ShowErrorWrongPassword();
}

// An address without an account gets one; where it was just typed, only once the player has said so.
Routine ServerManager::SignInRequestedEmail() {
    co_await SignInUserWithEmail(m_UserEmail, m_UserPassword);
    if (!m_MakesAccount && Holds(m_SignInError, BackendError::NoUser)) {
        m_SignInFailure = EFailure::NoAccount;
    } else if (m_SignInFailure == EFailure::Refused) {
        // The creation's answer replaces the error and the failure of the sign-in, so the lines
        // below judge the last request made.
        co_await CreateUserWithEmail(m_UserEmail, m_UserPassword);
    }
    // The request is used up whatever came of it; a later SignIn takes this branch only after
    // another SetUserEmailSignIn.
    m_IsUserEmailSignIn = false;
    isUserEmailError = m_UserId.empty();
    if (!isUserEmailError) {
        SaveManager::Instance()->SaveSignInUserEmail(m_UserEmail, m_UserPassword);
        PlayerSignInManager::Instance()->SetSocialSignInType(ESocialLogin::UserEmail);
        co_return SwitchState(EState::PlayerCountry);
    }
    if (m_SignInFailure == EFailure::NoAnswer) co_return ChangeToOfflineMode();
    ForgetIfRefused(m_SignInFailure);
    co_await SignInAnonymously();
}

// The account's record never came, so the save is still another's. Under the new name a child would play into that one.
void ServerManager::TakeBackSignIn() {
    // SignOut and not Disconnect, which would leave the kept session to be renewed at a later try.
    Client().SignOut();
    m_UserId.clear();
    m_AcceptedToken.clear();
    m_SignInFailure = EFailure::NoAnswer;
    isUserEmailError = true;
    PlayerSignInManager::Instance()->SetSocialSignInType(ESocialLogin::None);
}

// Address and password come by value because the routine is suspended while it waits, and a
// reference might not live as long. The awaited answer goes out as the reply; KeepUser then judges
// it and sets the members that callers read afterwards.
Routine ServerManager::SignInUserWithEmail(std::string email, std::string password) {
    Report(Server_SignInEmail_Start);
    const AwaitedAnswer answer;
    Client().SignInWithEmail(email, password, answer);
    co_await answer.Arrival();
    if (KeepUser(*answer)) co_return Report(Server_SignInEmail_Success);
    LogSignIn("SignInUserWithEmail ", answer->outcome == Outcome::Cancelled ? "CANCEL" : "FAIL");
    Report(Server_SignInEmail_Fail);
    // A password that has opened a save on this device is that of an account at another backend.
    const bool isUnknown = Holds(m_SignInError, BackendError::NoUser);
    // If this works, m_UserId is filled and the failure is None, so the caller sees a success
    // although the sign-in found no user.
    if (isUnknown && !KnownPlayers::IdsOf(email, password).empty()) co_await CreateUserWithEmail(email, password);
}

Routine ServerManager::CreateUserWithEmail(std::string email, std::string password) {
    Report(Server_CreateEmail_Start);
    const AwaitedAnswer answer;
    Client().CreateUserWithEmail(email, password, answer);
    co_await answer.Arrival();
    Report(KeepUser(*answer) ? Server_CreateEmail_Success : Server_CreateEmail_Fail);
}

Routine ServerManager::SignInWithCredential(ESocialLogin provider) {
    const ProviderSignIn signIn = SignInOf(provider);
    Report(signIn.start);
    const AwaitedAnswer answer;
    // Holds when a former try with this very token was accepted. The session from then is renewed
    // instead of showing the token again.
    const bool isRenewal = !m_AcceptedToken.empty() && signIn.credential.token == m_AcceptedToken;
    if (isRenewal) {
        Client().SignInAgain(answer);  // the provider's token lasts an hour, and only a start fetches a new one
    } else {
        Client().SignInWithCredential(signIn.credential, answer);
    }
    co_await answer.Arrival();
    if (KeepUser(*answer)) {
        // Comes after KeepUser, which clears the accepted token at each success; set earlier, it
        // would be lost and the next try could not renew.
        m_AcceptedToken = signIn.credential.token;
        Report(signIn.success);
        co_return SwitchState(EState::PlayerCountry);
    }
    Report(signIn.fail);
    LogSignIn("SignInGameServices failed: ", answer->error);
    // The accepted token stays here, so the next try with the same one is a renewal again.
    if (m_SignInFailure == EFailure::NoAnswer) co_return ChangeToOfflineMode();
    LogSignIn("SignInWithCredential: Anonymous Sign In");
    m_AcceptedToken.clear();
    if (!isRenewal) ForgetIfRefused(m_SignInFailure);  // else the backend has lost the session, and the next start makes one
    co_await SignInAnonymously();
}

Routine ServerManager::SignInAnonymously() {
    // Kept aside because KeepUser overwrites it. After a refused Google sign-in, a successful
    // anonymous one sets None, and the line below brings Refused back, so the player can still
    // learn of it.
    const EFailure earlierFailure = m_SignInFailure;
    Report(Server_SignInAnonymous_Start);
    const AwaitedAnswer answer;
    Client().SignInAnonymously(answer);
    co_await answer.Arrival();
    m_IsAnonymousConnection = KeepUser(*answer);
    if (earlierFailure != EFailure::None) m_SignInFailure = earlierFailure;  // that is the one to tell the player
    Report(m_IsAnonymousConnection ? Server_SignInAnonymous_Success : Server_SignInAnonymous_Fail);
    if (!m_IsAnonymousConnection) co_return ChangeToOfflineMode();
    SwitchState(EState::PlayerCountry);
}

// Judges the answer to a sign-in or a creation and stores who is signed in. The error text is
// replaced at each call, while a failure leaves m_UserId alone: SignIn has emptied it beforehand.
// Callers may test either the returned value or m_UserId.
bool ServerManager::KeepUser(const Answer& answer) {
    const std::optional<BackendUser>& user = Client().User();
    m_SignInError = answer.error;
    // An answer that is Done still fails where there is no user or the id is no valid key. With no
    // known refusal in its text, that counts as NoAnswer.
    if (!answer.IsDone() || !user || !IsValidBackendKey(user->userId)) {
        m_SignInFailure = FailureOf(answer);
        return false;
    }
    m_SignInFailure = EFailure::None;
    m_AcceptedToken.clear();
    m_UserId = user->userId;
    m_IsAnonymousUser = user->isAnonymous;
    LogSignIn(m_IsAnonymousUser ? "Anonymously" : "User", " signed in successfully: ", user->displayName, " (", m_UserId, ")");
    return true;
}
