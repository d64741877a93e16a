// The free blocks of a PuzzleBaseController: their order, their entrance, and where they float.

#include <algorithm>

#include "engine/device/screen.h"
#include "engine/physics/rigid_body.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/music/catalogue/puzzle_data.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/engine/builder/bridge_ground.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/floating_bird_behaviour.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/note_base_object.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_camera_zoom.h"
#include "game/puzzle/screen/puzzle_close_up.h"
#include "game/puzzle/screen/puzzle_controls.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/types/chord/snakebro_controller.h"

namespace {
constexpr int MostShuffles = 50, PlacesToCompare = 8;
constexpr float ShootSpeed = 7;

// In slots.
constexpr float ShootHeight = 1.1f, AboveSteps = 1.1f, AboveIntervalSlot = 1.5f, BelowTop = 1.3f, LeastAreaHeight = 0.05f;
constexpr float SideMargin = 0.5f, BeyondChord = 0.25f, DistanceFromOwnSlot = 2, CharacterHeight = 1.8f;
constexpr float RoomEnough = 2, ColumnWidth = 1.2f;
// Of the title that names a chord.
constexpr float TitleShareOfHeight = 0.18f, TitleShareOnPhones = 0.21f;

Note NoteOf(const Object* block) { return block->Get<NoteObject>()->GetNote(); }

// The length has to match as well as the notes, so a block with the right notes but another length
// doesn't fit.
bool HasNotesOf(const NoteObject& block, const SnapController& slot) {
    return block.NoteLengthMultiplier() == slot.LengthMultiplier() && block.noteGroup.notes == slot.CorrectNotes();
}
}  // namespace

// ---- Making and shuffling

NoteObject& PuzzleBaseController::AddFloatingNote(const NoteGroup& noteGroup, float lengthMultiplier) {
    Object& object = TakeBlock(noteGroup);
    object.SetParent(&Owner());
    object.SetName("Note " + NoteManager::GetTextNoteGroup(noteGroup));
    NoteObject& block = *object.Get<NoteObject>();
    block.SetNote(noteGroup);
    block.SetNoteLength(lengthMultiplier);
    block.SetNeutralColor();
    // The place in this list becomes the block's order id in ShuffleFloatingNotes, and that id
    // picks the slice of the area in which it floats.
    m_NoteObjects.push_back(&object);
    return block;
}

int PuzzleBaseController::ExtremeDecoyCount(const PuzzleData& record) {
    // A bass gets no extra blocks, even in an extreme song.
    const bool isBass = InstrumentManager::GetInstrumentCategory(record.instrument) == EInstrumentCategory::Bass;
    return GameController::Instance()->mapSongMode == ESongMode::Extreme && !isBass
               ? TunerPuzzles::Instance()->extraNotesExtremeSong
               : 0;
}

int PuzzleBaseController::DecoysWithinLimit(int decoyCount) const {
    const int room = TunerPuzzles::Instance()->MostFreeBlocks() - static_cast<int>(m_SongSnapControllers.size());
    // With a limit of 8 and 6 slots, 3 decoys are cut to 2. With 9 slots the room is -1, which the
    // outer max turns into 0.
    return std::max(std::min(decoyCount, room), 0);
}

void PuzzleBaseController::ShuffleFloatingNotes() {
    RandomizeFloatingNotes(m_NoteObjects);
    // The ids are given after the shuffle, so that from left to right the blocks float in the
    // shuffled order and not in that of the song.
    for (int index = 0; index < std::ssize(m_NoteObjects); ++index)
        m_NoteObjects[index]->Get<NoteObject>()->SetNoteOrderId(index);
}

void PuzzleBaseController::RandomizeFloatingNotes(Objects& floatingNotes) {
    const auto wantedBy = [](const SnapController* slot) { return slot->GetCorrectNote(0); };
    // With a free solution or fewer than three blocks, the first shuffle stands, whatever order it
    // gives.
    const int tries = isFreeSolution || floatingNotes.size() < 3 ? 1 : MostShuffles;
    for (int shuffle = 0; shuffle < tries; ++shuffle) {
        Random::Shuffle(floatingNotes);
        const auto [block, slot] = std::ranges::mismatch(floatingNotes, m_SongSnapControllers, {}, NoteOf, wantedBy);
        // An order is accepted as soon as one block differs from what the slot at its place wants.
        // For slots C, D, E the order C, E, D passes, while C, D, E is shuffled again. If all
        // tries fail, as with equal notes, the last order stays.
        if (block != floatingNotes.end() && slot != m_SongSnapControllers.end()) return;
    }
}

// Looks only at the note, and may return a fixed block or one of another length, unlike
// FindFloatingNoteFor. Null if there is none.
NoteObject* PuzzleBaseController::FindFloatingNote(Note firstNote) const {
    const auto found = std::ranges::find(m_NoteObjects, firstNote, NoteOf);
    return found == m_NoteObjects.end() ? nullptr : (*found)->Get<NoteObject>().Get();
}

NoteObject* PuzzleBaseController::FindFloatingNoteFor(const SnapController& slot) const {
    for (const Ref<Object>& object : m_NoteObjects) {
        NoteObject* block = object->Get<NoteObject>();
        // Fixed blocks and jokers are passed over, so null means that no loose block fits, though
        // one with these notes may exist.
        if (HasNotesOf(*block, slot) && !block->IsFixed() && !block->IsJokerNote()) return block;
    }
    return nullptr;
}

// ---- The entrance

Routine PuzzleBaseController::ShootNotesWithIntroShuffle() {
    const float pause = Tuner::Instance()->puzzleNotesAppearIntervalDefault;
    const bool isShuffled = m_NoteObjects.size() >= 2;
    co_await Seconds(Tuner::Instance()->puzzleNotesAppearWait);
    // ShootNote takes its height and its column from what is worked out here, so this must come
    // before the first block.
    if (!m_NoteObjects.empty()) UpdateShootNoteStartPosition();
    for (const Ref<Object>& block : m_NoteObjects) {
        // Comes before ShootNote, which gives the block its new float target.
        block->Get<FloatingBirdBehaviour>()->Clear();
        ShootNote(*block);
        if (isShuffled) {
            // From two blocks on, they show their colours while they fall in and whirl, and turn
            // neutral again before the entrance goes on.
            block->Get<NoteObject>()->SetIsNeutralColor(false);
            block->Get<NoteObject>()->RefreshColor();
        }
        co_await Seconds(pause);
    }
    if (isShuffled) {
        co_await Seconds(pause);
        co_await WhirlUntilThrownOut();
        for (const Ref<Object>& block : m_NoteObjects) block->Get<NoteObject>()->SetNeutralColor();
    }
    // The class is named so that this class's own ShootNotes runs, and not an override.
    co_await PuzzleBaseController::ShootNotes();
}

Routine PuzzleBaseController::WhirlUntilThrownOut() {
    using enum PuzzleNoteShuffleManager::EState;
    const Ref<PuzzleNoteShuffleManager> shuffle = PuzzleNoteShuffleManager::Instance();
    // The wait below ends when the shuffle reaches SwitchPlace. It also ends when the intro is
    // over or the state is Invalid, since a shuffle that breaks off would otherwise hold up the
    // entrance for good.
    shuffle->PuzzleIntroShuffle();
    while (shuffle->IsPuzzleIntro() && shuffle->State() != SwitchPlace && shuffle->State() != Invalid) co_await Step();
}

void PuzzleBaseController::UpdateShootNoteStartPosition() {
    const GridManager& grid = *GridManager::Instance();
    const float slot = grid.slotSize, top = grid.GetBorderValue(EScreenBorder::Top);
    // Where the steps gave no height, the highest slot stands in, with one slot added for a chord.
    // This comes before FindFloatingArea, which measures the bottom of the area from it.
    if (m_HighestNoteBlockPos.y == UnknownHeight && !m_SongSnapControllers.empty()) {
        const auto height = [](const SnapController* snap) { return snap->Owner().Position().y; };
        m_HighestNoteBlockPos = std::ranges::max(m_SongSnapControllers, {}, height)->Owner().Position().XY();
        if (IsPuzzleKind(ELevelType::Chord)) m_HighestNoteBlockPos.y += slot;
    }
    // Above the top border, so that the blocks fall in from outside: with slots of size 1 and the
    // border at 5, they start at 6.1.
    m_ShootNoteStartY = top + ShootHeight * slot;

    const Rect area = FindFloatingArea();
    if (IsPuzzleKind(ELevelType::Interval, ELevelType::Chord)) {
        // Here the columns lie one slot apart and may run past the right edge of the area if there
        // are many blocks. The other kinds squeeze one column per block into it.
        m_FloatTargets.SpreadByStep(area, std::ssize(m_NoteObjects), slot);
    } else {
        m_FloatTargets.SpreadEvenly(area, std::ssize(m_NoteObjects));
    }
}

// As high as the view in which the player works, and as wide as all that this can scroll to.
Rect PuzzleBaseController::ViewInPlay() const {
    const PuzzleCameraHandler& camera = *m_PuzzleCameraHandler;
    // A close-up in use is the answer as it stands. Otherwise the default zoom counts as half the
    // height: with y 1 and a zoom of 4, the view goes from -3 to 5 between the grid's side
    // borders.
    if (const auto& atWork = camera.Get<PuzzleCloseUp>()->AtWork()) return *atWork;
    const GridManager& grid = *GridManager::Instance();
    const float size = camera.GetPuzzleCameraZoom().DefaultZoomValue(), y = camera.CameraStartPosY();
    return {{grid.GetBorderValue(EScreenBorder::Left), y - size}, {grid.GetBorderValue(EScreenBorder::Right), y + size}};
}

Rect PuzzleBaseController::FindFloatingArea() const {
    const GridManager& grid = *GridManager::Instance();
    const float slot = grid.slotSize;
    const Rect view = ViewInPlay();
    const PuzzleButtons buttons = PuzzleControls::Places();  // under which no block can be touched
    const bool hasTitle = IsPuzzleKind(ELevelType::Interval, ELevelType::Chord);
    const float title = Screen::IsPhone() ? TitleShareOnPhones : TitleShareOfHeight;
    // The places of the buttons and the title are shares of the view's height, also those of the
    // left and right columns, so each is multiplied by the height and not by the width.
    const float top = (hasTitle ? title : buttons.TopRow()) * view.Height();
    const float left = buttons.LeftColumn() * view.Height(), right = buttons.RightColumn() * view.Height();
    // With slots of size 1, the highest step at 2, the top of the view at 10 and a button row 1
    // high, the area goes from 3.1 up to 10 - max(1.3, 1.5) = 8.5.
    Rect area{{view.min.x + SideMargin * slot + left, m_HighestNoteBlockPos.y + AboveSteps * slot},
              {view.max.x - SideMargin * slot - right, view.max.y - std::max(BelowTop * slot, top + slot / 2)}};
    // Where the steps reach almost to the top, a thin strip above them is kept, so that the area
    // isn't turned upside down.
    if (area.max.y < area.min.y) area.max.y = area.min.y + LeastAreaHeight * slot;
    // The tuner's limit counts from the bottom of the area, not from zero, so it caps the height
    // of the area.
    area.max.y = std::min<float>(area.max.y, area.min.y + Tuner::Instance()->puzzleFloatingNotesAreaMaxY);
    // Raises the bottom only after the top is settled, so the limit above is still measured from
    // the lower bottom.
    if (IsPuzzleKind(ELevelType::Interval)) area.min.y = m_HighestNoteBlockPos.y + AboveIntervalSlot * slot;
    // An empty rectangle means that there is no hint to keep clear of.
    if (const Rect hint = PuzzleScreenController::Instance()->HintPlace(); hint != Rect()) {
        // The hint's place is in shares of the view, counted from its lower left. With the top at
        // 10, a height of 10, slots of size 1 and the hint's lower edge at 0.7, this is 10 - 3 -
        // 0.5 = 6.5. If that is above the bottom of the area, the blocks float under the hint,
        // otherwise to its right.
        const float underHint = view.max.y - (1 - hint.min.y) * view.Height() - slot / 2;
        const float besideHint = std::lerp(view.min.x, view.max.x, hint.max.x) + slot;
        if (underHint > area.min.y) {
            area.max.y = std::min(area.max.y, underHint);
        } else {
            area.min.x = besideHint;
        }
    }
    const float besideSnake = m_LastNoteBlockPos.x + BeyondChord * slot;
    // The area of a chord is cut off beside it only if 1.2 slots remain for each block: five
    // blocks with slots of size 1 need a width of 6.
    const bool isEnough = besideSnake - area.min.x >= ColumnWidth * slot * static_cast<float>(m_NoteObjects.size());
    if (IsPuzzleKind(ELevelType::Chord) && isEnough) area.max.x = besideSnake;
    if (!m_PuzzleGroundTransform->Get<BridgeGround>()) return area;

    // Not before the face of one who stands that high.
    const float afterBird = m_StartGroundTransform->Position().x - slot / 2, beforeCreature = EndPosition().x + slot / 2;
    // A character counts as 1.8 slots high. With slots of size 1, a bird at y 3 reaches up to 4.8,
    // so an area that begins at 4 has to start beside it, while one that begins at 5 may pass over
    // it.
    if (StartPosition().y + CharacterHeight * slot > area.min.y) area.min.x = std::max(area.min.x, afterBird);
    if (EndPosition().y + CharacterHeight * slot > area.min.y) area.max.x = std::min(area.max.x, beforeCreature);
    return area;
}

void PuzzleBaseController::ShootNote(Object& object) {
    NoteObject& block = *object.Get<NoteObject>();
    FloatingBirdBehaviour& floating = *object.Get<FloatingBirdBehaviour>();
    const bool isSingleStep = IsPuzzleKind(ELevelType::Stairs, ELevelType::Melody) && m_SolutionNotes.size() == 1;
    object.SetActive(true);
    Vector2 place = TakeFloatPlace(block);
    // Replaces only the x, so a lone block comes down in the middle of the camera; the column
    // taken for it stays reserved.
    if (isSingleStep) place.x = m_PuzzleCameraHandler->Owner().Position().x;
    object.SetPosition({place.x, m_ShootNoteStartY});
    // The target has the same x as the starting point, so the block comes straight down to it.
    floating.SetFloatTarget(place.x, place.y);
    object.Get<RigidBody>()->velocity = {0, -ShootSpeed};
    block.isMuted = false;
    if (!IsPuzzleKind(ELevelType::Compose)) floating.SetShootPlay(Tuner::Instance()->puzzleNoteAppearSoundWait);
}

// ---- New places

std::vector<SnapController*> PuzzleBaseController::CollectMatchingEmptySlots(const NoteObject& block) const {
    std::vector<SnapController*> matching;
    // A chord's slots are those of the SnakebroController, not the song's.
    for (SnapController* slot : IsPuzzleKind(ELevelType::Chord) ? SnakebroController::Instance()->snaps : m_SongSnapControllers) {
        if (slot && slot->IsGridSlotEmpty() && HasNotesOf(block, *slot)) matching.push_back(slot);
    }
    return matching;
}

void PuzzleBaseController::SetStartingFloatTarget(NoteObject& block) {
    SetNewFloatTarget(block, CollectMatchingEmptySlots(block));
}

void PuzzleBaseController::SetNewFloatTarget(NoteObject& block, std::span<SnapController* const> slotsToAvoid) {
    const float distance = DistanceFromOwnSlot * GridManager::Instance()->slotSize;
    // With slots of size 1, columns up to 2 to either side of a slot are refused, so a block
    // doesn't float right by a place where it fits. If this leaves no column in its slice,
    // TakeByOrder draws any x.
    const auto isNearSlotsToAvoid = [&](float x) {
        return std::ranges::any_of(
            slotsToAvoid, [&](const SnapController* slot) { return std::abs(slot->Owner().Position().x - x) <= distance; });
    };
    const Vector2 place = TakeFloatPlace(block, isNearSlotsToAvoid);
    block.Get<FloatingBirdBehaviour>()->SetFloatTarget(place.x, place.y);
}

// Of some that are drawn the one with most room, since eight blocks in a heap look like one.
Vector2 PuzzleBaseController::TakeFloatPlace(const NoteObject& block, const std::function<bool(float x)>& isAvoided) {
    std::array<Vector2, PlacesToCompare> places;
    for (Vector2& place : places) {
        place = {m_FloatTargets.TakeByOrder(block.NoteOrderId(), isAvoided), m_FloatTargets.RandomY()};
        // Given back at once, so that the eight draws don't use up the columns among themselves.
        // Only the best one is reserved, after the comparison.
        m_FloatTargets.Release(place.x);
    }
    const Vector2 best = std::ranges::max(places, {}, [&](Vector2 place) { return RoomAt(block, place); });
    m_FloatTargets.Reserve(best.x);
    return best;
}

float PuzzleBaseController::RoomAt(const NoteObject& block, Vector2 place) const {
    if (place.y > m_FloatTargets.Top()) return 0;
    // Room beyond two slots doesn't count, so all places with enough of it are equal and the first
    // one drawn wins. With slots of size 1, a nearest neighbour at 1.4 gives 1.4, and one at 3
    // gives 2.
    float room = RoomEnough * GridManager::Instance()->slotSize;
    for (const Ref<Object>& other : m_NoteObjects) {
        // Blocks that haven't been shot yet are still inactive and take no room, nor do those that
        // sit in a slot.
        if (!other || other == &block.Owner() || !other->IsActive() || other->Get<Grabbable>()->snappedTo) continue;
        // Measured to where the other block is heading and not to where it is, since it may still
        // be falling in.
        if (const auto floating = other->Get<FloatingBirdBehaviour>())
            room = std::min(room, Distance(floating->freeFloatTarget.XY(), place));
    }
    return room;
}
