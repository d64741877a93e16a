#include "game/backend/server_manager.h"

#include "engine/device/application.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/save_store.h"
#include "game/core/startup/first_scene_logic.h"
#include "game/core/startup/loading_step.h"

COMPONENT(ServerManager, Component, pathDatabaseUsers, playerSaveDataKeyDotSwap, playerSaveDataKeyLastDotExceptions)

namespace {
using EOperation = BackendCall::EOperation;

void AskForHeaders() {
    if (ServerManager::Instance()->IsOnlineConnection()) ServerManager::Instance()->RequestBackendHeaders();
}

void Connect() {
    using enum EInternetConnectionEvent;
    ServerManager& server = *ServerManager::Instance();
    const bool isOnline = server.IsOnlineConnection();
    AnalyticsManager::Instance()->SendInternetConnectionEvent(isOnline ? InternetConnection_Enabled
                                                                       : InternetConnection_Disabled);
    if (const auto launch = FirstSceneLogic::Instance()) launch->SetLoadingMessage(ESplashLoadingMessage::Headphones);
    server.Init();
}

const LoadingStepRow askForHeaders({.state = ELoadingState::Invalid, .start = AskForHeaders});
const LoadingStepRow connect({.state = ELoadingState::ConnectToServer, .start = Connect, .isBusy = [] {
                                  return !ServerManager::Instance()->IsReady();
                              }});

bool ContainsAny(std::string_view text, const std::vector<std::string>& parts) {
    return std::ranges::any_of(parts, [text](const std::string& part) { return text.find(part) != text.npos; });
}
}  // namespace

void ServerManager::OnCreate() {
    if (const auto transport = BackendTransport::Instance()) transport->Open();
    Application::OnFrameBegin().Add(this, &ServerManager::OnFrameBegin);
    Application::OnPause().Add(this, &ServerManager::OnPause);
    Application::OnQuit().Add(this, [this] { m_Client.Quit(); });
    m_Client.onStored.Add(this, [this](const std::string& name, const std::string& value) {
        const auto sent = m_SentKeys.find(name);
        if (sent != m_SentKeys.end()) SaveStore::Confirm(sent->second, value);
    });
}

void ServerManager::OnFrameBegin() {
    m_Client.BeginFrame();
    const bool wasCaughtUp = std::exchange(m_IsCaughtUp, IsDatabaseConnection());
    if (m_IsCaughtUp && !wasCaughtUp) SaveStore::SendUnsent();
}

void ServerManager::OnPause(bool isPaused) {
    if (isPaused) SendSaveWrites();
    m_IsCaughtUp = false;  // what is saved in the background stays on the device until the next frame
}

void ServerManager::Init() {
    if (m_IsConnecting) return;
    if (!m_UserId.empty()) SignOut();
    if (!IsOnlineConnection()) return ChangeToOfflineMode();
    m_IsConnecting = true;
    m_IsReady = false;
    m_Client.Call({EOperation::SignIn}, *this, std::bind_front(&ServerManager::OnSignedIn, this));
}

void ServerManager::OnSignedIn(const Answer& answer) {
    if (answer.outcome == Outcome::Cancelled) return;
    const Json user = answer.value.Root();
    if (answer.outcome != Outcome::Done || !IsValidBackendKey(user["userId"].Text())) {
        Log::Warning("The backend signed nobody in: going on offline");
        return ChangeToOfflineMode();
    }
    m_UserId = user["userId"].Text();
    m_IsAnonymous = user["isAnonymous"].AsBool().value_or(true);
    m_Client.SetAccount(m_UserId);

    if (m_IsAnonymous || !MustReadRecord()) return FinishTry();
    m_Client.Call({EOperation::Read, RecordPath()}, *this, std::bind_front(&ServerManager::OnRecordRead, this));
}

bool ServerManager::MustReadRecord() const {
    const SaveManager& save = *SaveManager::Instance();
    return save.GetPreviousServerUserId() != m_UserId || save.IsMultiAccountEnabled() || save.IsLoadUserDatabase() ||
           save.GetGameRunMode() == SaveManager::EGameRunMode::Offline || Tuner::Instance()->enableForcedDatabaseConnection;
}

void ServerManager::OnRecordRead(const Answer& answer) {
    if (answer.outcome == Outcome::Cancelled) return;
    // A record that couldn't be read is not an empty one: writing to it might bury a child's progress under a new save.
    const Json record = answer.value.Root();
    if (answer.outcome != Outcome::Done || (record && !record.IsObject())) {
        Log::Warning("The player's record could not be read: going on offline");
        return ChangeToOfflineMode();
    }
    for (const auto [name, value] : record) {
        if (auto text = value.AsText()) m_Record.values[ValidateLocalKey(name)] = std::move(*text);
    }
    m_Record.Reconcile(m_UserId);
    FinishTry();
}

void ServerManager::FinishTry() {
    m_IsRecordBound = IsVerifiedUserConnection();
    m_IsConnecting = false;
    m_IsReady = true;
}

void ServerManager::ChangeToOfflineMode() {
    SignOut();
    FinishTry();
}

void ServerManager::SignOut() {
    m_Client.SignOut();
    m_UserId.clear();
    m_Record = {};
    m_IsAnonymous = m_IsRecordBound = m_IsCaughtUp = false;
    if (m_IsConnecting) FinishTry();
}

void ServerManager::RequestBackendHeaders() {
    if (std::exchange(m_HasAskedForHeaders, true)) return;
    m_Client.Call({EOperation::Headers}, *this, [this](const Answer& answer) {
        const std::string_view country = answer.value.Root()["country"].Text();
        m_HasAskedForHeaders = answer.outcome == Outcome::Done && country.size() == 2;
        if (m_HasAskedForHeaders) Tuner::Instance()->userCountryCode = country;
    });
}

bool ServerManager::IsOnlineConnection() const { return m_Client.IsReachable() && !Tuner::Instance()->isForceOfflineMode; }
bool ServerManager::IsMultiAccountDevice() const { return SaveManager::Instance()->IsMultiAccountEnabled(); }

std::optional<std::string> ServerManager::GetUserId() const {
    return IsValidConnection() ? std::optional(m_UserId) : std::nullopt;
}

std::optional<std::string> ServerManager::GetMyValidUserId() const {
    return IsVerifiedUserConnection() ? std::optional(m_UserId) : std::nullopt;
}

void ServerManager::SaveToDatabase(std::string_view key, std::string_view value) {
    if (!IsDatabaseConnection()) return;
    std::string name = ValidateDatabaseKey(key);
    m_SentKeys[name] = key;
    m_Client.MergeWrite(RecordPath(), std::move(name), std::string(value));
}

void ServerManager::RemoveFromDatabase(std::string_view key) {
    if (IsDatabaseConnection()) m_Client.MergeWrite(RecordPath(), ValidateDatabaseKey(key), {});
}

bool ServerManager::IsSavingToDatabase() {
    SendSaveWrites();
    return m_Client.HasOpenWrites();
}

std::optional<std::string> ServerManager::GetFromDatabase(std::string_view key) const {
    const auto found = m_Record.values.find(ValidateLocalKey(ValidateDatabaseKey(key)));
    return found == m_Record.values.end() ? std::nullopt : std::optional(found->second);
}

std::string ServerManager::ValidateDatabaseKey(std::string_view key) {
    std::string name(key);
    std::ranges::replace(name, '.', '_');
    return name;
}

// "LevelStars_12_3" is "LevelStars.12.3"; of the exceptions, as in "IsInstrumentPurchased.Guitar_Rock", only the first is a dot.
std::string ServerManager::ValidateLocalKey(std::string_view name) const {
    std::string key(name);
    if (ContainsAny(key, playerSaveDataKeyDotSwap)) std::ranges::replace(key, '_', '.');
    const size_t firstDot = key.find('.');
    if (firstDot != key.npos && ContainsAny(key, playerSaveDataKeyLastDotExceptions)) {
        std::replace(key.begin() + firstDot + 1, key.end(), '.', '_');
    }
    return key;
}
