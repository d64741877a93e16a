/*
 * Starts and stops song previews for the screens that derive from CoreSongLibrary. The three
 * preview handlers share one path: build a PreviewKey, stop and return if that key is playing,
 * otherwise create the preview if the SongPreviewManager holds none under the key, then play it. A
 * repeated tap therefore reuses what an earlier one created. Leaving goes through ForceClose,
 * which ends the preview as well.
 */
#include "game/library/core_song_library.h"

#include "game/analytics/analytics_manager.h"
#include "game/library/packs/song_item.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/library/song_template_data.h"
#include "game/library/songs/user_song_data.h"
#include "game/music/catalogue/song_data_manager.h"

COMPONENT(CoreSongLibrary, Component, OnButtonExit)

namespace {
SongPreviewManager& Previews() { return *SongPreviewManager::Instance(); }

// A catalogue pack is taken as present, but a backend pack may be gone, and then nothing is
// created under the key.
void CreatePreview(const SongPackFacts& pack) {
    if (!pack.isFromBackend) return Previews().CreateSongPack(*NotNone(SongDataManager::Instance()->GetSongPack(pack.songId)));
    if (const auto* song = ServerCustomSongPackManager::Instance()->GetSongPack(pack.songId))
        Previews().CreateCustomSongPack(*song);
}
}  // namespace

void CoreSongLibrary::OnPreviewSongPack(const SongItem& item) {
    const PreviewKey key = PreviewKey::SongPack(item.SongId());
    // The key is made from the id alone, so the mode goes beside it to tell the plain entry of a
    // pack from the extreme one.
    if (StopIfPlaying(key, item.SongMode())) return;
    // Reported for a start only, as a tap that stops the preview has returned by now.
    item.Report(&AnalyticsManager::SendPreviewButtonEvent);
    if (!Previews().Contains(key)) CreatePreview(item.Pack());
    Previews().Play(key, item.SongMode());
}

void CoreSongLibrary::OnPreviewMySong(const UserSongData& song) {
    const PreviewKey key = PreviewKey::MySong(song.uniqueId);
    if (StopIfPlaying(key)) return;
    if (!Previews().Contains(key)) Previews().CreateMySong(song);
    Previews().Play(key);
}

void CoreSongLibrary::OnPreviewSongTemplate(const SongTemplateData& templateData) {
    const PreviewKey key = PreviewKey::SongTemplate(templateData.serverPath);
    if (StopIfPlaying(key)) return;
    if (!Previews().Contains(key)) Previews().CreateSongTemplate(templateData);
    Previews().Play(key);
}

bool CoreSongLibrary::StopIfPlaying(const PreviewKey& key, ESongMode mode) {
    if (!Previews().IsPlaying(key, mode)) return false;
    StopPreview();
    return true;
}

void CoreSongLibrary::StopPreview() {
    if (IsSongPreview()) Previews().StopPreview();
}

bool CoreSongLibrary::IsSongPreview() const { return Previews().IsPlaying(); }

void CoreSongLibrary::ForceClose() {
    // Comes first, so that it can't end the exit routine begun below.
    StopRoutines();
    CommitButtonExit();
}

Routine CoreSongLibrary::CommitButtonExit() {
    StopPreview();
    co_await Frame();
}
