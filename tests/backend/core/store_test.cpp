/*
 * Exercises the path-addressed store from a player's side: a Person reads, updates, adds and
 * removes through a backend, and the Outcome tells how the call went. `server` reaches the same
 * data directly, so a test can check that a refused write left nothing behind, or slip in somebody
 * else's write. An update is one unit, kept whole or not at all.
 */
#include "tests/backend/core/backend_test.h"

using enum Outcome;
using testing::ElementsAre;

namespace {
// Keeps the order in which the store hands out the children, so a test can check that order too.
std::vector<std::string> Keys(const Answer& answer) {
    std::vector<std::string> keys;
    for (const auto [key, value] : answer.value.Root()) keys.emplace_back(key);
    return keys;
}
}  // namespace

TEST_P(BackendTest, TheTreeKeepsValuesAsWrittenAndInOrder) {
    Person& anna = SignedIn("anna");
    const std::string save = "users/" + anna.Id(), songs(20'000, 'x');
    EXPECT_FALSE(anna.Read(save).value.Root());
    EXPECT_EQ(anna.Update(save, {{"/b", ""},
                                 {"10", 3},
                                 {"2", 1.5},
                                 {"B", true},
                                 {"Songs", songs},
                                 {"SignInType", "Google"},
                                 {"PlayerPassword", "secret"}}),
              Done);
    // Numbers come first, by value (2 before 10), then the other names by their bytes, so B stands
    // before b. SignInType and PlayerPassword are missing from the answer, although the update
    // that held them counted as Done.
    EXPECT_EQ(anna.Read("/users//" + anna.Id() + "/").value.Root().Serialized(),
              Join(R"({"2":1.5E0,"10":3,"B":true,"Songs":")", songs, R"(","b":""})"));
    EXPECT_EQ(anna.Text(save + "/Songs"), songs);
    // 3 - 5 would be -2, but a sum stops at 0. Adding to a value that doesn't exist fails instead
    // of starting at 0.
    EXPECT_EQ(anna.Add(save + "/10", -5).value.Root().AsInteger(), 0);
    EXPECT_EQ(anna.Add(save + "/missing", 1).outcome, Failed);

    // An empty value removes its key, and removing a key that isn't there is no failure.
    EXPECT_EQ(anna.Update(save, {{"Songs", "short"}, {"b", {}}, {"2", {}}, {"missing", {}}}), Done);
    EXPECT_EQ(anna.Update(save, {}), Done);
    EXPECT_EQ(anna.Read(save).value.Root().Serialized(), R"({"10":0,"B":true,"Songs":"short"})");
    EXPECT_EQ(anna.Ask(anna.backend.Europe(), &Store::Exists, save).value.Root().AsBool(), false);

    const std::string statistics = "playerStats/" + anna.Id();
    EXPECT_EQ(anna.Update("", {{statistics + "/practiceRuns/10", "c"},
                               {statistics + "/practiceRuns/9", "b"},
                               {statistics + "/customSongStars/4", 2},
                               {save + "/B", {}}}),
              Done);
    EXPECT_THAT(Keys(anna.Read(statistics + "/practiceRuns")), ElementsAre("9", "10"));
    EXPECT_THAT(Keys(anna.Read(statistics)), ElementsAre("customSongStars", "practiceRuns"));
    EXPECT_EQ(anna.Remove(statistics), Done);
    EXPECT_EQ(anna.Remove(statistics), Done);
    EXPECT_FALSE(server.Read(statistics).Root());
}

TEST_P(BackendTest, OneBadPathFailsTheWholeUpdate) {
    Person& anna = SignedIn("anna");
    const std::string save = "users/" + anna.Id();
    const JsonDocument list("[1]");
    // Among them are a name of 769 characters, a child below the Coins that the same update makes
    // a text, a list, fifteen levels of names, and a text one byte longer than 4 MiB.
    const std::pair<std::string, StoreValue> bad[] = {{"a.b", "1"},
                                                      {"..", "1"},
                                                      {"a$", "1"},
                                                      {" ", "1"},
                                                      {"", "1"},
                                                      {"a\tb", "1"},
                                                      {std::string(769, 'k'), "1"},
                                                      {"Coins/inside", "1"},
                                                      {"list", list.Root()},
                                                      {"a/b/c/d/e/f/g/h/i/j/k/l/m/n/o", "1"},
                                                      {"text", std::string((4 << 20) + 1, 'x')}};
    for (const auto& [child, value] : bad) EXPECT_EQ(anna.Update(save, {{"Coins", "5"}, {child, value}}), Failed) << child;
    EXPECT_EQ(anna.Update("users", {{anna.Id() + "/Coins", "5"}, {"somebody/Coins", "5"}}), Denied);
    StoreChanges swarm;
    while (swarm.size() < 20'000) swarm[Join(swarm.size())] = "";
    EXPECT_EQ(anna.Set(save, StoreValue(swarm)), Failed) << "it would hold up everybody else";
    EXPECT_FALSE(server.Read(save).Root());

    Person& head = Administrator();
    // A path that ends without a name must not be taken for its parent, or one call would remove
    // the whole list.
    for (const char* nameless : {"publishedSongs/", "publishedSongs/ ", ""}) EXPECT_EQ(head.Remove(nameless), Failed);
    EXPECT_GE(server.Read("publishedSongs").Root().Size(), 40u);
}

TEST_P(BackendTest, WhoeverDoesntKnowARecordsLastWritingWritesNothing) {
    Person& anna = SignedIn("anna");
    const std::string save = "users/" + anna.Id();
    // Before the slash stands the new writing, behind it the one that the writer last heard of. It
    // is let in if that is the record's last one, or if the last one came from the same device:
    // phone.2/ follows phone.1/, while tablet.1 must name phone.2 first. An empty record takes a
    // writing that names none.
    const std::pair<const char*, Outcome> writings[] = {
        {"tablet.1/phone.1", Denied},  // which a new server never had
        {"phone.1/", Done},           {"phone.2/", Done},   {"tablet.1/", Denied}, {"tablet.1/phone.1", Denied},
        {"tablet.1/phone.2", Done},   {"phone.3/", Denied}, {"tablet.2", Denied},  {"", Denied},
        {"tablet.2/phone.2", Done},
    };
    std::string last = "(none)";
    for (const auto& [writing, outcome] : writings) {
        EXPECT_EQ(anna.Update(save, {{"Coins", writing}, {"Writer", writing}}), outcome) << writing;
        if (outcome == Done) last = writing;
        EXPECT_EQ(anna.Text(save + "/Coins"), last);
    }
}

TEST_P(BackendTest, OfALargeRecordASmallWriteChangesOnlyItsOwnValueAndSmallTextsHaveABound) {
    constexpr int Texts = 400, TextLength = 4000, SmallTexts = 17'000, SmallLength = 250;
    Person& anna = SignedIn("anna");
    const std::string statistics = "playerStats/" + anna.Id();
    for (const std::string& record : {"users/" + anna.Id(), statistics + "/practiceRuns"}) {
        StoreChanges texts;
        // Three digits in each key make the order by text and by number the same, which the
        // comparison of the JSON below relies on.
        for (int text = 100; text < 100 + Texts; ++text) texts.emplace(Join(text), std::string(TextLength, 'x'));
        EXPECT_EQ(anna.Update(record, texts), Done);
        const StoreChanges small{{"100", {}}, {"101", "short"}, {"102", std::string(TextLength, 'y')}};
        EXPECT_EQ(anna.Update(record, small), Done);
        for (const auto& [key, value] : small) texts[key] = value;
        texts.erase("100");
        EXPECT_EQ(anna.Text(record + "/102"), std::string(TextLength, 'y'));
        EXPECT_EQ(anna.Read(record).value.Root().Serialized(), StoreValue(texts).AsJson());
    }

    StoreChanges runs;
    for (int run = 0; run < SmallTexts; ++run) runs.emplace(Join(run), std::string(SmallLength, 'x'));
    // 17'000 texts of 250 characters are 4.25 million together. The refused Set leaves the former
    // record, where 101 is still short.
    const JsonDocument withRuns(Join(R"({"practiceRuns":)", StoreValue(runs).AsJson(), "}"));
    EXPECT_EQ(anna.Set(statistics, withRuns.Root()), Failed);
    EXPECT_EQ(anna.Text(statistics + "/practiceRuns/101"), "short");
}

TEST_P(BackendTest, ALongTextStaysWhereAChildOfItIsRemoved) {
    Person &anna = SignedIn("anna"), &stranger = Anonymous();
    const std::string songs = "users/" + anna.Id() + "/Songs", text(20'000, 'x');
    EXPECT_EQ(anna.Set(songs, text), Done);
    for (Person* person : {&stranger, &anna}) {
        EXPECT_EQ(person->Remove(songs + "/child"), Done);
        EXPECT_EQ(anna.Text(songs), text);
    }
}

TEST_P(BackendTest, ATransactionRunsAgainWhenSomebodyWasFaster) {
    Person& head = Administrator();
    const int64_t first = server.Read("songPacks/_nextSongId").Root().AsInteger().value();
    int runs = 0;
    const std::function<StoreValue(Json)> next = [&](Json id) {
        // Only in the first run somebody else moves the number on by 10, between reading and
        // writing. The second run is then given first + 10 and makes first + 11 of it.
        if (++runs == 1) server.Write("songPacks", {{"_nextSongId", std::to_string(first + 10)}});
        return std::to_string(*id.AsInteger() + 1);
    };
    EXPECT_EQ(head.Ask(head.backend.Default(), &Store::Transact, "songPacks/_nextSongId", next).value.Root().AsInteger(),
              first + 11);
    EXPECT_EQ(head.Text("songPacks/_nextSongId"), std::to_string(first + 11));
    EXPECT_EQ(head.Set("songPacks/_nextSongId", std::to_string(first)), Denied);
}
