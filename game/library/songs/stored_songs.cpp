#include "game/library/songs/stored_songs.h"

#include <map>

#include "engine/data/crypto.h"
#include "engine/data/unicode.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/song/song_source.h"

namespace {
constexpr std::string_view SongDivider = "..", SongBorder = "}..{";
constexpr size_t LettersOfId = 20;

std::string IdOf(std::string_view song) {
    const JsonDocument document(song);
    const std::string_view id = document.Root()["uniqueId"].Text();
    return std::string(id.empty() ? song : id);
}

// Where two devices have changed a song equally often, the name decides, so that all end with the same one.
bool HoldsAgainst(std::string_view song, std::string_view other) {
    const auto version = [](std::string_view text) {
        const JsonDocument document(text);
        return std::pair(document.Root()["changes"].AsInteger().value_or(0), std::string(document.Root()["songName"].Text()));
    };
    return song != other && version(song) > version(other);
}

std::string Joined(const auto& songs) {
    std::string list;
    for (const std::string_view song : songs) list += Join(list.empty() ? "" : SongDivider, song);
    return list;
}

struct NamedSong {
    std::string id, name, text;
};

// Without those that were deleted, or edited under a new id.
std::vector<NamedSong> PresentSongs(std::string_view list) {
    std::vector<NamedSong> songs;
    for (const std::string_view text : SplitSongs(list)) {
        const JsonDocument song(text);
        std::string id(song.Root()["uniqueId"].Text());
        if (SaveManager::Instance()->IsUserSongReplaced(id)) continue;
        songs.push_back({std::move(id), std::string(song.Root()["songName"].Text()), std::string(text)});
    }
    return songs;
}

std::string FreeSongName(const std::string& name, const std::map<std::string, std::string>& holders) {
    auto number = std::ranges::count_if(holders, [&](const auto& holder) { return holder.first.find(name) != name.npos; });
    for (;; ++number) {
        const std::string ending = Join("_", number);
        const int room = Tuner::Instance()->sequencerSongNameMaxLength - Unicode::Length(ending);
        std::string free = Join(Unicode::Left(name, room), ending);
        if (!holders.contains(free)) return free;
    }
}

std::string IdOfFirst(const std::vector<NamedSong>& songs, std::string_view name) {
    const auto song = std::ranges::find(songs, name, &NamedSong::name);
    return song == songs.end() ? "" : song->id;
}

// Two devices may have given one name to two songs. The record's keeps it, so that all devices end with the same names.
void NameSongsApart(std::vector<NamedSong>& songs, const std::vector<NamedSong>& inRecord) {
    std::map<std::string, std::string> holders;  // the id of the song that keeps a name
    for (const NamedSong& known : inRecord) {
        const auto isSame = [&](const NamedSong& song) { return song.id == known.id && song.name == known.name; };
        if (std::ranges::any_of(songs, isSame)) holders.emplace(known.name, known.id);
    }
    for (const NamedSong& song : songs) holders.emplace(song.name, song.id);

    for (NamedSong& song : songs) {
        if (holders.at(song.name) == song.id) continue;
        auto renamed = FromJson<UserSongData>(song.text, "own song");
        if (!renamed) continue;
        renamed->songName = FreeSongName(song.name, holders);
        renamed->CreateServerPath();
        ++renamed->changes;
        song.name = renamed->songName;
        song.text = renamed->Text();
        holders.emplace(song.name, song.id);
    }
}

// A song's name may hold the border, too, so only a piece that is a whole song ends at one. A broken song ends at the next.
size_t EndOfFirst(std::string_view list) {
    const auto endAt = [&](size_t border) { return border == list.npos ? list.size() : border + 1; };
    const size_t first = list.find(SongBorder);
    for (size_t border = first; border != list.npos; border = list.find(SongBorder, border + 1)) {
        if (JsonDocument(list.substr(0, endAt(border))).Root()) return endAt(border);
    }
    return JsonDocument(list).Root() ? list.size() : endAt(first);
}

UserSongData MakeSong(std::string_view songName, const SequencerSong& song, ScaleType markedScale) {
    UserSongData own = UserSongManager::Instance()->MakeMySong(songName, song);
    if (own.SongDataScaleType() == ScaleType::Chromatic) own.SetSongInfoScaleType(markedScale);
    return own;
}

UserSongData MakeDisplacedSong(std::string_view songName, const SequencerSong& song, ScaleType markedScale) {
    UserSongData own = MakeSong(songName, song, markedScale);
    own.uniqueId = Crypto::Sha256(own.jsonMainData + own.jsonTracksData).substr(0, LettersOfId);
    return own;
}

std::string IdOnceDisplaced(const SequencerSong& song) { return MakeDisplacedSong("", song, ScaleType::Chromatic).uniqueId; }

void Store(const UserSongData& song) {
    SaveManager& save = *SaveManager::Instance();
    save.SetUserSongDataNew(UniteSongs(save.GetUserSongDataNew(), song.Text()));
}
}  // namespace

std::vector<std::string_view> SplitSongs(std::string_view list) {
    std::vector<std::string_view> songs;
    while (!list.empty()) {
        songs.push_back(list.substr(0, EndOfFirst(list)));
        list.remove_prefix(std::min(songs.back().size() + SongDivider.size(), list.size()));
    }
    return songs;
}

std::string UniteSongs(std::string_view first, std::string_view second) {
    std::vector<std::string_view> songs = SplitSongs(first);
    std::map<std::string, size_t> places;  // by id
    for (size_t place = 0; place < songs.size(); ++place) places.emplace(IdOf(songs[place]), place);
    for (const std::string_view song : SplitSongs(second)) {
        const auto [known, isNew] = places.emplace(IdOf(song), songs.size());
        if (isNew) {
            songs.push_back(song);
        } else if (HoldsAgainst(song, songs[known->second])) {
            songs[known->second] = song;
        }
    }
    return Joined(songs);
}

std::string StoreSong(std::string_view songName, const SequencerSong& song, ScaleType markedScale) {
    const UserSongData own = MakeSong(songName, song, markedScale);
    Store(own);
    return own.uniqueId;
}

bool StoreDisplacedSong(std::string_view songName, const SequencerSong& song, ScaleType markedScale) {
    const UserSongData own = MakeDisplacedSong(songName, song, markedScale);
    if (SaveManager::Instance()->IsUserSongReplaced(own.uniqueId)) return false;
    Store(own);
    return true;
}

void StoreBesideOthers(std::string_view songName, const SequencerSong& song, ScaleType markedScale) {
    const std::string name = SongSource::GetTemplateSongName(songName);
    if (!StoreDisplacedSong(name, song, markedScale)) StoreSong(name, song, markedScale);
    UserSongManager::Instance()->ReloadMyNewSongs();
}

bool WasSongDisplaced(std::string_view songName, const SequencerSong& song, ScaleType markedScale) {
    const SaveManager& save = *SaveManager::Instance();
    const std::string id = MakeDisplacedSong(songName, song, markedScale).uniqueId, list = save.GetUserSongDataNew();
    const std::vector<std::string_view> songs = SplitSongs(list);
    return save.IsUserSongReplaced(id) || std::ranges::count(songs, id, IdOf) > 0;
}

void NoteReplaced(const SequencerSong& sent) {
    const std::string id = IdOnceDisplaced(sent), list = SaveManager::Instance()->GetUserSongDataNew();
    const bool isOwnSong = std::ranges::count(SplitSongs(list), id, IdOf) > 0;  // which the child has opened again
    if (!isOwnSong) SaveManager::Instance()->SetUserSongReplaced(id, true);
}

void NoteGoneOnWith(const SequencerSong* sent, const SequencerSong& newer) {
    const std::string newerId = IdOnceDisplaced(newer);
    if (sent && IdOnceDisplaced(*sent) != newerId) NoteReplaced(*sent);
    SaveManager::Instance()->SetUserSongReplaced(newerId, false);
}

void TidyStoredSongs(std::string_view inRecord, std::string_view ownBefore) {
    SaveManager& save = *SaveManager::Instance();
    const std::string list = save.GetUserSongDataNew(), nameOnDesk = save.MySequencerSong();
    std::vector<NamedSong> songs = PresentSongs(list);
    NameSongsApart(songs, PresentSongs(inRecord));
    std::vector<std::string_view> texts;
    for (const NamedSong& song : songs) texts.push_back(song.text);
    if (const std::string tidy = Joined(texts); tidy != list) save.SetUserSongDataNew(tidy);

    // The song on the desk stays there under the name that it bears by now.
    const auto onDesk = std::ranges::find(songs, IdOfFirst(PresentSongs(ownBefore), nameOnDesk), &NamedSong::id);
    if (onDesk != songs.end() && onDesk->name != nameOnDesk) save.SetMySequencerSong(onDesk->name);
}
