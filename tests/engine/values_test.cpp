/*
 * Checks the engine's basic services through their public functions: numbers to and from text,
 * UTF-8 text, hashing, JSON records and dates. The plain tests call free functions and share no
 * state. RecordTest and DateTest stand for EngineTest, whose player member gives them the log, the
 * clock, the time zone and the frames. The record tests write or read a Take by way of the ENUM
 * and RECORD lines, so a field has to stand both in the struct and there to take part.
 */
#include "engine/data/crypto.h"
#include "engine/data/numbers.h"
#include "engine/data/unicode.h"
#include "tests/driver/engine_test.h"

using namespace std::string_literals;
using testing::ElementsAre;

namespace {
void ExpectTexts(const std::vector<std::pair<std::string, std::string>>& madeAndWanted) {
    for (const auto& [made, wanted] : madeAndWanted) EXPECT_EQ(made, wanted);
}

// Slow begins at 4, so Fast is 5 and MaxCount 6. The reading test needs this: it turns the bare
// number 5 into Fast, and an unknown word into MaxCount.
enum class ETempo { Slow = 4, Fast, MaxCount };
struct Take {
    std::string name;
    std::optional<std::string> owner;
    int64_t ticks = 0;
    float seconds = 1.5f;
    bool isBest = false;
    ETempo tempo = ETempo::Slow;
    std::vector<int> notes;
    // Compares every field, floats exactly, so a round trip passes only if the text keeps the
    // whole value.
    bool operator==(const Take&) const = default;
};
struct Takes {
    std::vector<Take> array;
};

using RecordTest = EngineTest;
using DateTest = EngineTest;
}  // namespace

// The order of the names in RECORD is the order of the written text, which one test compares
// character by character.
ENUM(ETempo, Slow, Fast, MaxCount)
RECORD(Take, name, owner, ticks, seconds, isBest, tempo, notes)
RECORD(Takes, array)

TEST(NumbersTest, AreWrittenTheSameEverywhere) {
    using namespace Numbers;
    // A value that shows only zeros loses its minus sign. Round settles a tie towards the even
    // digit: 2.5 becomes 2, while 0.375 is 37.5 hundredths and becomes 38 of them.
    ExpectTexts({{Shortest(12.12f), "12.12"},
                 {Shortest(100000.f), "100000"},
                 {Shortest(-0.0), "0"},
                 {General(1.f / 3), "0.3333333"},
                 {General(0.1f), "0.1"},
                 {General(1e7), "1E+07"},
                 {Fixed(2.5, 2), "2.50"},
                 {Fixed(-0.001, 1), "0.0"},
                 {Padded(7, 2), "07"},
                 {Padded(-7, 2), "-07"},
                 {Padded(123, 2), "123"},
                 {Shortest(Round(2.5)), "2"},
                 {Shortest(Round(0.375, 2)), "0.38"}});
    // The sign, 309 digits and the point take 311 characters, so 328 leaves room for 17 decimals,
    // however many were asked for.
    EXPECT_EQ(Fixed(-1.7e308, 99).size(), 328);
}

TEST(NumbersTest, AreReadWholeOrNotAtAll) {
    EXPECT_EQ(Numbers::ParseInt(" +12\n"), 12);
    // The last digit matters: a number this large lies beyond 2^53, so a detour through double
    // would lose the final 1.
    EXPECT_EQ(Numbers::ParseInt64("638845416000000001"), 638845416000000001);
    EXPECT_EQ(Numbers::ParseFloat("-1E-05"), -1e-5f);
    EXPECT_EQ(Numbers::ParseBool("FALSE "), false);
    // The optionals are asked whether they hold a value, so even a ParseBool that read one of
    // these as false would fail the test.
    for (const char* text : {"", " ", "+-1", "1 2", "1,5", "0x1", "nan", "inf", "1e99", "yes"}) {
        EXPECT_FALSE(Numbers::ParseInt(text) || Numbers::ParseFloat(text) || Numbers::ParseBool(text)) << text;
    }
    EXPECT_FALSE(Numbers::ParseInt("2147483648") || Numbers::ParseInt("1.5"));
}

TEST(UnicodeTest, LengthsAndCutsCountUnitsAndNeverHalveALetter) {
    const std::string name = "ä𝄞b";
    // Lengths are UTF-16 units: one for ä, two for the clef, one for b. A cut at 2 falls inside
    // the clef and leaves it out whole.
    EXPECT_EQ(Unicode::Length(name), 4);
    EXPECT_EQ(Unicode::Left(name, 2), "ä");
    EXPECT_EQ(Unicode::Left(name, 3), "ä𝄞");
    EXPECT_EQ(Unicode::Middle(name, 1, 99), "𝄞b");
    EXPECT_EQ(Unicode::Middle(name, 2, 1), "");
    // The stray byte gives one replacement character, and the two bytes of the broken-off letter
    // together give one more.
    EXPECT_EQ(Unicode::Decode("a\xff\xe2\x82"), U"a\ufffd\ufffd");
}

TEST(UnicodeTest, TextsAreChangedLetterByLetter) {
    using namespace Unicode;
    ExpectTexts({{Lower("ÄITI Ж"), "äiti ж"},
                 {std::string(Trim("\u00a0 a b\n")), "a b"},
                 {std::string(Trim(" \t")), ""},
                 {Replace("a..b..", "..", "-"), "a-b-"},
                 {Replace("a", "", "-"), "a"},
                 {Unescape(R"(a\nb\\n\u00e4\ud834\udd1e)"), "a\nb\\nä𝄞"},
                 {Unescape(R"(\q\u12\)"), R"(\q\u12\)"}});
    EXPECT_TRUE(IsLetter(U'語') && IsSymbol(U'♪') && !IsLetterOrDigit(U'_'));
}

TEST(UnicodeTest, NamesSortByLetterThenAccentThenCase) {
    std::vector<std::string> names{"c", "Äb", "B", "b", "Ac", "ab", ""};
    // Ab before Ac decides first, whatever the accent, so "Äb" comes ahead of "Ac". Accent and
    // case only break ties, with the small letter in front.
    std::ranges::stable_sort(names, Unicode::IsBefore);
    EXPECT_THAT(names, ElementsAre("", "ab", "Äb", "Ac", "b", "B", "c"));
}

TEST(CryptoTest, HashesAsPublishedAndNeverRepeatsItsBytes) {
    EXPECT_EQ(Crypto::Sha256("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_NE(Crypto::RandomBytes(16), Crypto::RandomBytes(16));
}

TEST_F(RecordTest, IsWrittenInOrderWithoutBlanksAndReadsBack) {
    const Take take{.ticks = 638845416000000001, .seconds = 12.12f, .tempo = ETempo::Fast, .notes = {1, -2}};
    EXPECT_EQ(ToJson(take), R"({"name":"","owner":null,"ticks":638845416000000001,"seconds":12.12,"isBest":false,)"
                            R"("tempo":"Fast","notes":[1,-2]})");
    // JSON inside JSON needs its escapes escaped again, and the s suffix keeps the text going past
    // its zero byte.
    for (const std::string& name : {ToJson(Take{ToJson(take)}), "ends with: [{"s, "ä\0\x1f\\/𝄞"s}) {
        // An empty owner must come back as an empty text and not as null.
        const Take outer{.name = name, .owner = ""};
        EXPECT_EQ(FromJson<Take>(ToJson(outer)), outer);
    }
}

TEST_F(RecordTest, OneBadByteOrAByteOrderMarkDoesNotCostTheRecord) {
    // The reader refuses a raw bad byte, as ABadTextGivesNone shows, so the writer has to replace
    // it.
    EXPECT_EQ(FromJson<Take>(ToJson(Take{.name = "a\xff", .ticks = 3})), (Take{.name = "a\ufffd", .ticks = 3}));
    EXPECT_EQ(FromJson<Take>("\xef\xbb\xbf{\"ticks\":3}"), Take{.ticks = 3});
}

TEST_F(RecordTest, ReadsByNameAndKeepsTheDefaultOfWhatIsMissingOrWrong) {
    const std::pair<std::string, Take> cases[] = {
        {R"({"new":{"a":[1]},"isBest":"True","name":null})", {.isBest = true}},
        {R"({"name":12.5,"ticks":"638845416000000001","seconds":"2","notes":["3"]})",
         {.name = "12.5", .ticks = 638845416000000001, .seconds = 2, .notes = {3}}},
        {R"({"tempo":5})", {.tempo = ETempo::Fast}},
        {R"({"tempo":"Presto"})", {.tempo = ETempo::MaxCount}},
        {R"({"ticks":1e300,"seconds":"secret","notes":7,"name":{},"owner":[]})", {}},
    };
    for (const auto& [text, take] : cases) EXPECT_EQ(FromJson<Take>(text, "Take"), take) << text;
    // The log names the field that was wrong but must not repeat its value.
    EXPECT_TRUE(player.HasLogged("Take: seconds"));
    EXPECT_FALSE(player.HasLogged("secret"));
}

TEST_F(RecordTest, ABareListAndAWrappedOneStandForEachOther) {
    for (const char* text : {R"([{"ticks":2}])", R"({"array":[{"ticks":2}]})"}) {
        EXPECT_THAT(FromJson<Takes>(text).value().array, ElementsAre(Take{.ticks = 2}));
        EXPECT_THAT(FromJson<std::vector<Take>>(text).value(), ElementsAre(Take{.ticks = 2}));
    }
}

TEST_F(RecordTest, ABadTextGivesNone) {
    // The long row of brackets would exhaust the stack of a reader that goes one call deeper for
    // each without a limit.
    for (const std::string& text :
         {""s, "null"s, "3"s, R"({"name":"a)"s, "{}x"s, std::string(100'000, '['), "{\"name\":\"\xff\"}"s}) {
        EXPECT_FALSE(FromJson<Take>(text)) << text.substr(0, 20);
    }
}

TEST_F(DateTest, TicksAreCalendarDays) {
    EXPECT_EQ(DateTime::From(1970, 1, 1)->ticks, 621355968000000000);
    // 257 is 1 once it is cut to eight bits, so the month has to be checked before it is narrowed.
    EXPECT_FALSE(DateTime::From(2025, 2, 29) || DateTime::From(2025, 257, 1));
    const DateTime leapDay = *DateTime::From(2024, 2, 28, 23, 59, 59) + TimeSpan::FromHours(1.5);
    EXPECT_EQ(leapDay.Format("yyyy-MM-dd HH:mm:ss"), "2024-02-29 01:29:59");
    EXPECT_EQ(std::tuple(leapDay.Year(), leapDay.Month(), leapDay.Day()), std::tuple(2024, 2, 29));

    const DateTime early{std::numeric_limits<int64_t>::min()}, late{std::numeric_limits<int64_t>::max()};  // of a damaged save
    EXPECT_EQ(early.Format("yyyy-MM-dd"), "0001-01-01");
    // The difference alone exceeds int64_t, so each step has to stop at the limit instead of
    // wrapping round.
    EXPECT_EQ((late + (late - early) + TimeSpan::FromDays(1e300)).Year(), 9999);
}

TEST_F(DateTest, DaysEndAtLocalMidnightAlsoWhenTheClocksChange) {
    player.SetZone("Europe/Helsinki");
    for (const auto& [month, day, hours] : {std::tuple(3, 30, 23), {6, 1, 24}, {10, 26, 25}}) {
        const DateTime midnight = *DateTime::From(2025, month, day);
        player.SetClock(Clock::ToUtc(midnight));
        EXPECT_EQ(Clock::LocalNow(), midnight);
        // At midnight itself the answer is the whole day ahead, not zero: 23 hours when the clocks
        // go forward, 25 when they go back.
        EXPECT_EQ(Clock::UntilLocalMidnight(), TimeSpan::FromHours(hours));
    }
}

TEST_F(DateTest, TheWallClockFollowsTheFramesThroughAPauseAndARestart) {
    const DateTime start = Clock::UtcNow();
    Time::Pause();
    player.Wait(2);
    player.StopEngine();
    player.StayAway(TimeSpan::FromHours(1));
    player.StartEngine();
    player.Wait(1);
    // 2 seconds of frames during the pause, 3600 away and 1 after the restart make 3603.
    EXPECT_EQ((Clock::UtcNow() - start).ticks, 3603 * TimeSpan::TicksPerSecond);
}
