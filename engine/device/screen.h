#pragma once

#include "engine/objects/component.h"

// The picture that the player sees, in pixels from the lower left. Never smaller than 1 × 1.
namespace Screen {
int Width();
int Height();
Vector2 Size();
float Aspect();  // width / height
float Dpi();     // never 0: 96 where it is unknown

// What a finger can hit and an eye can read is a matter of millimetres.
float PixelsPerMillimetre();
bool IsPhone();  // too low for a tablet, whatever its shape; so is a very small window

Event<>& OnChanged();  // the size or the dpi, with the new values in place

// Somebody touches it, or music plays on purpose. Some minutes after the last call the device may dim and lock it.
void KeepAwake();
bool MaySleep();

Vector2 PlayablePart(Vector2 room);          // the largest size inside it for whose shape screens are laid out
void Set(int width, int height, float dpi);  // for the window and for tests
}  // namespace Screen
