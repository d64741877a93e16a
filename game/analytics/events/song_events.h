/*
 * Reports what happens around songs, from the list to the shop, as named analytics events. Most
 * senders are one-liners that hand a fixed name and a few parameters to the inherited Send().
 * Those about a pack first turn it into a single parameter with MapSong() or RealSong(), while
 * choices, map buttons and hub messages go through private helpers. The inheritance is protected,
 * so outside callers can reach only the senders offered here. The one piece of state held in this
 * class is the start of the gameplay timer; the caller brings everything else.
 */
#pragma once

#include "game/analytics/events/event_family.h"

// A song pack as it is played.
struct ReportedPack {
    // A pack filled with nothing but an id counts as Easy and Default, so set the other two
    // whenever they differ.
    int songId = 0;
    ESongDifficulty difficulty = ESongDifficulty::Easy;
    ESongMode mode = ESongMode::Default;

    static ReportedPack Current();
};

// Song packs from the list to the map, the shop, and the hub's messages.
class SongEvents : protected EventFamily {
public:
    // The id under which a pack's progress is saved; while an own song is played, the id as it is.
    static int GetRealSongPackId(int songId);  // for the difficulty and mode that are being played
    // Difficulty and mode come with the argument here, so a caller can ask about a pack other than
    // the one being played.
    static int GetRealSongPackId(const ReportedPack& pack);

    // ---- Song packs
    void SendSongPackOpenEvent(const ReportedPack& pack) { Send("SongOpen", {MapSong(pack)}); }
    void SendSongPackFirstTimeEvent(const ReportedPack& pack) { Send("SongFirstTime", {MapSong(pack)}); }
    void SendFirstSongPurchasedEvent(const ReportedPack& pack) { Send("FirstSongPurchased", {MapSong(pack)}); }
    void SendSongPackReturnWithAdsEvent(const ReportedPack& pack) { Send("SongReturnWithAds", {MapSong(pack)}); }
    void SendSongPackReturnWithoutAdsEvent(const ReportedPack& pack) { Send("SongReturnWithoutAds", {MapSong(pack)}); }
    void SendSongPackAdConfirmEvent(const ReportedPack& pack) { Send("SongAdConfirm", {MapSong(pack)}); }
    void SendSongPackAdWatchEvent(const ReportedPack& pack) { Send("SongAdWatch", {MapSong(pack)}); }
    // This event and the four open and close events further down report the pack through
    // RealSong(), the others in this section through MapSong(). Keep the right helper when copying
    // a line.
    void SendPreviewButtonEvent(const ReportedPack& pack) { Send("SongPreview", {RealSong(pack)}); }
    void SendSongPackCompletedEvent(const ReportedPack& pack) { Send("SongCompleted", {MapSong(pack)}); }
    void SendRequiredInstrumentsOpenEvent(const ReportedPack& pack) { Send("RequiredInstruments_Open", {RealSong(pack)}); }
    void SendRequiredInstrumentsCloseEvent(const ReportedPack& pack) { Send("RequiredInstruments_Close", {RealSong(pack)}); }
    void SendSelectFirstSongOpenEvent(const ReportedPack& pack) { Send("SelectFirstSong_Open", {RealSong(pack)}); }
    void SendSelectFirstSongCloseEvent(const ReportedPack& pack) { Send("SelectFirstSong_Close", {RealSong(pack)}); }

    // ---- The choice of puzzles, concert or composer
    void SendSongPackSelectAction(ESongPackActionEvent action, const ReportedPack& pack) {
        SendAction("SongPackSelectAction_", action, MapSong(pack));
    }
    // Own songs, published songs and templates are reported by name, not as a ReportedPack, so
    // neither song helper is involved. The single pair of braces builds one parameter, which is
    // what SendAction() takes; Send() takes a list, hence the double braces elsewhere.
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
    // The other two challenge events carry the hat alone; which song was played with it is told
    // only here.
    void SendSongChallengeHatPlayEvent(int songId, Text hat) { Send("SongChallenge_Play", {{"SongID", songId}, {"Hat", hat}}); }
    void SendDailyRewardCollectEvent(int dayCount) { SendName("DailyRewards_Collect_Day", dayCount); }
    // A caller without a number to report leaves the value at -1.
    void SendAdConfirmationEvent(EAnalyticsAdConfirmation eventType, int eventValue = -1);

    // ---- The hub's messages. MaxValue and -1 are left out.
    static EAnalyticsInAppMessage GetInAppMessageEventType(EMessageAction actionType);
    // The enum type alone picks the overload: this one takes the message's action, the next an
    // event type that is already known. GetInAppMessageEventType() leads from the first to the
    // second.
    void SendInAppMessageEvent(EAgeGroupEvent ageGroup, EMessageAction actionType, int parameter);
    void SendInAppMessageEvent(EAgeGroupEvent ageGroup, EAnalyticsInAppMessage eventType, int parameter);
    void SendInAppMessageCloseEvent(EAgeGroupEvent ageGroup, EMessageAction actionType, int parameter);

private:
    static AnalyticsParameter MapSong(const ReportedPack& pack);
    static AnalyticsParameter RealSong(const ReportedPack& pack);
    void SendAction(Text family, ESongPackActionEvent action, const AnalyticsParameter& song);
    void SendMapButton(Text name);
    void SendMessage(std::string name, EAgeGroupEvent ageGroup, int parameter);

    // Empty means that no timer runs. A plain float could not say so, because 0 is a possible
    // start time.
    std::optional<float> m_SongGamePlayTimeStart;  // while that timer runs
};
