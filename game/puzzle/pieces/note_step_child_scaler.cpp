/*
 * Fits a decoration to the length of its block. Outside a puzzle UpdateScale limits the steps and
 * resizes the object itself; everywhere it then sets the width of the notations, which only
 * differs from 1 for blocks of one or two steps.
 */
#include "game/puzzle/pieces/note_step_child_scaler.h"

#include "engine/drawing/sprite_renderer.h"
#include "game/core/scenes/scene_launcher.h"

COMPONENT(NoteStepChildScaler, Component, noteStepsMax, parentTransform, parentScaleDefault, scaleMax, extraStepScale, isScaleX,
          isScaleY, extraScale, defaultPosX, isPosition, isCenterPosFromParent, notations, notationScale_8, notationScale_16,
          UpdateScale)

void NoteStepChildScaler::UpdateScale(int noteSteps) {
    if (!SceneLauncher::IsPuzzle()) {
        noteSteps = std::min(noteSteps, noteStepsMax);
        Resize(noteSteps);
    }
    float width = 1;
    if (noteSteps == 2) width = notationScale_8;
    if (noteSteps == 1) width = notationScale_16;
    for (const Ref<Object>& notation : notations) notation->SetLocalScale({width, 1, 1});
}

void NoteStepChildScaler::Resize(int steps) {
    const auto count = static_cast<float>(steps);
    // With the default values 2 steps give 0.9803528 / 4 * 2 = 0.49, and 4 steps reach scaleMax
    // exactly.
    const float grown = scaleMax / static_cast<float>(noteStepsMax) * count + extraStepScale * (count - 1);
    Vector3 scale = Owner().LocalScale();
    if (isScaleX) scale.x = std::min(grown * ParentRatio(), scaleMax);
    // extraScale comes after the limit, so the height may exceed scaleMax.
    scale.y = std::min((isScaleY ? grown : scaleMax) * ParentRatio(), scaleMax) * extraScale.Current();
    Owner().SetLocalScale(scale);
    if (isPosition) Owner().SetLocalPositionXY({PositionX(), Owner().LocalPosition().y});
}

float NoteStepChildScaler::ParentRatio() const { return DivideOrZero(parentTransform->LocalScale().x, parentScaleDefault); }

float NoteStepChildScaler::PositionX() const {
    const auto sheet = parentTransform->Get<SpriteRenderer>();
    if (isCenterPosFromParent && sheet && sheet->size) return sheet->size->x / 2 * parentTransform->LocalScale().x;
    // A parent larger than its default scale doesn't push the decoration beyond defaultPosX.
    return std::min(defaultPosX, ParentRatio() * defaultPosX);
}
