/*
 * Derives a pack's world, scale, key and currency from its row texts, gathers the difficulties of
 * its puzzles and ranks packs against each other. Init must run before CompareTo and the scale are
 * used, as both read the derived members.
 */
#include "game/music/catalogue/song_data.h"

#include "engine/data/unicode.h"
#include "game/music/theory/note_manager.h"

RECORD(SongData, songId, category, scale, tempo, songName, artist, priceType, priceValue, playerLevel, mapLevelCount,
       isBackgroundTracks, introduction)

namespace {
// The order must be that of EWorldType, since Init casts the index: "Classical" is found at 2, and
// an unknown category gives the array's size, which is MaxCount.
constexpr std::array<std::string_view, static_cast<size_t>(EWorldType::MaxCount)> CategoryOfWorlds{
    "Universal", "Pop", "Classical", "Rock", "Electronic"};
}  // namespace

void SongData::Init() {
    // Replaces the text with its unescaped form, so a second Init would unescape it again.
    introduction = introduction == "-" ? "" : Unicode::Unescape(introduction);
    m_WorldType = static_cast<EWorldType>(std::ranges::find(CategoryOfWorlds, category) - CategoryOfWorlds.begin());
    const auto noteScale = Enum::Parse<NoteScale>(scale);
    m_ScaleType = NoteManager::GetScaleType(noteScale);
    m_ScaleKey = NoteManager::GetScaleKey(noteScale);
    // Any text but "Coins" counts as Diamonds.
    m_PriceType = priceType == "Coins" ? EPriceType::Coins : EPriceType::Diamonds;
}

void SongData::AddDifficulty(ESongDifficulty difficulty) {
    using enum ESongDifficulty;
    isDifficultyMedium |= difficulty == Medium;
    isDifficultyHard |= difficulty == Hard;
    isDifficultyEasy |= difficulty != Medium && difficulty != Hard;
}

ESongDifficulty SongData::GetDifficulty() const {
    if (isDifficultyMedium) return ESongDifficulty::Medium;
    return isDifficultyHard ? ESongDifficulty::Hard : ESongDifficulty::Easy;
}

void SongData::ActivateSongPackScale() const { NoteManager::Instance()->SetCurrentScaleKey(m_ScaleType, m_ScaleKey); }

int SongData::CompareTo(const SongData& otherSong) const {
    const auto rank = [](const SongData& song) {
        return std::tuple(song.m_WorldType, song.playerLevel, song.m_PriceType, song.priceValue);
    };
    return (rank(*this) > rank(otherSong)) - (rank(*this) < rank(otherSong));
}
