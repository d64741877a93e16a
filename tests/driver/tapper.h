#pragma once

#include <deque>
#include <random>

#include "tests/driver/hub_greetings.h"
#include "tests/driver/pupil.h"
#include "tests/driver/test_backend.h"

// Plays the whole game at random, as a heap of small children would: whatever can be touched, with several fingers, while the
// line comes and goes and the game is sent away, restarted and killed. It prefers what it has touched least.
// It throws where a fault is logged, progress goes backwards or no way leads to the hub.
class Tapper {
public:
    Tapper(Player& player, TestBackend& backend, int seed);

    void Play(float seconds);  // of the game's time; it ends on the hub

    const std::map<std::string, int>& Touched() const { return m_Touched; }  // how often, by path
    const std::deque<std::string>& Diary() const { return m_Diary; }         // the last things that it did

private:
    struct Progress {
        int level = 0, exp = 0, stars = 0;
    };

    void DoAnything();
    void GoHome();
    void Check();

    // ---- Fingers
    void TapSomething();
    void TapTwoAtOnce();
    void DragSomething();
    void Scribble();  // with up to four fingers
    void MoveFingers(std::map<int, Vector2> ends);
    void Type();
    void PassTheGate();
    void SignInPupil();
    void SolvePuzzle();

    // ---- The device and the line
    void SendAway();
    void Restart(bool isKill);
    void TroubleTheLine();

    Object* Choose(const std::function<float(const Object&)>& weight);
    Object* ChooseNew();
    Vector2 Touch(const Object& object);  // notes it, and gives its pixel
    Vector2 AnyPixel();
    int Below(int end) { return static_cast<int>(m_Random() % end); }
    void Note(std::string_view deed);

    const HubMessages m_Messages;
    const DailyPresents m_Presents;
    Player& m_Player;
    TestBackend& m_Backend;
    std::mt19937 m_Random;
    std::map<std::string, int> m_Touched;
    std::deque<std::string> m_Diary;
    std::map<std::string, Progress> m_BestOfUser;
};
