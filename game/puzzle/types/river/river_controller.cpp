/*
 * Builds a puzzle whose blocks belong in a river between two banks, and drops those blocks onto
 * the near bank. Create turns a record into a solution, the solution into steps with positions,
 * and the steps into blocks; m_Steps links these stages, so their order matters. The blocks are
 * shuffled, which is why a step finds its block by notes and length and not by index. A block
 * stays inactive until it is put into the water or dropped: ShootNotes drops the waiting ones in
 * turn, and ShootNote brings back a single one that has sunk.
 */
#include "game/puzzle/types/river/river_controller.h"

#include "engine/device/screen.h"
#include "engine/physics/physics.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/music/catalogue/puzzle_data.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/cache_puzzle_objects.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/pieces/snap_guide_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"
#include "game/puzzle/types/river/water_physics.h"

COMPONENT(RiverController, PuzzleBaseController)
COMPONENT(RiverMelodyController, RiverController)

namespace {
constexpr int OpenTutorialStep = 13;  // the only one that the tutorial's river leaves to the player
constexpr int MostShuffles = 50;
constexpr int MostRows = 3, MostRowsOnPhones = 2;                                            // of the pile on the bank
constexpr float EdgeMargin = 0.3f, RoomForTheBird = 0.8f, FarBankRoom = 1, DropGap = 0.12f;  // units

bool HasSlots() { return Tuner::Instance()->IsRiverPuzzleNoteSlots(); }
// Decides where a pre-placed block comes from: pinned ones are made on their step by BuildStep,
// the others come from the shuffled blocks through PutIntoWater.
bool ArePrePlacedPinned() { return TunerPuzzles::Instance()->isRiverPuzzleFixedUnmovableBlock; }
Note NoteOf(const Object* block) { return block->Get<NoteObject>()->GetNote(); }
}  // namespace

// The slot size must be known before the steps, since positions and bank distances are multiples
// of it. The guides are collected after the starting locations, because by then pre-placed steps
// have their settled blocks.
void RiverController::Create(const PuzzleRhythmData& record) {
    m_Direction = Direction::straight;
    Init();
    m_GridSlotSize = Tuner::Instance()->RiverPuzzleSlotSizeMultiplier() * GridManager::Instance()->slotSize;
    CreateRiverSolution(record);
    BuildNoteSnaps();
    CreateNotes();
    SetNoteStartingLocations();
    CollectGuideEffects();
    CreateOrderedRiverSnapList();
    InitAsLastThing();
    UpdateNoteDropPosition();
    m_Avatar->Init(*this);
}

// The ground has to exist first, for the water is hung into one of its children. The height of
// that container later sets the height at which the blocks swim.
void RiverController::BuildGround() {
    BuildRiverGround();
    m_RiverTransform = m_PuzzleGroundTransform->DeepChild("WaterContainer");
    Instantiate("grounds/water", {.parent = m_RiverTransform->Child("WaterContent")});
}

void RiverController::CreateRiverSolution(const PuzzleRhythmData& record) {
    for (const Note note : SongDataManager::Instance()->GetBeatDictation(record.GetMelodyLength()))
        m_SolutionNotes.push_back({{note}});
    m_SolutionNoteLengthMultiplier.assign(m_SolutionNotes.size(), 1);
    InitMelody();
    if (isFreeSolution || !m_DictationCreatureController) return;
    m_DictationCreatureController->SetSolutionNotes(m_SolutionNotes);
    m_DictationCreatureController->SetRepeatsDictation(true);
}

void RiverController::InitAsLastThing() {
    PuzzleBaseController::InitAsLastThing();
    GridManager::Instance()->HidePuzzleGrid();
    // The width is the distance between the two banks, so both must have their final positions by
    // now.
    WaterPhysics::Instance()->SetWidth(m_EndGroundTransform->Position().x - m_StartGroundTransform->Position().x);
}

// ---- The steps

void RiverController::BuildNoteSnaps() {
    SelectMelodySolutionFixedNotes();
    for (int index = 0; index < std::ssize(m_SolutionNotes); ++index) BuildStep(index);
}

// A pinned step gets its block at once and no slot. An open step in a river without slots gets
// just a position, and its slot follows in SettleBlock. A pre-placed step that isn't pinned gets a
// slot even in a river without slots, to hold the block that PutIntoWater brings.
void RiverController::BuildStep(int index) {
    const NoteGroup& group = m_SolutionNotes[index];
    RiverStep& step = m_Steps.emplace_back(RiverStep{CalculateNoteBlockPosition(FirstNote(group), index, LengthOf(index))});
    step.isPrePlaced = IsRest(index) || IsBelongsToFixedNotesPool(group);
    if (step.isPrePlaced && ArePrePlacedPinned()) {
        Object& block = IsRest(index) ? CreateEmptyNote(step.position, LengthOf(index))
                                      : CreateFixedNote(step.position, group, LengthOf(index));
        step.settledBlock = block.Get<NoteObject>();
        return;
    }
    if (!step.isPrePlaced && !HasSlots()) return;
    step.slot = &CreateSnap(step.position, group, LengthOf(index));
    step.slot->SetIsSetWaterSprite(true);
    step.slot->ShowSnapGrid(!step.isPrePlaced && GameController::Instance()->mapSongMode != ESongMode::Extreme);
}

Vector3 RiverController::CalculateNoteBlockPosition(Note, int index, float lengthMultiplier) {
    const Vector2 position{AdvanceAlongLine(lengthMultiplier, m_GridSlotSize), SwimmingHeight()};
    NoteStepPosition(index, position, lengthMultiplier);
    return position;
}

// Every world draws its river at the same height, so none needs a correction.
float RiverController::SwimmingHeight() const { return m_RiverTransform->Position().y - m_GridSlotSize / 2; }

void RiverController::SetStartGroundPosition(Vector2 firstBlock, float, float lengthMultiplier) {
    PlaceBank(*m_StartGroundTransform, firstBlock, -1, lengthMultiplier);
}

void RiverController::SetEndGroundPosition(Vector2 lastBlock, float, float lengthMultiplier) {
    PlaceBank(*m_EndGroundTransform, lastBlock, 1, lengthMultiplier);
}

// The side is -1 for the near bank and 1 for the far one. With a slot size of 1, a block of length
// 2 at x = 0 and a horizontal margin of 0.5, the near bank goes to 0 - (1 + 0.5) = -1.5. The
// horizontal margin is in units, the vertical one in slot sizes.
void RiverController::PlaceBank(Object& bank, Vector2 block, float side, float lengthMultiplier) const {
    const Tuner& tuner = *Tuner::Instance();
    bank.SetPositionXY({block.x + side * (m_GridSlotSize * lengthMultiplier / 2 + tuner.riverGroundToNotesMarginX),
                        block.y + m_GridSlotSize * tuner.riverGroundToNotesMarginY});
}

float RiverController::LengthOf(int index) const {
    return index < std::ssize(m_SolutionNoteLengthMultiplier) ? m_SolutionNoteLengthMultiplier[index] : 1;
}

Vector3 RiverController::GetSolutionSnapTargetPosition(int index) {
    return index >= 0 && index < std::ssize(m_Steps) ? m_Steps[index].position : Vector3();
}

// Rests get no entry, so an index here counts sounding steps: a note, a rest and a note give
// entries 0 and 1. A step with neither slot nor block keeps an empty entry, so that later ones
// don't move up. A settled block's guide replaces that of the slot.
void RiverController::CollectGuideEffects() {
    m_SongSnapGuideControllers.clear();
    for (int index = 0; index < std::ssize(m_Steps); ++index) {
        if (IsRest(index)) continue;
        const RiverStep& step = m_Steps[index];
        Ref<SnapGuideController>& guide = m_SongSnapGuideControllers.emplace_back();
        if (step.slot) guide = step.slot->snapGuideEffect;
        if (step.settledBlock) guide = step.settledBlock->snapGuideController;
    }
}

void RiverController::CreateOrderedRiverSnapList() {
    if (HasSlots()) m_RiverSnapControllers = m_SongSnapControllers;
}

std::optional<int> RiverController::SettledStep(const Object& block) const {
    const auto step =
        std::ranges::find(m_Steps, block.Get<NoteObject>().Get(), [](const RiverStep& each) { return each.settledBlock.Get(); });
    if (step == m_Steps.end()) return std::nullopt;
    return static_cast<int>(step - m_Steps.begin());
}

void RiverController::SettleBlock(const Objects& answerObjects, int index) {
    NoteObject& block = *answerObjects.at(index)->Get<NoteObject>();
    if (HasSlots()) {
        // The answer's index isn't used beyond finding the block: what gets confirmed is the
        // position of the slot that holds it. A block in no slot changes nothing.
        const auto slot = std::ranges::find(m_RiverSnapControllers, &block, &SnapController::CurrentNoteObject);
        if (slot != m_RiverSnapControllers.end())
            ConfirmAnsweredRiverNote(static_cast<int>(slot - m_RiverSnapControllers.begin()));
        return;
    }
    RiverStep& step = m_Steps.at(index);
    // The first block to settle keeps the step, and a block that is fixed or can't be touched
    // isn't settled again.
    if (step.settledBlock || block.IsFixed() || block.IsTouchInteractionDisabled()) return;
    ConfirmAnsweredRiverNote(answerObjects, index);
    step.settledBlock = &block;
    // The last snap controller is read after the confirmation and becomes this step's slot, so the
    // two must not change places. The guides are collected anew since the step now has a block.
    step.slot = m_SongSnapControllers.back();
    step.slot->TakeBlock(block);
    CollectGuideEffects();
}

// ---- The blocks

void RiverController::CreateNotes() {
    for (int index = 0; index < std::ssize(m_Steps); ++index) {
        // A pinned step has its block already, and a second one would be left over.
        if (m_Steps[index].settledBlock) continue;
        Object& object = CachePuzzleObjects::Instance()->GetNoteRhythm();
        object.SetParent(&Owner());
        NoteObject& block = *object.Get<NoteObject>();
        if (IsRest(index)) {
            block.SetAsEmptyNote(false);
        } else {
            block.SetNeutralColor();
        }
        block.SetNote(m_SolutionNotes[index]);
        block.SetNoteLength(LengthOf(index));
        m_NoteObjects.push_back(&object);
    }
    ShuffleFloatingNotes();
    FetchNoteObjectScripts();
}

// Never into the order of the solution, read from either end.
void RiverController::RandomizeFloatingNotes(Objects& floatingNotes) {
    // Equal blocks have just one order, so no shuffle could hide it. An empty list ends here too.
    if (std::ranges::all_of(floatingNotes, [&](const Object* block) { return NoteOf(block) == NoteOf(floatingNotes.front()); }))
        return;
    // True if one sequence is the beginning of the other. For a solution A B B A, the blocks A B B
    // follow it, while B A B differ at the first pair.
    const auto follows = [this](auto&& blocks) {
        const auto [block, step] = std::ranges::mismatch(blocks, m_SolutionNotes, {}, NoteOf, FirstNote);
        return block == blocks.end() || step == m_SolutionNotes.end();
    };
    for (int shuffle = 0; shuffle < MostShuffles; ++shuffle) {
        Random::Shuffle(floatingNotes);
        // Two different blocks can only be A B or B A, each the other reversed, so a solution that
        // begins with either would reject both. A free solution has no order to give away.
        if (isFreeSolution || floatingNotes.size() < 3) return;
        if (!follows(floatingNotes) && !follows(Objects(floatingNotes.rbegin(), floatingNotes.rend()))) return;
    }
}

void RiverController::SetNoteStartingLocations() {
    const bool isTutorial = SongDataManager::IsCurrentlyTutorialSongPack();
    for (int index = 0; index < std::ssize(m_Steps); ++index) {
        if (m_Steps[index].settledBlock) continue;
        if (m_Steps[index].isPrePlaced || (isTutorial && index != OpenTutorialStep)) PutIntoWater(index);
    }
}

// The block must be activated before the next search, since FindWaitingBlock takes inactive ones
// and would find the same block again for an equal step. In the tutorial, a block that isn't
// pre-placed goes in as well, but stays movable and unsettled.
void RiverController::PutIntoWater(int index) {
    RiverStep& step = m_Steps[index];
    NoteObject& block = *NotNone(FindWaitingBlock(index));
    block.Owner().SetPosition(step.position);
    block.Owner().SetActive(true);
    block.ShowCorrectNoteColor();
    block.ResetHighlight();
    WaterPhysics::Instance()->OnWaterCollision(block.Owner());
    block.GetGrabbable()->SetIsDisabled(step.isPrePlaced);
    if (step.slot) step.slot->TakeBlock(block);
    if (step.isPrePlaced) step.settledBlock = &block;
}

NoteObject* RiverController::FindWaitingBlock(int index) const {
    const auto found = std::ranges::find_if(m_NoteObjectScripts, [&](const NoteObject* block) {
        return !block->Owner().IsActive() && block->noteGroup == m_SolutionNotes[index] &&
               block->NoteLengthMultiplier() == LengthOf(index);
    });
    return found == m_NoteObjectScripts.end() ? nullptr : found->Get();
}

// ---- The entrance

Vector2 RiverController::PileBeforeStart() const {
    // Looks for the fewest columns that keep the pile low enough. Seven quarters on a phone need
    // 7, 4, 3 and then 2 rows, so four columns. The width returned is what they take beyond the
    // first column.
    int columns = 1;
    while (RowsOnBank(columns) > (Screen::IsPhone() ? MostRowsOnPhones : MostRows)) ++columns;
    return {static_cast<float>(columns - 1) * (m_GridSlotSize + DropGap),
            static_cast<float>(RowsOnBank(columns)) * m_GridSlotSize};
}

// Fills rows in the order of the list and never goes back to a gap: with two columns, lengths 1,
// 2, 1 take three rows.
int RiverController::RowsOnBank(int columns) const {
    int rows = 0;
    float room = 0;
    for (const Ref<NoteObject>& block : m_NoteObjectScripts) {
        if (block->Owner().IsActive()) continue;
        if (room < block->NoteLengthMultiplier()) ++rows, room = static_cast<float>(columns);
        room -= block->NoteLengthMultiplier();
    }
    return rows;
}

// The blocks wait between the screen's edge and the bird. Fences keep them from that edge, and from under the buttons opposite.
void RiverController::UpdateNoteDropPosition() {
    const GridManager& grid = *GridManager::Instance();
    const float wall = m_PuzzleGroundTransform->DeepChild("Left Border Collider")->Position().x;
    const float left = std::max(grid.GetBorderValue(EScreenBorder::Left) + EdgeMargin, wall);
    m_DropLine = {.left = left, .right = StartPosition().x - RoomForTheBird, .next = left};
    // Half a grid slot above the upper edge, so that blocks come in from outside the screen.
    m_DropLine.y = grid.GetBorderValue(EScreenBorder::Top) + grid.slotSize / 2;

    const Object& water = WaterPhysics::Instance()->Owner();
    water.Child("Left Fence")->SetPositionXY({left, 0});
    water.Child("Right Fence")->SetPositionXY({m_EndGroundTransform->Position().x + FarBankRoom, 0});
}

float RiverController::WidthOf(const Object& block) const {
    return m_GridSlotSize * block.Get<NoteObject>()->NoteLengthMultiplier();
}

// Side by side, and row upon row.
Vector2 RiverController::NextDropPosition(const Object& block) {
    const float width = WidthOf(block);
    // The height stays the same for a new row, as the blocks pile up by falling. With a line from
    // 0 to 3 and blocks of width 1, the middles are 0.62 and 1.74; the third would reach 3.24 and
    // starts again at the left.
    if (m_DropLine.next + width > m_DropLine.right) m_DropLine.next = m_DropLine.left;
    const float x = m_DropLine.next + DropGap + width / 2;
    m_DropLine.next += width + DropGap;
    return {x, m_DropLine.y};
}

// Where the pile is lowest, and of equals on the right, for the left ones grow up to the buttons.
Vector2 RiverController::LowestDropPosition(const Object& block) const {
    const float width = WidthOf(block);
    const auto heightAt = [&](float x) {
        float height = -INFINITY;
        for (const Ref<NoteObject>& other : m_NoteObjectScripts) {
            const Rect place = other->Get<Collider>()->Bounds();
            const bool isBelow = place.min.x < x + width / 2 && place.max.x > x - width / 2;
            // The block itself is left out, or its own old place would count as part of the pile.
            if (isBelow && other->Owner().IsActive() && &other->Owner() != &block) height = std::max(height, place.max.y);
        }
        return height;
    };
    // The farthest right that NextDropPosition can also reach. From here the search goes left in
    // steps of one gap.
    float lowest = m_DropLine.right + DropGap - width / 2;
    for (float x = lowest; x > m_DropLine.left + width / 2; x -= DropGap) {
        // A place must be lower by more than a gap to win, so small unevenness doesn't draw blocks
        // to the left. Two empty places are both at minus infinity, and the right one stays.
        if (heightAt(x) < heightAt(lowest) - DropGap) lowest = x;
    }
    return {lowest, m_DropLine.y};
}

Routine RiverController::ShootNotes() {
    const Tuner& tuner = *Tuner::Instance();
    WaterPhysics::Instance()->EnableWaterEffect(true);
    co_await Seconds(tuner.puzzleNotesAppearWait);
    const int count = static_cast<int>(m_NoteObjects.size());
    bool hasBegun = false;
    for (int index = 0; index < count; ++index) {
        if (m_NoteObjects[index]->IsActive()) continue;
        Drop(*m_NoteObjects[index], NextDropPosition(*m_NoteObjects[index]), static_cast<float>(Random::Int(-1, 1)));
        if (index + 1 < count) co_await Seconds(tuner.puzzleNotesAppearIntervalRhythm);
        // Play begins once, while later blocks are still falling: with a limit of 4 and eight
        // waiting blocks, after the fourth and its pause. Blocks already in the scene count
        // towards the index.
        if (index + 1 >= tuner.maxNotesToAppearUntilGameplay && !std::exchange(hasBegun, true))
            PuzzleBaseController::ShootNotes();
    }
    // Reached with play not yet begun if there are too few blocks, or if the last ones were
    // skipped as active.
    if (!hasBegun) PuzzleBaseController::ShootNotes();
}

void RiverController::ShootNote(Object& block) {
    block.Get<NoteObject>()->isMuted = false;
    Drop(block, LowestDropPosition(block), Random::Float(-1, 1));
}

// The block is moved before it is activated, so it doesn't show up at its old place. While the
// intro flag is set, InteractsWithWater doesn't turn it upright, which lets the torque tumble it
// until it touches the water. Old forces are cleared before the new torque is added.
void RiverController::Drop(Object& block, Vector2 position, float torque) {
    block.SetPosition(position);
    block.SetActive(true);
    block.Get<NoteObject>()->isIntroCollisionSound = true;
    block.Get<Grabbable>()->ResetForces();
    block.Get<RigidBody>()->AddTorque(torque);
}

// ---- RiverMelodyController

void RiverMelodyController::CreateRiverSolution(const PuzzleRhythmData& record) {
    // The melody must exist in the catalogue. The creature gets the melody itself here, not the
    // list of notes, and a free solution doesn't prevent it.
    MelodyData& melody = *NotNone(SongDataManager::Instance()->GetMelodyWithID(record.GetMelodyId()));
    SetSolutionMelody(melody);
    if (!m_DictationCreatureController) return;
    m_DictationCreatureController->SetSolutionNotes(melody);
    m_DictationCreatureController->SetRepeatsDictation(true);
}
