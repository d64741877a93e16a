#pragma once

#include <span>

#include "game/backend/data/server_database_action_manager.h"
#include "game/library/song_template_data.h"

struct UserSongData;

// The composer's templates: the backend's, or the copies that ship with the game. A pointer to one is good until they change.
class ServerSongTemplateManager : public SingletonComponent<ServerSongTemplateManager, ServerDatabaseActionManager> {
public:
    std::string descriptionBeats, descriptionBasslines, descriptionChordProgression, descriptionMelodies;
    std::vector<std::string> offlineTemplates;  // files of the content

    void ReadOfflineData();
    void AddTemplateItem(SongTemplateData templateData);  // loads it; it takes the place of one with its key

    std::span<const SongTemplateData> Templates() const { return m_Templates; }  // by category, then by name
    const SongTemplateData* GetTemplateData(std::string_view name, ESongTemplateCategory category) const;
    std::string GetCategoryDescription(ESongTemplateCategory category) const;  // empty for MaxCount
    static ESongTemplateCategory GetTemplateCategory(std::string_view name);   // MaxCount for what names none
    static std::string GetServerPath(std::string_view name, ESongTemplateCategory category);

    // ---- For administrators. Wait with WhileOccupiedOrBusy, then read ReturnBoolean; only what has worked changes the list.
    void CheckServerDataExist(std::string_view name, ESongTemplateCategory category);
    Routine PushTemplate(UserSongData song, std::string name, ESongTemplateCategory category);
    Routine RemoveTemplate(SongTemplateData templateData);

protected:
    void OnReadDatabaseSuccess() override;
    void OnReadDatabaseFailure() override;

private:
    std::vector<SongTemplateData> m_Templates;
};
