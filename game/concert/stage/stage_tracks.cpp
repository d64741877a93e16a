/*
 * Builds the tracks that the band plays. CreateTracks picks the source: the song held by the
 * sequencer, for practice and players' songs, or else the puzzles of a song pack. Either way the
 * song's scale is made current before its notes are laid. Settings pass through shared singletons,
 * so the order of the calls matters, and the octave lift that a pack sets is taken back at the
 * end.
 */
#include "game/concert/stage/stage_tracks.h"

#include "game/core/context/area_tuners.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/library/previews/pack_tracks.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/theory/note_manager.h"

StageTrack::StageTrack(SequencerTrackNoteController notes, float volume) : noteController(std::move(notes)) {
    // The player gets the member, since the parameter has been moved from by now.
    audioController.Init(noteController.InstrumentName(), noteController);
    audioController.SetMasterVolume(volume);
}

namespace {
using Tracks = std::list<StageTrack>;

Tracks TracksOfLoadedSong(std::optional<float> volume) {
    const SequencerManager& song = *SequencerManager::Instance();
    if (!song.MainData()) return {};
    song.ActivateSongScaleKey();
    NoteManager::Instance()->UpdateCurrentScaleNotes();
    std::vector<SequencerTrackData*> records = song.Tracks();
    // Stable, so the song's order stays within each half: drum, piano, bass becomes piano, bass,
    // drum. Only this list of pointers is sorted, not the song.
    std::ranges::stable_partition(
        records, [](const auto* record) { return !InstrumentManager::IsDrumInstrument(record->instrumentName); });
    Tracks tracks;
    for (const SequencerTrackData* record : records) {
        if (SequencerManager::IsEmptyTrack(*record)) continue;
        SequencerTrackNoteController notes;
        // Every track gets the length of the whole song, wherever its own last note lies.
        notes.InitByGridSlots(record->instrumentName, song.GetTotalGridSlots(song.TimeSignature(), song.SongLength()));
        notes.AddNotes(*record);
        // A given volume overrides the recorded one: practice passes one for all tracks, a
        // player's song passes none.
        tracks.emplace_back(std::move(notes), volume.value_or(record->trackVolume));
    }
    return tracks;
}

// From the last to the first, and of the rhythms only the first, after all others.
std::vector<const PuzzleData*> Accompaniment(const SongData& pack, const auto& puzzles) {
    std::vector<const PuzzleData*> chosen;
    if (!pack.IsBackgroundTracks()) return chosen;
    const PuzzleData* rhythm = nullptr;
    // The last puzzle is the tune, which the caller lays itself, so it is skipped; the list must
    // not be empty. Going backwards, each rhythm replaces the one before, so the first of the
    // level remains: A, R1, B, R2, tune gives B, A, R1.
    for (auto puzzle = puzzles.rbegin() + 1; puzzle != puzzles.rend(); ++puzzle) {
        if (dynamic_cast<const PuzzleRhythmData*>(*puzzle)) {
            rhythm = *puzzle;
        } else {
            chosen.push_back(*puzzle);
        }
    }
    if (rhythm) chosen.push_back(rhythm);
    // This filter comes last, so if the first rhythm is no background track, no other rhythm takes
    // its place.
    std::erase_if(chosen, [](const PuzzleData* puzzle) { return !puzzle->IsBackgroundTrack(); });
    return chosen;
}

Tracks TracksOfSongPack(int songPackId) {
    SongDataManager& catalogue = *SongDataManager::Instance();
    const SongData* pack = catalogue.GetSongPack(songPackId);
    if (!pack) return {};
    catalogue.ActivateSongPackScale(songPackId);
    NoteManager::Instance()->UpdateCurrentScaleNotes();
    SequencerManager::Instance()->SetTempo(static_cast<float>(pack->tempo));
    // Set before any puzzle is laid, because the lift goes into the notes.
    GameController::Instance()->currentPuzzleOctaveLift = catalogue.GetPuzzleOctaveLift(songPackId);

    const auto puzzles = catalogue.GetSongLevelPuzzles(songPackId, pack->PerformanceLevelNumber());
    const auto tune = puzzles.empty() ? std::nullopt : PackTracks::Lay(*puzzles.back());
    // The tune gives the others their length and the instrument to compare with, so without it
    // there are no tracks at all.
    if (!tune) return {};
    Tracks tracks;
    tracks.emplace_back(*tune, 1.f);
    for (const PuzzleData* puzzle : Accompaniment(*pack, puzzles)) {
        const float volume = puzzle->instrument == tune->InstrumentName() ? 1 : Tuner::Instance()->puzzleBackgroundTrackVolume;
        if (auto notes = PackTracks::Lay(*puzzle, tune->GridCountX())) tracks.emplace_back(std::move(*notes), volume);
    }
    return tracks;
}
}  // namespace

StageSong StageSong::CreateTracks() {
    GameController& game = *GameController::Instance();
    const SequencerManager& loaded = *SequencerManager::Instance();
    game.currentLevelType = ELevelType::Empty;  // a river that was played last would keep its octaves and colours

    StageSong song;
    song.barGridSlotCount = loaded.GetGridCountPerBar();
    if (SongDataManager::IsCurrentlyPracticeMode()) {
        song.tracks = TracksOfLoadedSong(TunerSequencer::Instance()->trackVolumeDefault);
    } else if (SongDataManager::IsCurrentlyMySongPack() || game.isNewCustomSongPack) {
        song.tracks = TracksOfLoadedSong({});
    } else {
        song.tracks = TracksOfSongPack(game.currentSongPackID);
        // Replaces the bar length read above, which belongs to the sequencer's song.
        song.barGridSlotCount = loaded.GetBarGridSlots(ETimeSignature::FourByFour);
    }
    // A song without tracks is given the length of one bar.
    song.gridSlotCount = song.tracks.empty() ? song.barGridSlotCount : song.tracks.front().noteController.GridCountX();
    game.currentPuzzleOctaveLift = 0;  // the tracks have it now, and a key shall sound the note that it bears
    return song;
}
