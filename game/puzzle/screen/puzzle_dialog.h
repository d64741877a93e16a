#pragma once

#include "engine/objects/component.h"

class Button;
class DynamicSpeechBubble;
class OffsetTransform;
class PopUpFaderSingle;

// A scripted talk between the bird and two musicians, a line for each tap. Template "puzzle/dialog"; no shipped puzzle has one.
class PuzzleDialog : public SingletonComponent<PuzzleDialog> {
public:
    enum class EDialogCharacter { Solo, Finga, Sticky };
    struct Dialog {
        int songId = 0, levelNumber = 0, puzzleNumber = 0;
        std::vector<EDialogCharacter> character;  // of each line
        std::vector<std::string> message;
    };

    std::vector<Dialog> dialog;
    Ref<PopUpFaderSingle> backgroundFader;
    Ref<Button> buttonHitArea;
    std::vector<Ref<OffsetTransform>> characters;  // in the order of EDialogCharacter; each slides in for its first line
    Ref<DynamicSpeechBubble> speechBubbleSolo, speechBubbleMusician;

    void PrepareDialog();  // looks for that of the current puzzle
    void StartDialog();
    void NextDialogLine();
    void EndDialog();
    void EnableFader(bool enable);
    void OnClick() { NextDialogLine(); }
    bool IsValidDialog() const { return m_DialogIndex >= 0; }
    bool IsActive() const;  // until its fader is gone

protected:
    void OnStart() override { HideAll(); }

private:
    Routine Say(EDialogCharacter speaker, std::string message);
    void HideAll();

    int m_DialogIndex = -1, m_CurrentDialogLine = -1;
};
