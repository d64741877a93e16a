#pragma once

#include "engine/objects/component.h"

// Keeps blocks for the puzzles, for the whole run. A block is free while it lies directly below this object.
class CachePuzzleObjects : public SingletonComponent<CachePuzzleObjects> {
public:
    Asset<Template> prefabNoteFloatingSingle, prefabNoteFloatingInterval, prefabNoteFloatingChord, prefabNoteRhythm;
    int maxCountFloatingNotes = 1, maxCountRhythmNotes = 30;  // made at start-up; more as they are asked for

    void Init();

    // As new, inactive and still free: give it another parent before asking for the next.
    Object& GetNoteFloatingSingle() { return Take(m_ListNoteFloatingSingle, *prefabNoteFloatingSingle); }
    Object& GetNoteFloatingInterval() { return Take(m_ListNoteFloatingInterval, *prefabNoteFloatingInterval); }
    Object& GetNoteFloatingChord() { return Take(m_ListNoteFloatingChord, *prefabNoteFloatingChord); }
    Object& GetNoteRhythm() { return Take(m_ListNoteRhythm, *prefabNoteRhythm); }

    void SetObjectFree(Object& block);  // one that isn't the pool's is destroyed
    void SetObjectsFree();

private:
    using Blocks = std::vector<Ref<Object>>;

    std::array<Blocks*, 4> Lists();
    Object& Create(Blocks& list, const Template& kind);
    Object& Take(Blocks& list, const Template& kind);

    Blocks m_ListNoteFloatingSingle, m_ListNoteFloatingInterval, m_ListNoteFloatingChord, m_ListNoteRhythm;
};
