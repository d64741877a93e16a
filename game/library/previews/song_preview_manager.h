#pragma once

#include <map>
#include <span>

#include "engine/objects/component.h"
#include "game/music/song/sequencer_song.h"

class SongData;
class SongPreviewController;
struct CustomSongPackData;
struct SongTemplateData;
struct UserSongData;

// Which preview is meant. Packs of the catalogue and of the backend are one kind, and so are own and published songs.
struct PreviewKey {
    enum class EKind { SongPack, MySong, SongTemplate, MusicCollaboration };

    EKind kind = EKind::SongPack;
    std::string id = {};

    static PreviewKey SongPack(int songId) { return {EKind::SongPack, std::to_string(songId)}; }
    static PreviewKey MySong(std::string uniqueId) { return {EKind::MySong, std::move(uniqueId)}; }
    static PreviewKey SongTemplate(std::string serverPath) { return {EKind::SongTemplate, std::move(serverPath)}; }
    static PreviewKey MusicCollaboration(int index) { return {EKind::MusicCollaboration, std::to_string(index)}; }

    auto operator<=>(const PreviewKey&) const = default;
};

// Four lists of one length: in level[k], puzzle[k] is cut from track[k] of the pack's song, at bar[k].
struct CustomSongPuzzleBackgroundTrackData {
    std::string songName;
    int songId = 0;
    std::vector<int> level, puzzle, track, bar;
};

// Lets the player hear a song before choosing it: one at a time, and in place of the music. A preview is built once and kept.
class SongPreviewManager : public SingletonComponent<SongPreviewManager> {
public:
    std::vector<CustomSongPuzzleBackgroundTrackData> customSongPuzzleBackgroundTrackData;

    // ---- Building. Each takes the place of one with the same key, and leaves the current scale as it is.
    void CreateSongPack(const SongData& songData);
    void CreateCustomSongPack(const CustomSongPackData& pack);
    void CreateMySong(const UserSongData& song);  // also a published one
    void CreateMySong(std::string_view mySongName);
    void CreateSongTemplate(const SongTemplateData& templateData);
    int GetFreeMusicCollaborationIndex() { return m_FreeMusicCollaborationIndex++; }
    void CreateMusicCollaborationPreview(int index, const SequencerSong& song);  // not of a song without notes
    bool Contains(const PreviewKey& key) const { return m_Previews.contains(key); }
    void Remove(const PreviewKey& key);
    void RemoveMySongWithName(std::string_view mySongName);

    // ---- Building ahead, a few in each step
    void CreateMySongs();                           // and then the templates
    bool IsLoading() const { return m_IsLoading; }  // own songs

    // ---- Playing. No touch is taken while anything fades.
    void Play(const PreviewKey& key, ESongMode mode = ESongMode::Default);  // from its start, once all else is silent
    void StopPreview(bool isEnableGameMusic = true);
    bool IsPlaying() const { return m_Current.has_value(); }  // or about to
    bool IsPlaying(const PreviewKey& key, ESongMode mode = ESongMode::Default) const;
    bool IsPreviewReady() const;  // none plays or fades

    // ---- The song that is played as puzzles; it is dropped in the hub
    void CreatePuzzleSongTracks(std::span<SequencerTrackData* const> tracks);  // copies them; without any it keeps what it has
    std::vector<const SequencerTrackData*> PuzzleSongTracks() const;
    void RemovePuzzleSongTracks() { m_PuzzleSongTracks.clear(); }
    // Which tracks of a catalogue song accompany a level, and from which bar (-1: none) a puzzle; all count from 1.
    std::vector<int> GetOldCustomSongBackgroundTrackValues(int songId, int levelNumber) const;
    int GetOldCustomSongBackgroundTrackBar(int songId, int levelNumber, int puzzleNumber) const;

protected:
    void OnCreate() override;

private:
    SongPreviewController& NewPreview(const PreviewKey& key);
    void CreateFromSong(const PreviewKey& key, const SequencerSong& song);
    Routine LoadAhead();
    template <class Song>
    Routine InBatches(std::span<const Song> (*songs)(), void (SongPreviewManager::*create)(const Song&));

    void Stop();
    Routine StartWhenSilent();
    Routine BlockDuringFade();
    void Silence();
    const CustomSongPuzzleBackgroundTrackData* BackgroundTracksOf(int songId) const;

    std::map<PreviewKey, Ref<SongPreviewController>> m_Previews;
    std::optional<PreviewKey> m_Current;  // from the request to the stop
    ESongMode m_CurrentSongMode = ESongMode::Default;
    RoutineHandle m_Change, m_Loading;
    std::vector<SequencerTrackData> m_PuzzleSongTracks;
    int m_FreeMusicCollaborationIndex = 0;
    bool m_IsLoading = false;
};
