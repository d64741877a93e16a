#pragma once

#include "engine/interface/widget.h"

class Text;

// The developers' overlays, each on a shared canvas. They look at their switch in the Tuner once, and let all touches through.

// How long the steps of the last scene switch took: `debugSceneLoadingTime`.
class Debug_LoadScene : public SingletonComponent<Debug_LoadScene> {
public:
    enum class ESpan { Total, SceneLoad, InputDisable, CommonCamera, InitScene, MaxCount };

    Ref<Text> textSceneName, textTotalTime, textSceneLoadTime, textInputDisableTime, textSetCameraTime, textInitSceneTime;

    static bool IsWanted();
    // The launcher's calls; they do nothing while it isn't wanted.
    static void SetStartTime(ESpan span);
    static void SetEndTime(ESpan span);
    static void NextSpan(ESpan span);  // ends the one before it

protected:
    void OnStart() override;

private:
    std::array<std::optional<double>, static_cast<size_t>(ESpan::MaxCount)> m_StartTimes;
};

// `outputFramerate` and `outputCustomMessage`. It counts pictures, since the game's own frames are always 60 a second.
class Debug_Framerate : public SingletonComponent<Debug_Framerate, Widget> {
public:
    Ref<Text> textCustomMessage, textFramerateInfo, textFramerateValue;

    void ShowCustomMessage(const std::string& message);

protected:
    void OnStart() override;
    void OnFrame() override;
    void Paint(Batch& batch, float alpha) override;

private:
    std::optional<double> m_LastPictureTime;
    double m_DeltaTime = 0;  // between two pictures, smoothed
};

// Where a phone's notch and home bar would lie: `debugNotchArea`.
class Debug_IphonexNotchArea : public Component {
protected:
    void OnStart() override;
};
