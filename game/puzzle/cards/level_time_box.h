#pragma once

#include "engine/objects/component.h"

class Text;

// A level's time, to the hundredth: as one line, or under a title with a field for each part.
class LevelTimeBox : public Component {
public:
    float timeAttackWidthLong = 670, timeAttackWidthShort = 580;  // of its rectangle, with hours and without
    bool enableSingleLine = true;
    std::string templateSingleLine = "%U";
    Ref<Text> textSingleLine;
    Ref<Object> parentFields, parentHours;  // the second holds the divider too
    Ref<Text> textHours, textMinutes, textSeconds, textMilliseconds;

    void Show(float seconds, bool hasHours);
    void SetColor(Color color);
};
