#pragma once

#include "engine/objects/component.h"
#include "game/types/tutorial_types.h"

class HintHand;
class InfoBubble;
struct HandPose;

// A hand that taps a button again and again, until the player does. Template: "tutorials/tap_hint"; the finger's tip
// is at its object's place. Its screen tells it of the player's tap, by OnClick.
class TutorialButtonTap : public Component {
public:
    Ref<Object> parentPosition;  // it follows that, also in the world; may be none
    std::vector<EFirstTimeUserExperience> requiredFtueState;
    bool isFtueTutorial = false;   // due at those steps, instead of by isAutoStart
    bool isPopUpTutorial = false;  // it lies on a pop-up, so neither pop-ups nor a pause hide or delay it
    bool isAutoStart = true, isShowHand = true;
    bool isForcedTutorial = false;        // the scene's dimmer darkens all but the target
    bool isForcedWithNoAction = false;    // the target is covered too, and any tap ends the hint
    bool isForcedWithEmptyClick = false;  // a tap beside the target ends the hint
    bool isEndedByAnyTouch = false;       // it steps aside for any finger, and its dimmer takes none; it stays due
    float returnPause = 0;                // above 0: after so many seconds without a finger it then comes back
    std::string flagName;                 // with enableSaveFlag: it comes only until this key of the save is false
    bool enableSaveFlag = false;
    std::vector<Ref<TutorialButtonTap>> priorityTutorials;  // these go first
    std::vector<Ref<InfoBubble>> infoBubbles;
    float activationPause = 0.35f;

    virtual void Activate();  // after pop-ups, the scene's fade and its pause
    void ManualActivate();    // at once
    void ManualDeactivate();
    virtual void OnClick();  // the target was tapped. It stays IsActive, and so keeps back those that wait for it
    void OnEmptyClick();     // the dimmer was tapped

    bool IsActive() const { return m_IsActive; }
    bool IsActivating() const { return m_IsActivating; }
    bool IsSpriteEnabled() const;

protected:
    static constexpr float HoldTime = 0.1f;

    void OnCreate() override { EnableSprite(false); }
    void OnEnable() override { Setup(); }
    void OnFrame() override;
    void OnDisable() override { Stop(); }

    virtual void Setup();
    virtual bool Activating();  // false where its saved flag says that it has been seen
    virtual void SetHandAlpha(float alpha);
    virtual Routine WaitForClearScreen();  // and then for its pause
    virtual Routine OnFadeInSprite();
    virtual Routine Demonstrate(bool isFastShow);  // the hand has just appeared

    void Stop();
    void EnableSprite(bool enable);
    bool IsAudible() const;
    Routine FadeHand(float from, float to);
    Routine FlickAndHold();
    Routine ReleaseFlick();
    Routine OnCheckPopUpStates();  // hides the hand for as long as a pop-up is open

private:
    void CountDown();
    void MakeWayForFingers();
    void Begin(bool isFastShow);
    Routine OnAnimation(bool isFastShow);
    Routine Flick(HandPose pose, int steps, float share);
    Wait NextStep() const;
    Wait Pause(float seconds) const;
    void ShowDimmer();
    void HideDimmer();
    void Complete();
    bool IsStillDue() const;
    bool IsAtItsStep() const;
    bool IsSaveFlagAvailable() const;
    bool IsPriorityTutorials() const;
    bool IsPopUpOpen() const;

    float m_ActivateTimer = 0;
    bool m_IsActivating = false, m_IsActive = false, m_IsClosing = false;
};
