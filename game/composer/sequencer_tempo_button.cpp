/*
 * Keeps the label and the slider in step with the song's tempo. A move of the slider goes to the
 * transport, and both are then filled from what the song holds. The open panel hides when it has
 * been left alone for the tuned time.
 */
#include "game/composer/sequencer_tempo_button.h"

#include "engine/interface/slider.h"
#include "game/analytics/analytics_manager.h"
#include "game/composer/sequencer_transport.h"
#include "game/core/context/tuner.h"
#include "game/music/song/sequencer_manager.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(SequencerTempoButton, Component, button, panel, tempoSlider, OnClick)

void SequencerTempoButton::OnCreate() {
    tempoSlider->SetRange(Tuner::Instance()->sequencerTempoMin, Tuner::Instance()->sequencerTempoMax);
    tempoSlider->onValueChanged.Add(this, [this](float tempo) {
        SequencerTransport::Instance()->SetTempo(tempo);
        RefreshSliderValue();
    });
}

void SequencerTempoButton::OnFrame() {
    const bool isCounting = panel->IsActive() && !tempoSlider->IsPressed();
    // Starts from zero while the panel is closed or the slider is held, so a long drag cannot make
    // it hide.
    m_AutoHideTimer = isCounting ? m_AutoHideTimer + Time::Delta() : 0;
    if (m_AutoHideTimer >= Tuner::Instance()->sequencerTempoBarHideTime) Hide();
}

void SequencerTempoButton::OnClick() {
    panel->SetActive(!panel->IsActive());
    if (panel->IsActive()) AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Sequencer, EButtonType::SequencerTempo);
}

void SequencerTempoButton::RefreshSliderValue() {
    const float tempo = SequencerManager::Instance()->Tempo();
    // An event here would call the slider's handler, which calls this method again.
    tempoSlider->SetValueWithoutEvent(tempo);
    button->SetLabel(std::to_string(static_cast<int>(tempo)));
}
