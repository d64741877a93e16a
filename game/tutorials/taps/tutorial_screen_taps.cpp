/*
 * Shows a screen's hint at once when the scene's fade is finished, for as long as the save says
 * that it hasn't been followed. Subclasses supply that answer by IsUnfollowed, and m_IsAwaited
 * makes each wait end in a single start.
 */
#include "game/tutorials/taps/tutorial_screen_taps.h"

#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_fader.h"

COMPONENT(TutorialScreenTap, TutorialButtonTap)
COMPONENT(TutorialSequencerInfoTap, TutorialScreenTap)
COMPONENT(TutorialStudyGroupAdd, TutorialScreenTap, OnShow, OnHide)

void TutorialScreenTap::OnEnable() {
    // Switches off the whole object, so OnFrame doesn't run for a hint that was followed earlier.
    if (!IsUnfollowed()) return Owner().SetActive(false);
    TutorialButtonTap::OnEnable();
}

void TutorialScreenTap::OnFrame() {
    if (m_IsAwaited && IsUnfollowed() && SceneFader::Instance()->IsFinishedFading()) {
        m_IsAwaited = false;
        ManualActivate();
    }
    TutorialButtonTap::OnFrame();
}

// ---- The composer

bool TutorialSequencerInfoTap::IsUnfollowed() const { return SaveManager::Instance()->IsTutorialSequencerInfo(); }

void TutorialSequencerInfoTap::OnClick() {
    SaveManager::Instance()->SetTutorialSequencerInfo(false);
    TutorialButtonTap::OnClick();
}

// ---- The study groups

bool TutorialStudyGroupAdd::IsUnfollowed() const { return SaveManager::Instance()->IsTutorialStudyGroupAdd(); }

void TutorialStudyGroupAdd::OnHide() {
    // Otherwise OnFrame could bring the hint up after the list has gone; OnShow sets it again.
    m_IsAwaited = false;
    ManualDeactivate();
}
