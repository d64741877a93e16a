/*
 * Walks the player through the pages of one hint, fading the bubble in and out. ShowHintBubble
 * picks the pages, sizes the bubble for the largest of them, puts up the first and starts the
 * fade. From then on OnFrame drives the fades, and the buttons turn pages or start the way out.
 * SwitchState is the one place where the state changes, and it keeps the fade's start, the taps
 * and the shared canvas in step with it.
 */
#include "game/ui/bubbles/common_hint_bubble.h"

#include <algorithm>

#include "engine/drawing/sprite.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/text.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/util/presence.h"
#include "game/core/util/time_utils.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/styles/paper_button.h"

ENUM(CommonHintBubble::EHintType, SongsLibraryMySongs, SongsLibraryPublishedSongs, SongsLibraryNewSongs, SongsLibraryTemplates,
     FirstTimePracticeScreen)
RECORD(CommonHintBubble::HintCatalogue, hintType, messages)
COMPONENT(CommonHintBubble, DynamicSpeechBubble, myCanvasGroup, bubbleHeightMarginTitle, bubbleHeightMarginBottom,
          bubbleHeightMarginMiddle, bubbleHeightContentBottom, bubbleWidthMin, buttonNextPage, iconNextPage, iconLastPage,
          textNextPageClose, gameHints, OnButtonNextPage, OnButtonExit)

namespace {
// The question comes first because Instance() is dereferenced unchecked. ForceClose skips the fade
// and goes straight to Hidden.
void CloseAtOnce() {
    if (IsAnyShowing<CommonHintBubble>()) CommonHintBubble::Instance()->ForceClose();
}

const ReconnectionRow reconnection({.turn = EReconnection::HintBubble, .close = CloseAtOnce});
}  // namespace

void CommonHintBubble::OnFrame() {
    if (m_State != EState::FadeIn && m_State != EState::FadeOut) return;
    const bool isIn = m_State == EState::FadeIn;
    const float duration = isIn ? Tuner::Instance()->popUpFadeUpTime : Tuner::Instance()->popUpFadeDownTime;
    m_FadeTimer += TimeScaleIndependentUpdate::DeltaTime();
    const bool isOver = m_FadeTimer >= duration;
    // The share is set to 1 once the time is up, so the fade ends exactly on its target and a
    // duration of 0 never becomes a divisor.
    myCanvasGroup->alpha = Lerp(m_FadeStart, isIn ? 1.f : 0.f, isOver ? 1 : m_FadeTimer / duration);
    if (isOver) SwitchState(isIn ? EState::Showing : EState::Hidden);
}

void CommonHintBubble::ShowHintBubble(EHintType hintType) {
    const auto hint = std::ranges::find(gameHints, hintType, &HintCatalogue::hintType);
    // A hint without pages stops here, before anything changes, so m_Messages[0] exists for
    // ShowPage.
    if (hint == gameHints.end() || hint->messages.empty()) return;
    m_Messages = hint->messages;
    buttonNextPage->Owner().SetActive(m_Messages.size() > 1);
    FitPages();
    ShowPage(0);
    // SwitchState takes the present alpha as the start of the fade, so it has to be 0 before that
    // call. ForceClose may have left it at any value.
    myCanvasGroup->alpha = 0;
    SwitchState(EState::FadeIn);
}

void CommonHintBubble::OnButtonNextPage() {
    // With three pages, index 2 gives 3 >= 3 and the tap closes the bubble.
    if (m_CurrentPageIndex + 1 >= m_Messages.size()) return OnButtonExit();
    ShowPage(m_CurrentPageIndex + 1);
}

void CommonHintBubble::OnButtonExit() {
    if (IsShowing()) SwitchState(EState::FadeOut);
}

void CommonHintBubble::FitPages() {
    Vector2 words;
    for (const std::string& page : m_Messages) {
        textMessage->SetText(page);
        const Vector2 size = textMessage->PreferredSize();
        words = {std::max(words.x, std::ceil(size.x)), std::max(words.y, std::ceil(size.y))};
    }
    // Set anew for each hint, so the extra room of a hint with several pages doesn't carry over to
    // the next one.
    bubbleSizeHeightMargin = bubbleHeightMarginTitle + bubbleHeightMarginBottom;
    if (m_Messages.size() > 1) bubbleSizeHeightMargin += bubbleHeightMarginMiddle + bubbleHeightContentBottom;
    // With the default margins, two pages of 300 x 60 and 420.2 x 40 give words of 421 x 60. The
    // width is max(421 + 80, 450) = 501 and the height 60 + 130 + 115 + 75 + 125 = 505.
    speechBubble->SetSize({std::max(words.x + bubbleSizeWidthMargin, bubbleWidthMin), words.y + bubbleSizeHeightMargin});
    textMessage->Rectangle().SetHeight(words.y);
}

void CommonHintBubble::ShowPage(size_t index) {
    m_CurrentPageIndex = index;
    // Both flags are false to keep the size from FitPages, or the bubble would change its size
    // from page to page.
    Show(m_Messages[index], false, false);
    const bool isLast = index + 1 == m_Messages.size();
    buttonNextPage->SetIcon(isLast ? iconLastPage : iconNextPage);
    buttonNextPage->SetLabel(isLast ? textNextPageClose : "");
}

void CommonHintBubble::SwitchState(EState state) {
    m_State = state;
    m_FadeTimer = 0;
    // An exit during the fade-in starts from the alpha reached so far, say 0.4, and not from 1, so
    // nothing jumps.
    m_FadeStart = myCanvasGroup->alpha;
    myCanvasGroup->interactable = state == EState::Showing;
    // The canvas stays on through FadeOut and goes off only with Hidden, or the fade could not be
    // seen.
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::CommonHintBubble, state != EState::Hidden);
}
