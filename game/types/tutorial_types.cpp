/*
 * Repeats the steps of the first play-through and the puzzle hints for ENUM, in header order. The
 * steps are stored by name, so renaming one orphans saved progress.
 */
#include "game/types/tutorial_types.h"

#include "engine/data/enums.h"

ENUM(EFirstTimeUserExperience, FirstSong, BackToHub, SelectHubIsland, SelectFirstSong, HubButtonLibrary, HubButtonSequencer,
     UnlockLibrary, GoToLibrary, GoToSongs, BuyInstrument, BuySong, UnlockSequencer, GoToSequencer, Finished, MaxValue)
ENUM(EPuzzleTutorialType, FirstTime, SoloTap, NoteDragSnap, NoteDragWater, NoteDragInventory, Dictation, Interval,
     IntervalDoubleTap, ChordSpring, ChordTripleTap, ScaleNoteTaps, NotePillar, OnyByOneMode, SolveMelody, MaxValue)
