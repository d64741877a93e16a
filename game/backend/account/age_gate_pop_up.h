#pragma once

#include "game/ui/popups/pop_up_controller.h"

class Button;
class CanvasGroup;
class SnapScroll;

class ItemAgeGatePlayerAge : public Component {
public:
    Ref<Text> textAgeValue;

    void Init(int age);
};

// A wheel of whole years. It saves nothing: the caller waits while IsShowing(), and reads UserAge() if IsAgeSubmitted().
class AgePicker : public PopUpController {
public:
    Ref<SnapScroll> simpleScrollPlayerAge;
    Ref<Object> ageItemTemplate;
    Ref<Button> buttonSubmit;
    int playerAgeMin = 1, playerAgeMax = 90, playerAgeDefault = 12;

    void ResetItems(std::string_view inputPlayerAge);  // where the wheel begins; no number: the saved age
    void ShowPicker();
    void OnSubmit();

    int UserAge() const { return m_UserAge; }
    bool IsAgeSubmitted() const { return m_IsAgeSubmitted; }

protected:
    void OnCreate() override;
    void OnDisable() override;

    int m_UserAge = 0;

private:
    void CreateItems();
    void Submit(int age);

    std::optional<int> m_StartAge;
    bool m_IsAgeSubmitted = false;
};

// The wheel on its side; no screen places it.
class PlayerAgePickerSlider : public SingletonComponent<PlayerAgePickerSlider, AgePicker> {};

class AgeGatePopUp : public SingletonComponent<AgeGatePopUp, AgePicker> {
public:
    // Not forced, it asks only while the question is open. Otherwise the saved age decides who is asked for consent.
    void ShowPopUp(bool isForced);
    void OnExit() override;

protected:
    void EnableWorldInput(bool enable) override;

private:
    void RouteSavedAge();
};

// Tells a parent why the age is asked. It fades in over the screen that asks.
class PlayerAgeInfo : public Component {
public:
    float fadeDuration = 0.5f;
    Ref<CanvasGroup> overlay;
    Ref<Object> parentButtonExit;  // that screen's own, hidden meanwhile; may be none

    void OnButtonShow() { Show(false); }
    void OnButtonExit() { Hide(false); }
    void Show(bool immediate) { Turn(true, immediate); }
    void Hide(bool immediate) { Turn(false, immediate); }
    bool IsShowing() const { return m_IsShowing; }

protected:
    void OnEnable() override { Hide(true); }

private:
    void Turn(bool isShowing, bool immediate);
    Routine Fade(float duration);

    RoutineHandle m_Fade;
    bool m_IsShowing = false;
};
