/*
 * Runs the pop-up for a player without hearts, from the offer to whatever comes after it. Coins,
 * diamonds, a video or a heart that grows back each end in CloseFor, which stores an EAction;
 * OnClosed then reads it to resume the puzzle, leave it, load the chosen level, offer currency or
 * start the video. The scene type noted in ShowPopUp steers these choices. In a puzzle, HoldPuzzle
 * stops the game before the pop-up opens, and ContinuePuzzle undoes that when play resumes.
 */
#include "game/economy/lost_hearts_pop_up.h"

#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/music_manager.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/time_utils.h"
#include "game/economy/heart_container.h"
#include "game/economy/purchase/missing_currency_pop_up.h"
#include "game/economy/purchase/wallet.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/outreach/youtube_player.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "game/puzzle/engine/level/puzzle_level_timer.h"
#include "game/puzzle/screen/canvas_puzzle_manager.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/popups/base_pop_up.h"
#include "game/ui/popups/blockers.h"
#include "game/world/map/map_return_manager.h"
#include "game/world/map/map_save.h"

COMPONENT(LostHeartsPopUp, PopUpController, buttonDiamondSide, buttonVideoSide, buttonCoinCenter, textDiamondCost, textCoinCost,
          textDiamondHearts, textCoinHearts, textVideoHearts, textHeartTimer, offerHint, OnBuyWithCoins, OnBuyWithDiamonds,
          OnWatchVideo)

namespace {
int PriceIn(EPriceType currency) {
    const Tuner& tuner = *Tuner::Instance();
    return currency == EPriceType::Coins ? tuner.playerHeartRefillCoins : tuner.playerHeartRefillDiamonds;
}

// The map's return queue has more to show over it.
bool IsMapKeepingFader() {
    const auto queue = MapReturnManager::Instance();
    // Outside the map, or where no queue exists, the answer is false and the fader may be hidden.
    return queue && SceneLauncher::IsMap() && !queue->IsFadeInAllowed();
}

// Counterpart of ContinuePuzzle: what is hidden, paused or stopped here must be restored there.
// The event system is switched on so that the pop-up's buttons react over the puzzle.
void HoldPuzzle() {
    if (const auto canvas = CanvasPuzzleManager::Instance()) canvas->ShowMain(false);
    if (const auto clock = PuzzleLevelTimerManager::Instance()) clock->Pause();
    SaveManager::Instance()->FinishHeartTimeProgressPause();  // who waits here gets a heart
    InstrumentManager::Instance()->FadeOutAllInstruments();
    GUIController::Instance()->EnableEventSystem(true);
    TimeScaleUtils::PauseTime();
}

void ContinuePuzzle() {
    TimeScaleUtils::ResetTime();
    if (const auto clock = PuzzleLevelTimerManager::Instance()) clock->Continue();
    if (const auto canvas = CanvasPuzzleManager::Instance()) canvas->ShowMain(true);
    // The pause ended by HoldPuzzle starts again, but only below full hearts, where there is still
    // something to grow.
    if (!SaveManager::Instance()->IsFullHearts()) SaveManager::Instance()->StartHeartTimeProgressPause();
}
}  // namespace

void LostHeartsPopUp::OnStart() {
    PopUpController::OnStart();
    buttonDiamondSide->SetActive(false);
    buttonVideoSide->SetActive(false);
}

void LostHeartsPopUp::OnFrame() {
    textHeartTimer->SetText(HeartContainer::CountdownText());
    if (!IsOpen()) return;
    HeartContainer::GrowHearts();
    // A heart that has grown back ends the wait without a purchase. The IsOpen check above keeps a
    // closed pop-up from running GoOn on each frame.
    if (SaveManager::Instance()->PlayerHearts() > 0) GoOn();
}

void LostHeartsPopUp::ShowPopUp() {
    // Noted once, because buying, the video and the exit all choose their way by the scene in
    // which the pop-up was shown.
    m_SceneType = SceneLauncher::CurrentSceneType();
    textCoinCost->SetText(Join(PriceIn(EPriceType::Coins)));
    textDiamondCost->SetText(Join(PriceIn(EPriceType::Diamonds)));
    for (Text* gain : {textCoinHearts, textDiamondHearts}) gain->SetText(Join("+", Tuner::Instance()->playerHeartsMax));
    textVideoHearts->SetText(Join("+", 1));
    // The hint compares coins only, at the same price that Buy will ask.
    offerHint->SetActive(Wallet::Balance(EPriceType::Coins) >= PriceIn(EPriceType::Coins));
    if (m_SceneType == ESceneType::Puzzle) HoldPuzzle();
    Open();
}

void LostHeartsPopUp::Clear() {
    if (IsShowing()) ForceClose();
    Base().HideFader(true);  // a closing may have left it
}

void LostHeartsPopUp::SetSelectedLevel(Object& levelButton, int levelNumber) {
    m_SelectedLevelButton = &levelButton;
    m_SelectedLevelNumber = levelNumber;
}

void LostHeartsPopUp::SendButtonEvent(EButtonType button, EPriceType balance) const {
    AnalyticsManager::Instance()->SendButtonEvent(EPopUpType::PopUpLostHearts, button, Wallet::Balance(balance));
}

// ---- Buying

void LostHeartsPopUp::Buy(EPriceType currency) {
    if (!IsOpen()) return;
    m_CurrencyType = currency;
    // With a price of 100 and a balance of 30, 70 are missing; with a balance of 150 the
    // difference of -50 is clamped to 0 and the purchase goes through.
    m_MissingCurrencyValue = std::max(PriceIn(currency) - Wallet::Balance(currency), 0);
    if (m_MissingCurrencyValue == 0) {
        if (!SaveManager::Instance()->IsFullHearts()) Pay(PriceIn(currency));  // they may have grown back meanwhile
        // Reached with full hearts too: the player then goes on without being charged.
        CompletePurchase();
    } else {
        CloseFor(EAction::MissingCurrency);
    }
}

void LostHeartsPopUp::Pay(int price) {
    const bool isCoins = m_CurrencyType == EPriceType::Coins;
    Wallet::Pay({m_CurrencyType, price});
    SaveManager::Instance()->ResetPlayerHearts();
    Wallet::RefreshCounters();
    SoundManager::Instance()->PlaySoundPurchase();
    // Sent after the payment, so the reported balance is what remains.
    SendButtonEvent(isCoins ? EButtonType::HeartRefillCoins : EButtonType::HeartRefillDiamonds, m_CurrencyType);
    AnalyticsManager::Instance()->SendResourceEventSink(m_CurrencyType, price, EPurchaseCategory::LifeRefill,
                                                        Enum::Name(EAnalyticsItemName::HeartRefill));
}

// Shared end of a purchase and a watched video. A level chosen on a map starts at once; in a
// puzzle or on the hub the pop-up just closes, and on the hub an enabled practice canvas also gets
// its play confirmed.
void LostHeartsPopUp::CompletePurchase() {
    const bool isLevelChosen = m_SelectedLevelButton && m_SceneType != ESceneType::Puzzle && m_SceneType != ESceneType::Hub;
    if (isLevelChosen) return CloseFor(EAction::MapPlay);
    GoOn();
    if (m_SceneType != ESceneType::Hub || !CommonAssetsManager::Instance()->IsCanvasEnabled(ECommonAsset::PracticeMode)) return;
    if (const auto practice = PracticeModePopUp::Instance()) practice->OnPlayConfirmed();
}

// Brings back music and picture where FadeToVideo had taken them away; after a plain purchase both
// checks may simply fail.
void LostHeartsPopUp::GoOn() {
    if (MusicManager::Instance()->IsPaused())
        MusicManager::Instance()->FadeInFromPause(MusicManager::Instance()->musicFadeInDuration);
    if (SceneFader::Instance()->IsFadedOut()) SceneFader::Instance()->SetFadeState(ESceneFadeState::FadeIn);
    ClosePopUp();
}

// ---- The video

void LostHeartsPopUp::OnWatchVideo() {
    if (!ServerManager::Instance()->IsOnlineConnection()) {
        // Offline, the pop-up stays open, so the player can still choose another offer.
        LostWifiPopUp::Instance()->Show(&Owner(), false);
        return;
    }
    SendButtonEvent(EButtonType::HeartRefillVideo, EPriceType::Diamonds);
    // The blocker goes up before the closing and stays through the fade; FadeToVideo or
    // BackFromValidVideo takes it down, depending on the path.
    BlockerMaskFront::Instance()->Show();
    CloseFor(EAction::Video);
}

// Runs after the pop-up has closed and takes one of two paths. Without YouTube ads it fades out,
// waits for the fade to end and grants the heart directly; otherwise it describes the next scene
// to the player and hands over to it.
Routine LostHeartsPopUp::FadeToVideo() {
    MusicManager::Instance()->MusicFadeOut();
    MusicManager::Instance()->SetPauseAfterFadeOut(true);
    SoundManager::Instance()->MuteSound();
    if (!Tuner::Instance()->isYoutubeAds) {
        SceneFader::Instance()->SetFadeState(ESceneFadeState::FadeOutPuzzle);
        while (!SceneFader::Instance()->IsFinishedFading()) co_await ServiceStep();
        BackFromValidVideo();
        co_return;
    }
    const bool isLevelChosen = IsMapScene(m_SceneType) && m_SelectedLevelButton;
    // Set before leaving, because the video is followed directly by the puzzle, which needs to
    // know its level. Without a chosen level on a map, the video leads back to the scene it came
    // from.
    if (isLevelChosen) GameController::Instance()->SetCurrentLevelParameters(m_SelectedLevelNumber);
    YoutubePlayer::Next() = {
        .nextScene = isLevelChosen ? ESceneType::Puzzle : m_SceneType, .isRandomVideo = true, .isRefillHearts = true};
    BlockerMaskFront::Instance()->Hide();
    GUIController::Instance()->YoutubePlayer();
}

void LostHeartsPopUp::BackFromValidVideo() {
    SoundManager::Instance()->SoundFadeIn();
    // The heart is added before CompletePurchase, which may start a level straight away.
    SaveManager::Instance()->AddPlayerHearts(1);
    BlockerMaskFront::Instance()->Hide();
    CompletePurchase();
}

// ---- Closing

void LostHeartsPopUp::OnExit() {
    if (!IsOpen()) return;
    SendButtonEvent(EButtonType::LostHeartsExit, EPriceType::Coins);
    if (m_SceneType == ESceneType::Puzzle) {
        SoundManager::Instance()->MuteSound();
        // The puzzle isn't resumed here: OnClosed confirms its exit instead, and time stays paused
        // until then as far as this pop-up is concerned.
        return CloseFor(EAction::PuzzleExit);
    }
    ClosePopUp();
    MusicManager::Instance()->Continue();
}

void LostHeartsPopUp::CloseFor(EAction action) {
    // Stored before closing, since both EnableWorldInput and OnClosed decide by it. Leaving a
    // puzzle or starting a level keeps the fader up, as the scene is about to change.
    m_Action = action;
    const bool isHideFader = !IsMapKeepingFader() && action != EAction::PuzzleExit && action != EAction::MapPlay;
    if (IsOpen()) return Close(isHideFader);
    EnableWorldInput(true);  // it has closed for a video
    // An already closed pop-up can't close again, so its closing steps are run by hand. After a
    // video this carries out the new action, such as MapPlay, in place of the earlier Video.
    OnClosed();
}

void LostHeartsPopUp::EnableWorldInput(bool enable) {
    // Switching input off passes through for every action, but switching it on only for Continue.
    // The other actions lead to another screen or scene, and the world must not take taps in
    // between.
    if (!enable || m_Action == EAction::Continue) PopUpController::EnableWorldInput(enable);
}

void LostHeartsPopUp::OnClosed() {
    switch (m_Action) {
        case EAction::Continue:
            // Asks for the current scene rather than the noted one, since the held puzzle objects
            // belong to the scene that is running.
            if (SceneLauncher::IsPuzzle()) ContinuePuzzle();
            break;
        case EAction::PuzzleExit: PuzzlePauseMenuController::Instance()->SetExitPuzzleConfirmed(true); break;
        case EAction::MapPlay:
            // The indicator appears only over a picture that is already dark, as after the fade to
            // a video.
            SceneFader::Instance()->EnableLoadingIndicator(SceneFader::Instance()->IsFadedOut());
            MapSave::SetLatestLevel(m_SelectedLevelNumber);
            // The level must be set before loading starts, as StartLoadingLevel is given no
            // number.
            GameController::Instance()->SetCurrentLevelParameters(m_SelectedLevelNumber);
            GameController::Instance()->StartLoadingLevel();
            break;
        case EAction::MissingCurrency:
            MissingCurrencyPopUp::Instance()->SetComingFrom(EComingFrom::LostHeartsPopUp);
            // Passes on the currency and shortfall that Buy worked out just before closing.
            MissingCurrencyPopUp::Instance()->ShowPopUp(m_CurrencyType, m_MissingCurrencyValue);
            break;
        case EAction::Video: Start(*GUIController::Instance(), FadeToVideo()); break;  // its own object sleeps now
    }
}
