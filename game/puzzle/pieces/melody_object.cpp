/*
 * Plays a phrase from the melody pool and keeps track of whether it is still sounding. SetPhrase
 * registers the melody and stores the pool index that playing, stopping, tempo and duration all
 * use, so it has to come first. PlayAtVolume then works as a switch between PlayMelody and
 * StopMelody. A countdown in OnFrame notices when a phrase has run out by itself.
 */
#include "game/puzzle/pieces/melody_object.h"

#include "game/analytics/puzzle_analytics.h"
#include "game/core/context/game_controller.h"
#include "game/music/catalogue/melody_data.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/builder/puzzle_melody_block_data.h"
#include "game/puzzle/pieces/note_block_look.h"
#include "game/puzzle/pieces/phrase_picture.h"
#include "game/puzzle/pieces/progress_bar_puzzle_melody.h"
#include "game/puzzle/pieces/puzzle_melody_pool.h"
#include "game/puzzle/screen/puzzle_controls.h"
#include "game/puzzle/types/bird/birdie_controller.h"

COMPONENT(MelodyObject, NoteObject, playProgressBar)

namespace {
// A puzzle without a bird counts as ready.
bool IsBirdReady() { return !BirdieController::Instance() || BirdieController::Instance()->IsReady(); }
}  // namespace

void MelodyObject::OnFrame() {
    if (!m_IsPlaying) return;
    m_PlayTimer -= Time::Delta();
    if (m_PlayTimer > 0) return;
    m_IsPlaying = false;
    // Gives back the button that PlayAtVolume disabled when the phrase started.
    if (IsBirdReady()) PuzzleControls::EnableTempoButton(true);
}

void MelodyObject::SetPhrase(const PuzzleMelodyBlockData& phrase, std::string_view instrument) {
    SetNote(phrase.solutionNote);
    m_TailLengthMultiplier = phrase.melodyTailLengthMultiplier;
    m_MelodyPoolIndex = PuzzleMelodyPool::Instance()->AddMelody(phrase.melodyName, instrument);

    const MelodyData& melody = *NotNone(SongDataManager::Instance()->GetMelodyWithID(phrase.melodyId));
    m_ListNoteLengthMultiplier.clear();
    m_ListValidNotes.clear();
    // Stops at the shorter of the two lists, so both members end up with one entry for each step.
    for (size_t step = 0; step < std::min(melody.Notes().size(), melody.LengthMultiplier().size()); ++step) {
        m_ListNoteLengthMultiplier.push_back(melody.LengthMultiplier()[step]);
        // The first note of a step alone decides whether it is a rest.
        m_ListValidNotes.push_back(melody.Notes()[step].notes.at(0) != Note::Z);
    }
}

void MelodyObject::SetComposePuzzleController(PuzzleBaseController* builder) { m_ComposePuzzleController = builder; }

void MelodyObject::ShowPicture(int picture) { look->Get<PhrasePicture>()->Show(picture); }

// A countdown already running keeps its old duration; the new one is read at the next PlayMelody.
void MelodyObject::UpdateTempo() { PuzzleMelodyPool::Instance()->UpdateMelodyTempo(m_MelodyPoolIndex); }

float MelodyObject::MelodyDuration() const { return PuzzleMelodyPool::Instance()->GetMelodyDuration(m_MelodyPoolIndex); }

void MelodyObject::PlayAtVolume(float volume) {
    if (volume <= 0 || isMuted) return;
    const auto builder = PuzzleBaseController::Instance();
    // Until the bird is ready, the phrase simply starts: it is not switched off by a second call,
    // the other blocks are not stopped and the tempo button is left alone. The end scenario is
    // excepted and goes on to the switch below.
    if (!IsBirdReady() && !(builder && builder->IsPuzzleEndScenario())) return PlayMelody();

    // Has to be read before StopMelody clears it, or a second tap would start the phrase again.
    const bool wasPlaying = m_IsPlaying;
    StopMelody();
    if (m_ComposePuzzleController) m_ComposePuzzleController->StopNoteBlockMelodies();
    if (!wasPlaying) PlayMelody();
    // Enabled if this call stopped the phrase, disabled if it started it.
    PuzzleControls::EnableTempoButton(wasPlaying);
}

void MelodyObject::PlayMelody() {
    PuzzleMelodyPool::Instance()->PlayMelody(m_MelodyPoolIndex, &Owner());
    m_PlayTimer = MelodyDuration();
    ShowProgressBar(m_PlayTimer);
    m_IsPlaying = true;
}

void MelodyObject::StopMelody() {
    PuzzleMelodyPool::Instance()->StopMelody(m_MelodyPoolIndex);
    StopProgressBar();
    m_IsPlaying = false;
}

void MelodyObject::ShowProgressBar(float songDuration) {
    if (playProgressBar) playProgressBar->ShowFillUp(songDuration);
}

void MelodyObject::StopProgressBar() {
    if (playProgressBar) playProgressBar->Stop();
}

void MelodyObject::OnColliderTouchDown(Object*) {
    if (IsDisabled()) return;
    GameController::Instance()->isPuzzleNoteTapEnabled = false;
    PuzzleAnalytics::Instance()->AddNoteTap();
}

void MelodyObject::OnColliderTouchUp(Object*) {
    if (!IsDisabled()) PlayTapSound();
}
