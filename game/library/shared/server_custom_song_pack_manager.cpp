/*
 * Loads the song packs from the backend, or from a file of the content if that read can't start or
 * fails, and finds them by id or genre. Both sources pass through AddCustomSongPackItem, the one
 * way into m_Packs, which turns away what can't be played and replaces a pack with the same id.
 * Overriding difficulties are loaded separately and consulted at the time of asking, so the packs
 * themselves stay unchanged. An administrator's write reaches the backend first and the list only
 * after it has succeeded.
 */
#include "game/library/shared/server_custom_song_pack_manager.h"

#include "engine/data/content.h"
#include "engine/data/numbers.h"
#include "engine/data/unicode.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/text_utils.h"

RECORD(DifficultyOverride, songName, serverPath, songId, difficulty)
COMPONENT(ServerCustomSongPackManager, ServerDatabaseActionManager, offlineCustomSongs, firstSongId, difficultyOverrides,
          isPushCustomSongDifficulty)

namespace {
constexpr std::string_view NextSongIdKey = "_nextSongId";
constexpr int HighestSongId = 9999;  // the ten thousands of a map's id tell difficulty and mode
constexpr int MostLevels = 999;
// Indexed by the value of EWorldType, and part of the stored keys. After a change of word or
// order, existing packs would no longer be found under their keys.
constexpr std::array GenreWords{"Universal", "Pop", "Classical", "Rock", "Electronica"};

ServerCustomSongPackManager& Packs() { return *ServerCustomSongPackManager::Instance(); }

void StartLoading() {
    Packs().ReadDatabase();
    // This covers a read that never began; one that began and failed arrives at
    // OnReadDatabaseFailure.
    if (!Packs().IsDatabaseReadStarted()) Packs().ReadOfflineData();
}

const LoadingStepRow loadPacks({.state = ELoadingState::DatabaseCustomSongPacks, .start = StartLoading, .isBusy = [] {
                                    return Packs().IsBusy();
                                }});
const LoadingStepRow loadDifficulties({.state = ELoadingState::DatabaseCustomSongDifficulty,
                                       .start = [] { Packs().LoadCustomSongDifficulty(); },
                                       .isBusy = [] { return Packs().IsOccupied(); }});

// -1 for what is no number from 0 to `most`.
int NumberUpTo(Json value, int most) {
    // Compared in 64 bits before the cast, so a huge number can't wrap into the range. With `most`
    // 999, 12 stays 12, while 1000, -3 and a missing value become -1.
    const int64_t number = value.AsInteger().value_or(-1);
    return number >= 0 && number <= most ? static_cast<int>(number) : -1;
}

// A bad id or level count becomes -1 here, and AddCustomSongPackItem then refuses the pack.
CustomSongPackData FromRecord(Json record) {
    return {.isReleased = record["isReleased"].AsBool().value_or(false),
            .songId = NumberUpTo(record["songId"], HighestSongId),
            .songName = record["songName"].AsText().value_or(""),
            .songArtist = record["songArtist"].AsText().value_or(""),
            .songGenre = Enum::Parse<EWorldType>(record["songGenre"].Text()),
            .difficulty = Enum::Parse<ESongDifficulty>(record["songDifficulty"].Text()),
            .mapLevelCount = NumberUpTo(record["mapLevels"], MostLevels),
            .songInfoScaleType = Enum::Parse<ScaleType>(record["songInfoScaleType"].Text()),
            .jsonMainData = std::string(record["jsonMainData"].Text()),
            .jsonTracksData = std::string(record["jsonTracksData"].Text())};
}

// The copy has other keys, and numbers for its enumerations.
CustomSongPackData FromOfflineRecord(Json record) {
    const auto number = [&](std::string_view key) { return NumberUpTo(record[key], HighestSongId); };
    return {.isReleased = record["IsReleased"].AsBool().value_or(false),
            .songId = number("SongId"),
            .songName = std::string(record["SongName"].Text()),
            .songArtist = std::string(record["SongArtist"].Text()),
            .songGenre = static_cast<EWorldType>(number("SongGenre")),
            .difficulty = static_cast<ESongDifficulty>(number("Difficulty")),
            .mapLevelCount = number("MapLevelCount"),
            .songInfoScaleType = static_cast<ScaleType>(number("SongInfoScaleType")),
            .jsonMainData = std::string(record["jsonMainData"].Text()),
            .jsonTracksData = std::string(record["jsonTracksData"].Text())};
}

// The keys must stay those that FromRecord reads. All values are text, the flag and the numbers
// too.
StoreChanges RecordOf(const CustomSongPackData& pack) {
    return {{"isReleased", pack.isReleased ? "True" : "False"},
            {"songId", Join(pack.songId)},
            {"songName", pack.songName},
            {"songArtist", pack.songArtist},
            {"songGenre", Enum::Name(pack.songGenre)},
            {"songDifficulty", Enum::Name(pack.difficulty)},
            {"mapLevels", Join(pack.mapLevelCount)},
            {"songInfoScaleType", Enum::Name(pack.songInfoScaleType)},
            {"jsonMainData", pack.jsonMainData},
            {"jsonTracksData", pack.jsonTracksData}};
}

// The path isn't part of the record, since it serves as the key when this is pushed.
StoreChanges RecordOf(const DifficultyOverride& change) {
    return {{"songId", Join(change.songId)}, {"songDifficulty", Enum::Name(change.difficulty)}};
}
}  // namespace

// ---- Reading

void ServerCustomSongPackManager::OnReadDatabaseSuccess() {
    m_Packs.clear();
    for (const JsonMember entry : m_MainDataSnapshot->Root()) {
        // The counter for new ids lies among the packs and isn't one of them.
        if (entry.key != NextSongIdKey) AddCustomSongPackItem(FromRecord(entry.value));
    }
}

void ServerCustomSongPackManager::ReadOfflineData() {
    m_Packs.clear();
    const JsonDocument copy = Content::ReadJson(offlineCustomSongs);
    for (const JsonMember entry : copy.Root()["array"]) AddCustomSongPackItem(FromOfflineRecord(entry.value));
}

void ServerCustomSongPackManager::AddCustomSongPackItem(CustomSongPackData pack) {
    // Must come before the tests, since the tracks are judged as they are after loading.
    pack.Load();
    // With firstSongId at 14, a pack with id 13 is refused and one with 14 gets in. The -1 of an
    // unreadable id or level count fails as well.
    const bool hasPlace = pack.songId >= firstSongId && pack.difficulty < ESongDifficulty::Max && pack.mapLevelCount >= 0;
    if (!hasPlace || pack.songTracksData.empty()) return Log::Warning("songPacks: passed over one that can't be played");
    // Only after the tests, so a pack that can't be played never pushes out a good one with its
    // id.
    std::erase_if(m_Packs, [&](const CustomSongPackData& old) { return old.songId == pack.songId; });
    m_Packs.push_back(std::move(pack));
}

Routine ServerCustomSongPackManager::LoadCustomSongDifficulty() {
    const DatabaseReference place = GetExtraDatabaseReference(EDatabasePathType::CustomSongDifficulty);
    if (!place) co_return;
    const RaisedFlag occupied(m_IsOccupied);
    if (isPushCustomSongDifficulty) {
        // All the writes are sent off first, and one wait covers them together.
        for (const DifficultyOverride& change : difficultyOverrides) PushData(place, change.serverPath, RecordOf(change));
        co_await WhileBusy();
        co_return;
    }
    OnReadDatabase(place);
    co_await WhileBusy();
    // Without a usable answer the overrides set on the component stay in force, which is why they
    // are cleared only below.
    if (!ReturnBoolean() || !m_ExtraDataSnapshot.Root().IsObject()) co_return;
    difficultyOverrides.clear();
    for (const JsonMember entry : m_ExtraDataSnapshot.Root()) {
        // Name and path stay empty, as asking for a difficulty needs only the id.
        difficultyOverrides.push_back({.songId = NumberUpTo(entry.value["songId"], HighestSongId),
                                       .difficulty = Enum::Parse<ESongDifficulty>(entry.value["songDifficulty"].Text())});
    }
}

// ---- Asking

const CustomSongPackData* ServerCustomSongPackManager::GetSongPack(int songId) const {
    const auto pack = std::ranges::find(m_Packs, songId, &CustomSongPackData::songId);
    return pack == m_Packs.end() ? nullptr : &*pack;
}

std::vector<const CustomSongPackData*> ServerCustomSongPackManager::GetSongPacksByGenre(EWorldType world) const {
    std::vector<const CustomSongPackData*> packs;
    for (const CustomSongPackData& pack : m_Packs) {
        if (pack.songGenre == world) packs.push_back(&pack);
    }
    // Packs with the same name end up side by side, ordered by the value of their difficulty.
    std::ranges::sort(packs, [](const CustomSongPackData* first, const CustomSongPackData* second) {
        const int order = Unicode::Compare(first->songName, second->songName);
        return order != 0 ? order < 0 : first->difficulty < second->difficulty;
    });
    return packs;
}

std::vector<std::string> ServerCustomSongPackManager::GetSongInstruments(int songId) const {
    std::vector<std::string> names;
    const CustomSongPackData* pack = GetSongPack(songId);
    if (!pack) return names;
    for (const SequencerTrackData& track : pack->songTracksData) {
        // The names keep the order of the tracks: piano, bass, piano gives piano, bass.
        if (std::ranges::count(names, track.instrumentName) == 0) names.push_back(track.instrumentName);
    }
    return names;
}

ESongDifficulty ServerCustomSongPackManager::GetCustomSongDifficulty(int songId) const {
    const auto change = std::ranges::find(difficultyOverrides, songId, &DifficultyOverride::songId);
    // An override wins over the pack's own difficulty, and counts even if no pack with this id is
    // loaded.
    if (change != difficultyOverrides.end()) return change->difficulty;
    const CustomSongPackData* pack = GetSongPack(songId);
    return pack ? pack->difficulty : ESongDifficulty::Max;
}

std::string ServerCustomSongPackManager::GetServerPath(std::string_view songName, EWorldType genre, ESongDifficulty difficulty) {
    // Value 3 gives "Rock". A genre beyond the table gives no word, and the key then begins with
    // the underscore.
    const char* word = size_t(genre) < GenreWords.size() ? GenreWords[size_t(genre)] : "";
    return Join(word, "_", Enum::Name(difficulty), "_", TextUtils::RemoveEmptySpaces(songName));
}

// ---- For administrators

void ServerCustomSongPackManager::CheckServerDataExist(std::string_view songName, EWorldType genre, ESongDifficulty difficulty) {
    Init();
    IsExistDatabaseChildPath(m_MainDatabaseRef, GetServerPath(songName, genre, difficulty));
}

Routine ServerCustomSongPackManager::PushSongData(CustomSongPackData pack) {
    const RaisedFlag occupied(m_IsOccupied);
    Init();
    // Trimmed before the key is made, so that key and record come from the same names.
    pack.songName = TextUtils::RemoveEmptySpaceFromEnd(pack.songName);
    pack.songArtist = TextUtils::RemoveEmptySpaceFromEnd(pack.songArtist);
    const std::string key = GetServerPath(pack.songName, pack.songGenre, pack.difficulty);
    std::optional<int> songId;
    co_await TakeSongId(key, &songId);
    // Reading the id may have left this true. Without the reset, giving up for want of an id would
    // look like success.
    m_ReturnBoolean = false;
    if (!songId) co_return;
    pack.songId = *songId;
    PushData(m_MainDatabaseRef, key, RecordOf(pack));
    co_await WhileBusy();
    if (ReturnBoolean()) AddCustomSongPackItem(std::move(pack));
}

// That of the pack under this key, else the next. The counter rises first, so no two packs ever share an id.
Routine ServerCustomSongPackManager::TakeSongId(std::string key, std::optional<int>* songId) {
    OnReadDatabase(m_MainDatabaseRef, key);
    co_await WhileBusy();
    if (!ReturnBoolean()) co_return;
    if (const Json present = m_ExtraDataSnapshot.Root(); present.IsObject()) {
        // An existing pack keeps its id when it is pushed again. If its id is unreadable, none is
        // handed out and PushSongData stops, instead of giving the pack a second one.
        if (const int id = NumberUpTo(present["songId"], HighestSongId); id >= 0) *songId = id;
        co_return;
    }
    // The counter holds the next free id. Where none is stored yet, it starts from firstSongId: 14
    // becomes 15.
    ChangeData(NextSongIdKey,
               [first = firstSongId](Json next) { return StoreValue(Join(next.AsInteger().value_or(first) + 1)); });
    co_await WhileBusy();
    // The value returned is the raised one, so the id taken lies one below: 15 means 14.
    if (const auto next = Numbers::ParseInt(ReturnValue().value_or(""))) *songId = *next - 1;
}

Routine ServerCustomSongPackManager::RemoveSongData(CustomSongPackData pack) {
    const RaisedFlag occupied(m_IsOccupied);
    Init();
    // The key is made from the pack as given, so name, genre and difficulty must be those it was
    // pushed with.
    co_await OnRemoveData(GetServerPath(pack.songName, pack.songGenre, pack.difficulty));
    if (ReturnBoolean()) std::erase_if(m_Packs, [&](const CustomSongPackData& each) { return each.songId == pack.songId; });
}
