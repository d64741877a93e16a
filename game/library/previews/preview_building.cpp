// How the SongPreviewManager builds and drops previews.

#include "game/core/assets/garbage_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/library/custom_song_pack_data.h"
#include "game/library/previews/pack_tracks.h"
#include "game/library/previews/song_preview_controller.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/library/shared/server_song_template_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/theory/note_manager.h"

namespace {
using Tuning = SongPreviewController::Tuning;

constexpr size_t BatchSize = 6;  // previews in one step

// A table's rows are those of the current scale. That is only borrowed: a puzzle or another preview may be playing.
class BorrowedScale {
public:
    // The members below are initialised before this body runs, so they still record the old scale.
    // Activating the new one any earlier would lose it.
    explicit BorrowedScale(const Tuning& tuning) { tuning.ActivateScale(); }
    // A copy would restore the scale a second time, perhaps while another is in use.
    BorrowedScale(const BorrowedScale&) = delete;
    ~BorrowedScale() {
        // The song info scale type is a separate setting that a Tuning doesn't carry, so it is put
        // back by itself, after the scale.
        m_Before.ActivateScale();
        m_Notes.SetCurrentSongInfoScaleType(m_SongInfoScaleType);
    }

private:
    // Must stay the first member: the two below read from it while they are initialised, in the
    // order of declaration.
    NoteManager& m_Notes = *NoteManager::Instance();
    const Tuning m_Before{.scaleType = m_Notes.GetCurrentScaleType(),
                          .scaleKey = m_Notes.GetCurrentScaleKey(),
                          .octaveLift = GameController::Instance()->currentPuzzleOctaveLift};
    const ScaleType m_SongInfoScaleType = m_Notes.GetCurrentSongInfoScaleType();
};

bool HasNotes(const SequencerTrackData& track) { return !track.noteLengthSteps.empty(); }

SongPreviewManager& Previews() { return *SongPreviewManager::Instance(); }

void ReadSongsAnew() {
    UserSongManager& songs = *UserSongManager::Instance();
    // The order of the tests matters: songs are reloaded only when the splash is over and the
    // store is ready, and the previews are rebuilt only if the reload reports something new.
    if (!SceneLauncher::IsSplash() && songs.IsReady() && songs.ReloadMyNewSongs()) Previews().CreateMySongs();
}

const ReconnectionRow reconnection({.turn = EReconnection::SongPreviews, .load = ReadSongsAnew, .isBusy = [] {
                                        return Previews().IsLoading();
                                    }});
}  // namespace

SongPreviewController& SongPreviewManager::NewPreview(const PreviewKey& key) {
    // A key has one preview at most. Without this the old object would stay under the manager with
    // nothing pointing to it, and might go on playing.
    Remove(key);
    SongPreviewController& preview = Object::Create(Join("Preview ", key.id), &Owner()).AddComponent<SongPreviewController>();
    // Registered before it has tuning or tracks; the caller fills it through the returned
    // reference.
    m_Previews[key] = &preview;
    if (const auto garbage = GarbageManager::Instance()) garbage->IncreaseSongPreview();
    return preview;
}

void SongPreviewManager::CreateSongPack(const SongData& songData) {
    SongPreviewController& preview = NewPreview(PreviewKey::SongPack(songData.songId));
    preview.tuning = {.tempo = static_cast<float>(songData.tempo),
                      .scaleType = songData.ScaleType(),
                      .scaleKey = songData.ScaleKey(),
                      .octaveLift = SongDataManager::Instance()->GetPuzzleOctaveLift(songData.songId)};
    // Must come after the tuning is set and before the tracks are laid, since the rows are looked
    // up in the current scale. The old scale returns when the function ends.
    const BorrowedScale scale(preview.tuning);
    const std::vector<SequencerTrackNoteController> tracks = PackTracks::LayAll(songData);
    for (const SequencerTrackNoteController& track : tracks) {
        // The tune is the first track. With a piano tune, a second piano and a bass, both pianos
        // play at 1 and the bass at the background volume. A pack without a tune has no tracks, so
        // tracks[0] isn't reached and the preview stays empty.
        const bool isMainInstrument = track.InstrumentName() == tracks[0].InstrumentName();
        preview.AddTrack(track, isMainInstrument ? 1 : Tuner::Instance()->puzzleBackgroundTrackVolume);
    }
}

void SongPreviewManager::CreateFromSong(const PreviewKey& key, const SequencerSong& song) {
    const SequencerMainData& settings = song.songMainData;
    SongPreviewController& preview = NewPreview(key);
    // A song carries no octave lift of its own, so that field keeps its default, unlike that of a
    // catalogue pack.
    preview.tuning = {.tempo = settings.tempo, .scaleType = settings.scaleType, .scaleKey = settings.scaleKey};
    const BorrowedScale scale(preview.tuning);
    // The tables take their width from the song's length and not from their notes, so they all end
    // together. 8 bars of 4 beats are 32 beats, which at 4 steps to a beat make 128 columns.
    const int beats = settings.songLengthBars * BeatsPerBar(settings.timeSignature);
    for (const SequencerTrackData& track : song.songTracksData) {
        if (!HasNotes(track)) continue;
        SequencerTrackNoteController table;
        table.InitByGridSlots(track.instrumentName, beats * SequencerManager::Instance()->gridNoteLengthSteps);
        table.AddNotes(track);
        preview.AddTrack(std::move(table), track.trackVolume);
    }
}

void SongPreviewManager::CreateCustomSongPack(const CustomSongPackData& pack) {
    const PreviewKey key = PreviewKey::SongPack(pack.songId);
    CreateFromSong(key, pack);
    // Set after the building, which takes the tempo from the song's main data; the pack's own
    // tempo replaces it. The entry is there because CreateFromSong has just registered it.
    m_Previews.at(key)->tuning.tempo = static_cast<float>(pack.GetSongTempo());
}

void SongPreviewManager::CreateMySong(const UserSongData& song) { CreateFromSong(PreviewKey::MySong(song.uniqueId), song); }

void SongPreviewManager::CreateMySong(std::string_view mySongName) {
    // A name that matches no song is passed over, and no preview is made.
    if (const UserSongData* song = UserSongManager::Instance()->GetMySongDataWithName(mySongName)) CreateMySong(*song);
}

void SongPreviewManager::CreateSongTemplate(const SongTemplateData& templateData) {
    CreateFromSong(PreviewKey::SongTemplate(templateData.serverPath), templateData);
}

void SongPreviewManager::CreateMusicCollaborationPreview(int index, const SequencerSong& song) {
    // Without this test a song with no notes would still get a preview, but one without tracks.
    if (std::ranges::any_of(song.songTracksData, HasNotes)) CreateFromSong(PreviewKey::MusicCollaboration(index), song);
}

void SongPreviewManager::Remove(const PreviewKey& key) {
    // The preview that is playing is stopped while its object still exists.
    if (m_Current == key) StopPreview();
    // The entry leaves the map before the object is removed, so the map doesn't point to a removed
    // preview. An unknown key changes nothing, which lets NewPreview call this for new keys too.
    if (const auto entry = m_Previews.extract(key)) entry.mapped()->Remove();
}

void SongPreviewManager::RemoveMySongWithName(std::string_view mySongName) {
    const UserSongData* song = UserSongManager::Instance()->GetMySongDataWithName(mySongName);
    if (song) Remove(PreviewKey::MySong(song->uniqueId));
}

// ---- Building ahead

// The list is asked for anew after each wait, since its store may have changed.
template <class Song>
Routine SongPreviewManager::InBatches(std::span<const Song> (*songs)(), void (SongPreviewManager::*create)(const Song&)) {
    // Waits before each batch, the first included: 14 songs come as 6, 6 and 2, a step apart. If
    // the list has shrunk below the index during a wait, the batch is empty and the loop ends.
    for (size_t index = 0; index < songs().size();) {
        co_await ServiceStep();
        const size_t end = std::min(index + BatchSize, songs().size());
        while (index < end) (this->*create)(songs()[index++]);
    }
}

void SongPreviewManager::CreateMySongs() {
    // Two passes at once would build the same previews twice. The new pass starts from the first
    // song, and NewPreview replaces those that the stopped one had made.
    m_Loading.Stop();
    m_Loading = LoadAhead();
}

Routine SongPreviewManager::LoadAhead() {
    while (IsPlaying()) co_await ServiceStep();  // it would be silenced by the one that takes its place
    // Set after the wait for playback, so a pass that hasn't begun building doesn't yet count as
    // loading.
    m_IsLoading = true;
    co_await InBatches<UserSongData>([] { return std::span<const UserSongData>(UserSongManager::Instance()->UserSongs()); },
                                     &SongPreviewManager::CreateMySong);
    // Cleared before the templates, so whoever asks IsLoading waits for the player's own songs and
    // not for these.
    m_IsLoading = false;
    co_await InBatches<SongTemplateData>([] { return ServerSongTemplateManager::Instance()->Templates(); },
                                         &SongPreviewManager::CreateSongTemplate);
}
