/*
 * Fills the window for a message, framed or straight on the fader, and shows it together with the
 * shared DefaultPopUpFader. The public show calls end in Present, which also drops a timer left by
 * the previous message, so SetAutoClose has to follow the call that shows. OnFrame counts that
 * timer down and leaves through OnExit, the same path that a key or a tap beside the window takes.
 */
#include "game/ui/popups/message_pop_up.h"

#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/backend/account/underage_sign_in_pop_up.h"
#include "game/core/context/tuner.h"
#include "game/core/util/presence.h"
#include "game/economy/shop/coin_shop_pop_up.h"
#include "game/ui/popups/fader_taps.h"
#include "game/ui/popups/pop_up_faders.h"

COMPONENT(MessagePopUp, PopUpController, durationAutoClose, titleRoom, imagePopUp, imageTitle, textTitle, textMessage,
          colorMessage, colorMessageNoPopUp)

namespace {
constexpr float NarrowestText = 440, BesideTitle = 340;  // the banner's tails stay on the paper

const FaderTapRow tapBeside(FaderTap::Exiting<MessagePopUp>(EFaderTap::Message));
}  // namespace

void MessagePopUp::OnFrame() {
    if (!m_AutoCloseTimer) return;
    if (*m_AutoCloseTimer <= 0) return OnExit();
    *m_AutoCloseTimer -= Time::Delta();
}

void MessagePopUp::ShowPopUp(const std::string& title, const std::string& message, bool isFaderImmediate) {
    Present(title, message, true, isFaderImmediate);
}

void MessagePopUp::ShowFaderMessage(const std::string& title, const std::string& message, bool isFaderImmediate) {
    Present(title, message, false, isFaderImmediate);
}

void MessagePopUp::Present(const std::string& title, const std::string& message, bool isFramed, bool isFaderImmediate) {
    const bool hasTitle = !title.empty();
    textTitle->SetText(title);
    textTitle->SetOn(hasTitle);
    titleRoom->SetActive(hasTitle);
    for (const Ref<Image>& image : imageTitle) image->SetOn(isFramed && hasTitle);
    for (const Ref<Image>& image : imagePopUp) image->SetOn(isFramed);
    textMessage->color = isFramed ? colorMessage : colorMessageNoPopUp;
    // A title 500 wide asks for at least 500 + 340 = 840; for one of 50 that sum is only 390, and
    // 440 holds.
    SetFittedText(*textMessage, message, std::max(NarrowestText, textTitle->PreferredSize().x + BesideTitle));

    m_AutoCloseTimer.reset();
    DefaultPopUpFader::Instance()->Show(isFaderImmediate);
    Open(UnderageSignInPopUp::IsWaiting());
}

void MessagePopUp::SetAutoClose() {
    // The fade-up time is added, so that the opening doesn't eat into the time for reading.
    if (IsOpen()) m_AutoCloseTimer = Tuner::Instance()->popUpFadeUpTime + durationAutoClose;
}

void MessagePopUp::OnExit() {
    if (!IsOpen()) return;
    m_AutoCloseTimer.reset();
    Close();
    DefaultPopUpFader::Instance()->Hide(false);
}

void MessagePopUp::ForceClose() {
    m_AutoCloseTimer.reset();
    PopUpController::ForceClose();
    DefaultPopUpFader::Instance()->Hide(true);
}

void MessagePopUp::EnableWorldInput(bool enable) {
    // Over the coin shop a message leaves the world's input alone both ways; during a sign-in wait
    // it may switch it off but not on.
    if (IsAnyShowing<CoinShopPopUp>() || (enable && UnderageSignInPopUp::IsWaiting())) return;
    PopUpController::EnableWorldInput(enable);
}
