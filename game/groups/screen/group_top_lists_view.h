#pragma once

#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"
#include "game/groups/screen/group_page.h"

class RectTransform;

// The two wells with a group's favourite songs and themes. Template: "groups/top_lists".
class GroupTopListsView : public Component {
public:
    Ref<RectTransform> songs, themes;
    Asset<Template> songEntry, themeEntry;
    std::map<std::string, Asset<Sprite>> themeIcons;

    void Show(const GroupTopLists& lists);  // side by side where it is wider than high
};
