/*
 * Puts copies of templates into the scene and thins out surplus children. The interval spawner and
 * the child limiter live on their timer: whenever it ends they start it again first and then do
 * one piece of work. The scatterer has no timer and does all its work in one call, on enabling or
 * in its first frame.
 */
#include "game/ui/behaviours/spawners.h"

COMPONENT(InstantiateAtRandomIntervals, TimedBehaviour, objectTemplate, minInterval, maxInterval, positionRandomVariance,
          asChildObject, maxObjects)
COMPONENT(InstantiateOnEnable, Component, objectTemplate, objectTemplateList, offset, randomPositionMin, randomPositionMax,
          numberOfObjectsMin, numberOfObjectsMax, isChildObject, isUpdateActivation)
COMPONENT(LimitNumberOfChildren, TimedBehaviour, minNumberOfChildren, maxNumberOfChildren, childCountCheckInterval)

// ---- InstantiateAtRandomIntervals

void InstantiateAtRandomIntervals::OnFinished() {
    Run(Random::Float(minInterval, maxInterval));
    // The timer already runs again here, so a spawner at its limit skips this turn and tries after
    // the next interval.
    if (maxObjects != 0 && !CanSpawnMore()) return;

    // One factor serves all three axes, which keeps the copies on a line: a variance of (2, 0, 4)
    // at 0.5 gives (1, 0, 2).
    const Vector3 place = Owner().Position() + positionRandomVariance * Random::Float(-1, 1);
    Object& copy = Instantiate(*objectTemplate, {.position = place, .rotation = Owner().Rotation()});
    if (maxObjects > 0) m_InstantiatedObjects.push_back(&copy);
    if (asChildObject) copy.SetParent(&Owner());
}

bool InstantiateAtRandomIntervals::CanSpawnMore() {
    std::erase_if(m_InstantiatedObjects, [](const Ref<Object>& copy) { return !copy; });
    return std::ssize(m_InstantiatedObjects) < maxObjects;
}

// ---- InstantiateOnEnable

void InstantiateOnEnable::OnEnable() {
    if (!isUpdateActivation) Activate();
}

void InstantiateOnEnable::Activate() {
    SetOn(false);
    // The flag is set even where there is no template, so enabling it again does nothing.
    if (std::exchange(m_IsActivated, true) || (!objectTemplate && objectTemplateList.empty())) return;

    for (int left = Random::Int(numberOfObjectsMin, numberOfObjectsMax); left > 0; --left) {
        const Vector3 shares{Random::Float(), Random::Float(), Random::Float()};
        const Vector3 place = offset + randomPositionMin + (randomPositionMax - randomPositionMin) * shares;
        const auto& chosen = objectTemplate ? objectTemplate : Random::OneOf(objectTemplateList);
        if (chosen) Spawn(*chosen, place);
    }
}

void InstantiateOnEnable::Spawn(const Template& original, Vector3 place) {
    if (isChildObject) {
        Instantiate(original, {&Owner(), Owner().ToWorld(place)}).SetLocalRotation({});
    } else {
        Instantiate(original, {.position = Owner().Position() + place, .rotation = Quaternion()}).SetParent(&Owner());
    }
}

// ---- LimitNumberOfChildren

void LimitNumberOfChildren::OnFinished() {
    RunAgain();
    const std::vector<Object*>& children = Owner().Children();
    // With 3 and 10, an eleventh child costs the one at index 3 its place. The larger of the two
    // limits keeps that index inside the list.
    if (std::ssize(children) > std::max(maxNumberOfChildren, minNumberOfChildren)) children[minNumberOfChildren]->Destroy();
}
