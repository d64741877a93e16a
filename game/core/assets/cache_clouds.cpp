/*
 * Scatters clouds over the sky of a map or a puzzle and gives them their size, speed and drawing
 * order. The two background methods only describe a Sky; CreateBackgroundClouds walks through it
 * from left to right, draws the places and hands each cloud to its BackgroundCloudController.
 * Foreground clouds stand in a single row, spaced by their widths. Both kinds come from
 * CreateCloud, which enters them in the list that the crowding test reads and Clear empties.
 */
#include "game/core/assets/cache_clouds.h"

#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "game/core/assets/asset_bundle_loader.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/random_bag.h"
#include "game/ui/behaviours/constant_motion.h"
#include "game/ui/behaviours/looping.h"
#include "game/ui/behaviours/random_looks.h"

COMPONENT(CacheClouds, Component, pathCloudForegroundPuzzle, pathCloudBackgroundPuzzle, pathCloudBackgroundMap,
          pathCloudBackgroundMap_Universal)
COMPONENT(BackgroundCloudController, Component, loopingScale, isMapCloud)

namespace {
constexpr float MapSkyTop = 3.2f, MapSkyBottom = -1.6f, PuzzleSkyMargin = 1.5f;
constexpr float LeastDistance = 5;  // between two clouds, unless all candidates are closer
constexpr int Candidates = 6;
constexpr float StepLostPerLayer = 0.15f;  // far clouds stand closer together
constexpr float LeastStep = 0.1f;          // whatever is tuned, a row must end
constexpr float LargestCameraScale = 0.8f;
constexpr int NearestOrder = -100;

// Runs from 1 at a delta of 0 to the given factor at a delta of 1: with 0.6, a delta of 0.5 gives
// 0.8. Clamping keeps it within that span.
float CameraFactor(float atLargestSize, float sizeDelta) { return LerpUnclamped(1.0f, atLargestSize, Clamp01(sizeDelta)); }

float PuzzleCameraFactor() {
    const Tuner& tuner = *Tuner::Instance();
    return CameraFactor(tuner.puzzleCameraSizeMultiplierMin, tuner.GetPuzzleCameraSizeDelta());
}
}  // namespace

void CacheClouds::CreateMapBackgroundClouds() {
    const Tuner& tuner = *Tuner::Instance();
    if (!tuner.enableMapClouds) return;
    const float cameraScale = CameraFactor(tuner.mapCameraSizeMultiplierMin, tuner.GetMapCameraSizeDelta());
    CreateBackgroundClouds({.path = SceneLauncher::IsMapUniversal() ? pathCloudBackgroundMap_Universal : pathCloudBackgroundMap,
                            .top = MapSkyTop,
                            .bottom = MapSkyBottom,
                            .start = tuner.mapCloudStartOffsetX,
                            .end = tuner.mapCloudMaxDistanceX,
                            .shortestStep = tuner.mapCloudHorizontalOffsetMin * cameraScale,
                            .longestStep = tuner.mapCloudHorizontalOffsetMax * cameraScale,
                            .cameraScale = cameraScale});
}

void CacheClouds::CreatePuzzleBackgroundClouds() {
    const Tuner& tuner = *Tuner::Instance();
    if (!tuner.enablePuzzleBackgroundClouds || !Camera::Main()) return;
    const Rect view = Camera::Main()->View();
    const float cameraScale = PuzzleCameraFactor();
    // The same flag also scales the clouds themselves in Init, so here the factor counts twice:
    // 0.8 becomes 0.64.
    const float stepScale = tuner.isPuzzleCloudScaleByCamera ? cameraScale * cameraScale : cameraScale;
    CreateBackgroundClouds({.path = pathCloudBackgroundPuzzle,
                            .top = view.max.y,
                            .bottom = view.min.y + PuzzleSkyMargin,
                            .start = tuner.puzzleCloudStartOffsetX,
                            .end = tuner.puzzleCloudMaxDistanceX,
                            .shortestStep = tuner.puzzleCloudHorizontalOffsetMin * stepScale,
                            .longestStep = tuner.puzzleCloudHorizontalOffsetMax * stepScale,
                            .cameraScale = cameraScale});
}

void CacheClouds::CreatePuzzleForegroundClouds() {
    const Tuner& tuner = *Tuner::Instance();
    const float cameraScale = tuner.isPuzzleForegroundCloudScaleByCamera ? PuzzleCameraFactor() : 1;
    const auto container = Object::Find(tuner.cloudForegroundContainerName);
    for (float x = tuner.puzzleForegroundCloudStartOffsetX; x < tuner.puzzleForegroundCloudMaxDistanceX;) {
        Object* cloud = CreateCloud(pathCloudForegroundPuzzle, container);
        // Another try would lack the template too, and x would not move on, so the row ends here.
        if (!cloud) return;
        const float size = cameraScale * Random::Float(tuner.puzzleForegroundCloudScaleMin, tuner.puzzleForegroundCloudScaleMax);
        cloud->SetLocalScale({size * cloud->LocalScale().x, size, 1});
        cloud->SetLocalPosition({x, 0, 0});
        // The width is measured after scaling, so a larger cloud takes more room. The least step
        // moves x on even if a sprite has no width.
        x += std::max(LeastStep, cloud->GetInChildren<SpriteRenderer>()->Bounds().Width());
        if (Random::Int(0, 2) == 1) x += Random::Float(0, tuner.puzzleForegroundCloudMaxMarginX);
        if (const auto pulse = cloud->Get<LoopingScale>()) {
            // The pulse is given the scale drawn above before it starts, so that it works from
            // that one.
            pulse->SetDefaultScale(cloud->LocalScale());
            pulse->ScaleWithLooping();
        }
    }
}

void CacheClouds::Clear() {
    // The list is empty before the first cloud is destroyed. Clouds that are gone already are
    // skipped.
    for (const Ref<Object>& cloud : std::exchange(m_ActiveClouds, {})) {
        if (cloud) cloud->Destroy();
    }
}

void CacheClouds::CreateBackgroundClouds(const Sky& sky) {
    const Tuner& tuner = *Tuner::Instance();
    const auto container = Object::Find(tuner.cloudContainerName);
    RandomBag layers(tuner.cloudLayers);
    int count = 0;
    for (const int pass : {1, 2}) {
        // The second pass can begin twice as far out: with a start of -10, the first begins
        // between -10 and 0, the second between -20 and 0. The count runs on through both.
        for (float x = Random::Float() * sky.start * pass; x < sky.end; ++count) {
            const int layer = layers.Draw();
            Vector2 place = DrawPlace(sky, x, layer);
            // Six places are tried at most, the first included, and the last is taken even if it
            // is crowded. The first cloud of a call is placed without a test.
            for (int drawn = 1; drawn < Candidates && count > 0 && IsCrowded(place); ++drawn) place = DrawPlace(sky, x, layer);
            Object* cloud = CreateCloud(sky.path, container);
            if (!cloud) return;
            cloud->SetPosition({place, 0});
            cloud->Get<BackgroundCloudController>()->Init(sky.cameraScale, layer + 1, tuner.cloudLayers, count % 2 == 1);
            // Going on from the place just taken moves x by at least two least steps, so the pass
            // ends. The last cloud may stand beyond the end of the sky.
            x = place.x;
        }
    }
}

Vector2 CacheClouds::DrawPlace(const Sky& sky, float x, int layer) {
    const auto step = [&] {
        // Layer 2 loses 0.3 of its step, so a draw of 4 becomes 2.8. From layer 7 on the factor is
        // negative and the least step takes over.
        return std::max(LeastStep, Random::Float(sky.shortestStep, sky.longestStep) * (1 - StepLostPerLayer * layer));
    };
    return {x + step() + step(), Random::Float(sky.bottom, sky.top)};
}

Object* CacheClouds::CreateCloud(std::string_view pathPrefab, Object* container) {
    Object* cloud = AssetBundleLoader::LoadResourcePrefab(pathPrefab);
    if (!cloud) return nullptr;
    cloud->SetParent(container);
    if (const auto selector = cloud->GetInChildren<SpriteSelector>()) selector->SetRandomSprite();
    m_ActiveClouds.push_back(cloud);
    return cloud;
}

// Looks at the clouds of both passes and of earlier calls that haven't been cleared. A place is
// tested before its cloud is created, so no cloud is compared with itself.
bool CacheClouds::IsCrowded(Vector2 place) const {
    return std::ranges::any_of(m_ActiveClouds, [place](const Ref<Object>& cloud) {
        return cloud && (cloud->Position().XY() - place).Length() < LeastDistance;
    });
}

void BackgroundCloudController::Init(float cameraSizeMultiplier, int cloudLayer, int maxLayer, bool flipX) {
    const Tuner& tuner = *Tuner::Instance();
    // 0 for the nearest layer and 1 for the farthest: the third of 5 gets 2 / 4 = 0.5. A single
    // layer gets 0, which avoids dividing by zero.
    const float depth = maxLayer > 1 ? static_cast<float>(cloudLayer - 1) / (maxLayer - 1) : 0;
    const auto tuned = [this](float onMap, float inPuzzle) { return isMapCloud ? onMap : inPuzzle; };

    SpriteRenderer& renderer = *Owner().GetInChildren<SpriteRenderer>();
    // Layer 1 gets order -101 and layer 3 gets -103, so the order falls with the distance.
    renderer.order = NearestOrder - cloudLayer;
    // Mirrored by a half turn, which the scale set below can't undo.
    if (flipX) renderer.Owner().Rotate({0, 180, 0});

    float size = LerpUnclamped(tuned(tuner.mapCloudScalePerLayerMax, tuner.puzzleCloudScalePerLayerMax),
                               tuned(tuner.mapCloudScalePerLayerMin, tuner.puzzleCloudScalePerLayerMin), Clamp01(depth));
    size *= Random::Float(tuned(tuner.mapCloudObjectScaleMultiplierMin, tuner.puzzleCloudObjectScaleMultiplierMin), 1);
    // Applies to map clouds as well. The cap holds even when the camera's factor is 1, so the size
    // then still shrinks to 0.8 of its value.
    if (tuner.isPuzzleCloudScaleByCamera) size *= std::min(LargestCameraScale, cameraSizeMultiplier);
    Owner().SetLocalScale({size, size, 1});

    const float fastest = tuned(tuner.mapCloudSpeedMax, tuner.puzzleCloudSpeedMax);
    // The curve reshapes the depth, and clamping its result keeps the speed between the two tuned
    // ends.
    float speed = LerpUnclamped(fastest, tuned(tuner.mapCloudSpeedMin, tuner.puzzleCloudSpeedMin),
                                Clamp01(tuner.cloudSpeedCurve.Evaluate(depth)));
    speed *= Random::Float(tuner.cloudSpeedOffsetPercentage, 1);
    if (tuner.isPuzzleCloudSpeedByCamera) speed *= cameraSizeMultiplier;
    Get<LinearScrolling>()->speed = speed;
    // A slower cloud pulses more slowly: at half the fastest speed a pulse lasts twice as long.
    // The duration is multiplied in place, so a second Init would stretch it again.
    if (loopingScale && speed > 0) loopingScale->scaleDuration *= fastest / speed;
}
