/*
 * Checks who may read, write and remove which nodes of the backend's store, and which values it
 * refuses. A table pairs nodes with the kinds of caller allowed each operation. One test tries
 * every row as every kind of caller; another plants a marked text at the table's paths and
 * searches the answers to random calls for it. Both write straight into the server's store and
 * then act as a caller. The tests at the end cover what the table can't say: records seen in part,
 * the form of values and the keeping of addresses.
 */
#include <random>

#include "backend/core/backend_core.h"
#include "backend/core/rules.h"
#include "tests/backend/core/backend_test.h"

using enum Outcome;

namespace {
// Who may: o the owner (also a member and an author), s a stranger, n an anonymous player, m another member, t the teacher.
// The administrator may all of it, and who isn't signed in nothing. "@" stands for the owner's id, "%" for the caller's.
struct Row {
    std::string path, before;  // of what is there, or of what is written where nothing is
    // Each is a set of the letters above. An empty one leaves the operation to the administrator,
    // and "-" refuses the administrator too, as for removing "users/@/Writer".
    std::string readers, writers, removers;
    // Fields are initialized in the order of their declaration, so before and path must stay above
    // the two that copy them. A row that stops after its removers writes the same value to the
    // same path.
    std::string written = before;
    std::string newPath = path;  // where it is written
};

// These must stand above Rows: the constants of one file are initialized from top to bottom, and
// the table copies their texts.
const std::string Everybody = "osnmt", Class = "omt", Text = R"("1")", Empty = R"("")", Band = "studyGroups/Band";
// The members are JSON inside a JSON text, so the quotes around "@" are escaped. Filled finds its
// mark all the same, since a quote still stands right before the "@".
const std::string CopyOfOwner = R"({"name":"Waltz","memberData":"{\"array\":[{\"memberId\":\"@\"}]}","jsonMainData":"1"})";
const std::string Result = R"({"run":"1","mistakes":"0"})";

// Where a right depends on the value, a node has two rows: the class may write the groupId as it
// is, "ABC123", but not as "NEW234".
const Row Rows[] = {
    {"users/@", R"({"Coins":"1"})", "o", "o", "o"},
    {"users/@/Coins", Text, "o", "o", "o"},
    {"users/@/PlayerLevel", Text, Everybody, "o", "o"},
    {"users/@/PlayerAge", R"("30")", "o", "o", "o"},
    {"users/@/Writer", R"("phone.1/")", "o", "o", "-"},
    {"playerStats/@", R"({"playerName":"Anna"})", Class, "o", "o"},
    {"playerStats/@/playerName", R"("Anna")", Class, "o", "o"},
    {"playerStats/@/practiceRuns/0", Text, Class, "o", "o"},
    {"playerStats/@/customSongMapLevelProgress/7", Text, Class, "o", "o"},
    {"playerStats/@/customSongStars/7", "3", Class, "o", "o"},
    {"playerStats/@/customSongPuzzles_7", Text, Class, "o", "o"},
    {"playerStats/@/practice_03", Text, "", "", "o"},
    {"playerSocial/playerNames", R"({"Anna":""})", "", "", ""},
    {"playerSocial/playerNames/Anna", Empty, "", Everybody, "", Empty, "playerSocial/playerNames/Carla"},
    {"playerSocial/playerIdentification/Anna", R"({"PlayerLevel":"4"})", Everybody, Everybody, ""},
    {"classroom/anna", Empty, "", "osmt", ""},
    {"signIn/Google/@", R"({"email":"anna@example.org"})", "", "o", "o"},
    {"publishedSongs/Sunrise", "", Everybody, "o", "o", R"("Anna B")", "publishedSongs/Sunrise/userName"},
    {"publishedSongs/Sunrise/likes", R"("0")", Everybody, "", "", R"("500")"},
    {"publishedSongs/Sunrise/playerLikes/@", Text, "o", "o", "o"},
    {"songPacks/_nextSongId", R"("500")", Everybody, "", "-"},
    {"songPacks/Pop_Easy_Hop", R"({"songId":"400"})", Everybody, "", ""},
    {"songDifficulty/Hop", R"({"songId":"400"})", Everybody, "", ""},
    {"songTemplates/Beats_Hop", R"({"name":"Hop"})", Everybody, "", ""},
    {"combinedData/splitData/2", R"({"0":"a"})", Everybody, "", ""},
    {"dailyChallenge/splitData", R"({"0":"a"})", Everybody, "", ""},
    {"taskTemplates/practice/Hop", Text, Everybody, "", ""},
    {"errorReports/mySong/createPuzzles/1", R"({"userId":"@"})", "", Everybody, "", R"({"userId":"%"})",
     "errorReports/mySong/createPuzzles/2"},
    {"teacherTasks/@", R"({"compose":{"a":"1"}})", "o", "o", "o"},
    {"teacherTasks/@/complete-song/14", Text, "o", "o", "o"},
    {Band, "", Class, "t", "t", R"("Louder")", Band + "/description"},
    {Band + "/ownerId", "", Class, "", "", R"("%")"},
    {Band + "/groupId", "", Class, Class, "", R"("ABC123")"},  // as it is
    {Band + "/groupId", "", Class, "", "", R"("NEW234")"},
    {Band + "/members/@", Empty, Class, "o", "t"},
    {Band + "/collaboration/task", R"({"name":"Waltz"})", Class, "t", "t"},
    {Band + "/collaboration/copy", CopyOfOwner, "ot", "ot", "t", Text, Band + "/collaboration/copy/jsonTrackData_8"},
    {Band + "/taskCompleteSong/14", Text, Class, "t", "t"},
    {Band + "/taskCompleteSongInfo/14", R"({"description":"1"})", Class, "t", "t"},
    {Band + "/taskPractice/a", R"({"contentData":"1"})", Class, "t", "t"},
    {Band + "/taskPractice/task/results/@/one", Result, "ot", "o", "", Result, Band + "/taskPractice/task/results/@/two"},
};

std::string Filled(std::string text, const std::string& owner, const std::string& caller) {
    for (const auto& [mark, id] : {std::pair{"/@", "/" + owner}, {"\"@", "\"" + owner}, {"\"%", "\"" + caller}}) {
        if (const size_t at = text.find(mark); at != text.npos) text.replace(at, 2, id);
    }
    return text;
}
}  // namespace

TEST_P(BackendTest, EachRowOfTheTableOfRightsHoldsForEachKindOfCaller) {
    Person &owner = SignedIn("anna"), &member = SignedIn("ben"), &teacher = SignedIn("teacher");
    const std::pair<char, Person*> callers[] = {
        {'o', &owner},   {'s', &SignedIn("stranger")}, {'n', &Anonymous()}, {'m', &member},
        {'t', &teacher}, {'a', &Administrator()},      {'-', &Nobody()}};
    // The owner and the other member get their rights as a class from this group. Its task named
    // "task" is there for the row whose results lie below it.
    StoreChanges group = GroupOf(teacher.Id(), "Band", "ABC123");
    group.emplace("members", StoreValue(StoreChanges{{owner.Id(), ""}, {member.Id(), ""}}));
    group.emplace("taskPractice", JsonDocument(R"({"task":{"contentData":"1"}})").Root());

    for (const Row& row : Rows) {
        for (const auto& [letter, caller] : callers) {
            SCOPED_TRACE(Join(row.path, " by ", letter));
            const auto filled = [&, caller = caller](const std::string& text) {
                return Filled(text, owner.Id(), caller->backend.User() ? caller->Id() : "nobody");
            };
            // Readers of "ot" give Done for o, t and a, and Denied for s, n, m and whoever isn't
            // signed in.
            const auto expected = [letter = letter](const std::string& allowed) {
                return letter != '-' && allowed != "-" && (letter == 'a' || allowed.find(letter) != allowed.npos) ? Done : Denied;
            };
            const std::string path = filled(row.path), newPath = filled(row.newPath);
            const std::string start = row.path.substr(0, row.path.find('/'));
            // What a row needs around it is written anew for each caller, since the one before may
            // have changed or removed it. The statistics need the group as well, because member
            // and teacher may read them only as the owner's class.
            if (start == "studyGroups") server.Write("", {{Band, StoreValue(group)}});
            if (start == "publishedSongs") server.Write(start, {{"Sunrise", StoreValue(SongBy(owner.Id(), "Sunrise"))}});
            if (start == "playerStats") server.Write("", {{Band, StoreValue(group)}});
            // An address is accepted only from an adult, as the last test here shows, so the owner
            // needs an age first.
            if (start == "signIn") server.Write("users", {{owner.Id() + "/PlayerAge", "30"}});
            // Writing the row's own node doesn't clear a new path beside it. Without this the name
            // Carla, once taken by one caller, would be refused to the next.
            if (!newPath.starts_with(path)) server.Write("", {{newPath, {}}});
            if (!row.before.empty()) server.Write("", {{path, JsonDocument(filled(row.before)).Root()}});

            // Removing comes last, as it may take away the node that the other two operations
            // need.
            EXPECT_EQ(caller->Read(path).outcome, expected(row.readers)) << "read";
            EXPECT_EQ(caller->Set(newPath, JsonDocument(filled(row.written)).Root()), expected(row.writers)) << "write";
            EXPECT_EQ(caller->Remove(path), expected(row.removers)) << "remove";
        }
    }
    // Rights that no row states: the leaderboard is open to whoever is signed in but written by no
    // caller, not even the administrator, and a node without a rule is closed to writing
    // altogether.
    for (const auto& [letter, caller] : callers) {
        EXPECT_EQ(caller->Read("leaderboards/publishedSong").outcome, letter == '-' ? Denied : Done);
        EXPECT_EQ(caller->Set("leaderboards/publishedSong/Sunrise", 5), Denied);
        EXPECT_EQ(caller->Set("elsewhere/node", "1"), Denied);
    }
    // A new rule fails here until a row covers it. Rules are compared by address, so the finder
    // must point into this same table. The paths are looked up unfilled, with "@" standing as an
    // id.
    for (const BackendParts::Rule& rule : BackendParts::Rules::Table()) {
        const auto isOfRule = [&](const Row& row) {
            return BackendParts::Rules::Finder::At(BackendParts::Paths::Split(row.path)).rule == &rule;
        };
        EXPECT_TRUE(rule.pattern.Fits(0, "leaderboards") || std::ranges::any_of(Rows, isOfRule))
            << rule.pattern.Text() << " has no row here";
    }
}

// A class of its own lets the thousands of calls run on the store in memory alone, and not on each
// kind that BackendTest is run with.
class RandomCallsTest : public BackendTest {};
INSTANTIATE_TEST_SUITE_P(InMemory, RandomCallsTest, testing::Values(EBackendKind::InMemory));

// The calls also go above, below and beside the nodes of the table. Each "1" of a node is a text here that tells its row, and
// every second one is so long that it lies apart from its record.
TEST_P(RandomCallsTest, OthersSeeOnlyWhatTheTableSaysAndChangeNothing) {
    using enum EBackendOperation;
    constexpr int Calls = 5000, LongText = 9000;
    const EBackendOperation operations[] = {Read, Exists, Set, Remove, Update, Swap, Add};
    // None of these holds a planted text, so one that turns up in an answer must have come from
    // the store.
    const std::string values[] = {"1", "{}", R"("")", R"({"x":null})", R"({"x/y":null,"z":"1"})"};
    // The fixed seed draws the same calls in each run, so a failure can be repeated.
    std::mt19937 dice(1);
    const auto any = [&](const auto& list) -> const auto& { return list[dice() % std::size(list)]; };
    const auto holds = [](const std::string& text, const auto& part) { return text.find(part) != text.npos; };

    Person &owner = SignedIn("anna"), &member = SignedIn("ben");
    std::vector<std::pair<char, std::string>> callers;  // with their tokens
    // A first call of each caller shows the server their token, which is then used for requests
    // built by hand. Owner and teacher are left out: they may rightly change what is planted.
    for (const auto& [letter, caller] : {std::pair('m', &member), {'s', &SignedIn("stranger")}, {'n', &Anonymous()}}) {
        caller->Read(Band);
        callers.emplace_back(letter, server.calls.back().token);
    }
    StoreChanges group = GroupOf("teacher", "Band", "ABC123");
    group.emplace("members", StoreValue(StoreChanges{{owner.Id(), ""}, {member.Id(), ""}}));
    server.Write("", {{Band, StoreValue(group)}, {"publishedSongs/Sunrise", StoreValue(SongBy(owner.Id(), "Sunrise"))}});

    struct Secret {
        std::string path, text, readers;
    };
    std::vector<Secret> secrets;
    // The keys of all planted paths are added below, so that random paths often meet real nodes;
    // "x" is the key that some of the values use.
    std::vector<std::string> keys{"x"};
    for (const Row& row : Rows) {
        std::string value = Filled(row.before, owner.Id(), "");
        if (!holds(value, Text)) continue;
        // The brackets keep one row's text from being part of another's: "<users/@>" doesn't occur
        // in "<users/@/Coins>".
        const std::string text = Join("<", row.path, ">", std::string(secrets.size() % 2 * LongText, '.'));
        secrets.push_back({Filled(row.path, owner.Id(), ""), text, row.readers});
        value.replace(value.find(Text), Text.size(), '"' + text + '"');
        server.Write("", {{secrets.back().path, JsonDocument(value).Root()}});
        std::ranges::move(BackendParts::Paths::Split(secrets.back().path), std::back_inserter(keys));
    }
    const auto isLost = [&](const Secret& secret) { return !holds(server.Read(secret.path).Root().Serialized(), secret.text); };
    // The text for "users/@" goes to its Coins, which the next row then overwrites with its own.
    // Such a text would count as lost after the first write that succeeds.
    std::erase_if(secrets, isLost);  // where another row's lies now

    for (int call = 0; call < Calls; ++call) {
        const auto& [caller, token] = any(callers);
        std::string path = any(secrets).path;
        // Half of the calls climb by up to three keys, but never past the first key of the path.
        // Up to two random keys are then added, which leads to nodes beside the planted one.
        for (int above = dice() % 2 * (dice() % 4); above > 0 && holds(path, '/'); --above) path.erase(path.rfind('/'));
        for (int below = dice() % 3; below > 0; --below) path += "/" + any(keys);
        const BackendRequest request{any(operations), path, any(values), EDatabase::Default, token};
        const BackendResponse answer = server.Core().Serve(request, {});
        SCOPED_TRACE(Join(Wire::Name(request.operation), " ", path, " ", request.value, " by ", caller));
        for (const Secret& secret : secrets) {
            // An answer for a node above may hold many texts, so each one found is checked against
            // the readers of its own row.
            if (holds(answer.value, secret.text)) ASSERT_TRUE(holds(secret.readers, caller)) << secret.path;
            // No row with a planted text lets these callers write or remove it, so whatever write
            // succeeds must leave every text in place. The test stops at the first loss, as later
            // calls would only repeat it.
            if (request.IsWrite() && answer.outcome == Done) ASSERT_FALSE(isLost(secret)) << secret.path;
        }
    }
}

TEST_P(BackendTest, AReadGivesOnlyWhatTheReaderMaySee) {
    Person &anna = SignedIn("anna"), &ben = Anonymous();
    server.Write("users", {{anna.Id() + "/Coins", "5"}, {anna.Id() + "/PlayerLevel", "2"}});
    const auto exists = [&](const std::string& path) {
        const Answer answer = ben.Ask(ben.backend.Default(), &Store::Exists, path);
        return answer.IsDone() ? answer.value.Root().Serialized() : "denied";
    };
    // In the table a stranger is denied this same node, where it holds nothing but Coins. One
    // visible value is enough for an answer, which then leaves out the rest.
    EXPECT_EQ(ben.Read("users/" + anna.Id()).value.Root().Serialized(), R"({"PlayerLevel":"2"})");
    EXPECT_EQ(exists("users/" + anna.Id()), "true");
    EXPECT_EQ(exists("users/" + anna.Id() + "/Coins"), "denied");
    EXPECT_EQ(exists("playerStats/" + ben.Id()), "false");
    EXPECT_EQ(exists("playerSocial/playerNames/"), "true");
    // Whether a name is taken may be asked by anybody, though reading the name itself is denied
    // below.
    EXPECT_EQ(exists("playerSocial/playerNames/Dr Noodle"), "true");
    EXPECT_EQ(exists("playerSocial/playerNames/Dr Nobody"), "false");
    // Nodes that don't exist are denied just like those that do, so the refusal doesn't tell which
    // is the case.
    for (const char* hidden : {"", "users", "playerSocial", "classroom", "classroom/nobody", "playerSocial/playerNames/Dr Nobody",
                               "signIn/Google/nobody/email", "errorReports/mySong/createPuzzles/1"}) {
        EXPECT_EQ(ben.Read(hidden).outcome, Denied) << hidden;
    }
    EXPECT_EQ(ben.Read("playerStats/" + ben.Id() + "/practice_01").outcome, Done);
    EXPECT_EQ(ben.Set("users/" + ben.Id() + "/Coins", "1"), Denied) << "an anonymous player has no record";
}

TEST_P(BackendTest, ValuesOfAWrongFormAndIndecentNamesAreRefused) {
    Person &anna = SignedIn("anna"), &ben = SignedIn("ben");
    const std::string statistics = "playerStats/" + anna.Id(), names = "playerSocial/playerNames/";
    // The statistics are anna's own, where she may write, so it is the key or the value that is
    // refused: 4 stars where the table has 3 accepted, or a name of a zero-width space and a
    // blank, which shows nothing. Other cases use a name that is already held or the id of
    // somebody else.
    const std::pair<std::string, StoreValue> wrong[] = {
        {statistics + "/practiceRuns/first", "1"},
        {statistics + "/customSongMapLevelProgress/100000", "1"},
        {statistics + "/customSongMapLevelProgress/1", "0"},
        {statistics + "/customSongStars/1", 4},
        {statistics + "/playerName", "\u200b "},
        {statistics + "/playerName", "two\nlines"},
        {statistics + "/playerName", std::string(41, 'a')},
        {statistics + "/playerName", "Big Shit"},
        {names + "gUEST", ""},
        {names + "Big Shit", ""},
        {names + "Anna", "a message"},
        {names + "Dr Noodle", ""},
        {"playerSocial/playerIdentification/Anna/PlayerLevel", "high"},
        {"playerSocial/playerIdentification/Anna/Profile_FavoriteGenre", "call me!"},
        {"playerSocial/playerIdentification/Anna/note", "call_me"},
        {"playerSocial/playerIdentification/Anna/userId", ben.Id()},
        {"playerSocial/playerIdentification/Dr Noodle/userId", anna.Id()},
    };
    for (const auto& [path, value] : wrong) EXPECT_EQ(anna.Set(path, value), Denied) << path;

    // Taking a name again is fine for its holder and denied to others. A name that differs in a
    // single letter is free.
    EXPECT_EQ(anna.Set(names + "Päivi 音", ""), Done);
    EXPECT_EQ(anna.Set(names + "Päivi 音", ""), Done);
    EXPECT_EQ(ben.Set(names + "Päivi 音", ""), Denied);
    EXPECT_EQ(ben.Set(names + "Täivi 音", ""), Done);
    // The eleventh report gets Failed and not Denied: anna still has the right, but ten are the
    // most she may send here.
    for (int report = 1; report <= 11; ++report) {
        EXPECT_EQ(anna.Update(Join("errorReports/mySong/createPuzzles/", report), {{"userId", anna.Id()}}),
                  report <= 10 ? Done : Failed);
    }
    Person& head = Administrator();
    // The administrator may write here, yet the form of the value is checked all the same.
    EXPECT_EQ(head.Set("combinedData/splitData/1/0", "half of it"), Denied);
    EXPECT_EQ(head.Set("combinedData/splitData/2/0", std::string(131, 'a')), Denied);
}

TEST_P(BackendTest, OnlyAnAdultsAddressIsKeptAndAWithdrawalTakesItAway) {
    Person& anna = SignedIn("anna");
    const std::string save = "users/" + anna.Id(), address = "signIn/UserEmail/" + anna.Id();
    const auto saveInEurope = [&](const StoreChanges& values) {
        return anna.Ask(anna.backend.Europe(), &Store::Update, save, values).outcome;
    };
    EXPECT_EQ(anna.Update(address, {{"/email", "anna@example.org"}}), Denied);
    EXPECT_EQ(saveInEurope({{"PlayerAge", "18"}, {"RegistrationToken", "token"}}), Done);
    EXPECT_EQ(anna.Update(address, {{"/email", "anna@example.org"}}), Done);
    EXPECT_EQ(server.Core().CollectedAddresses(), "anna@example.org");

    // An age below 18 withdraws the address and also the token saved with it. The whole record is
    // compared, so anything else left behind would show.
    EXPECT_EQ(saveInEurope({{"PlayerAge", "17"}}), Done);
    EXPECT_EQ(server.Core().CollectedAddresses(), "");
    EXPECT_EQ(server.ReadRecord(save, EDatabase::Europe), (TestBackend::Record{{"PlayerAge", "17"}}));
}
