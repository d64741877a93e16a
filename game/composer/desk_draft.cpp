#include "game/composer/desk_draft.h"

#include "game/core/save/save_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/song/song_json.h"
#include "game/music/song/song_source.h"

namespace {
struct StoredDraft {
    std::string songId, songName, songBefore, jsonMainData, jsonTracksData;
    ScaleType markedScale = ScaleType::Chromatic;
};
}  // namespace

RECORD(StoredDraft, songId, songName, songBefore, jsonMainData, jsonTracksData, markedScale)

std::optional<DeskDraft> DeskDraft::Find() {
    const std::string text = SaveManager::Instance()->FetchData(Key);
    const auto stored = text.empty() ? std::nullopt : FromJson<StoredDraft>(text, "song on the desk");
    if (!stored) return {};
    auto song = SongJson::Read(stored->jsonMainData, stored->jsonTracksData, EUnplayable::Keep);
    if (!song) return {};
    return DeskDraft{stored->songId, stored->songName, stored->songBefore, stored->markedScale, std::move(*song)};
}

void DeskDraft::Keep() const {
    SaveManager& save = *SaveManager::Instance();
    const StoredDraft stored{
        songId,     songName, songBefore, SongJson::SettingsText(song.songMainData), SongJson::TracksText(song.songTracksData),
        markedScale};
    save.SaveData(Key, ToJson(stored), true);  // the record needn't follow each note
    if (save.MySequencerSong() != songName) save.SetMySequencerSong(songName);
}

void DeskDraft::Drop() {
    SaveManager& save = *SaveManager::Instance();
    if (!save.FetchData(Key).empty()) save.SaveData(Key, "");
}

void DeskDraft::LayAside() {
    UserSongManager& library = *UserSongManager::Instance();
    const auto draft = Find();
    const bool isDeleted =
        draft && !draft->songId.empty() && !library.IsMySongId(draft->songId) && !library.IsExistsMySong(draft->songName);
    if (draft && !isDeleted) {
        UserSongData& own = library.AddMySongToList(SongSource::GetTemplateSongName(draft->songName), draft->song);
        if (own.SongDataScaleType() == ScaleType::Chromatic) own.SetSongInfoScaleType(draft->markedScale);
        library.SaveMySongs();
    }
    Drop();
}
