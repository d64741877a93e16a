#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

class Text;

// The first of the welcome pages; the others aren't built yet, so its arrow leads straight into the game.
class WelcomeScreen : public Component {
public:
    void OnButtonNext();
    void OnPlayerSignInServerDone() { OnButtonNext(); }
};

// Tapped, it plays a note and says who it is.
class WelcomeMusician : public Component {
public:
    EInstrumentType instrument = EInstrumentType::Piano_Upright;
    std::string line;
    Ref<Text> bubble;

protected:
    void OnPointerDown(const PointerEvent&) override;
};
