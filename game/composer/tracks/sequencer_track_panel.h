#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

class MusicianCard;
class PaperButton;
class RectTransform;
class SequencerTrack;
class Slider;
class Sprite;
class TrackMarks;

// A row of the list of tracks: who plays, what, and the mixer that slides out over the notes.
class SequencerTrackPanel : public TimedBehaviour {
public:
    Ref<MusicianCard> card;
    Ref<TrackMarks> marks;
    Ref<RectTransform> panelSettings;
    Ref<PaperButton> buttonSettings;
    Ref<Slider> volumeSlider;
    Ref<Object> buttonRemoveTrack;
    Asset<Sprite> iconClosed, iconOpen;
    Curve settingsSlideCurve;
    float settingsSliderDuration = 0.5f;
    float settingsClosedPosX = -780, settingsOpenPosX = 20;
    std::string messageRemoveTrack;

    void Open(const SequencerTrack& track);  // with the mixer closed
    void EnableButtonRemoveTrack(bool enable) { buttonRemoveTrack->SetActive(enable); }

    void OnEditTrack();
    void OnSlideSettings();
    void OnSelectInstrument();
    void OnReverseNotes();
    Routine OnRemoveTrack();

protected:
    void OnCreate() override;
    void Apply() override;
    void OnFinished() override;

private:
    SequencerTrack& Track() const;
    void ShowSettings(bool isOpen, float slideDuration);
    void OnVolumeChanged(float volume);

    int m_TrackNumber = 0;
    float m_SlideFrom = 0;
    bool m_IsSettingsOpen = false;
};

// Offers further tracks: the first tap explains, the second leads to the purchase. Template: "composer/unlock_tracks".
class SequencerUnlockTracksPanel : public Component {
public:
    Ref<Object> panelInfo;

    void OnClickPanel();
};
