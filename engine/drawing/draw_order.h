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

        bool operator<(const Entry& other) const {
            if (layerAndOrder != other.layerAndOrder) return layerAndOrder < other.layerAndOrder;
            return depthAndTree != other.depthAndTree ? depthAndTree < other.depthAndTree : IsEarlierOnItsObject(other);
        }
        bool IsEarlierOnItsObject(const Entry& other) const;
    };

    // Is the first painted later? For canvases, which have one camera or none and join no group.
    static bool IsInFront(Renderer& first, Renderer& second);

    static void Join(Renderer& renderer);
    static void Leave(Renderer& renderer);
    static void GroupsChanged();

    static void PaintCamera(const Camera& camera, Batch& batch);
    static void PaintOverlays(Batch& batch);                       // canvases that have no camera
    static void Paint(std::vector<Entry>& entries, Batch& batch);  // and empties the list

private:
    static void CloseGaps();
    static Entry EntryOf(Renderer& renderer);
    static void Enlist(Renderer& renderer, uint32_t groupVersion);
    static SortingGroup* FindGroup(const Renderer& renderer);
    static void Paint(Renderer& renderer, Batch& batch);
};
