#pragma once

#include "engine/objects/component.h"

class Image;
class LinearTransformCanvas;

enum class ECoordinate { X_Axel, Y_Axel };

// On something that slides along a column of buttons, as a pointing hand does: highlights the lowest one at or above it.
class LinearButtonColorChanger : public Component {
public:
    std::vector<Ref<Object>> buttons;  // from the top
    Ref<LinearTransformCanvas> linearTransformCanvas;
    ECoordinate coordinate = ECoordinate::X_Axel;  // along x nothing is highlighted
    bool isStartFromFirst = false;                 // else its first way down passes over the top button

protected:
    void OnStart() override { m_CurrentButtonIndex = isStartFromFirst ? 0 : 1; }
    void OnFrame() override;

    virtual void ShowButtonEffect(int /*buttonIndex*/) {}  // -1: it is above them all

private:
    void MoveDown(float y);
    void MoveUp(float y);
    void Highlight(int index);
    float HeightOf(int index) const { return buttons[index]->Position().y; }
    int LastIndex() const { return static_cast<int>(buttons.size()) - 1; }

    std::optional<float> m_PreviousY;
    int m_CurrentButtonIndex = 0;  // the next one that it will pass
    int m_LatestEffectIndex = -1;
    bool m_IsMovingUp = false;
};

// Its highlight is an image on each button.
class LinearButtonImageChanger : public LinearButtonColorChanger {
public:
    std::vector<Ref<Image>> buttonImage;
    bool isTransparentScale = false;  // they fade by their TransparentScale instead of being switched

protected:
    void ShowButtonEffect(int buttonIndex) override;
};
