#pragma once

#include "engine/objects/component.h"
#include "game/progression/trophies/trophy_road_milestone_data.h"

class ItemSpriteInstrument;
class RectTransform;
class SongBadgeController;
class Text;

// A piece of the trophy road, with a milestone of any kind on its post. Template: "progress/trophy_item".
class TrophyRoadItem : public Component {
public:
    Ref<Object> milestone, sign, label, ribbon, tuft, flower;
    Ref<RectTransform> post;
    Ref<Object> gems, levelUp, likes, publishedSong, mission;  // the pictures, one for each kind
    Ref<ItemSpriteInstrument> instrument;
    Ref<SongBadgeController> songBadge;
    Ref<Text> textLabel, textLevel, textLikes;
    std::string templateParamsNoDivider, extremeLine;
    float signHeight = 430;  // above the road's line, before its offset

    static bool IsShown(const TrophyRoadMilestoneData& data);
    void Init(const TrophyRoadMilestoneData* data, int place, float offsetY);  // without data: bare road

private:
    std::string LabelOf(const TrophyRoadMilestoneData& data) const;
};
