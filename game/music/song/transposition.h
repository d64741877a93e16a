#pragma once

#include "game/music/song/sequencer_song.h"
#include "game/music/theory/scale.h"

enum class ETransposeDirection {
    Horizontal,  // a note keeps its degree: to another key, or between major and minor of one size
    Vertical,    // it keeps its pitch: to a scale of another size, which may not have it
};

struct TransposePathNode {
    Scale start, end;
    ETransposeDirection direction;
};

// Takes a track's notes from one scale and key to another. Growing adds notes first and then changes between major and
// minor; shrinking does it the other way round. A chromatic song goes back through the scale that it had before.
class Transposition {
public:
    Transposition(ScaleType fromType, Note fromKey, ScaleType toType, Note toKey);

    // Drums stay. A note is deleted that the new scale lacks, or that falls below the instrument or above C8. One that a
    // key lifts above the instrument is kept, unheard, so that changing the key back brings it back.
    void Apply(SequencerTrackData& track) const;

private:
    void GoTo(ScaleType type, Note key, ETransposeDirection direction);

    Scale m_Reached;
    std::vector<TransposePathNode> m_Path;
};
