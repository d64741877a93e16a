/*
 * Keeps a song in two forms, the texts that are stored and the values that are played or compared,
 * and converts between them. Loading parses the texts into the SequencerSong base and the private
 * members; saving writes both song texts first and then cuts the base down to what can be played.
 * Both ways end in KeepPlayable. Setters such as SetLikes write a value together with its text,
 * because serialising sees the text alone.
 */
#include "game/library/songs/user_song_data.h"

#include "engine/data/numbers.h"
#include "engine/data/unicode.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/random_code_manager.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/song_json.h"
#include "game/music/theory/note_manager.h"

RECORD(UserSongData, uniqueId, userName, songName, songGenre, likes, jsonMainData, jsonTracksData, mapLevelCount, songDifficulty,
       serverPath, publishedTimestamp, userId, songInfoScaleType, changes, madeFrom)

std::optional<UserSongData> UserSongData::FromText(std::string_view json) {
    auto song = FromJson<UserSongData>(json, "own song");
    return song && song->Load() ? std::move(song) : std::nullopt;
}

std::string UserSongData::Text() const { return Unicode::Replace(ToJson(*this), "}..{", "\\u007d..{"); }

bool UserSongData::Load() {
    auto whole = SongJson::Read(jsonMainData, jsonTracksData, EUnplayable::Keep);
    const auto levelCount = mapLevelCount.empty() ? -1 : Numbers::ParseInt(mapLevelCount);
    // Tests for a count that could not be read, not for zero: the text 0 passes, and an empty text
    // has become -1.
    if (!whole || !levelCount) return false;
    KeepPlayable(std::move(*whole));
    m_MapLevelCount = *levelCount;
    m_Likes = std::max(0, Numbers::ParseInt(likes).value_or(0));
    m_Genre = Enum::Parse<EWorldType>(songGenre);
    // Needs the tracks that KeepPlayable has just set, since the genre is then worked out from
    // their instruments.
    if (m_Genre >= EWorldType::MaxCount) UpdateSongGenre();
    m_SongInfoScaleType = songInfoScaleType.empty() ? songMainData.scaleType : Enum::Parse<ScaleType>(songInfoScaleType);
    return true;
}

void UserSongData::KeepPlayable(SequencerSong whole) {
    SequencerSong::operator=(std::move(whole));
    KeepWhatIsSound();
    NumberTracksAnew();
}

// ---- The song

SequencerSong UserSongData::WholeSong() const {
    SequencerSong song = *this;
    // A song built without texts, or whose texts can't be read, answers with its playable part.
    if (!jsonTracksData.empty()) song = SongJson::Read(jsonMainData, jsonTracksData, EUnplayable::Keep).value_or(song);
    song.NumberTracksAnew();
    return song;
}

void UserSongData::SaveSong(const SequencerSong& song) {
    SequencerSong whole = song;
    whole.NumberTracksAnew();
    // Keep leaves the unplayable parts in. Both texts must be written before KeepPlayable takes
    // those parts out, or saving would erase them from the store.
    whole.KeepWhatIsSound(EUnplayable::Keep);
    jsonMainData = SongJson::SettingsText(whole.songMainData);
    jsonTracksData = SongJson::TracksText(whole.songTracksData);
    KeepPlayable(std::move(whole));
}

bool UserSongData::IsEmpty() const { return std::ranges::all_of(songTracksData, SequencerManager::IsEmptyTrack); }

void UserSongData::SetSongInfoScaleType(ScaleType scaleType) {
    m_SongInfoScaleType = scaleType;
    songInfoScaleType = Enum::Name(scaleType);
}

void UserSongData::SaveSongInfoScaleType() {
    // The mark counts while the composer's scene is open; elsewhere a chromatic song is shown as
    // chromatic.
    const bool isMarked = songMainData.scaleType == ScaleType::Chromatic && SceneLauncher::IsSequencer();
    SetSongInfoScaleType(isMarked ? SequencerManager::Instance()->markedScale : songMainData.scaleType);
}

void UserSongData::ActivateSongPackScale() const {
    NoteManager::Instance()->SetCurrentScaleKey(SongDataScaleType(), SongDataScaleKey());
}

void UserSongData::UpdateSongGenre() {
    m_Genre = songTracksData.empty() ? EWorldType::Natural : InstrumentManager::GetWorldTypeFromInstruments(InstrumentNames());
    songGenre = Enum::Name(m_Genre);
}

void UserSongData::SetMapLevelCount(int levelCount) {
    m_MapLevelCount = levelCount;
    mapLevelCount = std::to_string(levelCount);
}

// ---- Published

void UserSongData::CreateServerPath() {
    // Decoded first, so that a letter of several bytes is tested and replaced as one.
    std::u32string path = Unicode::Decode(songName);
    for (char32_t& letter : path) {
        if (ServerPublishedSongsManager::Instance()->IsInvalidCharacter(letter))
            letter = RandomCodeManager::Instance()->GetRandomCharacter();
    }
    serverPath = Unicode::Encode(path);
}

void UserSongData::SetPublishedTimestamp(std::string_view ticks) {
    publishedTimestamp = ticks;
    m_PublishedTicks = Numbers::ParseInt64(ticks).value_or(0);
}

void UserSongData::SetLikes(int newLikes) {
    m_Likes = newLikes;
    likes = std::to_string(newLikes);
}

bool UserSongData::IsLikedByPlayer(std::string_view playerId) const { return std::ranges::count(m_LikedPlayers, playerId) > 0; }

void UserSongData::AddLikedPlayer(std::string_view playerId) {
    if (!playerId.empty() && !IsLikedByPlayer(playerId)) m_LikedPlayers.emplace_back(playerId);
}

void UserSongData::RemoveLikedPlayer(std::string_view playerId) { std::erase(m_LikedPlayers, playerId); }

void UserSongData::SetSongLiked(std::string_view playerId) {
    AddLikedPlayer(playerId);
    // At the largest int the count stays put, as one more would overflow.
    if (m_Likes < std::numeric_limits<int>::max()) SetLikes(m_Likes + 1);
}

void UserSongData::SetSongUnliked(std::string_view playerId) {
    RemoveLikedPlayer(playerId);
    SetLikes(std::max(0, m_Likes - 1));
}
