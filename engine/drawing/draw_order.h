#pragma once

#include <cstdint>
#include <vector>

class Batch;
class Camera;
class Renderer;
class SortingGroup;

// Knows the enabled renderers, and writes those in sight into a batch, from back to front.
class DrawOrder {
public:
    struct Entry {
        uint64_t layerAndOrder, depthAndTree;
        Renderer* renderer;
    };

    static void Join(Renderer& renderer);
    static void Leave(Renderer& renderer);
    static void GroupsChanged();

    static void PaintCamera(const Camera& camera, Batch& batch);
    static void PaintOverlays(Batch& batch);                       // canvases that have no camera
    static void Paint(std::vector<Entry>& entries, Batch& batch);  // and empties the list

private:
    static Entry EntryOf(Renderer& renderer);
    static void Enlist(Renderer& renderer, uint32_t groupVersion);
    static SortingGroup* FindGroup(const Renderer& renderer);
    static void Paint(Renderer& renderer, Batch& batch);
};
