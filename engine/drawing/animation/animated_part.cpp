/*
 * Lays an animated pose over the values that an object had when the part was made. The constructor
 * notes those values and finds the component whose look can change; Show then writes the keyed
 * channels, working from rest each time, so that repeated calls don't add up. The colour and
 * sprite pointers lead into that component, so Show uses them only after checking m_Look.
 */
#include "engine/drawing/animation/animated_part.h"

namespace {
template <class T>
T* FieldOf(Component& component, std::string_view name) {
    // The type is compared before the cast: a field of that name but another type counts as
    // missing.
    const auto [type, address] = component.Class().FindField(component, name);
    return type == &valueTypeOf<T> ? static_cast<T*>(address) : nullptr;
}
}  // namespace

AnimatedPart::AnimatedPart(Object* object, int channels) : m_Object(object), m_Channels(channels) {
    if (!object) return;
    m_RestPosition = object->LocalPosition();
    m_RestRotation = object->LocalRotation();
    m_RestScale = object->LocalScale();

    for (Component* component : object->Components()) {
        m_Color = FieldOf<Color>(*component, "color");
        if (!m_Color) continue;
        m_Look = component;
        m_Sprite = FieldOf<Asset<Sprite>>(*component, "sprite");
        m_RestColor = *m_Color;
        m_RestSprite = m_Sprite ? *m_Sprite : nullptr;
        m_IsVisibleAtRest = component->IsOn();
        break;
    }
}

// Tone needs no test of its own, as keys that set it set Alpha too.
bool AnimatedPart::HasAllThatIsKeyed() const {
    return m_Object && (m_Look || !(m_Channels & (PartKeys::Alpha | PartKeys::Visible))) &&
           (m_Sprite || !(m_Channels & PartKeys::Drawing));
}

void AnimatedPart::Show(const Asset<Sprite>* sprite, const bool* visible) {
    if (m_Object) Place();
    if (!m_Look) return;

    const Color color = m_RestColor * pose.color;
    // Tone writes the alpha along with the colour. With Alpha alone, a tint set by other code
    // stays.
    if (m_Channels & PartKeys::Tone) *m_Color = color;
    if (m_Channels & PartKeys::Alpha) m_Color->a = color.a;
    if (m_Channels & PartKeys::Drawing && m_Sprite) *m_Sprite = sprite ? *sprite : m_RestSprite;
    if (m_Channels & PartKeys::Visible) m_Look->SetOn(visible ? *visible : m_IsVisibleAtRest);
}

void AnimatedPart::Place() {
    Vector3 position = m_Object->LocalPosition(), scale = m_Object->LocalScale();
    // Unkeyed axes keep their present value, so other code may move them. A rest of 2 and a pose
    // of 0.5 give 2.5 at every call.
    if (m_Channels & PartKeys::X) position.x = m_RestPosition.x + pose.x;
    if (m_Channels & PartKeys::Y) position.y = m_RestPosition.y + pose.y;
    if (m_Channels & PartKeys::ScaleX) scale.x = m_RestScale.x * pose.scaleX;
    if (m_Channels & PartKeys::ScaleY) scale.y = m_RestScale.y * pose.scaleY;

    if (position != m_Object->LocalPosition()) m_Object->SetLocalPosition(position);
    if (scale != m_Object->LocalScale()) m_Object->SetLocalScale(scale);
    if (m_Channels & PartKeys::Angle) m_Object->SetLocalRotation(Quaternion::AboutZ(pose.angle) * m_RestRotation);
}
