/*
 * Acts on the running game at random until a span of game time is used up, and looks for faults
 * after each deed. DoAnything often deals first with a focused field, a parent gate or a level,
 * and otherwise draws a weighted deed; Check then throws at a logged fault or at lost progress.
 * Now and then GoHome mends the line and seeks the hub, where progress can be compared. One random
 * generator drives the choices, m_Touched steers them towards what is new, and m_Diary keeps the
 * latest deeds.
 */
#include "tests/driver/tapper.h"

#include <regex>

#include "engine/device/screen.h"
#include "engine/interface/input_field.h"
#include "engine/sound/sound_log.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/backend/account/sign_in_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "tests/driver/classroom.h"
#include "tests/driver/parent_gate.h"
#include "tests/driver/touchables.h"

namespace {
constexpr size_t DiaryLength = 40;
constexpr float SecondsBetweenVisitsHome = 600;
// Each try waits 0.7 seconds, so the search gives up after 350 seconds of game time or more.
constexpr int MostDeedsForTheWayHome = 500;
constexpr int Fingers = 4;
constexpr const char* GroupCode = "K7M2QX";  // of a class that waits for it
constexpr const char* Password = "rainbow42";

const char* const Names[] = {"Mia",
                             "Class 3b",
                             "",
                             " ",
                             "a/b.c#$[]",
                             "<b>\"{x}\"..",
                             "Päivänsäde 🎵",
                             "مرحبا",
                             "1234",
                             "A name that is much too long for any field of this game, and then some more"};

// It is searched anywhere in a name and in either case, so "Ok" also finds "Book". The blank after
// "No" keeps "Note" out.
const std::regex WayOut("Close|Back|Home|Hub|Map|Exit|Continue|Cancel|Pause|Skip|Next |Done|Ok|No |Leave|Claim",
                        std::regex::icase);

// The hub alone is not enough: while its settings button is out of reach, the way home goes on.
bool IsAtHome(const Player& player) {
    return SceneLauncher::IsHub() && !SceneLauncher::IsSceneLoading() && player.CanTouch("Settings Button");
}

double Seconds(int64_t units) { return static_cast<double>(units) / Time::ToUnits(1); }
}  // namespace

Tapper::Tapper(Player& player, TestBackend& backend, int seed) : m_Player(player), m_Backend(backend), m_Random(seed) {
    // The class must be there before play starts, so that the group code which Type enters belongs
    // to one with tasks.
    Classroom room(backend, "teacher", "The Owls", GroupCode);
    room.AddStudent("classmate", "Anna");
    room.AddSongTask(2);
    room.AddPracticeTask("Steps");
    room.AddComposeTask("Rain");
}

void Tapper::Play(float seconds) {
    if (!SceneLauncher::Instance()) m_Player.LaunchGame();
    for (double played = 0, nextVisit = SecondsBetweenVisitsHome; played < seconds;) {
        const int64_t before = Time::RealUnits();
        DoAnything();
        Check();
        // The visit lies between the two clock readings, so it counts as play. The next one moves
        // on by a fixed step: if a deed brings the time to 2000, the next three deeds each end in
        // a visit, for 600, 1200 and 1800.
        if (played > nextVisit) GoHome(), nextVisit += SecondsBetweenVisitsHome;
        played += Seconds(std::max<int64_t>(Time::RealUnits() - before, 0));  // a restart sets the clock back
    }
    GoHome();
}

void Tapper::DoAnything() {
    // One time in four the field is left as it is and another deed may come in between.
    if (InputField::Focused() && Below(4) > 0) return Type();
    if (const auto gate = ParentAgeGate::Instance(); gate && gate->IsShowing() && Below(2) > 0) return PassTheGate();
    if (Pupil::IsInLevel() && Below(12) == 0) return SolvePuzzle();

    // The numbers are weights. With the line up they add up to 992, so a restart comes about once
    // in a thousand draws. With the line down, TroubleTheLine weighs 40 instead of 6, because it
    // is what brings the line back.
    const std::pair<int, std::function<void()>> deeds[] = {
        {700, [&] { TapSomething(); }},
        {60, [&] { TapTwoAtOnce(); }},
        {90, [&] { DragSomething(); }},
        {110, [&] { Scribble(); }},
        {10, [&] { Note("escape"), m_Player.PressKey(EKey::Escape); }},
        {10, [&] { Note("wheel"), m_Player.TurnWheel(AnyPixel(), static_cast<float>(Below(7) - 3)); }},
        {m_Backend.isReachable ? 6 : 40, [&] { TroubleTheLine(); }},
        {5, [&] { SendAway(); }},
        {1, [&] { Restart(Below(2) == 0); }},
    };
    std::vector<int> weights;
    for (const auto& deed : deeds) weights.push_back(deed.first);
    // The draw gives an index into deeds, so the weights must stand in the same order.
    deeds[std::discrete_distribution<>(weights.begin(), weights.end())(m_Random)].second();
    // After a single frame the next deed falls into the middle of what this one began. 40 stands
    // twice and is drawn one time in three.
    m_Player.Frames(std::array{1, 4, 20, 40, 40, 90}[Below(6)]);
}

// With a sound line, and mostly by what sounds like a way out.
void Tapper::GoHome() {
    Note("going home");
    // What TroubleTheLine may have left behind is undone first, or a failing call could bar the
    // way.
    m_Backend.isReachable = true, m_Backend.delayFrames = 0, m_Backend.nextCalls.clear();
    for (int deeds = 0; !IsAtHome(m_Player); ++deeds) {
        if (deeds == MostDeedsForTheWayHome) throw std::runtime_error("no way leads to the hub");
        if (InputField::Focused()) Type();
        if (const auto gate = ParentAgeGate::Instance(); gate && gate->IsShowing()) PassTheGate();
        if (const auto classroom = SignInPopUp::Instance(); classroom && classroom->IsOpen()) SignInPupil();
        // At tries 19, 39, 59 and so on a level is played instead, in case no button leads out of
        // it.
        if (Pupil::IsInLevel() && deeds % 20 == 19) SolvePuzzle();
        // A way out among ten other objects is drawn 40 times in 50.
        const Object* way = Choose([](const Object& object) { return std::regex_search(object.Name(), WayOut) ? 40.f : 1.f; });
        m_Player.TapAt(way && Below(10) > 0 ? Touch(*way) : AnyPixel());
        m_Player.Wait(0.7f);
        Check();
    }
}

void Tapper::Check() {
    m_Backend.calls.clear();
    SoundLog::SetKept(false);  // these two would grow for ever
    if (const auto faults = m_Player.TakeFaults(); !faults.empty()) throw std::runtime_error(faults.front());
    if (!IsAtHome(m_Player)) return;
    const auto user = ServerManager::Instance()->GetUserId();
    if (!user) return;
    const SaveManager& save = *SaveManager::Instance();
    const Progress now{save.PlayerLevel(), save.PlayerExp(), save.PlayerStars()};
    // Accounts may change during play, so each user has their own entry. A new one starts with
    // zeros. The entry holds the values seen last, which are also the best, since a fall in any of
    // them throws.
    const Progress before = std::exchange(m_BestOfUser[*user], now);
    if (now.level < before.level || now.exp < before.exp || now.stars < before.stars) {
        throw std::runtime_error(Join("progress went backwards: level ", before.level, " to ", now.level, ", experience ",
                                      before.exp, " to ", now.exp, ", stars ", before.stars, " to ", now.stars));
    }
}

// ---- Fingers

void Tapper::TapSomething() {
    const Object* object = ChooseNew();
    m_Player.TapAt(object ? Touch(*object) : AnyPixel());
}

void Tapper::TapTwoAtOnce() {
    Note("two fingers:");
    // No frame runs between the two touches, so they come down together.
    for (const int finger : {0, 1}) {
        const Object* object = ChooseNew();
        InputFeed::FingerDown(finger, object ? Touch(*object) : AnyPixel());
    }
    m_Player.Frames(2);
    InputFeed::FingerUp(0);
    // This is 0 in 22 of 60 cases, so the second finger often follows at once; otherwise it stays
    // for up to 38 frames more.
    m_Player.Frames(Below(3) * Below(20));
    m_Player.Lift(1);
}

void Tapper::DragSomething() {
    Note("drag:");
    const Object* object = ChooseNew();
    const Vector2 from = object ? Touch(*object) : AnyPixel(), to = AnyPixel();
    m_Player.Press(from);
    MoveFingers({{0, to}});
    m_Player.Lift();
}

void Tapper::Scribble() {
    Note("scribble");
    // Below(7) - 2 runs from -2 to 4, so four draws in seven give one finger, and two, three and
    // four fingers get one each.
    const int fingers = std::max(Below(Fingers + 3) - 2, 1);
    std::map<int, Vector2> ends;
    for (int finger = 0; finger < fingers; ++finger) {
        m_Player.Press(AnyPixel(), finger);
        ends[finger] = AnyPixel();
    }
    if (Below(2) == 0) MoveFingers(ends);
    if (Below(40) == 0) return SendAway();  // with the fingers down
    for (int finger = 0; finger < fingers; ++finger) m_Player.Lift(finger);
}

// A sharing dialog may have taken some away.
void Tapper::MoveFingers(std::map<int, Vector2> ends) {
    // A finger that is no longer down has no position and can't be moved.
    std::erase_if(ends, [](const auto& end) { return !InputFeed::FingerPosition(end.first); });
    m_Player.MoveTogether(ends, 2 + Below(30));
}

void Tapper::Type() {
    const std::string field = InputField::Focused()->Owner().Path();
    std::string text = Names[Below(std::ssize(Names))];
    // One time in four the text from Names stays, whatever the field asks for.
    const bool isSensible = Below(4) > 0;
    // Only the last part of the path counts: "Window/Email Field" fits, but a "Mail" further up
    // does not.
    if (isSensible && std::regex_search(field, std::regex("mail[^/]*$", std::regex::icase))) {
        // With just child0 to child2 and one password, the same account is likely to be met again.
        text = Join("child", Below(3), "@example.org");
    } else if (isSensible && std::regex_search(field, std::regex("password[^/]*$", std::regex::icase))) {
        text = Password;
    } else if (isSensible && field.find("Group Code") != field.npos) {
        text = GroupCode;
    } else if (isSensible) {
        text = Join("Kim ", Below(50));
    }
    Note(Join("type \"", text, "\" into ", field));
    m_Player.TypeText(text);
    m_Player.PressKey(EKey::Return);
}

void Tapper::PassTheGate() {
    Note("pass the gate");
    PassParentGate(m_Player);
}

// On a shared device nobody plays without an account.
void Tapper::SignInPupil() {
    Note("sign in as a new pupil");
    if (m_Player.CanTouch("New Pupil Button")) m_Player.Tap("New Pupil Button"), m_Player.Wait(0.7f);
    if (!m_Player.CanTouch("Pupil/Field")) return;  // a message or the connection lies above it
    // Ten thousand names make it unlikely that two pupils share one.
    m_Player.Type("Pupil/Field", Join("Kim ", Below(10000)));
    m_Player.Type("Classroom Canvas/Pop-up/Window/Password/Field", Password);
    m_Player.Tap("Classroom Canvas/Pop-up/Window/Create Button");
    m_Player.Wait(2);
}

// After such treatment the pupil may well give up: that is no fault of the game.
void Tapper::SolvePuzzle() {
    Note("solve");
    // Check switches this off after each deed, so it has to be switched on again here.
    SoundLog::SetKept(true);
    for (int puzzles = 1 + Below(5); puzzles > 0 && Pupil::IsInLevel(); --puzzles) {
        try {
            Pupil pupil(m_Player);
            pupil.WaitUntilReady();
            // The reference can be taken only once the puzzle is ready. It is asked after every
            // frame, so the pupil breaks off before it goes on with a puzzle that no longer
            // exists.
            pupil.afterFrame = [puzzle = Ref<PuzzleBaseController>(&Pupil::Puzzle())] {
                if (!puzzle) Pupil::GiveUp("the puzzle is gone");  // also by a reconnection, under its hands
            };
            pupil.SolvePuzzle();
        } catch (const std::exception& gaveUp) {
            Note(gaveUp.what());
            // A pupil that broke off may have left fingers down, and the next deed must start
            // without them.
            InputFeed::CancelAll();
        }
    }
}

// ---- The device and the line

void Tapper::SendAway() {
    // The longest two are 10 and 50 hours, so the day changes as well.
    const int minutes = std::array{0, 1, 20, 600, 3000}[Below(5)];
    Note(Join("away for ", minutes, " minutes"));
    m_Player.Pause();
    m_Player.StayAway(TimeSpan::FromMinutes(minutes));
    m_Player.Resume();
}

void Tapper::Restart(bool isKill) {
    Note(isKill ? "kill" : "restart");
    // A kill leaves this out, so the game has to come back without an orderly end.
    if (!isKill) m_Player.Quit();
    m_Player.StartEngine();
    m_Player.LaunchGame();
}

void Tapper::TroubleTheLine() {
    // A line that is down can only return here; one that is up goes down one time in three.
    if (!m_Backend.isReachable || Below(3) == 0) {
        m_Backend.isReachable = !m_Backend.isReachable;
        return Note(m_Backend.isReachable ? "the line returns" : "the line goes");
    }
    m_Backend.delayFrames = std::array{0, 0, 5, 40}[Below(4)];
    // Up to three calls pass before the trouble: a draw of 2 gives None, None, trouble. The cast
    // below relies on the four troubles having the values 1 to 4.
    m_Backend.nextCalls.assign(Below(4), ELineTrouble::None);
    m_Backend.nextCalls.push_back(static_cast<ELineTrouble>(1 + Below(4)));
    Note(Join("trouble ", static_cast<int>(m_Backend.nextCalls.back()), " on the line"));
}

// ---- What there is to touch

Object* Tapper::Choose(const std::function<float(const Object&)>& weight) {
    const std::vector<Object*> objects = TouchableObjects(m_Player);
    if (objects.empty()) return nullptr;
    std::vector<float> weights;
    for (const Object* object : objects) weights.push_back(weight(*object));
    // Chances go by weight: 2 is drawn twice as often as 1. With nothing to touch the result is
    // null, and the callers take any pixel instead.
    return objects[std::discrete_distribution<>(weights.begin(), weights.end())(m_Random)];
}

// Ways out are taken less readily, or it would never get far in.
Object* Tapper::ChooseNew() {
    return Choose([&](const Object& object) {
        const auto touches = m_Touched.find(KindOf(object));
        // Objects of one kind share a count. An untouched kind weighs 4, then 1, 0.71 and 0.5
        // after one, two and four touches, so old things grow rare but never drop out.
        const float novelty = touches == m_Touched.end() ? 4 : 1 / std::sqrt(static_cast<float>(touches->second));
        if (object.Name() == "School") return 4.f;  // it stands there only for a while, with many pages behind it
        return std::regex_search(object.Name(), WayOut) ? novelty / 2 : novelty;
    });
}

Vector2 Tapper::Touch(const Object& object) {
    // Counted and noted before the finger comes down, so the diary names the deed even if it ends
    // in an exception.
    ++m_Touched[KindOf(object)];
    Note(object.Path());
    return m_Player.PixelOf(object);
}

Vector2 Tapper::AnyPixel() {
    // Drawn in a statement of its own, because C++ does not fix the order of arguments and a seed
    // should give the same point everywhere.
    const int x = Below(Screen::Width());
    return Vector2(x, Below(Screen::Height()));
}

void Tapper::Note(std::string_view deed) {
    m_Diary.push_back(Join(Time::FrameCount(), " ", Enum::Name(SceneLauncher::CurrentSceneType()), ": ", deed));
    if (m_Diary.size() > DiaryLength) m_Diary.pop_front();
}
