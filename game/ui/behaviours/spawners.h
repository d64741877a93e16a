#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

// Keeps making copies of a template, on a line through its object.
class InstantiateAtRandomIntervals : public TimedBehaviour {
public:
    Asset<Template> objectTemplate;
    float minInterval = 0, maxInterval = 0;
    Vector3 positionRandomVariance{0, 0, 1};  // from its object to one end of the line
    bool asChildObject = true;
    int maxObjects = 0;  // alive at once; 0: any number

    bool CanSpawnMore();

protected:
    void OnStart() override { Run(Random::Float(minInterval, maxInterval)); }
    void OnFinished() override;

private:
    std::vector<Ref<Object>> m_InstantiatedObjects;
};

// Scatters a few copies as its children, once.
class InstantiateOnEnable : public Component {
public:
    Asset<Template> objectTemplate;
    std::vector<Asset<Template>> objectTemplateList;  // without that one: any of these
    Vector3 offset, randomPositionMin, randomPositionMax;
    int numberOfObjectsMin = 1, numberOfObjectsMax = 3;  // the largest doesn't come, unless both are equal
    bool isChildObject = false;                          // places, angles and sizes count in its own space instead of the world's
    bool isUpdateActivation = false;                     // waits for its first frame, so that its owner can place it

    void Activate();

protected:
    void OnEnable() override;
    void OnFrame() override { Activate(); }

private:
    void Spawn(const Template& original, Vector3 place);

    bool m_IsActivated = false;
};

// While it has too many children, removes one at each check: the oldest after those that always stay.
class LimitNumberOfChildren : public TimedBehaviour {
public:
    int minNumberOfChildren = 3, maxNumberOfChildren = 10;
    float childCountCheckInterval = 1;

protected:
    void OnStart() override { Run(childCountCheckInterval); }
    void OnFinished() override;
};
