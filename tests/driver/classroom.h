#pragma once

#include "game/groups/rows/group_row.h"
#include "tests/driver/player.h"
#include "tests/driver/test_backend.h"

struct GroupPage;

// A study group that is put on the backend behind the players' backs. Its tasks are made of the shipped templates, and each is
// newer than the one before. Students need no account.
class Classroom {
public:
    struct Run {
        std::string theme = "Stairs", difficulty = "Easy", scale = "Major";
        int key = 0, mistakes = 0;
        int seconds = 40;
        bool isCompleted = true;
    };

    Classroom(TestBackend& backend, std::string teacherId, std::string name, std::string code);

    void AddStudent(const std::string& id, const std::string& name);
    void AddSongTask(int songId, const std::string& description = "");
    void AddPracticeTask(const std::string& name, int runs = 3, const std::string& difficulty = "Easy");
    void AddComposeTask(const std::string& name, const std::vector<std::string>& submittedBy = {});  // for all who are members
    void AddResult(const std::string& task, const std::string& student, int run, int mistakes = 0, int seconds = 40);

    // ---- A player's statistics
    void SetSong(const std::string& student, int songId, int levels, int stars, int puzzles = 0);
    void AddRun(const std::string& student, const Run& run);

    void FillUp();  // 35 students with long names and other scripts, 30 tasks, and everybody's results

    std::string Node() const { return "studyGroups/" + m_Name; }
    const std::vector<std::string>& Students() const { return m_Students; }

private:
    std::string NextTime() { return std::to_string(m_Time++); }

    TestBackend& m_Backend;
    std::string m_TeacherId, m_Name, m_Code;
    std::vector<std::string> m_Students;
    std::map<std::string, int> m_RunCounts;
    int64_t m_Time = 638'000'000'000'000'000;
};

// At "Who is playing?" on a shared device.
void SignInPupil(Player& player, std::string_view name, std::string_view password, std::string_view button = "Enter Button");

// Works the study groups' screen with a finger. Each tap waits until nothing connects any more; what isn't there throws.
class GroupFingers {
public:
    explicit GroupFingers(Player& player) : m_Player(player) {}

    void Enter();                                         // from the hub, by the sign and the welcome page
    void Tap(std::string_view object);                    // of the page: "Back Button", "Song Tasks", "Game Stats Tab"
    void Tap(EGroupAction action);                        // above the list
    void Tap(std::string_view row, EGroupAction action);  // of the row whose name begins so, after scrolling to it
    void Choose(std::string_view option);                 // "Medium", "Pop"
    void Settle();

    static const GroupPage& Page();
    static std::vector<std::string> Rows();  // each "name | cell | cell", a medal as its stars: "**"

private:
    void TapObject(Object* object, std::string_view what);

    Player& m_Player;
};
