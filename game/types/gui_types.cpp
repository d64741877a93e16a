/*
 * Repeats the button roles and speech bubble kinds for ENUM, in the header's order; a new role has
 * to be added to both lists.
 */
#include "game/types/gui_types.h"

#include "engine/data/enums.h"

ENUM(EGuiButtonType, Action, Exit, Yes, No, Disabled, Selector, SongModePuzzle, SongModeConcert, SongModeComposer, CommonBlue,
     InstrumentBackground, YesLightShadow, ListItemButton, NoteLengthOff, NoteLengthOn, TempoSliderButton, VolumeSliderButton,
     SelectorBlue1, NoteLengthOff_CommonBlue, NoteLengthOff_SelectorBlue1, OutlineDisabled, OutlineWhite, OutlineHubPremium,
     MapSignOpen)
ENUM(EGuiSpeechBubbleType, Puzzle, Hint)
