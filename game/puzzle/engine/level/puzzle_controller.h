#pragma once

#include <set>

#include "engine/objects/component.h"
#include "game/puzzle/engine/music/puzzle_background_track.h"

class InstantiateOnVictory;
class LevelClose;
class PuzzleData;

// Runs a level: takes its puzzles from the catalogue or a generator, builds one after the other, and closes it.
class PuzzleController : public SingletonComponent<PuzzleController> {
public:
    void Create(int songPackId, int level, bool isBackgroundTracks);  // the first puzzle is built from the next frame on

    // ---- What the bird reports
    void OnWrongAnswer() { ++m_WrongAnswers; }
    void SavePuzzleCompletedState();  // after the last puzzle it settles the level
    void OnPuzzleCleared();           // the victory is over: on to the next puzzle, or out of the level

    // ---- The current puzzle, counted from 0
    int CurrentPuzzle() const { return m_CurrentPuzzleIndex; }
    void SetCurrentPuzzle(int index) { m_CurrentPuzzleIndex = index; }
    int PuzzleCount() const { return static_cast<int>(m_PuzzleDataPlayable.size()); }
    int LastPuzzleNumber() const { return PuzzleCount() - 1; }
    bool IsLastPuzzleScreenStart() const { return m_CurrentPuzzleIndex == LastPuzzleNumber(); }
    bool IsLastPuzzleScreenEnd() const { return m_CurrentPuzzleIndex >= PuzzleCount(); }
    bool IsPillarPuzzle() const { return m_IsPillarPuzzle; }
    void SetPillarPuzzle(bool isPillarPuzzle) { m_IsPillarPuzzle = isPillarPuzzle; }
    int CurrentPuzzleTrack() const { return m_CurrentPuzzleTrack; }  // of a generated song, from 1; -1 for none
    int CurrentPuzzleBar() const { return m_CurrentPuzzleBar; }      // where its accompaniment starts; -1 for none
    int CurrentPuzzleBarCount() const { return m_CurrentPuzzleBarCount; }
    InstantiateOnVictory* EffectAcquireSpecialBlock() const;  // none unless it earns a piece of the song
    std::vector<PuzzleBackgroundTrack> GetCurrentBackgroundTracks() const;

    // Which of the level's puzzles stand on pillars. Create draws them; it holds for those that aren't built yet.
    void SetPillarPuzzleNumbers(std::set<int> indexes) { m_PillarPuzzleNumbers = std::move(indexes); }

protected:
    void OnFrame() override;

private:
    // puzzle_controller.cpp
    static bool IsGeneratedLevel();
    std::vector<PuzzleData*> TakeSource(int songPackId, int level, bool isBackgroundTracks);
    int FirstUnsolvedPuzzle() const;
    void CreatePillarPuzzleOrder();
    // puzzle_building.cpp
    Routine InstantiateNewPuzzle();
    void ResetForPuzzle(const PuzzleData& record);
    void PrepareScreen(const PuzzleData& record);
    void PlaceInSong(const PuzzleData& record);
    Routine CreatePuzzle(PuzzleData* record);
    template <class Builder, class Record>
    Routine Build(const char* name, PuzzleData* record);
    void SetPuzzlePieceAcquiredEffect(const PuzzleData& record);
    // puzzle_cleared.cpp
    Routine PuzzleCleared();
    Routine FinishRecording();
    Routine GoToNextPuzzle();

    std::vector<PuzzleData*> m_PuzzleDataPlayable, m_PuzzleDataBackgroundTrackOnly;
    std::set<int> m_PillarPuzzleNumbers;
    Ref<Object> m_CurrentPuzzleObject, m_EffectAcquireSpecialBlock;
    Ref<LevelClose> m_Close;
    int m_CurrentPuzzleIndex = 0, m_WrongAnswers = 0;
    int m_NotesPerBar = 4, m_CurrentPuzzleBarCount = 1;
    int m_CurrentPuzzleTrack = -1, m_CurrentPuzzleBar = -1, m_MySongPuzzleTrackBar = -1;
    bool m_IsBackgroundTracks = false, m_IsPillarPuzzle = false;
    bool m_IsLoadNextPuzzle = false, m_IsSolved = false, m_IsCleared = false;
};
