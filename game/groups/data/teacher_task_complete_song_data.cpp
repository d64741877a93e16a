/*
 * Looks up the name and difficulty of a song task by the id of its pack, so the stored task holds
 * neither.
 */
#include "game/groups/data/teacher_task_complete_song_data.h"

#include "game/music/catalogue/song_data_manager.h"

RECORD(TeacherTaskCompleteSongData, groupId, songId, description, timestamp)

std::string TeacherTaskCompleteSongData::SongName() const { return SongDataManager::Instance()->GetSongPackName(songId); }

ESongDifficulty TeacherTaskCompleteSongData::Difficulty() const {
    // A pack without a name can't be looked up, so it counts as the easiest kind.
    if (SongName().empty()) return ESongDifficulty::Tutorial;
    return SongDataManager::Instance()->GetSongPackDifficultyFromVisualInfo(songId);
}
