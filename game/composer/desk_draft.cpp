/*
 * Keeps the composer's unsaved song in one of two slots of the save: a song that was never saved
 * under the unnamed entry, a draft of a stored song under Key. Keep picks the slot by the song's
 * id, and Find looks into the unnamed one first. Texts go under Key through PutOnDesk, which also
 * counts a change beside the draft. When two copies of the save meet, UniteWith compares these
 * counts to tell which device has gone on, and stores a song of its own where both have.
 */
#include "game/composer/desk_draft.h"

#include "game/core/save/device_counts.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/save_store.h"
#include "game/library/songs/stored_songs.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/song/song_json.h"

namespace {
// Raised by each PutOnDesk, also by one that empties the desk, so that dropping a draft counts as
// going on, too.
constexpr std::string_view Changes = "changes";  // counted beside the draft

// The draft's text form. Both halves of the song are JSON texts of their own within this JSON, as
// SongJson takes them.
struct StoredDraft {
    std::string songId, songName, songBefore, jsonMainData, jsonTracksData;
    ScaleType markedScale = ScaleType::Chromatic;
};

SaveManager& Save() { return *SaveManager::Instance(); }
}  // namespace

RECORD(StoredDraft, songId, songName, songBefore, jsonMainData, jsonTracksData, markedScale)

namespace {
// None for an empty text, for one that is no StoredDraft, and for a song that SongJson can't read,
// so callers needn't tell an empty desk from an unreadable one.
std::optional<DeskDraft> Read(std::string_view text) {
    const auto stored = text.empty() ? std::nullopt : FromJson<StoredDraft>(text, "song on the desk");
    if (!stored) return {};
    auto song = SongJson::Read(stored->jsonMainData, stored->jsonTracksData, EUnplayable::Keep);
    if (!song) return {};
    // Taken from the text itself, since the song that was read may be longer, to have room for
    // notes beyond a shortened end.
    const auto bars = JsonDocument(stored->jsonMainData).Root()["songLengthBars"].AsInteger();
    const int shownBars = static_cast<int>(bars.value_or(song->songMainData.songLengthBars));
    return DeskDraft{stored->songId, stored->songName, stored->songBefore, stored->markedScale, std::move(*song), shownBars};
}

// Which other devices may have, too.
std::optional<DeskDraft> SentDraft() {
    return SaveStore::WasSent(DeskDraft::Key) ? Read(Save().FetchData(DeskDraft::Key)) : std::nullopt;
}

void PutOnDesk(std::string_view text, bool isOnlyLocalSave = false) {
    DeviceCounts changes = DeviceCounts::Beside(DeskDraft::Key);
    changes.Add(Changes);
    changes.KeepBeside(DeskDraft::Key, isOnlyLocalSave);
    Save().SaveData(DeskDraft::Key, text, isOnlyLocalSave);
}

// Both devices have gone on: one draft stays on the desk, and the other becomes an own song. Where one device has none, its draft
// may be such a song already.
void KeepBoth(const std::string& own, const std::string& other, bool isOwnNewer) {
    // An empty side never wins: with nothing here and a draft there, the other one is left, even
    // if the own side is newer.
    const bool isOwnLeft = other.empty() || (isOwnNewer && !own.empty());
    const std::string& left = isOwnLeft ? own : other;
    const auto draft = Read(left), displaced = Read(isOwnLeft ? other : own);
    if (displaced) StoreDisplacedSong(displaced->songName, displaced->song, displaced->markedScale);
    // Only where nothing was displaced just now. If the draft that is left was already stored as a
    // song, the desk is emptied rather than showing it twice.
    const bool hasMadeRoom = !displaced && draft && WasSongDisplaced(draft->songName, draft->song, draft->markedScale);
    PutOnDesk(hasMadeRoom ? "" : left);
}
}  // namespace

std::optional<DeskDraft> DeskDraft::Find() {
    // A filled unnamed slot hides whatever lies under Key, which is why Keep has to empty it
    // before a draft of a stored song can be found.
    const std::string unnamed = Save().NewSequencerSong();
    return Read(unnamed.empty() ? Save().FetchData(Key) : unnamed);
}

void DeskDraft::Keep() const {
    const std::string settings = SongJson::SettingsText(song.songMainData), tracks = SongJson::TracksText(song.songTracksData);
    const std::string text = ToJson(StoredDraft{songId, songName, songBefore, settings, tracks, markedScale});
    if (IsUnnamed(songId)) {
        Save().SetNewSequencerSong(text);
    } else {
        // Before PutOnDesk, which replaces the very text that SentDraft reads.
        const auto sent = SentDraft();
        NoteGoneOnWith(sent ? &sent->song : nullptr, song);
        if (!Save().NewSequencerSong().empty()) Save().SetNewSequencerSong("");  // it was published meanwhile
        PutOnDesk(text, true);                                                   // the record needn't follow each note
    }
    if (Save().MySequencerSong() != songName) Save().SetMySequencerSong(songName);
}

void DeskDraft::Drop() {
    if (!Save().NewSequencerSong().empty()) Save().SetNewSequencerSong("");
    // A desk that is empty already counts no change, or this device would seem to have gone on.
    if (!Save().FetchData(Key).empty()) PutOnDesk("");
}

// A device that has no line yet may lay aside what was sent, and the song would be there twice.
void DeskDraft::NoteStored(std::string_view songId) {
    const auto sent = SentDraft();
    if (sent && sent->songId == songId) NoteReplaced(sent->song);
}

void DeskDraft::LayAside() {
    const auto draft = Find();
    const UserSongData* stored = draft ? UserSongManager::Instance()->GetMySongDataWithId(draft->songId) : nullptr;
    const bool isUnchanged = stored && stored->WholeSong() == draft->song;  // each change was taken back
    // Stored before Drop empties both slots, as the desk holds the only copy of these changes.
    if (draft && !isUnchanged) StoreBesideOthers(draft->songName, draft->song, draft->markedScale);
    Drop();
}

bool DeskDraft::IsUnnamed(std::string_view songId) { return songId.empty() || songId == Save().UnnamedSequencerSong(); }

void DeskDraft::StoreUnnamed() {
    const auto draft = Read(Save().NewSequencerSong());
    if (!draft) return;
    Save().SetUserSongReplaced(draft->songId, true);
    // The new song's id is remembered as the unnamed one, so IsUnnamed stays true for it and a
    // later Keep writes to the unnamed slot again.
    Save().SetUnnamedSequencerSong(StoreSong(draft->songName, draft->song, draft->markedScale));
    Save().SetMySequencerSong(draft->songName);
    Drop();
}

void DeskDraft::UniteWith(const std::string& other, const DeviceCounts& counts, bool isOwnNewer) {
    const std::string own = Save().FetchData(Key);
    const bool isGuests = Save().GetPreviousServerUserId().empty();  // whose empty desk tells nothing of the account's
    // The own counts from before the union. Compared after it, they would already contain the
    // other device's changes.
    const DeviceCounts changes = own.empty() && isGuests ? DeviceCounts() : DeviceCounts::Beside(Key);
    DeviceCounts united = changes;
    united.Unite(counts);
    // Before KeepBoth, whose PutOnDesk then adds its change on top of the united counts.
    united.KeepBeside(Key);
    if (!Save().HasLocalKey(Key)) Save().SaveData(Key, "");  // or the record never hears that the desk is empty
    if (other == own) return;
    const auto age = changes.AgeBeside(counts, Changes);
    // Saved without PutOnDesk: taking over the other device's draft is no change made here.
    if (age == DeviceCounts::EAge::Older) return Save().SaveData(Key, other);
    if (age != DeviceCounts::EAge::Newer) KeepBoth(own, other, isOwnNewer);
}
