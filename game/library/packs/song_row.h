#pragma once

#include "game/library/screen/previewed_row.h"

class Image;
class SongBadgeController;
class SongItem;
class Text;
struct SongPackFacts;

// Shows a SongItem in a world's list. Template: "library/song_row".
class SongRow : public PreviewedRow {
public:
    Ref<Text> textSongTitle, textSongCreator, textSongDifficulty, textPlayerLevel;
    std::string templatePlayerLvl;
    Ref<Image> imageHat;
    std::vector<Ref<Image>> peaks;     // one, two or three are coloured
    std::vector<Color> colorSongMode;  // of the row's paper
    std::vector<Ref<Object>> markersExtreme;
    Ref<Object> parentHatReward, exclamationMarker, iconAd, iconOffline;
    Ref<Object> parentButtonAdminRemoveSong;
    Ref<SongBadgeController> songBadgeScript;

    static void ShowLeadInstrument(Image& image, const SongPackFacts& pack);  // turns and scales the image's parent

    void Show(SongItem& item);
    const SongItem* Item() const { return m_Item.Get(); }

    void OnPreview();
    void OnButtonSelect();
    void OnAdminRemoveSongPack();

private:
    void InitText();
    void InitDifficulty();
    void InitPicture();
    void InitHatRewards();
    void SetSongBadge();
    Routine WatchConnection();

    Ref<SongItem> m_Item;
};
