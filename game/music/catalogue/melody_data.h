#pragma once

#include "game/music/theory/note.h"
#include "game/types/music_types.h"

// A melody that puzzles are built from. Read its row or fill in its texts, then call Init once.
class MelodyData {
public:
    static constexpr int FirstMySongId = 10'000, FirstDecoyId = 20'000;  // the catalogue's own lie below

    // ---- The row
    std::string melodyId;
    std::string lastBarId;  // may be empty
    std::string melodyName;
    std::string notes;       // "C4 E4-G4 Z"
    std::string length;      // "1/4 1/8 1/16"
    std::string melodyType;  // "Melody" or "Percussion"

    // ---- Of a random melody
    int templateMelodyId = 0;  // the one that it was made from
    bool isExtraMelodySimilarToSolution = false;

    // Unlike NoteManager's readers it stops at the first empty piece, and takes an unknown length for 0.
    void Init();

    int MelodyId() const { return m_MelodyId; }
    void SetMelodyId(int id) { m_MelodyId = id; }  // leaves the text alone
    int LastBarId() const { return m_LastBarId; }  // -1 for none
    EMelodyType MelodyType() const { return m_MelodyType; }
    // The two lists need not be equally long.
    std::vector<NoteGroup>& Notes() { return m_Notes; }
    const std::vector<NoteGroup>& Notes() const { return m_Notes; }
    std::vector<float>& LengthMultiplier() { return m_LengthMultiplier; }  // in quarter notes
    const std::vector<float>& LengthMultiplier() const { return m_LengthMultiplier; }

    int CompareTo(const MelodyData& otherMelody) const;  // -1, 0 or 1: by the count of groups

private:
    int m_MelodyId = 0, m_LastBarId = -1;
    std::vector<NoteGroup> m_Notes;
    std::vector<float> m_LengthMultiplier;
    EMelodyType m_MelodyType = EMelodyType::Melody;
};
