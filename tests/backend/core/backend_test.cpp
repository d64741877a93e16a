/*
 * Sets up what the backend tests share: the kinds of backend they run on, the server options, and
 * people in various states of being signed in. A test asks the fixture for a Person, whose Ask
 * makes a call and runs frames until the reply. Nobody opens the line, and the other makers of
 * people build on it. The test at the end fixes the rules that Ask relies on: one reply to each
 * call, and in a later frame.
 */
#include "tests/backend/core/backend_test.h"

#include "backend/server/server_options.h"
#include "engine/interface/canvas_group.h"

namespace {
void Adjust(ServerOptions& options) {
    options.core.allowedSites = {"https://example.org"};
    options.core.removesUnlikedSongs = true;
    options.core.limits.megabytesOfFiles = 1;
}

std::string NameOfKind(const testing::TestParamInfo<EBackendKind>& kind) {
    // Looked up by position, so the names must stand in the order of the values below. A further
    // kind without a name makes at() throw.
    return std::array{"Embedded", "ServerOnSqlite", "ServerOnPostgres"}.at(kind.index);
}
}  // namespace

// Also runs the TEST_P tests of BackendTest in other files, so they need no list of their own.
INSTANTIATE_TEST_SUITE_P(Backends, BackendTest,
                         testing::Values(EBackendKind::Embedded, EBackendKind::ServerOnSqlite, EBackendKind::ServerOnPostgres),
                         NameOfKind);

Answer Person::Ask(const std::function<void(Reply)>& call) {
    std::optional<Answer> answer;
    // The reply writes into the local answer. It must still be empty right after the call, since
    // callers may count on a reply not reaching them before the call returns.
    call(Reply([&](const Answer& given) { answer = given; }));
    EXPECT_FALSE(answer) << "a reply came inside its call";
    // Each look at the condition begins a backend frame, which is where replies are handed out. If
    // none comes in time, value() throws and ends the test.
    EXPECT_TRUE(m_Player.WaitUntil([&] { return backend.BeginFrame(), answer.has_value(); }));
    return answer.value();
}

BackendTest::BackendTest() : server(GetParam(), Adjust) {}

Person& BackendTest::Nobody(std::string device) { return m_People.emplace_back(player, server.OpenLine(std::move(device))); }

Person& BackendTest::Anonymous(std::string device) {
    Person& person = Nobody(std::move(device));
    EXPECT_EQ(person.Ask(person.backend, &Backend::SignInAnonymously).error, "");
    return person;
}

Person& BackendTest::SignedIn(std::string_view name, std::string device) {
    const std::string address = Join(name, "@example.org");
    // Made only when missing, so one name can sign in on several devices. After a test has changed
    // the password this fails, and Nobody with SignIn has to be used.
    if (server.UserIdOf(address).empty()) server.CreateAccount(address, Password);
    Person& person = Nobody(std::move(device));
    EXPECT_EQ(person.SignIn(address, Password).error, "");
    return person;
}

Person& BackendTest::Administrator() {
    server.CreateAccount("head@example.org", Password);
    // The rights are given before the sign-in, and SignedIn then finds the account already there.
    server.MakeAdministrator("head@example.org");
    return SignedIn("head");
}

// For "Sunrise" the uniqueId is "id of Sunrise", while songName and serverPath are "Sunrise". The
// user's id is whatever the caller passes, so a song can also claim another author.
StoreChanges BackendTest::SongBy(const std::string& userId, const std::string& name) {
    return {{"uniqueId", "id of " + name},
            {"userId", userId},
            {"userName", "Anna Banana"},
            {"songName", name},
            {"songGenre", "Pop"},
            {"likes", "999"},
            {"jsonMainData", R"({"songLengthBars":8,"timeSignature":0})"},
            {"jsonTracksData", R"({"array":[]})"},
            {"mapLevelCount", "3"},
            {"autoRemoveTimer", "1"},
            {"publishedTimestamp", "1"},
            {"serverPath", name}};
}

StoreChanges BackendTest::GroupOf(const std::string& userId, const std::string& name, const std::string& code) {
    return {{"groupId", code}, {"ownerId", userId}, {"name", name}, {"description", "We play the bass"}};
}

TEST_P(BackendTest, EachCallGetsOneReplyInALaterFrame) {
    using enum Outcome;
    Person& anna = SignedIn("anna");
    Store& store = anna.backend.Default();
    const std::string coins = "users/" + anna.Id() + "/Coins";
    std::vector<Outcome> heard;
    const Reply hear([&](const Answer& answer) { heard.push_back(answer.outcome); });
    const auto heardWithin = [&](int frames) {
        // Begins one backend frame more than it runs engine frames, so 0 still gives replies a
        // chance. Handing over the list empties it for the next question.
        for (anna.backend.BeginFrame(); frames-- > 0; anna.backend.BeginFrame()) player.Frames();
        return std::exchange(heard, {});
    };
    // Replies and the timeout below have to arrive although time is paused.
    Time::Pause();

    // One trouble for each of the next three calls, which end as Done, Failed and TimedOut in
    // turn.
    server.nextCalls = {ELineTrouble::None, ELineTrouble::Garble, ELineTrouble::Stall};
    store.Set(coins, "1", hear);
    store.Read(coins, hear);
    store.Read(coins, hear);
    Component& gone = Object::Create("Gone").AddComponent<CanvasGroup>();
    store.Read(coins, {gone, [](const Answer&) { ADD_FAILURE(); }});
    // The owner goes before the answer can come, so this reply must never run.
    gone.Owner().Destroy();
    EXPECT_THAT(heardWithin(0), testing::IsEmpty());
    EXPECT_THAT(heardWithin(1), testing::ElementsAre(Done, Failed));
    EXPECT_THAT(heardWithin(17 * 60), testing::ElementsAre(TimedOut));

    server.isReachable = false;
    store.Set(coins, "2", hear);
    EXPECT_THAT(heardWithin(1), testing::ElementsAre(Offline));
    server.isReachable = true;
    EXPECT_EQ(anna.Text(coins), "1");

    // What is collected goes out under the account that made it; a call after the sign-out has none.
    anna.backend.beforeEachCall = [&, isDue = true]() mutable {
        // The write is itself a call and would come back here. The flag is cleared before it is
        // made, so it happens once.
        if (std::exchange(isDue, false)) store.Set(coins, "3", hear);
    };
    anna.backend.SignOut();
    store.Set(coins, "4", hear);
    // The sign-out cancels the reply to "3", not the write: the server holds it in the end. "4"
    // had no account and was denied.
    EXPECT_THAT(heardWithin(2), testing::ElementsAre(Cancelled, Denied));
    EXPECT_EQ(server.Read(coins).Root().Text(), "3");
}
