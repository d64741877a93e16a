#pragma once

#include "engine/objects/component.h"
#include "game/types/economy_types.h"

class Image;

// Keeps the hat that the player wears on a bird made of images, whoever changes it. Template: "kit/portrait".
class PortraitHat : public Component {
public:
    Ref<Image> hat, crest, wing;
    std::vector<Ref<Object>> figure;        // its parts, each with its origin at the bird's feet
    float scaleBare = 1, scaleWithHat = 1;  // it steps back for a hat, or the tallest would leave the screen
    bool isSoloHappy = true;                // else the hat droops

    void TryOn(EPlayerAccessoryHat hatType);  // from now on this one, whatever is worn

protected:
    void OnEnable() override { FollowSave(); }
    void OnFrame() override { FollowSave(); }

private:
    void FollowSave();

    std::optional<EPlayerAccessoryHat> m_Shown, m_TriedOn;
};
