/*
 * Drives a pop-up from opening to closed, with the animation itself left to its BasePopUp. Open
 * raises m_IsShowing and starts the animation. Close only starts the reverse one and sets
 * m_IsCloseAction; OnLateFrame then waits for the fading to end before FinishClosing hides the
 * object, gives the input back and raises the events. ForceClose skips the wait, the input and the
 * events.
 */
#include "game/ui/popups/pop_up_controller.h"

#include "engine/interface/text.h"
#include "game/core/input/keyboard_input_controller.h"
#include "game/core/scenes/reconnection.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/popups/base_pop_up.h"

COMPONENT(PopUpController, Component, onClosed, Show, OnExit, ForceClose)
COMPONENT(SimplePopUp, Component, mainElements, ShowPopUp, ClosePopUp)
COMPONENT(PopUpOffsetFromTop, Component, offsetTop)

namespace {
constexpr float WidestText = 1080;  // its window still fits a 4:3 screen

void CloseAtOnce() {
    for (PopUpController* popUp : Object::FindAll<PopUpController>(EFind::AlsoInactive)) {
        if (popUp->IsShowing()) popUp->ForceClose();
    }
}

const ReconnectionRow reconnection({.turn = EReconnection::PopUps, .close = CloseAtOnce});
}  // namespace

void PopUpController::OnStart() {
    m_KeyboardInput = &Owner().AddComponent<KeyboardInputController>();
    // Open may have run before the first start, and then the object has to stay active.
    if (!m_IsShowing) Owner().SetActive(false);
}

void PopUpController::OnLateFrame() {
    if (!m_KeyboardInput) PopUpController::OnStart();  // the first time has failed, and it could never close
    const EKeyboardInput input = m_KeyboardInput->CurrentInput();
    // Cleared even when it isn't used, or a key pressed while the window closes could act after it
    // has been opened again.
    m_KeyboardInput->Clear();
    if (input != EKeyboardInput::Invalid && IsOpen()) OnKeyboardInput(input);
    if (m_IsCloseAction && !IsFading()) FinishClosing();
}

void PopUpController::Open(bool immediate, std::optional<bool> isFaderImmediate) {
    m_IsShowing = true;
    // Reopened during its closing animation, the window must not be hidden by the old request.
    m_IsCloseAction = false;
    EnableWorldInput(false);
    Owner().SetActive(true);
    EnableCanvas(true);
    Base().ShowPopUp(immediate, isFaderImmediate);
}

void PopUpController::Close(bool isHideFader) {
    if (!IsOpen()) return;
    Base().ClosePopUp(isHideFader);
    m_IsCloseAction = true;
}

void PopUpController::ForceClose() {
    Base().ClosePopUp(true, true);
    Hide();
}

void PopUpController::FinishClosing() {
    // Hidden first, so that a handler which opens the same window again isn't undone by this Hide.
    Hide();
    EnableWorldInput(true);
    OnClosed();
    onClosed.Raise();
}

void PopUpController::Hide() {
    m_IsShowing = m_IsCloseAction = false;
    EnableCanvas(false);
    Owner().SetActive(false);
}

bool PopUpController::IsOpen() const { return Base().IsOpen(); }

bool PopUpController::IsFading() const { return Base().IsFading(); }

void PopUpController::SetUseFader(bool isUseFader) { Base().isUseFader = isUseFader; }

BasePopUp& PopUpController::Base() const { return *Get<BasePopUp>(); }

void PopUpController::EnableCanvas(bool enable) {
    const CommonAsset* canvas = Owner().GetInParents<CommonAsset>();
    if (canvas && CommonAssetsManager::Instance()) CommonAssetsManager::Instance()->EnableCanvas(*canvas, enable);
}

void PopUpController::EnableWorldInput(bool enable) { Base().EnableInputController(enable); }

void PopUpController::SetFittedText(Text& label, const std::string& text, float leastWidth) {
    label.SetText(text);
    // A text 700.2 wide gives 701 + 1 = 702; one of 300 with a least width of 440 gives 440, and
    // nothing exceeds 1080.
    label.Rectangle().SetWidth(Clamp(std::ceil(label.PreferredSize(WidestText).x) + 1, leastWidth, WidestText));
}

void SimplePopUp::SetElementsActive(bool isActive) {
    for (const Ref<Object>& element : mainElements) element->SetActive(isActive);
}

void PopUpOffsetFromTop::OnStart() {
    RectTransform& rectangle = RectTransform::Of(Owner());
    rectangle.SetAnchoredPosition({rectangle.AnchoredPosition().x, offsetTop.Current()});
}
