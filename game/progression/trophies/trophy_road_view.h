#pragma once

#include "engine/objects/component.h"
#include "game/progression/trophies/trophy_road_milestone_data.h"

class Button;
class PaperRoom;
class ScrollView;
class TrophyRoadItem;

// The road itself, oldest on the left. However long it is, only the pieces in view exist; its wall changes colour on the way.
class TrophyRoadView : public Component {
public:
    struct BackgroundColor {
        std::vector<Color> wall, rings;  // as a PaperRoom's
    };

    Ref<ScrollView> scrollView;
    Ref<PaperRoom> room;
    Ref<Button> buttonClose;
    Asset<Template> item;
    float itemWidth = 330;
    std::vector<BackgroundColor> backgroundColors;       // in turn
    int colorDistanceShow = 6, colorDistanceSwitch = 2;  // in pieces: a colour holds, then blends into the next

    void Show(const TrophyRoadMilestoneData::List& road, std::vector<float> itemOffsetY);  // scrolled to the newest
    void Lengthen(const TrophyRoadMilestoneData::List& road);                              // whoever has walked back stays there
    int MilestoneCount() const { return std::ssize(m_Milestones); }

protected:
    void OnCreate() override;
    void OnLateFrame() override { UpdateListItemVisibility(); }

private:
    struct Piece {
        Ref<TrophyRoadItem> item;
        std::optional<int> place;
    };

    void ForgetPieces();  // each is set up anew
    void SetMilestones(const TrophyRoadMilestoneData::List& road);
    float PlaceOfNewest() const;
    void GoToNewest();
    void UpdateListItemVisibility();
    void UpdateBackgroundColor();

    TrophyRoadMilestoneData::List m_Milestones;
    std::vector<float> m_Heights;
    std::vector<Piece> m_Pieces;  // a ring: each serves the places with its remainder
};
