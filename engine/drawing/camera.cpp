/*
 * Keeps the list of enabled cameras, picks the main one from it, and converts between world,
 * viewport and screen. A camera enters the list in OnEnable and leaves it in OnDisable or at the
 * latest in its destructor, with m_IsListed guarding against doing either twice. The conversions
 * store nothing: each derives the axes anew from the object's matrix, and those between screen and
 * world pass through the viewport.
 */
#include "engine/drawing/camera.h"

#include "engine/device/screen.h"
#include "engine/drawing/bounds.h"
#include "engine/objects/lifecycle.h"
#include "engine/objects/scene.h"

COMPONENT(Camera, Component, m_Size, background, depth, sees, SetSize)

namespace {
PerRun<std::vector<Camera*>> enabledCameras;

// Its right on the screen, of length 1.
Vector2 RightOf(const Object& object) {
    const Vector2 right = object.WorldMatrix().right.XY();
    // A right without length has no direction to normalize; its y is 0, so it ends up as upright
    // too.
    return right.y == 0 ? Vector2{1, 0} : right.Normalized();
}

Camera* FirstMainOf(const std::vector<Camera*>& cameras) {
    Camera* first = nullptr;
    for (Camera* camera : cameras) {
        const Object& object = camera->Owner();
        if (!camera->IsOn() || !object.IsActiveInTree() || object.Tag() != Camera::MainTag) continue;
        // The list is in the order of enabling, which says nothing about the tree, so all
        // candidates have to be compared.
        if (object.OwnScene() == Scene::Main() && (!first || object.TreeOrder() < first->Owner().TreeOrder())) first = camera;
    }
    return first;
}
}  // namespace

Camera::~Camera() { Leave(); }  // where its OnDisable has failed

void Camera::OnEnable() {
    if (!std::exchange(m_IsListed, true)) enabledCameras->push_back(this);
}

void Camera::OnDisable() { Leave(); }

void Camera::Leave() {
    if (std::exchange(m_IsListed, false)) std::erase(*enabledCameras, this);
}

void Camera::OnReset() { onSizeChanged.Raise(); }

Camera* Camera::Main() {
    Camera* first = FirstMainOf(*enabledCameras);
    // Whoever is created with its scene asks before any camera there has been enabled.
    if (first || !Lifecycle::IsRefreshing() || !Scene::Main()) return first;
    // Taken from the tree because the list doesn't have them yet; FirstMainOf still sorts out
    // those that are off or not tagged.
    std::vector<Camera*> waking;
    for (const Object* root : Scene::Main()->Roots())
        std::ranges::copy(root->GetAllInChildren<Camera>(), std::back_inserter(waking));
    return FirstMainOf(waking);
}

const std::vector<Camera*>& Camera::All() { return *enabledCameras; }

bool Camera::DrawsBefore(const Camera& other) const {
    return depth != other.depth ? depth < other.depth : Owner().TreeOrder() < other.Owner().TreeOrder();
}

void Camera::SetSize(float size) {
    if (std::exchange(m_Size, size) != size) onSizeChanged.Raise();
}

float Camera::Aspect() const { return Screen::Aspect(); }

Rect Camera::View() const {
    const Vector2 right = RightOf(Owner()), size = HalfExtent() * 2;
    // At a quarter turn, a view of 16 by 10 units gives the sides (0, 16) and (-10, 0), and so a
    // rectangle of 10 by 16.
    return AroundSides(Owner().Position().XY(), right * size.x, Vector2{-right.y, right.x} * size.y);
}

Vector2 Camera::ScreenToWorld(Vector2 pixel) const { return ViewportToWorld(ScreenToViewport(pixel)); }

Vector2 Camera::WorldToScreen(Vector3 point) const { return ViewportToScreen(WorldToViewport(point)); }

Vector2 Camera::ViewportToWorld(Vector2 share) const {
    // Shares from 0 to 1 become -1 to 1 around the camera: with a half extent of 8 by 5, the share
    // (1, 0.5) lies 8 units to its right.
    const Vector2 right = RightOf(Owner()), away = (share * 2 - Vector2{1, 1}) * HalfExtent();
    return Owner().Position().XY() + right * away.x + Vector2{-right.y, right.x} * away.y;
}

Vector2 Camera::WorldToViewport(Vector3 point) const {
    const Vector2 right = RightOf(Owner()), away = (point - Owner().Position()).XY(), size = HalfExtent() * 2;
    // The inverse of ViewportToWorld. A camera of size 0 puts every point at the middle instead of
    // dividing by zero.
    return {0.5f + DivideOrZero(away.Dot(right), size.x), 0.5f + DivideOrZero(away.Dot({-right.y, right.x}), size.y)};
}

Vector2 Camera::ScreenToViewport(Vector2 pixel) const { return {pixel.x / Screen::Size().x, pixel.y / Screen::Size().y}; }

Vector2 Camera::ViewportToScreen(Vector2 share) const { return share * Screen::Size(); }

Matrix Camera::WorldToPixels() const {
    // Pixels per unit: a size of 5.4 on a screen 1080 pixels high gives 1080 / 10.8 = 100.
    const float scale = DivideOrZero(Screen::Size().y, 2 * m_Size);
    const Vector2 right = RightOf(Owner()) * scale;
    Matrix view{{right.x, right.y}, {right.y, -right.x}};
    // Needs the axes set above: it moves the camera's own position to the middle of the screen.
    view.origin = Vector3(Screen::Size() / 2) - view.Direction(Owner().Position().XY());
    return view;
}
