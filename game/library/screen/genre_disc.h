#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

class Image;

// An instrument on the colour of a world. Template: "library/genre_disc".
class GenreDisc : public Component {
public:
    Ref<Image> imageDisc, imageInstrument;
    std::vector<Color> colorWorld;
    std::vector<std::string> instrumentOfWorld;

    void Show(EWorldType world, std::string_view instrumentName = {});          // without a name: the world's own
    void Sway(float beats);                                                     // 0 at rest
    static void ShowInstrument(Image& image, std::string_view instrumentName);  // turns and scales its parent
};
