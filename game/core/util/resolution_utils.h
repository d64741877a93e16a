#pragma once

#include "game/types/core_types.h"

// The game is laid out once for each shape of screen. Every camera has the screen's shape.
namespace ResolutionUtils {
EScreenAspectType GetScreenAspectType();
EScreenAspectType GetScreenAspectType(float aspectRatio);

float DeviceDiagonalSizeInInches();
bool IsTabletDevice();  // large, and less than twice as wide as high; on any platform
}  // namespace ResolutionUtils

// By the diagonal alone. A desktop is neither.
namespace DeviceUtils {
bool IsTablet();
bool IsPhone();
}  // namespace DeviceUtils
