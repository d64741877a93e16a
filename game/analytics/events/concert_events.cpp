#include "game/analytics/events/concert_events.h"

#include "game/analytics/events/song_events.h"
#include "game/core/context/game_controller.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/practice/practice_mode_manager.h"

void ConcertEvents::SendPerformanceNpcEvent(int songId, ESongDifficulty difficulty, ESongMode mode, EPerformanceMode performance,
                                            Text instrument, bool isMuted) {
    SendStage("PerformanceNpcTap", {songId, difficulty, mode, performance}, instrument, isMuted ? "Mute" : "Unmute");
}

void ConcertEvents::SendStage(Text name, const Stage& stage, AnalyticsValue instrument, AnalyticsValue isMuted) {
    if (stage.songId == -1 || SongDataManager::Instance()->IsCurrentlyMySongPack()) return SendName(name);
    SendAs(std::string(name), "Performance_",
           {{"SongID", SongEvents::GetRealSongPackId(stage.songId, stage.difficulty, stage.mode)},
            {"PerformanceMode", stage.performance},
            {"Instrument", instrument},
            {"IsMuted", isMuted}});
}

void ConcertEvents::SendKeyboard(Text screen, Text action, AnalyticsValue note, AnalyticsValue isKeyEnabled) {
    const GameController& game = *GameController::Instance();
    const auto practice = PracticeModeManager::Instance();
    const bool isPractice = SongDataManager::Instance()->IsCurrentlyPracticeMode();
    AnalyticsValue song = SongEvents::GetRealSongPackId(game.currentSongPackID);
    if (SongDataManager::Instance()->IsCurrentlyMySongPack()) song = game.currentMySongName;
    if (isPractice) song = "Practice";
    SendAs(Join(screen, action), Join(isPractice ? "Practice" : screen, "Keyboard_"),
           {{"Instrument", game.currentPuzzleInstrument},
            {"SongID", song},
            {"Scale", practice->GetScaleDescription()},
            {"Key", practice->GetKeyDescription()},
            {"Note", note},
            {"IsKeyEnabled", isKeyEnabled}});
}
