#pragma once

#include "game/music/song/track_audio_controller.h"
#include "game/puzzle/engine/music/puzzle_track_progress.h"

// Plays the phrase of a phrase block by a clock of its own. Its owner keeps the table alive and calls Update once a frame.
class PuzzleMelodyAudioController {
public:
    void Init(std::string_view instrumentName, const SequencerTrackNoteController& trackNotesController,
              int melodyGridSlotCountX);
    void SetLooping(bool isLooping) { m_Player.isLooping = m_MelodyProgress->isLoopToggled = isLooping; }  // Init sets it
    void Update();

    void RestartTrack(Object* playEffectTransform = nullptr);
    void ContinueTrack();
    void PauseTrack();
    void StopTrack();

    bool IsPlaying() const { return m_MelodyProgress->IsPlaying(); }  // until a beat after its last note
    bool IsPaused() const { return m_MelodyProgress->IsPaused(); }

private:
    SequencerTrackAudioController m_Player;
    std::unique_ptr<PuzzleTrackProgress> m_MelodyProgress = std::make_unique<PuzzleTrackProgress>();  // stays where it is
};
