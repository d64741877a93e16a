#pragma once

#include "engine/drawing/animation/curve.h"
#include "engine/objects/component.h"
#include "engine/objects/recovers.h"
#include "game/types/economy_types.h"

class AudioSource;
class CurrencyPopUpManager;
class LoopingScale;

struct SpinWheelRewardData {
    EPriceType type = EPriceType::Coins;
    int amount = 0;
    float rotationAngle = 0;  // of the wheel, when this field is under the pointer
    float probability = 0;    // its share of 1
};

// The hub's wheel of prizes. Prize and spin are booked in the frame in which it stops; after a cycle's last spin it locks.
class SpinWheel : public SingletonComponent<SpinWheel>, public Recovers {
public:
    enum class EState { Ready, Spin, Reward, LockDown };

    Ref<Object> page;
    Ref<CurrencyPopUpManager> currencyManager;
    std::vector<SpinWheelRewardData> rewardData;
    Asset<Template> templateField;
    std::vector<Ref<Object>> spinMarks;  // the first ones are there: one for each spin that is left

    Ref<Object> transformSpriteWheel;
    Curve rotationCurve;
    int rotationLoopsMin = 3, rotationLoopsMax = 6;  // the largest never comes
    float rotationDuration = 4;

    Ref<Object> wheelHeadTransform;
    Curve wheelHeadRotationCurve;       // while one field passes, from its middle to the next one's
    float wheelHeadCurveMaxValue = 52;  // degrees
    Ref<AudioSource> audioTick;
    Ref<LoopingScale> spinButtonScaler;

    void Open();
    void OnClickPlay();
    void OnClickExit();
    void Close();
    bool IsOpen() const { return m_IsOpen; }
    bool IsShowing() const { return m_IsOpen; }
    EState State() const { return m_CurrentState; }

    static void KeepLock();  // a clock that was set back neither opens the wheel nor locks it for longer than one wait

protected:
    void OnStart() override;
    void OnDestroy() override;
    void OnRoutineFailed(std::string_view routine) override;

private:
    void UpdateWheelPrizes();
    void ShowSpinsLeft(int count);
    void BecomeReady();
    const SpinWheelRewardData& DrawPrize() const;
    Routine Play();
    Routine Turn(float endAngle);
    void Pay(const SpinWheelRewardData& prize);

    EState m_CurrentState = EState::Ready;
    bool m_IsOpen = false;
};
