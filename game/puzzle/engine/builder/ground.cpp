// The ground of a PuzzleBaseController, and how its steps are laid between the two platforms.

#include <algorithm>

#include "engine/device/screen.h"
#include "game/core/assets/cache_clouds.h"
#include "game/core/assets/cache_level_ground.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/music/song/sequencer_manager.h"
#include "game/puzzle/engine/builder/bridge_ground.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_object_depth_manager.h"
#include "game/puzzle/screen/cache_puzzle_background.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_camera_swipe.h"
#include "game/puzzle/screen/puzzle_colliders.h"
#include "game/puzzle/types/bird/birdie_spawner.h"
#include "game/puzzle/types/creatures/puzzle_creature.h"
#include "game/world/scenery/asset_pipeline.h"

namespace {
// Attaches the ground for the puzzle kind, lays the steps from left to right and fits the
// platforms, water, borders, creature and background layers around them. SetGroundTransforms comes
// first, because the later methods reach their parts through the ground and the two platforms it
// stores. Steps share the running edge m_NextFixedNotePosX, so they must be placed once each and
// in order; the first and last of them move the platforms. BuildWater needs the platforms in
// place, and SetPuzzleLayers needs the camera's size and both ends of its path.
EWorldType World() { return GameController::Instance()->currentWorldType; }
bool IsStaircaseOrDictation() { return IsPuzzleKind(ELevelType::Stairs, ELevelType::Melody); }

// A missing object is skipped, so callers can pass on the result of DeepChild unchecked. The
// height is left as it is.
void SetX(Object* object, float x) {
    if (object) object->SetPositionXY({x, object->Position().y});
}

void PlaceLayer(std::string_view name, Vector2 corner) {
    if (Object* layer = Object::Find(name)) layer->SetPosition(corner);
}

void CreateDecorationClouds() {
    if (TunerPuzzles::Instance()->isSimplePuzzleBackground || World() == EWorldType::Electronic) return;
    const bool isClassic = World() == EWorldType::Classic;
    // In the Classic world only river puzzles get background clouds, and none get foreground ones.
    // Elsewhere, river and Chord puzzles get the background clouds alone.
    if (!isClassic || IsRiverPuzzleKind()) CacheClouds::Instance()->CreatePuzzleBackgroundClouds();
    if (isClassic || IsRiverPuzzleKind() || IsPuzzleKind(ELevelType::Chord)) return;
    if (Tuner::Instance()->enablePuzzleForegroundClouds) CacheClouds::Instance()->CreatePuzzleForegroundClouds();
}
}  // namespace

void PuzzleBaseController::BuildBridgeGround() { SetGroundTransforms(CacheLevelGround::Instance()->GetBridge(World())); }
void PuzzleBaseController::BuildRiverGround() { SetGroundTransforms(CacheLevelGround::Instance()->GetRiver(World())); }
void PuzzleBaseController::BuildChordPressGround() { SetGroundTransforms(CacheLevelGround::Instance()->GetChordPress(World())); }
void PuzzleBaseController::BuildIntervalGround() { SetGroundTransforms(CacheLevelGround::Instance()->GetInterval(World())); }

// The ground must not be null. It becomes a child of this controller's owner, while the two
// platforms are taken from PuzzleColliders and not searched for in the ground.
void PuzzleBaseController::SetGroundTransforms(Object* ground) {
    m_PuzzleGroundTransform = ground;
    m_PuzzleGroundTransform->SetParent(&Owner());
    m_AvatarSpawner = ground->GetInChildren<BirdieSpawner>();
    m_StartGroundTransform = PuzzleColliders::Instance()->puzzleStartGround;
    m_EndGroundTransform = PuzzleColliders::Instance()->puzzleEndGround;
}

void PuzzleBaseController::SetAvatarPositions() {
    m_StartPosition = m_PuzzleGroundTransform->DeepChild("StartPosition");
    m_EndPosition = m_PuzzleGroundTransform->DeepChild("EndPosition");
}

// ---- The line of steps

Vector3 PuzzleBaseController::CalculateNoteBlockPosition(Note note, int index, float lengthMultiplier) {
    const GridManager& grid = *GridManager::Instance();
    // This moves the running edge along the line, so asking twice for the same step would leave a
    // gap.
    const Vector2 position{AdvanceAlongLine(lengthMultiplier, grid.slotSize), grid.GetPuzzleGridNotePositionY(note)};
    NoteStepPosition(index, position, lengthMultiplier);
    return position;
}

float PuzzleBaseController::AdvanceAlongLine(float lengthMultiplier, float quarterWidth) {
    SequencerManager& song = *SequencerManager::Instance();
    // The length is cut down to whole grid steps. With 4 steps to a quarter, a multiplier of 1.5
    // gives 6 steps, and for a quarter 1 wide the width is 1.5; a multiplier of 0.3 gives 1 step
    // and a width of 0.25.
    const int steps = static_cast<int>(song.gridNoteLengthSteps * lengthMultiplier);
    const float width = quarterWidth / song.gridNoteLengthSteps * steps;
    m_NextFixedNotePosX += width;
    // The edge has already moved past this step, so half the width back is its centre: from an
    // edge at 2, a width of 1.5 moves it to 3.5 and returns 2.75.
    return m_NextFixedNotePosX - width / 2;
}

void PuzzleBaseController::NoteStepPosition(int index, Vector2 position, float lengthMultiplier) {
    const int last = std::ssize(m_SolutionNotes) - 1;
    // Neighbours are compared through HeightNote, so a rest beside a platform counts with the
    // height of a sounding note.
    const auto heightOf = [this](int step) { return GridManager::Instance()->GetPuzzleGridNotePositionY(HeightNote(step)); };
    if (index == 0) {
        // If there is only one step, it is its own neighbour: both platforms are set from it, and
        // the heights compare as level unless it was placed at another height than its note.
        SetStartGroundPosition(position, heightOf(std::min(1, last)), lengthMultiplier);
        m_FirstNoteBlockPos = position;
    }
    if (index == last) {
        SetEndGroundPosition(position, heightOf(std::max(index - 1, 0)), lengthMultiplier);
        m_LastNoteBlockPos = position;
    }
    // Of several steps at the same greatest height, the first one placed is kept.
    if (position.y > m_HighestNoteBlockPos.y) m_HighestNoteBlockPos = position;
}

// A rest lies level with the note before it, or else with the one after it.
Note PuzzleBaseController::HeightNote(int index) const {
    for (int step = index; step >= 0; --step) {
        if (const Note note = FirstNote(m_SolutionNotes.at(step)); note != Note::Z) return note;
    }
    // Everything up to index is a rest by now, so a search from the beginning finds the nearest
    // note after it. For rest, rest, A, B, index 1 gives A. Only if all steps are rests does the
    // result stay Z.
    for (const NoteGroup& step : m_SolutionNotes) {
        if (FirstNote(step) != Note::Z) return FirstNote(step);
    }
    return Note::Z;
}

void PuzzleBaseController::SetStartGroundPosition(Vector2 firstBlock, float nextBlockY, float lengthMultiplier) {
    const float halfSlot = GridManager::Instance()->slotSize / 2;
    float rise = -halfSlot;
    // For Stairs and Melody the platform carries on the slope of the line. With a slot of 1 and a
    // first step at 2, it stands at 2.5 if the next step is lower, at 2 if level and at 1.5 if
    // higher. For other kinds it is half a slot below the step.
    if (IsStaircaseOrDictation() && firstBlock.y >= nextBlockY) rise = firstBlock.y > nextBlockY ? halfSlot : 0;
    m_StartGroundTransform->SetPositionXY(
        firstBlock + Vector2{-halfSlot * lengthMultiplier - Tuner::Instance()->defaultGroundToNotesMarginX, rise});
}

void PuzzleBaseController::SetEndGroundPosition(Vector2 lastBlock, float previousBlockY, float lengthMultiplier) {
    const float halfSlot = GridManager::Instance()->slotSize / 2;
    float rise = -halfSlot;
    // For Stairs and Melody, a last step higher than the one before puts the platform half a slot
    // above it; otherwise the platform is level with the last step. Other kinds keep it half a
    // slot below.
    if (IsStaircaseOrDictation()) rise = lastBlock.y > previousBlockY ? halfSlot : 0;
    // The platform is set beyond the step's outer edge. For a slot of 1, a length of 2 and a
    // margin of 0.1, that is 1.1 to the right of its centre.
    m_EndGroundTransform->SetPositionXY(
        lastBlock + Vector2{halfSlot * lengthMultiplier + Tuner::Instance()->defaultGroundToNotesMarginX, rise});
}

// ---- What surrounds it

void PuzzleBaseController::BuildWater() {
    const auto water = m_PuzzleGroundTransform->DeepChild("WaterContainer");
    // The water is centred between the platforms, so the first and last steps must have been
    // placed.
    SetX(water, (m_StartGroundTransform->Position().x + m_EndGroundTransform->Position().x) / 2);
    if (const auto bridge = m_PuzzleGroundTransform->Get<BridgeGround>())
        bridge->Carry(m_SongNoteStepObjects, !m_PillarControllers.empty());
}

void PuzzleBaseController::BuildBackground() {
    Object& camera = m_PuzzleCameraHandler->Owner();
    const Vector3 view = camera.Position();
    const bool isBridge = IsStaircaseOrDictation() || IsPuzzleKind(ELevelType::Compose);
    // When the line of steps ends lower than it starts, the camera stands at the end while the
    // background is updated. The saved view is put back straight afterwards, before the clouds are
    // created.
    if (isBridge && EndPosition().y < StartPosition().y) camera.SetPositionXY(EndPosition());
    if (const auto background = CachePuzzleBackground::Instance()) background->UpdateBackground();
    camera.SetPosition(view);
    CreateDecorationClouds();
}

void PuzzleBaseController::SetScreenBorderPosition() {
    const GridManager& grid = *GridManager::Instance();
    const PuzzleColliders& colliders = *PuzzleColliders::Instance();
    SetTopBorderPosY(grid.GetBorderValue(EScreenBorder::Top));
    if (Object* top = m_PuzzleGroundTransform->DeepChild("Top Border Collider"))
        top->SetActive(Tuner::Instance()->isEnablePuzzleTopBorder);
    // On each side the border nearer to the middle wins. With a screen border at -12 and the
    // ground's far side at -9, the left one stands at -9.
    SetLeftBorderPosX(std::max(grid.GetBorderValue(EScreenBorder::Left), colliders.puzzleStartGroundFarSide->Position().x));
    SetRightBorderPosX(std::min(grid.GetBorderValue(EScreenBorder::Right), colliders.puzzleEndGroundFarSide->Position().x));

    const auto left = m_PuzzleGroundTransform->DeepChild("Left Bottom Border Collider");
    const auto right = m_PuzzleGroundTransform->DeepChild("Right Bottom Border Collider");
    if (!left || !right) return;
    // Only the lower of the two bottom colliders stays active. If they are level, the right one
    // counts as the lower and the left is switched off.
    const bool isLeftLower = left->Position().y < right->Position().y;
    Object &lower = isLeftLower ? *left : *right, &higher = isLeftLower ? *right : *left;
    higher.SetActive(false);
    // Steps may dip far below both platforms.
    const float outOfSight = grid.GetBorderValue(EScreenBorder::Bottom) - 1.5f * grid.slotSize;
    // On a bridge, the remaining collider goes one and a half slots below the screen's bottom
    // border: with the border at -5 and a slot of 1, to -6.5. Other grounds leave it at its own
    // height.
    if (m_PuzzleGroundTransform->Get<BridgeGround>()) lower.SetPositionXY({lower.Position().x, outOfSight});
}

void PuzzleBaseController::SetTopBorderPosY(float y) {
    if (Object* border = m_PuzzleGroundTransform->DeepChild("Top Border Collider"))
        border->SetPositionXY({border->Position().x, y});
}

void PuzzleBaseController::SetLeftBorderPosX(float x) { SetX(m_PuzzleGroundTransform->DeepChild("Left Border Collider"), x); }
void PuzzleBaseController::SetRightBorderPosX(float x) { SetX(m_PuzzleGroundTransform->DeepChild("Right Border Collider"), x); }

void PuzzleBaseController::SetDictationPosition() {
    const Vector2 beside{TunerPuzzles::Instance()->dictationNpcPosOffset, 0};
    // The position is stored even if there is no creature, because ShowCameraZoomIntro passes its
    // x to the intro zoom. The offset is the same one that InitPuzzleCamera leaves room for beyond
    // the end.
    m_DictationPos = {EndPosition() + beside, PuzzleObjectDepthManager::Instance()->GetDepth_NPC()};
    if (PuzzleCreature* creature = Creature()) creature->Owner().SetPosition(m_DictationPos);
}

void PuzzleBaseController::SetPuzzleLayers() {
    const PuzzleCameraHandler& camera = *m_PuzzleCameraHandler;
    // This is the left edge of the view when the camera is at the start of its path, wherever it
    // stands now.
    const float size = camera.CameraOrthographicSize(), left = camera.CameraStartPosX() - size * Screen::Aspect();
    const Vector2 lowerCorner{left, camera.Owner().Position().y - size};
    // The upper layers are placed for the higher end of the camera's path, so that they still
    // reach the top of the view there. With ends at 2 and 5 and a size of 4, their corner is at 9.
    const Vector2 upperCorner{left, std::max(camera.CameraStartPosY(), camera.CameraEndPos().y) + size};
    PlaceLayer("PuzzleForegroundLayer", lowerCorner);
    PlaceLayer("PuzzleBackgroundLayer_1", upperCorner);
    PlaceLayer("PuzzleBackgroundLayer_2", upperCorner);
    m_ContainerForegroundClouds = Object::Find(Tuner::Instance()->cloudForegroundContainerName);
    if (m_ContainerForegroundClouds) m_ContainerForegroundClouds->SetPosition(lowerCorner);
    m_IsUpdateForegroundClouds = true;

    const PuzzleColliders& colliders = *PuzzleColliders::Instance();
    if (!TunerPuzzles::Instance()->isSimplePuzzleBackground) {
        for (const auto& decorations : colliders.assetPipelines) decorations->Init();
    }
    // Without scrolling layers the swipe is left alone, and layer scrolling is not switched on.
    if (colliders.scrollingLayers.empty()) return;
    camera.GetPuzzleCameraSwipe().SetScrollingLayers(colliders.scrollingLayers);
    EnableLayerScrolling(true);
}

void PuzzleBaseController::EnableLayerScrolling(bool enable) {
    m_PuzzleCameraHandler->GetPuzzleCameraSwipe().EnableLayerScrolling(enable);
}

void PuzzleBaseController::UpdateForegroundClouds() {
    // SetPuzzleLayers sets both the flag and the container, which stays null if no such object is
    // found.
    if (!m_IsUpdateForegroundClouds || !m_ContainerForegroundClouds) return;
    const float bottom = GridManager::Instance()->GetBorderValue(EScreenBorder::Bottom);
    // The clouds follow the bottom border in height alone; their x stays where SetPuzzleLayers put
    // it.
    m_ContainerForegroundClouds->SetPositionXY({m_ContainerForegroundClouds->Position().x, bottom});
}
