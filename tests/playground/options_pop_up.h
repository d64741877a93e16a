#pragma once

#include "engine/objects/component.h"

class Text;

// Pauses the game while it is open, and fills its list from a template.
class OptionsPopUp : public Component {
public:
    Ref<Object> window, rows;
    Ref<Text> title;
    Asset<Template> row;
    int rowCount = 0;

    void Open();
    void Close();
    void Greet(const std::string& name);

protected:
    void OnCreate() override;

private:
    Routine Grow();
};
