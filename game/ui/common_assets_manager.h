#pragma once

#include "engine/objects/component.h"
#include "game/ui/common_asset.h"

class Camera;
class CanvasGroup;

// Makes the canvas on its object a shared one. Each is a template in content/templates/canvases/, which its owner fills.
// What lies on it is created and started with the scene "CommonAssets", and then sleeps until the canvas is shown.
class CommonAsset : public Component {
public:
    ECommonAsset type = ECommonAsset::Invalid;  // for those that code calls by name; a pop-up needs none
    bool isAlwaysActive = false;                // hidden, it keeps its frames and routines
};

// The registry of the shared canvases below it.
class CommonAssetsManager : public SingletonComponent<CommonAssetsManager> {
public:
    Ref<Camera> commonCamera;  // shows the scene fader, also between two scenes

    // With the size of each new scene's camera, for effects that keep their size on the screen.
    static Event<float>& OnCameraSize() { return *s_OnCameraSize; }

    void EnableCanvas(ECommonAsset type, bool enable);
    void EnableCanvas(const CommonAsset& canvas, bool enable);
    bool IsCanvasEnabled(ECommonAsset type) const;  // active and fully opaque
    void UpdateCanvasCamera();

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void CollectCanvases();
    CommonAsset* Find(ECommonAsset type) const;

    static inline PerRun<Event<float>> s_OnCameraSize;

    std::vector<Ref<CommonAsset>> m_CommonAssets;
};
