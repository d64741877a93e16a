#pragma once
// Scenery that is a little different each time its scene is built. What these classes copy is an inactive object of
// their own file, which may be a placed template; the copies are active.

#include "engine/drawing/renderer.h"
#include "game/types/concert_types.h"

class Sprite;
class SpriteRenderer;

// Gives a decoration one of its looks, and a tilt and a size by chance.
class AssetPipeline : public Component {
public:
    std::vector<Asset<Sprite>> sprites;     // for its own renderer
    std::vector<Ref<Object>> slotAssets;    // instead of sprites: one of these is shown
    std::vector<Ref<Object>> randomAssets;  // each is shown or not
    float offsetMinY = 0;                   // becomes its local height
    float rotationMaxZ = 0;                 // degrees, either way
    float scaleMin = 1, scaleMax = 1;
    bool isWithAssetSpawner = true;  // else it dresses itself when it starts
    bool isRandomFlipX = true;

    int Init(int reservedSprite, bool isAllowRepeatSprite);  // answers the look that it took; -1 reserves none

protected:
    void OnStart() override;

private:
    std::optional<Vector3> m_DefaultLocalPos;
};

// Fills a strip from left to right with decorations, as its children.
class AssetPipelineSpawner : public Component {
public:
    ECachedAssetPipeline cacheType = ECachedAssetPipeline::Invalid;  // takes them from the audience's pool instead
    Ref<Object> assetPrefab;
    std::vector<Ref<Object>> assetPrefabs;  // instead of the single one: each once before any comes again
    Ref<Object> spawnStartPoint, spawnEndPoint;
    float spawnEndPointMarginX = 0;
    float spawnMarginMinX = 0, spawnMarginMaxX = 0;         // the way to the next one
    std::vector<float> spawnMarginsMinX, spawnMarginsMaxX;  // the same after each of `assetPrefabs`
    SortingLayer sortingLayer;                              // with the order: not for `assetPrefabs`, which keep their own
    int sortingOrderMin = 0, sortingOrderMax = 0;
    bool isAllowRepeatSprite = true;  // on neighbours

    void Init();

private:
    bool IsPooled() const { return cacheType != ECachedAssetPipeline::Invalid; }
    bool IsMixed() const { return !IsPooled() && !assetPrefabs.empty(); }
    Object* Take(int kind);  // may be none
    float GapAfter(int kind) const;
    void SetDrawOrder(const Object& decoration) const;
};

// Dresses one spot, or leaves it empty.
class SpritePipeline : public Component {
public:
    std::vector<Asset<Sprite>> sprites;
    std::vector<bool> enableRotation, enableFlip;  // for each sprite
    Ref<SpriteRenderer> spriteRenderer;
    Vector3 rotationMin{0, 0, -6}, rotationMax;
    bool isRandomlyHidden = true;
    float hidePercentage = 20;

    void SetSprite();
};

// Puts one of several SpritePipelines on its spot when it starts, in place of its own sprite.
class SpritePipelineGroup : public Component {
public:
    std::vector<Ref<Object>> prefabPipelines;

    void ShowRandom();

protected:
    void OnStart() override;
};
