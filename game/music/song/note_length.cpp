/*
 * Fits a note block's picture and collider to its length in grid steps. Init must come first, as
 * it stores the lengths and the picture's original scale. A sliced sprite gets a new width, along
 * with its collider and child scalers, while another picture is stretched by its scale. The
 * overload with a track editor measures a sliced block between grid coordinates instead of using
 * fixed step widths.
 */
#include "game/music/song/note_length.h"

#include "engine/drawing/sprite_renderer.h"
#include "engine/interface/image.h"
#include "engine/physics/collider.h"
#include "game/composer/composer.h"
#include "game/music/song/sequencer_manager.h"
#include "game/puzzle/pieces/note_step_child_scaler.h"

COMPONENT(NoteLength, Component, spriteRenderer, spriteImage, isSlicedSprite, noteBlockCollider, colliderStepWidth,
          colliderExtraWidth, childScalers)

void NoteLength::Init(int defaultLengthSteps, int lengthSteps) {
    // UpdateLengthScale divides by this, so it is kept at 1 or more.
    m_DefaultLengthSteps = std::max(defaultLengthSteps, 1);
    m_CurrentLengthSteps = lengthSteps;
    m_StepDragMargin = SequencerManager::Instance()->GridWorldNoteStepWidth();
    // Only the first time: a block from a pool is still stretched.
    if (!m_Picture) {
        // The sprite takes precedence over the image. With neither, the picture stays null and the
        // scaling is skipped.
        m_Picture = spriteRenderer ? &spriteRenderer->Owner() : spriteImage ? &spriteImage->Owner() : nullptr;
        if (m_Picture) m_DefaultScale = m_Picture->LocalScale();
    }
    UpdateLengthScale();
}

void NoteLength::UpdateLengthScale() {
    const SequencerGrid& grid = *SequencerManager::Instance();
    const float steps = static_cast<float>(m_CurrentLengthSteps);
    if (IsSliced()) {
        // The extra width counts once between neighbouring steps: 3 steps of width 1 with an extra
        // of 0.2 give 3 + 0.4 = 3.4.
        SetSlicedWidth(grid.noteGridSliceWidth * steps + grid.noteGridSliceExtraWidth * (steps - 1),
                       colliderStepWidth * steps + colliderExtraWidth * (steps - 1));
    } else if (m_Picture) {
        // Relative to the original scale, so repeated calls don't add up: 6 steps with a default
        // of 4 give 1.5 times that scale.
        const float stretch = steps / static_cast<float>(m_DefaultLengthSteps);
        m_Picture->SetLocalScale({m_DefaultScale.x * stretch, m_DefaultScale.y, m_DefaultScale.z});
    }
}

void NoteLength::UpdateLengthScale(const SequencerScreenTrackEditor& trackEditor, int gridX) {
    if (!IsSliced()) return;
    const float margins = 2 * SequencerManager::Instance()->noteGridPosOffsetX;
    const float left = trackEditor.GetLocalGridCoordinateX(gridX, true, false);
    // The last slot covered, and not the one after it: a block of 3 steps at column 4 runs from
    // slot 4 to slot 6.
    const float right = trackEditor.GetLocalGridCoordinateX(gridX + m_CurrentLengthSteps - 1, false, true);
    // The sprite's scale multiplies its size when drawn, so it is divided out: a span of 10 at a
    // scale of 0.5 needs a width of 20.
    const float width = (right - left - margins) / spriteRenderer->Owner().LocalScale().x;
    SetSlicedWidth(width, width - margins);
}

void NoteLength::RefreshLengthScale() {
    if (!IsSliced()) return;
    for (const auto& scaler : childScalers) {
        if (scaler) scaler->UpdateScale(m_CurrentLengthSteps);
    }
}

void NoteLength::EnableCollider(bool enable) {
    if (noteBlockCollider) noteBlockCollider->SetOn(enable);
}

void NoteLength::EnableNoteBlockGraphics(bool enable) {
    // Affects the sprite alone. An image and the collider keep their state.
    if (spriteRenderer) spriteRenderer->SetOn(enable);
}

void NoteLength::SetSlicedWidth(float width, float colliderWidth) {
    // Only the width changes, and the height is carried over from what is drawn now.
    spriteRenderer->size = Vector2(width, spriteRenderer->DrawnSize().y);
    if (noteBlockCollider) {
        noteBlockCollider->size.x = colliderWidth;
        // Half of the sprite's width and not of the collider's, so a narrower collider stays
        // centred on the block: a width of 3.4 puts it at 1.7.
        noteBlockCollider->offset.x = width / 2;
    }
    RefreshLengthScale();
}
