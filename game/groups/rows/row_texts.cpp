/*
 * Makes the words and cells that several kinds of row share, from templates kept among the texts
 * below "groups/". The cell makers settle text, look and bar together: Progress does so for both
 * Runs and Levels, and Share gives the length of the bar. They keep no state, so each call stands
 * alone.
 */
#include "game/groups/rows/row_texts.h"

#include "engine/data/content.h"
#include "engine/data/math.h"
#include "engine/data/reflection.h"
#include "game/core/util/number_utils.h"
#include "game/core/util/text_utils.h"
#include "game/types/level_type.h"

namespace {
constexpr int SecondsOfADay = 86'400;

// Nothing to do doesn't count as done: 0 of 0 stays plain with a share of 0. 3 of 4 is plain with
// a share of 0.75, and 4 of 4 is done.
GroupCell Progress(std::string_view place, int done, int total) {
    return {.text = TextUtils::SetParameters(RowTexts::Of(place), {Join(done), Join(total)}),
            .look = total > 0 && done >= total ? GroupCell::ELook::Done : GroupCell::ELook::Plain,
            .share = RowTexts::Share(done, total)};
}
}  // namespace

std::string RowTexts::Of(std::string_view place) { return Content::Text(Join("groups/", place)); }
std::string RowTexts::OfScreen(std::string_view field) { return Of(Join("UserGroupsScreen/", field)); }

std::string RowTexts::GetThemeName(ELevelType theme) {
    return std::string(Content::Value("groups/UserGroupsScreen/Theme Names")[Enum::Name(theme)].Text());
}

std::string RowTexts::Playtime(float seconds, bool isAlwaysWithHours) {
    const bool isTime = std::isfinite(seconds) && seconds > 0;
    // Rounding can reach a whole day again, hence the second remainder: 86,399.7 seconds round to
    // 86,400 and become 0. A time that is negative, infinite or not a number counts as 0 too.
    const int whole = isTime ? RoundToInt(std::fmod(seconds, SecondsOfADay)) % SecondsOfADay : 0;
    const int hours = NumberUtils::GetHours(whole);
    const std::string minutes = Join(NumberUtils::GetMinutes(whole)), rest = Join(NumberUtils::GetSeconds(whole));
    if (hours == 0 && !isAlwaysWithHours) {
        return TextUtils::SetParameters(Of("TeacherTaskPracticeRunResultItem/templatePlaytimeMinutes"), {minutes, rest});
    }
    return TextUtils::SetParameters(Of("TeacherTaskPracticeRunResultItem/templatePlaytimeHours"), {Join(hours), minutes, rest});
}

float RowTexts::Share(int part, int whole) { return whole > 0 ? static_cast<float>(part) / static_cast<float>(whole) : 0; }

GroupCell RowTexts::Number(int value) { return {.text = Join(value)}; }

GroupCell RowTexts::Rate(int percent) {
    return {.text = TextUtils::SetParameter(Of("TeacherTaskPracticeItem/templateCompletionRate"), percent),
            .look = percent >= 100 ? GroupCell::ELook::Done : GroupCell::ELook::Plain,
            .share = Share(percent, 100)};
}

GroupCell RowTexts::Runs(int done, int required) {
    return Progress("StudentTaskPracticeItem/templateRunsCompleted", done, required);
}

GroupCell RowTexts::Levels(int completed, int total) {
    GroupCell cell = Progress("StudentCustomSongItem/templateLevels", completed, total);
    // A finished song says so in words instead of numbers, while look and share stay those of
    // Progress.
    if (cell.look == GroupCell::ELook::Done) cell.text = Of("StudentCustomSongItem/templateSongCompleted");
    return cell;
}

GroupCell RowTexts::Pending() {
    return {.text = Of("TeacherTaskPracticeResultItem/templateStatusPending"), .look = GroupCell::ELook::Waiting};
}
