// The music of a PuzzleBaseController: the answer, and what accompanies it.

#include <numeric>

#include "game/core/context/game_controller.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/engine/music/puzzle_track_controller.h"
#include "game/puzzle/pieces/puzzle_kind.h"

namespace {
PuzzleTrackController& Tracks() { return *PuzzleTrackController::Instance(); }
}  // namespace

// A Compose puzzle has no main track but keeps its background, while intervals and chords have
// neither of the two.
bool PuzzleBaseController::IsValidMainPuzzleTrack() {
    return IsValidBackgroundPuzzleTrack() && !IsPuzzleKind(ELevelType::Compose);
}
bool PuzzleBaseController::IsValidBackgroundPuzzleTrack() { return !IsPuzzleKind(ELevelType::Interval, ELevelType::Chord); }

void PuzzleBaseController::SetPuzzleTracks() {
    // The old tracks have to go first, since the calls below set and add tracks for this puzzle.
    Tracks().Clear();
    if (IsValidMainPuzzleTrack()) {
        const float beats = std::accumulate(m_SolutionNoteLengthMultiplier.begin(), m_SolutionNoteLengthMultiplier.end(), 0.f);
        // The width is the sum of all lengths, rests included, in steps of the grid: lengths of 1,
        // 1, 0.5 and 0.5 make 3 beats, or 12 steps at 4 steps to the beat. The lengths must be
        // complete by now, and a fraction of a step is cut off.
        const int width = static_cast<int>(beats * SequencerManager::Instance()->gridNoteLengthSteps);
        Tracks().SetPuzzleMainTrack(width, width);
    }
    if (IsValidBackgroundPuzzleTrack()) Tracks().SetPuzzleBackgroundTracks(*PuzzleController::Instance());
    // This isn't bound to the kind of puzzle, so intervals and chords can have a song's
    // accompaniment as well.
    AddSongBackgroundTracks();
}

void PuzzleBaseController::AddSongBackgroundTracks() {
    const GameController& game = *GameController::Instance();
    const SongPreviewManager& song = *SongPreviewManager::Instance();
    const auto tracks = song.PuzzleSongTracks();
    if (tracks.empty()) return;

    const int pack = game.currentSongPackID, level = game.currentLevelNumber;
    if (!SongDataManager::IsCustomGameMode() && SongDataManager::Instance()->GetSongPack(pack)) {
        const std::vector<int> numbers = song.GetOldCustomSongBackgroundTrackValues(pack, level);
        const int bar = song.GetOldCustomSongBackgroundTrackBar(pack, level, game.currentPuzzleNumber + 1);
        if (!numbers.empty() && bar >= 1) Tracks().AddPuzzleBackgroundTracks(tracks, numbers, bar, true);
        // A pack of the catalogue is finished here even if it names no tracks; it never falls
        // through to the count of tracks below.
        return;
    }
    const PuzzleController& runner = *PuzzleController::Instance();
    // The first track has none before it to play along. For track 3 the number passed is 2.
    if (runner.CurrentPuzzleTrack() >= 2)
        Tracks().AddPuzzleBackgroundTracks(tracks, runner.CurrentPuzzleTrack() - 1, runner.CurrentPuzzleBar());
}

void PuzzleBaseController::UpdatePuzzleTrackNotes(const Objects& stepObjects) {
    if (IsValidMainPuzzleTrack()) Tracks().UpdateMainTrackNotes(stepObjects);
}

void PuzzleBaseController::UpdatePuzzleTrackNotes(const Objects& stepObjects, int lastValidIndex) {
    if (IsValidMainPuzzleTrack()) Tracks().UpdateMainTrackNotes(stepObjects, lastValidIndex);
}

void PuzzleBaseController::PlayPuzzleTracks() {
    // Calls while the tracks play do nothing, so callers needn't keep count. StopPuzzleTracks and
    // StopMainTrack make the next call count again.
    if (std::exchange(m_IsPlayingTracks, true)) return;
    if (IsValidMainPuzzleTrack()) Tracks().PlayMainTrack();
    Tracks().PlayBackgroundTracks();
}

void PuzzleBaseController::StopPuzzleTracks() {
    Tracks().StopTracks();
    m_IsPlayingTracks = false;
}

void PuzzleBaseController::StopMainTrack() {
    Tracks().StopMainTrack();
    m_IsPlayingTracks = false;
}

// The flag stays set, so PlayPuzzleTracks won't bring the background back until one of the other
// two stops has run.
void PuzzleBaseController::StopBackgroundTracks() { Tracks().StopBackgroundTracks(); }
