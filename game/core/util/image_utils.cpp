/*
 * Both functions put a resized copy in the caller's picture; only the filter differs, nearest
 * pixel or blended neighbours.
 */
#include "game/core/util/image_utils.h"

#include "engine/drawing/picture.h"

void TextureUtils::Point(Picture& picture, int newWidth, int newHeight) {
    picture = picture.Resized(newWidth, newHeight, Picture::EFilter::Point);
}

void TextureUtils::Bilinear(Picture& picture, int newWidth, int newHeight) {
    picture = picture.Resized(newWidth, newHeight, Picture::EFilter::Bilinear);
}
