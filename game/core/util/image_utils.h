#pragma once

#include "engine/objects/component.h"

class Image;
class Picture;
class Sprite;

// Resize a picture in place, on all cores.
namespace TextureUtils {
void Point(Picture& picture, int newWidth, int newHeight);
void Bilinear(Picture& picture, int newWidth, int newHeight);
}  // namespace TextureUtils

// Show a picture as large as fits into a box. Without one the image is switched off.
namespace ImageUtils {
void SetImageSprite(Image& image, const Asset<Sprite>& sprite, float maxSizeX, float maxSizeY);
void SetImageTexture(Image& image, const Picture& picture, float maxSizeX, float maxSizeY);
}  // namespace ImageUtils
