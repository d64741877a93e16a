// How a PuzzleBaseController makes the hints of a first play, and tells each what to point at.

#include <algorithm>

#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/interval/interval_animal_controller.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"
#include "game/tutorials/puzzle/puzzle_tutorial_controller.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"

namespace {
// An empty list gives null, so a puzzle without such blocks leaves the target unset instead of
// asking an empty list for its front.
Ref<Object> FirstOf(const PuzzleBaseController::Objects& objects) { return objects.empty() ? nullptr : objects.front(); }
}  // namespace

using enum EPuzzleTutorialType;

// Init calls this before the creature and the blocks are known, so the hints are only created
// here. They learn what to point at later, when InitTutorials runs at the end of the building.
void PuzzleBaseController::AddTutorials() {
    const auto manager = PuzzleTutorialManager::Instance();
    if (!manager) return;
    for (const EPuzzleTutorialType type : manager->GetPuzzleTutorials()) {
        PuzzleTutorialController* hint = type == NoteDragInventory ? nullptr : CreateHint(type);
        if (!hint) continue;
        // Read before the hint is added, so the first gets 0 and the next 1. Types that were
        // skipped above leave no gap in the numbers.
        hint->orderId = std::ssize(m_Hints);
        m_Hints.emplace_back(type, hint);
    }
}

// The copy hangs under this controller's object and starts at its position. Callers have to expect
// null, for a type that the screen has no template for.
PuzzleTutorialController* PuzzleBaseController::CreateHint(EPuzzleTutorialType type) {
    const Asset<Template> original = PuzzleScreenController::Instance()->GetPuzzleTutorial(type);
    if (!original) return nullptr;
    return Instantiate(*original, {.parent = &Owner(), .position = Owner().Position()}).Get<PuzzleTutorialController>();
}

// A type can have several hints, as AddTutorials adds one for each entry of the manager's list.
// The result is empty where there is none, so the loops over it simply do nothing.
std::vector<PuzzleTutorialController*> PuzzleBaseController::Hints(EPuzzleTutorialType type) const {
    std::vector<PuzzleTutorialController*> hints;
    for (const auto& [hintType, hint] : m_Hints) {
        if (hintType == type && hint) hints.push_back(hint);
    }
    return hints;
}

// The targets come by value because the bird is filled in here, whatever the caller had put there.
// The bird is read even if no hint of the type exists, so FindParticipants must have run before.
void PuzzleBaseController::InitHints(EPuzzleTutorialType type, PuzzleHintTargets targets) const {
    targets.avatar = &m_Avatar->Owner();
    for (PuzzleTutorialController* hint : Hints(type)) hint->Init(targets);
}

void PuzzleBaseController::InitTutorials() {
    const Ref<Object> musician = m_DictationCreatureController ? &m_DictationCreatureController->Owner() : nullptr;
    InitFirstTimeTutorial();
    // This hint is kept outside m_Hints, so InitHints never reaches it. It therefore gets its
    // targets directly on the next line, and without the bird.
    if (IsOneByOneLevelType()) m_PuzzleTutorialOneByOne = CreateHint(OnyByOneMode);
    if (m_PuzzleTutorialOneByOne) m_PuzzleTutorialOneByOne->Init({.creature = musician});
    // MelodyPuzzleController::BuildLine switches the repeating on, so a creature of another kind
    // of puzzle may be present and still get no hint here.
    if (musician && m_DictationCreatureController->RepeatsDictation()) InitHints(Dictation, {.creature = musician});
    if (m_IntervalAnimalController) InitHints(Interval, {.creature = &m_IntervalAnimalController->Owner()});
    InitIntervalTapTutorial();
    InitHints(SoloTap, {});
    InitHints(ScaleNoteTaps, {.steps = m_SongNoteStepObjects});
    InitNotePillarTutorial();
    for (PuzzleTutorialController* hint : Hints(SolveMelody)) InitSolveMelodyTutorial(*hint);
}

// InitTutorials does not include these. The snap half is virtual: a melody replaces the plain
// version below by one that also names a slot.
void PuzzleBaseController::InitNoteDragTutorials() {
    InitNoteDragSnapTutorial();
    InitNoteDragWaterTutorial();
}

// With the block that belongs into the first slot, where there is one.
void PuzzleBaseController::InitFirstTimeTutorial() {
    // Both lists are needed: the first slot is taken with front(), and without free blocks nothing
    // could be dragged into it.
    if (m_SongSnapControllers.empty() || m_NoteObjects.empty()) return;
    SnapController& slot = *m_SongSnapControllers.front();
    NoteObject* block = FindFloatingNoteFor(slot);
    if (block) InitHints(FirstTime, {.block = &block->Owner(), .slot = &slot.Owner()});
}

void PuzzleBaseController::InitIntervalTapTutorial() {
    InitHints(IntervalDoubleTap, {.block = FirstOf(m_NoteObjects), .fixedBlock = FirstOf(m_FixedNoteTransforms)});
}

// The pillars are passed in the order in which CreateNotePillar added them. Without pillars the
// hints are still initialised, with an empty list.
void PuzzleBaseController::InitNotePillarTutorial() {
    PuzzleHintTargets targets;
    for (const Ref<PuzzleNotePillarController>& pillar : m_PillarControllers) targets.pillars.push_back(&pillar->Owner());
    InitHints(NotePillar, targets);
}

void PuzzleBaseController::InitNoteDragSnapTutorial() { InitHints(NoteDragSnap, {.block = FirstOf(m_NoteObjects)}); }

void PuzzleBaseController::InitSolveMelodyTutorial(PuzzleTutorialController& hint) {
    // The bird is set by hand, since this goes to a single hint and not through InitHints.
    PuzzleHintTargets targets{.avatar = &m_Avatar->Owner()};
    // Leaves the blocks that the player still has to place: fixed ones, empty notes and those
    // already lying in a slot drop out, as does an object without a NoteObject.
    std::ranges::copy_if(m_NoteObjects, std::back_inserter(targets.blocks), [](const Object* object) {
        const auto block = object->Get<NoteObject>();
        return block && !block->IsFixed() && !block->IsEmptyNote() && !block->SnappedTo();
    });
    for (SnapController* slot : OpenSlots()) targets.slots.push_back(&slot->Owner());
    hint.Init(targets);
}
