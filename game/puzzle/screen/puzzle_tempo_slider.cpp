/*
 * Lets the player change the tempo and spreads each accepted value to the label, GameController,
 * the sequencer, the tracks and the note blocks through SetTempo. A change made while the bird is
 * busy is not applied; it raises a flag, and OnFrame puts the slider back to the last accepted
 * tempo once that is possible. OnReset must run for a song before the player moves the slider, as
 * it sets the range and that first tempo.
 */
#include "game/puzzle/screen/puzzle_tempo_slider.h"

#include "engine/interface/slider.h"
#include "engine/interface/text.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/music/song/sequencer_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/music/puzzle_track_controller.h"
#include "game/puzzle/screen/covered_button.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/melody/button_one_by_one_mode.h"

COMPONENT(PuzzleTempoSlider, Component, button, parentSlider, tempoSlider, textTempo, OnTempoButton, ValueChanged)

namespace {
// While it is, the notes that it will land on are queued already.
bool IsBirdBusy() {
    const auto puzzle = PuzzleBaseController::Instance();
    const auto bird = BirdieController::Instance();
    return puzzle && bird && puzzle->IsPuzzleStarted() && !puzzle->IsPuzzleSolved() && !bird->IsReady();
}

bool IsPuzzleSolved() { return PuzzleBaseController::Instance() && PuzzleBaseController::Instance()->IsPuzzleSolved(); }
}  // namespace

void PuzzleTempoSlider::OnFrame() {
    const bool isAnswerPlaying = IsPuzzleSolved() && !PuzzleBaseController::Instance()->IsPuzzleEndRightSideReached();
    // If the slider went from 100 to 120 while the bird was busy, it returns to 100 here, but only
    // when the bird is ready and no solved answer is still playing.
    if (m_IsRevertPuzzleTempo && !IsBirdBusy() && !isAnswerPlaying) SetTempo(m_PreviousPuzzleTempo);
}

void PuzzleTempoSlider::Show() { Owner().SetActive(true); }
void PuzzleTempoSlider::Hide() { Owner().SetActive(false); }

void PuzzleTempoSlider::OnReset() {
    const float songTempo = DefaultSongTempo();
    // Moving the range can shift the value and call ValueChanged, which the flag makes harmless.
    // SetTempo below clears it again.
    m_IsRevertPuzzleTempo = true;  // a new range is no wish of the player
    // The range is widened if need be, so the song's own tempo can be set even when it lies
    // outside the tuner's limits.
    tempoSlider->SetRange(std::min(Tuner::Instance()->sequencerTempoMin, songTempo),
                          std::max(Tuner::Instance()->sequencerTempoMax, songTempo));
    SetTempo(songTempo);
    // Needed in its own right: EnableButtonInteraction returns early on an inactive object and
    // wouldn't close the slider.
    HideSlider();
    EnableButtonInteraction(false, true);
}

void PuzzleTempoSlider::EnableButtonInteraction(bool enable, bool immediate) {
    if (!Owner().IsActive()) return;
    // A solved puzzle overrides the request: the buttons stay off and the slider closes, whatever
    // the caller asked for.
    enable = enable && !IsPuzzleSolved();
    button->EnableButtonInteraction(enable, immediate);
    if (const auto oneByOne = ButtonOneByOneMode::Instance()) oneByOne->EnableButtonInteraction(enable, immediate);
    if (!enable) HideSlider();
}

void PuzzleTempoSlider::OnTempoButton() { parentSlider->SetActive(!parentSlider->IsActive()); }
void PuzzleTempoSlider::HideSlider() { parentSlider->SetActive(false); }
float PuzzleTempoSlider::Tempo() const { return tempoSlider->Value(); }

void PuzzleTempoSlider::ValueChanged() {
    if (IsBirdBusy()) m_IsRevertPuzzleTempo = true;
    // While a revert is pending further moves are ignored too, so m_PreviousPuzzleTempo keeps the
    // value to go back to.
    if (!m_IsRevertPuzzleTempo) SetTempo(Tempo());
}

// The slider keeps the exact value while the rest gets whole beats: at 99.6 the slider stays
// there, and label and sequencer show and play 100.
void PuzzleTempoSlider::SetTempo(float tempo) {
    const int beatsPerMinute = RoundToInt(tempo);
    m_IsRevertPuzzleTempo = false;
    m_PreviousPuzzleTempo = tempo;
    // Setting it without the event keeps ValueChanged from calling back into this method.
    tempoSlider->SetValueWithoutEvent(tempo);
    textTempo->SetText(Join(beatsPerMinute));
    GameController::Instance()->currentPuzzleTempo = beatsPerMinute;
    SequencerManager::Instance()->SetTempo(beatsPerMinute);
    if (const auto tracks = PuzzleTrackController::Instance()) tracks->UpdateTempo();
    if (const auto puzzle = PuzzleBaseController::Instance()) puzzle->UpdateNoteBlockTempo();
}

void PuzzleTempoSlider::ResetSongTempo() {
    GameController::Instance()->currentPuzzleTempo = DefaultSongTempo();
    SequencerManager::Instance()->SetTempo(DefaultSongTempo());
}

// Reads the tempo on the first call and keeps it, because SetTempo later overwrites the value in
// GameController. The first call must therefore come before any change by the player; OnReset sees
// to that.
int PuzzleTempoSlider::DefaultSongTempo() {
    if (!m_DefaultSongTempo) m_DefaultSongTempo = GameController::Instance()->currentPuzzleTempo;
    return *m_DefaultSongTempo;
}
