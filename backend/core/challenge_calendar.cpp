/*
 * Keeps a calendar of weeks running ahead of the clock. Renew joins the numbered cells into one
 * text, splits it at the separators and reads the first three parts as JSON tables; it gives up
 * unless all three have rows and the first row of the first table has a date. When too few weeks
 * are left, Shifted slides the tables by whole weeks, and CellsOf cuts the joined text into cells
 * again. Parts behind the third go back as they came.
 */
#include "backend/core/challenge_calendar.h"

#include <cstdio>
#include <ranges>

#include "backend/core/cells.h"

namespace BackendParts {

namespace {
using namespace std::chrono;

constexpr std::string_view PartSeparator = "...";
constexpr size_t CellCount = Cells::LastOfChallenges + 1, WeeklyParts = 3;  // the weeks, their themes, their presets
constexpr int64_t FewestComingWeeks = 2, PastWeeks = 13, WeeksOfAYear = 52;

std::vector<std::string> PartsOf(const Value& cells) {
    std::string text;
    for (size_t cell = 0; cell < CellCount; ++cell) text += Values::Text(cells, std::to_string(cell));
    std::vector<std::string> parts;
    for (const auto part : std::views::split(text, PartSeparator)) parts.emplace_back(part.begin(), part.end());
    return parts;
}

// Gives every cell a text, empty behind the end, so that nothing of a longer old text remains. 300
// ASCII characters become cells of 130, 130 and 40. The result is null if the cells cannot hold it
// all, and Renew then writes nothing.
Value CellsOf(const std::vector<std::string>& parts) {
    std::string text;
    for (const std::string& part : parts) text.append(text.empty() ? "" : PartSeparator).append(part);
    Values::Object cells;
    for (size_t cell = 0, start = 0; cell < CellCount; ++cell) {
        size_t end = std::min(start + Cells::LongestText, text.size());
        while ((text[end] & 0xc0) == 0x80) --end;  // no letter is cut in two
        cells[std::to_string(cell)] = text.substr(start, end - start);
        start = end;
        if (cell + 1 == CellCount && end < text.size()) return {};
    }
    return cells;
}

std::optional<sys_days> StartOf(const Value& week) {
    int y = 0;
    unsigned m = 0, d = 0;
    if (std::sscanf(Values::Text(week, "Start_Date").c_str(), "%4d-%2u-%2u", &y, &m, &d) != 3) return {};
    return sys_days(year(y) / month(m) / day(d));
}

std::string DateText(year_month_day date) {
    return std::to_string(int(date.year())) + "-" + std::to_string(unsigned(date.month())) + "-" +
           std::to_string(unsigned(date.day()));
}

// The rows of as many weeks, so many later. A week that was listed stays as it is; the others repeat those of a year before.
std::string Shifted(const boost::json::array& rows, int64_t shift) {
    // With 60 rows and a shift of 45, the indexes run from 45 to 104: those up to 59 find their
    // own row, and 60 takes row 60 % 52 = 8. Adding the period before the second % keeps a
    // negative index inside the table.
    const int64_t count = std::ssize(rows), period = std::min(count, WeeksOfAYear);
    const int64_t firstId = Values::Whole(Values::Child(rows.front(), "ID")).value_or(1);
    boost::json::array shifted;
    for (int64_t index = shift; index < shift + count; ++index) {
        Value row = rows[index >= 0 && index < count ? index : (index % period + period) % period];
        Values::Put(row, Path{"ID"}, firstId + index);
        if (const auto start = StartOf(rows.front()))
            Values::Put(row, Path{"Start_Date"}, Value(DateText(*start + weeks(index))));
        shifted.push_back(std::move(row));
    }
    return boost::json::serialize(shifted);
}
}  // namespace

void ChallengeCalendar::Renew(const Visit& visit) {
    const Path path{"dailyChallenge", "splitData"};
    std::vector<std::string> parts = PartsOf(visit.Nodes().Read(path));
    std::vector<boost::json::array> tables;
    for (const std::string& part : parts | std::views::take(WeeklyParts)) {
        const Value rows = Values::Parse(part).value_or(nullptr);
        if (rows.is_array() && !rows.get_array().empty()) tables.push_back(rows.get_array());
    }
    const auto first = tables.size() == WeeklyParts ? StartOf(tables[0].front()) : std::nullopt;
    if (!first) return;

    const int64_t count = std::ssize(tables[0]), thisWeek = floor<weeks>(Ticks::DayOf(visit.Now()) - *first).count();
    if (thisWeek >= 0 && thisWeek + FewestComingWeeks < count) return;
    // In week 58 of 60, counted from 0, the shift is 58 - min(13, 15) = 45, so 13 past weeks stay
    // listed.
    const int64_t shift = thisWeek - std::min(PastWeeks, count / 4);
    if (Values::Whole(Values::Child(tables[0].front(), "ID")).value_or(0) + shift < 1) return;  // the clock is wrong
    for (size_t part = 0; part < WeeklyParts; ++part) parts[part] = Shifted(tables[part], shift);
    if (const Value cells = CellsOf(parts); !cells.is_null()) visit.Nodes().Write(path, cells);
}

}  // namespace BackendParts
