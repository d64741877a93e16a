/*
 * Checks small helpers for texts, numbers, random choices and screen shapes by their results.
 * Texts go through ExpectEach as pairs of given and wanted, random results are drawn many times
 * and counted, and screens are set one after another and classified.
 */
#include <set>

#include "engine/device/screen.h"
#include "game/core/util/number_utils.h"
#include "game/core/util/random_code_manager.h"
#include "game/core/util/resolution_utils.h"
#include "game/core/util/text_utils.h"
#include "tests/driver/core_test.h"

namespace {
using UtilTest = CoreTest;
using namespace TextUtils;
using namespace NumberUtils;
using Texts = std::initializer_list<std::pair<std::string, std::string>>;

void ExpectEach(Texts givenAndWanted) {
    for (const auto& [given, wanted] : givenAndWanted) EXPECT_EQ(given, wanted);
}
}  // namespace

TEST_F(UtilTest, PlaceholdersAreFilledInTheOrderInWhichTheyStand) {
    // SetParameter fills each plain %U and leaves a digit after it as text. SetParameters reads a
    // single digit as the place in the list, so %U12 is the first parameter followed by 2; after a
    // doubled percent sign or without a digit nothing is filled in.
    ExpectEach({
        {SetParameter("%U%U", "x"), "xx"},
        {SetParameter("%U1", "x"), "x1"},
        {SetParameter("a\\n%U", "b", true), "a\nb"},
        {SetParameters("%U2 before %U1", {"a", "b", "unused"}), "a before b"},
        {SetParameters("%U1:%U2", {"%U2", "b"}), "%U2:b"},  // a player's name is never read as a placeholder
        {SetParameters("%U12", {"a"}), "a2"},
        {SetParameters("%%U1 100%", {"a"}), "%%U1 100%"},
        {SetParameters("ends in %U", {"a"}), "ends in %U"},
    });
    EXPECT_EQ(SetParameters("%U1 %U2", {"a"}), "");
    EXPECT_EQ(player.TakeFaults().size(), 1u);
}

TEST_F(UtilTest, TimesAndNumbersReadAsPlayersKnowThem) {
    // The second argument of GetSeparatedValue is the length of the text, dot included: 5 at
    // length 6 gives 00.005, and 12'345 at length 3 keeps its last three digits.
    ExpectEach({
        {GetHoursMinutesSecondsFromSeconds(3725.456f, true), "01:02:05:46"},
        {GetHoursMinutesSecondsFromSeconds(90'000), "25:00:00"},
        {GetMinutesSecondsFromSeconds(3725), "02:05"},
        {GetRankText(-7), "#0"},
        {GetSeparatedValue(999'999), "999.999"},
        {GetSeparatedValue(1000), "1.000"},
        {GetSeparatedValue(INT32_MAX), "2.147.483.647"},
        {GetSeparatedValue(5, 6), "00.005"},
        {GetSeparatedValue(12'345, 3), "345"},
        {SanitizeDecimalNumber("1.234,56"), "1234.56"},
        {SanitizeDecimalNumber("1,234,567"), "1234.567"},
    });
    // 5% of 50 is 2.5 and 7% is 3.5; halves go to the even neighbour.
    EXPECT_EQ(GetPercentageAmount(5, 50), 2);
    EXPECT_EQ(GetPercentageAmount(7, 50), 4);
}

TEST_F(UtilTest, NamesAreCleanedAndCutByLetters) {
    // The ü takes two bytes in UTF-8, so counting bytes would already shorten this name of six
    // letters.
    ExpectEach({
        {RemoveEmptySpaceFromEnd("  a b  "), "  a b"},
        {CutTextByMaxLength("Jürgen", 6, true), "Jürgen"},
        {CutTextByMaxLength("Jürgen", 2, true), "Jü..."},
    });
}

TEST_F(UtilTest, AWeightedChoiceKeepsItsSharesAndLeavesTheRestOver) {
    const RandomSelection table[] = {{2, 4, 0.6f}, {9, 9, 0.25f}};
    std::map<int, int> counts;
    for (int draw = 0; draw < 10'000; ++draw) ++counts[GetRandomValue(table)];
    // 0.6 is shared by 2, 3 and 4, which makes 2000 draws each; the 0.15 that the table leaves
    // over comes out as -1.
    const std::map<int, int> wanted{{-1, 1500}, {2, 2000}, {3, 2000}, {4, 2000}, {9, 2500}};
    // Compared before the loop, since counts[value] adds a missing value.
    EXPECT_EQ(counts.size(), wanted.size());
    for (const auto& [value, count] : wanted) EXPECT_NEAR(counts[value], count, 250) << value;
}

TEST_F(UtilTest, GroupCodesCantBeMistakenOrForeseen) {
    std::set<std::string> codes;
    for (int draw = 0; draw < 20; ++draw) {
        // The same seed before each draw: codes that came from this generator alone would all be
        // alike.
        Random::Seed(1);
        const std::string code = RandomCodeManager::Instance()->GetRandomGroupId();
        EXPECT_THAT(code, testing::MatchesRegex("[2-9A-HJ-NP-Z]{6}"));
        codes.insert(code);
    }
    EXPECT_EQ(codes.size(), 20u);
}

TEST_F(UtilTest, ScreensAreSortedByShapeAndSize) {
    using enum EScreenAspectType;
    // Shapes go by width / height, with 1.699 and 1.7 on either side of a limit. Inches alone
    // don't make a tablet: 2000 x 1000 at 200 dots per inch has a diagonal of about 11.2, more
    // than the 9.9 of 1699 x 1000, and is none.
    const struct {
        int width, height;
        float dpi;
        EScreenAspectType shape;
        bool isTablet, isPhone;
    } screens[] = {{2048, 1536, 264, Box, true, false},       {1500, 1000, 440, Custom, false, true},
                   {1699, 1000, 200, Custom, true, false},    {1700, 1000, 440, WideScreen, false, true},
                   {2000, 1000, 200, iPhoneX, false, false},  {2340, 1080, 409, iPhoneX, false, true},
                   {2520, 1080, 96, SonyXperia, false, false}};
    for (const auto& screen : screens) {
        Screen::Set(screen.width, screen.height, screen.dpi);
        EXPECT_EQ(ResolutionUtils::GetScreenAspectType(), screen.shape) << screen.width;
        EXPECT_EQ(ResolutionUtils::IsTabletDevice(), screen.isTablet) << screen.width;
        EXPECT_EQ(Screen::IsPhone(), screen.isPhone) << screen.width;
        EXPECT_FALSE(DeviceUtils::IsPhone() || DeviceUtils::IsTablet()) << "on a desktop";
    }
}
