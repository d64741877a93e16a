/*
 * Translates between layer names and their places in a list that is read at first use.
 */
#include "engine/drawing/sorting_layer.h"

#include "engine/data/content.h"
#include "engine/data/log.h"
#include "engine/data/per_run.h"

namespace {
PerRun<std::vector<std::string>> layerNames;

const std::vector<std::string>& Names() {
    if (layerNames->empty()) Content::ReadInto(*layerNames, "sorting_layers.json");
    return *layerNames;
}
}  // namespace

SortingLayer SortingLayer::Named(std::string_view name) {
    const auto found = std::ranges::find(Names(), name);
    return {found == Names().end() ? 0 : static_cast<int>(found - Names().begin())};
}

// An id outside the list gives an empty name.
std::string_view SortingLayer::Name() const { return id >= 0 && id < std::ssize(Names()) ? Names()[id] : std::string_view(); }

void SortingLayer::ReadFrom(Json json, Reading& reading) {
    *this = Named(json.Text());
    // An unknown name has become layer 0, whose name differs from the text; "Default" itself,
    // being first, passes.
    if (Name() != json.Text()) reading.Wrong(Join("unknown sorting layer ", json.Serialized()));
}
