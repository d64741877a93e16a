#pragma once

#include "engine/objects/component.h"

class Text;

enum class ESplashLoadingMessage { Default, OnlineInstruments, OnlineSongs, Headphones, CompleteLoading };

struct LoadingMessage {
    ESplashLoadingMessage type = ESplashLoadingMessage::Default;
    std::string text;
};

// The launch picture. It loads the core scene, and stays on the screen until the splash is left: then Instance() is none.
class FirstSceneLogic : public SingletonComponent<FirstSceneLogic> {
public:
    std::string nextSceneName = "Core";
    float waitDuration = 1;  // seconds before the load starts
    Ref<Object> imageHeadphone, imageSponsorLogo, imageLoadingBar;
    Ref<Text> textLoading;
    std::vector<LoadingMessage> messages;
    float splashBarFillDurationDefault = 0.06f, splashBarFillDurationInstrument = 0.15f;  // seconds for a step of the bar
    int splashBarExtraLoadingSteps = 2;
    bool isSplashLoadingBar = true, isSplashHeadphones = true, isSplashLogoSponsor = true;
    bool isSplashDebugOutput = false;

    void SetLoadingMessage(ESplashLoadingMessage type);  // one without a text changes nothing
    void SetDefaultLoadingFillDuration();
    void SetInstrumentLoadingFillDuration();

protected:
    void OnStart() override;
    void OnFrame() override;  // no routine: whatever fails here, the next frame tries again

private:
    float m_Waited = 0;
};
