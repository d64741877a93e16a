// Which move the river's hint shows next.

#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/types/river/interacts_with_water.h"
#include "game/puzzle/types/river/river_controller.h"
#include "game/puzzle/types/river/water_physics.h"
#include "game/tutorials/puzzle/puzzle_tutorial_controller.h"

namespace {
constexpr Vector3 OntoBank{-2.4f, 1.8f};
constexpr float ClearOfBank = 0.15f;  // for a quarter
constexpr float Slack = 0.15f;        // by which swimming blocks push each other aside

bool IsLoose(const NoteObject& block) {
    return block.Owner().IsActive() && !block.IsEmptyNote() && !block.IsFixedWaterBlock() && !block.GetGrabbable()->IsDisabled();
}
}  // namespace

// Without a place the answer is whole; with a place and no block, that block has yet to fall.
void RiverController::InitNoteDragWaterTutorial() {
    const auto suits = [this](const NoteObject* block, size_t step) {
        return block->noteGroup == m_SolutionNotes.at(step) &&
               block->NoteLengthMultiplier() == m_SolutionNoteLengthMultiplier.at(step);
    };
    const auto placeOf = [this](size_t step) {
        const float inwards = step == 0 ? ClearOfBank : 0, back = step + 1 == m_Steps.size() ? ClearOfBank : 0;
        return m_Steps[step].position + Vector3{inwards - back, 0} * m_SolutionNoteLengthMultiplier.at(step);
    };
    const auto show = [this](const PuzzleHintTargets& move) { InitHints(EPuzzleTutorialType::NoteDragWater, move); };

    std::vector<NoteObject*> strays;
    for (const Object* object : WaterPhysics::Instance()->SubmergedObjects()) strays.push_back(object->Get<NoteObject>());
    bool isWhole = strays.size() == m_Steps.size();
    for (size_t step = 0; isWhole && step < m_Steps.size(); ++step) isWhole = suits(strays[step], step);
    if (isWhole) return show({});

    std::vector<size_t> open;
    for (size_t step = 0; step < m_Steps.size(); ++step) {
        const float reach = m_GridSlotSize * m_SolutionNoteLengthMultiplier.at(step) / 2 + Slack;
        const auto there = std::ranges::find_if(strays, [&](const NoteObject* block) {
            return suits(block, step) && std::abs(block->Owner().Position().x - m_Steps[step].position.x) < reach;
        });
        if (there != strays.end()) {
            strays.erase(there);
        } else if (!IsRest(static_cast<int>(step))) {
            open.push_back(step);
        }
    }
    for (NoteObject* stray : strays) {
        if (!IsLoose(*stray)) continue;
        const auto step = std::ranges::find_if(open, [&](size_t each) { return suits(stray, each); });
        const Vector3 place = step == open.end() ? StartGroundTransform()->Position() + OntoBank : placeOf(*step);
        return show({.block = &stray->Owner(), .place = place});
    }
    if (open.empty()) return show({});

    Object* uppermost = nullptr;  // of the heap on the bank
    for (NoteObject* block : m_NoteObjectScripts) {
        if (!block || !IsLoose(*block) || block->WaterInteraction()->IsSubmerged() || !suits(block, open.front())) continue;
        if (!uppermost || block->Owner().Position().y > uppermost->Position().y) uppermost = &block->Owner();
    }
    show({.block = uppermost, .place = placeOf(open.front())});
}
