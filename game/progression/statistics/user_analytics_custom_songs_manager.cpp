#include "game/progression/statistics/user_analytics_custom_songs_manager.h"

#include "engine/data/numbers.h"
#include "engine/data/preferences.h"
#include "game/backend/server_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/json_utils.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/statistics/server_player_statistics.h"
#include "game/puzzle/engine/level/puzzle_controller.h"

COMPONENT(UserAnalyticsCustomSongsManager, Component)

namespace {
using Puzzle = AnalyticsCustomSongPuzzleData;

constexpr std::string_view BehindKey = "AnalyticsCustomSongsBehind";  // "true": the statistics lack a result

SaveManager& Save() { return *SaveManager::Instance(); }
bool IsConnected() { return ServerManager::Instance()->IsValidConnection(); }
}  // namespace

void UserAnalyticsCustomSongsManager::UpdateCurrentPuzzleData(EPuzzleResult result) {
    const auto level = PuzzleController::Instance();
    if (!level || SongDataManager::IsCustomGameMode()) return;
    const GameController& game = *GameController::Instance();
    SetCustomSongPuzzleData({.mapSongId = Join(SongDataManager::GetSongPackIdByDifficulty(game.currentSongPackID)),
                             .levelNumber = Join(game.currentLevelNumber),
                             .puzzleNumber = Join(level->CurrentPuzzle() + 1),
                             .mistakes = Join(game.currentMistakes),
                             .isPillars = level->IsPillarPuzzle() ? "True" : "False",
                             .theme = Join(Enum::Name(game.currentLevelType)),
                             .result = Join(Enum::Name(result))});
}

void UserAnalyticsCustomSongsManager::SetCustomSongPuzzleData(const Puzzle& puzzle) {
    const std::string key = Join(Puzzle::SaveKeyPrefix, puzzle.mapSongId);
    Puzzle::List list = Puzzle::ReadList(Save().FetchData(key), key).value_or(Puzzle::List());
    if (!Puzzle::Unite(list, {puzzle})) return;
    const std::string json = JsonUtils::ToJson(list);
    Save().SaveData(key, json);
    m_Pushing = PushCustomSongPuzzleData(puzzle.MapSongId(), json);
}

Routine UserAnalyticsCustomSongsManager::PushCustomSongPuzzleData(int mapSongId, std::string json) {
    ServerPlayerStatistics& statistics = *ServerPlayerStatistics::Instance();
    while (statistics.IsBusy()) co_await ServiceStep();
    if (!IsConnected()) Save().SaveData(BehindKey, "true");
    statistics.PushCustomSongPuzzlesData(mapSongId, json);
}

void UserAnalyticsCustomSongsManager::PushPlayerCustomSongsPuzzleData() {
    if (!IsConnected() || Save().FetchData(BehindKey) != "true") return;
    for (const auto& [key, unused] : Preferences::WithPrefix(Puzzle::SaveKeyPrefix)) {
        const auto mapSongId = Numbers::ParseInt(std::string_view(key).substr(Puzzle::SaveKeyPrefix.size()));
        if (mapSongId) ServerPlayerStatistics::Instance()->PushCustomSongPuzzlesData(*mapSongId, Save().FetchData(key));
    }
    Save().SaveData(BehindKey, "false");
}
