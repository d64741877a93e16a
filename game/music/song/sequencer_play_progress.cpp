#include "game/music/song/sequencer_play_progress.h"

#include "game/composer/composer.h"
#include "game/core/util/presence.h"
#include "game/music/song/sequencer_manager.h"

COMPONENT(SequencerPlayProgress, Component)

namespace {

template <class Screen>
Screen* IfOpen() {
    return IsAnyOpen<Screen>() ? Screen::Instance() : nullptr;
}

// The parts of the note editor that exist, while it is open.
template <class Part>
Part* InEditor() {
    return IfOpen<SequencerScreenTrackEditor>() ? Part::Instance() : nullptr;
}

}  // namespace

void SequencerPlayProgress::OnFrame() {
    if (IsAtEnd() && !isLoopToggled) return EndSong();
    while (IsAtEnd()) {
        BeginNextPass();
        m_PreviousGridSlot = -1;
    }
    ShowPosition();
}

void SequencerPlayProgress::Init() { SetLength(SequencerManager::Instance()->SongGridSlots()); }

void SequencerPlayProgress::Play() {
    Run();
    SetOn(true);
    if (auto* follower = InEditor<SequencerPlayheadFollowController>()) follower->SetActive(true);
}

void SequencerPlayProgress::Pause() {
    Hold();
    SetOn(false);
    if (auto* follower = InEditor<SequencerPlayheadFollowController>()) follower->SetActive(false);
}

void SequencerPlayProgress::Stop() {
    Rewind();
    m_PreviousGridSlot = -1;
    SetOn(false);
    if (auto* playhead = InEditor<SequencerEditorPlayheadPanel>()) playhead->StopTrack();
    if (auto* follower = InEditor<SequencerPlayheadFollowController>()) {
        follower->SetActive(false);
        follower->SetResetCameraPosition();
    }
}

void SequencerPlayProgress::Clear() {
    SetPlayheadLocation(0);
    m_PreviousGridSlot = -1;
}

void SequencerPlayProgress::ShowPosition() {
    const int column = CurrentGridSlot();
    if (column != std::exchange(m_PreviousGridSlot, column)) {
        if (auto* screen = IfOpen<SequencerScreenMain>()) {
            screen->PlaySongColumn(column, column);
        } else if (auto* editor = IfOpen<SequencerScreenTrackEditor>()) {
            editor->PlayColumn(column);
        }
    }
    if (auto* playhead = InEditor<SequencerEditorPlayheadPanel>()) {
        playhead->SetPlayheadGridX(static_cast<float>(CurrentGridSlotValue()));
    }
}

void SequencerPlayProgress::EndSong() {
    if (auto* screen = IfOpen<SequencerScreenMain>()) {
        screen->StopPlaying();
    } else if (auto* editor = IfOpen<SequencerScreenTrackEditor>()) {
        editor->StopPlaying();
    }
    if (IsPlaying()) Stop();  // between the two screens there is none to do it
}
