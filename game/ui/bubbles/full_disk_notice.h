#pragma once

#include "engine/objects/component.h"

class LinearTransformCanvas;

// Slides in over any screen while the device has no room for the save. Nothing waits for it: the game plays on below it.
class FullDiskNotice : public Component {
public:
    Ref<LinearTransformCanvas> card;
    float reminderSeconds = 300;  // from its closing until it comes back

    void OnClose() { m_IsClosed = true; }

protected:
    void OnCreate() override;

private:
    Routine Warn();

    RoutineHandle m_Warning;
    bool m_IsClosed = false;
};
