#pragma once

#include <string>
#include <vector>

#include "game/types/library_types.h"
#include "game/types/music_types.h"

// The part of the SequencerManager that knows where the composer's song comes from, and under which name it is saved:
// a song from elsewhere never takes the place of one of the player's. Screens mark the source before the composer opens.
class SongSource {
public:
    std::string myTemplateSongName = "My Song", practiceSongName = "Practice";

    std::string mySongToLoad;                // the name of the player's song that is edited, or of a new one
    bool isEmptySong = false;                // the composer is to start a new song, and clears this
    bool isNewSongChooseParameters = false;  // it is to show the settings once the tracks are there, and clears this
    bool isImportedSong = false;             // from a pack of the catalogue
    int importedSongId = 0;
    EWorldType importedSongWorldType = EWorldType::Natural;
    bool isCustomSongPack = false;  // from a pack of the backend
    int customSongPackId = 0;

    // ---- Marking the source; at most one at a time. Leaving the composer resets it, and so does the way back to the hub.
    void ResetSongLoadTypes();
    void SetLoadingSharedSong(std::string_view sharedSongId, std::string_view sharedSongName);
    void SetLoadingSongTemplate(std::string_view templateName, ESongTemplateCategory templateCategory);
    void SetImportedSongName(std::string_view songName);
    void SetPracticeSong(bool isPracticeSong);

    bool IsMySong() const;
    bool IsNewSong() const { return IsMySong() && m_IsNewSong; }  // made in this visit
    bool IsPracticeSong() const { return m_IsPracticeSong; }

    // ---- Names. None of those that are made up here is borne by a song of the player.
    static std::vector<std::string> GetMySongs();
    static bool IsExistsMySong(std::string_view songName);
    std::string GetTemplateSongName() const;                                // "My Song 03"
    static std::string GetTemplateSongName(std::string_view templateName);  // "Practice", then "Practice 01"
    std::string GetCurrentImportedSongName() const;                         // empty without an imported name
    std::string GetCurrentSharedSongName() const;
    std::string GetCurrentSongTemplateName() const;
    std::string GetCurrentSongName() const;          // to offer for saving now
    std::string GetCurrentAutoSaveSongName() const;  // stays the same while the song is open

protected:
    bool m_IsNewSong = false, m_IsSharedSong = false, m_IsSongTemplate = false;
    std::string m_SharedSongId, m_SongTemplateName;
    ESongTemplateCategory m_SongTemplateCategory = ESongTemplateCategory::Beats;

private:
    bool m_IsPracticeSong = false;
    std::string m_ImportedSongName, m_SharedSongName;
    std::string m_ImportedSongNameDefault, m_SharedSongNameDefault, m_SongTemplateNameDefault, m_PracticeSongNameDefault;
};
