#include "game/composer/desk_draft.h"

#include "game/core/save/device_counts.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/save_store.h"
#include "game/library/songs/stored_songs.h"
#include "game/music/song/song_json.h"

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

// A draft of an earlier build becomes one of this build.
std::string Counted(std::string_view text) {
    auto draft = Parse(text);
    if (!draft || draft->isCounted) return std::string(text);
    draft->isCounted = true;
    return ToJson(*draft);
}

// Both devices have gone on: one draft stays on the desk, and the other becomes an own song. Where one device has none, its draft
// may be such a song already.
void KeepBoth(const std::string& own, const std::string& other, bool isOwnNewer) {
    const bool isOwnLeft = other.empty() || (isOwnNewer && !own.empty());
    const std::string left = isOwnLeft ? Counted(own) : other;
    const auto draft = Read(left), displaced = Read(isOwnLeft ? other : own);
    if (displaced) StoreDisplacedSong(displaced->songName, displaced->song, displaced->markedScale);
    const bool hasMadeRoom = !displaced && draft && WasSongDisplaced(draft->songName, draft->song, draft->markedScale);
    PutOnDesk(hasMadeRoom ? "" : left);
}

// Only where a tablet with an earlier build has played, which changes the desk without counting. Two drafts of one song are then
// taken for an older and a newer version, unless both devices are known to have gone on.
void UniteUncounted(const std::string& own, const std::string& other, bool isOwnNewer, bool doBothCount) {
    const auto ownDraft = Read(own), otherDraft = Read(other);
    const bool isOneSong = ownDraft && otherDraft && ownDraft->songId == otherDraft->songId;
    if (!isOneSong || (doBothCount && isOwnNewer)) return KeepBoth(own, other, isOwnNewer);
    PutOnDesk(isOwnNewer ? Counted(own) : other);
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
        const auto sent = SentDraft();
        NoteGoneOnWith(sent ? &sent->song : nullptr, song);
        if (!Save().NewSequencerSong().empty()) Save().SetNewSequencerSong("");  // it was published meanwhile
        PutOnDesk(text, true);                                                   // the record needn't follow each note
    }
    if (Save().MySequencerSong() != songName) Save().SetMySequencerSong(songName);
}

void DeskDraft::Drop() {
    if (!Save().NewSequencerSong().empty()) Save().SetNewSequencerSong("");
    if (!Save().FetchData(Key).empty()) PutOnDesk("");
}

// A device that has no line yet may lay aside what was sent, and the song would be there twice.
void DeskDraft::NoteStored(std::string_view songId) {
    const auto sent = SentDraft();
    if (sent && sent->songId == songId) NoteReplaced(sent->song);
}

void DeskDraft::LayAside() {
    if (const auto draft = Find()) StoreBesideOthers(draft->songName, draft->song, draft->markedScale);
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
    const std::string own = Save().FetchData(Key), other = Counted(text);
    const bool isGuests = Save().GetPreviousServerUserId().empty();  // whose empty desk tells nothing of the account's
    const DeviceCounts changes = own.empty() && isGuests ? DeviceCounts() : DeviceCounts::Beside(Key);
    DeviceCounts united = changes;
    united.Unite(counts);
    united.KeepBeside(Key);
    if (!Save().HasLocalKey(Key)) Save().SaveData(Key, "");  // or the record never hears that the desk is empty
    if (text == own) return;

    const bool isUntouched = own.empty() && changes.Sum(Changes) == 0;
    if (isUntouched) return Save().SaveData(Key, other);
    const bool doBothCount = changes.Sum(Changes) > 0 && counts.Sum(Changes) > 0;
    if (!doBothCount || other != text) return UniteUncounted(own, other, isOwnNewer, doBothCount);

    const auto age = changes.AgeBeside(counts, Changes);
    if (age == Apart) return KeepBoth(own, other, isOwnNewer);
    const bool isOthers = age == Older || (age == Same && !isOwnNewer);  // the same: an earlier build has emptied the desk
    if (isOthers) Save().SaveData(Key, other);
}
