#pragma once

#include "engine/objects/component.h"

class Button;
class Image;
class TransparentScale;

// Darkens the screen behind a pop-up, with the Image, TransparentScale and (perhaps) Button on its object.
class PopUpFaderCore : public Component {
public:
    virtual void Show(bool immediate = false);  // from the alpha that it has
    void Hide(bool immediate = false);
    bool IsShowing() const { return m_IsShowing; }  // from the start of the fade-in to the start of the fade-out
    bool IsFadingOut() const { return m_IsFadingOut; }
    bool IsFading() const;

    void OnEmptyClick();  // a tap on it
    static void OnFaderClick();

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void Init();
    void FinishHiding();

    Ref<Button> m_MyButton;
    Ref<Image> m_MyImage;
    Ref<TransparentScale> m_TransparentScaler;
    bool m_IsShowing = false, m_IsFadingOut = false;
};

// Below all pop-ups, for those that have no fader of their own.
class PopUpFader : public SingletonComponent<PopUpFader, PopUpFaderCore> {};

// The fader of one pop-up or screen.
class PopUpFaderSingle : public PopUpFaderCore {
public:
    void Show(bool immediate = false) override;  // nothing while it shows
};

// On a shared canvas of its own, over the ordinary pop-ups: behind messages and rewards.
class DefaultPopUpFader : public SingletonComponent<DefaultPopUpFader> {
public:
    Ref<PopUpFaderSingle> myPopupFader;

    void Show(bool immediate);
    void Hide(bool immediate);
    bool IsShowing() const { return m_IsShowing; }  // until it has faded out

protected:
    void OnCreate() override { SetOn(false); }
    void OnFrame() override;

private:
    bool m_IsShowing = false;
};
