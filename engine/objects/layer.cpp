/*
 * Translates between the names of physics layers and their indexes and bits. The names are loaded
 * on first use in a run, and both the lookups from code and those from data go through Find.
 */
#include "engine/objects/layer.h"

#include "engine/data/content.h"

namespace {
constexpr std::string_view LayersFile = "physics_layers.json";
PerRun<std::vector<std::string>> layerNames;

const std::vector<std::string>& Names() {
    if (layerNames->empty()) {
        Content::ReadInto(*layerNames, LayersFile);
        if (layerNames->size() > Layer::MaxCount) Log::Fault(LayersFile, ": more than ", Layer::MaxCount, " layers");
        // Pads with empty names, so that each index below MaxCount has an entry.
        layerNames->resize(Layer::MaxCount);
    }
    return *layerNames;
}

Layer Find(std::string_view name, Reading& reading) {
    const auto found = std::ranges::find(Names(), name);
    // An empty name would match the first padded entry.
    if (found != Names().end() && !name.empty()) return {static_cast<uint8_t>(found - Names().begin())};
    reading.Wrong(Join("unknown layer \"", name, "\""));
    return {};
}
}  // namespace

Layer Layer::Named(std::string_view name) {
    Reading reading(LayersFile, Reading::EKind::Content);
    return Find(name, reading);
}

std::string_view Layer::Name() const { return Names()[index]; }

void Layer::ReadFrom(Json json, Reading& reading) { *this = Find(json.Text(), reading); }

LayerMask LayerMask::Of(std::initializer_list<std::string_view> names) {
    LayerMask mask;
    // Layers 0 and 3 give 1 + 8 = 9. An unknown name sets the bit of layer 0.
    for (const std::string_view name : names) mask.bits |= 1u << Layer::Named(name).index;
    return mask;
}

void LayerMask::ReadFrom(Json json, Reading& reading) {
    if (!reading.Expect(json.IsList(), "a list of layers")) return;
    bits = 0;
    for (const auto [key, name] : json) bits |= 1u << Find(name.Text(), reading).index;
}
