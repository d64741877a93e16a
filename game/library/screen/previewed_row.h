#pragma once

#include "game/library/previews/song_preview_manager.h"

class GenreDisc;
class PaperButton;
class Sprite;

// A row of a song that can be heard: while its preview plays, the speaker is a pause sign and the instrument sways to the beat.
class PreviewedRow : public Component {
public:
    Ref<GenreDisc> disc;
    Ref<PaperButton> buttonPreview;
    Asset<Sprite> iconPreview, iconPause;

protected:
    void FollowPreview(PreviewKey key, ESongMode mode = ESongMode::Default);
    void OnFrame() override;

private:
    std::optional<PreviewKey> m_Key;
    ESongMode m_Mode = ESongMode::Default;
    std::optional<float> m_Beats;  // while it plays
};
