#include "game/puzzle/pieces/puzzle_pieces.h"

#include "engine/device/screen.h"
#include "engine/drawing/camera.h"

COMPONENT(PuzzleCameraHandler, Component)
COMPONENT(ContentGetPuzzlePiece, Component)

float GridManager::GetBorderValue(EScreenBorder border, float orthoSize) const {
    const Vector3 center = Camera::Main() ? Camera::Main()->Owner().Position() : Vector3();
    switch (border) {
        case EScreenBorder::Top: return center.y + orthoSize;
        case EScreenBorder::Bottom: return center.y - orthoSize;
        case EScreenBorder::Left: return center.x - orthoSize * Screen::Aspect();
        case EScreenBorder::Right: return center.x + orthoSize * Screen::Aspect();
        default: return 0;
    }
}
