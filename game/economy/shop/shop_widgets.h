#pragma once

#include "engine/objects/component.h"

class ExclamationSpawner;

// The hub's side button. It bears a mark until the shop has been visited.
class ButtonShop : public SingletonComponent<ButtonShop> {
public:
    Ref<ExclamationSpawner> exclamationSpawner;

    void OnClick();
    void RefreshContent();
};

// The two counters of a page: they read the wallet each time that the page appears.
class ShopCounters : public Component {
protected:
    void OnEnable() override;
};
