#pragma once

#include "game/music/theory/note.h"
#include "game/types/music_types.h"

class MelodyData;

// Which steps of a staircase are missing.
enum class EScalePuzzleType { missingLast, missingInBetween, missingFromSlots };

// One puzzle of one level: what all six kinds have. A record keeps the texts of its row as they were read; an absent one is
// empty. The catalogue reads a row and calls Init; the generator fills in the texts and calls InitMySong.
class PuzzleData {
public:
    static constexpr int GeneratedSongId = -1;

    std::string songId;
    std::string difficulty;
    std::string level, puzzle;
    std::string instrument;
    std::string isPhrasePuzzle;
    std::string tutorial_01, tutorial_02, tutorial_03, tutorial_04, tutorial_05;  // names of EPuzzleTutorialType

    // ---- Of a generated record: where in the song it was cut out
    int mySongTrackNumber = 0;  // from 1
    int mySongTrackBar = 0;
    int mySongBackgroundTrackBar = 0;
    bool isBackgroundTrackOnly = false;  // it serves the accompaniment, and isn't played as a puzzle

    virtual ~PuzzleData() = default;

    // It asks nobody else: marking the song pack with Difficulty() is left to the catalogue.
    void Init();
    void InitMySong(std::string_view mySongId);

    int GetSongID() const { return m_SongId; }
    int GetLevelNumber() const { return m_LevelNumber; }
    int GetPuzzleNumber() const { return m_PuzzleNumber; }
    ESongDifficulty Difficulty() const;  // Easy unless it is "Medium" or "Hard"
    bool IsPhrasePuzzle() const;         // clearing it shows a piece of the song
    // Its melody also accompanies the level.
    virtual bool IsBackgroundTrack() const { return false; }

    // These rewrite the texts too.
    void SetLevelNumber(int levelNumber);
    void SetPuzzleNumber(int puzzleNumber);
    void SetPhrasePuzzle(bool isPhrase);
    void ClearTutorials();

    int CompareTo(const PuzzleData& otherPuzzle) const;  // -1, 0 or 1: by song, difficulty, level and puzzle

protected:
    PuzzleData() = default;
    PuzzleData(const PuzzleData&) = default;
    PuzzleData& operator=(const PuzzleData&) = default;

    virtual void ParseOwnTexts() {}

private:
    void Parse(int parsedSongId);

    int m_SongId = 0, m_LevelNumber = 0, m_PuzzleNumber = 0;
};

// The staircase.
class PuzzleScaleData final : public PuzzleData {
public:
    std::string scaleType;  // a name of EScalePuzzleType
    std::string direction;  // "ascending", else it descends
    std::string notesInScale, missingNotes;
    std::string emptySlots;  // "2 5": steps, from 1
    std::string extraFloatingNotes;
};

// A kind that may also accompany its level.
class PuzzleTrackData : public PuzzleData {
public:
    std::string isBackgroundTrack;

    bool IsBackgroundTrack() const override;
    void SetBackgroundTrack(bool isBackground);
};

// The river.
class PuzzleRhythmData final : public PuzzleTrackData {
public:
    std::string notesCount;
    std::string melodyId;
    std::string isRandomDictation;
    std::string isMelody;  // "True": pitches count too

    void InitMySong(std::string_view mySongId, int myMelodyId);
    int GetMelodyLength() const { return m_MelodyLength; }
    int GetMelodyId() const { return m_MelodyId; }

private:
    void ParseOwnTexts() override;

    int m_MelodyLength = 0, m_MelodyId = 0;
};

// The dictation.
class PuzzleMelodyData final : public PuzzleTrackData {
public:
    std::string melodyLength;  // without an id, a melody of this length is picked
    std::string melodyId;
    std::string extraFloatingNotes;

    void InitMySong(std::string_view mySongId, int myMelodyId);
    // After Init, with the melody of GetMelodyId(): works out by how many octaves it must move to fit the instrument.
    // Does so once, and not for a generated record, without an id or while the instrument isn't loaded.
    void Prepare(const MelodyData& melody);

    int GetMelodyLength() const { return m_MelodyLength; }
    int GetMelodyId() const { return m_MelodyId; }
    int GetExtraFloatingNotes() const { return m_ExtraFloatingNotes; }
    int GetPuzzleOctaveLift() const { return m_PuzzleOctaveLift; }

    // The first lift that isn't 0 fixes the direction; later ones only widen it.
    static int CombineOctaveLifts(int soFar, int next);

private:
    void ParseOwnTexts() override;

    int m_MelodyLength = 0, m_MelodyId = 0, m_ExtraFloatingNotes = 0, m_PuzzleOctaveLift = 0;
    bool m_IsPrepared = false;
};

class PuzzleIntervalData final : public PuzzleData {
public:
    std::string interval;  // in notes of the scale, the root counting as 1
    std::string floatingNotes;
    std::string rootNote;  // "D#4"; without one the puzzle picks its own

    bool isMySongPuzzle = false;  // then these notes hold in place of interval and rootNote
    Note mySongIntervalNote1 = Note::C1, mySongIntervalNote2 = Note::C1;
};

class PuzzleChordData final : public PuzzleData {
public:
    std::string fixedNotes;  // "1 3": which of the three are placed already
    std::string isRandomFixedNotes, randomFixedNoteCount;
    std::string extraFloatingNotes;
    std::string rootNote;

    bool isMySongPuzzle = false;  // then these notes hold in place of rootNote
    Note mySongChordNote1 = Note::C1, mySongChordNote2 = Note::C1, mySongChordNote3 = Note::C1;
};

// Phrases to be put in order.
class PuzzleComposeData final : public PuzzleTrackData {
public:
    std::string solutionIds;       // "12 13 12": melodies
    std::string melodyTailLength;  // "0 1/4 1/8": the silence after each

    std::vector<int> extraMelodies;  // decoys that the level adds
};
