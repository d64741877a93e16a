/*
 * Plays the player's answer along with its accompaniment. Slot 0 holds the answer and the others
 * hold background tracks, each with its own notes, clock and player. Clear comes first, then
 * SetPuzzleMainTrack, because it sets the lead-in and the length that the background slots take
 * over. The update methods then lay the answer's notes, and OnFrame moves the slots on while the
 * controller is switched on.
 */
#include "game/puzzle/engine/music/puzzle_track_controller.h"

#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/engine/music/track_laying.h"
#include "game/puzzle/pieces/melody_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_melody_pool.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"
#include "game/types/instrument_type.h"
#include "game/ui/behaviours/beat_animation.h"

COMPONENT(PuzzleTrackController, Component)

namespace {
constexpr float BackgroundFadeSeconds = 1;
constexpr std::array JokerRows{Note::C1, Note::D1, Note::E1, Note::F1, Note::G1, Note::A1, Note::B1};

SequencerManager& Song() { return *SequencerManager::Instance(); }

// The step itself, or what it holds where it is a slot.
NoteObject* BlockOf(const Ref<Object>& step) {
    if (!step) return nullptr;
    const auto slot = step->Get<SnapController>();
    const Object* holder = slot ? slot->currentlySnapped.Get() : step.Get();
    return holder ? holder->Get<NoteObject>().Get() : nullptr;
}
}  // namespace

void PuzzleTrackController::OnFrame() {
    // Each clock moves before its player, so that the player works with this frame's position.
    for (Slot& slot : m_Slots) {
        slot.progress.Update();
        slot.player.Update();
    }
}

// ---- Setting up

void PuzzleTrackController::Clear() {
    for (Slot& slot : m_Slots) {
        slot.notes.RemoveAllNotes();
        slot.player.Clear();
        slot.progress.Stop();
    }
    m_Jokers.clear();
    // Slot 0 belongs to the answer, so background tracks are handed out from 1.
    m_CurrentBackgroundTrackIndex = 1;
    // For a puzzle that sets up no main track.
    const auto level = PuzzleController::Instance();
    m_BackgroundGridSlotCountX = level ? level->CurrentPuzzleBarCount() * Song().GetGridCountPerBar() : 0;
    m_IsGridShiftedTracks = false;
}

void PuzzleTrackController::SetPuzzleMainTrack(int mainGridSlotCountX, int backgroundGridSlotCountX) {
    using enum ELevelType;
    m_BackgroundGridSlotCountX = backgroundGridSlotCountX;
    // Has to be set before the LeadIn() calls below, which read it.
    m_IsGridShiftedTracks = IsPuzzleKind(Stairs, RiverBasic, RiverMelody, Melody, Compose, Percussion);

    const std::string& instrument = GameController::Instance()->currentPuzzleInstrument;
    // The table has room for the longest track allowed, while the clock gets only this puzzle's
    // length.
    m_Slots[0].notes.InitByGridSlots(instrument, SequencerGrid::GetMaximumTrackGridXCount() + LeadIn());
    SetUpPlayer(0, instrument, mainGridSlotCountX);

    const auto builder = PuzzleBaseController::Instance();
    const DictationCreatureController* creature = builder ? builder->DictationAnimalController() : nullptr;
    m_MyBeatAnimation = creature ? creature->BeatAnimation() : nullptr;
    m_Slots[0].player.SetBeatAnimation(m_MyBeatAnimation.Get());
}

void PuzzleTrackController::SetUpPlayer(int index, std::string_view instrument, int gridSlotCountX) {
    Slot& slot = m_Slots.at(index);
    slot.player.Init(instrument, slot.notes);
    slot.player.isLooping = false;
    slot.player.puzzleTrackProgressIndex = index;
    slot.player.globalEventOffset = Tuner::Instance()->puzzleSongSyncOffsetAndroid;
    // The clock runs through the lead-in too: 32 columns with a lead-in of 4 make 36. Without it
    // the end of the track would be cut off.
    slot.progress.Init(gridSlotCountX + LeadIn(), false);
}

// Hands out the next free slot, or null when all are taken. The callers stop at null, so the
// tracks that come first are the ones heard.
PuzzleTrackController::Slot* PuzzleTrackController::AddBackgroundSlot(std::string_view instrument) {
    if (m_CurrentBackgroundTrackIndex == MaxTrackCount) return nullptr;
    const int index = m_CurrentBackgroundTrackIndex++;
    InstrumentManager::Instance()->EnableAudioSources(instrument, true);
    m_Slots[index].notes.InitByGridSlots(instrument, m_BackgroundGridSlotCountX);
    SetUpPlayer(index, instrument, m_BackgroundGridSlotCountX);
    m_Slots[index].player.SetMasterVolume(Tuner::Instance()->puzzleBackgroundTrackVolume);
    return &m_Slots[index];
}

void PuzzleTrackController::SetPuzzleBackgroundTracks(const PuzzleController& puzzleController) {
    // Starting again at 1 lets a second call replace the earlier tracks instead of adding to them.
    m_CurrentBackgroundTrackIndex = 1;
    for (const PuzzleBackgroundTrack& track : puzzleController.GetCurrentBackgroundTracks()) {
        Slot* slot = AddBackgroundSlot(track.instrument);
        if (!slot) return;
        TrackLaying::FillWithBars(slot->notes, track.melodyIds, track.tails);
        // The melodies are laid from column 0 and then moved as a whole, so that they start level
        // with the answer, which has the same lead-in.
        slot->notes.ShiftRight(LeadIn());
    }
}

// A generated puzzle counts its track among those that have notes: a child's song may have empty ones, and gaps.
void PuzzleTrackController::AddPuzzleBackgroundTracks(Tracks tracksData, int trackCount, int firstBarNumber) {
    std::vector<int> trackNumbers;
    for (const SequencerTrackData* track : tracksData) {
        if (!track || SequencerManager::IsEmptyTrack(*track)) continue;
        // If track 1 is empty and tracks 2 and 4 have notes, a count of 2 gives the numbers {2,
        // 4}.
        if (std::ssize(trackNumbers) < trackCount) trackNumbers.push_back(track->trackNumber);
    }
    AddPuzzleBackgroundTracks(tracksData, trackNumbers, firstBarNumber, false);
}

void PuzzleTrackController::AddPuzzleBackgroundTracks(Tracks tracksData, std::span<const int> trackNumbers, int firstBarNumber,
                                                      bool isOldCustomSong) {
    const int bar = isOldCustomSong ? Song().GetGridCountPerBar() : MySongAnalyzeManager::Instance()->GetGridCountPerBar();
    // Bars count from 1, and anything lower is taken as the first. With 16 columns to a bar, bar 3
    // starts at 32, so a note in column 35 lands in column 3.
    const int start = std::max(firstBarNumber - 1, 0) * bar;
    for (const SequencerTrackData* track : tracksData) {
        if (!track || std::ranges::count(trackNumbers, track->trackNumber) == 0) continue;
        Slot* slot = AddBackgroundSlot(track->instrumentName);
        if (!slot) return;
        for (const GridNote& note : track->Notes()) slot->notes.AddNote(note.gridY, note.gridX - start, note.length);
        slot->notes.ShiftRight(LeadIn());
    }
}

// The empty columns before the first note. The clocks, the notes of answer and background and the
// keys of the jokers all include them, so m_IsGridShiftedTracks must not change between setting up
// a puzzle and playing it.
int PuzzleTrackController::LeadIn() const { return m_IsGridShiftedTracks ? Song().gridNoteLengthSteps : 0; }

// ---- The answer

void PuzzleTrackController::UpdateMainTrackNotes(Steps noteObjects) {
    // Without steps the last index is -1, and the answer is just emptied.
    UpdateMainTrackNotes(noteObjects, static_cast<int>(noteObjects.size()) - 1);
}

// Lays the answer anew from its blocks, each starting where the one before it ends. The old notes
// and jokers go first, so nothing is left of a block that has been taken away.
void PuzzleTrackController::UpdateMainTrackNotes(Steps noteObjects, int lastValidIndex) {
    SequencerTrackNoteController& notes = m_Slots[0].notes;
    m_Jokers.clear();
    notes.RemoveAllNotes();
    int column = LeadIn();
    for (int index = 0; index <= lastValidIndex && index < std::ssize(noteObjects); ++index) {
        const NoteObject* block = BlockOf(noteObjects[index]);
        // A gap ends the answer and isn't played as a rest: with a block, an empty slot and
        // another block, only the first is heard.
        if (!block) return;
        // The key is the column where the block starts, lead-in included. After two blocks of
        // length 4 and no lead-in, a joker stands at 8.
        if (block->IsJokerNote()) m_Jokers[column] = {static_cast<Note>(block->JokerNoteValue())};
        TrackLaying::AddGroup(notes, block->noteGroup, column, block->NoteLength());
        column += block->NoteLength();
    }
}

// The same for phrases and empty bars: a gap or a block of another sort ends the answer here too.
void PuzzleTrackController::UpdateMainTrackMelodies(Steps songStepObjects) {
    const PuzzleMelodyPool& pool = *PuzzleMelodyPool::Instance();
    SequencerTrackNoteController& notes = m_Slots[0].notes;
    notes.RemoveAllNotes();
    int column = LeadIn();
    for (const Ref<Object>& step : songStepObjects) {
        const NoteObject* block = BlockOf(step);
        if (const auto* phrase = dynamic_cast<const MelodyObject*>(block)) {
            // The pool counts a phrase's notes from the phrase's own start, so each is moved to
            // the column reached so far.
            for (const GridNote& note : pool.GetMelodyNotesController(phrase->MelodyPoolIndex()).Notes()) {
                notes.AddNote(note.gridY, column + note.gridX, note.length);
            }
            column += static_cast<int>(pool.GetMelodyGridSlotCountX(phrase->MelodyPoolIndex()));
            // The rest after a phrase takes up columns as well: a phrase of 16 columns with a rest
            // of 4 puts the next one 20 further on.
            column += TrackLaying::Columns(phrase->MelodyTailLengthMultiplier());
        } else if (block && block->GetNote() == Note::Z) {
            column += Song().EmptyBarGridCountX();
        } else {
            return;
        }
    }
}

// Gives a joker's note once and then Note::Z, so asking for the same column again doesn't sound it
// twice. A column without a joker also gives Z.
Note PuzzleTrackController::ActivateJokerNote(int gridX) {
    const auto joker = m_Jokers.find(gridX);
    return joker == m_Jokers.end() || std::exchange(joker->second.hasSounded, true) ? Note::Z : joker->second.note;
}

// The row is the note's place in JokerRows: C1 gives 0, E1 gives 2. A note that isn't listed falls
// back to 0, the row of C1.
int PuzzleTrackController::GetJokerNoteGridY(Note note) {
    const auto row = std::ranges::find(JokerRows, note);
    return row == JokerRows.end() ? 0 : static_cast<int>(row - JokerRows.begin());
}

// ---- Playing

void PuzzleTrackController::Slot::Play() {
    // Has to be read before the clock is touched, since it decides whether the player goes on or
    // starts over.
    const bool isResumed = progress.IsPaused();
    if (!isResumed) progress.Stop();
    progress.Play();
    if (isResumed) return player.ContinueTrack();
    player.RestartTrack();
}

void PuzzleTrackController::Slot::Stop(float fadeOutDuration) {
    // All the slots are stopped together, including those that hold no track, whose players may
    // not be initialized. With a fade the sound dies away while the clock stops at once.
    if (player.IsInitialized()) player.StopTrack(fadeOutDuration > 0, fadeOutDuration);
    progress.Stop();
}

void PuzzleTrackController::SetPlaying(bool isPlaying) {
    m_IsPlaying = isPlaying;
    SetOn(isPlaying);
}

void PuzzleTrackController::PlayMainTrack() {
    // A puzzle without a main track leaves the beat animation and the playing state as they are.
    if (!m_Slots[0].player.IsInitialized()) return;
    if (m_MyBeatAnimation) m_MyBeatAnimation->SetPlay();
    m_Slots[0].Play();
    SetPlaying(true);
}

void PuzzleTrackController::PlayBackgroundTracks() {
    for (int index = 1; index < m_CurrentBackgroundTrackIndex; ++index) {
        m_Slots[index].Play();
        // Set inside the loop, so that a puzzle without background tracks doesn't switch the
        // controller on.
        SetPlaying(true);
    }
}

// It goes by the clocks: a player has stopped once its last note is handed over, half a second before that sounds.
void PuzzleTrackController::PauseTracks() {
    if (!m_IsPlaying) return;
    for (Slot& slot : m_Slots) {
        if (!slot.progress.IsPlaying()) continue;
        slot.progress.Pause();
        slot.player.PauseTrack();
    }
    // Joker notes that are already scheduled would otherwise still sound during the pause.
    InstrumentManager::Instance()->DisableScheduled(Enum::Name(EInstrumentType::Special_Joker_Notes));
    // Jokers that the clock hasn't passed are marked as unplayed again, because their sound has
    // just been cancelled. With the clock at column 10, a joker at 8 stays played and one at 12
    // sounds after resuming.
    for (auto& [column, joker] : m_Jokers) joker.hasSounded &= column < m_Slots[0].progress.CurrentGridSlotValue();
    SetPlaying(false);
}

void PuzzleTrackController::ResumeTracks() {
    for (Slot& slot : m_Slots) {
        // Slots that were stopped or had run out before the pause stay silent. For a paused one
        // Slot::Play carries on from its position.
        if (!slot.progress.IsPaused()) continue;
        slot.Play();
        SetPlaying(true);
    }
}

void PuzzleTrackController::StopTracks() {
    for (Slot& slot : m_Slots) slot.Stop();
    if (m_MyBeatAnimation) m_MyBeatAnimation->SetRest();
    SetPlaying(false);
}

void PuzzleTrackController::StopMainTrack() {
    // Asked before the slots are stopped, as no track plays afterwards. The background tracks stop
    // along with the main one.
    if (IsMainTrackPlaying() && m_MyBeatAnimation) m_MyBeatAnimation->SetRest();
    for (Slot& slot : m_Slots) slot.Stop();
    SetPlaying(false);
}

void PuzzleTrackController::StopBackgroundTracks() {
    // Goes through all the background slots, not just those handed out last. The playing state is
    // left alone, so that the main track keeps getting its updates.
    for (int index = 1; index < MaxTrackCount; ++index) m_Slots[index].Stop(BackgroundFadeSeconds);
}

void PuzzleTrackController::UpdateTempo() {
    for (Slot& slot : m_Slots) slot.progress.UpdateTempo();
}

void PuzzleTrackController::StopAnimationSync() {
    // Affects only the animation; the tracks play on.
    if (m_MyBeatAnimation && m_MyBeatAnimation->IsPlaying()) m_MyBeatAnimation->SetRest();
}
