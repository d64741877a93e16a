/*
 * Reports song, map, advert and in-app message events, and measures how long a song is played.
 * Pack ids pass through a lookup by difficulty and mode before they are sent, except where the
 * player's own songs keep their id. Activating and deactivating the gameplay time work as a pair
 * around one optional start time. In-app messages are mapped from an action to an event and meet
 * in SendMessage.
 */
#include "game/analytics/events/song_events.h"

#include <utility>

#include "engine/time/time.h"
#include "game/core/context/game_controller.h"
#include "game/music/catalogue/song_data_manager.h"

namespace {
// Marks a missing pack, advert value or message parameter; the senders below test for it and leave
// the value out.
constexpr int NoValue = -1;

int PackOnTheMap() {
    return SongDataManager::Instance()->IsCurrentlyMySongPack() ? NoValue : GameController::Instance()->currentSongPackID;
}
}  // namespace

// Copies the map's current song, difficulty and mode, so a caller can keep them and report them
// after the game has moved on.
ReportedPack ReportedPack::Current() {
    const GameController& game = *GameController::Instance();
    return {.songId = game.currentSongPackID, .difficulty = game.mapSongDifficulty, .mode = game.mapSongMode};
}

int SongEvents::GetRealSongPackId(int songId) {
    ReportedPack pack = ReportedPack::Current();
    // Only the id is replaced; difficulty and mode still come from the map as it is now.
    pack.songId = songId;
    return GetRealSongPackId(pack);
}

int SongEvents::GetRealSongPackId(const ReportedPack& pack) {
    const auto songs = SongDataManager::Instance();
    // The player's own songs skip the lookup by difficulty and keep their id.
    if (songs->IsCurrentlyMySongPack()) return pack.songId;
    return songs->GetSongPackIdByDifficulty(pack.songId, pack.difficulty, pack.mode);
}

// Looks up the id by difficulty in every case, whereas RealSong makes an exception for the
// player's own songs.
AnalyticsParameter SongEvents::MapSong(const ReportedPack& pack) {
    return {"SongID", SongDataManager::Instance()->GetSongPackIdByDifficulty(pack.songId, pack.difficulty, pack.mode)};
}

AnalyticsParameter SongEvents::RealSong(const ReportedPack& pack) { return {"SongID", GetRealSongPackId(pack)}; }

void SongEvents::SendAction(Text family, ESongPackActionEvent action, const AnalyticsParameter& song) {
    // The family is both the start of the name and the row, so all actions of a family share one
    // row.
    SendAs(Join(family, Enum::Name(action)), family, {song});
}

void SongEvents::ActivateSongGameplayTime() {
    // A second call while the clock runs keeps the first start, so the time is not cut short.
    if (!m_SongGamePlayTimeStart) m_SongGamePlayTimeStart = Time::Real();
}

void SongEvents::DeactivateSongGameplayTime() {
    // The exchange clears the start as it reads it, so a second call sends nothing and the next
    // activation begins afresh. A start at 12.0 and an end at 75.5 report 63.5.
    if (const auto start = std::exchange(m_SongGamePlayTimeStart, std::nullopt)) SendSongGameplayTimeEvent(Time::Real() - *start);
}

void SongEvents::SendSongGameplayTimeEvent(float time) { Send("SongGameplayTime", {{"Time", time}}); }

void SongEvents::SendMapSignPostEvent(ESceneType sceneToOpen) {
    const int pack = PackOnTheMap();
    Send("MapSignPost", {{"SongID", AnalyticsValue(GetRealSongPackId(pack)).If(pack != NoValue)}, {"Open", sceneToOpen}});
}

void SongEvents::SendMapButton(Text name) {
    const int pack = PackOnTheMap();
    // Stricter than the signpost above: pack 0 is left out here but reported there.
    Send(name, {{"SongID", AnalyticsValue(GetRealSongPackId(pack)).If(pack >= 1)}});
}

void SongEvents::SendAdConfirmationEvent(EAnalyticsAdConfirmation eventType, int eventValue) {
    const AnalyticsValue value = std::to_string(eventValue);
    // An event value of -1 means none, so it cannot be reported as a value itself.
    SendAs(std::string(Enum::Name(eventType)), "AdConfirmation_", {{"Value", value.If(eventValue != NoValue)}});
}

// Written out case by case because the names do not always match, as with AlreadyVisited and
// IsVisited. A new action yields Invalid until it is added here.
EAnalyticsInAppMessage SongEvents::GetInAppMessageEventType(EMessageAction actionType) {
    using enum EAnalyticsInAppMessage;
    switch (actionType) {
        case EMessageAction::OpenCoinShop: return IAM_OpenCoinShop;
        case EMessageAction::OpenSequencer: return IAM_OpenSequencer;
        case EMessageAction::OpenSequencerNotVisited: return IAM_OpenSequencerNotVisited;
        case EMessageAction::OpenSequencerAlreadyVisited: return IAM_OpenSequencerIsVisited;
        case EMessageAction::OpenSongPack_Purchase: return IAM_OpenSongPackPurchase;
        case EMessageAction::OpenSongPack_Continue: return IAM_OpenSongPackContinue;
        case EMessageAction::OpenHatShop: return IAM_OpenHatShop;
        case EMessageAction::OpenPractice: return IAM_OpenPractice;
        case EMessageAction::OpenPublishedSongs: return IAM_Open_PublishedSongs;
        case EMessageAction::PlayerSignIn: return IAM_Player_SignIn;
        case EMessageAction::DailyChallenge: return IAM_Daily_Challenge;
        default: return Invalid;
    }
}

void SongEvents::SendInAppMessageEvent(EAgeGroupEvent ageGroup, EMessageAction actionType, int parameter) {
    const EAnalyticsInAppMessage eventType = GetInAppMessageEventType(actionType);
    // An action without an event is dropped here, while closing such a message is still reported.
    if (eventType != EAnalyticsInAppMessage::Invalid) SendInAppMessageEvent(ageGroup, eventType, parameter);
}

void SongEvents::SendInAppMessageEvent(EAgeGroupEvent ageGroup, EAnalyticsInAppMessage eventType, int parameter) {
    SendMessage(std::string(Enum::Name(eventType)), ageGroup, parameter);
}

void SongEvents::SendInAppMessageCloseEvent(EAgeGroupEvent ageGroup, EMessageAction actionType, int parameter) {
    const EAnalyticsInAppMessage action = GetInAppMessageEventType(actionType);
    // An unmapped action gives plain IAM_Close; OpenCoinShop gives IAM_Close_IAM_OpenCoinShop.
    const std::string ending = action == EAnalyticsInAppMessage::Invalid ? "" : Join("_", Enum::Name(action));
    SendMessage("IAM_Close" + ending, ageGroup, parameter);
}

void SongEvents::SendMessage(std::string name, EAgeGroupEvent ageGroup, int parameter) {
    // All message events share the row IAM_. MaxValue stands for no age group and -1 for no
    // parameter.
    SendAs(std::move(name), "IAM_",
           {{"AgeGroup", AnalyticsValue(ageGroup).If(ageGroup != EAgeGroupEvent::MaxValue)},
            {"Parameter", AnalyticsValue(parameter).If(parameter != NoValue)}});
}
