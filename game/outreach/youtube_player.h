#pragma once

#include "engine/objects/component.h"
#include "engine/time/date_time.h"
#include "game/types/core_types.h"

class Text;

struct YoutubeVideoData {
    std::string name, videoId;
    double startTime = 0;  // seconds
};

// Draws videos at random, none twice until all were drawn.
class YoutubeManager : public SingletonComponent<YoutubeManager> {
public:
    std::vector<YoutubeVideoData> videoData;
    std::string watchAddress;  // "%U1" is the video's id, "%U2" the second at which it starts

    std::string GetRandomVideoId();                   // empty where there are none
    double StartTime() const { return m_StartTime; }  // of the last one drawn

private:
    std::vector<size_t> m_Bag;
    double m_StartTime = 0;
};

// What the video's screen is told before the switch.
struct VideoRequest {
    ESceneType nextScene = ESceneType::Hub;
    std::string nextVideoId = {};
    bool isRandomVideo = false, isRefillHearts = false;
};

// The video's screen. The game has no player of its own: it offers the browser, counts the video's time, and refills the hearts.
class YoutubePlayer : public SingletonComponent<YoutubePlayer> {
public:
    static constexpr int FAILURE_COUNTER_MAX = 5;  // so many videos that don't start count as one that was watched

    static VideoRequest& Next() { return *s_Next; }

    Ref<Object> iconLoading, buttonBrowser, messageFailed;
    Ref<Text> textVideoTimer;
    float timeLimit = 30;  // seconds

    void OnBrowser();
    void OnBack();
    bool IsVideoFailure() const { return m_Address.empty(); }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Leave(bool isWatched);

    static inline PerRun<VideoRequest> s_Next;
    static inline PerRun<int> s_FailureCounter;

    std::string m_Address;
    DateTime m_End;  // by the wall clock, which runs on while the browser is in front
};
