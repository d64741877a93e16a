/*
 * Turns a catalogue pack into a sequencer song and loads it into the composer's model.
 * AnalyzeAndExport sets the shared scale and octave lift from the pack, lays out its tracks and
 * hands over the finished song; an id without a pack leaves a cleaned model instead. The routine
 * waits for the cover before it does so, then opens the composer.
 */
#include "game/library/songs/sequencer_import_song_manager.h"

#include "game/core/context/game_controller.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_fader.h"
#include "game/library/previews/pack_tracks.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/theory/note_manager.h"

COMPONENT(SequencerImportSongManager, Component)

namespace {
constexpr float AccompanimentSofter = 0.1f;
}

void SequencerImportSongManager::AnalyzeAndExport(int songPackId) {
    SongDataManager& catalogue = *SongDataManager::Instance();
    SequencerManager& model = *SequencerManager::Instance();
    const SongData* pack = catalogue.GetSongPack(songPackId);
    if (!pack) return model.Clean();
    NoteManager::Instance()->SetCurrentScaleKey(pack->ScaleType(), pack->ScaleKey());
    NoteManager::Instance()->UpdateCurrentScaleNotes();
    GameController::Instance()->currentPuzzleOctaveLift = catalogue.GetPuzzleOctaveLift(songPackId);

    SequencerSong song{{.songLengthBars = 1, .tempo = float(pack->tempo), .timeSignature = ETimeSignature::FourByFour}, {}};
    SequencerMainData& settings = song.songMainData;
    settings.SetScale(pack->ScaleType(), pack->ScaleKey());
    const std::vector<SequencerTrackNoteController> tables = PackTracks::LayAll(*pack);
    for (const SequencerTrackNoteController& table : tables) {
        // Each table with the first one's instrument keeps the default volume, the others are 0.1
        // softer.
        const bool isMainInstrument = table.InstrumentName() == tables.front().InstrumentName();
        const float volume = model.defaultTrackVolume - (isMainInstrument ? 0 : AccompanimentSofter);
        SequencerTrackData& track = song.songTracksData.emplace_back(table.InstrumentName(), ++settings.activeTracks, volume);
        track.SetNotes(table.Notes());
        track.UpdateTrackLengthBars(settings.timeSignature);
        // The length so far is the lower bound, so the song only grows: tracks of 4, 2 and 8 bars
        // give 4, 4 and 8, up to maxSongLength.
        settings.songLengthBars = std::clamp(track.GetTrackLengthBars(), settings.songLengthBars, model.maxSongLength);
    }
    model.LoadFromData(&song);
}

Routine SequencerImportSongManager::OnImportSongLogic(int songPackId) {
    co_await SceneFader::Instance()->Cover();
    AnalyzeAndExport(songPackId);
    SequencerManager::Instance()->isImportedSong = true;
    GUIController::Instance()->Sequencer();
}
