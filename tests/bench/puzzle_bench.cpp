/*
 * Measures puzzles from three sides: frames of the largest one while two blocks are dragged, the
 * frames of a whole level as the pupil plays it, and the reading of the song catalogue against a
 * plain JSON parse. The level is played three times by one function, which keeps the fastest time
 * of each frame. One benchmark takes the largest of these times, another their sum.
 */
#include <ctime>
#include <numeric>

#include "engine/data/content.h"
#include "engine/data/unicode.h"
#include "engine/drawing/batch.h"
#include "engine/drawing/drawing.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/pieces/note_object.h"
#include "tests/bench/bench.h"
#include "tests/bench/frame_cost.h"
#include "tests/driver/pupil.h"

namespace {
constexpr double FrameSeconds = 1.0 / 60;
constexpr LevelChoice LongLevel{.pack = 10, .level = 5, .isOnPillars = false};  // river, melodies, chord and interval

// What each frame of a level takes, from its first puzzle's walk-in to its last victory; of three equal runs the fastest.
std::vector<double> FrameTimes(bool withTriangles) {
    std::vector<double> fastest;
    for (int run = 0; run < 3; ++run) {
        Player player;
        Pupil pupil(player);
        pupil.EnterLevel(LongLevel);
        Batch batch;
        std::vector<double> times;
        double start = ThreadSeconds();
        // The time is taken first and the clock restarted last, so that neither building triangles
        // nor storing the time counts towards the next frame. Frames outside the level restart the
        // clock too but aren't kept.
        pupil.afterFrame = [&] {
            const double time = ThreadSeconds() - start;
            if (Pupil::IsInLevel()) times.push_back(time + (withTriangles ? SecondsForTriangles(batch) : 0));
            start = ThreadSeconds();
        };
        pupil.PlayLevel();
        if (run == 0) fastest = times;
        // Frames are matched by their position, which needs runs of equal length. A frame that
        // took 2.0, 1.6 and 1.9 ms is kept as 1.6, so a disturbance in one run doesn't count.
        if (times.size() != fastest.size()) throw std::runtime_error("two runs of one level differ");
        std::ranges::transform(fastest, times, fastest.begin(), std::ranges::min);
    }
    return fastest;
}

// The river or dictation with the most notes.
LevelChoice LargestPuzzle() {
    SongDataManager& songs = *SongDataManager::Instance();
    std::pair<size_t, LevelChoice> largest;
    for (const SongData& song : songs.GetSongPacks()) {
        // The tutorial fails this condition at its first level and so adds nothing.
        for (int level = 1; level <= song.SongLevelCount() && song.songId != SongData::TutorialSongId; ++level) {
            for (int index = 0; const PuzzleData* record : songs.GetSongLevelPuzzles(song.songId, level)) {
                const auto* river = dynamic_cast<const PuzzleRhythmData*>(record);
                const auto* dictation = dynamic_cast<const PuzzleMelodyData*>(record);
                // The index moves on before other kinds are skipped, so it stays the place in the
                // level's list: a river after one chord gets 1.
                const LevelChoice choice{song.songId, level, ESongMode::Extreme, index++, false};
                if (!river && !dictation) continue;
                const size_t notes =
                    songs.GetMelodyWithID(river ? river->GetMelodyId() : dictation->GetMelodyId())->Notes().size();
                // Among equals the first one found stays.
                if (notes > largest.first) largest = {notes, choice};
            }
        }
    }
    return largest.second;
}
}  // namespace

BENCH(puzzleFrame, 0.03) {
    constexpr int FramesForACall = 6;  // they hold five physics steps
    Player player;
    Pupil pupil(player);
    player.GoToHub();
    pupil.StartLevel(LargestPuzzle());
    const std::vector<NoteObject*> blocks = Pupil::LooseBlocks();
    std::map<int, Vector2> starts;
    for (const int finger : {1, 2}) {  // the pupil drags the view with 0
        // Blocks 1 and 2 are taken, so a puzzle with fewer than three loose blocks throws here.
        pupil.Grab(*blocks.at(finger), finger);
        starts[finger] = player.PixelOf(blocks[finger]->Owner());
    }
    Batch batch;
    float angle = 0;
    const auto drag = [&] {
        for (int frame = 0; frame < FramesForACall; ++frame) {
            angle += 0.1f;
            // A circle with a radius of 60 pixels that passes through the starting point: the
            // offset is (0, 0) at angle 0 and (0, -120) half a turn later. The two fingers go
            // opposite ways.
            const Vector2 way = Vector2{std::sin(angle), std::cos(angle) - 1} * 60;
            player.MoveTogether({{1, starts[1] + way}, {2, starts[2] - way}});
            Drawing::Build(batch);
        }
    };
    return {SecondsPerCall(drag), FramesForACall * FrameSeconds};
}

BENCH(puzzleWorstFrame, 0.25) { return {std::ranges::max(FrameTimes(true)), FrameSeconds}; }

BENCH(levelAgainstRealTime, 0.01) {
    const std::vector<double> times = FrameTimes(false);
    return {std::reduce(times.begin(), times.end()), static_cast<double>(times.size()) * FrameSeconds};
}

BENCH(catalogueLoad, 3) {
    Player player;
    const std::string text = *Content::Read("songs/catalogue.txt");
    // The catalogue is several JSON texts with a dotted line between them. The plain parse gets
    // them already split, while the reader starts from the whole text.
    const std::vector<std::string> lists = Unicode::Split(text, ".....");
    const auto parse = [&] {
        for (const std::string& list : lists) benchmark::DoNotOptimize(JsonDocument(list));
    };
    return Compare({[&] { benchmark::DoNotOptimize(Catalogue::Read(text)); }}, {parse});
}
