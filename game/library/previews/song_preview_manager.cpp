/*
 * Plays one preview at a time in place of the game music, and keeps the tracks of the song played
 * as puzzles. Play and StopPreview first call Stop, which ends the running routine and fades out
 * the previews; then they store a new routine in m_Change. StartWhenSilent waits until music and
 * previews are silent, BlockDuringFade only for the length of a fade, and both keep touches
 * blocked meanwhile. A scene load goes through Silence, which waits for nothing.
 */
#include "game/library/previews/song_preview_manager.h"

#include "game/core/context/tuner.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/music_manager.h"
#include "game/library/previews/song_preview_controller.h"
#include "game/ui/popups/blockers.h"

RECORD(CustomSongPuzzleBackgroundTrackData, songName, songId, level, puzzle, track, bar)
COMPONENT(SongPreviewManager, Component, customSongPuzzleBackgroundTrackData)

namespace {
// The previews count down the same value in FadeOut, so music, tracks and touch block share one
// length.
float FadeSeconds() { return Tuner::Instance()->audioFadeDurationMin; }

void BlockTouches(bool isBlocked) {
    const auto blocker = BlockerMaskFront::Instance();
    if (!blocker) return;
    if (isBlocked) return blocker->Show();
    blocker->Hide();
}
}  // namespace

void SongPreviewManager::OnCreate() {
    SceneLauncher::OnStartLoading().Add(this, [this](ESceneType) { Silence(); });
    SceneLauncher::OnFinishLoading().Add(this, [this] {
        if (SceneLauncher::IsHub()) RemovePuzzleSongTracks();
    });
}

// ---- Playing

void SongPreviewManager::Play(const PreviewKey& key, ESongMode mode) {
    // An unknown key still ends what was playing, and by the default argument brings the game
    // music back.
    if (!Contains(key)) return StopPreview();
    Stop();
    m_Current = key;
    m_CurrentSongMode = mode;
    m_Change = StartWhenSilent();
}

Routine SongPreviewManager::StartWhenSilent() {
    BlockTouches(true);
    MusicManager& music = *MusicManager::Instance();
    if (music.IsMusicPlaying()) {
        music.MusicFadeOut(FadeSeconds());
        // Paused rather than ended, so that StopPreview can take it up again with FadeInFromPause.
        music.SetPauseAfterFadeOut(true);
    }
    // All previews have to be Idle first, since one that gets there later would switch off
    // instruments that the new one may share.
    do {
        co_await Frame();
    } while (music.IsMusicFading() || !IsPreviewReady());
    // Stop clears m_Current only after ending this routine, so there is a value here.
    m_Previews.at(m_Current.value())->Play();
    BlockTouches(false);
}

void SongPreviewManager::StopPreview(bool isEnableGameMusic) {
    Stop();
    MusicManager& music = *MusicManager::Instance();
    if (isEnableGameMusic && !music.IsMusicPlaying()) music.FadeInFromPause(FadeSeconds());
    m_Change = BlockDuringFade();
}

Routine SongPreviewManager::BlockDuringFade() {
    BlockTouches(true);
    co_await RealSeconds(FadeSeconds());
    BlockTouches(false);
}

void SongPreviewManager::Stop() {
    m_Change.Stop();
    m_Current.reset();
    for (const auto& [key, preview] : m_Previews) preview->Stop();
}

// A preview that went on would set the next screen's tempo and switch its instruments off.
void SongPreviewManager::Silence() {
    // Asked before Stop, which ends the routine that would have hidden the blocker.
    if (m_Change.IsRunning()) BlockTouches(false);
    Stop();
    for (const auto& [key, preview] : m_Previews) preview->SwitchState(SongPreviewController::EState::Idle);
}

bool SongPreviewManager::IsPlaying(const PreviewKey& key, ESongMode mode) const {
    return m_Current == key && m_CurrentSongMode == mode;
}

bool SongPreviewManager::IsPreviewReady() const {
    return std::ranges::all_of(m_Previews, [](const auto& entry) { return entry.second->IsReady(); });
}

// ---- The song that is played as puzzles

void SongPreviewManager::CreatePuzzleSongTracks(std::span<SequencerTrackData* const> tracks) {
    if (tracks.empty()) return;
    m_PuzzleSongTracks.clear();
    for (const SequencerTrackData* track : tracks) {
        if (track) m_PuzzleSongTracks.push_back(*track);
    }
}

// The pointers lead into m_PuzzleSongTracks and hold until it is next filled or cleared.
std::vector<const SequencerTrackData*> SongPreviewManager::PuzzleSongTracks() const {
    std::vector<const SequencerTrackData*> tracks;
    for (const SequencerTrackData& track : m_PuzzleSongTracks) tracks.push_back(&track);
    return tracks;
}

const CustomSongPuzzleBackgroundTrackData* SongPreviewManager::BackgroundTracksOf(int songId) const {
    const auto entry =
        std::ranges::find(customSongPuzzleBackgroundTrackData, songId, &CustomSongPuzzleBackgroundTrackData::songId);
    return entry == customSongPuzzleBackgroundTrackData.end() ? nullptr : &*entry;
}

// Those of the levels before, but for the one that this level is about.
std::vector<int> SongPreviewManager::GetOldCustomSongBackgroundTrackValues(int songId, int levelNumber) const {
    const CustomSongPuzzleBackgroundTrackData* song = BackgroundTracksOf(songId);
    if (!song) return {};
    const size_t own = std::ranges::find(song->level, levelNumber) - song->level.begin();
    // Tracks count from 1, so 0 rules none out when the level has no row. With levels 1, 2, 2, 3
    // and tracks 4, 2, 4, 2, level 3 has track 2 as its own, and the result is just 4.
    const int ownTrack = own < song->level.size() ? song->track.at(own) : 0;
    std::vector<int> tracks;
    for (size_t row = 0; row < song->level.size(); ++row) {
        const int track = song->track.at(row);
        if (song->level[row] < levelNumber && track != ownTrack && std::ranges::count(tracks, track) == 0)
            tracks.push_back(track);
    }
    return tracks;
}

int SongPreviewManager::GetOldCustomSongBackgroundTrackBar(int songId, int levelNumber, int puzzleNumber) const {
    const CustomSongPuzzleBackgroundTrackData* song = BackgroundTracksOf(songId);
    for (size_t row = 0; song && row < song->level.size(); ++row) {
        if (song->level[row] == levelNumber && song->puzzle.at(row) == puzzleNumber) return song->bar.at(row);
    }
    return -1;
}
