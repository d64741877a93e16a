#pragma once

#include "engine/objects/component.h"
#include "game/types/gui_types.h"

class Button;
class GuiButtonType;

// What the fixed buttons of the hub, the maps and the composer do:  "Button": { "onClick": "Info:ButtonInfo.OnClick" }
// While the parental question shows, the hub's buttons open nothing.

class ButtonGameSettings : public Component {
public:
    void OnClick();
};

// Hidden until something makes it active again.
class ButtonHubParents : public Component {
public:
    void OnClick();

protected:
    void OnStart() override { Owner().SetActive(false); }
};

// Leads from the hub to the welcome screen, and on a map tells about its song.
class ButtonInfo : public Component {
public:
    void OnClick();
};

class ButtonUserProfile : public SingletonComponent<ButtonUserProfile> {
public:
    Ref<Object> exclamationIcon;  // may be none; nothing in the profile counts as new, so it stays hidden

    void OnClick();
    void Refresh() { RefreshExclamationIcon(); }
    void RefreshExclamationIcon();

protected:
    void OnEnable() override { Refresh(); }
};

// Lies flat and takes no tap while the song belongs to a task of a study group.
class ButtonSequencerReset : public Component {
public:
    Ref<GuiButtonType> guiButtonType;
    Ref<Button> myButton;

    void OnClick();
    void SetVisuals(EGuiButtonType buttonType);

protected:
    void OnEnable() override;
};

class ButtonSequencerSave : public Component {
public:
    void OnClick();
};
