/*
 * Supplies songs for puzzles, read from the backend's JSON files or composed at random from a
 * shape and a seed, and leads a driven player through them. OpenAsPuzzles comes first: it stores
 * the song, waits until it is cut into levels and fills the game's shared state. ExamineSongLevel
 * relies on that state when it starts one of the levels and looks up its stars. A cut that fails
 * or does not end, and missing stars, are reported through Pupil::GiveUp.
 */
#include "tests/driver/song_exam.h"

#include <random>

#include "engine/data/content.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/instruments/instrument.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/song_json.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "tests/driver/level_exam.h"

ENUM(ESongShape, Empty, OneNote, DenseChords, LongNotes, Waltz, DrumsOnly, Band, Max)

namespace {
// How AddTrack fills a track. A value listed twice is drawn twice as often: of Tune's lengths {1,
// 2, 2, 4, 4}, 1 comes up once in five draws.
struct TrackStyle {
    std::vector<const char*> instruments;
    std::vector<int> lengths;
    // The most notes drawn to start together, and how many places in ten stay silent.
    int mostInColumn = 1, restsInTen = 3;
};

const TrackStyle Tune{{"Piano_Upright", "Misc_Marimba", "Guitar_Acoustic", "Synth_Lead_1"}, {1, 2, 2, 4, 4}};
const TrackStyle Chords{{"Piano_Upright", "Keytar_Pad", "Guitar_Rock"}, {2, 4, 4}, 3, 1};
const TrackStyle LongNotes{{"Bass_Pop", "Bass_Upright", "Synth_Bass_1", "Keytar_Pad"}, {4, 5, 7, 12, 20}};
const TrackStyle Drums{{"Drum_Pop", "Drum_Pop", "Drum_Djembe", "Drum_Timpani", "Drum_Machine_1"}, {1, 2, 4}, 2};

class SongMaker {
public:
    // The shape is part of the seed, so shapes with the same seed still get different songs: seed
    // 3 with Waltz, whose value is 4, gives 304.
    SongMaker(ESongShape shape, int seed) : m_Random(seed * 100 + static_cast<int>(shape)) {
        SequencerMainData& main = song.songMainData;
        main.songLengthBars = OneOf(std::vector{1, 2, 3, 4});
        // From 60 to 185.
        main.tempo = static_cast<float>(60 + Below(126));
        main.timeSignature = shape == ESongShape::Waltz ? ETimeSignature::ThreeByFour : ETimeSignature::FourByFour;
        const ScaleType type = NoteManager::Instance()->GetScaleType(Below(NoteManager::Instance()->GetMaxScaleCount()));
        main.SetScale(type, Note::C1 + Below(SemitonesPerOctave));
    }

    void AddTrack(const TrackStyle& style, size_t mostNotes = 1000) {
        const SequencerMainData& main = song.songMainData;
        SequencerTrackData& track =
            song.songTracksData.emplace_back(OneOf(style.instruments), ++song.songMainData.activeTracks, 1);
        InstrumentRows rows = InstrumentManager::Instance()->GetInstrument(track.instrumentName)->Rows();
        // The rows must follow the song's scale before notes are drawn, since GetNoteCount then
        // limits the row.
        rows.OnScaleChange(NoteManager::Instance()->MakeScale(main.scaleType, main.scaleKey).notes);
        // Four steps to a beat, so two bars of four beats have 32.
        const int steps = main.songLengthBars * BeatsPerBar(main.timeSignature) * 4;
        // The step moves on by the drawn length after a rest too, so columns don't overlap. The
        // note limit is looked at between columns: 0 leaves the track empty.
        for (int step = 0, length = 0; step < steps && track.noteGridX.size() < mostNotes; step += length) {
            // The last length is cut at the song's end: 20 drawn at step 28 of 32 becomes 4.
            length = std::min(OneOf(style.lengths), steps - step);
            if (Below(10) < style.restsInTen) continue;
            // The set drops a row drawn twice, so a column may get fewer notes than were drawn.
            std::set<int> column;
            for (int count = 1 + Below(style.mostInColumn); count > 0; --count) column.insert(Below(rows.GetNoteCount()));
            for (const int row : column) track.AddNote({step, row, length});
        }
    }

    SequencerSong song;

private:
    // From 0 to end - 1, so end must be above 0.
    int Below(int end) { return static_cast<int>(m_Random() % end); }
    template <class T>
    T OneOf(const std::vector<T>& choices) {
        return choices[Below(std::ssize(choices))];
    }

    std::mt19937 m_Random;
};
}  // namespace

std::vector<NamedSong> ShippedSongs() {
    std::vector<NamedSong> songs;
    for (const std::string_view file : {"songPacks", "publishedSongs", "songTemplates"}) {
        const JsonDocument document = Content::ReadJson(Join("backend/", file, ".json"));
        for (const auto [name, node] : document.Root()) {
            if (!node.IsObject()) continue;
            songs.push_back(
                {std::string(name), SongJson::Read(node["jsonMainData"].Text(), node["jsonTracksData"].Text()).value()});
        }
    }
    return songs;
}

NamedSong RandomSong(ESongShape shape, int seed) {
    SongMaker maker(shape, seed);
    switch (shape) {
        case ESongShape::Empty: maker.AddTrack(Tune, 0); break;
        case ESongShape::OneNote: maker.AddTrack(Tune, 1); break;
        case ESongShape::DenseChords: maker.AddTrack(Chords); break;
        case ESongShape::LongNotes: maker.AddTrack(LongNotes); break;
        case ESongShape::DrumsOnly: maker.AddTrack(Drums); break;
        case ESongShape::Waltz: maker.AddTrack(Tune), maker.AddTrack(Drums); break;
        // Band starts with an empty track, so the tracks with notes come after a silent one.
        default: maker.AddTrack(Tune, 0), maker.AddTrack(Drums), maker.AddTrack(LongNotes), maker.AddTrack(Tune); break;
    }
    return {Join(Enum::Name(shape), seed), maker.song};
}

int OpenAsPuzzles(Player& player, const NamedSong& named) {
    UserSongManager::Instance()->UpdateMySong(named.name, named.song);
    // Read back by name, because the steps below need the stored song's uniqueId.
    UserSongData song = *NotNone(UserSongManager::Instance()->GetMySongDataWithName(named.name));
    MySongAnalyzeManager& generator = *MySongAnalyzeManager::Instance();
    generator.Analyze(song.uniqueId);
    // The cutting goes on while frames run, so its error and level count are asked for only after
    // this wait.
    if (!player.WaitUntil([&] { return !generator.IsAnalyzing(); })) Pupil::GiveUp("the song is cut for ever");
    if (generator.IsErrorOccured()) Pupil::GiveUp(generator.ErrorMessage());

    GameController& game = *GameController::Instance();
    game.currentPuzzleTempo = song.GetSongTempo();
    game.mapSongDifficulty = song.Difficulty();
    // ExamineSongLevel finds the stars by this id.
    game.currentMySondID = song.uniqueId, game.currentMySongName = song.songName;
    game.currentMySongLevelCount = game.lastMapLevelNumber = generator.MapLevelCount();
    game.currentWorldType = song.Genre();
    SaveManager::Instance()->PurchaseMyNewSong(song.uniqueId);
    std::vector<SequencerTrackData*> tracks;
    for (SequencerTrackData& track : song.songTracksData) tracks.push_back(&track);
    SongPreviewManager::Instance()->CreatePuzzleSongTracks(tracks);
    return generator.MapLevelCount();
}

void ExamineSongLevel(Pupil& pupil, int level) {
    GameController& game = *GameController::Instance();
    game.SetCurrentLevelParameters(PuzzleData::GeneratedSongId, level);
    game.StartLoadingLevel();
    // Loading takes frames too, and the puzzles need their controller.
    pupil.Await("the level", [] { return PuzzleController::Instance() != nullptr; });
    ExaminePuzzles(pupil);
    // The stars are read from the save, so a level that was solved but not stored fails as well.
    if (SaveManager::Instance()->GetMyNewSongLevelStars(game.currentMySondID, level) < 3) Pupil::GiveUp("stars are missing");
}
