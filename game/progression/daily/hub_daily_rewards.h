#pragma once

#include "engine/objects/component.h"

class ExclamationSpawner;
class OffsetTransform;

// The calendar's button on the hub. It sparkles and hops while a present waits.
class HubDailyRewards : public SingletonComponent<HubDailyRewards> {
public:
    bool isDisabled = true;
    float shakeWaitTimeMin = 1.5f, shakeWaitTimeMax = 4;  // seconds
    Ref<Object> particlesRewardAvailable;
    Ref<OffsetTransform> effectShake;
    Ref<ExclamationSpawner> exclamationSpawner;

    void OnClick();
    void OnOpenPopUp();
    void OnClosePopUp();
    void RefreshEffects();

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    float m_ShakeTimer = 0;
    bool m_IsPopUpOpen = false;
};
