#pragma once

#include "engine/objects/component.h"

class CoveredButton;
class Slider;
class Text;

// The tempo button, and the slider that it opens. Each puzzle begins at the song's tempo.
class PuzzleTempoSlider : public SingletonComponent<PuzzleTempoSlider> {
public:
    Ref<CoveredButton> button;
    Ref<Object> parentSlider;  // active while the slider shows
    Ref<Slider> tempoSlider;
    Ref<Text> textTempo;

    void Show();
    void Hide();
    void OnReset() override;                                    // for each puzzle
    void EnableButtonInteraction(bool enable, bool immediate);  // the one-by-one button too
    void HideSlider();
    void ResetSongTempo();  // when the level is left
    float Tempo() const;

    void OnTempoButton();
    void ValueChanged();

protected:
    void OnFrame() override;

private:
    int DefaultSongTempo();
    void SetTempo(float tempo);

    std::optional<int> m_DefaultSongTempo;
    float m_PreviousPuzzleTempo = 0;
    bool m_IsRevertPuzzleTempo = false;
};
