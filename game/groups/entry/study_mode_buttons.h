#pragma once

#include "engine/objects/component.h"

// Each hides its object, when that starts, from the players for whom it isn't meant. No scene has one yet: the settings choose
// their buttons themselves.

class StudyModeButton : public Component {
public:
    bool isActiveWithStudyMode = true;  // false: only for those who are neither teacher nor student

protected:
    void OnStart() override;
};

class MultiAccountButton : public Component {
public:
    bool isActiveWithMultiAccount = true;  // false: only on a private device

protected:
    void OnStart() override;
};

// For a child's own device.
class UnderageButton : public Component {
protected:
    void OnStart() override;
};
