/*
 * Puts the bird into a puzzle scene: it takes the solo prefab at the spawner's own position, hangs
 * it beside the spawner under the same parent and adds the controller that suits the current level
 * type. Outside a puzzle, or if there is no prefab, it stops early and the avatar reference stays
 * empty.
 */
#include "game/puzzle/types/bird/birdie_spawner.h"

#include "game/core/context/game_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/types/chord/birdie_chord_press_controller.h"
#include "game/puzzle/types/compose/birdie_song_arrange_controller.h"
#include "game/puzzle/types/interval/birdie_interval_controller.h"
#include "game/puzzle/types/river/birdie_river_controller.h"
#include "game/puzzle/types/scale/birdie_staircase_controller.h"

COMPONENT(BirdieSpawner, Component)
COMPONENT(BirdieIntervalSpawner, BirdieSpawner, fixedNotePosition)

namespace {

// A kind that meets none of these conditions gets no controller here, so a new kind of puzzle
// needs its own line.
void AddLogic(Object& avatar, ELevelType kind) {
    using enum ELevelType;
    if (kind == Stairs || kind == Melody) avatar.AddComponent<BirdieStaircaseController>();
    if (IsRiver(kind)) avatar.AddComponent<BirdieRiverController>();
    if (kind == Interval) avatar.AddComponent<BirdieIntervalController>();
    if (kind == Chord) avatar.AddComponent<BirdieChordPressController>();
    if (kind == Compose) avatar.AddComponent<BirdieSongArrangeController>();
}

}  // namespace

void BirdieSpawner::OnCreate() {
    if (!SceneLauncher::IsPuzzle()) return;
    m_AvatarObject = TunerPuzzles::Instance()->GetSoloPrefab(Owner().Position());
    if (!m_AvatarObject) return;
    m_AvatarObject->SetName("Solo");
    m_AvatarObject->SetParent(Owner().Parent());
    AddLogic(*m_AvatarObject, GameController::Instance()->currentLevelType);
}
