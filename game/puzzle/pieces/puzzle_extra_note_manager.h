#pragma once

#include "engine/objects/component.h"
#include "game/music/theory/note.h"

// Chooses the decoys: notes around a melody's range, in turn from below and from above its middle.
class PuzzleExtraNoteManager : public SingletonComponent<PuzzleExtraNoteManager> {
public:
    enum class EAdditionalNoteRange { Lower, Upper };

    // What they shall resemble.
    struct Model {
        std::span<const NoteGroup> groups;
        std::span<const float> lengths = {};
        bool isIncludeTemplateNotes = false;  // its own notes may come too
    };

    void ActivateStaircase(std::span<const NoteGroup> steps, bool isRising);  // then GetExtraStaircaseNote for each decoy
    Note GetExtraStaircaseNote() { return DrawFromEitherPool(); }             // Z where there is none

    // Then SelectedAdditionalNotes, which may be fewer than asked for.
    void ActivateMelody(const Model& melody, int extraNoteBlocks);
    void ActivateRhythm(const Model& rhythm, int extraNoteBlocks);
    const std::vector<Note>& SelectedAdditionalNotes() const { return m_SelectedAdditionalNotes; }

    // For one decoy: one of the shapes, and one of the lengths, that the melody has.
    NoteGroup SelectAdditionalNoteGroup(Note rootNote) const;
    float SelectAdditionalNoteLength() const;

private:
    struct Pool {
        std::vector<Note> all, available;
    };
    // Places in a scale, both included.
    struct Span {
        int start = 0, end = 0;
    };

    void SetTemplateMelody(const Model& model);
    Span MelodySpan(const std::vector<Note>& scale) const;                      // and some notes beyond
    static Span Widened(const std::vector<Note>& scale, Span span, int reach);  // as far up as the instrument goes
    void CreatePools(const std::vector<Note>& scale, Span span);
    std::vector<Note> Candidates(const std::vector<Note>& scale, Span span) const;
    void SelectAdditionalNotes(int count);
    Note DrawFromEitherPool();
    Note SelectAdditionalNoteValue();
    void SwitchAdditionalNoteRange();

    std::vector<Note> m_TemplateNotes;  // the first of each group that sounds
    std::vector<int> m_GroupSizes;
    std::vector<float> m_Lengths;
    std::vector<Note> m_SelectedAdditionalNotes;
    Pool m_Lower, m_Upper;
    EAdditionalNoteRange m_AdditionalNoteRange = EAdditionalNoteRange::Lower;
    bool m_IsIncludeTemplateNotes = false;
};
