/*
 * Begins the row of a song, task, student or run, and With then gives it a page's cells and
 * buttons. The overloads of Of choose by the type of the task, and a complete-song task simply
 * shows its song. Run fills in cells of its own, so a run's row that passes through With loses
 * them to the new ones.
 */
#include "game/groups/rows/task_rows.h"

#include "game/groups/data/music_collaboration_data.h"
#include "game/groups/data/teacher_task_complete_song_data.h"
#include "game/groups/data/teacher_task_practice_data.h"
#include "game/groups/rows/row_texts.h"
#include "game/music/catalogue/song_data_manager.h"

GroupRow TaskRows::Song(int songId) {
    const SongPackFacts song = SongDataManager::Instance()->GetSongPackFacts(songId);
    // A song without a name counts as unknown. Its row carries no songId, so that the picture is
    // looked up as "Songs" and not by a genre.
    if (song.name.empty()) return {.picture = "Songs", .name = RowTexts::OfScreen("Unknown Song")};
    return {.songId = songId, .name = song.name, .detail = song.artist};
}

GroupRow TaskRows::Of(const TeacherTaskCompleteSongData& task) { return Song(task.songId); }

GroupRow TaskRows::Of(const TeacherTaskPracticeData& task) {
    return {.picture = task.gameType, .name = task.name, .detail = RowTexts::GetThemeName(task.GameType())};
}

GroupRow TaskRows::Of(const MusicCollaborationData& task) { return {.picture = "Compose", .name = task.name}; }

GroupRow TaskRows::Student(std::string name) { return {.picture = "Student", .name = std::move(name)}; }

GroupRow TaskRows::Run(int number, int mistakes, float playTime) {
    return {.name = Join(number), .cells = {RowTexts::Number(mistakes), {.text = RowTexts::Playtime(playTime)}}};
}

GroupRows TaskRows::RunsOf(const TeacherTaskPracticeData& task, std::string_view playerId) {
    auto results = task.GetStudentResults(playerId);
    // Sorting here makes the order of the rows independent of the order in which the results come.
    std::ranges::sort(results, {}, &TeacherTaskPracticeData::StudentResult::runNumber);
    GroupRows rows;
    for (const auto& result : results) rows.push_back(Run(result.runNumber, result.mistakes, result.playTime));
    return rows;
}

GroupRow TaskRows::With(GroupRow row, std::vector<GroupCell> cells, GroupActions actions) {
    row.cells = std::move(cells);
    row.actions = std::move(actions);
    return row;
}
