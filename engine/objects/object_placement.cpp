/*
 * Turns local values into world placement and back, along the chain that Base gives: the leader if
 * there is one, else the parent. Setters only mark an object and what hangs on it as moved; Place
 * makes the matrix anew when it is next asked for. It brings the base up to date first, so an
 * unmarked object has no marked base.
 */
#include "engine/objects/object_links.h"

namespace {
Vector3 WithDepth(Vector3 scale) { return {scale.x, scale.y, scale.z == 0 ? 1 : scale.z}; }
}  // namespace

Quaternion Object::Rotation() const { return Base() ? Base()->Rotation() * Base()->Mirrored(m_LocalRotation) : m_LocalRotation; }

Vector3 Object::WorldScale() const { return Base() ? Base()->WorldScale() * WithDepth(m_LocalScale) : WithDepth(m_LocalScale); }

void Object::SetPosition(Vector3 position) { SetLocalPosition(Base() ? Base()->ToLocal(position) : position); }

void Object::SetRotation(Quaternion rotation) {
    // Mirrored undoes itself, as its factors are 1 or -1, so this is Rotation solved for the local
    // value.
    SetLocalRotation(Base() ? Base()->Mirrored(Base()->Rotation().Inverse() * rotation) : rotation);
}

void Object::Rotate(Vector3 degreesAboutOwnAxes) {
    SetLocalRotation((m_LocalRotation * Quaternion::FromAngles(degreesAboutOwnAxes)).Normalized());
}

Vector3 Object::ToLocal(Vector3 worldPoint) const {
    // Undoes Place from the outermost base inwards: at position (10, 0, 0) with scale (2, 2, 1)
    // and no turn, (14, 6, 0) becomes (2, 3, 0).
    const Vector3 outer = Base() ? Base()->ToLocal(worldPoint) : worldPoint;
    const Vector3 turned = m_LocalRotation.Inverse() * (outer - m_LocalPosition), scale = WithDepth(m_LocalScale);
    return {DivideOrZero(turned.x, scale.x), DivideOrZero(turned.y, scale.y), turned.z / scale.z};
}

void Object::Follow(Object* leader) {
    if (IsDestroyed() || (leader && leader->IsDestroyed())) leader = nullptr;
    // A loop of bases would make WorldMatrix recurse without end.
    for (const Object* base = leader; base; base = base->Base()) {
        if (base == this) return Log::Fault(Path(), " can't follow a part of itself");
    }
    Links& links = Links::Of(*this);
    if (links.leader) std::erase(links.leader->m_Links->followers, this);
    links.leader = leader;
    if (leader) Links::Of(*leader).followers.push_back(this);
    Moved();
}

// Each Follow(nullptr) takes that follower out of the list, so the loop takes the last one until
// none is left instead of iterating.
void Object::EndFollowing() {
    if (!m_Links) return;
    if (m_Links->leader) Follow(nullptr);
    while (!m_Links->followers.empty()) m_Links->followers.back()->Follow(nullptr);
}

// Whatever hangs on a moved object is marked as moved too, so the news stops at the first one that knows.
void Object::PassMoveOn() {
    for (Object* child : m_Children) child->Moved();
    if (!m_Links) return;
    for (Object* follower : m_Links->followers) follower->Moved();
}

void Object::Place() const {
    const Vector3 scale = WithDepth(m_LocalScale);
    Matrix local{{scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}, m_LocalPosition};
    if (m_LocalRotation != Quaternion{}) {
        for (Vector3* axis : {&local.right, &local.up, &local.forward}) *axis = m_LocalRotation * *axis;
    }
    m_World = Base() ? Base()->WorldMatrix() * local : local;
    m_HasMoved = false;
    ++m_PlacementVersion;
}

const Object* Object::Base() const { return m_Links && m_Links->leader ? m_Links->leader : m_Parent; }

// Below a mirrored object things turn the other way.
Quaternion Object::Mirrored(Quaternion rotation) const {
    // With a world scale of (-1, 1, 1) the factors are 1, -1, -1, and 30 degrees about z become
    // -30. With x and y both negative they stay 30.
    const Vector3 scale = WorldScale();
    const float x = scale.x < 0 ? -1 : 1, y = scale.y < 0 ? -1 : 1, z = scale.z < 0 ? -1 : 1;
    return {rotation.x * y * z, rotation.y * x * z, rotation.z * x * y, rotation.w};
}
