/*
 * Runs one row of the track list and the panel that offers more tracks. A row keeps only its
 * track's number and asks the transport for the track when it needs it. Changes to volume or notes
 * go straight to the track, and the main screen is then told that the song has changed. The mixer
 * slides in three stages: ShowSettings sets the start and the goal, Apply places the panel between
 * them, and OnFinished hides it if it was closed.
 */
#include "game/composer/tracks/sequencer_track_panel.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/slider.h"
#include "game/analytics/analytics_manager.h"
#include "game/composer/musician_card.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/composer/sequencer_track.h"
#include "game/composer/sequencer_transport.h"
#include "game/composer/tracks/track_marks.h"
#include "game/core/save/save_manager.h"
#include "game/economy/purchase/offers.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/ui/behaviours/single_scale.h"
#include "game/ui/popups/confirmation_pop_up.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(SequencerTrackPanel, TimedBehaviour, card, marks, panelSettings, buttonSettings, volumeSlider, buttonRemoveTrack,
          iconClosed, iconOpen, settingsSlideCurve, settingsSliderDuration, settingsClosedPosX, settingsOpenPosX,
          messageRemoveTrack, OnEditTrack, OnSlideSettings, OnSelectInstrument, OnReverseNotes, OnRemoveTrack)
COMPONENT(SequencerUnlockTracksPanel, Component, panelInfo, OnClickPanel)

namespace {
SequencerScreenMain& MainScreen() { return *SequencerScreenMain::Instance(); }

void SendButtonEvent(EButtonType button) {
    AnalyticsManager::Instance()->SendButtonEvent(EPopUpType::SequencerTrackPanel, button);
}
}  // namespace

void SequencerTrackPanel::OnCreate() { volumeSlider->onValueChanged.Add(this, &SequencerTrackPanel::OnVolumeChanged); }

void SequencerTrackPanel::Open(const SequencerTrack& track) {
    m_TrackNumber = marks->trackNumber = track.TrackNumber();
    card->Show(track.InstrumentName());
    // Set without the event, or merely opening a row would mark the song as changed through
    // OnVolumeChanged.
    volumeSlider->SetValueWithoutEvent(track.Volume());
    ShowSettings(false, 0);
}

// Looked up on each call because the transport's pointers end with ClearTracks. The number must
// belong to a loaded track.
SequencerTrack& SequencerTrackPanel::Track() const { return *NotNone(SequencerTransport::Instance()->Track(m_TrackNumber)); }

void SequencerTrackPanel::OnEditTrack() {
    MainScreen().OpenTrackEditor(m_TrackNumber);
    SaveManager::Instance()->SetTutorialSequencerTrack(false);
}

void SequencerTrackPanel::OnSlideSettings() { ShowSettings(!m_IsSettingsOpen, settingsSliderDuration); }

void SequencerTrackPanel::ShowSettings(bool isOpen, float slideDuration) {
    m_IsSettingsOpen = isOpen;
    // The slide starts from where the panel is now, so a tap in the middle of a slide turns it
    // round without a jump.
    m_SlideFrom = panelSettings->AnchoredPosition().x;
    buttonSettings->SetIcon(isOpen ? iconOpen : iconClosed);
    // Active for closing as well, or the panel would vanish before it has slid away; OnFinished
    // switches it off at the end.
    panelSettings->Owner().SetActive(true);
    Run(slideDuration);
    // With no duration the panel is put in its place at once, as Open needs for a row that appears
    // with its mixer closed.
    if (slideDuration == 0) Advance();
}

void SequencerTrackPanel::Apply() {
    panelSettings->SetAnchoredPosition(
        {Blend(m_SlideFrom, m_IsSettingsOpen ? settingsOpenPosX : settingsClosedPosX, settingsSlideCurve), 0});
}

void SequencerTrackPanel::OnFinished() { panelSettings->Owner().SetActive(m_IsSettingsOpen); }

void SequencerTrackPanel::OnVolumeChanged(float volume) {
    Track().SetVolume(volume);
    MainScreen().SetSongChanged();
}

void SequencerTrackPanel::OnSelectInstrument() {
    SendButtonEvent(EButtonType::SelectInstrument);
    MainScreen().ChooseInstrument(m_TrackNumber);
}

void SequencerTrackPanel::OnReverseNotes() {
    SendButtonEvent(EButtonType::ReverseNotes);
    Track().ReverseNotes();
    MainScreen().SetSongChanged();
    // The mixer lies over the notes, so it slides away to show the reversed ones.
    if (m_IsSettingsOpen) OnSlideSettings();
}

Routine SequencerTrackPanel::OnRemoveTrack() {
    ConfirmationPopUp& question = *ConfirmationPopUp::Instance();
    // A further tap while a question is showing must not ask, or report, a second time.
    if (question.IsShowing()) co_return;
    SendButtonEvent(EButtonType::RemoveTrack);
    co_await question.AskToRemove(messageRemoveTrack);
    if (!question.IsAnswerYes()) co_return;
    // A copy of the name, taken while the track still exists. The removal comes last, since the
    // sound and the report need the name first.
    const std::string instrumentName = Track().InstrumentName();
    InstrumentManager::Instance()->EnableAudioSources(instrumentName, false);
    AnalyticsManager::Instance()->SendSequencerInstrumentRemoveEvent(instrumentName);
    MainScreen().RemoveTrack(m_TrackNumber);
}

void SequencerUnlockTracksPanel::OnClickPanel() {
    // The visible explanation serves as the memory of the first tap: while it is active, a tap
    // leads to the offer.
    if (panelInfo->IsActive()) return ShowSequencerTracksOffer();
    panelInfo->SetActive(true);
    panelInfo->Get<SingleScale>()->ScaleUp();
}
