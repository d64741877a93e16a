#include "game/progression/song_badge_controller.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"

COMPONENT(SongBadgeController, Component, frames, starFull, starEmpty, imageStars)

void SongBadgeController::Init(ESongBadgeType type, int starCount) {
    Get<Image>()->SetSprite(frames.at(size_t(type)));
    for (int index = 0; const Ref<Image>& star : imageStars) star->SetSprite(index++ < starCount ? starFull : starEmpty);
}
