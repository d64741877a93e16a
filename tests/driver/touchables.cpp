/*
 * Lists the objects a player could press at this moment, and reduces an object's path to a name
 * shared by its kind.
 */
#include "tests/driver/touchables.h"

#include "engine/drawing/camera.h"
#include "engine/interface/control.h"
#include "engine/physics/collider.h"

// An object appears once for each matching component that is on, so one with two of them is listed
// twice.
std::vector<Object*> TouchableObjects(const Player& player) {
    std::vector<Object*> found;
    const auto add = [&](const auto& components) {
        for (const Component* component : components) {
            if (component->IsOn() && player.CanTouch(component->Owner())) found.push_back(&component->Owner());
        }
    };
    add(Object::FindAll<Control>());
    add(Object::FindAll<PressEvents>());
    if (Camera::Main()) add(Object::FindAll<Collider>());
    return found;
}

std::string KindOf(const Object& object) {
    std::string path = object.Path();
    std::erase_if(path, [](char letter) { return letter >= '0' && letter <= '9'; });
    return path;
}
