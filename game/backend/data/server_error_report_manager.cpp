#include "game/backend/data/server_error_report_manager.h"

#include "engine/device/device.h"
#include "game/backend/server_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/startup/loading_step.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/songs/user_song_manager.h"

COMPONENT(ServerErrorReportManager, ServerDatabaseActionManager)

namespace {
const LoadingStepRow init({.state = ELoadingState::DatabaseErrorReport,
                           .start = [] { ServerErrorReportManager::Instance()->Init(); }});

const ReconnectionRow reconnection({.turn = EReconnection::ErrorReport,
                                    .refresh = [] { ServerErrorReportManager::Instance()->Init(); },
                                    .needsSignIn = true});
}  // namespace

void ServerErrorReportManager::SendErrorReportMySongCreatePuzzles(std::string_view mySongId, bool isPublishedSong,
                                                                  const std::string& errorMessage) {
    const std::string ticks = Join(Clock::UtcNow().ticks);
    StoreChanges report{{"errorMessage", errorMessage},
                        {"timestamp", ticks},
                        {"userId", ServerManager::Instance()->GetUserId()},
                        {"userName", UserSongManager::Instance()->FindPlayerArtistName()},
                        {"platform", Device::PlatformName()},
                        {"device", Device::Model()}};
    const UserSongData* song = isPublishedSong ? ServerPublishedSongsManager::Instance()->GetPublishedSongData(mySongId)
                                               : UserSongManager::Instance()->GetMySongDataWithId(mySongId);
    if (song) {
        report["isPublishedSong"] = isPublishedSong ? "True" : "False";
        report["songMainData"] = song->jsonMainData;
        report["songTracksData"] = song->jsonTracksData;
    }
    PushData(m_MainDatabaseRef, Join("mySong/createPuzzles/", ticks), std::move(report));
}
