#pragma once

#include <functional>

#include "engine/objects/component.h"
#include "game/library/song_template_data.h"
#include "game/types/analytics_types.h"

struct UserSongData;

// A song of one of the library's lists.
struct ListedSong {
    std::string id;
    bool isShared = false;

    const UserSongData* Data() const;  // with its notes; none once it has gone
};

// All that the player does with a song of the library, one thing at a time. It lies on the songs' page and ends with it.
class SongActions : public SingletonComponent<SongActions> {
public:
    // ---- Opening: song_actions.cpp
    void OnMySongItemSelect(const ListedSong& song, bool immediate = false);  // asks for the mode
    void OnSongTemplateItemSelect(const SongTemplateData& templateData);
    void OnNewSong();
    void BackToPreviousAction();  // the instruments that were missing have been bought

    // ---- Sharing and deleting: song_upkeep.cpp
    void OnMySongItemLike(const std::string& songId);
    void OnMySongItemPublish(const std::string& songId);
    void OnMySongItemUnpublish(const std::string& songId);
    void OnMySongItemDelete(const std::string& songId);
    void OnSongTemplateItemDelete(const SongTemplateData& templateData);

    bool IsBusy() const;

private:
    bool Begin();  // false while another is under way; stops the preview

    void OpenIn(ESongPackActionEvent mode, const ListedSong& song);
    Routine OpenPuzzles(ListedSong song);
    void OpenConcert(const ListedSong& song);
    void OpenComposer(const ListedSong& song);
    void Leave(const ListedSong& song);

    Routine Like(std::string songId);
    Routine Publish(std::string songId);
    Routine FindFreeName(std::string songId, bool* isFound);
    Routine Unpublish(std::string songId);
    Routine TakeBack(std::string songId);
    Routine Delete(std::string songId);
    Routine DeleteTemplate(SongTemplateData templateData);

    RoutineHandle m_Action;
    std::function<void()> m_PreviousAction;
};
