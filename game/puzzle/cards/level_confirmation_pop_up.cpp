/*
 * Shows a map level before it is played and starts it on request. ShowPopUp keeps the level number
 * that the other methods work with. OnPlay only marks the wish and closes the card; the loading
 * begins in OnClosed. The mark also holds back canvas and world input until Clear removes it at
 * the scene switch.
 */
#include "game/puzzle/cards/level_confirmation_pop_up.h"

#include "engine/interface/text.h"
#include "game/core/context/game_controller.h"
#include "game/core/util/text_utils.h"
#include "game/puzzle/cards/level_time_box.h"
#include "game/puzzle/cards/star_row.h"
#include "game/puzzle/engine/level/level_save.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/world/map/map_save.h"

COMPONENT(LevelConfirmationPopUp, PopUpController, titleLevel, textRibbon, stars, contentTimeAttack, OnPlay)

void LevelConfirmationPopUp::ShowPopUp(int levelNumber) {
    // A second tap while the card is showing must not change the level number under it.
    if (IsShowing()) return;
    m_LevelNumber = levelNumber;
    m_IsPlayAction = false;
    textRibbon->SetText(Join(titleLevel, levelNumber));
    stars->Show(MapSave::Stars(levelNumber));
    ShowBestTime();
    Open();
}

void LevelConfirmationPopUp::ShowBestTime() {
    const float time = LevelSave::BestTime(m_LevelNumber);
    // A best time of 0 stands for none, so the box is hidden then.
    contentTimeAttack->Owner().SetActive(time != 0 && TunerPuzzles::Instance()->isShowMapLevelCompletionTime);
    contentTimeAttack->Show(time, TextUtils::IsHoursInSeconds(time));
}

void LevelConfirmationPopUp::OnPlay() {
    if (!IsOpen()) return;
    MapSave::SetLatestLevel(m_LevelNumber);
    m_IsPlayAction = true;
    Close(false);
}

void LevelConfirmationPopUp::OnClosed() {
    // Closed without Play, the card has nothing more to do.
    if (!m_IsPlayAction) return;
    GameController::Instance()->SetCurrentLevelParameters(m_LevelNumber);
    GameController::Instance()->StartLoadingLevel();
}

void LevelConfirmationPopUp::Clear() {
    // The mark is cleared before ForceClose, so the overrides below pass their calls on again and
    // OnClosed can't start the level twice. It is also a reason to close by itself, since the
    // shade may stand after the card has gone.
    if (std::exchange(m_IsPlayAction, false) || IsShowing()) ForceClose();
}

// After Play its shade stands, and the map stays deaf, until the screen is covered.
void LevelConfirmationPopUp::EnableCanvas(bool enable) {
    if (!m_IsPlayAction) PopUpController::EnableCanvas(enable);
}

void LevelConfirmationPopUp::EnableWorldInput(bool enable) {
    if (!m_IsPlayAction) PopUpController::EnableWorldInput(enable);
}
