#include "game/tutorials/taps/tutorial_screen_taps.h"

#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_fader.h"

COMPONENT(TutorialSequencerInfoTap, TutorialButtonTap)
COMPONENT(TutorialStudyGroupAdd, TutorialButtonTap, OnShow, OnHide)

void TutorialSequencerInfoTap::OnEnable() {
    if (!SaveManager::Instance()->IsTutorialSequencerInfo()) return Owner().SetActive(false);
    TutorialButtonTap::OnEnable();
}

void TutorialSequencerInfoTap::OnFrame() {
    if (m_IsActivateTutorial && SaveManager::Instance()->IsTutorialSequencerInfo() &&
        SceneFader::Instance()->IsFinishedFading()) {
        m_IsActivateTutorial = false;
        ManualActivate();
    }
    TutorialButtonTap::OnFrame();
}

void TutorialSequencerInfoTap::OnClick() {
    SaveManager::Instance()->SetTutorialSequencerInfo(false);
    TutorialButtonTap::OnClick();
}

void TutorialStudyGroupAdd::OnEnable() {
    if (!SaveManager::Instance()->IsTutorialStudyGroupAdd()) return Owner().SetActive(false);
    TutorialButtonTap::OnEnable();
}

void TutorialStudyGroupAdd::OnFrame() {
    const bool isAsked = std::exchange(m_IsActivateTutorial, false);
    if (isAsked && SaveManager::Instance()->IsTutorialStudyGroupAdd() && SceneFader::Instance()->IsFinishedFading())
        ManualActivate();
    TutorialButtonTap::OnFrame();
}

void TutorialStudyGroupAdd::OnHide() {
    m_IsActivateTutorial = false;
    ManualDeactivate();
}
