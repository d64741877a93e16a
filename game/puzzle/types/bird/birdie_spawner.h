#pragma once

#include "engine/objects/component.h"

// Stands in a ground where the bird begins, and makes it there with the logic of the puzzle's kind.
class BirdieSpawner : public SingletonComponent<BirdieSpawner> {
public:
    Object* AvatarObject() const { return m_AvatarObject.Get(); }

protected:
    void OnCreate() override;

private:
    Ref<Object> m_AvatarObject;
};

// The one of the interval ground.
class BirdieIntervalSpawner : public BirdieSpawner {
public:
    Ref<Object> fixedNotePosition;  // of the lower note

    Vector3 FixedNotePosition() const { return fixedNotePosition->Position(); }
};
