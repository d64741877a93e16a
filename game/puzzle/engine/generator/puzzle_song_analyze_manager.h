#pragma once

#include <span>

#include "engine/objects/component.h"
#include "game/puzzle/engine/generator/song_levels.h"
#include "game/puzzle/engine/generator/track_bars.h"
#include "game/types/level_type.h"

struct MySongPuzzle;
struct SequencerSong;

// Cuts a song into levels of puzzles. Start a run, wait while IsAnalyzing, then ask IsErrorOccured and the levels.
// A run makes the song's scale the current one, and takes the place of the last: start none while its puzzles are played.
class PuzzleSongAnalyzeManager : public Component {
public:
    int extraFloatingNotesPerMelodyPuzzleMax = 4;
    // Wrong blocks fill a melody's own up to these.
    int maxSolutionNotesPerOneBarExtraFloatingNotes = 8, maxSolutionNotesPerTwoBarsExtraFloatingNotes = 10;
    int maxBarsPerMelodyPuzzle = 2, maxBarsPerRhythmPuzzle = 2;
    int maxSolutionNotesPerTwoBars = 12;
    int minSolutionNotesPerOneBars = 3;  // beats that a bar must sound to be a puzzle alone
    int melodyPuzzlesPerLevelMax = 5;
    int extraNotesIntervalMin = 3, extraNotesIntervalMax = 4;
    int extraNotesChordMin = 3, extraNotesChordMax = 4;

    // ---- A run
    bool IsAnalyzing() const { return m_Run.IsRunning(); }
    bool IsErrorOccured() const { return m_IsErrorOccured; }            // then the levels are those of the run before
    const std::string& ErrorMessage() const { return m_ErrorMessage; }  // of the last run that failed

    // ---- Its levels, counted from 1; a number that there isn't has no puzzles
    int MapLevelCount() const { return static_cast<int>(m_Song.mapLevels.size()); }  // 0 for a song without a note
    std::vector<PuzzleData*> GetSongLevelPuzzles(int levelNumber) const;
    int GetSongPuzzleCount() const;
    int GetRewardPublishedSongCompleteGems() const;
    int NotesPerBar() const { return m_Song.notesPerBar; }
    int GetGridCountPerBar() const { return BarGrid{.beats = NotesPerBar()}.Steps(); }

    // What missions count them as, each once: a melody of intervals or of chords counts as those.
    std::vector<ELevelType> GetPlayerMissionThemes(int levelNumber) const;
    static std::vector<ELevelType> GetPlayerMissionThemes(std::span<PuzzleData* const> puzzleData);

    // ---- Of any song, at once and without a run. They change nothing: safe in any level.
    std::optional<int> CountMapLevels(const SequencerSong& song) const;                             // none where a run would fail
    std::vector<std::vector<ELevelType>> FindPlayerMissionThemes(const SequencerSong& song) const;  // of each map level

    // ---- The rules that a practice run changes
    virtual bool IsEnableIntervalPuzzles() const { return true; }
    virtual bool IsEnableChordPuzzles() const { return true; }
    virtual void AddEmptyNotes(BarMelodies& melodies, const BarGrid& grid) const { TrackBars::AddEmptyNotes(melodies, grid); }
    virtual void RemoveEmptyNotesFromMelody(MySongPuzzle&) const {}
    virtual bool IsLimitingBlocks() const { return true; }  // to maxSolutionNotesPerTwoBars
    virtual int GetMaxBarsPerMelodyPuzzle() const { return maxBarsPerMelodyPuzzle; }
    virtual int OverrideRulesMelodyPuzzleBarCount(int barsPerPuzzle, int /*songBars*/) const { return barsPerPuzzle; }
    virtual int IncreaseMapLevelNumber(int currentLevelNumber) const { return currentLevelNumber + 1; }
    virtual int ResetMapLevelPuzzleNumber(int /*currentPuzzleNumber*/) const { return 1; }
    virtual bool IsPuzzleTypeIncluded(ELevelType) const { return true; }

protected:
    static constexpr std::string_view NoSongId = "0";  // of a pack of the backend, and of a practice run

    // Starts a run on a copy of the song; without one it fails. One that is still going on is given up.
    void AnalyzeSong(const SequencerSong* song, std::string_view songId);

private:
    Routine OnAnalyzeAction(std::unique_ptr<SequencerSong> song, std::string songId);
    SongLevels CreateMySongPuzzles(const SequencerSong& song, std::string_view songId) const;

    SongLevels m_Song;
    RoutineHandle m_Run;
    std::string m_ErrorMessage;
    bool m_IsErrorOccured = false;
};
