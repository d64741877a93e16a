#pragma once

#include "engine/objects/component.h"

class AssetPipelineSpawner;
class BoxCollider;
class EdgeCollider;
class ScrollingLayer;

// On a puzzle's ground: its anchors and its solid parts.
class PuzzleColliders : public SingletonComponent<PuzzleColliders> {
public:
    Ref<Object> cameraBottomPos;
    Ref<Object> puzzleStartGround, puzzleEndGround, puzzleStartGroundFarSide, puzzleEndGroundFarSide;
    Ref<Object> leftBorderCollider;
    std::vector<Ref<EdgeCollider>> groundColliders;  // closed outlines
    std::vector<Ref<BoxCollider>> groundBoxColliders;
    std::vector<Ref<AssetPipelineSpawner>> assetPipelines;
    std::vector<Ref<ScrollingLayer>> scrollingLayers;
    std::vector<Ref<Object>> groundExtraVisuals;  // hidden with the simple background

    static bool IsInsideGround(Vector2 point);  // false where there is none
    void LetThrough(Collider& piece, bool isLetThrough) const;

protected:
    bool NewestWins() const override { return true; }
    void OnStart() override;
};
