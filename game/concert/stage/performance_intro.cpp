/*
 * Plays a pack's first visit. PerformanceManager calls SetUp while the scene is prepared and
 * starts Run once the music plays. Run waits for a tap or for enough of the song, sends the
 * soloist to the podium and opens the exit; the tap handler only sets a flag that Run polls each
 * frame. GoToMap then records that the intro was seen.
 */
#include "game/concert/stage/performance_intro.h"

#include "engine/drawing/particles/particle_system.h"
#include "engine/interface/button.h"
#include "game/analytics/events/concert_events.h"
#include "game/concert/band/solo_stage.h"
#include "game/concert/stage/performance_manager.h"
#include "game/concert/stage/performance_play_progress.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_fader.h"
#include "game/ui/behaviours/single_scale.h"

COMPONENT(PerformanceIntro, Component, positionSoloHideBoxes, buttonExitFullScreen, tapHint, buttonExit, scalerButtonExit,
          songIntroLoopWaitCount, applauseDuration, OnButtonExitFullScreen)

void PerformanceIntro::SetUp() {
    PerformanceManager::Instance()->solo->PlaceAt(*positionSoloHideBoxes, false);
    buttonExitFullScreen->SetActive(true);
    tapHint->Play();
}

Routine PerformanceIntro::Run() {
    while (!m_IsTapped && !IsWaitOver()) co_await Frame();
    // Applause comes only after a wait that ran out. A tap during this pause is still counted, but
    // doesn't shorten it.
    if (!m_IsTapped) co_await Seconds(applauseDuration);
    tapHint->Stop();
    const PerformanceManager& concert = *PerformanceManager::Instance();
    concert.solo->IntroWalk(concert.positionLeadInstrument, Tuner::Instance()->performanceIntroWalkDuration);

    ShowExit();
    scalerButtonExit->ScaleUp();
    // The exit is visible while it grows, but is switched on only when it has its full size.
    co_await Seconds(scalerButtonExit->scaleDuration);
    buttonExit->SetOn(true);
}

// A failed routine would otherwise leave the player without an exit, so everything that Run ends
// with is done here at once.
void PerformanceIntro::OnRoutineFailed(std::string_view) {
    ShowExit();
    buttonExit->SetOn(true);
    scalerButtonExit->ScaleUp();
}

void PerformanceIntro::ShowExit() {
    buttonExitFullScreen->SetActive(false);
    buttonExit->Owner().SetActive(true);
}

bool PerformanceIntro::IsWaitOver() const {
    const PerformancePlayProgress& clock = *PerformancePlayProgress::Instance();
    // With 0.5 the wait ends halfway through the song. The loop counter ends it too, whatever the
    // progress says then.
    return clock.LoopCycleCounter() > 1 || clock.SongProgressValue() >= songIntroLoopWaitCount;
}

void PerformanceIntro::OnButtonExitFullScreen() {
    // Only the first tap is counted and reported; exchange sets the flag and returns the old one
    // in a single step.
    if (std::exchange(m_IsTapped, true)) return;
    PerformanceManager::Instance()->CountSongPackPlay();
    PerformanceManager::Instance()->Report(&ConcertEvents::SendPerformanceSoloBoxEvent);
}

void PerformanceIntro::GoToMap() {
    GameController& game = *GameController::Instance();
    SaveManager& save = *SaveManager::Instance();
    save.SetScreenVisitedPerformanceIntro(true);
    save.SaveSongPackPerformanceIntro(game.currentSongPackID, game.mapSongDifficulty, game.mapSongMode, false);
    // The next concert reads its mode from here, so it is set up as an ordinary one.
    game.performanceMode = EPerformanceMode::Concert;
    SceneFader::Instance()->FadeOutUnlessCovered();
    GUIController::Instance()->SongPackSelected(game.mapSongDifficulty, game.mapSongMode);
}
