// every_level SHARE SHARES [SEED [NAME [SHAPE]]]: the pupil plays one share of all levels whose name begins so, all on one shape
// of screen if it is named. ./levels runs all shares.
#include <cstdio>

#include "game/music/catalogue/song_data_manager.h"
#include "tests/driver/level_exam.h"
#include "tests/driver/song_exam.h"
#include "tests/levels/guessing_child.h"

namespace {
// AllExams numbers random songs seed * SongsOfEachShape + count, so neighbouring seeds never share
// a song number: seed 1 takes 3 to 5, seed 2 takes 6 to 8.
constexpr int SongsOfEachShape = 3;

struct Exam {
    std::string name;  // "pack_2_1_Extreme", "hand_2_1_Extreme", "guess_2", "song_Waltz3_2"
    std::function<void(Pupil&)> play;
};

void AddPacks(std::vector<Exam>& exams, std::string_view name, void (*play)(Pupil&, const LevelChoice&)) {
    for (const SongData& song : SongDataManager::Instance()->GetSongPacks()) {
        for (const ESongMode mode : {ESongMode::Default, ESongMode::Extreme}) {
            if (song.songId == SongData::TutorialSongId && mode == ESongMode::Extreme) continue;
            for (int level = 1; level <= song.SongLevelCount(); ++level) {
                const LevelChoice choice{song.songId, level, mode};
                exams.push_back({Join(name, song.songId, "_", level, "_", Enum::Name(mode)),
                                 [play, choice](Pupil& pupil) { play(pupil, choice); }});
            }
        }
    }
}

void AddSong(std::vector<Exam>& exams, Player& player, const NamedSong& song) {
    // The song is opened here only to count its levels. The exam opens it again, because Play
    // gives each exam a player of its own.
    for (int level = 1, levels = OpenAsPuzzles(player, song); level <= levels; ++level) {
        exams.push_back({Join("song_", song.name, "_", level), [song, level](Pupil& pupil) {
                             pupil.player.GoToHub();
                             OpenAsPuzzles(pupil.player, song);
                             ExamineSongLevel(pupil, level);
                         }});
    }
}

// Each share builds this whole list and picks its turns by index, so the order must be the same
// for a given seed. Otherwise some levels would be played twice and others left out.
std::vector<Exam> AllExams(int seed) {
    Player player;
    player.GoToHub();
    std::vector<Exam> exams;
    AddPacks(exams, "pack_", ExamineLevel);
    AddPacks(exams, "hand_", FollowHand);
    for (const int pack : EasySongs()) {
        exams.push_back({Join("guess_", pack), [pack](Pupil& pupil) { GuessThroughBeginning(pupil, pack); }});
    }
    for (const NamedSong& song : ShippedSongs()) AddSong(exams, player, song);
    for (int shape = 0; shape < static_cast<int>(ESongShape::Max); ++shape) {
        for (int count = 0; count < SongsOfEachShape; ++count) {
            AddSong(exams, player, RandomSong(static_cast<ESongShape>(shape), seed * SongsOfEachShape + count));
        }
    }
    return exams;
}

// What went wrong, if anything; then the screen is kept as a picture.
std::string Play(const Exam& exam, int turn, int seed, int shape) {
    Player player;
    // Seed 1 and turn 42 give 1042. The turn counts through the full list, so a level keeps its
    // seed however many shares there are.
    player.settings.seed = seed * 1000 + turn;
    SetScreenShape(player, shape);
    player.StartEngine();
    Pupil pupil(player);
    std::string failure;
    try {
        exam.play(pupil);
    } catch (const std::exception& error) {
        failure = Join(error.what(), "; see build/pictures/failed_", exam.name, ".png");
        // The picture must be taken before StopEngine, while the screen still shows the failure.
        player.Picture("failed_" + exam.name);
    }
    player.StopEngine();
    const std::vector<std::string> faults = player.TakeFaults();
    // Faults that the player collected fail the exam even if nothing was thrown; only the first is
    // told, ahead of the exception's text.
    return faults.empty() ? failure : Join(faults.front(), "; ", failure);
}
}  // namespace

int main(int count, char** arguments) {
    const auto number = [&](int index, int otherwise) { return index < count ? std::atoi(arguments[index]) : otherwise; };
    // At least one share, or the loop below would add 0 to its turn and never end.
    const int share = number(1, 0), shares = std::max(number(2, 1), 1), seed = number(3, 1);
    const std::string_view name = count > 4 ? arguments[4] : "";
    const std::vector<Exam> exams = AllExams(seed);
    int played = 0, failed = 0;
    // Shares count from 0: share 1 of 4 plays turns 1, 5, 9 and so on. Names are filtered
    // afterwards, so a filter does not shift a level's turn, seed or shape.
    for (int turn = share; turn < std::ssize(exams); turn += shares) {
        if (!exams[turn].name.starts_with(name)) continue;
        const std::string failure = Play(exams[turn], turn, seed, number(5, turn + seed));
        ++played;
        if (failure.empty()) continue;
        ++failed;
        std::printf("FAILED %s: %s\n", exams[turn].name.c_str(), failure.c_str());
        // Flushed at once, so that the line is not lost if a later level ends the process.
        std::fflush(stdout);
    }
    std::printf("share %d of %d: %d levels played, %d failed\n", share + 1, shares, played, failed);
    return failed > 0 ? 1 : 0;
}
