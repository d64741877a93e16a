#pragma once

#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"
#include "game/groups/rows/group_row.h"
#include "game/types/gui_types.h"

class Button;

struct GroupActionLook {
    EGuiButtonType type = EGuiButtonType::ListItemButton;
    Asset<Sprite> icon;
    std::string label;
    float width = 112;
};

// A few buttons side by side, which end at their object's place. Template: "groups/buttons".
class GroupButtons : public Component {
public:
    std::map<EGroupAction, GroupActionLook> looks;
    std::vector<Ref<Button>> buttons;
    float spacing = 16;

    void Show(GroupActions actions);
    float WidthOf(const GroupActions& actions) const;  // with a gap before each
    Button* Find(EGroupAction kind) const;             // none unless it shows
    void OnTap(int index);

private:
    GroupActions m_Actions;
};
