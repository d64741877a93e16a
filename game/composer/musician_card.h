/*
 * Declares the card that stands for a track's instrument, with a table from instrument type to
 * musician that Show looks things up in.
 */
#pragma once

#include <map>

#include "engine/objects/component.h"
#include "game/types/music_types.h"

class Image;

// A track's instrument, and the musician who plays it.
class MusicianCard : public Component {
public:
    struct Musician {
        Color color;
        Asset<Template> head;
    };

    std::map<ENpcInstrument, Musician> musicians;
    Ref<Image> imageCard, iconInstrument;
    Ref<Object> parentHead;
    bool isInEditor = false;

    void Show(const std::string& instrumentName);

private:
    // Compared with the next name in Show, to skip needless rebuilding.
    std::string m_InstrumentName;
    Ref<Object> m_Head;
};
