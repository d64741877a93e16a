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

// Where two devices have changed a song equally often, the name decides, so that all end with the same one. A name that was only
// lengthened to stand apart ("Tune_1") comes later, too. Then that one holds which a child has chosen by itself, or whose levels
// were counted.
bool HoldsAgainst(std::string_view song, std::string_view other) {
    const auto version = [](std::string_view text) {
        const JsonDocument document(text);
        const Json root = document.Root();
        return std::tuple(root["changes"].AsInteger().value_or(0), std::string(root["songName"].Text()),
                          root["madeFrom"].Text().empty(), root["mapLevelCount"].AsInteger().value_or(-1));
    };
    return song != other && version(song) > version(other);
}

struct NamedSong {
    std::string id, name, text;

    operator std::string_view() const { return text; }
};

std::string Joined(const auto& songs) {
    std::string list;
    for (const std::string_view song : songs) list += Join(list.empty() ? "" : SongDivider, song);
    return list;
}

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

std::string IdOfContent(const UserSongData& song) {
    return Crypto::Sha256(song.jsonMainData + song.jsonTracksData).substr(0, LettersOfId);
}

UserSongData MakeOwnSong(std::string_view songName, const SequencerSong& song) {
    UserSongData own = UserSongManager::Instance()->MakeMySong(songName, song);
    own.SetSongInfoScaleType(own.SongDataScaleType());  // not what another song on the screen is marked with
    return own;
}

std::string IdOnceDisplaced(const SequencerSong& song) { return IdOfContent(MakeOwnSong("", song)); }

void Store(const UserSongData& song) {
    SaveManager& save = *SaveManager::Instance();
    save.SetUserSongDataNew(UniteSongs(save.GetUserSongDataNew(), song.Text()));
}

void StoreFromDesk(std::string_view text) {
    auto song = UserSongData::FromText(text);
    if (!song) return;
    SaveManager& save = *SaveManager::Instance();
    song->changes = UserSongData::Unasked;
    std::vector<NamedSong> songs = PresentSongs(save.GetUserSongDataNew());
    // Its earlier version makes room, unless the child has named or saved that one on another device. Whoever has chosen it there
    // by itself has chosen this one, too.
    const auto earlier = std::ranges::find(songs, save.UnnamedSequencerSong(), &NamedSong::id);
    const auto before = earlier == songs.end() ? std::nullopt : FromJson<UserSongData>(earlier->text, "own song");
    if (before && before->changes == UserSongData::Unasked) {
        song->madeFrom = before->madeFrom;
        save.SetUserSongReplaced(before->uniqueId, true);
        songs.erase(earlier);
    }
    songs.push_back({song->uniqueId, song->songName, song->Text()});
    NameSongsApart(songs, {});
    save.SetUserSongDataNew(Joined(songs));
    save.SetUnnamedSequencerSong(song->uniqueId);
    save.SetMySequencerSong(songs.back().name);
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

bool StoreDisplacedSong(std::string_view songName, const SequencerSong& song) {
    UserSongData own = MakeOwnSong(songName, song);
    own.uniqueId = IdOfContent(own);
    if (SaveManager::Instance()->IsUserSongReplaced(own.uniqueId)) return false;
    Store(own);
    return true;
}

void StoreBesideOthers(std::string_view songName, const SequencerSong& song) {
    const std::string name = SongSource::GetTemplateSongName(songName);
    if (!StoreDisplacedSong(name, song)) Store(MakeOwnSong(name, song));
    UserSongManager::Instance()->ReloadMyNewSongs();
}

void NoteGoneOnWith(const SequencerSong* sent, const SequencerSong& newer) {
    SaveManager& save = *SaveManager::Instance();
    const std::string newerId = IdOnceDisplaced(newer), sentId = sent ? IdOnceDisplaced(*sent) : newerId;
    const std::string list = save.GetUserSongDataNew();
    const bool isOwnSong = std::ranges::count(SplitSongs(list), sentId, IdOf) > 0;  // which the child has opened again
    if (sentId != newerId && !isOwnSong) save.SetUserSongReplaced(sentId, true);
    save.SetUserSongReplaced(newerId, false);
}

void StoreSongOnDesk() {
    SaveManager& save = *SaveManager::Instance();
    if (const std::string song = save.NewSequencerSong(); !song.empty()) {
        StoreFromDesk(song);
        save.SetNewSequencerSong("");
    }
}

void TidyStoredSongs(std::string_view inRecord, std::string_view ownBefore) {
    SaveManager& save = *SaveManager::Instance();
    const std::string list = save.GetUserSongDataNew(), nameOnDesk = save.MySequencerSong();
    std::vector<NamedSong> songs = PresentSongs(list);
    NameSongsApart(songs, PresentSongs(inRecord));
    if (const std::string tidy = Joined(songs); tidy != list) save.SetUserSongDataNew(tidy);

    // The song on the desk stays there under the name that it bears by now.
    const auto onDesk = std::ranges::find(songs, IdOfFirst(PresentSongs(ownBefore), nameOnDesk), &NamedSong::id);
    if (onDesk != songs.end() && onDesk->name != nameOnDesk) save.SetMySequencerSong(onDesk->name);
}
