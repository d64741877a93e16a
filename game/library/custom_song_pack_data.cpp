/*
 * Turns a backend pack's two stored texts into a song, and hands that song's scale to the
 * NoteManager.
 */
#include "game/library/custom_song_pack_data.h"

#include "game/music/song/song_json.h"
#include "game/music/theory/note_manager.h"

void CustomSongPackData::Load() {
    priceType = EPriceType::Diamonds;
    priceValue = 0;
    // Assigns the SequencerSong part only, so id, name and the like stay; texts that can't be read
    // leave a default song.
    SequencerSong::operator=(SongJson::Read(jsonMainData, jsonTracksData).value_or(SequencerSong()));
    songMainData.RefreshScale();
    // Needs the song read and its scale refreshed first; a scale named by the backend is kept.
    if (songInfoScaleType == ScaleType::MaxCount) songInfoScaleType = songMainData.scaleType;
}

void CustomSongPackData::ActivateSongPackScale() const {
    NoteManager::Instance()->SetCurrentScaleKey(songMainData.scaleType, songMainData.scaleKey);
}
