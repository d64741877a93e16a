/*
 * Fills a study group on the test backend and works its screen with taps. Classroom writes records
 * directly under the group's node and the students' statistics, with times that rise from task to
 * task. Students must be added before the compose tasks that are meant for them, and results find
 * their practice task by its name. GroupFingers looks up what the current page shows, taps it and
 * lets the screen settle before it returns.
 */
#include "tests/driver/classroom.h"

#include "engine/interface/button.h"
#include "game/backend/connection/server_connector_pop_up.h"
#include "game/core/util/json_utils.h"
#include "game/core/util/presence.h"
#include "game/groups/data/music_collaboration_data.h"
#include "game/groups/data/teacher_task_practice_data.h"
#include "game/groups/rows/group_buttons.h"
#include "game/groups/screen/group_page_view.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/practice/player_practice_run_data.h"
#include "game/progression/statistics/analytics_custom_song_puzzle_data.h"
#include "game/ui/widgets/reusing_list.h"

namespace {
template <class Task>
Task FirstTemplate(TestBackend& backend, std::string_view kind) {
    // The first record of the kind serves as the pattern, so there must be at least one.
    return FromJson<Task>(backend.ReadRecord(Join("taskTemplates/", kind)).begin()->second, "template").value();
}

// The same name gives the same id within a process, which is how AddResult reaches a task that
// AddPracticeTask made. Two practice tasks of one name would therefore share one place.
std::string IdOf(const std::string& name) { return std::to_string(std::hash<std::string>()(name)).substr(0, 10); }

GroupPageView& View() { return UserGroupsScreen::Instance()->View(); }
Object* ObjectOf(Button* button) { return button ? &button->Owner() : nullptr; }
}  // namespace

Classroom::Classroom(TestBackend& backend, std::string teacherId, std::string name, std::string code)
    : m_Backend(backend), m_TeacherId(std::move(teacherId)), m_Name(std::move(name)), m_Code(std::move(code)) {
    // Uses the members, since the parameters have been moved from by now.
    m_Backend.Write(Node(), {{"groupId", m_Code}, {"ownerId", m_TeacherId}, {"name", m_Name}, {"description", ""}});
}

// The id goes into the group's members, the name into the player's own statistics. The order of
// adding is kept in m_Students, which FillUp relies on.
void Classroom::AddStudent(const std::string& id, const std::string& name) {
    m_Students.push_back(id);
    m_Backend.Write(Node(), {{"members/" + id, ""}});
    m_Backend.Write("playerStats/" + id, {{"playerName", name}});
}

void Classroom::AddSongTask(int songId, const std::string& description) {
    m_Backend.Write(Node(), {{Join("taskCompleteSong/", songId), NextTime()},
                             {Join("taskCompleteSongInfo/", songId, "/description"), description}});
}

void Classroom::AddPracticeTask(const std::string& name, int runs, const std::string& difficulty) {
    auto task = FirstTemplate<TeacherTaskPracticeData>(m_Backend, "practice");
    task.uniqueId = IdOf(name);
    task.groupId = m_Code;
    task.name = name;
    task.difficulty = difficulty;
    task.timestamp = NextTime();
    task.SetRequiredRuns(runs);
    m_Backend.Write(Node(), {{Join("taskPractice/", task.uniqueId, "/contentData"), ToJson(task)}});
}

// Each student added so far gets a copy, and the teacher one more: 35 students make 36 records.
// Who joins later has none.
void Classroom::AddComposeTask(const std::string& name, const std::vector<std::string>& submittedBy) {
    auto copy = FirstTemplate<MusicCollaborationData>(m_Backend, "composer");
    copy.groupId = m_Code;
    copy.ownerId = m_TeacherId;
    copy.name = name;
    copy.timestamp = NextTime();
    std::vector<std::string> holders = m_Students;
    holders.emplace_back();  // the teacher
    for (const std::string& student : holders) {
        copy.uniqueId = IdOf(Join(name, student, copy.timestamp));  // another one where it is handed out anew
        // One object is reused for all holders, so without this each copy would also list the
        // students before.
        copy.ClearMembers();
        if (!student.empty()) copy.AddMember(student);
        if (std::ranges::count(submittedBy, student) > 0) copy.SetMemberSubmitted(student);
        StoreChanges texts;
        for (const auto& [key, text] : copy.Texts()) texts.emplace(key, *text);
        // The teacher's copy has no member, so this field isn't written for it.
        if (student.empty()) texts.erase("memberData");
        m_Backend.Write(Join(Node(), "/collaboration/", copy.uniqueId), texts);
    }
}

void Classroom::AddResult(const std::string& task, const std::string& student, int run, int mistakes, int seconds) {
    m_Backend.Write(
        Join(Node(), "/taskPractice/", IdOf(task), "/results/", student, "/RUN00", 9 - run),
        {{"run", Join(run)}, {"mistakes", Join(mistakes)}, {"playTime", Join(seconds)}, {"practiceRunId", IdOf(task)}});
}

void Classroom::SetSong(const std::string& student, int songId, int levels, int stars, int puzzles) {
    const ESongDifficulty difficulty = SongDataManager::Instance()->GetSongPackDifficulty(songId);
    // The statistics are kept under the id that belongs to the song's difficulty in the default
    // mode, which need not be the id passed in.
    const int mapSongId = SongDataManager::GetSongPackIdByDifficulty(songId, difficulty, ESongMode::Default);
    AnalyticsCustomSongPuzzleData::List results;
    for (int puzzle = 1; puzzle <= puzzles; ++puzzle)
        results.push_back({Join(mapSongId), "1", Join(puzzle), "0", "False", "Melody", "Completed"});
    m_Backend.Write("playerStats/" + student, {{Join("customSongMapLevelProgress/", mapSongId), Join(levels)},
                                               {Join("customSongStars/", mapSongId), stars},
                                               {Join("customSongPuzzles_", mapSongId), JsonUtils::ToJson(results)}});
}

// Numbers and the flag are stored as text: key 3 as "3", a completed run as "True".
void Classroom::AddRun(const std::string& student, const Run& run) {
    PlayerPracticeRunData stored;
    stored.theme = run.theme;
    stored.difficulty = run.difficulty;
    stored.scaleType = run.scale;
    stored.scaleKey = Join(run.key);
    stored.completed = run.isCompleted ? "True" : "False";
    stored.mistakes = Join(run.mistakes);
    stored.playTime = Join(run.seconds);
    // Each student's runs are numbered from 0 by a counter of their own, so a further run doesn't
    // overwrite an earlier one.
    m_Backend.Write("playerStats/" + student, {{Join("practiceRuns/", m_RunCounts[student]++), stored.Json()}});
}

// Ten rounds with a song, a practice and a compose task each make the 30 tasks. Call it on a
// classroom without students: the loops index m_Students from 0, so results would otherwise go to
// those added earlier.
void Classroom::FillUp() {
    constexpr int StudentCount = 35, TasksOfAKind = 10, RunCount = 3, FirstSong = 2;
    const std::vector<std::string> names{"Amina", "Åke",   "Anna-Wilhelmina von Württemberg-Mömpelgard", "Αλέξης", "Ben", "Дарья",
                                         "محمد",  "陈小雨"};
    const std::vector<std::string> themes{"Stairs", "Melody", "Stairs", "RiverMelody", "Chord", "Interval", "Melody"};
    for (int student = 0; student < StudentCount; ++student) {
        const std::string& name = names[student % names.size()];
        // The first eight have the names of the list, the others a short name with their number:
        // "Noor 8", "Pia 9", "Noor 10".
        AddStudent(Join("student", student), student < std::ssize(names) ? name : Join(student % 2 ? "Pia " : "Noor ", student));
    }
    for (int task = 0; task < TasksOfAKind; ++task) {
        const int songId = FirstSong + task, levelCount = SongDataManager::Instance()->GetSongPackLevelCount(songId);
        const std::string name =
            task == TasksOfAKind - 1 ? "Walk up and down the whole long scale twice" : Join("Week ", task + 1);
        AddSongTask(songId, "Play it to the end by Friday.");
        AddPracticeTask(name, RunCount);
        // Between one and three students from the start of the list haven't submitted: one in task
        // 0, two in task 1, three in task 2, then one again.
        AddComposeTask(name, {m_Students.begin() + task % 3 + 1, m_Students.end()});
        for (int student = 0; student < StudentCount; ++student) {
            const std::string& id = m_Students[student];
            // About one in four is unfinished, and another one in each task. In task 0 student 0
            // has one level, no stars and two runs, while student 1 has all levels, two stars and
            // three runs.
            const bool isFinished = (student + task) % 4 != 0;
            SetSong(id, songId, isFinished ? levelCount : 1, isFinished ? 1 + student % 3 : 0, 10 + task);
            for (int run = 1; run <= RunCount - (isFinished ? 0 : 1); ++run) {
                AddResult(name, id, run, student % 5, 95);
                AddRun(id, {.theme = themes[task % themes.size()], .key = task, .mistakes = student % 5});
            }
        }
    }
}

// ---- Fingers

void GroupFingers::Settle() {
    if (!m_Player.WaitUntil([] { return !IsAnyOpen<ServerConnectorPopUp>(); })) throw std::runtime_error("it connects for ever");
    m_Player.Wait(0.4f);
}

// A null object means that the thing wasn't found. The callers pass it on, so that every miss
// throws here, with the page's title in the message.
void GroupFingers::TapObject(Object* object, std::string_view what) {
    if (!object || !m_Player.Tap(*object)) throw std::runtime_error(Join("can't tap ", what, " on ", Page().title));
    Settle();
}

void SignInPupil(Player& player, std::string_view name, std::string_view password, std::string_view button) {
    player.Type("Pupil/Field", name);
    player.Type("Classroom Canvas/Pop-up/Window/Password/Field", password);
    if (!player.Tap(button)) throw std::runtime_error(Join("can't tap ", button));
    player.Wait(1);
}

void GroupFingers::Enter() {
    m_Player.Tap("School");
    // The tap on the sign isn't checked itself; a miss shows here, as the screen doesn't open
    // within two seconds.
    if (!m_Player.WaitUntil([] { return IsAnyOpen<UserGroupsScreen>(); }, 2)) throw std::runtime_error("the sign opens nothing");
    Settle();
    Tap("Continue Button");
}

void GroupFingers::Tap(std::string_view object) { TapObject(View().Owner().DeepChild(object), object); }

void GroupFingers::Tap(EGroupAction action) {
    // A page with a headline has its buttons there, any other page among the tools.
    TapObject(ObjectOf((Page().headline ? View().headlineButtons : View().tools)->Find(action)), Enum::Name(action));
}

// The first row whose name begins so is taken: "Pia 1" can mean "Pia 11". A row's index and its
// place in the list may differ, hence ListIndexOf.
void GroupFingers::Tap(std::string_view row, EGroupAction action) {
    const GroupRows& rows = Page().rows;
    const auto index =
        std::ranges::find_if(rows, [&](const GroupRow& each) { return each.name.starts_with(row); }) - rows.begin();
    if (index == std::ssize(rows)) return TapObject(nullptr, row);
    const int place = View().ListIndexOf(index);
    // The list reuses its row views, so the row is scrolled to and given a frame before its
    // buttons are looked up.
    View().list->ScrollTo(place);
    m_Player.Frames();
    TapObject(ObjectOf(View().list->RowAt(place)->Get<GroupRowView>()->buttons->Find(action)),
              Join(row, ": ", Enum::Name(action)));
}

// Options and their buttons stand in the same order, so the index of one finds the other.
void GroupFingers::Choose(std::string_view option) {
    const auto index = std::ranges::find(Page().options, option, &GroupOption::name) - Page().options.begin();
    TapObject(index < std::ssize(Page().options) ? ObjectOf(View().options.at(index).Get()) : nullptr, option);
}

const GroupPage& GroupFingers::Page() { return View().Page(); }

std::vector<std::string> GroupFingers::Rows() {
    std::vector<std::string> lines;
    for (const GroupRow& row : Page().rows) {
        std::string& line = lines.emplace_back(row.name);
        // A medal goes before the cell's text: a row "Ben" with the text 3 and a medal of two
        // stars reads "Ben | 3 | **".
        for (const GroupCell& cell : row.cells) line += " | " + (cell.medal ? std::string(cell.medal->stars, '*') : cell.text);
    }
    return lines;
}
