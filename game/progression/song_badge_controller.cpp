/*
 * Dresses a song's badge: the frame follows its type, the stars its count, and the opacity whether
 * there is a star at all.
 */
#include "game/progression/song_badge_controller.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/image.h"
#include "game/core/context/tuner.h"
#include "game/types/music_types.h"

COMPONENT(SongBadgeController, Component, frames, starFull, starEmpty, imageStars, alphaNotWon)

ESongBadgeType BadgeTypeOf(ESongDifficulty difficulty) {
    if (difficulty == ESongDifficulty::Hard) return ESongBadgeType::Gold;
    return difficulty == ESongDifficulty::Medium ? ESongBadgeType::Silver : ESongBadgeType::Bronze;
}

// Three stars give Gold and two Silver; any other count, 0 included, gives Bronze.
ESongBadgeType BadgeTypeOf(int medalStars) {
    if (medalStars == 3) return ESongBadgeType::Gold;
    return medalStars == 2 ? ESongBadgeType::Silver : ESongBadgeType::Bronze;
}

void SongBadgeController::Init(ESongDifficulty difficulty, int starCount) {
    const bool isByDifficulty = Tuner::Instance()->enableSongBadgeDifficultyColor;
    Init(isByDifficulty ? BadgeTypeOf(difficulty) : BadgeTypeOf(starCount), starCount);
}

void SongBadgeController::Init(ESongBadgeType type, int starCount) {
    // The frames must stand in the order Bronze, Silver, Gold; at() throws where one is missing.
    Get<Image>()->SetSprite(frames.at(size_t(type)));
    // With a count of 2 and three images, indices 0 and 1 are full and 2 is empty.
    for (int index = 0; const Ref<Image>& star : imageStars) star->SetSprite(index++ < starCount ? starFull : starEmpty);
    Get<CanvasGroup>()->alpha = starCount > 0 ? 1 : alphaNotWon;
}
