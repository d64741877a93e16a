// The last step of the start-up: with every manager loaded, the player's identity and records are completed.

#include "game/backend/account/server_player_social_stats_manager.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/startup/loading_step.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/outreach/rate_app_pop_up.h"
#include "game/progression/statistics/server_player_statistics.h"

namespace {
void PublishPlayerName() {
    // The name goes to two records, the social stats and the statistics, and both are brought up
    // to date together.
    ServerPlayerSocialStatsManager::Instance()->SaveOwnName();
    ServerPlayerStatistics::Instance()->PushPlayerName();
}

void RunFinalSteps() {
    SaveManager& save = *SaveManager::Instance();
    ServerManager& server = *ServerManager::Instance();
    save.SetUserFirstPlayTimestamp();
    // Without a connection only the name is held back; the steps below run all the same.
    if (server.IsValidConnection()) PublishPlayerName();
    save.ValidatePlayerLevel();
    // The id has to exist before the next line sends it.
    save.GenerateDeviceID();
    save.SendMyDeviceIdToServer();
    SequencerManager::Instance()->CreateDefaultData();
    // These two may be missing and are then passed over, while the managers above are used without
    // a check and must be there.
    if (const auto rating = RateAppPopUp::Instance()) rating->Init();
    if (const auto instruments = InstrumentManager::Instance()) instruments->ReceiveAllInstruments();
}

const LoadingStepRow finalSteps({.state = ELoadingState::FinalSteps, .start = RunFinalSteps, .order = -1});
}  // namespace
