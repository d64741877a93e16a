#include "game/core/util/image_utils.h"

#include "engine/drawing/picture.h"
#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "engine/interface/rect_transform.h"

constexpr float TexturePixelsPerUnit = 200;

void TextureUtils::Point(Picture& picture, int newWidth, int newHeight) {
    picture = picture.Resized(newWidth, newHeight, Picture::EFilter::Point);
}

void TextureUtils::Bilinear(Picture& picture, int newWidth, int newHeight) {
    picture = picture.Resized(newWidth, newHeight, Picture::EFilter::Bilinear);
}

void ImageUtils::SetImageSprite(Image& image, const Asset<Sprite>& sprite, float maxSizeX, float maxSizeY) {
    image.SetSprite(sprite);
    image.SetOn(!!sprite);
    if (!sprite) return;
    const Vector2 size = sprite->size;
    RectTransform::Of(image.Owner()).SetSize(size * std::min(maxSizeX / size.x, maxSizeY / size.y));
}

void ImageUtils::SetImageTexture(Image& image, const Picture& picture, float maxSizeX, float maxSizeY) {
    const bool isEmpty = picture.Pixels().empty();
    SetImageSprite(image, isEmpty ? Asset<Sprite>() : Sprite::FromPicture(picture, TexturePixelsPerUnit), maxSizeX, maxSizeY);
}
