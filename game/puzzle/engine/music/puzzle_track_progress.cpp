/*
 * Sizes a track's clock to its columns plus one beat's worth, and at the end either starts another
 * pass or rewinds.
 */
#include "game/puzzle/engine/music/puzzle_track_progress.h"

#include "game/music/song/sequencer_manager.h"

void PuzzleTrackProgress::Init(int puzzleGridSlotCountX, bool isLooping) {
    Rewind();
    SetLength(puzzleGridSlotCountX + SequencerManager::Instance()->gridNoteLengthSteps);
    isLoopToggled = isLooping;
}

void PuzzleTrackProgress::Update() {
    if (!IsPlaying() || !IsAtEnd()) return;
    if (!isLoopToggled) return Rewind();
    BeginNextPass();
}
