/*
 * Shows the day's challenge on one card, which the first refresh makes and later ones reuse, and
 * starts its run. Opening the window, a new local date and a press on play each lead to Refresh,
 * which also notes the day it has drawn. Play comes from the button or the keyboard and ends in
 * DailyChallengeManager, whose answer decides whether the start event is sent.
 */
#include "game/practice/challenge/daily_challenge_pop_up.h"

#include "engine/interface/button.h"
#include "engine/interface/canvas_group.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/input/keyboard_input_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/practice/challenge/challenge_card.h"
#include "game/practice/challenge/daily_challenge_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/world/hub/hub_widgets.h"

COMPONENT(DailyChallengePopUp, PopUpController, card, parentCard)

namespace {
bool IsStartingRun() { return PracticeModeManager::Instance()->IsStartingRun() || SceneLauncher::IsSceneLoading(); }
}  // namespace

void DailyChallengePopUp::OnStart() {
    SceneLauncher::OnStartLoading().Add(this, [this](ESceneType) {
        if (IsShowing()) ForceClose();
        // The card is cleared even when the window isn't showing, since it outlives each closing.
        if (m_Card) m_Card->Clear();
    });
    PopUpController::OnStart();
}

void DailyChallengePopUp::OnFrame() {
    if (!m_Card) return;
    // While a run is starting the card stays as it is, even if the date changes under it.
    if (IsOpen() && Clock::LocalNow().Date() != m_ShownDay && !IsStartingRun()) Refresh();  // midnight has come
    // The musician is no picture of the canvas, and can't fade with the window: it grows with it.
    const float shown = parentCard->Get<CanvasGroup>()->alpha;
    m_Card->parentCharacters->SetLocalScale({shown, shown, 1});
}

void DailyChallengePopUp::ShowPopUp() {
    HubWidgets::OnOpenPopUp();
    Open();
    Refresh();
}

void DailyChallengePopUp::Refresh() {
    if (!m_Card) {
        m_Card = Instantiate(*card, {.parent = parentCard.Get()}).Get<ChallengeCard>();
        m_Card->buttonPlay->onClick.Add(this, [this] { OnPlay(); });
    }
    m_ShownDay = Clock::LocalNow().Date();
    m_Card->Refresh();
}

// It stays until the screen is covered.
void DailyChallengePopUp::OnPlay() {
    // The window is still open after a start, so a second press can arrive; the flag turns it
    // away.
    if (!IsOpen() || DailyChallengeManager::Instance()->isDailyChallenge) return;
    Refresh();  // another device may have played it
    if (!m_Card->OffersPlay() || !DailyChallengeManager::Instance()->StartChallenge()) return;
    AnalyticsManager::Instance()->SendDailyChallengeStartedEvent();
}

void DailyChallengePopUp::OnClosed() { HubWidgets::OnClosePopUp(); }

void DailyChallengePopUp::OnKeyboardInput(EKeyboardInput input) {
    if (IsStartingRun()) return;
    if (input == EKeyboardInput::Escape) return OnExit();
    // Whatever input isn't Escape counts as play.
    OnPlay();
}
