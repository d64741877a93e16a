/*
 * Picks one of two groups of zoom controls for a puzzle, or neither, and sends later requests to
 * the group that was picked. PuzzleStarted chooses the type and Show stores it; enabling, the hint
 * and the toggle state then branch on that stored type, so a call that doesn't suit it has no
 * effect.
 */
#include "game/puzzle/screen/puzzle_zoom_parent_controller.h"

#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/screen/button_puzzle_enable_zoom.h"
#include "game/puzzle/screen/button_puzzle_zoom.h"
#include "game/ui/bubbles/speech_bubbles.h"

COMPONENT(PuzzleZoomParentController, Component, parentZoomToggle, parentZoomInOut, buttonZoomIn, buttonZoomOut, buttonToggle,
          infoBubbleHoldAdjust, messageInfoHoldAdjust, zoomTapTimeMax)

void PuzzleZoomParentController::OnStart() { Show(m_ZoomType); }

void PuzzleZoomParentController::PuzzleStarted() {
    Clear();
    buttonToggle->SetToggleZoomIn(false);
    if (IsRiverPuzzleKind()) return Show(EZoomType::Toggle);
    // The river case has already returned, so a river puzzle of the tutorial pack keeps its
    // toggle.
    if (SongDataManager::IsCurrentlyTutorialSongPack() && !IsPuzzleKind(ELevelType::Compose)) return Show(EZoomType::Hidden);
    Show(EZoomType::InOut);
}

void PuzzleZoomParentController::Show(EZoomType type) {
    m_ZoomType = type;
    parentZoomToggle->SetActive(type == EZoomType::Toggle);
    parentZoomInOut->SetActive(type == EZoomType::InOut);
    // Reads the type stored above, so this switches off the buttons of the new group until a later
    // call enables them.
    EnableButtonInteraction(false, true);
}

void PuzzleZoomParentController::EnableButtonInteraction(bool enable, bool immediate) {
    if (m_ZoomType == EZoomType::InOut) {
        buttonZoomIn->EnableButtonInteraction(enable, immediate);
        buttonZoomOut->EnableButtonInteraction(enable, immediate);
    } else if (m_ZoomType == EZoomType::Toggle) {
        // Enabling also puts the toggle back to zoomed out; disabling leaves its state alone.
        if (enable) buttonToggle->SetToggleZoomIn(false);
        buttonToggle->EnableButtonInteraction(enable, immediate);
    }
}

void PuzzleZoomParentController::Clear() {
    buttonZoomIn->Clear();
    buttonZoomOut->Clear();
    HideInfoBubbles();
}

void PuzzleZoomParentController::EnableInfoBubble(bool enable) {
    if (!enable) return infoBubbleHoldAdjust->Hide(true);
    // The hint belongs to the two buttons, so showing is tied to their type, while hiding works
    // for any type.
    if (m_ZoomType == EZoomType::InOut) infoBubbleHoldAdjust->Show(messageInfoHoldAdjust);
}

void PuzzleZoomParentController::SetZoomIn(bool isZoomIn) {
    if (m_ZoomType == EZoomType::Toggle) buttonToggle->SetToggleZoomIn(isZoomIn);
}
