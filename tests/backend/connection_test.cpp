/*
 * Plays the game's online side against a test backend and checks what is left in its databases, in
 * the managers' flags and in the save. A typical test prepares `backend`, calls RestartOnline()
 * and lets frames pass through `player` before it looks. Faults come from `backend.trouble`, which
 * judges each request, from `backend.nextCalls`, or from `backend.isReachable`. Data meant for the
 * start must be written before the restart, and a manager's Instance() is asked for again after
 * it. ListeningManager and NewManager() serve the tests of the base that database managers share.
 */
#include "engine/data/files.h"
#include "engine/data/http.h"
#include "game/backend/data/numbered_cells.h"
#include "game/backend/data/server_assets_loader_manager.h"
#include "game/backend/data/server_email_list_manager.h"
#include "game/backend/data/server_error_report_manager.h"
#include "game/backend/geolocation.h"
#include "game/core/context/tuner.h"
#include "tests/core/save/save_fixture.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;
using testing::Pair;

// A manager that tells what its hooks have heard.
struct ListeningManager : ServerDatabaseActionManager {
    // Keeps the order of the calls, so one ElementsAre can check both which hooks ran and that
    // none ran twice.
    std::vector<std::string> heard;

    // Hands out the reference held by the base, which the tests pass back into operations such as
    // PushData() and SetDataValue().
    const DatabaseReference& Main() const { return m_MainDatabaseRef; }
    void OnReadDatabaseSuccess() override { heard.push_back("read"); }
    void OnReadDatabaseFailure() override { heard.push_back("read failed"); }
    void SuccessSongLikeAction(const std::string& id, bool) override { heard.push_back("liked " + id); }
    void FailureSongLikeAction(const std::string& id, bool) override { heard.push_back("not liked " + id); }
};
COMPONENT(ListeningManager, ServerDatabaseActionManager)

namespace {
constexpr EDatabase Europe = EDatabase::Europe;

class ConnectionTest : public SaveTest {
protected:
    // The path is set before Init(), so that Init() already finds it. The returned reference
    // belongs to a component of a new object called "Manager".
    ListeningManager& NewManager(std::string path) {
        ListeningManager& manager = Object::Create("Manager").AddComponent<ListeningManager>();
        manager.databasePath = std::move(path);
        manager.Init();
        return manager;
    }
    // Lets frames run until the manager is neither busy nor occupied. ASSERT_TRUE leaves only this
    // helper when the wait fails, so the calling test goes on to its own checks.
    void Await(ServerDatabaseActionManager& manager) {
        ASSERT_TRUE(player.WaitUntil([&] { return !manager.IsBusy() && !manager.IsOccupied(); }));
    }
    // Judged by the database that holds the personal data, not by the country last reported, since
    // the two may differ for a player who has been placed before.
    bool IsInEurope() const { return Server().DatabasePersonalData() == Server().DatabaseEurope(); }
    // Counts from the last time `backend.calls` was emptied, whichever path the requests had.
    int CallsOf(EBackendOperation operation) const {
        return std::ranges::count(backend.calls, operation, &BackendRequest::operation);
    }
};
}  // namespace

// ---- Sign-in and region

TEST_F(ConnectionTest, AnUnknownAddressGetsAnAccountAndAWrongPasswordAGuests) {
    RestartOnline();
    EXPECT_EQ(Server().GetMyValidUserId(), backend.UserIdOf(Address()));
    // Both events are expected from one start: signing in fails for the unknown address, and the
    // account is created with the same details.
    EXPECT_THAT(analytics.events, IsSupersetOf({"Server_SignInEmail_Fail", "Server_CreateEmail_Success"}));
    EXPECT_EQ(Record()["RegistrationToken"].size(), 32u);

    Server().SetUserEmailSignIn(Address(), "wrong-one");
    account.clear();
    SignIn();
    EXPECT_TRUE(Server().isUserEmailError && Server().IsAnonymousConnection() && !Server().IsDatabaseConnection());
    EXPECT_EQ(Server().SignInFailure(), ServerManager::ESignInFailure::Refused);
    EXPECT_EQ(Save().GetSignInType(), ESocialLogin::None);
    // The refused password must not replace the one in the save, or the next start would lose the
    // working account.
    EXPECT_EQ(Save().GetSignInUserPassword(), Password);

    // The guest's id is kept here to show that a later sign-in and a full restart lead back to the
    // same guest and not to a new one.
    const auto guest = Server().GetUserId();
    SignIn();
    EXPECT_FALSE(Server().isUserEmailError);
    RestartOnline();
    EXPECT_EQ(Server().GetUserId(), guest);
}

TEST_F(ConnectionTest, ANewPlayerIsPlacedByCountryAndThenStays) {
    for (const auto& [country, isEurope] : {std::pair("FI", true), {"SE", false}, {"US", false}}) {
        account = Join("from", country);
        // The second start reports a country from the other side: FI then US must stay in Europe,
        // SE then FI must stay outside it. Only the first start may decide.
        for (const char* now : {country, isEurope ? "US" : "FI"}) {
            backend.country = now;
            RestartOnline();
            EXPECT_EQ(IsInEurope(), isEurope) << country;
            EXPECT_EQ(Server().MyStoragePath(), isEurope ? "gs://files-eu/" : "gs://files-usa/");
            EXPECT_EQ(Record().empty(), isEurope);
        }
    }
    account = "statistics";
    // Drops the first six characters of the record's path and uses the rest as the key of the
    // statistics. Statistics already in Europe outweigh the country US reported below.
    backend.Write("playerStats/" + RecordPath().substr(6), {{"playerName", "Stat"}}, Europe);
    backend.country = "US";
    RestartOnline();
    EXPECT_TRUE(IsInEurope());

    account = "pupil";
    Save().SetMultiAccountEnabled(true);
    Save().SetMultiAccountPreserveRegion(EUserCountry::Europe);
    player.Frames();
    RestartOnline();
    EXPECT_TRUE(IsInEurope());
}

TEST_F(ConnectionTest, WithoutTheCountryInThreeSecondsItIsTheDefaultDatabaseAndTheQuestionGoesOn) {
    backend.country = "DE";
    backend.trouble = [](const BackendRequest& call) {
        return call.path == "/headers" ? ELineTrouble::Fail : ELineTrouble::None;
    };
    // Only the country request fails, so the start must give up waiting for it and still connect,
    // before 5.5 seconds have passed.
    RestartOnline();
    EXPECT_TRUE(Server().IsDatabaseConnection() && !IsInEurope());
    EXPECT_LT(Time::Real(), 5.5f);
    backend.trouble = {};
    // Long enough for the last repeat: pauses of 1, 2 and 4 seconds put it 7 seconds after the
    // first request. The first request and three repeats make the four counted below.
    player.Wait(4);
    EXPECT_EQ(Server().UserCountryCode(), "DE");
    EXPECT_EQ(CallsOf(EBackendOperation::Get), 4) << "after 1, 2 and 4 seconds";
}

TEST_F(ConnectionTest, AMoveTakesAllAlongOrLeavesAllWhereItIs) {
    RestartOnline();
    for (int level = 0; level < 200; ++level) Save().SaveMyNewSongLevelStars("song", level, 2);
    const std::string statistics = "playerStats/" + *Server().GetUserId();
    backend.Write(statistics, {{"practiceRuns/0", "{}"}});
    Settle();
    // The troubled round comes first because it must leave the player in the default database,
    // which is where the successful move then starts.
    for (const bool isTroubled : {true, false}) {
        backend.trouble = [&](const BackendRequest& call) {
            // Hits only the update of the statistics, so the move breaks with part of the data
            // handled. The record must then stay at home too, with no copy left in Europe.
            const bool isHit = isTroubled && call.operation == EBackendOperation::Update && call.path.starts_with("playerStats");
            return isHit ? ELineTrouble::Fail : ELineTrouble::None;
        };
        Server().ChangePlayerServerRegion(EUserCountry::Europe);
        player.Frames(3);
        // Coins earned while the move is under way must end up in whichever database turns out to
        // be home.
        Save().AddPlayerCoins(1);
        ASSERT_TRUE(player.WaitUntil([] { return !Server().IsChangePlayerServerRegion(); }));
        Settle();
        const EDatabase home = isTroubled ? EDatabase::Default : Europe, other = isTroubled ? Europe : EDatabase::Default;
        EXPECT_EQ(IsInEurope(), !isTroubled);
        EXPECT_THAT(backend.ReadRecord(RecordPath(), home),
                    IsSupersetOf(TestBackend::Record{{"LevelStars_song_99", "2"}, {"PlayerCoins", Join(Save().PlayerCoins())}}));
        EXPECT_TRUE(backend.Read(statistics + "/practiceRuns/0", home).Root());
        // Neither the record nor the statistics may remain in the other database, or the player
        // would exist twice.
        EXPECT_FALSE(backend.Read(RecordPath(), other).Root() || backend.Read(statistics, other).Root());
    }
}

// ---- What all players share

TEST_F(ConnectionTest, SharedTextsEndAtTheFirstGapAndAreReadOnce) {
    // Pieces are joined before they are parsed, so an entry may be cut anywhere, as "val" and "ue"
    // are here. The 4 dots ending piece 1 and the 12 opening piece 2 make two separators of 8,
    // with an empty section between them.
    backend.Write("combinedData/splitData/1",
                  {{"0", R"([{"type":"build_version_android","value":"7"},{"type":"shop_item_A","val)"},
                   {"1", R"(ue":"3"},{"type":"shop_item_B","value":"x"},{"type":"build_version_android","value":"9"}]....)"},
                   {"2", "............days"},
                   {"3", std::nullopt}});
    backend.Write("dailyChallenge/splitData", {{"0", "do"}, {"1", "re"}, {"2", ""}});
    RestartOnline();
    // The version appears twice, as 7 and as 9, and the first one counts.
    EXPECT_EQ(Server().NewestBuildVersion(), 7);
    // Item B has "x" for a version, which is no number, so only item A is left.
    ASSERT_EQ(Server().InstrumentItemData().size(), 1u);
    EXPECT_EQ(Server().InstrumentItemData()[0].version, 3);
    EXPECT_EQ(Server().CombinedDataAccessories(), "");
    EXPECT_EQ(Server().CombinedDataDailyRewards(), "days");
    // No section follows "days", which gives no value at all, unlike the accessories, whose
    // section is there but empty.
    EXPECT_FALSE(Server().CombinedDataInAppMessages());
    EXPECT_EQ(ServerDailyChallengeManager::Instance()->RawData(), "dore");

    backend.calls.clear();
    SignIn();
    EXPECT_EQ(CallsOf(EBackendOperation::Read), 1) << "only the record";
}

TEST_F(ConnectionTest, UnreadableSettingsEndOfflineAndMissingOnesGiveTheBuiltInCopy) {
    // The inner parentheses hold a comma operator: RecordPath() runs first, its result is dropped,
    // and Address() alone is passed on.
    backend.MakeAdministrator((RecordPath(), Address()));
    backend.Write("combinedData/splitData/1", {{"0", "rubbish"}});
    RestartOnline();
    EXPECT_FALSE(Server().IsValidConnection());
    EXPECT_THAT(analytics.events, IsSupersetOf({"Server_LoadGameSettings_Fail", "Server_Offline_Mode"}));

    // An empty first piece counts as missing and not as unreadable, so the connection works with
    // the version from Tuner.
    backend.Write("combinedData/splitData/1", {{"0", ""}});
    SignIn();
    EXPECT_EQ(Server().NewestBuildVersion(), Tuner::Instance()->buildVersionAndroid);

    ServerCombinedDataManager& combined = *ServerCombinedDataManager::Instance();
    // 10 + 119 + 2 gives 131 characters. Piece 1 is expected to hold just "ö", so the cut falls
    // after 130 characters and does not split a letter that takes two bytes in UTF-8.
    const std::string text = combined.developerCombinedData = "[]........" + std::string(119, 'a') + "äö";
    combined.OnPushDeveloperCombinedData();
    Await(combined);
    // Piece 150 must be written as empty as well, so that the remains of a longer text are not
    // joined on when it is read again.
    EXPECT_THAT(backend.ReadRecord("combinedData/splitData/1"), IsSupersetOf({Pair("1", "ö"), Pair("150", "")}));
    RestartOnline();
    EXPECT_EQ(ServerCombinedDataManager::Instance()->CombinedData(), text);
}

// ---- The managers' base

TEST_F(ConnectionTest, AManagersOperationsReportThroughItsFlags) {
    RestartOnline();
    ListeningManager& manager = NewManager("teacherTasks/" + *Server().GetUserId());
    // Four operations start without waiting in between, and the result depends on their order: the
    // first entry is pushed and then removed, the second is pushed and then overwritten with
    // "[1]". The key with a leading slash lands at the same kind of path as the one without.
    manager.PushData(manager.Main(), "compose", {{"/aaaaaaaaaa", "{}"}, {"bbbbbbbbbb", "{}"}});
    manager.SetDataValue(manager.Main(), "practice/cccccccccc", "{}");
    manager.RemoveData(manager.Main(), "compose/aaaaaaaaaa");
    manager.SetMutableDataValue("compose/bbbbbbbbbb", "[1]");
    EXPECT_TRUE(manager.IsBusy());
    Await(manager);
    EXPECT_TRUE(manager.ReturnBoolean());
    for (const auto& [path, value] : std::map<std::string, std::optional<std::string>>{
             {"compose/aaaaaaaaaa", {}}, {"compose/bbbbbbbbbb", "[1]"}, {"practice/cccccccccc", "{}"}}) {
        manager.FetchData(path);
        // Runs alongside the fetch, and one Await() covers both: the fetch fills ReturnValue(),
        // this fills ReturnBoolean(). A missing entry still ends as Done.
        manager.IsExistDatabaseChildPath(manager.Main(), path);
        Await(manager);
        EXPECT_EQ(manager.ReturnValue(), value) << path;
        EXPECT_EQ(manager.ReturnBoolean(), value.has_value()) << path;
        EXPECT_EQ(manager.LastOutcome(), Outcome::Done);
    }

    backend.nextCalls = {ELineTrouble::Garble};
    manager.IsExistDatabaseChildPath(manager.Main(), "compose");
    Await(manager);
    EXPECT_NE(manager.LastOutcome(), Outcome::Done) << "failed is not absent";
    // A blank path starts no request, so the answer is false at once and there is nothing to wait
    // for.
    manager.IsExistDatabaseChildPath(manager.Main(), " ");
    EXPECT_FALSE(manager.IsBusy() || manager.ReturnBoolean());

    backend.isReachable = false;
    manager.PushData(manager.Main(), {{"compose/dddddddddd", "{}"}});
    // Without a connection neither call begins, and the read is not marked as started.
    manager.ReadDatabase();
    EXPECT_FALSE(manager.IsBusy() || manager.ReturnBoolean() || manager.IsDatabaseReadStarted());
}

TEST_F(ConnectionTest, TheMainPlaceIsReadOnceAndALikeCountsInOneStep) {
    RestartOnline();
    ListeningManager& songs = NewManager("publishedSongs");
    backend.nextCalls = {ELineTrouble::Fail};
    for (int round = 0; round < 2; ++round) {
        // Allows another read after the first has ended. Within a round the second ReadDatabase()
        // adds nothing, which is why `heard` has one entry per round.
        songs.RestartDatabaseRead();
        songs.ReadDatabase(), songs.ReadDatabase();
        Await(songs);
        // Done means ended, not succeeded: it holds after the failed first round too.
        EXPECT_TRUE(songs.IsDatabaseReadDone());
    }
    // A copy from before the like, against which the count is compared at the end.
    const JsonDocument all = backend.Read("publishedSongs");
    const std::string song(all.Root().Member(0).key);
    songs.SetDataValue(songs.Main(), Join(song, "/playerLikes/", *Server().GetUserId()), "1");
    songs.IncrementSongLikeDataValue(song + "/likes", "first", false);
    songs.IncrementSongLikeDataValue("Missing/likes", "second", false);
    Await(songs);
    // The plain SetDataValue() leaves no trace here; only the two reads and the two increments
    // reach the hooks.
    EXPECT_THAT(songs.heard, ElementsAre("read failed", "read", "liked first", "not liked second"));
    EXPECT_EQ(backend.Read("publishedSongs/" + song).Root()["likes"].AsInteger(), *all.Root()[song]["likes"].AsInteger() + 1);
}

TEST_F(ConnectionTest, AnErrorIsReportedAlsoForASongThatIsGone) {
    RestartOnline();
    ServerErrorReportManager::Instance()->SendErrorReportMySongCreatePuzzles("gone", false, "no notes");
    // The path ends in the clock's ticks, so it is built before Settle() lets time move on from
    // the moment of sending.
    const std::string path = Join("errorReports/mySong/createPuzzles/", Clock::UtcNow().ticks);
    Settle();
    EXPECT_THAT(backend.ReadRecord(path),
                IsSupersetOf(TestBackend::Record{{"errorMessage", "no notes"}, {"userId", *Server().GetUserId()}}));
}

TEST_F(ConnectionTest, OnlyAnAdministratorGetsTheListOfAddresses) {
    backend.Write("signIn", {{"Google/a/email", "zoe@example.org"},
                             {"Apple/a/email", "zoe@example.org"},
                             {"UserEmail/b/email", "ben@example.org"},
                             {"UserEmail/c/email", "cleo@pupils.invalid"}});
    // The first pass runs without the right and expects an empty file. In the second, the address
    // stored under two sign-in types appears once, the one at the .invalid domain is left out, and
    // the rest are sorted by text.
    for (const char* expected : {"", "ben@example.org,zoe@example.org"}) {
        RestartOnline();
        ServerEmailListManager& list = *ServerEmailListManager::Instance();
        list.CreateEmailList();
        Await(list);
        EXPECT_EQ(Files::Read(list.developerPathEmailList + list.developerFileName), expected);
        backend.MakeAdministrator(Address());
    }
}

TEST_F(ConnectionTest, PublishedSongsAreAskedForWithGrowingPausesAndFinishedOnDemand) {
    int reads = 0;
    backend.trouble = [&](const BackendRequest& request) {
        const bool isOurs = request.path.find("publishedSongs") != std::string::npos;
        // The counter grows only for requests about published songs, because && skips it for
        // others. Requests 1 to 3 fail and the fourth gets through.
        return isOurs && ++reads <= 3 ? ELineTrouble::Fail : ELineTrouble::None;
    };
    constexpr auto Type = ServerAssetsLoaderManager::EAssetType::PublishedSongs;
    ServerAssetsLoaderManager::Instance()->Activate();
    // Activating before the game is online has no effect.
    EXPECT_FALSE(ServerAssetsLoaderManager::Instance()->IsActive());
    RestartOnline();
    ServerAssetsLoaderManager& loader = *ServerAssetsLoaderManager::Instance();
    loader.Activate();
    player.Wait(6);
    EXPECT_EQ(reads, 3);
    EXPECT_FALSE(loader.FinalizeServerAssets(Type));
    // The fourth request falls between 6 and 8 seconds, as growing pauses of 1, 2 and 4 seconds
    // would have it.
    player.Wait(2);
    EXPECT_TRUE(loader.IsServerAssetReadyToFinalize(Type));
    // Still false although the data is ready: this call sets the finishing going, and the frames
    // below complete it, even with the backend out of reach.
    EXPECT_FALSE(loader.FinalizeServerAssets(Type));
    backend.isReachable = false;
    player.Frames(3);
    EXPECT_TRUE(loader.IsPublishedSongsReady() && !loader.IsActive());
}

// ---- Files and plain requests

TEST_F(ConnectionTest, AScreenshotsAddressIsAskedForUntilItIsThere) {
    RestartOnline();
    const std::string name = *Server().GetUserId() + "_1", png = Picture(4, 4).ToPng();
    Server().GetScreenshotUrl(name);
    // Text that is no picture must not be stored, so the requests for its address keep finding
    // nothing.
    Server().WriteStorageScreenshot(name, "no picture");
    player.Wait(2);
    EXPECT_FALSE(Server().IsDownloadUrl() || Server().IsUploadingFile() || Server().IsUploadSuccess());
    Server().WriteStorageScreenshot(name, png);
    EXPECT_TRUE(Server().IsUploadingFile());
    player.Wait(2);
    ASSERT_TRUE(Server().IsUploadSuccess() && Server().IsDownloadUrl());
    // The pending question is not asked anew by the test; its own repeats find the address once
    // the real picture is there.
    EXPECT_EQ(CallsOf(EBackendOperation::Address), 3);
    Start(Server(), Server().OnFetchJsonOutputFromServer());
    player.Frames(3);
    // JsonOutput() holds the downloaded bytes as they are, whether or not they are JSON.
    EXPECT_EQ(Server().JsonOutput(), png);
}

TEST_F(ConnectionTest, TheBackendsTimeHoldsWhereItCanBeRead) {
    // The parts are month, day, year, hour, minute, second and millisecond. The first text is 1.5
    // seconds before 2026; the second has month 13 and cannot be read.
    for (const char* text : {"12-31-2025-23-59-58-500", "13-31-2025-1-1-1-1"}) {
        backend.intercept = [&](const BackendRequest&) { return BackendResponse{Outcome::Done, Join("\"", text, "\"")}; };
        // Taken before the request starts, since the device's own time at that moment is what
        // stands in for an unreadable answer.
        const DateTime now = Clock::LocalNow();
        Start(Server(), Server().OnReceiveServerTime());
        player.Frames(4);
        const DateTime newYear = *DateTime::From(2026, 1, 1);
        EXPECT_EQ(Server().LogInDateTime(), text[1] == '2' ? newYear - TimeSpan::FromSeconds(1.5) : now);
        EXPECT_EQ(Server().NextDateTime() == newYear, text[1] == '2');
    }
}

TEST_F(ConnectionTest, PlacesAreLookedUpOnlyWhereThatIsSwitchedOn) {
    Http::Serve("https://places.example", [](const HttpRequest&) {
        return HttpAnswer{200, R"({"status":"success","continentCode":"OC","countryCode":"NZ"})"};
    });
    UserLocationManager& location = *UserLocationManager::Instance();
    GeoCountryManager& country = Object::Create("Country").AddComponent<GeoCountryManager>();
    location.serviceAddress = country.serviceAddress = "https://places.example/json";
    // The pass with the lookup off goes first, while no answer can have changed the region from
    // USA. Once it is on, continent code OC is counted as Asia.
    for (const bool isOn : {false, true}) {
        Tuner::Instance()->enableUserContinentFromIpAddress = isOn;
        location.Init();
        player.Frames(3);
        EXPECT_EQ(location.MyRegion(), isOn ? ECountryRegion::Asia : ECountryRegion::USA);
    }
    // This manager got no Init() call from the test; its own frames were enough to fetch the
    // country.
    EXPECT_TRUE(country.IsFinished() && country.IsAvailable());
    EXPECT_EQ(country.Data().countryCode, "NZ");
}
