/*
 * Makes trophy road milestones, either single ones dated now or a whole road derived from the
 * save. For the latter, PastEvents() gathers medals and instruments, shuffles them, takes out what
 * belongs to the first play-through, mixes in the published songs and spreads the level-ups. The
 * first play-through then goes in front, and places replace the dates. The order of these steps
 * matters, since each works on the list that the one before has left.
 */
#include "game/progression/trophies/milestones.h"

#include "engine/data/numbers.h"
#include "engine/time/random.h"
#include "game/backend/data/server_assets_loader_manager.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data.h"
#include "game/progression/played_packs.h"
#include "game/types/instrument_type.h"

namespace Milestones {
namespace {
using Milestone = TrophyRoadMilestoneData;
using enum ETrophyRoadMilestone;

constexpr int LevelAfterTutorial = 2, GemsOfTutorial = 2;

Milestone Make(ETrophyRoadMilestone type, std::string value, std::string_view description = {}) {
    return {.time = Join(Clock::UtcNow().ticks),
            .type = Join(Enum::Name(type)),
            .description = Join(description),
            .value_1 = std::move(value),
            .value_2 = {}};
}

std::string_view Describe(ESongMode mode) {
    return mode == ESongMode::Extreme ? Milestone::SONG_MODE_DESCRIPTION_EXTREME : Milestone::SONG_MODE_DESCRIPTION_DEFAULT;
}

// Divides as doubles, so 7 over 4 gives 2 and not 1. The number of parts must not be 0: one caller
// raises it to at least 1, the other counts a list that holds at least the current level.
int RoundedShare(int whole, int parts) { return static_cast<int>(Numbers::Round(static_cast<double>(whole) / parts)); }

List MedalsAndInstruments() {
    List road;
    for (const PlayedPack& played : PlayedPack::All()) {
        if (played.IsTutorial() && played.mode == ESongMode::Extreme) continue;
        // Without a medal a played pack counts as not completed and gives no milestone.
        if (const int medal = played.Medal(); medal > 0) road.push_back(SongCompleted(played.pack.songId, played.mode, medal));
    }
    for (const EInstrumentType instrument : Enum::Values<EInstrumentType>()) {
        const std::string_view id = Enum::Name(instrument);
        const bool isOwned = SaveManager::Instance()->IsInstrumentPurchased(id);
        if (isOwned && instrument != EInstrumentType::Special_Joker_Notes) road.push_back(Instrument(id));
    }
    return road;
}

// What every player gets first; it is taken out of the road.
List TakeFirstPlayThrough(List& road) {
    List first{LevelUp(1)};
    for (const EInstrumentType instrument : {EInstrumentType::Piano_Upright, EInstrumentType::Drum_Pop}) {
        const std::string_view id = Enum::Name(instrument);
        // erase_if returns how many it removed, so an instrument moves to the start only if the
        // save showed it. Instrument() puts the id in the description, which is what is compared
        // here.
        if (std::erase_if(road, [id](const Milestone& milestone) { return milestone.description == id; }))
            first.push_back(Instrument(id));
    }
    const auto isTutorial = [](const Milestone& milestone) {
        return milestone.Type() == CompleteCustomSongPack && milestone.Value_1() == SongData::TutorialSongId;
    };
    // The tutorial's completion isn't put back: its level-up and gems stand for it, just as
    // TrophyRoadManager records no completed tutorial.
    if (std::erase_if(road, isTutorial)) first.insert(first.end(), {LevelUp(LevelAfterTutorial), Gems(GemsOfTutorial)});
    return first;
}

void SpreadLevelUps(List& road, int levelUps) {
    const int level = SaveManager::Instance()->PlayerLevel();
    // Level 1, and level 2 with the tutorial, are left to TakeFirstPlayThrough().
    if (level <= LevelAfterTutorial) return;
    // At level 22 with 4 level-ups the step is 20 / 4 = 5, which gives 7, 12, 17 and then 22
    // itself. At level 3 the share rounds to 0, and without the minimum of 1 the loop below would
    // never end.
    const int step = std::max(1, RoundedShare(level - LevelAfterTutorial, std::max(1, levelUps)));
    std::vector<int> levels;
    // Counted in 64 bits, so a step past the highest int can't overflow. The current level is left
    // to the line below, so it appears exactly once.
    for (int64_t next = LevelAfterTutorial + step; next < level; next += step) levels.push_back(static_cast<int>(next));
    levels.push_back(level);

    // With 12 entries and 4 levels the spacing is 3, and the level-ups land at places 3, 6, 9 and
    // 12 of the growing list.
    const int spacing = RoundedShare(std::ssize(road), std::ssize(levels));
    for (std::ptrdiff_t place = 0; const int reached : levels) {
        // With too few entries to space them out, the level-ups go to the end one after another.
        // Either way the place only rises, so the levels stay in ascending order.
        place = spacing < 1 ? std::ssize(road) : std::min(place + spacing, std::ssize(road));
        road.insert(road.begin() + place, LevelUp(reached));
    }
}
}  // namespace

Milestone LevelUp(int playerLevel) { return Make(PlayerLevelUp, Join(playerLevel)); }
Milestone Gems(int gems) { return Make(AcquireGems, Join(gems)); }
Milestone SongOpened(int songId, ESongMode songMode) { return Make(OpenCustomSongPack, Join(songId), Describe(songMode)); }
Milestone MissionMastered(const PlayerMissionScaleKeyData& mission) { return Make(PlayerMissionScaleKey, ToJson(mission)); }

Milestone Instrument(std::string_view instrument) {
    return Make(AcquireInstrument, Join(static_cast<int>(Enum::Parse<EInstrumentType>(instrument))), instrument);
}

Milestone SongCompleted(int songId, ESongMode songMode, int medal) {
    Milestone milestone = Make(CompleteCustomSongPack, Join(songId), Describe(songMode));
    milestone.value_2 = Join(medal);
    return milestone;
}

std::vector<List> OfPublishedSongs(int likesInAStep) {
    const auto published = ServerAssetsLoaderManager::EAssetType::PublishedSongs;
    if (!ServerManager::Instance()->IsValidConnection() || ServerAssetsLoaderManager::Instance()->IsServerAssetLoading(published))
        return {};
    std::vector<List> groups;
    for (const UserSongData& song : UserSongManager::Instance()->UserSongs()) {
        const int likes = ServerPublishedSongsManager::Instance()->GetSongLikesWithId(song.uniqueId);
        // A negative count leaves the song out altogether, while 0 likes still give its
        // publication.
        if (likes < 0) continue;
        groups.push_back({SongPublished(song.songName)});
        // Rounds down to a whole step: 37 likes in steps of 10 give 30, and 7 give 0 and so no
        // milestone of likes. The minimum of 1 avoids a division by zero.
        const int reached = likes - likes % std::max(1, likesInAStep);
        if (reached > 0) groups.back().push_back(Make(SongLikes, Join(reached), song.songName));
    }
    return groups;
}

// The "0" is part of Identity(), so another text here would make publications that are already
// stored look new.
Milestone SongPublished(std::string_view songName) { return Make(PublishedSong, "0", songName); }

List PastEvents(int levelUps, int likesInAStep) {
    List road = MedalsAndInstruments();
    Random::Shuffle(road);
    // Taken out before the songs and level-ups go in, and put back after them, so nothing can land
    // ahead of it.
    const List first = TakeFirstPlayThrough(road);
    for (const List& group : OfPublishedSongs(likesInAStep)) {
        // Each group goes in as a whole, which keeps a song's likes right behind its publication.
        road.insert(road.begin() + (road.empty() ? 0 : Random::Int(0, std::ssize(road))), group.begin(), group.end());
    }
    SpreadLevelUps(road, levelUps);
    road.insert(road.begin(), first.begin(), first.end());
    // Places 0, 1, 2 and so on replace the date of making. They are too small for IsDated(), and
    // they sort before any real event recorded later.
    for (int place = 0; Milestone & milestone : road) milestone.time = Join(place++);
    return road;
}
}  // namespace Milestones
