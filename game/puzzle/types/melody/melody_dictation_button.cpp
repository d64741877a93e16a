/*
 * Turns the melody to be found into a table of notes and plays it when the creature is tapped. The
 * SetSolutionNotes overloads and SetChordNotes fill the table through BeginDictation, which hands
 * it to the audio controller. A tap runs PlaySolution, which plays either the current step or a
 * segment, waits for its end and puts the creature to rest. While it plays, each column reported
 * by the audio controller is translated into the index of the step that has to pulse. Pausing,
 * resuming and stopping work only on a dictation that is under way.
 */
#include "game/puzzle/types/melody/melody_dictation_button.h"

#include <algorithm>
#include <numeric>

#include "engine/drawing/animation/animator.h"
#include "game/concert/band/npc_accessories.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/keyboards/keyboards.h"
#include "game/music/catalogue/melody_data.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/sequencer_song.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/music/track_laying.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_melody_pool.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_controls.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/chord/snakebro_controller.h"
#include "game/puzzle/types/melody/button_one_by_one_mode.h"
#include "game/ui/behaviours/beat_animation.h"

COMPONENT(MelodyDictationButton, PuzzleCreature, myBeatAnimation)

using TrackLaying::Columns;

namespace {
const std::string& PuzzleInstrument() { return GameController::Instance()->currentPuzzleInstrument; }
// Not while the bird walks in or jumps.
bool MayPlay() {
    const auto bird = BirdieController::Instance();
    const auto puzzle = PuzzleBaseController::Instance();
    // Either condition is enough, so in the end scenario the dictation can be heard whatever the
    // bird does.
    return (bird && bird->IsReady()) || (puzzle && puzzle->IsPuzzleEndScenario());
}

bool DoStepsPulse() {
    if (!IsRiverPuzzleKind()) return IsPuzzleKind(ELevelType::Stairs, ELevelType::Melody, ELevelType::Compose);
    return Tuner::Instance()->IsRiverPuzzleNoteSlots() || !TunerPuzzles::Instance()->isRiverPuzzleFixedUnmovableBlock;
}

void ClearKeyColors() {
    if (const auto piano = PuzzlePianoKeyboardManager::Instance()) piano->DisableKeyColors();
}
}  // namespace

void MelodyDictationButton::OnCreate() {
    m_AudioController.onNoteStart.Add(this, [this](int gridX) { UpdateSnapGuideEffects(gridX); });
}

void MelodyDictationButton::OnFrame() { m_AudioController.Update(); }

BeatAnimationController* MelodyDictationButton::BeatAnimation() const { return myBeatAnimation; }

void MelodyDictationButton::TakeInstrument(std::string_view instrumentId) {
    // The new body has to be in place before its animator and beat animation are looked up.
    // BeginDictation passes on the beat animation of that moment, so the instrument should be
    // taken before the notes are set.
    npcAccessories->SetInstrumentObject(instrumentId);
    animator = npcAccessories->Body().Get<Animator>();
    myBeatAnimation = npcAccessories->Body().Get<BeatAnimationController>();
}

// ---- What it plays

void MelodyDictationButton::SetSolutionNotes(const MelodyData& melody) { SetNotes(melody.Notes(), melody.LengthMultiplier()); }

void MelodyDictationButton::SetSolutionNotes(std::span<const NoteGroup> quarterNotes) { SetNotes(quarterNotes, {}); }

void MelodyDictationButton::SetChordNotes(std::span<const Note> notes) {
    // One group makes a single step, so all the notes sound together, for a quarter.
    const NoteGroup chord{{notes.begin(), notes.end()}};
    SetNotes({&chord, 1}, {});
}

// A step without a length is a quarter note.
void MelodyDictationButton::SetNotes(std::span<const NoteGroup> groups, std::span<const float> lengths) {
    std::vector<int> widths;
    for (size_t step = 0; step < groups.size(); ++step) widths.push_back(Columns(step < lengths.size() ? lengths[step] : 1));
    // Without phrases, UpdateSnapGuideEffects counts columns with notes instead.
    m_Phrases.clear();
    // The table needs its full width before notes are added. With four columns to a quarter,
    // lengths of 1 and 0.5 give widths of 4 and 2: a table of 6, with the groups at columns 0 and
    // 4.
    BeginDictation(std::accumulate(widths.begin(), widths.end(), 0));

    for (int step = 0, gridX = 0; step < std::ssize(groups); gridX += widths[step++]) {
        TrackLaying::AddGroup(m_NoteController, groups[step], gridX, widths[step]);
    }
}

void MelodyDictationButton::SetSolutionNotes(std::span<const PuzzleMelodyBlockData> phrases) {
    PuzzleMelodyPool& pool = *PuzzleMelodyPool::Instance();
    // The first pass only lays the phrases end to end, because the table needs the total width
    // before the second pass can add notes.
    int width = 0;
    m_Phrases.clear();
    for (const PuzzleMelodyBlockData& data : phrases) {
        Phrase phrase{.startX = width};
        // A negative id stands for an empty bar: it takes up width but keeps poolIndex at -1, by
        // which it is skipped later.
        if (data.melodyId < 0) {
            width += SequencerManager::Instance()->EmptyBarGridCountX();
        } else {
            phrase.poolIndex = pool.AddMelody(data.melodyName, PuzzleInstrument());
            width += static_cast<int>(pool.GetMelodyGridSlotCountX(phrase.poolIndex));
            // The tail is silence after a melody and belongs to its phrase; the last phrase has
            // none. Two melodies of 16 columns with a tail of 4 between them cover 0 to 19 and 20
            // to 35. Comparing addresses keeps two phrases with equal data apart.
            if (&data != &phrases.back()) width += Columns(data.melodyTailLengthMultiplier);
        }
        phrase.endX = width - 1;
        m_Phrases.push_back(phrase);
    }

    BeginDictation(width);
    for (const Phrase& phrase : m_Phrases) {
        if (phrase.poolIndex < 0) continue;
        for (const GridNote& note : pool.GetMelodyNotesController(phrase.poolIndex).Notes()) {
            // Notes in the pool count their columns from the start of their own melody.
            m_NoteController.AddNote(note.gridY, phrase.startX + note.gridX, note.length);
        }
    }
}

void MelodyDictationButton::BeginDictation(int width) {
    m_NoteController.InitByGridSlots(PuzzleInstrument(), width);
    // The audio controller keeps a pointer to the table, which lives in this object, and rewinds
    // its track.
    m_AudioController.Init(m_NoteController, myBeatAnimation, parentDictationPlayEffect);
    if (myBeatAnimation) myBeatAnimation->SetInstrument(PuzzleInstrument());
}

// ---- Playing

void MelodyDictationButton::OnClicked() {
    PuzzleControls::ClearZoom();
    // Ends an earlier PlaySolution that may still be waiting; two of them would both call Rest.
    StopRoutines();
    PlaySolution();
}

Routine MelodyDictationButton::PlaySolution() {
    if (!MayPlay()) co_return;
    ClearKeyColors();
    // A routine that was stopped leaves its track running, so the track is silenced separately.
    m_AudioController.StopTrack();
    // One-by-one mode plays just the note to be solved, except in Compose, where StartPlayback
    // plays a whole phrase.
    if (PuzzleBaseController::Instance()->IsOneByOneModeActivated() && !IsPuzzleKind(ELevelType::Compose)) {
        PlayCurrentStep();
    } else {
        StartPlayback();
        while (m_AudioController.IsPlaying() || IsActiveProgressBar()) co_await Step();
    }
    Rest();

    co_await ReleasePianoKeys();
}

void MelodyDictationButton::PlayCurrentStep() {
    ButtonOneByOneMode::Instance()->PlaySolutionNote();
    if (SnapController* slot = PuzzleBaseController::Instance()->CurrentSnapToSolve()) slot->DoPulse();
    CachePuzzleEffects::Instance()->ShowEffect(EffectType::Notes, parentDictationPlayEffect->Position());
}

// In one-by-one mode only the phrase that is asked for, during which the mode can still be left.
void MelodyDictationButton::StartPlayback() {
    const PuzzleBaseController& puzzle = *PuzzleBaseController::Instance();
    PuzzleControls::EnableTempoButton(false);
    // By default from column 0 to the last column of the table.
    Phrase played{.endX = m_NoteController.GridCountX() - 1};
    if (puzzle.IsOneByOneModeActivated()) {
        // Needs a dictation set from phrases: at() throws if the index has no phrase.
        played = m_Phrases.at(puzzle.PhraseBlockIndexToSolve());
        ButtonOneByOneMode::Instance()->EnableButtonInteraction(true, true);
    }
    // State and animation are set before PlaySegment, because that already runs an Update, which
    // may schedule and show the first column.
    m_IsReady = false;
    m_IsPlayingDictation = true;
    if (myBeatAnimation) myBeatAnimation->SetPlay();
    m_AudioController.PlaySegment(played.startX, played.endX);
    // The track ends when its last column begins, so that column isn't counted: columns 0 to 15
    // last 15 slots.
    ShowProgressBar((played.endX - played.startX) * SequencerManager::Instance()->GetGridSlotDuration());
}

// Shared by the natural end of PlaySolution and by StopDictation, so it has to undo everything
// StartPlayback switched on.
void MelodyDictationButton::Rest() {
    m_IsReady = true;
    m_IsPlayingDictation = false;
    StopProgressBar();
    if (myBeatAnimation) myBeatAnimation->SetRest();
    // If the bird has set off in the meantime, the tempo button stays disabled.
    if (MayPlay()) PuzzleControls::EnableTempoButton(true);
}

// A phrase pulses with each of its notes.
void MelodyDictationButton::UpdateSnapGuideEffects(int gridX) {
    if (IsPuzzleKind(ELevelType::Chord)) return SnakebroController::Instance()->ShowDictationGuideEffect();
    if (!DoStepsPulse()) return;
    // The index of the step is the number of steps before it. With melodies at 0 to 15 and 32 to
    // 47 and an empty bar between them, column 36 gives 1, as only the first melody counts.
    // Without phrases, notes at columns 0, 4 and 8 give 2 for column 8; rests don't count.
    int before =
        std::ranges::count_if(m_Phrases, [gridX](const Phrase& phrase) { return phrase.poolIndex >= 0 && phrase.endX < gridX; });
    for (int column = 0; m_Phrases.empty() && column < gridX; ++column)
        before += m_NoteController.GetNumberOfChordNotes(column) > 0;
    PuzzleBaseController::Instance()->ShowSnapGuideEffect(before);
}

bool MelodyDictationButton::PauseDictation() {
    // m_IsPlayingDictation stays set during a pause, which is how ResumeDictation knows that there
    // is something to resume.
    if (!m_IsPlayingDictation || !m_AudioController.IsPlaying()) return false;
    m_AudioController.PauseTrack();
    return true;
}

bool MelodyDictationButton::ResumeDictation() {
    if (!m_IsPlayingDictation || !m_AudioController.IsPaused()) return false;
    m_AudioController.ContinueTrack();
    return true;
}

bool MelodyDictationButton::StopDictation() {
    if (!m_IsPlayingDictation) return false;
    // The routine goes first; once the track had stopped, it would leave its loop and call Rest by
    // itself.
    StopRoutines();
    m_AudioController.StopTrack();
    Rest();
    ClearKeyColors();
    return true;
}
