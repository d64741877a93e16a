// A free SongItem's way through a rewarded video, where the Tuner switches advertising on.

#include "engine/data/content.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/sound/music_manager.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/presence.h"
#include "game/economy/ads_manager.h"
#include "game/library/packs/song_item.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/library/screen/library_screen.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/ui/popups/blockers.h"
#include "game/ui/popups/confirmation_pop_up.h"

// Each condition can rule the video out: advertising switched off, the tutorial song, an
// unfinished first-time tutorial, the save's own limit, or a price in the catalogue. A pack that
// the catalogue doesn't know has no price to test and passes that step.
bool SongItem::IsVideoOffered() const {
    const SaveManager& save = *SaveManager::Instance();
    if (!Tuner::Instance()->enableAdsAndroid || IsTutorial()) return false;
    if (save.TutorialState_FTUE() != EFirstTimeUserExperience::Finished || !save.IsSongVideoAdAvailable()) return false;
    const SongData* song = SongDataManager::Instance()->GetSongPack(SongId());
    if (song && song->priceValue != 0) return false;

    const AdsManager& ads = *AdsManager::Instance();
    // Offline the readiness of a video isn't asked; every song that isn't free keeps its offer,
    // and OnButtonSelect then turns to the lost connection pop-up.
    if (!ServerManager::Instance()->IsOnlineConnection()) return !ads.IsFreeSong(SongId());
    if (!ads.IsAdVideoReady() && Tuner::Instance()->debugVideoAds) Log::Info("no video is ready for pack ", SongId());
    return ads.IsAdVideoReady();
}

// Closes the list, asks if asking is switched on, then darkens and silences the game before the
// video. OnBackFromSongSelectedVideo has to undo the blocker, the mute, the music pause and the
// fade, so a step added here needs its counterpart there.
Routine SongItem::OnFadeToSongSelectedVideo() {
    // The follow-up is empty because this routine itself goes on once the list has gone.
    if (IsAnyShowing<SongSelectionPopUp>()) SongSelectionPopUp::Instance()->CloseAndThen([] {});
    while (IsAnyShowing<SongSelectionPopUp>()) co_await Step();

    if (AdsManager::Instance()->isAdConfirmationAndroid) {
        ConfirmationPopUp& question = *ConfirmationPopUp::Instance();
        co_await question.Ask(Content::Text("library/SongItem/Video Question"), true, IsAnyOpen<LibraryScreen>());
        using enum EAnalyticsAdConfirmation;
        const auto answer = question.IsAnswerYes() ? AdConfirmation_Play_SongItem : AdConfirmation_Cancel_SongItem;
        AnalyticsManager::Instance()->SendAdConfirmationEvent(answer, SongId());
        // A refusal leaves before the blocker, the mute and the fade, so there is nothing to
        // restore.
        if (!question.IsAnswerYes()) co_return SongSelectionPopUp::ComeBack();
    }

    Report(&SongEvents::SendSongPackAdConfirmEvent);
    // Goes up before the fade begins, so that taps can't reach the screen while it darkens.
    BlockerMaskFront::Instance()->Show();
    MusicManager::Instance()->MusicFadeOut();
    // Pairs with OnFadeInFromPause on the way back.
    MusicManager::Instance()->SetPauseAfterFadeOut(true);
    SoundManager::Instance()->MuteSound();
    SceneFader::Instance()->SetFadeState(ESceneFadeState::FadeOutPuzzle);
    while (!SceneFader::Instance()->IsFinishedFading()) co_await Step();
    AdsManager::Instance()->ShowRewardedVideo(*this);
}

// Sound, music and picture are restored for both outcomes before the result is looked at.
Routine SongItem::OnBackFromSongSelectedVideo(bool isSuccess) {
    SoundManager::Instance()->NormalizeSound();
    co_await MusicManager::Instance()->OnFadeInFromPause();
    SceneFader::Instance()->SetFadeState(ESceneFadeState::FadeIn);
    while (!SceneFader::Instance()->IsFinishedFading()) co_await Step();
    // Stays up until the fade has finished, and comes off before anything else opens.
    BlockerMaskFront::Instance()->Hide();
    // isVideoAd is left as it was, so a failed video doesn't open the pack.
    if (!isSuccess) co_return SongSelectionPopUp::ComeBack();
    Report(&SongEvents::SendSongPackAdWatchEvent);
    // The video has been watched, so this entry opens without another until UpdateContent decides
    // anew.
    isVideoAd = false;
    OpenSongPackModeSelection();
}
