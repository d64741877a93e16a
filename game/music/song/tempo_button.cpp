/*
 * Opens and closes the tempo slider and keeps it and the label in line with the song. A timer
 * closes the slider; it stands still while a finger holds the slider and starts again on release.
 */
#include "game/music/song/tempo_button.h"

#include "engine/interface/slider.h"
#include "game/core/context/tuner.h"
#include "game/music/song/sequencer_manager.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(TempoButton, TimedBehaviour, face, parentSlider, catcher, tempoSlider, OnClick, Hide)

void TempoButton::OnCreate() {
    tempoSlider->SetRange(Tuner::Instance()->sequencerTempoMin, Tuner::Instance()->sequencerTempoMax);
    tempoSlider->onPress.Add(this, [this] { Deactivate(); });
    tempoSlider->onRelease.Add(this, [this] { ResetAutoHide(); });
    tempoSlider->onValueChanged.Add(this, [this](float tempo) {
        RefreshTempo(tempo);
        // Reads the tempo back from the song, so the label shows what the song holds and not what
        // the finger asked for.
        RefreshSliderValue();
    });
}

void TempoButton::OnClick() {
    if (parentSlider->IsActive()) return Hide();
    Show(true);
    ResetAutoHide();
    ReportOpening();
}

void TempoButton::Hide() {
    if (tempoSlider->IsPressed()) return;
    Show(false);
    Deactivate();
}

void TempoButton::Show(bool isShown) {
    parentSlider->SetActive(isShown);
    catcher->SetActive(isShown);
}

void TempoButton::ResetAutoHide() { Run(Tuner::Instance()->sequencerTempoBarHideTime); }

void TempoButton::RefreshSliderValue() {
    const float tempo = SequencerManager::Instance()->Tempo();
    // With an event this would call the handler above again.
    tempoSlider->SetValueWithoutEvent(tempo);
    face->SetLabel(Join(static_cast<int>(tempo)));
}
