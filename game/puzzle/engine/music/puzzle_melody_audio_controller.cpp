/*
 * Couples a note player with a progress clock, so that a phrase runs independently of the song.
 * Init ties the two together and has to come first; after that each command goes to both. Update
 * moves the clock before the player, which goes by it.
 */
#include "game/puzzle/engine/music/puzzle_melody_audio_controller.h"

void PuzzleMelodyAudioController::Init(std::string_view instrumentName, const SequencerTrackNoteController& trackNotesController,
                                       int melodyGridSlotCountX) {
    m_MelodyProgress->Init(melodyGridSlotCountX, true);
    m_Player.Init(instrumentName, trackNotesController);
    m_Player.ownClock = m_MelodyProgress.get();
}

void PuzzleMelodyAudioController::Update() {
    m_MelodyProgress->Update();
    m_Player.Update();
}

void PuzzleMelodyAudioController::RestartTrack(Object* playEffectTransform) {
    m_Player.playEffectTransform = playEffectTransform;
    // Play alone would let a paused clock go on from where it stood, as ContinueTrack wants it.
    m_MelodyProgress->Stop();
    m_MelodyProgress->Play();
    m_Player.RestartTrack();
    m_Player.Update();  // its first note sounds with the tap
}

void PuzzleMelodyAudioController::ContinueTrack() {
    m_MelodyProgress->Play();
    m_Player.ContinueTrack();
}

void PuzzleMelodyAudioController::PauseTrack() {
    m_MelodyProgress->Pause();
    m_Player.PauseTrack();
}

void PuzzleMelodyAudioController::StopTrack() {
    m_MelodyProgress->Stop();
    m_Player.StopTrack();
}
