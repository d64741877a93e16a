#include "game/core/assets/addressable_image.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "game/core/scenes/scene_launcher.h"

COMPONENT(AddressableImage, Component, addressableSprite, Clear)

void AddressableImage::OnCreate() {
    SceneLauncher::OnStartLoading().Add(this, &AddressableImage::Clear);
    // On the launcher, so that hiding the image can't leave the count up. The launch picture has none yet.
    Component* launcher = SceneLauncher::Instance();
    Start(launcher ? *launcher : *this, Load());
}

Routine AddressableImage::Load() {
    const Ref<Image> image = Get<Image>();
    const AssetLoad<Sprite> load(addressableSprite);
    const Ref<SceneLauncher> launcher = SceneLauncher::Instance();
    if (launcher) launcher->IncreaseAddressableLoad();
    co_await Finished(load);
    if (image) image->SetSprite(load.Result());
    if (launcher) launcher->DecreaseAddressableLoad();
}

void AddressableImage::Clear() { Get<Image>()->SetSprite(nullptr); }
