/*
 * Puts the game into a known place, sends events through AnalyticsManager and PuzzleAnalytics, and
 * compares the exact texts that arrive in analytics.events. The managers are singletons that live
 * on from row to row, so each row calls Play first, which sets the state the texts are built from
 * and empties the list. The last test takes the recording sink away and looks at the files on disk
 * instead.
 */
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "game/analytics/analytics_manager.h"
#include "game/analytics/puzzle_analytics.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/music/theory/note_manager.h"
#include "tests/driver/core_test.h"

using namespace testing;

namespace {
using Events = std::vector<std::string>;
// Both stand for "no song pack" and reach the game as pack -1; Play tells them apart by the song
// name.
constexpr int OwnSong = -2, Practice = -1;

class AnalyticsTest : public CoreTest {
protected:
    // The second puzzle of level 4, on Hard in the Extreme mode.
    void Play(int pack, ELevelType kind = ELevelType::Melody) {
        GameController& game = *GameController::Instance();
        // OwnSong (-2) is raised to -1, so it differs from Practice just by the name "Rain" set
        // below.
        game.currentSongPackID = std::max(pack, -1);
        game.currentMySondID = game.currentMySongName = pack == OwnSong ? "Rain" : "";
        // Difficulty and mode go into the pack's number: 3 on Hard in Extreme is expected as
        // 50003, while the tutorial pack 1 stays 1.
        game.mapSongDifficulty = pack == 1 ? ESongDifficulty::Tutorial : ESongDifficulty::Hard;
        game.mapSongMode = pack == 1 ? ESongMode::Default : ESongMode::Extreme;
        // The puzzle number counts from 0 but is sent counting from 1, so 4 and 1 here appear as
        // "4 2" in the texts.
        game.currentLevelNumber = 4, game.currentPuzzleNumber = 1;
        game.currentLevelType = kind;
        game.currentPuzzleInstrument = "Bass_Pop";
        NoteManager::Instance()->SetCurrentScaleKey(ScaleType::Minor, Note::D1);
        // Comes last, so that nothing sent while the state was being set counts as a result.
        analytics.events.clear();
    }
};

// Besides plain texts, the rows hold the edges: an empty list means that the event must be held
// back, ages -1 and 6 fall into 0_5 and 6_12, 64 and 65 part at Over_64, and an error text loses
// blanks, quotes, line breaks and signs, so that "No "user" #7" becomes Nouser7.
TEST_F(AnalyticsTest, EventsTellWhatIsBeingPlayed) {
    using A = AnalyticsManager&;
    const struct {
        int pack;
        void (*send)(A);
        Events sent;
    } cases[] = {
        {3, [](A a) { a.SendPuzzleStartEvent(); }, {"PuzzleStart 50003 4 2 0"}},
        {OwnSong, [](A a) { a.SendPuzzleStartEvent(), a.SendPlayerLevelUpEvent(); }, {}},
        {OwnSong, [](A a) { a.SendPuzzleZoomInEvent(); }, {"ButtonPuzzleZoomIn -1 4 2"}},
        {0, [](A a) { a.SendLastPlayedLevelEvent(), a.SendMapHomeButtonEvent(); }, {"MapHomeButton"}},
        {OwnSong, [](A a) { a.SendMapSignPostEvent(ESceneType::Concert); }, {"MapSignPost Concert"}},
        {OwnSong,
         [](A a) {
             // The pack comes from the argument and not from the song being played: pack 4 on
             // Medium gives 20004 although an own song is on.
             a.SendSongPackSelectAction(ESongPackActionEvent::Puzzles, {4, ESongDifficulty::Medium});
         },
         {"SongPackSelectAction_Puzzles 20004"}},
        {3,
         [](A a) { a.SendPerformanceNpcEvent(EPerformanceMode::Intro, "Drum_Pop", true); },
         {"PerformanceNpcTap 50003 Intro Drum_Pop Mute"}},
        {OwnSong, [](A a) { a.SendPerformanceStopButtonEvent({}); }, {"PerformanceStop"}},
        {3, [](A a) { a.SendConcertPianoKeyboardOpenEvent(); }, {"ConcertPianoKeyboardOpen Bass_Pop 50003"}},
        {OwnSong,
         [](A a) { a.SendPuzzleMidiKeyboardPressKeyEvent("C4", false); },
         {"PuzzleMidiKeyboardPressKey Bass_Pop Rain 4 2 C4 False"}},
        {3,
         [](A a) { a.SendResourceEventSink(EPriceType::Coins, 20, EPurchaseCategory::LifeRefill, "HeartRefill"); },
         {"CurrencySpent LifeRefill Coins 20"}},
        {3,
         [](A a) { a.SendInAppMessageCloseEvent(EAgeGroupEvent::Age_6_12, EMessageAction::OpenCoinShop, -1); },
         {"IAM_Close_IAM_OpenCoinShop Age_6_12"}},
        {3, [](A a) { a.SendInAppMessageEvent(EAgeGroupEvent::MaxValue, EMessageAction::GameEconomy, 2); }, {}},
        {3, [](A a) { a.SendUserAgeEvent(-1), a.SendUserAgeEvent(6); }, {"User_Age_0_5", "User_Age_6_12"}},
        {3, [](A a) { a.SendUserAgeEvent(64), a.SendUserAgeEvent(65); }, {"User_Age_55_64", "User_Age_Over_64"}},
        {3, [](A a) { a.SendSocialSignInEventAppleError("No \"user\"\n#7"); }, {"SocialSignIn_Apple_Error_Nouser7"}},
    };
    for (const auto& [pack, send, sent] : cases) {
        Play(pack);
        send(*AnalyticsManager::Instance());
        EXPECT_EQ(analytics.events, sent);
    }
}

// The kind of song chooses the event's name and the order of its fields. A failed melody adds a
// second event for a pack song and an own song, but none for the tutorial. Stairs is written as
// Scale for an own song and as Stairs in practice.
TEST_F(AnalyticsTest, APuzzlesCountsGoOutOnceInTheFormOfItsKindOfSong) {
    const struct {
        int pack;
        ELevelType kind;
        Events sent;
    } cases[] = {
        {3,
         ELevelType::Melody,
         {"PuzzleData Age_0_5 50003 4 2 Melody False ExitLevel 1 0 0 0 0 1 0", "FailedCustomMelodyPuzzleFloatingExitToMap"}},
        {1,
         ELevelType::Interval,
         {"PuzzleDataTutorial Age_0_5 1 4 2 Interval False ExitLevel 1 0 0 0 0 1 0 False False True False"}},
        {OwnSong,
         ELevelType::Stairs,
         {"PuzzleDataMySong Age_0_5 Rain 4 2 Scale False 1 0 0 0 0 1 0 ExitLevel", "FailedMySongMelodyPuzzleFloatingExitToMap"}},
    };
    for (const auto& [pack, kind, sent] : cases) {
        Play(pack, kind);
        PuzzleAnalytics& counts = *PuzzleAnalytics::Instance();
        // The same counts are added in every row, and each row still expects 1 and not 2 or 3:
        // SendData has to start the counts anew, as Play doesn't touch them.
        counts.AddSoloTap(), counts.AddLivesLost(), counts.SetExitLevel();
        // Set for all rows, but just the tutorial's text has the four step flags, where it is the
        // single True.
        counts.tutorialSteps.isNoteDrag = true;
        counts.SendData();
        EXPECT_EQ(analytics.events, sent);
    }
    // Nothing is counted before this send, so the zeros and the Invalid way out also show that
    // nothing is left from the loop.
    Play(Practice, ELevelType::Stairs);
    PuzzleAnalytics::Instance()->SendData();
    EXPECT_THAT(analytics.events,
                ElementsAre(AllOf(StartsWith("PuzzleDataPractice"), EndsWith("Stairs 2 False 0 0 0 0 0 0 Invalid"))));
}

TEST_F(AnalyticsTest, TheTunersSwitchSilencesAll) {
    Play(3);
    // Both senders must obey the switch, so an event of each is tried after it is turned off.
    Tuner::Instance()->isBackendAnalytics = false;
    AnalyticsManager::Instance()->SetUserId("anna");
    AnalyticsManager::Instance()->SendPuzzleEndSoloJumpEvent();
    PuzzleAnalytics::Instance()->SendData();
    EXPECT_THAT(analytics.events, IsEmpty());
}

TEST_F(AnalyticsTest, TheFileIsWrittenOnlyWithConsentAndStaysSmall) {
    // Without the recording sink the events go the way they go in the game, to the files.
    AnalyticsSink::Replace(nullptr);
    AnalyticsManager& manager = *AnalyticsManager::Instance();
    // Sent before consent, this event must neither make the folder nor turn up later.
    manager.SendMySongPublishEvent("Before");
    EXPECT_FALSE(Files::Exists("analytics"));

    AnalyticsSink::SetCollectionEnabled(true);
    manager.SetUserId("anna");
    manager.SendMySongPublishEvent("A \"song\"\n");
    // Parsing the whole file as one document works because it holds a single line: the event
    // before consent wasn't kept, and setting the user id writes none.
    const JsonDocument line(Files::Read(AnalyticsSink::File).value());
    EXPECT_EQ(line.Root()["userId"].Text(), "anna");
    EXPECT_EQ(line.Root()["parameters"]["SongName"].Text(), "A \"song\"\n");

    // 400 names of 1000 letters make over 400,000 characters, enough to fill the file and push it
    // aside for a new one.
    for (int count = 0; count < 400; ++count) manager.SendMySongPublishEvent(std::string(1000, 'x'));
    for (const char* file : {AnalyticsSink::File, AnalyticsSink::OlderFile}) {
        EXPECT_LE(Files::Read(file).value().size(), AnalyticsSink::LargestFile);
    }
    // However often the file is begun anew, one older file stays beside it and no third appears.
    EXPECT_THAT(Files::List("analytics"), SizeIs(2));
}
}  // namespace
