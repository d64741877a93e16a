/*
 * Counts completed levels and practice runs for missions made of a theme, a scale type and a key,
 * with a count for each difficulty. Play goes through Count, which changes the saved list at once
 * and keeps the missions to be shown in m_Increases. Init starts Rebuild where some history hasn't
 * been counted yet; that gathers a separate tally over several frames and unites it with the saved
 * list. Both ways share AddScaleKeyMissionData, which holds the limit on repeats.
 */
#include "game/progression/missions/player_mission_manager.h"

#include "game/backend/server_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/json_utils.h"
#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/progression/played_packs.h"
#include "game/progression/trophies/trophy_road_manager.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"

COMPONENT(PlayerMissionManager, Component, missionDifficultyRepeatScaleKey)

namespace {
using Mission = PlayerMissionScaleKeyData;

// Each is "false" once that history has been counted.
constexpr std::string_view KEY_PLAYER_MISSION_SCALEKEY_ADD_CUSTOMSONGS = "PlayerMissionScaleKeyAddCustomSongs";
constexpr std::string_view KEY_PLAYER_MISSION_SCALEKEY_ADD_PUBLISHEDSONGS = "PlayerMissionScaleKeyAddPublishedSongs";
constexpr std::string_view KEY_PLAYER_MISSION_SCALEKEY_ADD_PRACTICERUNS = "PlayerMissionScaleKeyAddPracticeRuns";

const LoadingStepRow load({.state = ELoadingState::PlayerMissions,
                           .start = [] { PlayerMissionManager::Instance()->Init(); },
                           .isBusy = [] { return !PlayerMissionManager::Instance()->IsReady(); }});

SaveManager& Save() { return *SaveManager::Instance(); }
bool AreMissionsOn() { return Tuner::Instance()->enablePlayerMissions; }
// Whatever else is stored, and nothing at all too, means that it is still to be counted.
bool IsCounted(std::string_view key) { return Save().FetchData(key) == "false"; }
bool ArePacksLoaded() { return !CatalogueSources::Get().backendPacks().empty(); }

bool ArePublishedSongsRead() {
    // Both are needed: a list that hasn't arrived yet would look like a player without published
    // songs, and be marked as counted.
    return ServerManager::Instance()->IsValidConnection() && ServerPublishedSongsManager::Instance()->IsDatabaseResultsDone();
}

bool IsHistoryToCount() {
    const std::string stored = Save().FetchData(Mission::SaveKey);
    // A stored list that can't be read is built anew, whatever the marks say. An empty entry isn't
    // damage and leaves the decision to them.
    if (!stored.empty() && !Mission::ReadList(stored, Mission::SaveKey)) return true;
    // Practice runs wait for no other source. The other two count only when theirs is there, or
    // each Init would start a rebuild that can't mark them.
    return !IsCounted(KEY_PLAYER_MISSION_SCALEKEY_ADD_PRACTICERUNS) ||
           (!IsCounted(KEY_PLAYER_MISSION_SCALEKEY_ADD_CUSTOMSONGS) && ArePacksLoaded()) ||
           (!IsCounted(KEY_PLAYER_MISSION_SCALEKEY_ADD_PUBLISHEDSONGS) && ArePublishedSongsRead());
}

// Cutting songs into levels takes whole frames, which a song that is played can't spare.
bool IsSongInUse() {
    return SceneLauncher::IsMap() || SceneLauncher::IsPuzzle() || SceneLauncher::IsConcert() || SceneLauncher::IsSequencer();
}

std::vector<ELevelType> ThemesOfLevel(int songId, int level) {
    return PuzzleSongAnalyzeManager::GetPlayerMissionThemes(SongDataManager::Instance()->GetSongLevelPuzzles(songId, level));
}

const ReconnectionRow readMissions({.turn = EReconnection::Missions,
                                    .refresh = [] { PlayerMissionManager::Instance()->Init(); },
                                    .needsSignIn = true});
const ReconnectionRow awaitMissions({.turn = EReconnection::MissionsReady,
                                     .isBusy = [] { return !PlayerMissionManager::Instance()->IsReady(); }});
}  // namespace

void PlayerMissionManager::Init() {
    // Nothing half done is left behind, because Rebuild saves only at its end; the next one starts
    // with an empty tally.
    m_Rebuilding.Stop();
    // While a song is in use the count is put off until a later Init.
    if (AreMissionsOn() && !IsSongInUse() && IsHistoryToCount()) m_Rebuilding = Rebuild();
}

PlayerMissionManager::Missions PlayerMissionManager::ScaleKeyMissions() const {
    if (!AreMissionsOn()) return {};
    // Read from the save at each call, so the caller gets a list of its own. Changes to it last
    // only if they go through SaveScaleKeyMissionData.
    return Mission::ReadList(Save().FetchData(Mission::SaveKey), Mission::SaveKey).value_or(Missions());
}

int PlayerMissionManager::GetCurrentMissionCount(ELevelType theme, ESongDifficulty difficulty, ScaleType scaleType,
                                                 Note scaleKey) const {
    for (Mission& mission : ScaleKeyMissions()) {
        const int* count = mission.Completions(difficulty);
        if (count && mission.IsSameMission(Mission::Of(theme, scaleType, scaleKey))) return *count;
    }
    // Tells a mission or difficulty that isn't there from one with a count of 0.
    return -1;
}

// ---- As it is played

void PlayerMissionManager::AddCurrentPracticeRun() {
    const PracticeModeManager& run = *PracticeModeManager::Instance();
    Count({run.CurrentGameType()}, run.CurrentScaleType(), run.CurrentScaleKey(), run.CurrentDifficulty());
}

void PlayerMissionManager::PrepareNextRun() const {
    PracticeModeManager& run = *PracticeModeManager::Instance();
    const Mission played = Mission::Of(run.CurrentGameType(), run.CurrentScaleType(), run.CurrentScaleKey());
    // The difficulty just played stays if the mission isn't found or is mastered, as Max isn't a
    // stage to play. Otherwise the mission's own stage replaces it. The saved list is read, so a
    // run counted beforehand has already moved that stage on.
    ESongDifficulty stage = run.CurrentDifficulty();
    for (const Mission& mission : ScaleKeyMissions()) {
        const bool isMastered = mission.GetCurrentMissionDifficulty() == ESongDifficulty::Max;
        if (mission.IsSameMission(played) && !isMastered) stage = mission.GetCurrentMissionDifficulty();
    }
    run.SetRandomThemeRun(run.CurrentGameType(), stage, run.CurrentScaleType(), run.CurrentScaleKey());
}

void PlayerMissionManager::AddCurrentCustomSongPackLevel() {
    const GameController& game = *GameController::Instance();
    const NoteManager& notes = *NoteManager::Instance();
    std::vector<ELevelType> themes;
    // The player's own songs take their themes from the analyzer, catalogue songs from their
    // puzzles. In practice mode the list stays empty, and Count still runs, which clears the
    // increases of the level before.
    if (SongDataManager::IsCurrentlyMySongPack() || game.isNewCustomSongPack) {
        themes = MySongAnalyzeManager::Instance()->GetPlayerMissionThemes(game.currentLevelNumber);
    } else if (!SongDataManager::IsCurrentlyPracticeMode()) {
        themes = ThemesOfLevel(game.currentSongPackID, game.currentLevelNumber);
    }
    Count(themes, notes.GetCurrentScaleType(), notes.GetCurrentScaleKey(), SongDataManager::GetCurrentSongDifficulty());
}

void PlayerMissionManager::Count(const std::vector<ELevelType>& themes, ScaleType scaleType, Note scaleKey,
                                 ESongDifficulty difficulty) {
    // Cleared before the switch is looked at, so old increases don't remain when missions are off.
    m_Increases.clear();
    if (!AreMissionsOn()) return;
    Missions list = ScaleKeyMissions();
    for (const ELevelType theme : themes) {
        const Mission played = Mission::Of(theme, scaleType, scaleKey);
        if (!played.IsListed()) continue;
        // Copied at once: the pointer leads into the list, and adding a mission for the next theme
        // may move its elements.
        if (const Mission* advanced = AddScaleKeyMissionData(list, played, difficulty)) m_Increases.push_back(*advanced);
    }
    SaveScaleKeyMissionData(list);
}

// Adds one completion, and creates the mission if the list lacks it. The result is the mission
// only where it was played at its current stage; null can also mean that the completion counted at
// another difficulty.
const Mission* PlayerMissionManager::AddScaleKeyMissionData(Missions& list, Mission played, ESongDifficulty difficulty) {
    if (!played.IsValid()) return nullptr;
    auto mission = std::ranges::find_if(list, [&](const Mission& other) { return other.IsSameMission(played); });
    if (mission == list.end()) mission = list.insert(mission, played);

    // Taken before the count rises, because this completion may end the stage. Read afterwards, it
    // would differ from the difficulty just when a checkpoint is reached, and that mission would
    // go unreported.
    const ESongDifficulty stage = mission->GetCurrentMissionDifficulty();
    int* count = mission->Completions(difficulty);
    // A full count stays at the limit: with a limit of 3, a fourth completion changes nothing.
    if (!count || *count >= missionDifficultyRepeatScaleKey) return nullptr;
    // True only for the completion that fills Hard, such as from 2 to 3 with a limit of 3. A tally
    // starts from nothing and comes through here too, so the road can be told again of a mission
    // filled earlier.
    if (++*count == missionDifficultyRepeatScaleKey && difficulty == ESongDifficulty::Hard) {
        TrophyRoadManager::Instance()->SetPlayerMissionScaleKey(*mission);
    }
    return stage == difficulty ? &*mission : nullptr;
}

void PlayerMissionManager::SaveScaleKeyMissionData(const Missions& list) {
    Save().SaveData(Mission::SaveKey, JsonUtils::ToJson(list));
}

// ---- From the history

// It only ever raises a count: the history doesn't tell of songs that are no longer published, or not loaded now.
Routine PlayerMissionManager::Rebuild() {
    // Noted before the first wait. A source that arrives during the count may have been missed,
    // and must not be marked as counted.
    const bool hasPacks = ArePacksLoaded(), hasPublishedSongs = ArePublishedSongsRead();
    Missions tally;
    // Runs even without the backend's packs, since other played packs can be counted; only the
    // mark below depends on them.
    co_await AddScaleKeyCustomSongMissions(&tally);
    if (hasPublishedSongs) co_await AddScaleKeyPublishedSongMissions(&tally);
    PopulateScaleKeyPracticeMissions(tally);

    // Read after all the waits, with none from here to the saving, so that completions made during
    // the rebuild aren't overwritten.
    Missions list = ScaleKeyMissions();
    Mission::Unite(list, tally);
    SaveScaleKeyMissionData(list);
    // The marks follow the list: a rebuild stopped earlier leaves them unset, and the next Init
    // does the work again.
    Save().SaveData(KEY_PLAYER_MISSION_SCALEKEY_ADD_PRACTICERUNS, "false");
    if (hasPacks) Save().SaveData(KEY_PLAYER_MISSION_SCALEKEY_ADD_CUSTOMSONGS, "false");
    if (hasPublishedSongs) Save().SaveData(KEY_PLAYER_MISSION_SCALEKEY_ADD_PUBLISHEDSONGS, "false");
}

Routine PlayerMissionManager::AddScaleKeyCustomSongMissions(Missions* tally) {
    const std::vector<PlayedPack> packs = PlayedPack::All();
    for (const PlayedPack& played : packs) {
        const SongPackFacts& pack = played.pack;
        const int levels = played.LevelsInARow();
        if (levels == 0) continue;
        ESongDifficulty difficulty = CatalogueSources::Get().backendPackDifficulty(pack.songId);
        // Max here means that the backend gives no difficulty, so the pack's own is used.
        if (difficulty == ESongDifficulty::Max) difficulty = pack.difficulty;
        if (pack.isFromBackend) {
            AddGeneratedLevels(*tally, ServerCustomSongPackManager::Instance()->GetSongPack(pack.songId), levels, difficulty);
            // Waits after each generated pack, to spread the cutting over several frames.
            co_await ServiceStep();
            continue;
        }
        // Levels are numbered from 1, and only the unbroken row from the start counts.
        for (int level = 1; level <= levels; ++level) {
            for (const ELevelType theme : ThemesOfLevel(pack.songId, level)) {
                AddScaleKeyMissionData(*tally, Mission::Of(theme, pack.scaleType, pack.scaleKey), difficulty);
            }
        }
    }
}

Routine PlayerMissionManager::AddScaleKeyPublishedSongMissions(Missions* tally) {
    // The ids are copied first, because the published songs may change during the waits below.
    // Each song is then looked up anew by its id.
    std::vector<std::string> ids;
    for (const UserSongData& song : ServerPublishedSongsManager::Instance()->PublishedSongs()) ids.push_back(song.uniqueId);
    for (const std::string& id : ids) {
        // Counts up to the first level without stars: 3, 2, 0, 1 gives 2 levels.
        int levels = 0;
        while (Save().GetMyNewSongLevelStars(id, levels + 1) > 0) ++levels;
        if (levels == 0) continue;
        // Levels of published songs are entered at Easy throughout.
        AddGeneratedLevels(*tally, MySongAnalyzeManager::FindSong(id), levels, ESongDifficulty::Easy);
        co_await ServiceStep();
    }
}

// Without a run of the generator: the player may be opening a song meanwhile.
void PlayerMissionManager::AddGeneratedLevels(Missions& tally, const SequencerSong* song, int levelsCompleted,
                                              ESongDifficulty difficulty) {
    // A song that is no longer found adds nothing, and the rebuild goes on with the next.
    if (!song) return;
    const SequencerMainData& main = song->songMainData;
    for (int level = 0; const auto& themes : MySongAnalyzeManager::Instance()->FindPlayerMissionThemes(*song)) {
        // With 2 levels completed, the themes of the first two are added and the third ends the
        // loop.
        if (++level > levelsCompleted) return;
        for (const ELevelType theme : themes) {
            AddScaleKeyMissionData(tally, Mission::Of(theme, main.scaleType, main.scaleKey), difficulty);
        }
    }
}

// Goes through the whole stored history of runs. Repeats beyond the limit are turned away by
// AddScaleKeyMissionData, so a long history can't push a count past it.
void PlayerMissionManager::PopulateScaleKeyPracticeMissions(Missions& tally) {
    for (const PlayerPracticeRunData& run : PracticeModeManager::Instance()->GetPlayerPracticeRunData()) {
        if (!run.IsCompleted()) continue;
        AddScaleKeyMissionData(tally, Mission::Of(run.Theme(), run.ScaleType(), run.ScaleKey()), run.Difficulty());
    }
}
