#include "game/composer/desk_draft.h"

#include "game/core/save/device_counts.h"
#include "game/core/save/save_manager.h"
#include "game/library/songs/stored_songs.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/song/song_json.h"
#include "game/music/song/song_source.h"

namespace {
constexpr std::string_view Changes = "changes";  // counted beside the draft

struct StoredDraft {
    std::string songId, songName, songBefore, jsonMainData, jsonTracksData;
    ScaleType markedScale = ScaleType::Chromatic;
    bool isCounted = false;  // an earlier build doesn't count its changes, nor does it write this
};

SaveManager& Save() { return *SaveManager::Instance(); }
}  // namespace

RECORD(StoredDraft, songId, songName, songBefore, jsonMainData, jsonTracksData, markedScale, isCounted)

namespace {
std::optional<StoredDraft> Parse(std::string_view text) {
    return text.empty() ? std::nullopt : FromJson<StoredDraft>(text, "song on the desk");
}

std::optional<DeskDraft> Read(std::string_view text) {
    const auto stored = Parse(text);
    if (!stored) return {};
    auto song = SongJson::Read(stored->jsonMainData, stored->jsonTracksData, EUnplayable::Keep);
    if (!song) return {};
    const auto bars = JsonDocument(stored->jsonMainData).Root()["songLengthBars"].AsInteger();
    const int shownBars = static_cast<int>(bars.value_or(song->songMainData.songLengthBars));
    return DeskDraft{stored->songId, stored->songName, stored->songBefore, stored->markedScale, std::move(*song), shownBars};
}

std::string Counted(std::string_view text) {
    auto draft = Parse(text);
    if (!draft || draft->isCounted) return std::string(text);
    draft->isCounted = true;
    return ToJson(*draft);
}

void PutOnDesk(std::string_view text, bool isOnlyLocalSave = false) {
    DeviceCounts changes = DeviceCounts::Beside(DeskDraft::Key);
    changes.Add(Changes);
    changes.KeepBeside(DeskDraft::Key, isOnlyLocalSave);
    Save().SaveData(DeskDraft::Key, text, isOnlyLocalSave);
}
}  // namespace

std::optional<DeskDraft> DeskDraft::Find() {
    const std::string unnamed = Save().NewSequencerSong();
    return Read(unnamed.empty() ? Save().FetchData(Key) : unnamed);
}

void DeskDraft::Keep() const {
    const std::string settings = SongJson::SettingsText(song.songMainData), tracks = SongJson::TracksText(song.songTracksData);
    const std::string text = ToJson(StoredDraft{songId, songName, songBefore, settings, tracks, markedScale, true});
    if (IsUnnamed(songId)) {
        Save().SetNewSequencerSong(text);
    } else {
        const auto sent = WasSent(Key) ? Read(Save().FetchData(Key)) : std::nullopt;
        NoteGoneOnWith(sent ? &sent->song : nullptr, song);
        if (!Save().NewSequencerSong().empty()) Save().SetNewSequencerSong("");  // it was published meanwhile
        // The record needn't follow each note.
        PutOnDesk(text, true);
    }
    if (Save().MySequencerSong() != songName) Save().SetMySequencerSong(songName);
}

void DeskDraft::Drop() {
    if (!Save().NewSequencerSong().empty()) Save().SetNewSequencerSong("");
    if (!Save().FetchData(Key).empty()) PutOnDesk("");
}

// A device that has no line yet may lay aside what was sent, and the song would be there twice.
void DeskDraft::NoteStored(std::string_view songId) {
    const auto sent = WasSent(Key) ? Read(Save().FetchData(Key)) : std::nullopt;
    if (sent && sent->songId == songId) NoteReplaced(sent->song);
}

void DeskDraft::LayAside() {
    if (const auto draft = Find()) {
        const std::string name = SongSource::GetTemplateSongName(draft->songName);
        // Another device may do the same with its copy. Only a song that the child has deleted is made anew.
        const bool isStored = StoreDisplacedSong(name, draft->song, draft->markedScale);
        if (!isStored) StoreSong(name, draft->song, draft->markedScale);
        UserSongManager::Instance()->ReloadMyNewSongs();
    }
    Drop();
}

bool DeskDraft::IsUnnamed(std::string_view songId) { return songId.empty() || songId == Save().UnnamedSequencerSong(); }

void DeskDraft::StoreUnnamed() {
    const auto draft = Read(Save().NewSequencerSong());
    if (!draft) return;
    Save().SetUserSongReplaced(draft->songId, true);
    Save().SetUnnamedSequencerSong(StoreSong(draft->songName, draft->song, draft->markedScale));
    Save().SetMySequencerSong(draft->songName);
    Drop();
}

void DeskDraft::UniteWith(std::string_view text, const DeviceCounts& counts, bool isOwnNewer) {
    using enum DeviceCounts::EAge;
    const std::string own = Save().FetchData(Key);
    const bool isGuests = Save().GetPreviousServerUserId().empty();  // whose empty desk tells nothing of the account's
    DeviceCounts changes = own.empty() && isGuests ? DeviceCounts() : DeviceCounts::Beside(Key);
    const bool isUntouched = own.empty() && changes.Sum(Changes) == 0;
    const auto draft = Parse(text);
    const bool doBothCount = changes.Sum(Changes) > 0 && counts.Sum(Changes) > 0;
    const bool isCounted = doBothCount && (!draft || draft->isCounted);
    auto age = isUntouched ? Older : Same;
    if (isCounted) age = changes.AgeBeside(counts, Changes);
    if (isCounted && age == Same && !isOwnNewer) age = Older;  // an earlier build has emptied the desk since
    changes.Unite(counts);
    changes.KeepBeside(Key);
    if (!Save().HasLocalKey(Key)) Save().SaveData(Key, "");  // or the record never hears that the desk is empty
    if (text == own || age == Newer) return;
    if (age == Older) return Save().SaveData(Key, Counted(text));

    const bool isOwnLeft = text.empty() || (isOwnNewer && !own.empty());
    const auto left = Read(isOwnLeft ? own : text), other = Read(isOwnLeft ? text : own);
    // It has made room here already, while the other device still had it.
    const bool mayBeLaidAside = age == Apart && own.empty() && left;
    if (mayBeLaidAside && WasSongDisplaced(left->songName, left->song, left->markedScale)) return PutOnDesk("");
    const bool haveBothGoneOn = age == Apart || (doBothCount && isOwnNewer);
    const bool isEarlierVersion = left && other && !haveBothGoneOn && left->songId == other->songId;
    if (other && !isEarlierVersion) StoreDisplacedSong(other->songName, other->song, other->markedScale);
    PutOnDesk(Counted(isOwnLeft ? own : text));
}
