/*
 * Keeps the playable notes of the current scale as a list whose index is the grid row, and answers
 * in both directions between notes and rows. OnScaleChange rebuilds the list and must have run
 * before the lookups give anything but their defaults. The octave methods work on top of it: they
 * find the note at which a view opens, and how far a puzzle's note must move to reach the
 * instrument's range.
 */
#include "game/music/instruments/instrument_rows.h"

#include "game/core/context/game_controller.h"
#include "game/music/instruments/instrument_data.h"
#include "game/music/theory/note_manager.h"

namespace {
constexpr size_t RootStride = 7;  // also in scales of five and twelve notes
}

void InstrumentRows::OnScaleChange() { OnScaleChange(NoteManager::Instance()->ScaleNotes()); }

void InstrumentRows::OnScaleChange(std::span<const Note> scaleNotes) {
    m_ScaleNotes.clear();
    // With note scales off, the span passed in is ignored and the base scale is used, so the rows
    // don't depend on the current scale.
    for (const Note note : m_Data->enableNoteScales ? scaleNotes : NoteManager::Instance()->BaseScaleNotes()) {
        // Notes that the instrument lacks are skipped, so a row number is not an index into
        // scaleNotes.
        if (m_Data->HasNote(note)) m_ScaleNotes.push_back(note);
    }
    // Must follow the loop, since the search looks up rows in the list just filled.
    m_FirstScaleRootIndex = m_Data->enableNoteScales ? FindFirstScaleRoot(scaleNotes) : 0;
}

Note InstrumentRows::GetNote(int gridY) const { return gridY >= 0 && gridY < GetNoteCount() ? m_ScaleNotes[gridY] : Note::Z; }

int InstrumentRows::GetNoteGridY(Note note) const {
    const auto row = std::ranges::find(m_ScaleNotes, note);
    return row == m_ScaleNotes.end() ? -1 : int(row - m_ScaleNotes.begin());
}

int InstrumentRows::GetTransposedNoteGridY(Note note) const {
    const Scale& scale = NoteManager::Instance()->CurrentScale();
    // Both places are counted in the whole scale and not in the rows. With row 0 at place 3, a
    // note at place 20 gives 17, even if there are just 12 rows.
    const auto bottom = scale.Find(GetNote(0)), place = scale.Find(note);
    return bottom && place && *place >= *bottom ? *place - *bottom : -1;
}

Color InstrumentRows::GetNoteColor(int gridY) const {
    const NoteManager& notes = *NoteManager::Instance();
    if (!m_Data->enableNoteScales) return notes.GetDrumRowColor(gridY);
    return GetNote(gridY) == Note::Z ? notes.GetEmptyNoteColor() : notes.GetScaleNoteColor(GetNote(gridY));
}

Note InstrumentRows::FindDefaultOctaveNote(bool isScaleSpecific) const {
    Note base = isScaleSpecific ? NoteManager::Instance()->GetCurrentScaleKey() : Note::C1;
    while (isScaleSpecific && base < GetNote(m_FirstScaleRootIndex)) base = base + SemitonesPerOctave;
    // Rounds up to whole octaves: a default note of 24 gives 35 / 12 = 2, and 25 gives 36 / 12 =
    // 3.
    const int octaves = (ToInt(m_Data->sequencerDefaultNote) + SemitonesPerOctave - 1) / SemitonesPerOctave;
    return base + octaves * SemitonesPerOctave;
}

Note InstrumentRows::GetLiftedNote(Note playNote) const {
    const Note lifted = playNote + SemitonesPerOctave * GameController::Instance()->currentPuzzleOctaveLift;
    // A lift that would leave the range of pitches is dropped whole, and the note stays where it
    // was.
    return m_Data->enableNoteScales && playNote != Note::Z && IsPitch(lifted) ? lifted : playNote;
}

Note InstrumentRows::GetOctaveFixedNote(Note playNote) const {
    return IsRiver(GameController::Instance()->currentLevelType) ? playNote : GetLiftedNote(playNote);
}

int InstrumentRows::CalculatePuzzleOctaveLift(Note playNote, int currentOctaveLift) const {
    if (playNote == Note::Z || m_Data->HasNote(playNote)) return 0;
    const auto octavesToRange = [&](int direction) {
        // Tries one octave after another in one direction until the instrument has the note or the
        // pitches end. The result carries the direction's sign, and 0 means nothing was found.
        for (int octaves = direction; IsPitch(playNote + octaves * SemitonesPerOctave); octaves += direction) {
            if (m_Data->HasNote(playNote + octaves * SemitonesPerOctave)) return octaves;
        }
        return 0;
    };
    const int up = octavesToRange(1), down = octavesToRange(-1);
    // Up is preferred, but counts only beyond the current lift. With a current lift of 1, an up of
    // 2 is returned, while an up of 1 falls through to the check for down.
    if (up != 0 && up > currentOctaveLift) return up;
    return down < currentOctaveLift ? down : 0;
}

int InstrumentRows::FindFirstScaleRoot(std::span<const Note> scaleNotes) const {
    // Looks at places 0, 7, 14 and so on, and takes the first of these notes that has a row.
    for (size_t index = 0; index < scaleNotes.size(); index += RootStride) {
        if (const int row = GetNoteGridY(scaleNotes[index]); row >= 0) return row;
    }
    return 0;
}
