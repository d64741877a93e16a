#pragma once

#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"

class Button;
class Image;
class PaperTabs;
class Slider;
class Text;

enum class EPracticeUse { Practice, TaskCreation, TeacherPreview };

// What the practice screen shows: the themes, their options, tempo and instrument. It keeps no choice of its own.
class PracticeOptionsPanel : public Component {
public:
    struct PlayLook {
        std::string label;
        Asset<Sprite> icon;
    };

    Ref<PaperTabs> themeTabs;
    Ref<Object> parentRows;
    std::vector<Color> rowColors;
    std::vector<Ref<Image>> peaks;  // as many are coloured as the difficulty is high
    std::vector<Color> peakColors;  // of the others, then by difficulty
    Ref<Slider> tempoSlider;
    Ref<Text> textTempo, textInstrument;
    Ref<Image> instrumentIcon;
    Ref<Button> buttonInstrument, buttonPlay, buttonBack, buttonHint;
    Ref<Object> parentNoteTypes;
    Ref<Object> listener;             // sits where a theme with few options leaves room
    std::vector<PlayLook> playLooks;  // by use

    void Show(EPracticeUse use, bool hasBackButton);
    void RefreshOptions();

    void OnGameType(int tab);
    void OnTempoValueChanged(float tempo);

protected:
    void OnCreate() override;

private:
    void RefreshTempo();

    EPracticeUse m_Use = EPracticeUse::Practice;
};
