/*
 * Records the result of the current puzzle in its song's list in the save, and sends that whole
 * list to the server statistics if it has changed. A failed push sets a saved flag. While that
 * flag is set, PushPlayerCustomSongsPuzzleData() sends the lists of all songs found, and its
 * answer sets or clears the flag. WhilePushing() lets a caller wait a short time for the answers.
 */
#include "game/progression/statistics/user_analytics_custom_songs_manager.h"

#include "engine/data/numbers.h"
#include "engine/data/preferences.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/saved.h"
#include "game/core/util/json_utils.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/statistics/server_player_statistics.h"
#include "game/puzzle/engine/level/puzzle_controller.h"

COMPONENT(UserAnalyticsCustomSongsManager, Component)

namespace {
using Puzzle = AnalyticsCustomSongPuzzleData;

constexpr float LongestWait = 1;  // seconds

SaveManager& Save() { return *SaveManager::Instance(); }
Saved IsBehind() { return Saved("AnalyticsCustomSongsBehind"); }
}  // namespace

void UserAnalyticsCustomSongsManager::UpdateCurrentPuzzleData(EPuzzleResult result) {
    const auto level = PuzzleController::Instance();
    if (!level || SongDataManager::IsCustomGameMode()) return;
    const GameController& game = *GameController::Instance();
    // Every field is stored as text, and the puzzle number counts from 1: CurrentPuzzle() of 0
    // becomes "1".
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
    // When the list already covers this result, neither the save nor the network is touched.
    if (!Puzzle::Unite(list, {puzzle})) return;
    const std::string json = JsonUtils::ToJson(list);
    // Saved before the push, so a failed push loses nothing and the list can be sent again later.
    Save().SaveData(key, json);
    ++m_Unanswered;
    const auto onAnswer = [this](const Answer& answer) {
        --m_Unanswered;
        // A success doesn't clear the flag here, because this push holds one song and another may
        // still be missing.
        if (!answer.IsDone()) NoteMissing();
    };
    ServerPlayerStatistics::Instance()->PushCustomSongPuzzlesData({{puzzle.MapSongId(), json}}, {*this, onAnswer});
}

void UserAnalyticsCustomSongsManager::NoteMissing() { IsBehind().Set(true); }

void UserAnalyticsCustomSongsManager::PushPlayerCustomSongsPuzzleData() {
    if (!IsBehind().Flag()) return;
    ServerPlayerStatistics::PuzzleTexts songs;
    for (const auto& [key, unused] : Preferences::WithPrefix(Puzzle::SaveKeyPrefix)) {
        // What follows the prefix is the song's id; a key with anything but a number there is
        // skipped.
        const auto mapSongId = Numbers::ParseInt(std::string_view(key).substr(Puzzle::SaveKeyPrefix.size()));
        if (mapSongId) songs[*mapSongId] = Save().FetchData(key);
    }
    if (songs.empty()) return;
    // This push carries the list of each song found, so a success may clear the flag; a failure
    // keeps it set for the next call.
    const auto onAnswer = [](const Answer& answer) { IsBehind().Set(!answer.IsDone()); };
    ServerPlayerStatistics::Instance()->PushCustomSongPuzzlesData(songs, {*this, onAnswer});
}

Routine UserAnalyticsCustomSongsManager::WhilePushing() {
    // The push of all songs doesn't raise m_Unanswered, so only IsBusy() can make the wait cover
    // it.
    const auto isBusy = [this] { return m_Unanswered > 0 || ServerPlayerStatistics::Instance()->IsBusy(); };
    const int64_t deadline = Time::RealUnits() + Time::ToUnits(LongestWait);
    while (isBusy() && Time::RealUnits() < deadline) co_await ServiceStep();
}
