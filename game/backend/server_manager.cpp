// The states of a try. Sign-in, region and the save's mirror have files of their own.

#include "game/backend/server_manager.h"

#include "engine/device/application.h"
#include "engine/objects/fault_guard.h"
#include "game/analytics/analytics_manager.h"
#include "game/analytics/analytics_sink.h"
#include "game/backend/account/sign_in_pop_up.h"
#include "game/backend/connection/new_version_pop_up.h"
#include "game/backend/connection/server_connector_pop_up.h"
#include "game/backend/data/numbered_cells.h"
#include "game/backend/data/server_assets_loader_manager.h"
#include "game/backend/save_writer.h"
#include "game/backend/transport/backend_line.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/first_scene_logic.h"
#include "game/core/startup/splash_screen.h"

// The order of the states matters: WaitsForPupil and the loading bar in SwitchState compare them
// as ranges. A new state has to go on the right side of those bounds.
ENUM(ServerManager::EState, Invalid, SignInMain, SignInUsernameTaken, SignInWrongUsername, SignInWrongPassword, SignInRetry,
     PlayerCountry, Database, Storage, ServerSettings, DailyChallenge, GameVersion, Ready)
COMPONENT(ServerManager, Component, serverAddress, databaseUrlEuropePlayers, embeddedCountry, embeddedLinkSites,
          splashLoadingSteps, serverRequestTimeout, pathDatabaseUsers, classroomDomain, urlServerFunctionRequestHeaders,
          urlServerFunctionServerTime, storageFolderScreenshots, bucketUSA, bucketEU, bucketAsia, isResetInAppMessageCounter,
          playerSaveDataKeyDotSwap, playerSaveDataKeyLastDotExceptions)

namespace {
using EState = ServerManager::EState;

void AskForHeaders() {
    if (ServerManager::Instance()->IsOnlineConnection()) ServerManager::Instance()->RequestServerHeaders();
}

// Init is called without a line too, since it then leads to offline mode, and the loading step
// that waits for Ready can end.
void Connect() {
    using enum EInternetConnectionEvent;
    const bool isOnline = ServerManager::Instance()->IsOnlineConnection();
    AnalyticsManager::Instance()->SendInternetConnectionEvent(isOnline ? InternetConnection_Enabled
                                                                       : InternetConnection_Disabled);
    ServerManager::Instance()->Init();
}

// It has no isBusy, unlike the step below: the headers are asked for, but nothing here waits for
// them.
const LoadingStepRow askForHeaders({.state = ELoadingState::Invalid, .start = AskForHeaders});
const LoadingStepRow connect({.state = ELoadingState::ConnectToServer,
                              .start = Connect,
                              .isBusy = [] { return !ServerManager::Instance()->IsReady(); },
                              .finish = [] { ServerAssetsLoaderManager::Instance()->Activate(); },
                              .barSteps = [] { return ServerManager::Instance()->splashLoadingSteps; }});

void LogTime(std::string_view step) {
    if (SplashScreen::Instance()) SplashScreen::StepDebugLoadingTime(step);
}

// In these states the try rests until the pop-up reports a sign-in, which OnFrame looks for.
// OnRoutineFailed must not take that rest for a lost try.
bool WaitsForPupil(EState state) { return state >= EState::SignInUsernameTaken && state <= EState::SignInRetry; }
}  // namespace

ServerManager::ServerManager() : m_SaveWriter(std::make_unique<SaveWriter>()) {}
// Defined here because deleting the SaveWriter needs its complete type.
ServerManager::~ServerManager() = default;

void ServerManager::OnCreate() { OpenLine(); }

// Runs at creation, and again from Init if that failed. The backend is opened first, so a failure
// there leaves m_Backend empty and no listener added, and the second run doesn't add them twice.
void ServerManager::OpenLine() {
    m_Backend = std::make_unique<Backend>(BackendLine::Open(LineSettings{.address = serverAddress,
                                                                         .europeAddress = databaseUrlEuropePlayers,
                                                                         .country = embeddedCountry,
                                                                         .allowedSites = embeddedLinkSites}));
    // What the save has unsent goes out ahead of the call. With false, values that were changed
    // for later stay back.
    m_Backend->beforeEachCall = [this] {
        if (IsDatabaseConnection()) m_SaveWriter->Send(false);
    };
    // The writer has let go of its record before it calls this, so it sends nothing more until it
    // is bound again.
    m_SaveWriter->onOutdated = [this] { m_Uniting = UniteWithOthers(); };
    // Or each later step of the start-up would wait as long again.
    m_Backend->afterTimeOut = [this] {
        // Only once the try is over and the splash screen still stands. During the try, its own
        // states decide what a time-out means.
        if (SceneLauncher::IsSplash() && m_IsValidConnection && m_State == EState::Ready) ChangeToOfflineMode();
    };
    // An end of the session during a try is left to that try.
    m_Backend->afterSessionEnd = [this] {
        if (!m_IsConnecting) AwaitNewTry();
    };
    // SendIfDue is called each frame but holds itself back to about one look a second, or longer
    // after failures.
    Application::OnFrameBegin().Add(this, [this] {
        m_Backend->BeginFrame();
        if (IsDatabaseConnection()) m_SaveWriter->SendIfDue();
    });
    Application::OnPause().Add(this, &ServerManager::OnPause);
    Application::OnQuit().Add(this, [this] { m_Backend->Quit(); });
}

void ServerManager::OnPause(bool isPaused) {
    // The system may end a paused app without another word, so the changes are sent now.
    if (isPaused) return SendSaveWrites();
    // The child may have played on another device meanwhile, and wants to see that here.
    if (HasServer()) m_SaveWriter->Ask();
}

// Starts no try by itself. It only lets go of the record and leaves a flag, which Init and SignOut
// clear.
void ServerManager::AwaitNewTry() {
    DropRecord();
    m_HasSessionEnded = true;
}

void ServerManager::OnFrame() {
    m_IsCheckingDependancy = false;
    // One state is entered per frame. The exchange empties m_PendingState before Enter runs,
    // because Enter may already ask for the next state, as Storage does.
    if (m_PendingState) return Enter(*std::exchange(m_PendingState, std::nullopt));
    if (!WaitsForPupil(m_State) || !SignInPopUp::Instance()->IsSignedIn()) return;
    if (!SceneLauncher::IsSplash()) ServerConnectorPopUp::Instance()->Show();  // the hub is still that of the one before
    // The try begins again from the sign-in, now with what the pupil has entered.
    SwitchState(EState::SignInMain);
}

void ServerManager::Init() {
    // While a tryout is marked as begun, further calls do nothing, so several callers can ask for
    // a connection without restarting it.
    if (std::exchange(m_IsValidConnectionTryout, true)) return;
    // What is left of the last try has to stop before the flags are reset, or it could still
    // switch states in the new one.
    m_StateRoutine.Stop();
    DropRecord();
    m_IsConnecting = true;
    m_IsValidConnection = m_IsAnonymousConnection = m_HasSessionEnded = isUserEmailError = false;
    // If this fails again, m_Backend stays empty, IsOnlineConnection answers false and the next
    // line goes offline.
    if (!m_Backend) FaultGuard::Run(this, [this] { OpenLine(); });  // the first time has failed
    if (!IsOnlineConnection()) return ChangeToOfflineMode();
    SwitchState(EState::SignInMain);
}

// Or the start-up, and whoever has asked for a connection, would wait for ever.
void ServerManager::OnRoutineFailed(std::string_view) {
    // A try is lost only when nothing can carry it on: no state is pending, no routine runs and no
    // pupil is being waited for.
    const bool isTryLost = m_IsConnecting && !m_PendingState && !m_StateRoutine.IsRunning() && !WaitsForPupil(m_State);
    if (isTryLost) ChangeToOfflineMode();
}

// Only notes the state; OnFrame enters it later, so a routine can call this and still run to its
// end. A second call before that replaces the first.
void ServerManager::SwitchState(EState next) {
    if (Tuner::Instance()->outputSignIn) Log::Info("ServerManager / SwitchState: ", Enum::Name(next));
    const auto splash = SplashScreen::Instance();
    // Each of the six states from PlayerCountry to GameVersion moves the bar by one step.
    if (splash && next >= EState::PlayerCountry && next <= EState::GameVersion) splash->LoadingBarIncrease(1);
    m_PendingState = next;
}

void ServerManager::Enter(EState state) {
    m_State = state;
    if (const auto splash = SplashScreen::Instance(); splash && state != EState::Ready) {
        splash->SetDebugText(Join("Server - ", Enum::Name(state)));
    }
    switch (state) {
        case EState::Invalid: return;
        case EState::SignInMain: LogTime("Server Manager (START)"); return SignIn();
        case EState::SignInUsernameTaken:
        case EState::SignInWrongUsername:
        case EState::SignInWrongPassword:
        case EState::SignInRetry: return AskPupilAgain(state);
        case EState::PlayerCountry: m_StateRoutine = OnSetupUserCountry(); return;
        case EState::Database: m_StateRoutine = OpenRecord(); return;
        // Nothing is loaded here. The state ends the timing of the database step, counts for the
        // bar and goes on.
        case EState::Storage: LogTime("Server - Database (END)"); return SwitchState(EState::ServerSettings);
        case EState::ServerSettings: m_StateRoutine = LoadServerSettings(); return;
        case EState::DailyChallenge: m_StateRoutine = LoadDailyChallenge(); return;
        case EState::GameVersion: m_StateRoutine = CheckGameVersion(); return;
        case EState::Ready: return FinishTry();
    }
}

Routine ServerManager::OpenRecord() {
    LogTime("Server - SignIn");
    if (const auto launch = FirstSceneLogic::Instance()) launch->SetLoadingMessage(ESplashLoadingMessage::Headphones);
    LogTime("Server - Database (START)");
    // Starts as NoAnswer, so a read that ends without a result counts as failed.
    auto record = ERecord::NoAnswer;
    co_await ReadDatabase(&record);
    if (record != ERecord::Read) {
        // It is not an empty one: writing to it might bury a child's progress under a new save.
        Log::Warning("The player's record could not be read");
        ChangeToOfflineMode();
        co_return;
    }
    LogTime("Server - CloneServerPlayerDataAsLocal - Verify");
    CloneServerPlayerDataAsLocal();
    LogTime("Server - CloneServerPlayerDataAsLocal - Clone");
    LogTime("Server - ReadDatabase");
    SwitchState(EState::Storage);
}

Routine ServerManager::LoadServerSettings() {
    LogTime("Server - Storage");
    ServerCombinedDataManager& combined = *ServerCombinedDataManager::Instance();
    // The first wait lets a read that is already under way finish, the second one is for the read
    // started here.
    co_await combined.WhileOccupiedOrBusy();
    combined.ReadDatabase();
    co_await combined.WhileOccupiedOrBusy();
    LogTime("Server - Combined Data Load");
    // Settings that can be read are not enough: if the last read timed out, GoOnUnlessSilent still
    // goes offline.
    if (ReadCombinedData(combined.CombinedData(), combined.dataSeparator)) {
        LogTime("Server - Combined Data Parse");
        co_return GoOnUnlessSilent(combined, EState::DailyChallenge);
    }
    combined.RestartDatabaseRead();  // the next try may find it mended
    AnalyticsManager::Instance()->SendServerManagerEvent(EServerManagerEvent::Server_LoadGameSettings_Fail);
    ChangeToOfflineMode();
}

Routine ServerManager::LoadDailyChallenge() {
    LogTime("Server - Settings");
    ServerDailyChallengeManager& challenges = *ServerDailyChallengeManager::Instance();
    co_await challenges.WhileOccupiedOrBusy();
    challenges.ReadDatabase();
    co_await challenges.WhileOccupiedOrBusy();
    // The challenge's data isn't checked. A read that was refused or failed doesn't stop the try;
    // only a time-out does.
    GoOnUnlessSilent(challenges, EState::GameVersion);
}

// Or each of the calls that follow would wait as long again.
void ServerManager::GoOnUnlessSilent(const ServerDatabaseActionManager& reader, EState next) {
    if (reader.LastOutcome() == Outcome::TimedOut) return ChangeToOfflineMode();
    SwitchState(next);
}

Routine ServerManager::CheckGameVersion() {
    LogTime("Server - DailyChallenge");
    const int ownBuild = Tuner::Instance()->buildVersionAndroid;
    // The pop-up is only a notice: once it is closed, the try goes on with the old build. Until
    // then the state isn't left, so the start-up waits as well.
    if (NewVersionPopUp::Instance() && ownBuild < NewestBuildVersion() && !SceneLauncher::IsPuzzle()) {
        NewVersionPopUp::Instance()->Show();
        while (NewVersionPopUp::Instance()->IsShowing()) co_await ServiceStep();
    }
    LogTime("Server - GameVersion");

    SaveManager& save = *SaveManager::Instance();
    const int lastBuild = save.GetBuildVersion();
    // With build 125, a last build of 120 is an update, and 125 is none. A last build of 0 is no
    // update either, so the message counter stays, but the name is still marked as changed below.
    const bool isUpdated = lastBuild > 0 && lastBuild < ownBuild;
    if (isUpdated && isResetInAppMessageCounter) save.ResetInAppMessagesConsumed(true);
    if (isUpdated || lastBuild == 0) save.SetPlayerNameChanged(true);
    SwitchState(EState::Ready);
}

// Offline mode ends here too, so onReady tells that the try is over, not that there is a
// connection; listeners have to ask for that. The user id is refreshed before they run, and
// m_IsConnecting falls after them.
void ServerManager::FinishTry() {
    RefreshUserId();
    onReady.Raise();
    m_IsConnecting = false;
}

void ServerManager::ChangeToOfflineMode() {
    m_IsValidConnection = m_IsAnonymousConnection = false;
    // Offline, a pupil would play on the save of the one before.
    if (m_IsMultiAccountDevice && (m_PlayingPupil.empty() || m_PlayingPupil != m_MultiAccountUsername)) {
        // A reason that was found earlier is kept; NoAnswer only fills the gap.
        if (m_SignInFailure == ESignInFailure::None) m_SignInFailure = ESignInFailure::NoAnswer;
        return SwitchState(EState::SignInRetry);
    }
    const std::string owner = SaveManager::Instance()->GetPreviousServerUserId();
    // The account is signed in, but the save on the device is still another's, so the sign-in
    // can't stand. A save without an owner is a guest's, and gives no reason to take it back.
    if (IsVerifiedUserConnection() && !owner.empty() && owner != m_UserId) TakeBackSignIn();
    AnalyticsManager::Instance()->SendServerManagerEvent(EServerManagerEvent::Server_Offline_Mode);
    SwitchState(EState::Ready);
}

void ServerManager::GiveUp() {
    m_StateRoutine.Stop();
    // Takes effect at once, while ChangeToOfflineMode only notes a state for a later frame. That
    // state still brings FinishTry, or on a shared device perhaps the question to the pupil.
    m_State = EState::Ready;
    ChangeToOfflineMode();
}

// Also without a line: or the save would go on into that account's record when the line is back.
void ServerManager::SignOut() {
    m_StateRoutine.Stop();
    DropRecord();
    Client().SignOut();
    m_UserId.clear();
    m_UserPassword.clear();
    m_AcceptedToken.clear();
    m_IsValidConnection = m_IsAnonymousConnection = m_HasSessionEnded = m_IsUserEmailSignIn = false;
    if (SaveManager::Instance()->IsMultiAccountEnabled()) SetMultiAccountDevice("", "");  // the next try asks who plays next
    // The routine of the try was stopped above, so nobody else would bring it to its end.
    if (m_IsConnecting) ChangeToOfflineMode();
}

void ServerManager::RefreshUserId() {
    // Without a valid connection the id is replaced by a text that tells whether the server or the
    // line was missing.
    AnalyticsManager::Instance()->SetUserId(
        GetUserId().value_or(IsOnlineConnection() ? "NoServerConnection" : "NoInternetConnection"));
}

void ServerManager::EnableAnalytics(bool enable) {
    const Tuner& tuner = *Tuner::Instance();
    // Without a consent screen, or with its pop-up disabled, the call changes nothing and the
    // collection stays as it was.
    if (tuner.enableConsentScreen && !tuner.isDisablePrivacyConsentPopUp) AnalyticsSink::SetCollectionEnabled(enable);
}

// Needs a backend that OpenLine has opened. IsOnlineConnection looks at m_Backend itself, because
// it has to answer without one too.
Backend& ServerManager::Client() const { return *NotNone(m_Backend.get()); }

// Tells what kind of backend it is, not whether it can be reached.
bool ServerManager::HasServer() const { return !Client().IsOnThisDevice(); }
bool ServerManager::IsOnlineConnection() const {
    return !Tuner::Instance()->isForceOfflineMode && m_Backend && m_Backend->IsReachable();
}

// The id only while the connection is valid; GetMyUserId gives it offline too, as long as it is
// known.
std::optional<std::string> ServerManager::GetUserId() const { return IsValidConnection() ? GetMyUserId() : std::nullopt; }

std::optional<std::string> ServerManager::GetMyUserId() const {
    return m_UserId.empty() ? std::nullopt : std::optional(m_UserId);
}

// An anonymous user has an id as well, but here it counts as none. The connection isn't looked at.
std::optional<std::string> ServerManager::GetMyValidUserId() const { return m_IsAnonymousUser ? std::nullopt : GetMyUserId(); }
