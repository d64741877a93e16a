#pragma once

#include "engine/objects/component.h"

// On a map: tells about the pack's song. Template: "library/song_info_button".
class MapSongInfoButton : public Component {
public:
    void OnClick() { ShowSongInfo(); }
    static void ShowSongInfo();
};
