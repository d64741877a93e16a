#pragma once

#include "engine/objects/component.h"
#include "game/music/theory/note_tables.h"
#include "game/music/theory/scale.h"
#include "game/types/core_types.h"

// Names notes, holds the one scale in which the game plays, and tells what a note means in it.
class NoteManager : public SingletonComponent<NoteManager> {
public:
    std::vector<ScaleFormula> scaleFormula;
    std::vector<ScaleType> majorScales, minorScales;
    float semitonePitchStep = 0.05946f;

    std::vector<ScaleRowValues> scaleRowValues;
    std::vector<ChordNameExtensionScale> chordNameExtensions;
    std::vector<ChordBlockLetterExtension> chordBlockLetterExtension;
    std::vector<ChordBlockNumbers> chordBlockNumbers;
    std::vector<std::string> intervalPuzzleNames, intervalBlockNames;  // from one half step upwards

    Color riverColorNeutral, scaleColorNeutral, scaleColorEmpty, virtualPianoDisabledColor;
    std::vector<Color> scaleColors;                  // by degree of C major, and by drum row
    std::vector<Color> chromaticColors;              // the wheel, from the key upwards
    std::vector<Color> virtualPianoDefaultColors;    // the wheel for pressed keys
    std::vector<Color> virtualPianoLightColors;      // and for resting ones
    std::vector<int> chromaticInBetweenColorIndex;   // places on the wheels, from 0, that are mixed from their neighbours
    std::vector<int> virtualDrumKeyboardColorIndex;  // each pad's place on the wheel, from 0

    // ---- Texts: "D#4" and "Z", groups "C4-E4", melodies "C4 E4-G4 Z", lengths "1/4 1/8 1/16" as 1, 0.5 and 0.25.
    static Note GetSheetDataNote(std::string_view key);     // Z for what is no name
    static std::string GetSheetDataNoteString(Note value);  // empty for what is no note
    static std::string GetNoteLetter(Note note);            // the same, but "Z" for all outside C1 to B7
    static NoteGroup GetNoteGroup(std::string_view noteGroupData);
    static std::vector<NoteGroup> GetNoteGroups(std::string_view noteGroups);  // an empty piece is a rest
    static std::string GetTextNoteGroup(const NoteGroup& noteGroup);
    static std::string GetTextNoteGroups(std::span<const NoteGroup> listNoteGroups);
    static std::optional<float> ParseNoteLength(std::string_view oneLength);
    static std::vector<float> GetNoteLength(std::string_view noteLength);  // passes over unknown lengths
    static std::string GetTextNoteLength(std::span<const float> listLengthMultiplier);
    static std::string GetScaleKeyText(Note scaleKey);        // "C# / Db"
    static std::string GetScaleKeySimpleText(Note scaleKey);  // "C#"
    float GetPitchShift(Note rootNote, Note playNote) const;  // the playback rate

    // ---- Any scale
    static ScaleType GetScaleType(NoteScale noteScale);
    static Note GetScaleKey(NoteScale noteScale);
    Scale MakeScale(ScaleType scaleType, Note scaleKey) const;
    std::vector<Note> GenerateScaleNotes(ScaleType scaleType, Note scaleKey) const;  // those of the first octave, rising
    static std::vector<Note> FillUpScaleNotes(std::span<const Note> templateNotes);  // and from them all from C1 to C8
    int CalculateScaleOctaveSize(ScaleType scaleType) const;
    bool IsMajorScaleType(ScaleType scaleType) const;
    bool IsMinorScaleType(ScaleType scaleType) const;
    int GetMaxScaleCount() const { return static_cast<int>(scaleFormula.size()); }
    ScaleType GetScaleType(int index) const;
    std::string GetScaleTypeText(ScaleType scaleType) const;

    // ---- The current scale. Type and key change at once; notes and instruments follow in the next frame, or on request.
    void SetCurrentScaleKey(ScaleType scaleType, Note scaleKey);
    void SetCurrentScaleKey(NoteScale noteScale);           // leaves the song's own type alone
    void SetCurrentSongInfoScaleType(ScaleType scaleType);  // the song's own type, which names chords; at once
    void UpdateCurrentScaleNotes(bool isUpdateInstruments = true);
    void UpdatePreviousScaleNotes() { m_Previous = m_Current; }  // before a change that transposes a song
    void SetPrechromaticScaleType(ScaleType scaleType) { m_PreChromaticScaleType = scaleType; }

    const Scale& CurrentScale() const { return m_Current; }
    const Scale& PreviousScale() const { return m_Previous; }
    ScaleType GetCurrentScaleType() const { return m_Current.type; }
    ScaleType GetCurrentSongInfoScaleType() const { return m_SongInfo.type; }
    ScaleType GetPreChromaticScaleType() const { return m_PreChromaticScaleType; }  // Chromatic: none yet
    Note GetCurrentScaleKey() const { return m_Current.key; }
    int CurrentScaleOctaveSize() const { return m_Current.octaveSize; }
    const std::vector<Note>& ScaleNotes() const { return m_Current.notes; }
    const std::vector<Note>& SongInfoScaleNotes() const { return m_SongInfo.notes; }
    const std::vector<Note>& BaseScaleNotes() const { return m_Base.notes; }  // C major

    // Other scales in the current key, as they were when last created.
    void CreateMajorScaleNotes();
    void CreateMinorScaleNotes();
    void CreatePentatonicScaleNotes();  // none unless the current type is Major or Minor
    bool IsMajorScaleNote(Note note) const { return m_Major.Has(note); }
    bool IsMinorScaleNote(Note note) const { return m_Minor.Has(note); }
    bool IsPentatonicScaleNote(Note note) const { return m_Pentatonic.Has(note); }

    // ---- Places in a scale. A note outside it stands at 0.
    int GetScaleNoteIndex(Note scaleNote) const { return m_Current.IndexOf(scaleNote); }
    int GetSongInfoScaleNoteIndex(Note scaleNote) const { return m_SongInfo.IndexOf(scaleNote); }
    int GetScaleOctaveNoteIndex(Note note) const { return m_Current.DegreeOf(note); }
    int GetBaseScaleOctaveNoteIndex(Note note) const { return m_Base.DegreeOf(note); }
    // With extra notes, a single one is followed by a neighbour.
    std::vector<Note> GetScaleNoteSelection(Note bottomNote, Note topNote, bool enableExtraNotes) const;
    int GetIntervalBetweenNotes(const NoteGroup& noteGroup) const;  // 1 for a unison, 3 for a third
    // These two count steps: 2 is a third.
    std::vector<Note> GetScaleIntervalNotes(Note baseNote, int interval, bool isSongInfoScaleType = false) const;
    std::vector<Note> GetScaleChordNotes(Note baseNote, std::array<int, 2> intervals, bool isSongInfoScaleType = false) const;

    // ---- The notes that puzzles draw from. Without a name: the instrument of the current puzzle.
    static Note GetInstrumentBaseNote(std::string_view instrumentName);
    Note GetInstrumentBaseScaleNote() const;  // the first scale note in the octave of its default note
    Note GetInstrumentBaseScaleNote(std::string_view instrumentName) const;
    int GetInstrumentBaseScaleNoteIndex() const;                                 // the place of that note
    int GetInstrumentBaseScaleNoteIndex(std::string_view instrumentName) const;  // of the first key note from there on
    void ResetScaleNotesPool();                                                  // for each puzzle
    void SetPuzzleBaseNotes();  // only for the first puzzle of a visit to a level
    Note GetValidBaseNote();    // each once in a level, then C1
    void RemoveValidBaseNote(Note note);

    // ---- Numbers and names. A rest has the number 0; a text that there isn't is empty.
    int GetScaleNoteNumber(Note note) const { return NumberIn(m_Current, note); }
    int GetSongInfoScaleNoteNumber(Note note) const { return NumberIn(m_SongInfo, note); }
    int GetBaseScaleNoteNumber(Note note) const;
    bool IsChordTriad(const NoteGroup& noteGroup);  // in the song's own scale; remembers the root
    int TriadChordRootNoteArrayIndex() const { return m_TriadRootIndex; }
    std::string GenerateTriadChordName(const NoteGroup& noteGroup);                           // "A minor\nchord"
    std::string GeneratePuzzleTriadChordBlockLetter(std::span<const Note> chordNotes) const;  // of the last tested triad
    std::string GeneratePuzzleTriadChordBlockLetter(Note chordRootNote, int rootNoteNumberValue) const;  // "Am"
    std::string GeneratePuzzleTriadChordBlockNumber() const;                         // of the last tested triad
    std::string GeneratePuzzleTriadChordBlockNumber(int rootNoteNumberValue) const;  // "vi"
    std::string GetIntervalPuzzleName(int halfSteps) const;
    std::string GetIntervalBlockName(int halfSteps) const;

    // ---- Colours
    Color GetScaleNoteColor(Note note) const;
    Color GetBaseNoteColor(Note note) const;
    Color GetDrumRowColor(int gridY) const;
    Color GetEmptyNoteColor() const { return scaleColorEmpty; }
    int GetVirtualPianoColorIndex(Note note) const;  // the place on the wheel, from 0; -1 for none
    // In a river level the index is that of a drum pad.
    Color GetVirtualPianoDefaultColor(int index) const { return KeyColor(virtualPianoDefaultColors, index); }
    Color GetVirtualPianoLightColor(int index) const { return KeyColor(virtualPianoLightColors, index); }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void OnSceneStartLoading(ESceneType sceneType);
    void SetChromaticColors();
    const ScaleFormula* FormulaOf(ScaleType scaleType) const;
    int NumberIn(const Scale& scale, Note note) const;
    std::optional<ChordNameExtension> QualityOf(int rootNumber) const;
    Color KeyColor(const std::vector<Color>& wheel, int index) const;

    Scale m_Current, m_SongInfo, m_Previous, m_Base, m_Major, m_Minor, m_Pentatonic;
    ScaleType m_PreChromaticScaleType = ScaleType::Chromatic;

    std::vector<Note> m_ScaleNotesPool, m_PuzzleSolutionBaseNotes;
    bool m_HasLevelBaseNotes = false;

    int m_TriadRootIndex = 0, m_TriadRootNumber = 0;
};
