// Two players take turns on two devices, with and without a line, and nothing that either has earned gets lost.

#include <random>

#include "engine/data/preferences.h"
#include "engine/data/unicode.h"
#include "game/progression/trophies/trophy_road_manager.h"
#include "tests/core/save/save_fixture.h"

namespace {
constexpr int Rounds = 60;

// What a player must still have at the end, kept beside the game and across both devices.
struct Earned {
    std::map<std::string, int> most;          // by the save's key
    std::set<std::string> songs, runs, gems;  // by their ids, and the gems by their number

    bool operator==(const Earned&) const = default;
};

std::vector<std::string> StoredSongs() {
    // Songs are joined by two dots, which a name may hold as well; only between two braces do they
    // part songs.
    const std::string list = Unicode::Replace(Save().GetUserSongDataNew(), "}..{", "}\n{");
    return list.empty() ? std::vector<std::string>() : Unicode::Split(list, "\n");
}
std::string FieldOf(const std::string& json, std::string_view field) {
    return std::string(JsonDocument(json).Root()[field].Text());
}

class MergeFuzzTest : public SaveTest, public testing::WithParamInterface<unsigned> {
protected:
    void Earn(Earned& earned) {
        const std::string id = Join("id", ++m_LastId);
        const int amount = Roll(1, 5);
        // Raises a value, or leaves it. This device may lag behind the other one, so the expected
        // value is compared apart: with 5 earned there and 2 here, a 3 is saved and 5 is still
        // expected.
        const auto reach = [&](const std::string& key) {
            const int reached =
                std::max(Preferences::GetString(key).empty() ? 0 : std::stoi(Preferences::GetString(key)), amount);
            Save().SaveData(key, Join(reached));
            earned.most[key] = std::max(earned.most[key], reached);
        };
        switch (Roll(0, 7)) {
            case 0: return reach(Join("LevelStars.song.", amount));
            case 1: return reach("Profile_SongPack_Chord");
            case 2: {
                // Adds to what this device knows. Experience that two devices gain apart isn't
                // summed; the highest total counts.
                Save().SavePlayerExp(Save().PlayerExp() + amount);
                earned.most["PlayerExp"] = std::max(earned.most["PlayerExp"], Save().PlayerExp());
                return;
            }
            case 3: {
                // The first free number on this device. The other device may give the same one to
                // another run, so the id tells them apart.
                int free = 0;
                while (Preferences::Has(Join("PracticeRunData_", free))) ++free;
                Save().SaveData(Join("PracticeRunData_", free), Join(R"({"practiceRunId":")", id, "\"}"));
                earned.runs.insert(id);
                return;
            }
            case 4: {
                // The amount differs at each deed, so that it can serve as the name of this gift.
                Save().AddPlayerDiamonds(m_LastId);
                earned.gems.insert(Join(m_LastId));
                return;
            }
            // There are five names only, so that songs of one name meet.
            case 5: return Compose(earned, id, Join("My Song 0", amount));
            default: return EditOrDelete(earned, id);
        }
    }

    static void Store(const std::vector<std::string>& songs) {
        std::string list;
        for (const std::string& song : songs) list += Join(list.empty() ? "" : "..", song);
        Save().SetUserSongDataNew(list);
    }
    void Compose(Earned& earned, const std::string& id, const std::string& name) {
        std::vector<std::string> songs = StoredSongs();
        songs.push_back(Join(R"({"uniqueId":")", id, R"(","songName":")", name, "\"}"));
        Store(songs);
        earned.songs.insert(id);
    }
    void EditOrDelete(Earned& earned, const std::string& newId) {
        std::vector<std::string> songs = StoredSongs();
        if (songs.empty()) return;
        const int index = Roll(0, static_cast<int>(songs.size()) - 1);
        // Copied before the erase, which takes the song away.
        const std::string id = FieldOf(songs[index], "uniqueId"), name = FieldOf(songs[index], "songName");
        songs.erase(songs.begin() + index);
        // Without this mark a merge could take the song for one that the other device has added,
        // and bring it back.
        Save().SetUserSongReplaced(id, true);
        Store(songs);
        earned.songs.erase(id);
        // In half the cases it was an edit: the song returns under its name with a new id.
        if (Roll(0, 1) == 0) Compose(earned, newId, name);
    }

    static Earned EarnedIn(const Earned& expected) {
        Earned found;
        // The zero in front turns a missing value into 0 and changes no number.
        for (const auto& [key, unused] : expected.most) found.most[key] = std::stoi("0" + Preferences::GetString(key));
        for (const std::string& song : StoredSongs()) found.songs.insert(FieldOf(song, "uniqueId"));
        for (const auto& [key, unused] : Preferences::WithPrefix("PracticeRunData_"))
            found.runs.insert(FieldOf(Preferences::GetString(key), "practiceRunId"));
        // The gifts are found again as milestones of the trophy road, by their amount; no list
        // counts as an empty one.
        const auto road = TrophyRoadMilestoneData::ReadList(Save().GetTrophyRoadMilestoneData(), "road");
        for (const auto& milestone : road.value_or(TrophyRoadMilestoneData::List())) {
            if (milestone.Type() == ETrophyRoadMilestone::AcquireGems) found.gems.insert(milestone.value_1);
        }
        return found;
    }

    TestBackend::Record MergedRecord() {
        TestBackend::Record record = Record();
        for (const char* key : {"Writer", "RegistrationToken"}) record.erase(key);
        return record;
    }

    // The game's own chance begins anew at each start.
    int Roll(int from, int to) { return std::uniform_int_distribution(from, to)(m_Dice); }

    // One seed gives the same rolls at each run, so a failure can be repeated.
    std::mt19937 m_Dice{GetParam()};
    int m_LastId = 0;
};
}  // namespace

INSTANTIATE_TEST_SUITE_P(Dice, MergeFuzzTest, testing::Values(1, 7, 15));

TEST_P(MergeFuzzTest, NothingEarnedIsLostAndASecondMergeChangesNothing) {
    const std::string devices[] = {player.settings.dataFolder, player.settings.dataFolder + "-next"};
    std::map<std::string, Earned> players;
    for (const char* name : {"anna", "ben"}) {
        account = name;
        WriteRecord({{"PlayerExp", "1"}});
        players[name].most["PlayerExp"] = 1;
    }
    const auto takeTurn = [&](const std::string& device, const std::string& name) {
        player.settings.dataFolder = device;
        account = name;
        RestartOnline();
        TrophyRoadManager::Instance()->Init();
    };

    for (int round = 0; round < Rounds; ++round) {
        // Roll includes both ends, so 0 and 1 give Anna and 2 gives Ben: she plays about twice as
        // often.
        const auto& [name, unused] = *std::next(players.begin(), Roll(0, 2) / 2);
        takeTurn(devices[Roll(0, 1)], name);
        if (Roll(0, 1) == 0) {  // a start without a line
            // The online start before has opened the account; the second start finds no line and
            // goes on from the disk.
            backend.isReachable = false;
            player.Frames();
            Restart();
            TrophyRoadManager::Instance()->Init();
        }
        for (int deed = Roll(1, 4); deed > 0; --deed) Earn(players[name]);
        if (Roll(0, 1) == 0) Settle();
        player.Frames();
        player.StopEngine();  // killed, perhaps before it was sent
        backend.isReachable = true;
    }

    for (const auto& [name, earned] : players) {
        // The first visit hands in what a device still holds, the second brings it what the other
        // one handed in after it.
        for (int visit = 0; visit < 2; ++visit) {
            for (const std::string& device : devices) takeTurn(device, name);
        }
        for (const std::string& device : devices) {
            account = name;
            // Read before the start and again after it: with nothing new to merge, both must be
            // equal.
            const auto record = MergedRecord();
            takeTurn(device, name);
            EXPECT_EQ(MergedRecord(), record) << name << ": the merge before has left something";
            const Earned found = EarnedIn(earned);
            EXPECT_EQ(found.most, earned.most) << name;
            EXPECT_EQ(found.songs, earned.songs) << name;
            EXPECT_EQ(found.runs, earned.runs) << name;
            EXPECT_EQ(found.gems, earned.gems) << name;
            std::set<std::string> names;
            // insert tells whether the name was new, so two songs of one name fail here.
            for (const std::string& song : StoredSongs()) EXPECT_TRUE(names.insert(FieldOf(song, "songName")).second);
        }
    }
}
