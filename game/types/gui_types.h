#pragma once

// The role of a button, which decides its style.
// clang-format off
enum class EGuiButtonType {
    Action, Exit, Yes, No, Disabled, Selector, SongModePuzzle, SongModeConcert, SongModeComposer, CommonBlue,
    InstrumentBackground, YesLightShadow, ListItemButton, NoteLengthOff, NoteLengthOn, TempoSliderButton, VolumeSliderButton,
    SelectorBlue1, NoteLengthOff_CommonBlue, NoteLengthOff_SelectorBlue1, OutlineDisabled, OutlineWhite, OutlineHubPremium,
    MapSignOpen,
};
// clang-format on

enum class EGuiSpeechBubbleType { Puzzle, Hint };
