#pragma once

#include "engine/objects/component.h"

// Sees what a child takes ill that only plays on: a connection's overlay, or a screen that is loaded anew.
class Interruptions : public Component {
public:
    static Interruptions& Begin();  // until the game ends

    std::string first;  // empty for none

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    void Note(std::string_view what);
};
