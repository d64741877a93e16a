/*
 * Plays a scripted talk one line at a time. PrepareDialog picks the row of the current puzzle,
 * StartDialog raises the fader and says the first line, and each click goes on to the next until
 * EndDialog clears the screen. PrepareDialog has to run first, since the others work from the row
 * and the line counter that it sets.
 */
#include "game/puzzle/screen/puzzle_dialog.h"

#include "engine/interface/button.h"
#include "game/core/context/game_controller.h"
#include "game/ui/behaviours/looping.h"
#include "game/ui/bubbles/speech_bubbles.h"
#include "game/ui/popups/pop_up_faders.h"

ENUM(PuzzleDialog::EDialogCharacter, Solo, Finga, Sticky)
RECORD(PuzzleDialog::Dialog, songId, levelNumber, puzzleNumber, character, message)
COMPONENT(PuzzleDialog, Component, dialog, backgroundFader, buttonHitArea, characters, speechBubbleSolo, speechBubbleMusician,
          OnClick)

void PuzzleDialog::PrepareDialog() {
    const GameController& game = *GameController::Instance();
    const auto found = std::ranges::find_if(dialog, [&](const Dialog& row) {
        return row.songId == game.currentSongPackID && row.levelNumber == game.currentLevelNumber &&
               row.puzzleNumber == game.currentPuzzleNumber;
    });
    m_DialogIndex = found == dialog.end() ? -1 : static_cast<int>(found - dialog.begin());
    // One before the first line, as NextDialogLine counts up before it reads.
    m_CurrentDialogLine = -1;
}

void PuzzleDialog::StartDialog() {
    if (!IsValidDialog()) return;
    EnableFader(true);
    NextDialogLine();
}

void PuzzleDialog::NextDialogLine() {
    const Dialog& talk = dialog.at(m_DialogIndex);
    // With two messages the counter goes to 0 and 1, and the third call makes it 2 and ends the
    // talk.
    if (++m_CurrentDialogLine >= std::ssize(talk.message)) return EndDialog();
    // No taps until Say has put up its line, or two lines would wait side by side.
    buttonHitArea->Owner().SetActive(false);
    Say(talk.character.at(m_CurrentDialogLine), talk.message.at(m_CurrentDialogLine));
}

// The text is taken by value: the routine outlives the call and needs its own copy.
Routine PuzzleDialog::Say(EDialogCharacter speaker, std::string message) {
    OffsetTransform& figure = *characters.at(static_cast<size_t>(speaker));
    if (!figure.Owner().IsActive()) {
        figure.Owner().SetActive(true);
        figure.Activate();
    }
    while (backgroundFader->IsFading() || figure.IsActive()) co_await Frame();
    const bool isSolo = speaker == EDialogCharacter::Solo;
    (isSolo ? speechBubbleMusician : speechBubbleSolo)->Hide(true);
    (isSolo ? speechBubbleSolo : speechBubbleMusician)->Show(message);
    buttonHitArea->Owner().SetActive(true);
}

void PuzzleDialog::EndDialog() {
    // Stops a Say that still waits, which would otherwise bring up its bubble after all is hidden.
    StopRoutines();
    HideAll();
    EnableFader(false);
}

void PuzzleDialog::HideAll() {
    buttonHitArea->Owner().SetActive(false);
    speechBubbleSolo->Hide(true);
    speechBubbleMusician->Hide(true);
    for (const Ref<OffsetTransform>& figure : characters) {
        figure->ResetToDefault();
        figure->Owner().SetActive(false);
    }
}

void PuzzleDialog::EnableFader(bool enable) {
    if (enable) return backgroundFader->Show();
    backgroundFader->Hide();
}

bool PuzzleDialog::IsActive() const { return backgroundFader->IsShowing() || backgroundFader->IsFadingOut(); }
