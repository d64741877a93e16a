#pragma once

#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"
#include "game/groups/rows/group_row.h"

class GroupButtons;
class Image;
class RectTransform;
class SongBadgeController;
class Text;

struct GroupPictureLook {
    Asset<Sprite> icon;
    Color color;
};

// Where the columns of a list lie, counted from its right end.
struct GroupColumnPlaces {
    struct Place {
        float middle = 0, width = 0;
    };

    std::vector<Place> cells;
    float nameEnd = 0;

    static void Put(RectTransform& rectangle, Place place);
};

// One column of a row. Template: "groups/cell".
class GroupCellView : public Component {
public:
    Ref<Text> words, code;
    Ref<Object> tick, bar;
    Ref<RectTransform> fill;
    Ref<SongBadgeController> badge;
    Color colorWaiting, colorDone;

    void Show(const GroupCell& cell);
};

// Shows any GroupRow, once after each reset. Template: "groups/row".
class GroupRowView : public Component {
public:
    std::vector<Color> colorItem;  // in turn
    std::map<std::string, GroupPictureLook> pictures;
    Ref<Image> disc, icon, instrument;
    Ref<Object> portrait;
    Ref<Text> textName, textDetail;
    std::vector<Ref<GroupCellView>> cells;
    Ref<GroupButtons> buttons;

    void Show(const GroupRow& row, int index, const GroupColumnPlaces& columns);

private:
    bool ShowPicture(const GroupRow& row);
    void ShowNames(const GroupRow& row, float left, float right);
};
