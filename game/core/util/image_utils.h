#pragma once

class Picture;

// Resize a picture in place, on all cores.
namespace TextureUtils {
void Point(Picture& picture, int newWidth, int newHeight);
void Bilinear(Picture& picture, int newWidth, int newHeight);
}  // namespace TextureUtils
