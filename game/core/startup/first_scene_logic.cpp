/*
 * Sets up the launch picture, then counts game time until the next scene is due and loads it
 * beside this one. Its own frames end there, but the picture, bar and text stay in use by the
 * steps of the start-up, which run elsewhere.
 */
#include "game/core/startup/first_scene_logic.h"

#include "engine/interface/text.h"
#include "engine/objects/scene.h"
#include "game/ui/widgets/progress_bar.h"

ENUM(ESplashLoadingMessage, Default, OnlineInstruments, OnlineSongs, Headphones, CompleteLoading)
RECORD(LoadingMessage, type, text)
COMPONENT(FirstSceneLogic, Component, nextSceneName, waitDuration, imageHeadphone, imageSponsorLogo, imageLoadingBar, textLoading,
          messages, splashBarFillDurationDefault, splashBarFillDurationInstrument, splashBarExtraLoadingSteps, isSplashLoadingBar,
          isSplashHeadphones, isSplashLogoSponsor, isSplashDebugOutput)

void FirstSceneLogic::OnStart() {
    ProgressBarInstance::Instance()->SetProgressValue(0);
    textLoading->SetOn(isSplashLoadingBar);
    if (imageLoadingBar) imageLoadingBar->SetActive(isSplashLoadingBar);
    if (imageHeadphone) imageHeadphone->SetActive(isSplashHeadphones);
    if (imageSponsorLogo) imageSponsorLogo->SetActive(isSplashLogoSponsor);
    SetLoadingMessage(ESplashLoadingMessage::Default);
    SetDefaultLoadingFillDuration();
}

void FirstSceneLogic::OnFrame() {
    m_Waited += Time::Delta();
    if (m_Waited < waitDuration) return;
    Scene::Load(nextSceneName, Scene::ERole::Beside);
    // Switched off only behind the load: if that throws, the component stays on, and as m_Waited
    // is already past waitDuration, the next frame loads again without a new wait.
    SetOn(false);
}

void FirstSceneLogic::SetLoadingMessage(ESplashLoadingMessage type) {
    // The first message of that type wins; a second one is never reached.
    const auto message = std::ranges::find(messages, type, &LoadingMessage::type);
    if (message != messages.end()) textLoading->SetText(message->text);
}

void FirstSceneLogic::SetDefaultLoadingFillDuration() {
    ProgressBarInstance::Instance()->SetFillUpDuration(splashBarFillDurationDefault);
}

void FirstSceneLogic::SetInstrumentLoadingFillDuration() {
    ProgressBarInstance::Instance()->SetFillUpDuration(splashBarFillDurationInstrument);
}
