/*
 * Shows a message with the world's input off and the HUD's on, and gives the world back on
 * continuing. At a puzzle's end the save decides whether the message appears; either way
 * OnContinue follows, at once or later, and places the swipe tutorial at the player.
 */
#include "game/puzzle/screen/puzzle_confirmation_speech_bubble.h"

#include "engine/interface/text.h"
#include "game/core/save/save_manager.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/ui/popups/pop_up_faders.h"

COMPONENT(PuzzleConfirmationSpeechBubble, Component, screenFader, parentContent, textMessage, OnContinue)
COMPONENT(PuzzleStartConfirmationSpeechBubble, PuzzleConfirmationSpeechBubble)
COMPONENT(PuzzleEndConfirmationSpeechBubble, PuzzleConfirmationSpeechBubble)

void PuzzleConfirmationSpeechBubble::Show(const std::string& message) {
    textMessage->SetText(message);
    PuzzleScreenController::Instance()->EnableWorldInput(false);
    PuzzleScreenController::Instance()->EnableHudInput(true);
    screenFader->Show();
    parentContent->SetActive(m_IsShowing = true);
}

void PuzzleConfirmationSpeechBubble::OnContinue() {
    // The end's Show may come here without having shown anything, so the fader is asked first.
    if (screenFader->IsShowing()) screenFader->Hide();
    parentContent->SetActive(m_IsShowing = false);
    PuzzleScreenController::Instance()->EnableWorldInput(true);
}

bool PuzzleEndConfirmationSpeechBubble::Show(const std::string& message, Object& player) {
    // Stored before the branch, because OnContinue reads it and may run within this very call.
    m_PlayerTransform = &player;
    if (SaveManager::Instance()->IsTutorialPuzzleEndMessage()) {
        PuzzleConfirmationSpeechBubble::Show(message);
    } else {
        OnContinue();
    }
    return IsShowing();
}

void PuzzleEndConfirmationSpeechBubble::OnContinue() {
    PuzzleConfirmationSpeechBubble::OnContinue();
    // Without a player there is no place for the tutorial; the bubble is closed by then all the
    // same.
    if (!m_PlayerTransform) return;
    PuzzleScreenController::Instance()->SetPuzzleEndSwipeTutorial(m_PlayerTransform->Position());
    PuzzleScreenController::Instance()->EnablePuzzleEndSwipeTutorial(true);
}
