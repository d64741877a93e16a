/*
 * Presents a completed song by name and badge. ShowPopUp reads the song from GameController, fills
 * the card, opens it with a sound and clears the request flag. The player's own songs, the
 * tutorial and catalogue songs each get their name from a different place, and the badge joins a
 * difficulty with a number of medal stars.
 */
#include "game/puzzle/cards/map_song_complete_pop_up.h"

#include "engine/interface/text.h"
#include "game/core/context/game_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/sound_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/song_badge_controller.h"
#include "game/ui/popups/base_pop_up.h"
#include "game/world/map/map_return_manager.h"

COMPONENT(MapSongCompletePopUp, PopUpController, textTutorialMapComplete, textSongName, songBadgeScript)

namespace {
// The badge shows the difficulty just played, except for a new custom pack outside custom game
// mode, which brings its own. Max stands for a pack without one and falls back to the played
// difficulty.
ESongDifficulty DifficultyOf(int songPackId) {
    const ESongDifficulty played = GameController::Instance()->mapSongDifficulty;
    if (SongDataManager::IsCustomGameMode() || !SongDataManager::IsNewCustomSongPack(songPackId)) return played;
    const ESongDifficulty own = SongDataManager::Instance()->GetSongPackDifficultyFromVisualInfo(songPackId);
    return own == ESongDifficulty::Max ? played : own;
}
}  // namespace

void MapSongCompletePopUp::ShowPopUp() {
    GameController& game = *GameController::Instance();
    textSongName->SetText(SongName());
    InitMedals(game.currentSongPackID);
    Open();
    SoundManager::Instance()->PlaySoundPlayerLevelUp();
    // Taken back once the card is open, so that the same completion isn't announced again.
    game.showSongCompletePopUp = false;
}

std::string MapSongCompletePopUp::SongName() const {
    const GameController& game = *GameController::Instance();
    // Asked first, as a player's own song has its name in GameController and not in the catalogue.
    if (SongDataManager::IsCurrentlyMySongPack()) return game.currentMySongName;
    if (game.currentSongPackID == SongData::TutorialSongId) return textTutorialMapComplete;
    return SongDataManager::Instance()->GetSongPackName(game.currentSongPackID);
}

void MapSongCompletePopUp::InitMedals(int songPackId) {
    const GameController& game = *GameController::Instance();
    // An own song's stars depend on its id and number of levels. Other songs are looked up by the
    // difficulty and mode played, even where the badge shows the pack's own difficulty.
    const int medalStars =
        SongDataManager::IsCurrentlyMySongPack()
            ? SongDataManager::GetMySongMedalStarsWithId(game.currentMySondID, game.currentMySongLevelCount)
            : SongDataManager::Instance()->GetSongMedalStars(songPackId, game.mapSongDifficulty, game.mapSongMode);
    songBadgeScript->Init(DifficultyOf(songPackId), medalStars);
}

void MapSongCompletePopUp::OnExit() {
    // An exit during a fade is dropped, so one closing can't start on top of another.
    if (IsFading()) return;
    const auto queue = MapReturnManager::Instance();
    // Has to come before Close to count for this closing. Away from the map, or where the queue
    // doesn't allow it, the setting stays as it was until OnClosed turns it on again.
    if (queue && SceneLauncher::IsMap() && queue->IsFadeInAllowed()) SetUseFader(true);
    Close();
}
