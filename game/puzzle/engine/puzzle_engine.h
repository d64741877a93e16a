#pragma once

#include "game/core/stand_in.h"
#include "game/music/theory/note.h"
#include "game/types/level_type.h"

class PlayClock;

// The builder of the puzzle on the screen.
class PuzzleBaseController : public StandIn<PuzzleBaseController> {
public:
    bool isPuzzleEndRightSideReached = false, isVirtualInstrumentClosing = false;
    bool isPuzzleStarted = false, isPuzzleEndScenario = false;

    bool IsPuzzleStarted() const { return isPuzzleStarted; }
    bool IsPuzzleEndScenario() const { return isPuzzleEndScenario; }
    bool IsPuzzleEndRightSideReached() const { return isPuzzleEndRightSideReached; }
    bool IsVirtualInstrumentClosing() const { return isVirtualInstrumentClosing; }
    virtual void RefreshNoteFaces() {}
};

// Runs a level.
class PuzzleController : public StandIn<PuzzleController> {
public:
    bool isPillarPuzzle = false;

    bool IsPillarPuzzle() const { return isPillarPuzzle; }
};

// Plays a puzzle's answer and its accompaniment.
class PuzzleTrackController : public StandIn<PuzzleTrackController> {
public:
    virtual bool IsPlaying() const { return false; }
    virtual const PlayClock* GetPuzzleTrackProgress(int /*index*/) const { return nullptr; }
    virtual bool IsJokerNoteGridX(int /*gridX*/) const { return false; }
    virtual Note ActivateJokerNote(int /*gridX*/) { return Note::Z; }  // Z once it has sounded
    virtual int GetJokerNoteGridY(Note) const { return 0; }
};

// Makes levels of a song.
class MySongAnalyzeManager : public ResidentStandIn<MySongAnalyzeManager> {
public:
    bool isAnalyzing = false;
    int mapLevelCount = 0;

    virtual void AnalyzeCustomSongPack(int /*songPackId*/) {}
    bool IsAnalyzing() const { return isAnalyzing; }
    int MapLevelCount() const { return mapLevelCount; }
};

class TunerPuzzles : public ResidentStandIn<TunerPuzzles> {
public:
    float speechBubbleHidePosY = 5000;  // where a bubble waits while it is measured
};
