/*
 * Builds the pages on what one student has played, from the medals, songs and runs that
 * GroupStatistics returns for an id. The student has to be in m_Student before a page is built,
 * since titles and figures are read from it at that moment. Each Show method fills a GroupPage and
 * gives it away to Show, and the page's buttons lead deeper: from the summary to songs or
 * practice, from the practice table to one theme and difficulty, and from there to the runs in one
 * scale. The helpers at the top filter, group and sum those runs and keep no state.
 */
#include "game/groups/screen/student_stats_pages.h"

#include "engine/data/unicode.h"
#include "game/core/util/text_utils.h"
#include "game/groups/rows/row_texts.h"
#include "game/groups/rows/task_rows.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/options/practice_preset.h"

COMPONENT(StudentStatsPages, GroupPages)

using ECategory = UserGroupsScreen::ECategory;
using GroupStatistics::Runs;

namespace {
// The dashboard's headings and its counts both run from 1 to this number, so the two loops have to
// share it.
constexpr int MostStars = 3;

std::string NameOf(ESongDifficulty difficulty) { return RowTexts::OfScreen(Join("Difficulty Buttons/", Enum::Name(difficulty))); }

// Takes the runs by value and thins out that copy, so the caller can filter the same list again
// for the next theme and difficulty.
Runs RunsAt(Runs runs, ELevelType theme, ESongDifficulty difficulty) {
    std::erase_if(runs, [=](const GroupStatistics::Run& run) { return run.theme != theme || run.difficulty != difficulty; });
    return runs;
}

// The runs in one scale and key.
struct ScaleRuns {
    std::string scale, key;
    Runs runs;
};

// Groups by the texts that the player reads, not by the raw values, so types with the same text
// share a group. Runs in C, G and C of one scale give two groups, C with two runs and G with one.
// Within a group the runs keep their order.
std::vector<ScaleRuns> ByScale(const Runs& runs) {
    std::vector<ScaleRuns> scales;
    for (const GroupStatistics::Run& run : runs) {
        const std::string scale = NoteManager::Instance()->GetScaleTypeText(run.scaleType),
                          key = NoteManager::GetScaleKeySimpleText(run.key);
        auto same = std::ranges::find_if(scales, [&](const ScaleRuns& each) { return each.scale == scale && each.key == key; });
        // The insertion may move the whole vector, so the iterator it returns replaces the old
        // one. The new group starts without runs and gets its first on the next line.
        if (same == scales.end()) same = scales.insert(same, {scale, key});
        same->runs.push_back(run);
    }
    // The scale with the most runs comes first. Equal counts fall back to the text, which keeps
    // the order the same from one visit to the next.
    std::ranges::stable_sort(scales, [](const ScaleRuns& a, const ScaleRuns& b) {
        if (a.runs.size() != b.runs.size()) return a.runs.size() > b.runs.size();
        return Unicode::IsBefore(Join(a.scale, " / ", a.key), Join(b.scale, " / ", b.key));
    });
    return scales;
}

// Adds up one group of runs. The cells are runs, mistakes and play time, and have to stay in the
// order of the three columns that ShowStudentPracticeThemeDifficultyList sets.
GroupRow RowOf(const ScaleRuns& scale) {
    int64_t mistakes = 0;
    float playTime = 0;
    for (const GroupStatistics::Run& run : scale.runs) {
        mistakes += run.mistakes;
        playTime += run.playTime;
    }
    return {
        .name =
            TextUtils::SetParameters(RowTexts::Of("StudentPracticeScaleKeyItem/templateTextNoDivider"), {scale.key, scale.scale}),
        .cells = {
            RowTexts::Number(std::ssize(scale.runs)), {.text = Join(mistakes)}, {.text = RowTexts::Playtime(playTime, true)}}};
}
}  // namespace

// Each medal counts as one finished song: 12 medals among 80 songs fill the text with 12 and 80,
// and the share is worked out from the same pair. It depends on the id alone, so no student needs
// to be set.
GroupCell StudentStatsPages::FinishedSongs(const std::string& playerId) {
    const int finished = std::ssize(GroupStatistics::MedalsOf(playerId)),
              total = SongDataManager::Instance()->GetSongPackCountTotal(false);
    return {
        .text = TextUtils::SetParameters(RowTexts::OfScreen("textStudentDashboardCompletedSongs"), {Join(finished), Join(total)}),
        .share = RowTexts::Share(finished, total)};
}

GroupCell StudentStatsPages::FinishedRuns(const std::string& playerId) {
    return RowTexts::Number(std::ssize(GroupStatistics::CompletedRunsOf(playerId)));
}

// The student is set before the screen changes, because the member pages read m_Student while they
// are built.
void StudentStatsPages::OnOpenStudent(const GroupStudent& student) {
    SetStudent(student);
    Screen().ShowScreen(UserGroupsScreen::EScreens::Member);
}

// The frame that the student's pages start from. A teacher reads the student's name as the title,
// while students get the page's own title, looked up by ownTitle.
GroupPage StudentStatsPages::StudentPage(std::string_view ownTitle) {
    return {.title = IsTeacher() ? m_Student.name : Title(ownTitle), .onBack = [this] {
                Screen().ShowScreen(UserGroupsScreen::EScreens::Group);
                Screen().OnCategory(ECategory::GroupDashboard);
            }};
}

// Takes over only the text of the two figures, so the share that FinishedSongs works out isn't
// used here.
GroupRows StudentStatsPages::SummaryRows() {
    return {{.picture = "Songs",
             .name = RowTexts::OfScreen("Student Dashboard Captions/CompletedSongs"),
             .detail = FinishedSongs(m_Student.id).text,
             .actions = {{EGroupAction::Open, [this] { Screen().OnCategory(ECategory::StudentSongs); }}}},
            {.picture = "Stairs",
             .name = RowTexts::OfScreen("Student Dashboard Captions/CompletedPracticeRuns"),
             .detail = FinishedRuns(m_Student.id).text,
             .actions = {{EGroupAction::Open, [this] { Screen().OnCategory(ECategory::StudentPractice); }}}}};
}

// The medals by difficulty and stars, above the summary.
void StudentStatsPages::ShowMemberDashboard() {
    GroupPage page = StudentPage("StudentSongs");
    page.nameTitle = RowTexts::OfScreen("Student Dashboard Captions/CompletedSongs");
    for (int stars = 1; stars <= MostStars; ++stars)
        page.columns.push_back({RowTexts::OfScreen(Join("Student Songs Overview/", stars)), 120});
    const std::vector<GroupMedal> medals = GroupStatistics::MedalsOf(m_Student.id);
    for (const ESongDifficulty difficulty : GroupStatistics::Difficulties) {
        // The reference into page.rows stays valid because no other row is added until this one
        // has its cells.
        GroupRow& row = page.rows.emplace_back(GroupRow{.name = NameOf(difficulty)});
        for (int stars = 1; stars <= MostStars; ++stars) {
            // A medal counts only if both difficulty and stars match. Two medals with two stars at
            // this difficulty put a 2 in the second column.
            row.cells.push_back(RowTexts::Number(std::ranges::count(medals, GroupMedal{difficulty, stars})));
        }
    }
    std::ranges::move(SummaryRows(), std::back_inserter(page.rows));
    Show(std::move(page));
}

void StudentStatsPages::ShowStudentComposer() {
    GroupPage page = StudentPage("Composer");
    // The page gets no rows, which leaves this text as its content.
    page.whileEmpty = RowTexts::OfScreen("textScrollViewRightComingSoon");
    Show(std::move(page));
}

void StudentStatsPages::ShowStudentSongsListContent(ESongDifficulty difficulty) {
    GroupPage page = StudentPage("StudentSongs");
    page.options = Difficulties(difficulty, [this](ESongDifficulty other) { ShowStudentSongsListContent(other); });
    page.whileEmpty = RowTexts::OfScreen("No Songs Played");
    SetColumns(page, "Student Songs Header", {{.width = 230}, {.width = 150}});
    for (const GroupStatistics::SongProgress& song : GroupStatistics::PlayedSongsOf(m_Student.id, difficulty)) {
        GroupRow row = TaskRows::Song(song.songId);
        const std::string scale = SongDataManager::Instance()->GetSongPackScaleKeyInfo(song.songId);
        // A song without scale information gets no detail at all, instead of an empty pair of
        // brackets.
        row.detail = scale.empty() ? "" : Join("[", scale, "]");
        row.cells = {RowTexts::Levels(song.levels, song.levelCount), {.medal = GroupMedal{difficulty, song.stars}}};
        page.rows.push_back(std::move(row));
    }
    Show(std::move(page));
}

void StudentStatsPages::ShowStudentPracticeMain() {
    GroupPage page = StudentPage("StudentPractice");
    page.nameTitle = RowTexts::OfScreen("Theme Column");
    for (const ESongDifficulty difficulty : GroupStatistics::Difficulties) {
        // The counts are added as buttons, not as cells, so these columns lie behind the buttons.
        // Both loops go through Difficulties, which keeps each button under its own heading.
        page.columns.push_back({.title = NameOf(difficulty), .width = 164, .isBehindButtons = true});
    }
    const Runs runs = GroupStatistics::CompletedRunsOf(m_Student.id);
    for (const ELevelType theme : PracticeThemes) {
        GroupRow row{.picture = std::string(Enum::Name(theme)), .name = RowTexts::GetThemeName(theme)};
        int total = 0;
        for (const ESongDifficulty difficulty : GroupStatistics::Difficulties) {
            // Counts of 4, 0 and 2 give a total of 6. The button with 0 still gets its place in
            // the row, or the later ones would slip a column, but it has no onTap.
            const int count = std::ssize(RunsAt(runs, theme, difficulty));
            total += count;
            GroupAction& button = row.actions.emplace_back(GroupAction{.kind = EGroupAction::Count, .label = Join(count)});
            if (count > 0) button.onTap = [=, this] { ShowStudentPracticeThemeDifficultyList(theme, difficulty); };
        }
        row.detail = TextUtils::SetParameter(RowTexts::OfScreen("Run Count"), total);
        page.rows.push_back(std::move(row));
    }
    Show(std::move(page));
}

void StudentStatsPages::ShowStudentPracticeThemeDifficultyList(ELevelType theme, ESongDifficulty difficulty) {
    // Asks for the runs anew, so coming back here from a list of runs also shows those finished
    // since.
    const Runs runs = RunsAt(GroupStatistics::CompletedRunsOf(m_Student.id), theme, difficulty);
    GroupPage page{.title = Join(RowTexts::GetThemeName(theme), " / ", NameOf(difficulty)),
                   .onBack = [this] { ShowStudentPracticeMain(); },
                   .whileEmpty = RowTexts::OfScreen("textScrollViewRightDefaultListEmpty")};
    if (theme == ELevelType::RiverMelody) return ShowStudentPracticeRunsList(page.title, runs, page.onBack);  // it has no scales

    SetColumns(page, "parentStudentPracticeListHeaderDefault", {{.width = 110}, {.width = 150}, {.width = 230}});
    const auto showAgain = [=, this] { ShowStudentPracticeThemeDifficultyList(theme, difficulty); };
    for (const ScaleRuns& scale : ByScale(runs)) {
        GroupRow& row = page.rows.emplace_back(RowOf(scale));
        const std::string title = Join(page.title, " / ", row.name);
        // The capture copies the whole group, as the vector from ByScale is gone once the loop
        // ends while the button lives on with the page. The list of runs then leads back here
        // through showAgain.
        row.actions = {{EGroupAction::Open, [=, this] { ShowStudentPracticeRunsList(title, scale.runs, showAgain); }}};
    }
    Show(std::move(page));
}

// The caller decides the way back: the list of scales, or the practice table for the theme that
// skips the scales.
void StudentStatsPages::ShowStudentPracticeRunsList(std::string title, const Runs& runs, std::function<void()> onBack) {
    GroupRows rows;
    // The size is read before the row is added, so the numbering starts at 1.
    for (const GroupStatistics::Run& run : runs) rows.push_back(TaskRows::Run(std::ssize(rows) + 1, run.mistakes, run.playTime));
    GroupPage page = RunsPage(std::move(rows));
    page.title = std::move(title);
    page.onBack = std::move(onBack);
    Show(std::move(page));
}
