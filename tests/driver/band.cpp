/*
 * Loads a song into the sequencer and plays it by driving one clock and a player for each track
 * side by side. Open sets everything up; after that the clock and the players are started, paused
 * and stopped together, and each frame updates the players and notes the column the clock has
 * reached. The band keeps its own notes, so they have to be reloaded when the sequencer's change.
 */
#include "tests/driver/band.h"

#include "game/core/scenes/scene_launcher.h"
#include "game/music/theory/note_manager.h"

COMPONENT(Band, Component)

Band& Band::Open(const SequencerSong& song) {
    SceneLauncher::Instance()->currentSceneType = ESceneType::Sequencer;
    SequencerManager& model = *SequencerManager::Instance();
    model.LoadFromData(&song);
    model.ActivateSongScaleKey();
    NoteManager::Instance()->UpdateCurrentScaleNotes();

    Band& band = Instantiate("play_clock")->AddComponent<Band>();
    SequencerPlayProgress::Instance()->onSongEnd.Add(&band, &Band::StopPlaying);
    SequencerPlayProgress::Instance()->Init();
    for (const SequencerTrackData* data : model.Tracks()) {
        // A std::list keeps its elements where they are, so the notes given to the player stay in
        // place as more tracks are added.
        Track& track = band.tracks.emplace_back();
        track.player.Init(data->instrumentName, track.notes);
        track.player.SetMasterVolume(data->trackVolume);
    }
    band.ReloadNotes();
    return band;
}

SequencerSong Band::BusySong(int bars, float tempo) {
    SequencerSong song{{.songLengthBars = bars, .tempo = tempo, .scale = NoteScale::MaxCount}, {}};
    for (const std::string name : {"Drum_Pop", "Drum_Djembe", "Bass_Pop", "Synth_Bass_1", "Piano_Upright", "Keytar_Pad",
                                   "Guitar_Acoustic", "Misc_Marimba"}) {
        SequencerTrackData& track = song.songTracksData.emplace_back(name, ++song.songMainData.activeTracks, 0.75f);
        const bool hasChords = name == "Piano_Upright" || name == "Keytar_Pad";
        for (int step = 0; step < bars * 16; ++step) {
            // Drums alternate between rows 0 and 1. The others run through 7, 10, 13, 8 and so on,
            // staying within 7 to 14, and chords add the rows 2 and 4 above.
            const int row = name.starts_with("Drum") ? step % 2 : 7 + step * 3 % 8;
            for (int third = 0; third < (hasChords ? 3 : 1); ++third) track.AddNote({step, row + 2 * third, 1});
        }
    }
    return song;
}

void Band::OnFrame() {
    for (Track& track : tracks) track.player.Update();
    const PlayClock& clock = *SequencerPlayProgress::Instance();
    // A column is noted once while the clock stands on it, not once a frame.
    const bool isNewColumn = shownColumns.empty() || shownColumns.back() != clock.CurrentGridSlot();
    if (clock.IsPlaying() && isNewColumn) shownColumns.push_back(clock.CurrentGridSlot());
}

void Band::Play() {
    SequencerPlayProgress::Instance()->Play();
    for (Track& track : tracks) track.player.ContinueFromPlayhead();
    OnFrame();  // a real tap comes before its frame's hooks, a test's call after them
}

void Band::Pause() {
    SequencerPlayProgress::Instance()->Pause();
    for (Track& track : tracks) track.player.PauseTrack();
}

void Band::StopPlaying() {
    SequencerPlayProgress::Instance()->Stop();
    for (Track& track : tracks) track.player.StopTrack();
}

void Band::SetTempo(float tempo) {
    SequencerManager::Instance()->SetTempo(tempo);
    SequencerPlayProgress::Instance()->Init();
    for (Track& track : tracks) track.player.OnTempoChange();
}

void Band::ReloadNotes() {
    // Walks the band's tracks and the sequencer's side by side, which needs both in the same order
    // and number, as Open made them.
    auto track = tracks.begin();
    for (const SequencerTrackData* data : SequencerManager::Instance()->Tracks()) {
        track->notes.Init(data->instrumentName);
        track->notes.AddNotes(*data);
        (track++)->player.RefreshScheduleNotes();
    }
}
