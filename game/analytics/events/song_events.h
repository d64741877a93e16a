#pragma once

#include "game/analytics/events/event_family.h"

// Song packs from the list to the map, the shop, and the hub's messages. A pack's name is taken, but never sent.
class SongEvents : protected EventFamily {
public:
    // The id under which a pack's progress is saved; while an own song is played, the id as it is.
    static int GetRealSongPackId(int songId);  // for the difficulty and mode that are being played
    static int GetRealSongPackId(int songId, ESongDifficulty difficulty, ESongMode mode);

    // ---- Song packs
    void SendSongPackOpenEvent(int songId, Text, ESongDifficulty difficulty, ESongMode mode) {
        Send("SongOpen", {MapSong(songId, difficulty, mode)});
    }
    void SendSongPackFirstTimeEvent(int songId, Text, ESongDifficulty difficulty, ESongMode mode) {
        Send("SongFirstTime", {MapSong(songId, difficulty, mode)});
    }
    void SendFirstSongPurchasedEvent(int songId, Text, ESongDifficulty difficulty, ESongMode mode) {
        Send("FirstSongPurchased", {MapSong(songId, difficulty, mode)});
    }
    void SendSongPackReturnWithAdsEvent(int songId, Text, ESongDifficulty difficulty, ESongMode mode) {
        Send("SongReturnWithAds", {MapSong(songId, difficulty, mode)});
    }
    void SendSongPackReturnWithoutAdsEvent(int songId, Text, ESongDifficulty difficulty, ESongMode mode) {
        Send("SongReturnWithoutAds", {MapSong(songId, difficulty, mode)});
    }
    void SendSongPackAdConfirmEvent(int songId, Text, ESongDifficulty difficulty, ESongMode mode) {
        Send("SongAdConfirm", {MapSong(songId, difficulty, mode)});
    }
    void SendSongPackAdWatchEvent(int songId, Text, ESongDifficulty difficulty, ESongMode mode) {
        Send("SongAdWatch", {MapSong(songId, difficulty, mode)});
    }
    void SendPreviewButtonEvent(int songId, Text, ESongDifficulty difficulty, ESongMode mode) {
        Send("SongPreview", {RealSong(songId, difficulty, mode)});
    }
    void SendSongPackCompletedEvent(int songId, ESongDifficulty difficulty, ESongMode mode) {
        Send("SongCompleted", {MapSong(songId, difficulty, mode)});
    }
    void SendRequiredInstrumentsOpenEvent(int songId, ESongDifficulty difficulty, ESongMode mode) {
        Send("RequiredInstruments_Open", {RealSong(songId, difficulty, mode)});
    }
    void SendRequiredInstrumentsCloseEvent(int songId, ESongDifficulty difficulty, ESongMode mode) {
        Send("RequiredInstruments_Close", {RealSong(songId, difficulty, mode)});
    }
    void SendSelectFirstSongOpenEvent(int songId, ESongDifficulty difficulty, ESongMode mode) {
        Send("SelectFirstSong_Open", {RealSong(songId, difficulty, mode)});
    }
    void SendSelectFirstSongCloseEvent(int songId, ESongDifficulty difficulty, ESongMode mode) {
        Send("SelectFirstSong_Close", {RealSong(songId, difficulty, mode)});
    }

    // ---- The choice of puzzles, concert or composer
    void SendSongPackSelectAction(ESongPackActionEvent action, int songId, Text, ESongDifficulty difficulty, ESongMode mode) {
        SendAction("SongPackSelectAction_", action, MapSong(songId, difficulty, mode));
    }
    void SendMySongSelectAction(ESongPackActionEvent action, Text songName) {
        SendAction("MySongSelectAction_", action, {"SongName", songName});
    }
    void SendPublishedSongSelectAction(ESongPackActionEvent action, Text songName) {
        SendAction("PublishedSongSelectAction_", action, {"SongName", songName});
    }
    void SendTemplateAction(ESongPackActionEvent action, Text templateName) {
        SendAction("TemplateAction_", action, {"TemplateName", templateName});
    }

    // ---- The map and the hub
    void ActivateSongGameplayTime();  // of two starts the first counts
    void DeactivateSongGameplayTime();
    void SendSongGameplayTimeEvent(float time);
    void SendMapSignPostEvent(ESceneType sceneToOpen);
    void SendMapHomeButtonEvent() { SendMapButton("MapHomeButton"); }
    void SendMapSongInfoButtonEvent() { SendMapButton("MapSongInfoButton"); }
    void SendHubSongNotificationBubbleEvent(int songId) { SendName("HubScreen_SongNotificationBubble_", songId); }

    // ---- Shop, hats and gifts
    void SendPurchaseInstrumentOpenEvent(Text instrument) { Send("PurchaseInstrument_Open", {{"Instrument", instrument}}); }
    void SendPurchaseInstrumentCloseEvent(Text instrument) { Send("PurchaseInstrument_Close", {{"Instrument", instrument}}); }
    void SendGiftInstrumentEvent(Text instrument) { Send("GiftInstrument", {{"Instrument", instrument}}); }
    void SendPurchaseAccessoryHatOpenEvent(Text hat) { Send("PurchaseHat_Open", {{"Hat", hat}}); }
    void SendPurchaseAccessoryHatCloseEvent(Text hat) { Send("PurchaseHat_Close", {{"Hat", hat}}); }
    void SendEquipAccessoryHatEvent(Text hat) { Send("EquipHat", {{"Hat", hat}}); }
    void SendUnequipAccessoryHatEvent(Text hat) { Send("UnequipHat", {{"Hat", hat}}); }
    void SendSongChallengeHatOpenEvent(Text hat) { Send("SongChallenge_Open", {{"Hat", hat}}); }
    void SendSongChallengeHatCloseEvent(Text hat) { Send("SongChallenge_Close", {{"Hat", hat}}); }
    void SendGiftHatEvent(Text hat) { Send("GiftHat", {{"Hat", hat}}); }
    void SendSongChallengeHatPlayEvent(int songId, Text hat) { Send("SongChallenge_Play", {{"SongID", songId}, {"Hat", hat}}); }
    void SendDailyRewardCollectEvent(int dayCount) { SendName("DailyRewards_Collect_Day", dayCount); }
    void SendAdConfirmationEvent(EAnalyticsAdConfirmation eventType, int eventValue = -1);

    // ---- The hub's messages. MaxValue and -1 are left out.
    static EAnalyticsInAppMessage GetInAppMessageEventType(EMessageAction actionType);
    void SendInAppMessageEvent(EAgeGroupEvent ageGroup, EMessageAction actionType, int parameter);
    void SendInAppMessageEvent(EAgeGroupEvent ageGroup, EAnalyticsInAppMessage eventType, int parameter);
    void SendInAppMessageCloseEvent(EAgeGroupEvent ageGroup, EMessageAction actionType, int parameter);

private:
    static AnalyticsParameter MapSong(int songId, ESongDifficulty difficulty, ESongMode mode);
    static AnalyticsParameter RealSong(int songId, ESongDifficulty difficulty, ESongMode mode);
    void SendAction(Text family, ESongPackActionEvent action, const AnalyticsParameter& song);
    void SendMapButton(Text name);
    void SendMessage(std::string name, EAgeGroupEvent ageGroup, int parameter);

    std::optional<float> m_SongGamePlayTimeStart;  // while that timer runs
};
