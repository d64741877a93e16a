/*
 * Shows developers' figures on shared canvases, according to switches read from the Tuner. For
 * loading times, static calls store a start for a span and later write the time since then into
 * that span's text; the canvas is hidden when loading starts and shown when it finishes. For the
 * frame rate, Paint measures the time between pictures and OnFrame turns it into text.
 */
#include "game/ui/debug/debug_overlays.h"

#include "engine/data/numbers.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/text.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/debug/debug_helpers.h"

COMPONENT(Debug_LoadScene, Component, textSceneName, textTotalTime, textSceneLoadTime, textInputDisableTime, textSetCameraTime,
          textInitSceneTime)
COMPONENT(Debug_Framerate, Widget, textCustomMessage, textFramerateInfo, textFramerateValue, ShowCustomMessage)
COMPONENT(Debug_IphonexNotchArea, Component)

namespace {
constexpr double Smoothing = 0.1;  // the share of the newest picture in the frame rate

// Needs a CommonAsset with a CanvasGroup among the overlay's parents.
void ShowOverlay(const Component& overlay, bool isShown) {
    const CommonAsset& canvas = *overlay.Owner().GetInParents<CommonAsset>();
    CommonAssetsManager::Instance()->EnableCanvas(canvas, isShown);
    CanvasGroup& group = *canvas.Get<CanvasGroup>();
    // Must follow EnableCanvas, which makes a shown canvas block touches and accept them.
    group.blocksTouches = group.interactable = false;
}
}  // namespace

void Debug_LoadScene::OnStart() {
    // Without the switch nothing is subscribed, so the overlay never shows itself.
    if (!IsWanted()) return;
    SceneLauncher::OnStartLoading().Add(this, [this] { ShowOverlay(*this, false); });
    SceneLauncher::OnFinishLoading().Add(this, [this] { ShowOverlay(*this, true); });
}

bool Debug_LoadScene::IsWanted() { return Instance() && Tuner::Instance()->debugSceneLoadingTime; }

void Debug_LoadScene::SetStartTime(ESpan span) {
    if (IsWanted()) Instance()->m_StartTimes[static_cast<size_t>(span)] = Debug_Timer::Now();
}

void Debug_LoadScene::SetEndTime(ESpan span) {
    if (!IsWanted()) return;
    const Debug_LoadScene& self = *Instance();
    // In the order of ESpan, because the span's number is the index here as well as in
    // m_StartTimes.
    const Ref<Text> texts[] = {self.textTotalTime, self.textSceneLoadTime, self.textInputDisableTime, self.textSetCameraTime,
                               self.textInitSceneTime};
    const auto row = static_cast<size_t>(span);
    // A span that was never started leaves its text alone. The start is kept, so ending a span
    // twice measures both times from the same moment.
    if (const auto start = self.m_StartTimes[row]) texts[row]->SetText(Numbers::Fixed(Debug_Timer::Now() - *start, 2));
    self.textSceneName->SetText(Join(Enum::Name(SceneLauncher::CurrentSceneType())));
}

void Debug_LoadScene::NextSpan(ESpan span) {
    // NextSpan(CommonCamera), which is 3, ends InputDisable, which is 2. Total has no span before
    // it and must be started with SetStartTime.
    SetEndTime(static_cast<ESpan>(static_cast<int>(span) - 1));
    SetStartTime(span);
}

// ---- Debug_Framerate

void Debug_Framerate::OnStart() {
    const Tuner& tuner = *Tuner::Instance();
    textCustomMessage->SetOn(tuner.outputCustomMessage);
    textFramerateInfo->SetOn(tuner.outputFramerate);
    textFramerateValue->SetOn(tuner.outputFramerate);
    SetOn(tuner.outputFramerate);
    ShowOverlay(*this, tuner.outputCustomMessage || tuner.outputFramerate);
}

void Debug_Framerate::OnFrame() {
    // The time stays 0 until two pictures have been painted, and there is no rate to show before
    // that.
    if (m_DeltaTime > 0) textFramerateValue->SetText(std::to_string(std::lround(1 / m_DeltaTime)));
}

void Debug_Framerate::Paint(Batch&, float) {
    const double now = Debug_Timer::Now();
    // The first picture only leaves its time behind. After that, a smoothed 0.020 s and a new gap
    // of 0.010 s give 0.019 s, so the display moves from 50 to 53 rather than jumping to 100.
    if (const auto last = std::exchange(m_LastPictureTime, now)) m_DeltaTime = std::lerp(m_DeltaTime, now - *last, Smoothing);
}

void Debug_Framerate::ShowCustomMessage(const std::string& message) { textCustomMessage->SetText(message); }

// ---- Debug_IphonexNotchArea

void Debug_IphonexNotchArea::OnStart() { ShowOverlay(*this, Tuner::Instance()->debugNotchArea); }
