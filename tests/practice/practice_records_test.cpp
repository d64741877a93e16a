/*
 * Checks how practice runs are stored, numbered, merged and sent to the statistics. A run lives in
 * the save under PracticeRunData_ and its number, and the tests write such texts by hand, restart
 * the game and read back what it made of them. A test backend stands for the server, so that
 * accounts, records and a dead line can be tried as well. Ids pairs each loaded run with its
 * number, which shows gaps and order at once.
 */
#include "game/backend/server_manager.h"
#include "tests/driver/test_backend.h"
#include "tests/practice/practice_test.h"

using testing::Contains, testing::Ne, testing::Not, testing::StartsWith;
using testing::ElementsAre, testing::MatchesRegex, testing::Pair;

namespace {
class PracticeRecordsTest : public PracticeTest {
protected:
    static std::string Run(std::string_view id) { return Join(R"({"practiceRunId":")", id, R"(","theme":"Melody"})"); }
    static std::vector<std::pair<int, std::string>> Ids() {
        std::vector<std::pair<int, std::string>> ids;
        for (const PlayerPracticeRunData& run : Runs()) ids.emplace_back(run.storageIndex, run.practiceRunId);
        return ids;
    }
    static std::string UserId() { return *ServerManager::Instance()->GetUserId(); }

    TestBackend backend;
};

TEST_F(PracticeRecordsTest, ARunIsStoredAsEighteenTexts) {
    player.GoToHub();
    // The tempo of 97.6 is stored as 97, without its fraction, and the key G as 7, its semitones
    // above C.
    Practice().ApplyPreset(
        {.scaleType = ScaleType::Major_Pentatonic, .scaleKey = Note::G1, .tempo = 97.6f, .scaleNoteAmount = 5});
    AddRun(1);
    // The key G is asked for here too, but the run of this theme is expected with key 0 and the
    // major scale.
    Practice().ApplyPreset({.theme = ELevelType::RiverMelody, .scaleKey = Note::G1});
    AddRun(4, false);
    // All values are texts, numbers and truth values included. The time is matched by its 18
    // digits alone, since it changes with each run of the test.
    EXPECT_THAT(Save().FetchData("PracticeRunData_0"),
                MatchesRegex(R"(\{"practiceRunId":"","instrument":"Piano_Upright","theme":"Stairs","difficulty":"Easy",)"
                             R"("scaleType":"Major Pentatonic","scaleKey":"7","timeSignature":"FourByFour","tempo":"97",)"
                             R"("completed":"True","mistakes":"1","playTime":"0","timestamp":"[0-9]{18}","scaleNoteAmount":"5",)"
                             R"("scaleNoteType":"Single Note","melodyPattern":"","intervalProgression":"",)"
                             R"("intervalDegree":"","chordProgression":""\})"));
    player.RestartGame();
    ASSERT_EQ(Runs().size(), 2);
    EXPECT_EQ(Runs()[0].ScaleType(), ScaleType::Major_Pentatonic);
    EXPECT_EQ(Runs()[1].scaleType + Runs()[1].scaleKey + Runs()[1].completed, "Major0False");
}

TEST_F(PracticeRecordsTest, AnUnreadableOrMissingRunCostsNoOther) {
    player.GoToHub();
    // Leaves gaps at 2 and from 4 to 9, a text that breaks off at 1, and at 11 valid JSON that
    // isn't a run.
    for (const auto& [number, text] :
         {std::pair(0, Run("a")), {1, "{\"practiceRu"}, {3, Run("b")}, {10, Run("c")}, {11, "[7]"}}) {
        Save().SaveData(Join("PracticeRunData_", number), text);
    }
    player.RestartGame();
    AddRun();
    // The new run gets 12: one past the highest number in use, although 11 holds nothing readable
    // and would otherwise be overwritten.
    EXPECT_THAT(Ids(), ElementsAre(Pair(0, "a"), Pair(3, "b"), Pair(10, "c"), Pair(12, "")));
    EXPECT_EQ(Save().FetchData("PracticeRunData_11"), "[7]");
}

TEST_F(PracticeRecordsTest, ASolvedRunThatIsLeftIsThereOnceAlsoBesideOneFromAnotherDevice) {
    player.GoToHub();
    Practice().CreatePracticeTracks();
    ASSERT_TRUE(player.WaitUntil([] { return !Practice().IsCreatingTracks(); }));
    AddRun();
    Save().SaveData("PracticeRunData_1", Run("other"));
    Practice().LoadPracticeRunData();
    // The same run again, now as one that was left. It is already stored as solved, so only that
    // one and the other device's remain.
    AddRun(0, false);
    EXPECT_EQ(Runs().size(), 2);
}

TEST_F(PracticeRecordsTest, OlderListsAreAppendedOnce) {
    player.GoToHub();
    const std::string robin = backend.CreateAccount("robin@example.org", Password);
    SignInAs("robin");
    Save().SaveData("PracticeRunData_0", Run("new"));
    Save().SaveData("PracticeRunData_1", Run("a"));
    // Run a is in the save and in the old list, and must not appear twice; b and c follow at the
    // next free numbers, 2 and 3.
    Save().SaveData("PlayerPracticeRunsData", Join("{\"array\":[", Run("a"), ",", Run("b"), "]}"));
    Save().SaveData("PlayerPracticeRunsData2", Join("{\"array\":[", Run("c"), "]}"));
    // The second start finds the old lists emptied and must append nothing.
    for (int start = 0; start < 2; ++start) {
        player.RestartGame();
        EXPECT_THAT(Ids(), ElementsAre(Pair(0, "new"), Pair(1, "a"), Pair(2, "b"), Pair(3, "c")));
        EXPECT_EQ(Save().FetchData("PlayerPracticeRunsData2"), "");
    }
    player.Wait(2);
    const TestBackend::Record record = backend.ReadRecord("users/" + robin);
    EXPECT_TRUE(record.contains("PracticeRunData_3"));
    // An old entry may remain in the record, but only with an empty text.
    EXPECT_THAT(record, Not(Contains(Pair(StartsWith("PlayerPracticeRunsData"), Ne("")))));
}

TEST_F(PracticeRecordsTest, AnotherAccountBringsItsOwnRunsAndOptions) {
    player.GoToHub();
    backend.CreateAccount("robin@example.org", Password);
    const std::string kim = backend.CreateAccount("kim@example.org", Password);
    backend.Write("users/" + kim, {{"PlayerCoins", "7"}, {"Practice_Theme", "Chord"}, {"PracticeRunData_0", Run("kim")}});
    SignInAs("robin");
    // Two runs for robin, so that a leftover would show among kim's, who has one.
    AddRun(), AddRun();
    player.Wait(2);
    SignInAs("kim");
    player.Wait(2);
    EXPECT_THAT(Ids(), ElementsAre(Pair(0, "kim")));
    EXPECT_EQ(Practice().CurrentGameType(), ELevelType::Chord);
    // Kim's statistics receive her own stored run and none of robin's.
    EXPECT_THAT(backend.ReadRecord("playerStats/" + kim + "/practiceRuns"), ElementsAre(Pair("0", Runs()[0].Json())));
}

TEST_F(PracticeRecordsTest, ARunGoesToTheStatisticsAndADeadLineHoldsNobodyUp) {
    player.GoToHub();
    AddRun();
    ASSERT_TRUE(player.WaitUntil([] { return !Practice().IsSavingPracticeRunData(); }, 2));
    const std::string path = Join("playerStats/", UserId(), "/practiceRuns");
    EXPECT_THAT(backend.ReadRecord(path), ElementsAre(Pair("0", Runs()[0].Json())));

    // From here on requests get no answer; saving must still come to an end within 3 seconds.
    backend.trouble = [](const BackendRequest&) { return ELineTrouble::Stall; };
    AddRun(3);
    EXPECT_TRUE(player.WaitUntil([] { return !Practice().IsSavingPracticeRunData(); }, 3));
    backend.trouble = {};
    // With the line restored, the next start sends the run that was held back, and the first isn't
    // doubled.
    player.RestartGame();
    player.Wait(2);
    EXPECT_THAT(backend.ReadRecord(path), ElementsAre(Pair("0", Runs()[0].Json()), Pair("1", Runs()[1].Json())));
}
}  // namespace
