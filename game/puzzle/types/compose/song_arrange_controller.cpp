/*
 * Turns a ComposePlan into a playable puzzle: its steps become empty bars, fixed blocks or slots,
 * and the open phrases and decoys become loose blocks. Create draws the plan first and then
 * chooses a picture for each melody, because CreateBlock looks that picture up. Blocks of both
 * sorts are kept in m_MelodyObjects for tempo and stop calls, and the loose ones in m_NoteObjects
 * too, from where they are set afloat. For the music, the same phrases are measured in grid
 * columns to give the main track its length.
 */
#include "game/puzzle/types/compose/song_arrange_controller.h"

#include <algorithm>

#include "engine/physics/rigid_body.h"
#include "game/core/context/game_controller.h"
#include "game/music/catalogue/melody_data.h"
#include "game/music/catalogue/puzzle_data.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/builder/puzzle_melody_block_data.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/engine/music/puzzle_track_controller.h"
#include "game/puzzle/pieces/floating_bird_behaviour.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/melody_object.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_melody_pool.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"
#include "game/ui/behaviours/params.h"

COMPONENT(SongArrangeController, MelodyPuzzleController)

namespace {

constexpr Note RowNote = Note::C1;  // all steps lie in its row

// An empty bar gives default data. The id of a phrase must be known to the catalogue, since the
// melody is read at once; the name comes from there, the tail and the solution note from the step.
PuzzleMelodyBlockData BlockData(const ComposePlan::Step& step) {
    if (!step.IsPhrase()) return {};
    const MelodyData& melody = *NotNone(SongDataManager::Instance()->GetMelodyWithID(step.melodyId));
    return {.melodyId = melody.MelodyId(),
            .melodyName = melody.melodyName,
            .solutionNote = Note(step.solutionNote),
            .melodyTailLengthMultiplier = step.tail};
}

// Sets just the id, so a decoy keeps the defaults of a step: no tail, and solution note -1 instead
// of a place among the row's melodies.
PuzzleMelodyBlockData DecoyData(int melodyId) { return BlockData({.melodyId = melodyId}); }

}  // namespace

void SongArrangeController::Create(const PuzzleComposeData& record) {
    m_Plan = ComposePlan(record);
    m_InstrumentName = record.instrument;
    CreatePhraseBlockSprites();
    BuildLine();
    CreateFloatingNotes();  // before the last steps, which hand the free blocks to the shuffle and the slots
    InitAsLastThing();
    PlaceFloatingNotes();
    m_Avatar->Init(*this);
}

// One pool serves the whole puzzle, the valid one if it can cover all blocks, otherwise the other.
// The demand counts repeated phrases, so it is never below the number of pictures drawn: 5 phrases
// and 3 decoys ask for 8, though two equal phrases leave at most 7 to paint.
void SongArrangeController::CreatePhraseBlockSprites() {
    PuzzleScreenController& screen = *PuzzleScreenController::Instance();
    const auto hasWorldEnough = [&] { return screen.GetValidPhraseBlockPoolCount() >= GetTotalNoteCount(); };
    if (!hasWorldEnough()) screen.ResetValidPhraseBlockPool();
    // Asked again because the reset may have refilled the pool, and kept, so that the pictures
    // taken below cannot change the choice halfway.
    const bool isOfWorld = hasWorldEnough();
    if (!isOfWorld) screen.ResetEveryPhraseBlockPool();

    const auto paint = [&](int melodyId) {
        // Blocks of the same melody share one picture, and an empty bar takes none from the pool.
        if (melodyId == ComposePlan::EmptyBar || m_PhraseBlockSprites.contains(melodyId)) return;
        m_PhraseBlockSprites[melodyId] = isOfWorld ? screen.GetValidPhraseBlockSprite() : screen.GetEveryPhraseBlockSprite();
    };
    for (const ComposePlan::Step& step : m_Plan.row) paint(step.melodyId);
    for (const int decoy : m_Plan.decoys) paint(decoy);
}

// ---- The row

void SongArrangeController::InitMelody() {
    // A second call would append the row again, so a filled list ends it.
    if (!m_SolutionNotes.empty()) return;
    PuzzleMelodyPool& pool = *PuzzleMelodyPool::Instance();
    for (const ComposePlan::Step& step : m_Plan.row) {
        // Empty bars get an entry too, with -1, so an index here is a place in the row. The block
        // data holds phrases alone: phrase, empty bar, phrase gives 3 entries here and 2 there.
        m_SolutionNotes.push_back({{Note(step.solutionNote)}});
        if (!step.IsPhrase()) continue;
        m_SolutionMelodyBlockData.push_back(BlockData(step));
        pool.AddMelody(m_SolutionMelodyBlockData.back().melodyName, m_InstrumentName);
    }
}

void SongArrangeController::BuildGridNoteData() {
    m_Direction = Direction::straight;
    if (!m_DictationCreatureController) return;
    std::vector<PuzzleMelodyBlockData> phrases;
    // Empty bars go along as default data, so the creature gets one entry for each step.
    std::ranges::transform(m_Plan.row, std::back_inserter(phrases), BlockData);
    m_DictationCreatureController->SetSolutionNotes(phrases);
}

// The open steps that get a slot here are the same ones for which CreateFloatingNotes makes a
// loose block, so each slot has a block that fits it.
void SongArrangeController::BuildNoteSnaps() {
    for (int index = 0; index < std::ssize(m_Plan.row); ++index) {
        const ComposePlan::Step& step = m_Plan.row[index];
        const Vector3 position = CalculateNoteBlockPosition(RowNote, index, 1);
        if (!step.IsPhrase()) {
            CreateEmptyNote(position, 1);
        } else if (step.isFixed) {
            CreateFixedBlock(BlockData(step), position);
        } else {
            CreateSnap(position, Note(step.solutionNote), 1);
        }
    }
}

// ---- The floating blocks

void SongArrangeController::CreateFloatingNotes() {
    // Counts fixed phrases as well, so the number in a block's name is its place among the
    // phrases: open, fixed, open gives the loose blocks 0 and 2.
    int phrase = 0;
    for (const ComposePlan::Step& step : m_Plan.row) {
        if (step.IsOpen()) CreateFloatingBlock(BlockData(step), phrase);
        if (step.IsPhrase()) ++phrase;
    }
    // Decoys are numbered from 0 again, so their suffix can equal that of a phrase block and does
    // not identify a block by itself.
    for (int decoy = 0; decoy < std::ssize(m_Plan.decoys); ++decoy) CreateFloatingBlock(DecoyData(m_Plan.decoys[decoy]), decoy);
    ShuffleFloatingNotes();
}

void SongArrangeController::CreateFloatingBlock(const PuzzleMelodyBlockData& phrase, int number) {
    // The controller's own position is a mere starting point; PlaceFloatingNotes moves the block
    // to its float target.
    Object& object = CreateBlock(phrase, Owner().Position()).Owner();
    object.SetName(Join(object.Name(), "_", number));
    m_NoteObjects.push_back(&object);
}

void SongArrangeController::CreateFixedBlock(const PuzzleMelodyBlockData& phrase, Vector3 position) {
    MelodyObject& block = CreateBlock(phrase, position);
    // Activated here because a fixed block stays out of m_NoteObjects, and PlaceFloatingNotes
    // therefore never reaches it.
    block.Owner().SetActive(true);
    block.GetGrabbable()->SetFixedMelodyObject();
    AddFixedStep(block);
}

MelodyObject& SongArrangeController::CreateBlock(const PuzzleMelodyBlockData& phrase, Vector3 position) {
    Object& object = Instantiate(*PuzzleScreenController::Instance()->prefabMelody, {.parent = &Owner(), .position = position});
    MelodyObject& block = *object.Get<MelodyObject>();
    block.SetPhrase(phrase, m_InstrumentName);
    // Throws for a melody without a picture, so CreatePhraseBlockSprites must have run for the
    // same plan.
    block.ShowPicture(m_PhraseBlockSprites.at(phrase.melodyId));
    block.SetComposePuzzleController(this);
    m_MelodyObjects.push_back(&block);
    return block;
}

void SongArrangeController::PlaceFloatingNotes() {
    UpdateShootNoteStartPosition();
    for (const Ref<Object>& block : m_NoteObjects) {
        block->SetActive(true);
        // The target has to be chosen before the jump to it; the speed is cleared last, so that
        // the block starts at rest.
        SetStartingFloatTarget(*block->Get<NoteObject>());
        block->Get<FloatingBirdBehaviour>()->TeleportToFloatTarget();
        block->Get<RigidBody>()->velocity = {};
    }
}

// ---- The music

void SongArrangeController::UpdateNoteBlockTempo() {
    for (const Ref<MelodyObject>& block : m_MelodyObjects) block->UpdateTempo();
}

void SongArrangeController::StopNoteBlockMelodies() {
    for (const Ref<MelodyObject>& block : m_MelodyObjects) block->StopMelody();
    InstrumentManager::Instance()->FadeOutNotes(m_InstrumentName);
}

void SongArrangeController::SetPuzzleTracks() {
    SequencerManager& song = *SequencerManager::Instance();
    song.SetTempo(GameController::Instance()->currentPuzzleTempo);
    // Steps that are no phrases count as whole empty bars. If such a bar had 16 columns and a beat
    // 4, one of them and a phrase of 16 columns with a tail of 2 beats would give 16 + 16 + 8 =
    // 40.
    float columns = (std::ssize(m_Plan.row) - m_Plan.PhraseCount()) * song.EmptyBarGridCountX();
    // Relies on InitMelody having filled the list; before that the sum would hold the empty bars
    // alone.
    for (const PuzzleMelodyBlockData& phrase : m_SolutionMelodyBlockData) {
        columns += PuzzleMelodyPool::Instance()->GetMelodyGridSlotCountX(phrase.melodyName) +
                   phrase.melodyTailLengthMultiplier * InstrumentManager::Beat;
    }

    PuzzleTrackController& tracks = *PuzzleTrackController::Instance();
    tracks.Clear();
    // The cast cuts a fraction of a column that a tail may leave.
    tracks.SetPuzzleMainTrack(song.GetMaximumTrackGridXCount(), static_cast<int>(columns));
    if (!SongDataManager::IsCurrentlyPracticeMode()) tracks.SetPuzzleBackgroundTracks(*PuzzleController::Instance());
}

void SongArrangeController::UpdatePuzzleTrackNotes(const Objects& stepObjects) {
    PuzzleTrackController::Instance()->UpdateMainTrackMelodies(stepObjects);
}

void SongArrangeController::PlayPuzzleTracks() {
    // Sets the flag and tests its old value in one go, so further calls do not restart the music
    // while it stays set.
    if (std::exchange(m_IsPlayingTracks, true)) return;
    PuzzleTrackController::Instance()->PlayMainTrack();
    PuzzleTrackController::Instance()->PlayBackgroundTracks();
}
