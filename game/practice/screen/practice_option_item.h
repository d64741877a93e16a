#pragma once

#include "engine/objects/component.h"

class Button;
class Text;

// clang-format off
enum class EPracticeOption {
    Difficulty, Scale, Key, TimeSignature, ScaleNoteAmount, ScaleNoteType, MelodyPattern, IntervalPattern, IntervalDegree,
    ChordPattern,
};
// clang-format on

// One row of the practice screen: an option's value between two arrows.
class PracticeOptionItem : public Component {
public:
    EPracticeOption option = EPracticeOption::Difficulty;
    Ref<Text> textValue;
    std::vector<Ref<Button>> arrows;

    void Refresh(bool hasArrows);  // hides itself where the theme hasn't this option
    void OnArrow(int step);
};
