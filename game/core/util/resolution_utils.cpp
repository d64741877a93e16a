/*
 * Sorts the screen into a shape by its aspect ratio, and tells a tablet either from the screen's
 * own measures or by asking Device.
 */
#include "game/core/util/resolution_utils.h"

#include "engine/device/device.h"
#include "engine/device/screen.h"

namespace {
constexpr float TabletInches = 6.5f;
}

EScreenAspectType ResolutionUtils::GetScreenAspectType() { return GetScreenAspectType(Screen::Aspect()); }

EScreenAspectType ResolutionUtils::GetScreenAspectType(float aspectRatio) {
    // The bounds fall, so the first that fits decides: 16:9 is about 1.78, misses 2.0 and is
    // WideScreen; 4:3 is about 1.33 and ends as Box.
    if (aspectRatio >= 2.33f) return EScreenAspectType::SonyXperia;
    if (aspectRatio >= 2.0f) return EScreenAspectType::iPhoneX;
    if (aspectRatio >= 1.7f) return EScreenAspectType::WideScreen;
    if (aspectRatio >= 1.5f) return EScreenAspectType::Custom;
    return EScreenAspectType::Box;
}

float ResolutionUtils::DeviceDiagonalSizeInInches() { return Screen::Size().Length() / Screen::Dpi(); }

bool ResolutionUtils::IsTabletDevice() {
    // 2048 by 1536 passes the test below, as 2048 is less than 3072; 2400 by 1080 fails it,
    // however large the screen.
    const auto [shorter, longer] = std::minmax({Screen::Width(), Screen::Height()});
    return DeviceDiagonalSizeInInches() > TabletInches && longer < 2 * shorter;
}

bool DeviceUtils::IsTablet() { return Device::IsTablet(); }

bool DeviceUtils::IsPhone() { return Device::Platform() != EPlatform::Desktop && !IsTablet(); }
