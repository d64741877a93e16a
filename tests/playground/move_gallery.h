#pragma once

#include "engine/data/asset.h"
#include "engine/objects/component.h"

class Template;

// Shows each child of an inactive object beside its name, which says what moves it, and places it anew every few seconds:
// so what happens once is seen again.
class MoveGallery : public Component {
public:
    Ref<Object> moves;
    Asset<Template> frame;  // with a "Name"
    int firstPlace = 0, columns = 9;
    Vector2 corner, step;  // of the first place, and from one to the next; in the world
    float seconds = 4;

protected:
    void OnStart() override;

private:
    Routine ShowForever(const Object& move, Vector2 place);
};

// Sends its object an operation when it starts, as a button would.
class Cue : public Component {
public:
    std::string operation;
    std::optional<int> number;  // handed over with it

protected:
    void OnStart() override;
};
