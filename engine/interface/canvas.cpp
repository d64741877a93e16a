/*
 * Fits a canvas to the screen and to the camera it is shown through. FitIfThere does the first
 * fit, once per canvas, and enters it in the shared list; from then on Bind and Fit repeat it when
 * the camera, its size, the screen or the parent changes. FollowMainCamera goes through the list
 * at each layout and rebinds canvases whose camera is no longer the wanted one.
 */
#include "engine/interface/canvas.h"

#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/interface/canvas_walk.h"

COMPONENT(Canvas, Renderer, takesTouches, phoneScale, m_Camera, m_UsesCamera, m_ReferenceSize)

namespace {
constexpr float HeightWithoutCamera = 10.8f;  // in the world

PerRun<std::vector<Ref<Canvas>>> canvases;
}  // namespace

Canvas::Canvas() { layer = SortingLayer::Named("Interface"); }

void Canvas::OnEnable() {
    Renderer::OnEnable();
    if (m_UsesCamera && !m_Camera && Camera::Main() && Camera::Main() != m_Bound) Bind(Camera::Main());
}

void Canvas::OnParentChanged() {
    if (m_IsFitted) Fit();
}

float Canvas::Aspect() const { return Screen::Aspect() / (Screen::IsPhone() ? phoneScale : 1); }

void Canvas::Draw(Batch& batch) { CanvasWalk::Paint(*this, batch); }

Camera* Canvas::GetCamera() const {
    FitIfThere(Owner());
    return m_Bound;
}

void Canvas::SetCamera(Camera* camera) {
    FitIfThere(Owner());
    m_Camera = camera;
    // Giving null doesn't clear it: a canvas that uses cameras goes back to the main one.
    m_UsesCamera |= camera != nullptr;
    Bind(WantedCamera());
}

Vector2 Canvas::WorldToScreen(Vector3 point) const {
    if (const Camera* camera = GetCamera()) return camera->WorldToScreen(point);
    // Without a camera the screen's height is 10.8 units, around the origin: at 1920 by 1080 the
    // point (1, 0) is pixel (1060, 540).
    return point.XY() * (Screen::Size().y / HeightWithoutCamera) + Screen::Size() / 2;
}

Vector2 Canvas::ScreenToWorld(const Camera* camera, Vector2 pixel) {
    return camera ? camera->ScreenToWorld(pixel) : (pixel - Screen::Size() / 2) * (HeightWithoutCamera / Screen::Size().y);
}

void Canvas::FollowMainCamera() {
    if (canvases->empty()) return;
    std::erase_if(*canvases, [](const Ref<Canvas>& canvas) { return !canvas; });
    Camera* main = Camera::Main();
    for (size_t index = 0; index < canvases->size(); ++index) {
        Canvas* canvas = (*canvases)[index];
        if (!canvas || !canvas->m_UsesCamera) continue;
        Camera* wanted = canvas->m_Camera ? canvas->m_Camera.Get() : main;
        // A bound camera that was destroyed leaves m_Bound empty and so equal to a missing main
        // one; m_HasCamera still tells that there was one to unbind.
        if (wanted != canvas->m_Bound || (!wanted && canvas->m_HasCamera)) canvas->Bind(wanted);
    }
}

void Canvas::FitIfThere(const Object& object) {
    Canvas* canvas = object.Get<Canvas>();
    // Marked before the work, so a call that comes back here during Bind returns at once.
    if (!canvas || std::exchange(canvas->m_IsFitted, true)) return;
    canvases->push_back(canvas);
    Screen::OnChanged().Add(canvas, &Canvas::Fit);
    canvas->Bind(canvas->WantedCamera());
}

const std::vector<Ref<Canvas>>& Canvas::All() { return *canvases; }

Camera* Canvas::WantedCamera() const {
    if (!m_UsesCamera) return nullptr;
    return m_Camera ? m_Camera.Get() : Camera::Main();
}

void Canvas::Bind(Camera* camera) {
    if (m_Bound) m_Bound->onSizeChanged.RemoveAll(this);
    m_Bound = camera;
    m_HasCamera = camera;
    if (camera) camera->onSizeChanged.Add(this, &Canvas::Fit);
    ShowOnlyThrough(camera);
    Owner().Follow(camera ? &camera->Owner() : nullptr);
    Fit();
}

void Canvas::Fit() {
    // On a phone 1080 units shrink to about 831, each 1.3 times as large.
    const float height = m_ReferenceSize.y / (Screen::IsPhone() ? phoneScale : 1);
    const float scale = DivideOrZero(m_Bound ? 2 * m_Bound->Size() : HeightWithoutCamera, height);
    const Object* base = m_Bound ? &m_Bound->Owner() : Owner().Parent();
    const Vector3 outer = base ? base->WorldScale() : Vector3(1, 1, 1);
    // Divided by the outer scale, so the canvas keeps its size in the world whatever the scale of
    // the object it hangs on.
    Owner().SetLocalScale({DivideOrZero(scale, outer.x), DivideOrZero(scale, outer.y), 1});
    if (m_Bound) {
        Owner().SetLocalPosition({});
    } else {
        Owner().SetPosition({});
    }

    RectTransform& rectangle = RectTransform::Of(Owner());
    const Vector2 size{height * Screen::Size().x / Screen::Size().y, height};
    if (std::exchange(rectangle.m_FillsScreen, true) && rectangle.m_Size == size) return;
    rectangle.m_Size = size;
    rectangle.m_Pivot = Vector2{0.5f, 0.5f};
    rectangle.Place();
}
