#pragma once

// The steps of the guided first play-through; stored by name.
enum class EFirstTimeUserExperience {
    FirstSong,
    BackToHub,
    SelectHubIsland,
    SelectFirstSong,
    HubButtonLibrary,
    HubButtonSequencer,
    UnlockLibrary,
    GoToLibrary,
    GoToSongs,
    BuyInstrument,
    BuySong,
    UnlockSequencer,
    GoToSequencer,
    Finished,
    MaxValue
};

// The hints inside puzzles.
enum class EPuzzleTutorialType {
    FirstTime,
    SoloTap,
    NoteDragSnap,
    NoteDragWater,
    NoteDragInventory,
    Dictation,
    Interval,
    IntervalDoubleTap,
    ChordSpring,
    ChordTripleTap,
    ScaleNoteTaps,
    NotePillar,
    OnyByOneMode,
    SolveMelody,
    MaxValue
};
