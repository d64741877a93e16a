#pragma once

#include "engine/objects/component.h"

class Image;
class Sprite;
enum class ESongDifficulty;

enum class ESongBadgeType { Bronze, Silver, Gold };
ESongBadgeType BadgeTypeOf(ESongDifficulty difficulty);
ESongBadgeType BadgeTypeOf(int medalStars);

// The badge of a song, with up to three stars; pale until it is won. Template: "cards/song_badge".
class SongBadgeController : public Component {
public:
    std::vector<Asset<Sprite>> frames;  // by type
    Asset<Sprite> starFull, starEmpty;
    std::vector<Ref<Image>> imageStars;
    float alphaNotWon = 0.45f;

    void Init(ESongBadgeType type, int starCount);
    void Init(ESongDifficulty difficulty, int starCount);  // its type follows from one of the two, as the Tuner says
};
