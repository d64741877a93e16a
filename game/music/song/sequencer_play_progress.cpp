/*
 * Switches its own component on with Play and off with Pause and Stop, so frames check for the end
 * only while it runs, and there either stop and report or begin the next pass.
 */
#include "game/music/song/sequencer_play_progress.h"

#include "game/music/song/sequencer_manager.h"

COMPONENT(SequencerPlayProgress, Component)

void SequencerPlayProgress::OnFrame() {
    if (IsAtEnd() && !isLoopToggled) {
        Stop();
        return onSongEnd.Raise();
    }
    while (IsAtEnd()) BeginNextPass();
}

void SequencerPlayProgress::Init() { SetLength(SequencerManager::Instance()->SongGridSlots()); }

void SequencerPlayProgress::Play(double delay) {
    Run(delay);
    SetOn(true);
}

void SequencerPlayProgress::Pause() {
    Hold();
    SetOn(false);
}

void SequencerPlayProgress::Stop() {
    Rewind();
    SetOn(false);
}
