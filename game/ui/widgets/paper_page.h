#pragma once

#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"

// One tab of a page: a button while another is chosen, and grown out of the panel while it is.
class PaperTab : public Component {
public:
    Asset<Sprite> icon;
    std::string label;
    Ref<Object> loose, chosen;  // its two looks, each with a "Tab Icon" and a "Tab Label"

    void SetChosen(bool isChosen);
    void OnClick();

protected:
    void OnCreate() override;
};

// The tabs among its children, of which one is chosen; they count from 0.
class PaperTabs : public Component {
public:
    Event<int> onChosen;  // by a finger

    void Choose(int index);  // without the event
    void OnTabClick(const PaperTab& tab);

protected:
    void OnCreate() override { Choose(m_Chosen); }

private:
    friend Declaration<PaperTabs>;

    int m_Chosen = 0;
};

// The wall of a page, with its rings of sunlight.
class PaperRoom : public Component {
public:
    std::vector<Color> wall, rings;  // the wall's upper and lower colour; the rings from the outside. "@": "look/rooms/library"

    void Repaint();

protected:
    void OnCreate() override { Repaint(); }
};
