#include "game/core/assets/addressable_image.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "game/core/scenes/scene_launcher.h"

COMPONENT(AddressableImage, Component, addressableSprite, Clear)

void AddressableImage::OnCreate() {
    SceneLauncher::OnStartLoading().Add(this, &AddressableImage::Clear);
    Start(*SceneLauncher::Instance(), Load());  // on the launcher, so that hiding the image can't leave the count up
}

Routine AddressableImage::Load() {
    const Ref<Image> image = Get<Image>();
    const AssetLoad<Sprite> load(addressableSprite);
    SceneLauncher::Instance()->IncreaseAddressableLoad();
    co_await Finished(load);
    if (image) image->SetSprite(load.Result());
    SceneLauncher::Instance()->DecreaseAddressableLoad();
}

void AddressableImage::Clear() { Get<Image>()->SetSprite(nullptr); }
