/*
 * Picks a video, offers it in the browser and leads on to the next scene once its time has run
 * out. Before the switch the caller fills in Next; OnStart turns it into an address and an end
 * time, OnFrame counts down, and Leave uses up the request. Without an address the screen shows a
 * failure instead, and enough of these in a row count as a watched video.
 */
#include "game/outreach/youtube_player.h"

#include <numeric>

#include "engine/device/device.h"
#include "engine/interface/text.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/util/text_utils.h"

RECORD(YoutubeVideoData, name, videoId, startTime)
COMPONENT(YoutubeManager, Component, videoData, watchAddress)
COMPONENT(YoutubePlayer, Component, iconLoading, buttonBrowser, messageFailed, textVideoTimer, timeLimit, OnBrowser, OnBack)

std::string YoutubeManager::GetRandomVideoId() {
    if (videoData.empty()) return "";
    if (m_Bag.empty()) {
        // The bag holds places in videoData, shuffled and taken from the back: {2, 0, 1} draws 1,
        // then 0, then 2. A new round may begin with the video that ended the last one.
        m_Bag.resize(videoData.size());
        std::iota(m_Bag.begin(), m_Bag.end(), 0);
        Random::Shuffle(m_Bag);
    }
    const YoutubeVideoData& video = videoData.at(m_Bag.back());
    m_Bag.pop_back();
    m_StartTime = video.startTime;
    return video.videoId;
}

void YoutubePlayer::OnStart() {
    YoutubeManager& videos = *YoutubeManager::Instance();
    const std::string id = Next().isRandomVideo ? videos.GetRandomVideoId() : Next().nextVideoId;
    // This has to follow the draw above, which sets the start time that is read here.
    const int start = Next().isRandomVideo ? RoundToInt(videos.StartTime()) : 0;
    if (!id.empty()) m_Address = TextUtils::SetParameters(videos.watchAddress, {id, Join(start)});
    m_End = Clock::UtcNow() + TimeSpan::FromSeconds(timeLimit);

    messageFailed->SetActive(IsVideoFailure());
    for (Object* part : {iconLoading.Get(), buttonBrowser.Get(), &textVideoTimer->Owner()}) part->SetActive(!IsVideoFailure());
    // This failure is counted before Back can be tapped, so the fifth one already lets OnBack
    // count as watched.
    if (IsVideoFailure()) ++*s_FailureCounter;
}

void YoutubePlayer::OnFrame() {
    if (IsVideoFailure()) return;
    // With a limit of 30 seconds and an end at 12:00:30, a clock set back to 11:00:10 moves the
    // end to 11:00:40.
    m_End = std::min(m_End, Clock::UtcNow() + TimeSpan::FromSeconds(timeLimit));  // the clock may have been set back
    const auto left = static_cast<float>((m_End - Clock::UtcNow()).TotalSeconds());
    // Rounding up keeps the timer from showing zero early: 0.4 seconds left still reads as 1.
    textVideoTimer->SetText(TextUtils::GetMinutesSecondsFromSeconds(std::ceil(Clamp(left, 0.f, timeLimit))));
    if (left <= 0) Leave(true);
}

void YoutubePlayer::OnBrowser() {
    ParentAgeGate::Guard(*this, [address = m_Address] { Device::OpenAddress(address); });
}

void YoutubePlayer::OnBack() { Leave(*s_FailureCounter >= FAILURE_COUNTER_MAX); }

void YoutubePlayer::Leave(bool isWatched) {
    // Only the first call gets through, so a tap on Back as the time runs out can't refill or
    // switch scenes twice.
    if (!IsOn()) return;
    SetOn(false);
    // The request is replaced by its defaults, so the next visit doesn't inherit a refill or a
    // video.
    const VideoRequest request = std::exchange(Next(), {});
    SaveManager& save = *SaveManager::Instance();
    if (isWatched) *s_FailureCounter = 0;
    if (isWatched && request.isRefillHearts) save.ResetPlayerHearts();
    // Read after the refill, so hearts just won already open the puzzle.
    const bool lacksHearts = request.nextScene == ESceneType::Puzzle && save.PlayerHearts() <= 0;
    GUIController::Instance()->FadeToNextScene(lacksHearts ? ESceneType::Hub : request.nextScene);
}
