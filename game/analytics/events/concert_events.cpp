/*
 * Gathers the context of concert and keyboard events from the game's singletons and picks the row
 * they are sent under. SendStage decides whether a concert event carries details, and SendKeyboard
 * describes song, scale and key for a key press or a keyboard button.
 */
#include "game/analytics/events/concert_events.h"

#include "game/analytics/events/song_events.h"
#include "game/core/context/game_controller.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/practice/practice_mode_manager.h"

void ConcertEvents::SendPerformanceNpcEvent(EPerformanceMode mode, Text instrument, bool isMuted) {
    SendStage("PerformanceNpcTap", mode, instrument, isMuted ? "Mute" : "Unmute");
}

void ConcertEvents::SendStage(Text name, EPerformanceMode mode, AnalyticsValue instrument, AnalyticsValue isMuted) {
    const bool isSongPack = GameController::Instance()->currentSongPackID != -1;
    // Without a pack (id -1), or with the player's own songs, only the bare name goes out; mode,
    // instrument and mute are dropped.
    if (!isSongPack || SongDataManager::Instance()->IsCurrentlyMySongPack()) return SendName(name);
    SendAs(std::string(name), "Performance_", {{"PerformanceMode", mode}, {"Instrument", instrument}, {"IsMuted", isMuted}});
}

void ConcertEvents::SendKeyboard(Text screen, Text action, AnalyticsValue note, AnalyticsValue isKeyEnabled) {
    const GameController& game = *GameController::Instance();
    const auto practice = PracticeModeManager::Instance();
    const bool isPractice = SongDataManager::Instance()->IsCurrentlyPracticeMode();
    AnalyticsValue song = SongEvents::GetRealSongPackId(game.currentSongPackID);
    // The order matters: practice overrides the own song's name, which overrides the pack id.
    if (SongDataManager::Instance()->IsCurrentlyMySongPack()) song = game.currentMySongName;
    if (isPractice) song = "Practice";
    // Practice changes the row but not the name: opening the concert's piano keyboard then sends
    // ConcertPianoKeyboardOpen under PracticeKeyboard_.
    SendAs(Join(screen, action), Join(isPractice ? "Practice" : screen, "Keyboard_"),
           {{"Instrument", game.currentPuzzleInstrument},
            {"SongID", song},
            {"Scale", practice->GetScaleDescription()},
            {"Key", practice->GetKeyDescription()},
            {"Note", note},
            {"IsKeyEnabled", isKeyEnabled}});
}
