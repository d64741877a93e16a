// The SequencerManager's ways in and out: from every store of songs.

#include "game/core/context/area_tuners.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/song_stores.h"
#include "game/music/theory/note_manager.h"

namespace {
// The first candidate that is both available and purchased, else the last one. The list must not
// be empty, and the result refers into it.
const std::string& PreferredInstrument(const std::vector<std::string>& candidates) {
    const auto owned = std::ranges::find_if(candidates, [](const std::string& name) {
        return InstrumentManager::Instance()->IsAvailable(name) && SaveManager::Instance()->IsInstrumentPurchased(name);
    });
    return owned == candidates.end() ? candidates.back() : *owned;
}
}  // namespace

// ---- Loading

bool SequencerManager::LoadFromData(const SequencerSong* song, EUnplayable unplayable) {
    // On failure the song that was open stays untouched; callers that don't want it to remain must
    // clear it themselves.
    if (!song) return false;
    // The store's song is only read: the cleaning and the moving of tracks below happen to this
    // copy.
    SequencerSong copy = *song;
    copy.KeepWhatIsSound(unplayable);
    // The mark belongs to the song before; LoadMarkedSong sets a new one after this method
    // returns.
    markedScale = ::ScaleType::Chromatic;
    RemoveAllTracks();
    for (SequencerTrackData& track : copy.songTracksData) {
        // Track 1 goes into slot 0, and a gap in the numbers leaves its slot empty.
        Slot& slot = m_TrackData[track.trackNumber - 1];
        slot = std::make_unique<SequencerTrackData>(std::move(track));
    }
    m_MainData = copy.songMainData;
    m_HasMainData = true;
    UpdateMainData();
    return true;
}

bool SequencerManager::LoadMySongDataWithId(std::string_view songId) {
    return LoadFromData(SongStores::Get().mySong(songId).song);
}

bool SequencerManager::LoadSharedSongDataWithId(std::string_view songId) {
    return LoadFromData(SongStores::Get().sharedSong(songId).song);
}

bool SequencerManager::LoadSongTemplateData(std::string_view templateName, ESongTemplateCategory templateCategory) {
    return LoadFromData(SongStores::Get().songTemplate(templateName, templateCategory));
}

bool SequencerManager::LoadCustomSongPackDataWithId(int songId) {
    return LoadFromData(SongStores::Get().backendPack(songId).song);
}

void SequencerManager::LoadCurrentSong() {
    if (!LoadMarkedSong()) LoadEmptySong();
}

bool SequencerManager::LoadMarkedSong() {
    // Only a chromatic song takes a mark. It asks for the scale of the song now held, and
    // LoadFromData clears the mark, so it must run after loading.
    const auto mark = [this](::ScaleType shown) {
        if (ScaleType() == ::ScaleType::Chromatic && (shown == ::ScaleType::Major || shown == ::ScaleType::Minor))
            markedScale = shown;
    };
    const auto open = [&](const SongStores::Found& found) {
        if (!LoadFromData(found.song)) return false;
        mark(found.shownScale);
        return true;
    };
    const SongStores& stores = SongStores::Get();
    if (isCustomSongPack) return open(stores.backendPack(customSongPackId));
    if (m_IsSharedSong) return open(stores.sharedSong(m_SharedSongId));
    if (m_IsSongTemplate) return LoadSongTemplateData(m_SongTemplateName, m_SongTemplateCategory);

    mySongToLoad = SaveManager::Instance()->MySequencerSong();
    // With no name there is nothing to look up, and the caller falls back to an empty song.
    const SongStores::Found found = mySongToLoad.empty() ? SongStores::Found() : stores.mySongNamed(mySongToLoad);
    if (!found.song) return false;
    // May only be asked for once the name is known to exist, hence the check above.
    const SequencerSong whole = stores.wholeSongNamed(mySongToLoad);  // so that saving it loses nothing
    LoadFromData(&whole, EUnplayable::Keep);
    mark(found.shownScale);
    // A song saved without tracks opens with the default ones. This replaces its settings and
    // clears the mark again, but the song isn't flagged as new.
    if (whole.songTracksData.empty()) CreateDefaultData();
    return true;
}

void SequencerManager::LoadCollaborationSong() {
    mySongToLoad = GetTemplateSongName();
    // Held in a local, because LoadFromData gets a pointer into it.
    const std::optional<SequencerSong> song = SongStores::Get().collaboration();
    if (!LoadFromData(song ? &*song : nullptr)) LoadEmptySong();
}

void SequencerManager::LoadEmptySong() {
    m_IsNewSong = true;
    mySongToLoad = GetTemplateSongName();
    CreateDefaultData();
}

void SequencerManager::CreateDefaultData() {
    RemoveAllTracks();
    markedScale = ::ScaleType::Chromatic;
    int tracks = 0, lists = 0;
    for (const auto* candidates : {&defaultInstrumentsTrack_1, &defaultInstrumentsTrack_2}) {
        // Empty lists count towards the limit too: with a defaultTrackCount of 1 and an empty
        // first list, no track is made. Skipping them also keeps PreferredInstrument from getting
        // an empty list.
        if (++lists > defaultTrackCount || candidates->empty()) continue;
        CreateTrack(PreferredInstrument(*candidates));
        ++tracks;
    }
    CreateDefaultMainData(tracks);
    SetSongLength(std::min(SongLength(), maxSongLength));
}

void SequencerManager::LoadPracticeModeSong() {
    // A failed load leaves the previous song in place, so its tracks are removed here, or they
    // would be taken for the practice run.
    if (!LoadFromData(SongStores::Get().practiceRun())) RemoveAllTracks();
}

void SequencerManager::LoadCustomSongPack(int songId) {
    if (!LoadCustomSongPackDataWithId(songId)) RemoveAllTracks();
}

void SequencerManager::LoadMyOrSharedSongWithId(std::string_view songId) {
    // The player's own songs are searched first, so they win where an id is in both stores.
    if (!LoadMySongDataWithId(songId) && !LoadSharedSongDataWithId(songId)) RemoveAllTracks();
}

void SequencerManager::ImportPracticeData(SequencerSong run) {
    // Unlike in LoadFromData, tracks fill the slots in the order of the list, whatever their
    // trackNumber, and all get the default volume.
    m_TrackData.clear();
    for (SequencerTrackData& track : run.songTracksData) {
        track.trackVolume = TunerSequencer::Instance()->trackVolumeDefault;
        m_TrackData.push_back(std::make_unique<SequencerTrackData>(std::move(track)));
    }
    // Fills up with empty slots and never cuts any off: 2 tracks are followed by 18 empty slots.
    m_TrackData.resize(std::max<size_t>(m_TrackData.size(), SongTrackSlots));
    m_MainData = run.songMainData;
    m_HasMainData = true;
    UpdateMainData();

    SetPracticeSong(true);
    GameController::Instance()->currentPuzzleOctaveLift = 0;
    ActivateSongScaleKey();
    NoteManager::Instance()->UpdateCurrentScaleNotes();
    // The rows of a pentatonic run are handed over as rows of the full major or minor scale on the
    // same key. The current scale must be set before this, as it is the target.
    if (ScaleType() == ::ScaleType::Major_Pentatonic) TransposeTrackNotesToCurrentScale(::ScaleType::Major, ScaleKey());
    if (ScaleType() == ::ScaleType::Minor_Pentatonic) TransposeTrackNotesToCurrentScale(::ScaleType::Minor, ScaleKey());
}

// ---- For saving

SequencerSong SequencerManager::Song() const {
    SequencerSong song{m_MainData, {}};
    for (const SequencerTrackData* track : Tracks()) song.songTracksData.push_back(*track);
    return song;
}

SequencerSong SequencerManager::SongToItsEnd() const {
    SequencerSong song = Song();
    for (SequencerTrackData& track : song.songTracksData) {
        std::vector<GridNote> notes = track.Notes();
        // Only the start of a note counts: on a grid of 64 steps one at 63 stays, however long it
        // is, and one at 64 goes. Tracks that lose nothing aren't rewritten.
        if (std::erase_if(notes, [this](const GridNote& note) { return note.gridX >= SongGridSlots(); })) track.SetNotes(notes);
    }
    return song;
}
