#pragma once

#include "engine/interface/rect_transform.h"

// Where an object stands in its parent: from its anchor if it is a rectangle of the interface, else its local position.
namespace Place {
inline Vector3 Of(const Object& object) {
    const auto rect = object.Get<RectTransform>();
    return rect ? Vector3(rect->AnchoredPosition(), object.LocalPosition().z) : object.LocalPosition();
}

inline void Set(Object& object, Vector3 place) {
    if (const auto rect = object.Get<RectTransform>()) return rect->SetAnchoredPosition(place.XY());
    object.SetLocalPosition(place);
}

inline void SetXY(Object& object, Vector2 place) { Set(object, {place, object.LocalPosition().z}); }
}  // namespace Place
