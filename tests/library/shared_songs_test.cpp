/*
 * Plays the sharing of songs from the tap on a button to the record in the store, and compares
 * what the screen shows with what the backend holds. The common steps are to tap an action,
 * confirm it, wait until it is done and take away a message. One fixture runs a server process and
 * swaps data folders to change the player; the other keeps a backend inside the test, where calls
 * can fail, stall or lose their answer. Tests write records straight into that backend to act as
 * other players, and restart the game where something must have been saved or read anew.
 */
#include <thread>

#include "backend/core/backend_core.h"
#include "engine/data/unicode.h"
#include "engine/device/application.h"
#include "engine/sound/sound_log.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/gui_controller.h"
#include "game/library/packs/song_pack_mode_pop_up.h"
#include "game/library/shared/published_song_items_manager.h"
#include "game/ui/popups/message_pop_up.h"
#include "game/ui/styles/paper_button.h"
#include "tests/driver/child_process.h"
#include "tests/driver/composer_hands.h"
#include "tests/driver/library_test.h"
#include "tests/driver/screen_check.h"
#include "tests/driver/test_backend.h"

using testing::Contains, testing::ElementsAre, testing::StartsWith;

// Steps for both fixtures below. They work through the library's buttons, so the library must be
// open and the song's row must be in the tab that is showing.
class SharingWays : public LibraryWays {
protected:
    // A timeout here records a fatal failure but leaves only this helper, so the calling test
    // still runs on. The short wait afterwards lets the screen catch up before a test reads it.
    void AwaitAction() {
        ASSERT_TRUE(player.WaitUntil([] { return !SongActions::Instance()->IsBusy(); }, 120));
        player.Wait(0.4f);
    }
    // Likes take effect at once, while the other actions ask a question first. An action that asks
    // for more than a yes, such as a new name, has to be played by hand with TapOn and Confirm.
    void Do(std::string_view songId, std::string_view action) {
        TapOn(songId, action);
        if (action != "Like") Confirm();
        AwaitAction();
    }
    // Looking at the message also closes it, so a second call answers for the next message and not
    // for the same one. A message left open would lie over the buttons that the test taps next.
    bool TakeMessage() {
        if (!MessagePopUp::Instance()->IsShowing()) return false;
        Tap("OK Button");
        return true;
    }
};

// ---- Two installations

class TwoPlayersTest : public SharingWays {
protected:
    // The members exist before this body runs, so the server already has its address. It must be
    // set before the first StartOn, which starts the engine that connects to it.
    TwoPlayersTest() { BackendLine::SetAddressOption(server->Address()); }
    ~TwoPlayersTest() override { BackendLine::SetAddressOption(""); }

    // Stands for picking up another device: each name has a save folder of its own, and the same
    // name finds its earlier save again. The server is replaced in between but keeps its folder,
    // so what was published outlives the change. The player must have quit before the folder
    // changes. It ends when the published list has arrived, so that a test can look into it at
    // once.
    void StartOn(std::string_view device) {
        player.Quit();
        RestartServer();
        player.settings.dataFolder = Join(folder.Path(), "/", device);
        player.settings.seed += 1;
        player.StartEngine();
        // The server answers by the wall clock, which a test's frames outrun.
        Application::OnFrameBegin().Add(this, [] {
            // The manager may not exist yet in the first frames. Sleeping just while calls are
            // open keeps the rest of the run at full speed.
            const auto game = ServerManager::Instance();
            if (game && game->Client().HasOpenCalls()) std::this_thread::sleep_for(std::chrono::milliseconds(2));
        });
        player.GoToHub();
        OpenLibrary();
        ASSERT_TRUE(player.WaitUntil([] { return !Published().IsEmptyList(); }));
    }
    // It makes the list that all players get once in ten minutes, and at its start.
    void RestartServer() {
        // The address is copied first because reset() destroys its owner, and the old process has
        // to give up the port before the new one takes it. The game keeps its address option,
        // hence the same port: from "host:5000" the part after the last colon, "5000", is passed
        // on.
        const std::string address = server->Address();
        server.reset();
        server.emplace(folder.Path(), std::vector<std::string>{"--port", address.substr(address.rfind(':') + 1)});
    }
    // Four rising notes.
    std::string Compose(const std::string& name) {
        // Writes a song by hand in the composer and saves it under the name on the way out. The id
        // is looked up by that name at the end, so the name must not be in use among the player's
        // own songs.
        ComposerHands hands{player};
        Tap("New Song Button", 0);
        WaitForNextScreen();
        player.Wait(1);
        // The settings open by themselves in some cases only, so the window is closed where it is
        // there.
        if (player.CanTouch("Song Settings/Pop-up/Window/Close Button")) hands.Tap("Song Settings/Pop-up/Window/Close Button", 1);
        hands.EditTrack(0);
        // Beats 0 to 3 tap columns 0, 4, 8 and 12, each one row further than the last, starting
        // from the corner of the visible part so that the cells can be touched without scrolling.
        for (int beat = 0; beat < 4; ++beat) hands.TapCell(4 * beat, int(hands.View().Corner().y) + beat);
        hands.BackToList();
        hands.Tap("Exit Button");
        hands.Tap("Exit Question/Pop-up/Window/Buttons/Yes Button", 1);
        player.Type("Save Song/Pop-up/Window/Song Name", name);
        hands.Tap("New Button", 0);
        WaitForNextScreen();
        player.Wait(0.3f);
        return Own().GetMySongId(name);
    }
    // For the first publication of a player without a name, which is asked for before anything
    // else. It stops at the question that follows, so the caller still has to confirm and wait, or
    // to choose another song name first.
    void AskToPublish(const std::string& songId, std::string_view artist) {
        TapOn(songId, "Publish");
        player.Type("Player Name Ingame Canvas/Pop-up/Window/Name/Field", artist);
        Tap("Player Name Ingame Canvas/Pop-up/Window/Save Name Button", 3);
    }

    const TemporaryFolder folder;
    // Stands after the folder because it is started with its path: members are built in this order
    // and destroyed in reverse, so the process ends before its folder goes. It is optional so that
    // it can be replaced during a test.
    std::optional<ServerProcess> server{std::in_place, folder.Path(), std::vector<std::string>()};
};

// Anna publishes, Ben does everything a stranger may do and tries two things he may not, and Anna
// then looks at what has become of her song.
TEST_F(TwoPlayersTest, OnePublishesAndTheOtherFindsHearsLikesAndSolvesButCannotChangeIt) {
    StartOn("anna");
    const std::string annas = Compose("Quokka & me");
    AskToPublish(annas, "Anna");
    Confirm();
    AwaitAction();
    ASSERT_EQ(LikesShown(annas), "0");
    EXPECT_THAT(analytics.events, Contains("MySong_Publish Quokka & me"));

    StartOn("ben");
    // The space at the end doesn't make it a different name, so publishing has to ask for a new
    // one.
    const std::string bens = AddOwnSong("Quokka & me ", Tune(10));
    AskToPublish(bens, "Benno");
    // Each round first checks that the name before it was refused: the song's own name, then the
    // first two of the list. The third is accepted, which Confirm shows, and is listed without its
    // trailing space.
    for (const char* name : {"Space Hamster", "shit", "Quokka 2 "}) {
        ASSERT_FALSE(player.CanTouch("Yes Button")) << name;
        player.Type("New Name", name);
        Tap("Rename Button", 1);
    }
    Confirm();
    AwaitAction();
    OpenTab("Published");
    Search("Song", "quokka");
    EXPECT_THAT(NamesShown(), ElementsAre("Quokka & me", "Quokka 2"));
    EXPECT_TRUE(!ButtonOf(annas, "Unpublish").IsActive() && ButtonOf(bens, "Unpublish").IsActive());

    // Notes that sounded earlier are in the same log, so only those from this mark on belong to
    // the preview.
    const size_t mark = SoundLog::Notes().size();
    Tap(ButtonOf(annas, "Preview"), 1.5f);
    std::vector<int> heard;
    for (size_t note = mark; note < mark + 4; ++note) heard.push_back(SoundLog::Notes().at(note).note);
    // Finds the first neighbours where the left one is as high as the right one or higher.
    // Reaching the end means that the notes rise strictly: a repeated note would fail too.
    EXPECT_EQ(std::ranges::adjacent_find(heard, std::greater_equal()), heard.end()) << "they rise";
    Do(annas, "Like");
    EXPECT_EQ(LikesShown(annas), "1");

    // Both calls go past the buttons, which are inactive for him. That they had no effect shows
    // further down, when Anna still finds her name, her song and the like.
    Published().SetMySongAuthor(annas, "Benno");  // as a changed game would
    player.Wait(1);
    Published().UnpublishSong(annas);
    player.Wait(1);

    Open(annas, "Puzzles");
    SeeResults();
    EnterFromMap(1);
    pupil.PlayLevel();
    SeeResults();
    EXPECT_GT(Save().GetMyNewSongLevelStars(annas, 1), 0);
    // Progress is kept by song id, so stars won in one published song must not appear at the
    // other.
    EXPECT_EQ(Save().GetMyNewSongLevelStars(bens, 1), 0);
    Tap("Home Button", 0);
    WaitForNextScreen();
    EXPECT_THAT(NamesShown(), Contains("Quokka & me")) << "the list without the search, at that song";

    // Coming back also restarts the server, which makes its list anew. Without that, Anna would be
    // given the list from before the like.
    StartOn("anna");
    EXPECT_EQ(LikesShown(annas), "1");
    EXPECT_EQ(Published().GetListedSong(annas)->userName, "Anna");
    Do(annas, "Delete");
    // The second start shows that the deletion has reached both her save and the server, while
    // Ben's song has stayed.
    StartOn("anna");
    EXPECT_TRUE(Own().UserSongs().empty() && !Published().IsExistSongWithId(annas) && Published().IsExistSongWithId(bens));
}

// ---- One player and a backend that can be troubled

class SharedSongsTest : public SharingWays {
protected:
    // With the player's name already saved, publishing goes straight to its question, which is
    // what Do expects.
    void Start() {
        player.GoToHub();
        Save().SavePlayerSocialName("Anna");
        OpenLibrary();
    }
    // Lets that call of the next action on a published song go wrong, counted from 0; and says whether it came to it.
    bool DoWithTrouble(const std::string& id, std::string_view action, int step, ELineTrouble trouble) {
        // Requests to other paths are not counted, because the counter stands behind the path
        // check. With step 1 the first matching request finds 0 and passes, the second finds 1 and
        // gets the trouble, and the count of 2 afterwards says that the step was reached. The
        // handler refers to locals of this call, so it must be taken off before the return.
        int calls = 0;
        backend.trouble = [&](const BackendRequest& request) {
            return request.path.find("publishedSongs") != std::string::npos && calls++ == step ? trouble : ELineTrouble::None;
        };
        Do(id, action);
        backend.trouble = {};
        return calls > step;
    }

    TestBackend backend;
};

TEST_F(SharedSongsTest, ASongThatWasNeverSavedStaysAsItWasPublished) {
    Start();
    const std::string id = AddOwnSong("Quokka");
    // These two entries describe a song that is open in the composer without having been saved by
    // its author. Publishing must end that state, or the restart with unsaved changes would take
    // the song along with them.
    Save().SetUnnamedSequencerSong(id);
    Save().SetMySequencerSong("Quokka");
    Do(id, "Publish");
    player.GoTo(ESceneType::Sequencer);
    SequencerScreenMain::Instance()->SetSongChanged();
    player.RestartGame();
    EXPECT_TRUE(Own().IsMySongId(id));
}

TEST_F(SharedSongsTest, ASongThatAnotherDeviceHasPublishedStaysAsItWasPublished) {
    Start();
    const std::string id = AddOwnSong("Quokka");
    Do(id, "Publish");
    // Set after the publication this time, so that publishing here can't have cleared the mark.
    // The next start has to learn from the published list that the song must stay.
    Save().SetUnnamedSequencerSong(id);  // on this one the child has never saved it
    Save().SetMySequencerSong("Quokka");
    player.RestartGame();
    Start();
    player.GoTo(ESceneType::Sequencer);
    SequencerScreenMain::Instance()->SetSongChanged();
    player.RestartGame();
    EXPECT_TRUE(Own().IsMySongId(id));
}

TEST_F(SharedSongsTest, WhateverStepFailsTheScreenTellsTheTruthAndTheOwnSongStays) {
    Start();
    const std::string own = AddOwnSong("Quokka"), others = Published().PublishedSongs()[0].uniqueId;
    const std::string otherNode = "publishedSongs/" + Published().PublishedSongs()[0].serverPath;
    // Both checks read the store and not the game, so they also tell the truth where an answer was
    // lost after the write had been carried out.
    const auto isOut = [&] { return !backend.ReadRecord("publishedSongs/Quokka").empty(); };
    const auto isLiked = [&] { return !backend.ReadRecord(otherNode + "/playerLikes").empty(); };
    // Eight rounds, two troubles at four steps each. A round has to leave the song unpublished and
    // the like as it was, since the next one begins from there.
    for (const ELineTrouble trouble : {ELineTrouble::Fail, ELineTrouble::LoseAnswer}) {
        for (int step = 0; step < 4; ++step) {
            SCOPED_TRACE(Join(int(trouble), " at ", step));
            DoWithTrouble(own, "Publish", step, trouble);
            // A message is due exactly when the song didn't get out. A lost answer may still mean
            // that it did, and then a message would be wrong.
            EXPECT_EQ(TakeMessage(), !isOut());
            ASSERT_EQ(ButtonOf(own, "Publish").IsActive(), !isOut());
            // Where the trouble prevented it, it is done again on a working line, because the
            // following steps need a published song.
            if (!isOut()) Do(own, "Publish");

            OpenTab("Published");
            // The first turn changes the like and the second changes it back, so that giving and
            // withdrawing both meet the trouble.
            for (int turn = 0; turn < 2; ++turn) {
                const bool wasLiked = isLiked();
                DoWithTrouble(others, "Like", step, trouble);
                EXPECT_EQ(TakeMessage(), isLiked() == wasLiked);
                EXPECT_EQ(ButtonOf(others, "Like").Get<PaperButton>()->type == EGuiButtonType::Action, isLiked());
                EXPECT_EQ(LikesShown(others), backend.Read(otherNode + "/likes").Root().AsText());
                if (isLiked() == wasLiked) Do(others, "Like");
            }
            Search("Song", "quokka");
            DoWithTrouble(own, "Unpublish", step, trouble);
            EXPECT_EQ(TakeMessage(), isOut());
            // The search leaves at most this one song in the list, so the number of names is 1
            // while it is out and 0 afterwards.
            ASSERT_EQ(NamesShown().size(), isOut());
            if (isOut()) Do(own, "Unpublish");
            OpenTab("My Songs");
        }
    }
    Do(own, "Publish");
    // Deleting a published song includes taking it back. If that fails, the own copy has to stay
    // as well, or the author could no longer reach the published one.
    DoWithTrouble(own, "Delete", 1, ELineTrouble::Fail);
    EXPECT_TRUE(TakeMessage() && isOut());
    // The restart shows that the song with its notes is still in the save, and not just in memory.
    player.RestartGame();
    EXPECT_EQ(Own().GetMySongDataWithId(own)->songTracksData, Tune().songTracksData);
}

TEST_F(SharedSongsTest, APublicationShowsAlsoWhereTheLineGoesWithItsAnswerOrTheLibraryIsClosedMeanwhile) {
    Start();
    const std::string first = AddOwnSong("Quokka"), second = AddOwnSong("Wombat");
    // One entry is used up by each request for published songs: the first passes, the second loses
    // its answer, the third and fourth fail, and from the fifth on the line works again.
    std::deque<ELineTrouble> troubles{ELineTrouble::None, ELineTrouble::LoseAnswer, ELineTrouble::Fail, ELineTrouble::Fail};
    backend.trouble = [&](const BackendRequest& request) {
        if (troubles.empty() || request.path.find("publishedSongs") == std::string::npos) return ELineTrouble::None;
        const ELineTrouble next = troubles.front();
        troubles.pop_front();
        return next;
    };
    Do(first, "Publish");
    EXPECT_THAT(MessagePopUp::Instance()->textMessage->GetText(), StartsWith("No answer came"));
    EXPECT_TRUE(TakeMessage());
    // The message could only say that no answer came. Given some time, the game has to find out
    // that the song is published after all, and show its likes.
    player.Wait(5);
    EXPECT_EQ(LikesShown(first), "0");

    // Answers now take 30 frames, so the library closes while the publication is still under way.
    // Do can't be used here, as it would wait for the end first.
    backend.delayFrames = 30;
    TapOn(second, "Publish");
    Confirm();
    LibraryScreen::Instance()->Close();  // as a reconnection does
    player.Wait(3);
    OpenLibrary();
    EXPECT_EQ(LikesShown(second), "0");
}

TEST_F(SharedSongsTest, TheAuthorsSongsFollowANewNameAndComeBackButNotThoseOfANamesake) {
    // Another author's record that bears the very name Anna is about to choose. Were songs matched
    // by the author's name, this one would turn up among hers.
    StoreChanges namesakes = PublishedRecord("theirs", "Not mine", Tune());
    namesakes["userName"] = "Annabel";
    backend.Write("publishedSongs/Not mine", namesakes);
    Start();
    const std::string id = AddOwnSong("Quokka");
    Do(id, "Publish");
    Save().SavePlayerSocialName("Annabel");
    player.RestartGame();
    EXPECT_EQ(Own().GetMySongDataWithId(id)->userName, "Annabel");
    EXPECT_EQ(UserSongData::FromText(Save().GetUserSongDataNew())->userName, "Annabel") << "also for a start without the line";
    EXPECT_FALSE(Save().IsPlayerNameChanged());
    player.GoTo(ESceneType::Sequencer);
    EXPECT_TRUE(Own().IsMySongPublishedWithName("Quokka")) << "also without a visit to the library";
    EXPECT_EQ(backend.ReadRecord("publishedSongs/Quokka")["userName"], "Annabel");

    player.GoToHub();
    Own().RemoveMySongWithId(id);
    // Changes this one field and leaves the notes in the record, which are compared below. The
    // record now has the old name and is still hers, so the song must come back by who published
    // it.
    backend.Write("publishedSongs/Quokka", {{"userName", "Anna"}});  // as if it had been lost before the new name
    player.RestartGame();
    OpenLibrary();
    EXPECT_THAT(NamesShown(), ElementsAre("Quokka"));
    EXPECT_EQ(Own().GetMySongDataWithId(id)->songTracksData, Tune().songTracksData);
    // Without a line nothing can be fetched, so the song that came back must have been written to
    // the save.
    backend.isReachable = false;
    player.RestartGame();
    EXPECT_TRUE(Own().IsMySongId(id)) << "also without the line, though it had been removed";
}

TEST_F(SharedSongsTest, ASongThatWasTakenBackAndDeletedStaysAwayThoughTheServersListIsOlder) {
    Start();
    const std::string id = AddOwnSong("Quokka");
    Do(id, "Publish");
    // Kept from before the deletion, to be handed out later as an outdated list.
    const std::string list = backend.Read("publishedSongs").Root().Serialized();
    Do(id, "Delete");
    int reads = 0;
    backend.intercept = [&](const BackendRequest& request) {
        // Just the reading of the whole list is answered with the old text. Writes and single
        // songs still reach the real store, where the game can see that the song has gone.
        const bool isList = request.path == "publishedSongs" && !request.IsWrite();
        reads += isList;
        return isList ? std::optional(BackendResponse{Outcome::Done, list}) : std::nullopt;
    };
    player.RestartGame();
    OpenLibrary();
    // Without this the test would also pass if the list had not been asked for.
    EXPECT_GT(reads, 0);
    EXPECT_FALSE(Own().IsMySongId(id));
}

TEST_F(SharedSongsTest, ASongThatAnotherDeviceHasPublishedSinceTheStartIsTakenBackWhereItIsDeleted) {
    Start();
    const std::string id = AddOwnSong("Quokka");
    Do(id, "Publish");
    // Empties the list in the game but not in the store. Deleting must therefore ask the store
    // whether the song is out, instead of relying on what the game remembers.
    Published().TakeIn({});  // this one's list is older
    Do(id, "Delete");
    EXPECT_FALSE(Own().IsMySongId(id));
    EXPECT_TRUE(backend.ReadRecord("publishedSongs/Quokka").empty());

    const std::string unpublished = AddOwnSong("Wombat");
    // The next call gets no answer. The song isn't published, so its deletion must be done right
    // after the yes, without waiting for the line.
    backend.nextCalls = {ELineTrouble::Stall};
    TapOn(unpublished, "Delete");
    Confirm();
    EXPECT_FALSE(Own().IsMySongId(unpublished)) << "a silent line holds up nothing";
}

TEST_F(SharedSongsTest, ANameThatAClassmateHasJustTakenIsAskedForAnew) {
    Start();
    const std::string id = AddOwnSong("My Song 01");
    SaveManager::Instance()->SetMySequencerSong("My Song 01");
    // Written after the library has opened, so the game's own list doesn't know the name is taken.
    // The clash comes to light only after the first yes, and the question has to be asked again
    // for the new name.
    backend.Write("publishedSongs/My Song 01", PublishedRecord("theirs", "My Song 01", Tune(10)));
    TapOn(id, "Publish");
    Confirm();
    player.Wait(1);
    player.Type("New Name", "Quokka");
    Tap("Rename Button", 1);
    Confirm();
    AwaitAction();
    EXPECT_FALSE(TakeMessage());
    EXPECT_EQ(backend.ReadRecord("publishedSongs/Quokka")["uniqueId"], id);
    EXPECT_EQ(backend.ReadRecord("publishedSongs/My Song 01")["uniqueId"], "theirs");
    EXPECT_EQ(SaveManager::Instance()->MySequencerSong(), "Quokka");  // the composer still opens it
}

TEST_F(SharedSongsTest, WithItsSwitchOnSongsThatNobodyLikesGoAfterThreeDays) {
    Start();
    const struct {
        std::string name;
        double days;
        int likes;
        bool stays;
    } songs[] = {{"Old", 3.01, 0, false}, {"Older", 9, 0, false}, {"Young", 2.96, 0, true}, {"Liked", 9, 1, true}};
    for (const auto& song : songs) {
        StoreChanges record = PublishedRecord(song.name, song.name, Tune(), song.likes);
        record["userId"] = ServerManager::Instance()->GetUserId();
        record["autoRemoveTimer"] = Join((Clock::UtcNow() - TimeSpan::FromDays(song.days)).ticks);
        backend.Write("publishedSongs/" + song.name, record);
    }
    player.RestartGame();
    // Switched on after the restart and before the library opens, so that it already holds when
    // the list is gone through.
    Published().enableAutoRemoveTimer = true;
    OpenLibrary();
    ASSERT_TRUE(player.WaitUntil([] { return Published().IsDatabaseResultsDone(); }));
    for (const auto& song : songs) {
        EXPECT_EQ(Published().IsExistSongWithId(song.name), song.stays) << song.name;
        EXPECT_EQ(backend.ReadRecord("publishedSongs/" + song.name).empty(), !song.stays) << song.name;
    }
}

TEST_F(SharedSongsTest, OldLikesMoveToTheSongsAndALikeOfASongThatHasGoneSaysSo) {
    backend.Write("publishedSongs/Old", PublishedRecord("old", "Old", Tune(), 9000));
    player.GoToHub();
    // A save that still has its likes as one text. Opening the library has to move the like into
    // the song's record and then empty the entry, or it would be moved again at the next start.
    Save().SaveData("SongsLiked", "nothing..old");
    OpenLibrary("Published");
    EXPECT_EQ(backend.ReadRecord("publishedSongs/Old/playerLikes").size(), 1);
    EXPECT_TRUE(Published().IsPublishedSongLiked("old") && Save().GetSongsLiked().empty());
    // Storing nothing under the name removes the record while the game still lists the song. The
    // like then has to end with a message and without the row.
    backend.Write("publishedSongs", {{"Old", std::nullopt}});
    Do("old", "Like");
    EXPECT_TRUE(TakeMessage());
    EXPECT_THAT(NamesShown(), testing::Not(Contains("Old")));
}

TEST_F(SharedSongsTest, WhatAGuestHasLikedIsLikedAfterTheSignInAndCountsOnce) {
    backend.Write("publishedSongs/Old", PublishedRecord("old", "Old", Tune(), 9000));
    const auto likes = [&] { return backend.Read("publishedSongs/Old/likes").Root().AsText(); };
    player.GoToHub();
    AddOwnSong("Quokka");
    OpenLibrary("Published");
    Do("old", "Like");
    // One like on top of 9000. After the sign-in the same like must belong to the account:
    // withdrawing it below has to lead back to exactly 9000.
    EXPECT_EQ(likes(), "9001");
    SignInAs("robin");
    EXPECT_EQ(UserSongData::FromText(Save().GetUserSongDataNew())->userId, backend.UserIdOf("robin@example.org"));
    player.RestartGame();
    OpenLibrary("Published");
    EXPECT_TRUE(Published().IsPublishedSongLiked("old"));
    Do("old", "Like");
    EXPECT_FALSE(Published().IsPublishedSongLiked("old"));
    EXPECT_EQ(likes(), "9000");

    Do("old", "Like");
    ServerManager::Instance()->SignOut();
    // Another account in between makes sure that robin's likes are fetched for robin, and are not
    // merely left over from before the sign-out.
    SignInAs("sam");
    SignInAs("robin");
    EXPECT_TRUE(Published().IsPublishedSongLiked("old")) << "without a restart";
}

TEST_F(SharedSongsTest, AfterASignOutTheAuthorTakesItsSongBackOnAnotherDevice) {
    player.GoToHub();
    SignInAs("anna");
    Save().SavePlayerSocialName("Anna");
    const std::string id = AddOwnSong("Quokka");
    OpenLibrary();
    Do(id, "Publish");
    // After the logout the game connects anew, and the song must still belong to the account and
    // not to this device.
    PlayerSignInManager::Instance()->OnLogout();
    ServerConnectorManager::Instance()->ForceConnect();
    AwaitConnection();

    const TemporaryFolder device;
    player.Quit();
    // An empty folder stands for the other device. No song is added there, so the row to delete
    // can only come from what the account has published.
    player.settings.dataFolder = device.Path();
    player.GoToHub();
    SignInAs("anna");
    OpenLibrary();
    Do(id, "Delete");
    EXPECT_FALSE(TakeMessage());
    EXPECT_TRUE(backend.ReadRecord("publishedSongs/Quokka").empty());
}

TEST_F(SharedSongsTest, WhoseRememberedSignInIsRefusedSeesAndPublishesSongsAsAGuest) {
    player.GoToHub();
    SignInAs("anna");
    backend.Core().SetPassword("anna@example.org", "a new one");
    // The line is down during the restart, so the game starts with the remembered sign-in and
    // meets the refusal of the old password only when it connects later.
    backend.isReachable = false;
    player.RestartGame();
    backend.isReachable = true;
    player.Wait(1);
    AwaitConnection();
    Save().SavePlayerSocialName("Anna");
    const std::string id = AddOwnSong("Quokka");
    OpenLibrary();
    Do(id, "Publish");
    OpenTab("Published");
    // Fails if either is empty: the list must have been read and the song must have been written.
    EXPECT_FALSE(NamesShown().empty() || backend.ReadRecord("publishedSongs/Quokka").empty());
}

TEST_F(SharedSongsTest, TheListsAreOrderedByLikesAndNameAndTheNewOneHoldsTheNewest) {
    player.GoToHub();
    StoreChanges all;
    // Name, likes and time of publication. By likes d leads with 20; a and C both have 12 and
    // follow by name regardless of case, as plain character order would put C first; b is last
    // with 5.
    for (const auto& [name, likes, time] : {std::tuple("b", 5, 4), {"C", 12, 3}, {"a", 12, 0}, {"d", 20, 1}}) {
        StoreChanges record = PublishedRecord(name, name, Tune(), likes);
        record["publishedTimestamp"] = time;
        all[name] = StoreValue(record);
    }
    OpenLibrary("Published");
    // Has to be set before the list is taken in. The two newest are b with time 4 and C with time
    // 3, and among them likes decide again, so C stands before b.
    PublishedSongItemsManager::Instance()->newSongListMax = 2;
    Published().TakeIn(JsonDocument(StoreValue(all).AsJson()).Root());
    EXPECT_THAT(NamesShown(), ElementsAre("d", "a", "C", "b"));
    OpenTab("New");
    EXPECT_THAT(NamesShown(), ElementsAre("C", "b"));
}

TEST_F(SharedSongsTest, WhatOtherPlayersStoreLeavesTheListWholeAndTheGameRunning) {
    const std::string tracks = SongJson::TracksText(Tune().songTracksData);
    // Each entry replaces some fields of a sound record: markup and line breaks, other scripts and
    // very long names, values of the wrong kind, numbers far out of range, unknown instruments,
    // texts that break off and fields that are missing.
    const std::vector<StoreChanges> oddities{
        {{"songName", "<color=#ff0000><b>big"}, {"userName", "</b>\n\n"}},
        {{"songName", "أغنية 歌 🎵"}, {"userName", std::string(3000, 'W')}, {"songGenre", "Polka"}},
        {{"songName", std::string(5000, 'W')}, {"mapLevelCount", "xyz"}, {"userId", "a/../b"}, {"userName", std::nullopt}},
        {{"jsonMainData",
          R"({"songLengthBars":2000000000,"tempo":1e30,"timeSignature":9,"scaleType":-4,"scaleKey":777,"scale":99})"}},
        {{"jsonTracksData", R"({"array":[{"instrumentName":"Piano_Upright","trackNumber":1,"noteGridX":[0,4,2147483647,-1],)"
                            R"("noteGridY":[7,9999,7,7],"noteLengthSteps":[2147483647,4,4,4]},{"instrumentName":"Kazoo"}]})"}},
        {{"jsonMainData", R"({"songLengthBars":1,"tem)"}, {"jsonTracksData", tracks.substr(0, tracks.size() - 8)}},
        {{"jsonMainData", "?"}, {"jsonTracksData", std::nullopt}}};
    for (size_t index = 0; index < oddities.size(); ++index) {
        // Falling numbers of likes put the odd songs at the top of the list in the order of their
        // index, where they are on the screen for the check.
        StoreChanges record = PublishedRecord(Join("odd", index), Join("Odd ", index), Tune(), 2'000'000'000 - int(index));
        for (const auto& [key, value] : oddities[index]) record[key] = value;
        backend.Write(Join("publishedSongs/odd", index), record);
    }
    player.SetScreen(720, 540);
    player.GoToHub();
    OpenLibrary("Published");
    EXPECT_EQ(Published().PublishedSongs().size(), backend.Read("publishedSongs").Root().Size());
    ExpectSoundScreen(player, "library_odd_songs");
    for (size_t index = 0; index < oddities.size(); ++index) {
        const std::string id = Join("odd", index);
        SCOPED_TRACE(id);
        Tap(ButtonOf(id, "Preview"), 1);
        Tap(*SongRow(id).Child("Names"));
        TapOn(id, "Select");
        EXPECT_THAT(ScreenFaults(), testing::IsEmpty());
        for (const char* mode : {"Puzzles", "Concert", "Composer"}) {
            // For the first three a single mode is enough; the broken music of the others has to
            // be opened in each.
            if (index < 3 && mode != std::string("Puzzles")) continue;  // their notes are sound
            Tap(Join("Choices/", mode, " Button"), 2);
            // A mode may refuse such a song with a message, after which the choice has to be
            // opened again. If a mode did start, going back to the hub has to bring the choice
            // back, as the next round taps it directly.
            if (TakeMessage()) TapOn(id, "Select");
            if (SceneLauncher::IsHub()) continue;
            player.GoToHub();
            player.Wait(0.3f);
        }
        Tap("Song Pack Mode Canvas/Pop-up/Window/Close Button");
    }
}
