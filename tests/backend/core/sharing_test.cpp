/*
 * Plays several clients against a test server and compares the outcome of their requests with what
 * the sharing rules allow for songs, likes, study groups, codes, uploads and short links. Each
 * Person sends requests under its own account, while server.Write and server.Read work on the
 * stored records directly, to arrange a state or look behind a player's view. The steps within a
 * test build on one another, because stored records, used-up quotas and granted codes carry over
 * to the next line. Time passes through player.StayAway, which is how expiry and daily quotas are
 * reached. The two EngineTest cases start a server of their own, with limits small enough to be
 * hit by a few songs.
 */
#include "backend/core/backend_core.h"
#include "backend/server/server_options.h"
#include "engine/data/http.h"
#include "tests/backend/core/backend_test.h"

using enum Outcome;

namespace {
const std::string Sunrise = "publishedSongs/Sunrise";

// Stores the player's mark first and then asks for the count to move by one, because the count
// follows only a mark that has changed. Taking a like back stores an empty value and adds -1. The
// id is passed apart from the fan, since an account can also act on the mark of a guest from the
// same device. Returns the count the server answers with.
std::string Like(Person& fan, const std::string& id, bool isLike = true) {
    EXPECT_EQ(fan.Set(Sunrise + "/playerLikes/" + id, isLike ? StoreValue("1") : StoreValue()), Done);
    return std::string(fan.Add(Sunrise + "/likes", isLike ? 1 : -1).value.Root().Text());
}
}  // namespace

TEST_P(BackendTest, ASongIsPublishedOnceByTheServersClockAndStaysItsAuthors) {
    Person &guest = Anonymous("tablet"), &ben = SignedIn("ben");
    // Each pair spoils one field of a song that is accepted further down, so a denial can only
    // come from that field. The last one borrows the uniqueId of a song that is already stored.
    const std::pair<std::string, StoreValue> wrong[] = {
        {"userId", ben.Id()},
        {"serverPath", "Elsewhere"},
        {"songName", "Big Shit"},
        {"jsonMainData", R"({"songLengthBars":65,"timeSignature":0})"},
        {"jsonMainData", R"({"songLengthBars":8,"timeSignature":2})"},
        {"jsonTracksData", std::string(256 << 10, 'x')},
        {"uniqueId", server.ReadRecord("publishedSongs/Pancake Tuesday").at("uniqueId")}};
    for (const auto& [field, value] : wrong) {
        // A fresh song for each round, or the wrong value of the round before would still be in it
        // and hide a missing check.
        StoreChanges song = SongBy(guest.Id(), "Sunrise");
        song[field] = value;
        EXPECT_EQ(guest.Update(Sunrise, song), Denied) << field;
    }
    // Read before publishing and compared tick for tick, so the test clock must not move between
    // here and the check of publishedTimestamp.
    const int64_t now = Clock::UtcNow().ticks;
    EXPECT_EQ(guest.Update(Sunrise, SongBy(guest.Id(), "Sunrise")), Done);
    EXPECT_EQ(ben.Text(Sunrise + "/publishedTimestamp"), std::to_string(now));
    EXPECT_EQ(ben.Text(Sunrise + "/likes"), "0");
    EXPECT_EQ(ben.Update(Sunrise, SongBy(ben.Id(), "Sunrise")), Denied);
    EXPECT_EQ(guest.Set(Sunrise + "/songName", "Sunset"), Denied);

    // Anna signs in on the tablet the guest used, which lets her take over the guest's song. She
    // can put only her own id there, not Ben's.
    Person& anna = SignedIn("anna", "tablet");
    EXPECT_EQ(anna.Set(Sunrise + "/userId", ben.Id()), Denied);
    EXPECT_EQ(anna.Set(Sunrise + "/userId", anna.Id()), Done);

    server.Write("publishedSongs", {{"Pancake Tuesday/autoRemoveTimer", "1"}});
    // Two absences of two days each: after 2 days the song must still be there, after 4 it must be
    // gone, with the three-day term in between.
    for (const bool isDue : {false, true}) {
        player.StayAway(TimeSpan::FromDays(2));
        ben.Read("songPacks");
        server.Core().TidyUp();
        EXPECT_EQ(!server.Read(Sunrise).Root(), isDue) << "without likes it goes after three days";
    }
    // This song was given a timer above and has outlasted the same four days and both rounds of
    // tidying.
    EXPECT_TRUE(server.Read("publishedSongs/Pancake Tuesday").Root());
}

// A taken name is treated differently in two places: claiming it under playerNames is denied,
// while a song that bears it is stored with " 2" appended. The write of the song still reports
// Done, so the stored text has to be read back to see the change.
TEST_P(BackendTest, ASongBearsNoOtherPlayersArtistName) {
    const std::string name = "playerSocial/playerNames/Anna Banana";
    Person &guest = Anonymous("tablet"), &ben = SignedIn("ben");
    EXPECT_EQ(guest.Set(name, ""), Done);
    EXPECT_EQ(ben.Update(Sunrise, SongBy(ben.Id(), "Sunrise")), Done);
    EXPECT_EQ(ben.Text(Sunrise + "/userName"), "Anna Banana 2");
    // Punctuation doesn't make a name a new one: with the exclamation mark it still collides with
    // the guest's name and gets the number.
    EXPECT_EQ(ben.Set(Sunrise + "/userName", "Anna Banana!"), Done);
    EXPECT_EQ(ben.Text(Sunrise + "/userName"), "Anna Banana! 2");
    // A zero-width space and a full-width letter a: different bytes, but the same name to a
    // reader.
    const std::string seenTheSame = "Anna\u200b Banan\uff41";
    EXPECT_EQ(ben.Set("playerSocial/playerNames/" + seenTheSame, ""), Denied);
    EXPECT_EQ(ben.Set(Sunrise + "/userName", seenTheSame), Done);
    EXPECT_EQ(ben.Text(Sunrise + "/userName"), seenTheSame + " 2");
    // The first spelling uses one precomposed letter, the second a plain e with a combining accent
    // behind a zero-width space. Both must come out as the same name.
    EXPECT_EQ(guest.Set("playerSocial/playerNames/Ren\u00e9", ""), Done);
    EXPECT_EQ(ben.Set("playerSocial/playerNames/Rene\u200b\u0301", ""), Denied);

    EXPECT_EQ(SignedIn("anna", "tablet").Set(name, ""), Done) << "a guest's name goes on with the account";
    EXPECT_EQ(SignedIn("carla", "tablet").Set(name, ""), Denied) << "and then is no sibling's";
    // From a device that never held the name, Anna's song carries it without a number, so the name
    // belongs to the account and not to the tablet.
    Person& anna = SignedIn("anna", "another tablet");
    EXPECT_EQ(anna.Update("publishedSongs/Moon", SongBy(anna.Id(), "Moon")), Done);
    EXPECT_EQ(anna.Text("publishedSongs/Moon/userName"), "Anna Banana");
}

TEST_P(BackendTest, EachLikeCountsOnceWhateverIsRepeated) {
    Person &anna = SignedIn("anna"), &ben = SignedIn("ben"), &guest = Anonymous("tablet");
    // Kept for later, when another account on the same tablet takes back the like stored under
    // this id.
    const std::string guestId = guest.Id();
    anna.Update(Sunrise, SongBy(anna.Id(), "Sunrise"));
    // Without a mark of Ben's the request is answered with the unchanged count instead of an
    // error. The same holds for Anna's -1 below, as she has no like to take back.
    EXPECT_EQ(ben.Add(Sunrise + "/likes", 1).value.Root().Text(), "0");
    EXPECT_EQ(Like(ben, ben.Id()), "1");
    EXPECT_EQ(Like(ben, ben.Id()), "1");
    // A step other than one is refused outright, even for a player whose mark is stored.
    EXPECT_EQ(ben.Add(Sunrise + "/likes", 5).outcome, Denied);
    EXPECT_EQ(anna.Add(Sunrise + "/likes", -1).value.Root().Text(), "1");
    EXPECT_EQ(Like(guest, guestId), "2");
    EXPECT_EQ(ben.Read("publishedSongs").value.Root()["Sunrise"]["playerLikes"].Serialized(), Join("{\"", ben.Id(), "\":\"1\"}"));
    EXPECT_EQ(ben.Set(Sunrise + "/playerLikes", StoreValue(StoreChanges{{ben.Id(), "1"}})), Denied) << "the guest's would go";
    // Carla signs in on the guest's tablet and may withdraw the guest's like, which brings the
    // count from 2 back to 1.
    EXPECT_EQ(Like(SignedIn("carla", "tablet"), guestId, false), "1");
    EXPECT_EQ(ben.Set("publishedSongs/Unknown/playerLikes/" + ben.Id(), "1"), Denied);

    // Removing a song hides it from the readers but keeps its name for the author: Ben is denied,
    // Anna can publish there again. Ben's like then has to give 1, not 2.
    EXPECT_EQ(anna.Remove(Sunrise), Done);
    EXPECT_FALSE(ben.Read("publishedSongs").value.Root()["Sunrise"]);
    EXPECT_EQ(ben.Update(Sunrise, SongBy(ben.Id(), "Sunrise")), Denied) << "its likes are Anna's";
    EXPECT_EQ(anna.Update(Sunrise, SongBy(anna.Id(), "Sunrise")), Done);
    EXPECT_EQ(Like(ben, ben.Id()), "1");

    // Sets the count directly, so that a single like carries it from 99999 to 100000, past a
    // change in the number of digits.
    server.Write(Sunrise, {{"likes", "99999"}});
    EXPECT_EQ(Like(anna, anna.Id()), "100000");
    const Answer top = ben.Call("topSongs", {{"count", 100}});
    EXPECT_EQ(top.value.Root()["0"].Serialized(), R"({"likes":100000,"path":"Sunrise"})");
    // Asking for 100 returns every stored song, including those with few likes, as long as there
    // are no more than 100.
    EXPECT_EQ(top.value.Root().Size(), server.Read("publishedSongs").Root().Size());
    EXPECT_EQ(ben.Text("leaderboards/publishedSong/Sunrise"), "100000");
}

TEST_P(BackendTest, AnAuthorPublishesTwentySongsADayAndFiftyInAll) {
    Person& anna = Anonymous();
    int published = 0;
    // The first two days end at the daily quota of 20. The third ends after 10, because 20 + 20 +
    // 10 reaches the total of 50.
    for (const int newOnes : {20, 20, 10}) {
        // Runs once more than is allowed, so the last try of each day must fail. The counter moves
        // only on success, so the refused name is the first one tried the next day.
        for (int tries = 0; tries <= newOnes; ++tries) {
            const std::string name = Join("Tune ", published);
            ASSERT_EQ(anna.Update("publishedSongs/" + name, SongBy(anna.Id(), name)), tries < newOnes ? Done : Failed) << name;
            published += tries < newOnes;
        }
        player.StayAway(TimeSpan::FromDays(1));
    }
    // Removing one song brings the total to 49 and makes room for exactly one more.
    EXPECT_EQ(anna.Remove("publishedSongs/Tune 7"), Done);
    EXPECT_EQ(anna.Update(Sunrise, SongBy(anna.Id(), "Sunrise")), Done);
}

// Readers share a copy of the song list that is renewed only after a while, and each player's own
// changes are laid over it. Likes and removals don't wait for the next copy.
TEST_P(BackendTest, AllGetOneCopyOfTheSongsWithTheirOwnWordInIt) {
    Person &anna = Anonymous(), &ben = Anonymous();
    anna.Update(Sunrise, SongBy(anna.Id(), "Sunrise"));
    const auto songsOf = [](Person& reader) { return reader.Read("publishedSongs").value; };
    // This first read fixes the shared copy; what Anna publishes afterwards isn't in it.
    const JsonDocument first = songsOf(ben);
    EXPECT_EQ(first.Root().Size(), server.Read("publishedSongs").Root().Size());

    anna.Update("publishedSongs/7", SongBy(anna.Id(), "7"));
    anna.Set(Sunrise + "/userName", "Anna B");
    Like(anna, anna.Id());
    Like(ben, ben.Id());
    EXPECT_EQ(songsOf(anna).Root()["Sunrise"]["userName"].Text(), "Anna B");
    EXPECT_EQ(songsOf(anna).Root()["7"]["songName"].Text(), "7");
    // The added song must be merged at its sorted place, and "7" sorts before the names that start
    // with letters.
    EXPECT_THAT(songsOf(anna).Root().Serialized(), testing::StartsWith(R"({"7":{)"));
    EXPECT_FALSE(songsOf(ben).Root()["7"]) << "it comes with the next copy";
    // Ben still sees the author name from the shared copy, but the count of 2 already includes his
    // own like.
    EXPECT_EQ(songsOf(ben).Root()["Sunrise"]["userName"].Text(), "Anna Banana");
    EXPECT_EQ(songsOf(ben).Root()["Sunrise"]["likes"].Text(), "2");
    EXPECT_EQ(songsOf(ben).Root().Size(), first.Root().Size());

    anna.Remove(Sunrise);
    for (Person* reader : {&anna, &ben}) EXPECT_FALSE(songsOf(*reader).Root()["Sunrise"]);
    player.StayAway(TimeSpan::FromMinutes(10));
    EXPECT_TRUE(songsOf(ben).Root()["7"]);
}

// Each large song takes over 20,000 bytes, so at most four fit into 100,000. Large 9 gets in by
// its likes although it is the oldest of them, Large 0 as the newest, while Large 8 has neither in
// its favour.
TEST_F(EngineTest, OfLargeSongsAllGetAsManyAsThereIsRoomFor) {
    TestBackend server(EBackendKind::Embedded, [](ServerOptions& options) { options.core.limits.songBytesForAll = 100'000; });
    Person anna(player, server.OpenLine());
    anna.Ask(anna.backend, &Backend::SignInAnonymously);
    for (int song = 0; song < 10; ++song) {
        const std::string name = Join("publishedSongs/Large ", song);
        server.Write(name, {{"uniqueId", name},
                            {"jsonTracksData", std::string(20'000, 'x')},
                            {"publishedTimestamp", Join(DateTime::MaxTicks - song)},
                            {"likes", song == 9 ? "9999" : "0"}});
    }
    const Answer songs = anna.Read("publishedSongs");
    for (const char* song : {"Large 9", "Large 0", "Pancake Tuesday"}) EXPECT_TRUE(songs.value.Root()[song]) << song;
    EXPECT_FALSE(songs.value.Root()["Large 8"]);
    EXPECT_LE(songs.value.Root().Serialized().size(), 100'000u);
}

// Mine, Liked and Other all lack a like count and a date, so what sets the first two apart is
// Anna's authorship and her mark. Best and New get in on likes and date.
TEST_F(EngineTest, OfAGreatManySongsAPlayerGetsTheBestTheNewestAndItsOwn) {
    TestBackend server(EBackendKind::Embedded, [](ServerOptions& options) { options.core.limits.songsForAll = 8; });
    Person anna(player, server.OpenLine());
    anna.Ask(anna.backend, &Backend::SignInAnonymously);
    server.Write("publishedSongs", {{"Mine/uniqueId", "a"},
                                    {"Mine/userId", anna.Id()},
                                    {"Liked/uniqueId", "b"},
                                    {"Other/uniqueId", "c"},
                                    {"Liked/playerLikes/" + anna.Id(), "1"},
                                    {"Best/uniqueId", "d"},
                                    {"Best/likes", "9999"},
                                    {"New/uniqueId", "e"},
                                    {"New/publishedTimestamp", DateTime::MaxTicks}});
    const Answer songs = anna.Read("publishedSongs");
    for (const char* song : {"Mine", "Liked", "Best", "New"}) EXPECT_TRUE(songs.value.Root()[song]) << song;
    EXPECT_FALSE(songs.value.Root()["Other"]);
    EXPECT_LE(songs.value.Root().Size(), 8u);
}

TEST_P(BackendTest, APupilJoinsWithTheCodeAndSeesOnlyItsOwnWork) {
    Person &teacher = SignedIn("teacher"), &anna = SignedIn("anna"), &ben = Anonymous();
    // The key has to match what the server makes of the group's name: " Band** 4b!" becomes "Band_
    // 4b". The same group under another key is denied below.
    const std::string band = "studyGroups/Band_ 4b";
    EXPECT_EQ(teacher.Update(band, GroupOf(teacher.Id(), " Band** 4b!", "ABC123")), Denied) << "the code isn't confirmed";
    // Asking confirms the code for the one who asks but doesn't reserve it: both are told it is
    // free, and the first to create a group with it gets it.
    for (Person* both : {&teacher, &anna}) EXPECT_EQ(both->Call("isCodeFree", {{"code", "ABC123"}}).value.Root().AsBool(), true);
    EXPECT_EQ(teacher.Update("studyGroups/Other", GroupOf(teacher.Id(), " Band** 4b!", "ABC123")), Denied);
    EXPECT_EQ(teacher.Update(band, GroupOf(anna.Id(), " Band** 4b!", "ABC123")), Denied);
    EXPECT_EQ(teacher.Update(band, GroupOf(teacher.Id(), " Band** 4b!", "ABC123")), Done);
    EXPECT_EQ(anna.Update("studyGroups/Choir", GroupOf(anna.Id(), "Choir", "ABC123")), Denied);
    EXPECT_EQ(anna.Call("isCodeFree", {{"code", "ABC123"}}).value.Root().AsBool(), false);
    EXPECT_EQ(teacher.Set(band + "/collaboration/task/name", "Waltz"), Done);

    // A pupil's copy of a task must carry the name of a task the teacher has set and list the
    // pupil itself in memberData. Both conditions are broken one at a time further down.
    const auto copyOf = [&](Person& pupil, const char* task) {
        return StoreChanges{{"groupId", "ABC123"},
                            {"ownerId", teacher.Id()},
                            {"name", task},
                            {"memberData", Join(R"({"array":[{"memberId":")", pupil.Id(), R"("}]})")}};
    };
    for (Person* pupil : {&anna, &ben}) {
        // Before openGroup a pupil neither sees the group nor can join it. The call answers with
        // the group's key and opens the way to both.
        EXPECT_FALSE(pupil->Read("studyGroups").value.Root());
        EXPECT_EQ(pupil->Set(band + "/members/" + pupil->Id(), ""), Denied);
        EXPECT_EQ(pupil->Call("openGroup", {{"code", "ABC123"}}).value.Root().Text(), "Band_ 4b");
        const Answer groups = pupil->Read("studyGroups");
        // Only the teacher's task is counted. In Ben's round Anna's copy is already stored, and he
        // must not see it.
        EXPECT_EQ(groups.value.Root()["Band_ 4b"]["collaboration"].Size(), 1u);
        EXPECT_FALSE(groups.value.Root()["Band_ 4b"]["members"]);
        pupil->backend.Default().Update(band, {{"/members/" + pupil->Id(), ""}}, {});
        EXPECT_EQ(pupil->Update(band + "/collaboration/" + pupil->Id(), copyOf(*pupil, "Waltz")), Done);
    }
    EXPECT_EQ(anna.Update(band + "/collaboration/more", copyOf(ben, "Waltz")), Denied);
    EXPECT_EQ(anna.Update(band + "/collaboration/more", copyOf(anna, "No task")), Denied);
    StoreChanges huge = copyOf(anna, "Waltz");
    // A megabyte of data is a matter of size and ends in Failed, while a breach of the rules ends
    // in Denied.
    huge["jsonMainData"] = std::string(1 << 20, 'x');
    EXPECT_EQ(anna.Update(band + "/collaboration/more", huge), Failed);
    // With the copy from the loop above, two more make three for Anna, and the fourth fails. The
    // refused writes to "more" don't count.
    for (int more = 1; more <= 3; ++more) {
        EXPECT_EQ(anna.Update(Join(band, "/collaboration/more", more), copyOf(anna, "Waltz")), more < 3 ? Done : Failed);
    }
    for (int more = 1; more <= 2; ++more) EXPECT_EQ(teacher.Remove(Join(band, "/collaboration/more", more)), Done);
    EXPECT_EQ(anna.Set(band + "/collaboration/" + ben.Id() + "/memberData", copyOf(anna, "").at("memberData")), Denied);
    EXPECT_EQ(anna.Set(band + "/collaboration/" + anna.Id() + "/description", "Louder"), Denied) << "the task is the teacher's";
    EXPECT_EQ(anna.Update(band + "/taskPractice/gone/results/" + anna.Id() + "/one", {{"run", "1"}}), Denied);
    // Anna sees the task and her own copy; the teacher sees the task and the copies of both
    // pupils.
    EXPECT_EQ(anna.Read(band + "/collaboration").value.Root().Size(), 2u);
    EXPECT_EQ(teacher.Read("studyGroups").value.Root()["Band_ 4b"]["collaboration"].Size(), 3u);

    const std::string name = "playerStats/" + anna.Id() + "/playerName";
    // The teacher can read a pupil's name only during membership: the same read is denied once
    // Anna has been removed.
    server.Write("", {{name, "Anna"}}, EDatabase::Europe);
    EXPECT_EQ(teacher.Text(name), "Anna");
    EXPECT_EQ(teacher.Remove(band + "/members/" + anna.Id()), Done);
    EXPECT_EQ(teacher.Read(name).outcome, Denied);
    EXPECT_EQ(anna.Set(band + "/members/" + anna.Id(), ""), Denied);
    // Opening the group again would let Anna rejoin, but that permission has lapsed after fifteen
    // minutes.
    anna.Call("openGroup", {{"code", "ABC123"}});
    player.StayAway(TimeSpan::FromMinutes(15));
    EXPECT_EQ(anna.Set(band + "/members/" + anna.Id(), ""), Denied);

    EXPECT_EQ(teacher.Remove(band), Done);
    EXPECT_FALSE(server.Read("studyGroups").Root());
    // Deleting the group releases its code for a new one.
    EXPECT_EQ(anna.Call("isCodeFree", {{"code", "ABC123"}}).value.Root().AsBool(), true);
}

TEST_P(BackendTest, GuessedCodesMeetTheirLimitsAlsoUnderNewAccounts) {
    server.Write("studyGroups/Band", GroupOf("teacher", "Band", "ABC123"));
    for (int account = 0; account < 10; ++account) {
        Person& guesser = Anonymous();
        // Both calls draw on one allowance of 20 tries, and repeated codes count as well. After
        // that even the right code is refused.
        for (int guess = 0; guess < 20; ++guess) {
            ASSERT_EQ(guesser.Call(guess % 2 ? "openGroup" : "isCodeFree", {{"code", Join(100'000 + guess)}}).outcome, Done);
        }
        EXPECT_EQ(guesser.Call("openGroup", {{"code", "ABC123"}}).error, BackendError::TooManyTries);
    }
    Person& late = Anonymous();
    // Ten accounts with 20 tries each have used up a common allowance of 200, so a new account is
    // refused on its very first try.
    EXPECT_EQ(late.Call("openGroup", {{"code", "ABC123"}}).error, BackendError::TooManyTries);
    const auto write = [&](const char* guess) {  // as members do
        const StoreChanges changes{{"groupId", guess}, {"members/" + late.Id(), ""}};
        return late.Ask(late.backend.Default(), &Store::Update, "studyGroups/Band", changes).error;
    };
    // A direct write must fail in the same way for the right and the wrong code, or its error
    // would tell which one exists.
    EXPECT_EQ(write("ABC123"), write("NEW234"));
    player.StayAway(TimeSpan::FromHours(1));
    EXPECT_EQ(late.Call("openGroup", {{"code", "ABC123"}}).value.Root().Text(), "Band");
}

TEST_P(BackendTest, AScreenshotAndAShortLinkOpenForWhoeverHasTheirAddress) {
    Person &anna = Anonymous(), &ben = Anonymous();
    // The length is given because the bytes contain a zero, at which a plain literal would end:
    // eight bytes of PNG signature and two more.
    const std::string png = std::string("\x89PNG\r\n\x1a\n\0\xff", 10),
                      path = Join("gs://files-eu/Screenshots/", anna.Id(), "_5");
    const auto upload = [](Person& by, const std::string& to, const std::string& bytes) {
        return by.Ask(by.backend, &Backend::Upload, to, bytes, "image/png").outcome;
    };
    EXPECT_EQ(anna.Ask(anna.backend, &Backend::Address, path).outcome, Failed);
    EXPECT_EQ(upload(ben, path, png), Denied);
    EXPECT_EQ(upload(anna, path, "<script>"), Denied);
    EXPECT_EQ(upload(anna, path, png + std::string(8 << 20, 'x')), Failed);
    EXPECT_EQ(upload(anna, "gs://files-eu/../backend.sqlite", png), Failed);
    EXPECT_EQ(upload(anna, "gs://files-eu/banned_words.txt", "music"), Denied);
    EXPECT_EQ(upload(Administrator(), "gs://files-eu/banned_words.txt", "music"), Done);
    EXPECT_EQ(upload(anna, path, png), Done);
    // A stored screenshot can't be overwritten, not even by its owner.
    EXPECT_EQ(upload(anna, path, png), Denied);
    // The first upload and these 19 make 20; the next one fails.
    for (int more = 2; more <= 21; ++more) EXPECT_EQ(upload(anna, Join(path, more), png), more <= 20 ? Done : Failed);
    EXPECT_EQ(ben.Ask(ben.backend, &Backend::Address, path).outcome, Denied);
    server.Core().TidyUp();
    EXPECT_EQ(upload(ben, Join("gs://files-eu/Screenshots/", ben.Id(), "_1"), png + std::string(1 << 20, 'x')), Failed)
        << "there is room for a megabyte in all";

    // The download is a plain request without an account: only the owner can ask for the address,
    // but the address alone is enough to fetch the file.
    const HttpCall download = Http::Get(std::string(anna.Ask(anna.backend, &Backend::Address, path).value.Root().Text()));
    while (!download.IsDone()) player.Frames();
    EXPECT_EQ(download.Answer().body, png);

    // The host merely begins like the permitted one, so comparing the start of the address
    // wouldn't be enough.
    EXPECT_EQ(anna.Call("shortLink", {{"address", "https://example.org.example.com/"}}).outcome, Denied);
    const std::string link(anna.Call("shortLink", {{"address", "https://example.org/"}, {"android", "https://example.org/store"}})
                               .value.Root()
                               .Text());
    // The last 20 characters are the path the server answers; the user agent decides which of the
    // two targets it returns.
    const std::string target = link.substr(link.size() - 20);
    EXPECT_EQ(server.Core().Get(target, {}).body, "https://example.org/");
    EXPECT_EQ(server.Core().Get(target, {.userAgent = "Linux; Android 14"}).body, "https://example.org/store");

    // The half second must show up as 500 in the last field, after month, day, year and time.
    player.SetClock(*DateTime::From(2025, 12, 31, 23, 59, 58) + TimeSpan::FromSeconds(0.5));
    EXPECT_EQ(anna.Ask(anna.backend, &Backend::Get, "/time").value.Root().Text(), "12-31-2025-23-59-58-500");
}
