#pragma once

#include "engine/objects/component.h"

class Image;
class PaperButton;
class SongBadgeController;
class SongItem;
class Sprite;
class Text;
struct SongPackFacts;

// Shows a SongItem in a world's list. Template: "library/song_row".
class SongRow : public Component {
public:
    Ref<Text> textSongTitle, textSongCreator, textSongDifficulty, textPlayerLevel;
    std::string templatePlayerLvl;
    Ref<Image> imageDisc, imageInstrument, imageHat;
    std::vector<Ref<Image>> peaks;                 // one, two or three are coloured
    std::vector<Color> colorWorld, colorSongMode;  // of the disc, and of the row's paper
    std::vector<Ref<Object>> markersExtreme;
    Ref<Object> parentHatReward, exclamationMarker, iconAd, iconOffline;
    Ref<PaperButton> buttonPreview;
    Asset<Sprite> iconPreview, iconPause;
    Ref<SongBadgeController> songBadgeScript;
    float alphaBadgeNotWon = 0.45f;

    static void ShowLeadInstrument(Image& image, const SongPackFacts& pack);  // turns and scales the image's parent

    void Show(SongItem& item);
    const SongItem* Item() const { return m_Item.Get(); }

    void OnPreview();
    void OnButtonSelect();

protected:
    void OnFrame() override;

private:
    void InitText();
    void InitDifficulty();
    void InitPicture();
    void InitHatRewards();
    void SetSongBadge();
    void ShowPreview();
    Routine WatchConnection();

    Ref<SongItem> m_Item;
    std::optional<float> m_PreviewSeconds;  // while its song plays
};
