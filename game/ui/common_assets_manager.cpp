/*
 * Collects the shared canvases below its object when it is created, makes them invisible, and in
 * its first frame puts those still hidden to sleep. Later, EnableCanvas sets the CanvasGroup and
 * then wakes the object or puts it to sleep. The group's alpha is the state the steps share: the
 * first frame reads it to see what has been shown in the meantime, and IsCanvasEnabled reads it to
 * answer.
 */
#include "game/ui/common_assets_manager.h"

#include "engine/drawing/camera.h"
#include "engine/interface/canvas.h"
#include "engine/interface/canvas_group.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/core/scenes/scene_launcher.h"

COMPONENT(CommonAsset, Component, type, isAlwaysActive)
COMPONENT(CommonAssetsManager, Component, commonCamera)

namespace {
// Hiding leaves `interactable` as it was, and showing turns it back on, so a group that was locked
// while it closed takes taps again the next time.
void SetShown(const CommonAsset& asset, bool isShown) {
    CanvasGroup& group = *asset.Get<CanvasGroup>();
    group.alpha = isShown ? 1 : 0;
    group.blocksTouches = isShown;
    if (isShown) group.interactable = true;
}

// Pop-ups that work during the start-up must stay awake to do so.
bool IsStartingUp() {
    const ESceneType scene = SceneLauncher::CurrentSceneType();
    return scene == ESceneType::Core || scene == ESceneType::Splash || scene == ESceneType::CommonAssets;
}
}  // namespace

void CommonAssetsManager::OnCreate() { CollectCanvases(); }

void CommonAssetsManager::CollectCanvases() {
    for (CommonAsset* asset : Owner().GetAllInChildren<CommonAsset>(EFind::AlsoInactive)) {
        // Left out of the list, because the code below uses the CanvasGroup of a listed canvas
        // without checking for it.
        if (!asset->Get<CanvasGroup>()) {
            Log::Fault(asset->Owner().Path(), " needs a CanvasGroup");
            continue;
        }
        m_CommonAssets.push_back(asset);
        SetShown(*asset, false);
    }
    if (commonCamera) commonCamera->SetOn(false);
}

// Not before the first frame: by then everything on the canvases has had its OnStart.
void CommonAssetsManager::OnFrame() {
    if (m_CommonAssets.empty()) CollectCanvases();  // the first time has failed, and all of them lie over the game
    for (const Ref<CommonAsset>& asset : m_CommonAssets) {
        // A canvas that was shown between creation and this frame has alpha 1 and so stays awake.
        if (asset && !asset->isAlwaysActive && asset->Get<CanvasGroup>()->alpha == 0) asset->Owner().SetActive(false);
    }
    SetOn(false);
}

void CommonAssetsManager::EnableCanvas(ECommonAsset type, bool enable) {
    if (const CommonAsset* canvas = Find(type)) EnableCanvas(*canvas, enable);
}

void CommonAssetsManager::EnableCanvas(const CommonAsset& canvas, bool enable) {
    if (std::ranges::count(m_CommonAssets, &canvas, &Ref<CommonAsset>::Get) == 0) return;  // a scene's own stays as it is
    SetShown(canvas, enable);
    // Showing wakes the object in any case. Hiding leaves an always active canvas awake, and
    // during the start-up the others too; their alpha of 0 is then all that hides them.
    if (enable || (!canvas.isAlwaysActive && !IsStartingUp())) canvas.Owner().SetActive(enable);
    if (canvas.type == ECommonAsset::SceneFader && commonCamera) commonCamera->SetOn(enable);
}

bool CommonAssetsManager::IsCanvasEnabled(ECommonAsset type) const {
    const CommonAsset* asset = Find(type);
    // SetShown writes exactly 1, so the comparison is exact, while a canvas at alpha 0.5 in the
    // middle of a fade doesn't count as enabled.
    return asset && asset->Owner().IsActive() && asset->Get<CanvasGroup>()->alpha == 1;
}

void CommonAssetsManager::UpdateCanvasCamera() {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    Canvas::FollowMainCamera();
    OnCameraSize().Raise(camera->Size());
    if (const auto effects = CachePuzzleEffects::Instance()) effects->RefreshCameraSize(camera->Size());
}

CommonAsset* CommonAssetsManager::Find(ECommonAsset type) const {
    for (const Ref<CommonAsset>& asset : m_CommonAssets) {
        if (asset && asset->type == type) return asset.Get();
    }
    return nullptr;
}
