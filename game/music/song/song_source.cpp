/*
 * Remembers where the composer's song comes from and makes up names under which it can be saved
 * without replacing one of the player's songs. Each setter marks its own source and leaves the
 * other marks alone, so ResetSongLoadTypes has to come before a change of source. The setters also
 * fix a default name at that moment for automatic saving, while the names to offer are worked out
 * afresh on each call.
 */
#include "game/music/song/song_source.h"

#include "engine/data/unicode.h"
#include "game/core/context/tuner.h"
#include "game/music/song/song_stores.h"

namespace {

enum class EZero { Matters, IsIgnored };  // whether "Song 3" stands in the way of "Song 03"

// A stem that leaves no room for the number loses its end: a longer name couldn't be published.
std::string FirstFreeName(std::string_view stem, int number, EZero zero) {
    for (;; ++number) {
        const std::string ending = Join(number < 10 ? " 0" : " ", number);
        // Worked out anew in each round, since the ending grows: " 09" and " 10" take three
        // characters, " 100" takes four.
        const int room = Tuner::Instance()->sequencerSongNameMaxLength - Unicode::Length(ending);
        const std::string_view beginning = Unicode::Trim(Unicode::Left(stem, room));
        std::string name = Join(beginning, ending);
        // From 10 on both spellings are the same, so this matters only for single digits.
        const bool hasTwin = zero == EZero::IsIgnored && SongSource::IsExistsMySong(Join(beginning, " ", number));
        if (!hasTwin && !SongSource::IsExistsMySong(name)) return name;
    }
}

int CountMySongs(auto counts) { return static_cast<int>(std::ranges::count_if(SongSource::GetMySongs(), counts)); }

std::string NameAfter(std::string_view stem) {
    // The count is only a place to start. With "Waltz 01" and "Waltz 02" it begins at 3; if "Waltz
    // 01" is deleted it begins at 2, finds that taken and goes on to 3.
    const int count = CountMySongs([&](const std::string& name) { return name.find(stem) != std::string::npos; });
    return FirstFreeName(stem, count + 1, EZero::Matters);
}

}  // namespace

void SongSource::ResetSongLoadTypes() {
    isImportedSong = isCustomSongPack = m_IsPracticeSong = m_IsSharedSong = m_IsSongTemplate = m_IsNewSong = false;
}

void SongSource::SetLoadingSharedSong(std::string_view sharedSongId, std::string_view sharedSongName) {
    m_IsSharedSong = true;
    m_SharedSongId = sharedSongId;
    m_SharedSongName = sharedSongName;
    // Needs the name that was stored just above.
    m_SharedSongNameDefault = GetCurrentSharedSongName();
}

void SongSource::SetLoadingSongTemplate(std::string_view templateName, ESongTemplateCategory templateCategory) {
    m_IsSongTemplate = true;
    m_SongTemplateName = templateName;
    m_SongTemplateCategory = templateCategory;
    m_SongTemplateNameDefault = GetCurrentSongTemplateName();
}

void SongSource::SetImportedSongName(std::string_view songName) {
    m_ImportedSongName = songName;
    std::ranges::replace(m_ImportedSongName, '[', '(');
    std::ranges::replace(m_ImportedSongName, ']', ')');
    m_ImportedSongNameDefault = GetCurrentImportedSongName();
}

void SongSource::SetPracticeSong(bool isPracticeSong) {
    m_IsPracticeSong = isPracticeSong;
    m_PracticeSongNameDefault = GetTemplateSongName(practiceSongName);
}

bool SongSource::IsMySong() const {
    return !(isImportedSong || isCustomSongPack || m_IsPracticeSong || m_IsSharedSong || m_IsSongTemplate);
}

std::vector<std::string> SongSource::GetMySongs() { return SongStores::Get().mySongNames(); }

bool SongSource::IsExistsMySong(std::string_view songName) { return SongStores::Get().mySongNamed(songName).song; }

std::string SongSource::GetTemplateSongName() const {
    const std::string& stem = myTemplateSongName;
    // The bare stem carries no number and isn't counted: "My Song" and "My Song 01" lead to "My
    // Song 02".
    const int count = CountMySongs([&](const std::string& name) { return name != stem && name.find(stem) != std::string::npos; });
    return FirstFreeName(stem, count + 1, EZero::IsIgnored);
}

std::string SongSource::GetTemplateSongName(std::string_view templateName) {
    const int count = CountMySongs([&](const std::string& name) { return name.starts_with(templateName); });
    // Starts at the count itself, because the first song bears the plain name: one "Practice"
    // gives "Practice 01".
    return count == 0 ? std::string(templateName) : FirstFreeName(templateName, count, EZero::IsIgnored);
}

std::string SongSource::GetCurrentImportedSongName() const {
    // An empty stem would be found in every name and so count all songs.
    return m_ImportedSongName.empty() ? "" : NameAfter(m_ImportedSongName);
}

std::string SongSource::GetCurrentSharedSongName() const { return NameAfter(m_SharedSongName); }

std::string SongSource::GetCurrentSongTemplateName() const { return NameAfter(m_SongTemplateName); }

std::string SongSource::GetCurrentSongName() const {
    if (isImportedSong || isCustomSongPack) return GetCurrentImportedSongName();
    if (m_IsSharedSong) return GetCurrentSharedSongName();
    return m_IsSongTemplate ? GetCurrentSongTemplateName() : mySongToLoad;
}

std::string SongSource::GetCurrentAutoSaveSongName() const {
    // These names were fixed when the source was marked. A name worked out now would move on to
    // the next number as soon as the first save had taken it.
    if (isImportedSong || isCustomSongPack) return m_ImportedSongNameDefault;
    if (m_IsSharedSong) return m_SharedSongNameDefault;
    if (m_IsSongTemplate) return m_SongTemplateNameDefault;
    return m_IsPracticeSong ? m_PracticeSongNameDefault : mySongToLoad;
}
