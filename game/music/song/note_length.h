#pragma once

#include "engine/objects/component.h"

class BoxCollider;
class Image;
class NoteStepChildScaler;
class SequencerScreenTrackEditor;
class SpriteRenderer;

// Stretches a note block of the composer, with its touch box and its decorations, to its length in steps.
class NoteLength : public Component {
public:
    Ref<SpriteRenderer> spriteRenderer;
    Ref<Image> spriteImage;       // in its place, on a canvas
    bool isSlicedSprite = false;  // stretched by its drawn size; else by its scale
    Ref<BoxCollider> noteBlockCollider;
    float colliderStepWidth = 0, colliderExtraWidth = 0;  // for each step, and for each after the first
    std::vector<Ref<NoteStepChildScaler>> childScalers;

    void Init(int defaultLengthSteps, int lengthSteps);  // the first is what the unstretched picture stands for
    void SetNoteSize(int currentLengthSteps) { m_CurrentLengthSteps = std::max(currentLengthSteps, 1); }  // seen after an update
    int CurrentLengthSteps() const { return m_CurrentLengthSteps; }
    float StepDragMargin() const { return m_StepDragMargin; }  // the width of a step in the world

    void UpdateLengthScale();
    void UpdateLengthScale(const SequencerScreenTrackEditor& trackEditor, int gridX);  // a sliced one, to span its cells there
    void RefreshLengthScale();                                                         // only the decorations
    void EnableCollider(bool enable);
    void EnableNoteBlockGraphics(bool enable);

private:
    bool IsSliced() const { return isSlicedSprite && spriteRenderer; }
    void SetSlicedWidth(float width, float colliderWidth);

    Ref<Object> m_Picture;
    Vector3 m_DefaultScale{1, 1, 1};
    float m_StepDragMargin = 0;
    int m_DefaultLengthSteps = 1, m_CurrentLengthSteps = 1;
};
