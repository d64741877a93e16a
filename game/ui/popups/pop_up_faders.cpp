/*
 * Fades a dark image in and out behind pop-ups and passes a tap on it to the topmost open row of
 * the fader table. A fader gets frames only while a fade-out is left to finish: Hide switches the
 * component on, and OnFrame turns it and the image off once the scaling has ended.
 * DefaultPopUpFader wraps one such fader in the same way and also switches its shared canvas,
 * which has to outlast the fade.
 */
#include "game/ui/popups/pop_up_faders.h"

#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/util/presence.h"
#include "game/ui/behaviours/transparent_scale.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/popups/fader_taps.h"

COMPONENT(PopUpFaderCore, Component, OnEmptyClick)
COMPONENT(PopUpFader, PopUpFaderCore)
COMPONENT(PopUpFaderSingle, PopUpFaderCore)
COMPONENT(DefaultPopUpFader, Component, myPopupFader)

namespace {
void CloseAtOnce() {
    if (IsAnyShowing<DefaultPopUpFader>()) DefaultPopUpFader::Instance()->Hide(true);
}

const ReconnectionRow reconnection({.turn = EReconnection::PopUpFader, .close = CloseAtOnce});
}  // namespace

void PopUpFaderCore::OnCreate() { Init(); }

// Its pop-up may be shown before it has ever been active.
void PopUpFaderCore::Init() {
    // The image doubles as the mark that this has run; a second run would reset the alpha in the
    // middle of a fade.
    if (m_MyImage) return;
    m_MyButton = Get<Button>();
    m_MyImage = Get<Image>();
    m_TransparentScaler = Get<TransparentScale>();
    m_MyImage->color = Tuner::Instance()->popUpFaderColor.WithAlpha(0);
    if (m_MyButton) m_MyButton->SetOn(false);
    FinishHiding();
}

void PopUpFaderCore::OnFrame() {
    if (!IsFading()) FinishHiding();
}

// Its canvas goes with its pop-up, which may be quicker.
void PopUpFaderCore::OnDisable() {
    if (m_IsFadingOut) Hide(true);
}

void PopUpFaderCore::Show(bool immediate) {
    Init();
    m_TransparentScaler->ScaleUp(false, immediate || !Tuner::Instance()->isPopUpOpenAnimation);
    if (m_MyButton) m_MyButton->SetOn(true);
    m_MyImage->SetOn(true);
    m_IsShowing = true;
    m_IsFadingOut = false;
    // Stops OnFrame, which would otherwise hide the image as soon as the fade-in ends.
    SetOn(false);
}

void PopUpFaderCore::Hide(bool immediate) {
    Init();
    // An object that isn't active gets no frames, so a fade on it would not end.
    immediate = immediate || !Tuner::Instance()->isPopUpCloseAnimation || !Owner().IsActiveInTree();
    m_TransparentScaler->ScaleDown(immediate);
    if (m_MyButton) m_MyButton->SetOn(false);
    m_IsShowing = false;
    if (immediate) return FinishHiding();
    m_IsFadingOut = true;
    SetOn(true);
}

void PopUpFaderCore::FinishHiding() {
    m_MyImage->SetOn(false);
    m_IsFadingOut = false;
    SetOn(false);
}

bool PopUpFaderCore::IsFading() const { return m_TransparentScaler && m_TransparentScaler->IsScaling(); }

void PopUpFaderCore::OnEmptyClick() {
    if (m_IsShowing) OnFaderClick();
}

void PopUpFaderCore::OnFaderClick() { FaderTapRow::CloseTopmost(); }

void PopUpFaderSingle::Show(bool immediate) {
    if (!IsShowing()) PopUpFaderCore::Show(immediate);
}

// It is on only while it closes.
void DefaultPopUpFader::OnFrame() {
    if (myPopupFader->IsFading()) return;
    m_IsShowing = false;
    SetOn(false);
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::DefaultPopupFader, false);
}

// Also while it closes, or the next message would be left without it.
void DefaultPopUpFader::Show(bool immediate) {
    myPopupFader->Show(immediate);
    m_IsShowing = true;
    SetOn(false);
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::DefaultPopupFader, true);
}

void DefaultPopUpFader::Hide(bool immediate) {
    // On means that a fade-out already runs, and that one is left to end by itself.
    if (!m_IsShowing || IsOn()) return;
    myPopupFader->Hide(immediate);
    // An immediate Hide goes this way as well, so the canvas is switched off by the next OnFrame
    // and not here.
    SetOn(true);
}
