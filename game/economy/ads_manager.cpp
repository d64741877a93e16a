/*
 * Asks the service for a rewarded video in a routine, then tells the song item which way it went.
 */
#include "game/economy/ads_manager.h"

#include "game/library/packs/song_item.h"

COMPONENT(AdsManager, Component, placementIdSkippable, placementIdRewarded, isAdConfirmationAndroid, isAdSkipAndroid, freeSongIds)

bool AdsManager::IsFreeSong(int songId) const { return std::ranges::find(freeSongIds, songId) != freeSongIds.end(); }

void AdsManager::ShowRewardedVideo(SongItem& caller) {
    // A request still waiting ends here, and its song item gets no answer.
    StopRoutines();
    Show(&caller);
}

Routine AdsManager::Show(Ref<SongItem> song) {
    co_await ServiceStep();
    // Calling an empty std::function would throw, so it is tested first; having none counts as not
    // watched.
    const bool isWatched = service && service(IsAdSkip() ? placementIdSkippable : placementIdRewarded);
    // The item may have gone during the wait.
    if (!song) co_return;
    if (isWatched) {
        song->BackFromSongSelectedSuccessVideo();
    } else {
        song->BackFromSongSelectedFailedVideo();
    }
}
