/*
 * Keeps the enabled renderers in a list of slots and turns those in sight into sorted entries,
 * which are then drawn into a batch. PaintCamera filters by camera, layer and bounds, and Enlist
 * puts each renderer either into the common list or among the members of its sorting group.
 * PaintOverlays handles the canvases without a camera, each with a view of its own. Both use the
 * same inSight list, so each has to leave it empty for the next.
 */
#include "engine/drawing/draw_order.h"

#include "engine/drawing/batch.h"
#include "engine/drawing/bounds.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sorting_group.h"
#include "engine/drawing/sprite_mask.h"
#include "engine/objects/fault_guard.h"
#include "engine/objects/lifecycle.h"

namespace {
constexpr float DepthSteps = 8192;  // to a unit of z

constexpr uint32_t NoSlot = UINT32_MAX, SignBit = 1u << 31;
constexpr float SightMargin = 2;  // pixels: smooth sides reach a little over a renderer's bounds

struct Renderers {
    std::vector<Ref<Renderer>> enabled;  // in the order in which they came, with gaps; one may fail as it leaves
    size_t gaps = 0;
    std::vector<DrawOrder::Entry> inSight;
    uint32_t groupChanges = 1;
};
PerRun<Renderers> renderers;

// Whole numbers that sort as these do.
uint64_t Rising(int value) { return static_cast<uint32_t>(value) ^ SignBit; }
uint64_t Rising(float value) {
    const auto bits = std::bit_cast<uint32_t>(value + 0.f);  // the sum makes 0 of -0
    // Negative floats grow in their bits as they fall in value, so all their bits are inverted;
    // the others only get the top bit, which puts them above.
    return bits & SignBit ? ~bits : bits | SignBit;
}

Matrix Filling(const Rect& view, Vector2 screen) {
    const Vector2 scale{DivideOrZero(screen.x, view.Width()), DivideOrZero(screen.y, view.Height())};
    // Maps the view's upper left corner to pixel (0, 0). A view from (-8, -5) to (8, 5) on 1600 by
    // 1000 pixels gets the scale 100 and the origin (800, 500).
    return {{scale.x, 0}, {0, -scale.y}, {0, 0, 1}, {-view.min.x * scale.x, view.max.y * scale.y}};
}
}  // namespace

bool DrawOrder::IsInFront(Renderer& first, Renderer& second) {
    if (first.IsOverlay() != second.IsOverlay()) return first.IsOverlay();
    const Camera *one = first.m_OnlyCamera, *other = second.m_OnlyCamera;
    // The camera that draws later lies in front, whatever layers and orders the two renderers
    // have.
    if (one && other && one != other) return other->DrawsBefore(*one);
    return EntryOf(second) < EntryOf(first);
}

void DrawOrder::Join(Renderer& renderer) {
    if (renderer.m_Slot != NoSlot) return;
    auto& enabled = renderers->enabled;
    // Must come before the slot is taken, as closing gaps renumbers the slots and shortens the
    // list.
    if (renderers->gaps > enabled.size() / 2) CloseGaps();
    renderer.m_Slot = static_cast<uint32_t>(enabled.size());
    enabled.emplace_back(&renderer);
}

void DrawOrder::Leave(Renderer& renderer) {
    if (renderer.m_Slot == NoSlot) return;
    // Only emptied, not erased: the others keep their slots, and no search is needed.
    renderers->enabled[std::exchange(renderer.m_Slot, NoSlot)] = nullptr;
    ++renderers->gaps;
}

void DrawOrder::CloseGaps() {
    auto& enabled = renderers->enabled;
    std::erase_if(enabled, [](const Ref<Renderer>& renderer) { return !renderer; });
    for (uint32_t slot = 0; slot < enabled.size(); ++slot) enabled[slot]->m_Slot = slot;
    renderers->gaps = 0;
}

void DrawOrder::GroupsChanged() { ++renderers->groupChanges; }

void DrawOrder::PaintCamera(const Camera& camera, Batch& batch) {
    if (!(camera.Size() > 0)) return;
    if (renderers->gaps > renderers->enabled.size() / 2) CloseGaps();
    // The margin is turned from pixels into units: at size 5.4 and 1080 pixels of height, a pixel
    // is 0.01 units, so 2 pixels are 0.02.
    const Rect view = Grown(camera.View(), SightMargin * 2 * camera.Size() / batch.ScreenSize().y);
    // The sum differs as soon as a group or a parent has changed, which makes Enlist look for the
    // group again; otherwise it uses the one it remembers.
    const uint32_t groupVersion = renderers->groupChanges + Lifecycle::ParentChanges();
    for (Renderer* renderer : renderers->enabled) {
        if (!renderer) continue;
        const bool isSeen =
            renderer->m_HasOnlyCamera ? renderer->m_OnlyCamera == &camera : camera.sees.Has(renderer->Owner().PhysicsLayer());
        if (!isSeen) continue;
        FaultGuard::Run(renderer, [&] {
            if (batch.takesAll || renderer->Bounds().Overlaps(view)) Enlist(*renderer, groupVersion);
        });
    }
    batch.SetView(camera.WorldToPixels());
    Paint(renderers->inSight, batch);
}

void DrawOrder::PaintOverlays(Batch& batch) {
    auto& overlays = renderers->inSight;
    for (Renderer* renderer : renderers->enabled) {
        if (renderer && renderer->IsOverlay()) overlays.push_back(EntryOf(*renderer));
    }
    std::sort(overlays.begin(), overlays.end());
    // The list can't go through Paint as a whole, since the view changes with each overlay's
    // bounds.
    for (const Entry& entry : overlays) {
        batch.SetView(Filling(entry.renderer->Bounds(), batch.ScreenSize()));
        Paint(*entry.renderer, batch);
    }
    overlays.clear();
}

void DrawOrder::Paint(std::vector<Entry>& entries, Batch& batch) {
    std::sort(entries.begin(), entries.end());
    for (const Entry& entry : entries) Paint(*entry.renderer, batch);
    entries.clear();
}

void DrawOrder::Paint(Renderer& renderer, Batch& batch) {
    const SpriteMask* mask = renderer.mask;
    // Decided once, so that PopClip matches PushClip even if the mask is switched on or off during
    // Draw.
    const bool isMasked = mask && mask->IsEnabled();
    if (isMasked) mask->PushClip(batch);
    batch.SetPlacement(renderer.Owner().WorldMatrix());
    FaultGuard::Run(&renderer, [&] { renderer.Draw(batch); });
    if (isMasked) batch.PopClip();
}

DrawOrder::Entry DrawOrder::EntryOf(Renderer& renderer) {
    const Object& object = renderer.Owner();
    // In steps, or the rounding of half a turn about y would shuffle the parts of a character that faces left.
    const float nearness = std::round(-object.Position().z * DepthSteps);
    // Layer decides before order, and nearness before the place in the tree. A larger z gives a
    // smaller key and is painted earlier: z = 1 counts as -8192, z = 0 as 0. The tree order has to
    // fit into the lower 32 bits.
    return {Rising(renderer.layer.id) << 32 | Rising(renderer.order), Rising(nearness) << 32 | object.TreeOrder(), &renderer};
}

// A group is in sight as soon as its first member is.
void DrawOrder::Enlist(Renderer& renderer, uint32_t groupVersion) {
    const bool mayJoin = renderer.layer.id == 0 && !renderer.m_HasOnlyCamera;
    if (mayJoin && std::exchange(renderer.m_GroupVersion, groupVersion) != groupVersion) renderer.m_Group = FindGroup(renderer);
    SortingGroup* group = mayJoin ? renderer.m_Group : nullptr;
    // An empty member list means that the group isn't enlisted yet. It must happen before the push
    // below, and climbs on through groups that are themselves in groups.
    if (group && group->m_Members.empty()) Enlist(*group, groupVersion);
    (group ? group->m_Members : renderers->inSight).push_back(EntryOf(renderer));
}

SortingGroup* DrawOrder::FindGroup(const Renderer& renderer) {
    const Object* object = &renderer.Owner();
    // A group starts at its parent, or it would find itself.
    if (renderer.Class().IsA(*classOf<SortingGroup>)) object = object->Parent();
    for (; object; object = object->Parent()) {
        if (const auto group = object->Get<SortingGroup>(); group && group->IsEnabled()) return group;
    }
    return nullptr;
}

bool DrawOrder::Entry::IsEarlierOnItsObject(const Entry& other) const {
    const auto& components = renderer->Owner().Components();
    // Equal for an entry and itself, so the result is false then, as std::sort demands.
    return std::ranges::find(components, renderer) < std::ranges::find(components, other.renderer);
}
