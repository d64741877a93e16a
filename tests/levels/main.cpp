// every_level SHARE SHARES [SEED [PACK [LEVEL]]]: the pupil plays one share of all shipped levels. ./levels runs all shares.
#include <cstdio>

#include "game/music/catalogue/song_data_manager.h"
#include "tests/driver/level_exam.h"

namespace {
std::vector<LevelChoice> AllLevels() {
    Player player;
    player.GoToHub();
    std::vector<LevelChoice> levels;
    for (const SongData& song : SongDataManager::Instance()->GetSongPacks()) {
        for (const ESongMode mode : {ESongMode::Default, ESongMode::Extreme}) {
            if (song.songId == SongData::TutorialSongId && mode == ESongMode::Extreme) continue;
            for (int level = 1; level <= song.SongLevelCount(); ++level) levels.push_back({song.songId, level, mode});
        }
    }
    return levels;
}

// What went wrong, if anything; then the screen is kept as a picture.
std::string Play(const LevelChoice& choice, int turn, int seed) {
    Player player;
    player.settings.seed = seed * 1000 + turn;
    SetScreenShape(player, choice.pack + choice.level + static_cast<int>(choice.mode) + seed);
    player.StartEngine();
    Pupil pupil(player);
    std::string failure;
    try {
        ExamineLevel(pupil, choice);
    } catch (const std::exception& error) {
        const std::string picture = Join("failed_", choice.pack, "_", choice.level, "_", Enum::Name(choice.mode));
        failure = Join(error.what(), "; see build/pictures/", picture, ".png");
        player.Picture(picture);
    }
    player.StopEngine();
    const std::vector<std::string> faults = player.TakeFaults();
    return faults.empty() ? failure : Join("pack ", choice.pack, " level ", choice.level, ": ", faults.front(), "; ", failure);
}
}  // namespace

int main(int count, char** arguments) {
    const auto number = [&](int index, int otherwise) { return index < count ? std::atoi(arguments[index]) : otherwise; };
    const int share = number(1, 0), shares = std::max(number(2, 1), 1), seed = number(3, 1);
    const std::vector<LevelChoice> levels = AllLevels();
    int played = 0, failed = 0;
    for (int turn = share; turn < std::ssize(levels); turn += shares) {
        const LevelChoice& choice = levels[turn];
        if (choice.pack != number(4, choice.pack) || choice.level != number(5, choice.level)) continue;
        const std::string failure = Play(choice, turn, seed);
        ++played;
        if (failure.empty()) continue;
        ++failed;
        std::printf("FAILED %s\n", failure.c_str());
        std::fflush(stdout);
    }
    std::printf("share %d of %d: %d levels played, %d failed\n", share + 1, shares, played, failed);
    return failed > 0 ? 1 : 0;
}
