#include "engine/interface/layout.h"

#include "engine/interface/canvas.h"
#include "engine/objects/fault_guard.h"

namespace {
constexpr int MostTurnsEach = 64;  // beyond that, two widgets are fighting over one size

struct Waiting {
    int depth;
    Ref<Widget> widget;

    bool operator<(const Waiting& other) const { return depth < other.depth; }
};

struct State {
    std::vector<Waiting> heap;  // the deepest first: a group needs the sizes of its children
    bool isUpdating = false;
};
PerRun<State> state;
}  // namespace

void Layout::Add(Widget& widget) {
    state->heap.push_back({widget.Owner().Depth(), &widget});
    std::push_heap(state->heap.begin(), state->heap.end());
}

void Layout::Update() {
    Canvas::FollowMainCamera();
    auto& heap = state->heap;
    if (heap.empty() || state->isUpdating) return;
    const RaisedFlag updating(state->isUpdating);
    for (auto turnsLeft = (std::ssize(heap) + 1000) * MostTurnsEach; !heap.empty(); --turnsLeft) {
        if (turnsLeft == 0) Log::Fault("the layout comes to no rest");
        std::pop_heap(heap.begin(), heap.end());
        Widget* widget = heap.back().widget;
        heap.pop_back();
        if (!widget) continue;
        widget->m_WaitsForLayout = false;
        if (!widget->IsOn() || turnsLeft <= 0) continue;  // else they would fight on in every frame
        FaultGuard::Run(widget, [&] { widget->Arrange(); });
    }
}
