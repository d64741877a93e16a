#pragma once

#include "game/types/core_types.h"

enum class EDeviceModel { Other, Android_Nova3, Android_HonorView20, Android_Honor_1488 };

// The game is laid out once for each shape of screen. Every camera has the screen's shape.
namespace ResolutionUtils {
EScreenAspectType GetScreenAspectType();
EScreenAspectType GetScreenAspectType(float aspectRatio);

float DeviceDiagonalSizeInInches();
bool IsTabletDevice();          // large, and less than twice as wide as high; on any platform
EDeviceModel GetDeviceModel();  // by the exact size in pixels, for corrections that only these need
}  // namespace ResolutionUtils

// By the diagonal alone. A desktop is neither.
namespace DeviceUtils {
bool IsTablet();
bool IsPhone();
}  // namespace DeviceUtils
