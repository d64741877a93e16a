// Which move the river's hint shows next. The river spreads what swims in it, so the order of the blocks counts, not their place.

#include "engine/physics/collider.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/types/river/interacts_with_water.h"
#include "game/puzzle/types/river/river_controller.h"
#include "game/puzzle/types/river/water_physics.h"
#include "game/tutorials/puzzle/puzzle_tutorial_controller.h"

namespace {
constexpr Vector3 OntoBank{-2.4f, 1.8f};
constexpr float ClearOfBank = 0.15f;  // for a quarter
constexpr float Slack = 0.15f;
constexpr float LeastDrift = 0.25f;  // that is worth a drag
constexpr float LeastAside = 0.05f;  // of two middles, for a dropped block to slide in on the right side

bool IsLoose(const NoteObject& block) {
    return block.Owner().IsActive() && !block.IsEmptyNote() && !block.IsFixedWaterBlock() && !block.GetGrabbable()->IsDisabled();
}

float PlaceOf(const NoteObject& block) { return block.Owner().Position().x; }

// For each step the swimmer that can stay there, so that as few as possible have to move, and rather the narrow ones.
std::vector<NoteObject*> KeepMost(const std::vector<NoteObject*>& swimmers, size_t steps,
                                  const std::function<bool(const NoteObject&, size_t)>& canStay) {
    const auto worth = [&](size_t swimmer, size_t step) {
        if (!canStay(*swimmers[swimmer], step)) return 0;
        return IsLoose(*swimmers[swimmer]) ? 100 + RoundToInt(4 * swimmers[swimmer]->NoteLengthMultiplier()) : 100'000;
    };
    std::vector best(swimmers.size() + 1, std::vector<int>(steps + 1));  // from that swimmer and that step on
    for (size_t swimmer = swimmers.size(); swimmer-- > 0;) {
        for (size_t step = steps; step-- > 0;) {
            const int own = worth(swimmer, step);
            best[swimmer][step] =
                std::max({best[swimmer + 1][step], best[swimmer][step + 1], own > 0 ? own + best[swimmer + 1][step + 1] : 0});
        }
    }
    std::vector<NoteObject*> kept(steps);
    for (size_t swimmer = 0, step = 0; swimmer < swimmers.size() && step < steps;) {
        const int own = worth(swimmer, step);
        if (own > 0 && best[swimmer][step] == own + best[swimmer + 1][step + 1]) {
            kept[step++] = swimmers[swimmer++];
        } else if (best[swimmer][step] == best[swimmer][step + 1]) {
            ++step;
        } else {
            ++swimmer;
        }
    }
    return kept;
}
}  // namespace

void RiverController::InitNoteDragWaterTutorial() { InitHints(EPuzzleTutorialType::NoteDragWater, NextMove()); }

PuzzleHintTargets RiverController::NextMove() const {
    std::vector<NoteObject*> swimmers;
    for (const Object* object : WaterPhysics::Instance()->SubmergedObjects()) swimmers.push_back(object->Get<NoteObject>());
    const std::vector<NoteObject*> kept = KeepMost(swimmers, m_Steps.size(), [this](const NoteObject& block, size_t step) {
        const float aside = std::abs(PlaceOf(block) - m_Steps[step].position.x);
        return Suits(block, step) && (IsLoose(block) || aside < HalfWidth(step) + Slack);
    });
    std::vector<size_t> open;
    for (size_t step = 0; step < m_Steps.size(); ++step) {
        if (!kept[step] && !IsRest(static_cast<int>(step))) open.push_back(step);
    }

    for (NoteObject* block : swimmers) {
        if (!IsLoose(*block) || std::ranges::count(kept, block) > 0) continue;
        const auto step = std::ranges::find_if(open, [&](size_t each) { return Suits(*block, each); });
        return step == open.end() ? MoveOntoBank(*block) : MoveInto(*step, &block->Owner(), kept);
    }
    if (open.empty()) return {};
    return MoveInto(open.front(), UppermostOnBank(open.front()), kept);
}

bool RiverController::Suits(const NoteObject& block, size_t step) const {
    return block.noteGroup == m_SolutionNotes.at(step) && block.NoteLengthMultiplier() == m_SolutionNoteLengthMultiplier.at(step);
}

PuzzleHintTargets RiverController::MoveOntoBank(NoteObject& block) const {
    return {.block = &block.Owner(), .place = StartGroundTransform()->Position() + OntoBank};
}

PuzzleHintTargets RiverController::MoveInto(size_t step, Object* block, const std::vector<NoteObject*>& kept) const {
    const Vector3 place = PlaceBetween(kept, step);
    for (size_t other = 0; other < kept.size(); ++other) {
        if (!kept[other] || !IsLoose(*kept[other])) continue;
        const float aside = (PlaceOf(*kept[other]) - place.x) * (other < step ? -1.f : 1.f);
        if (aside < LeastAside) return MakeRoomAt(other, kept, other < step ? 1 : -1);
    }
    return {.block = block, .place = place};
}

// One that stays lies where the next shall go. Those that have drifted that way go back, from the far end on; if none has, it
// comes out.
PuzzleHintTargets RiverController::MakeRoomAt(size_t crowded, const std::vector<NoteObject*>& kept, int way) const {
    for (size_t step = way > 0 ? 0 : kept.size() - 1; step != crowded + way; step += way) {
        if (!kept[step] || !IsLoose(*kept[step])) continue;
        const Vector3 place = PlaceBetween(kept, step);
        if ((PlaceOf(*kept[step]) - place.x) * static_cast<float>(way) > LeastDrift)
            return {.block = &kept[step]->Owner(), .place = place};
    }
    return MoveOntoBank(*kept[crowded]);
}

Object* RiverController::UppermostOnBank(size_t step) const {
    Object* uppermost = nullptr;
    for (const Ref<NoteObject>& block : m_NoteObjectScripts) {
        if (!block || !IsLoose(*block) || block->WaterInteraction()->IsSubmerged() || !Suits(*block, step)) continue;
        if (!uppermost || block->Owner().Position().y > uppermost->Position().y) uppermost = &block->Owner();
    }
    return uppermost;
}

float RiverController::HalfWidth(size_t step) const { return m_GridSlotSize * m_SolutionNoteLengthMultiplier.at(step) / 2; }

// The step's own place, unless the blocks that stay on either side have drifted over it: then the middle between them.
Vector3 RiverController::PlaceBetween(const std::vector<NoteObject*>& kept, size_t step) const {
    const Rect river = WaterPhysics::Instance()->Get<BoxCollider>()->Bounds();
    float left = river.min.x, right = river.max.x;
    for (size_t other = 0; other < kept.size(); ++other) {
        if (kept[other] && other < step) left = PlaceOf(*kept[other]);
        if (kept[other] && other > step) right = std::min(right, PlaceOf(*kept[other]));
    }
    Vector3 place = m_Steps[step].position;
    if (place.x < left + Slack || place.x > right - Slack) place.x = (left + right) / 2;
    const float fromBank = HalfWidth(step) + ClearOfBank * m_SolutionNoteLengthMultiplier.at(step);
    place.x = Clamp(place.x, river.min.x + fromBank, river.max.x - fromBank);
    return place;
}
