/*
 * Checks when routines resume, what ends them and who learns of it. The routines of Runner write
 * words into a list as they pass certain points, so the order and absence of words show which
 * sections ran. A routine runs up to its first wait as soon as it is called, and the tests then
 * advance steps or frames to carry it further. Each test gets a fresh Runner.
 */
#include "tests/driver/engine_test.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
class Runner : public Component {
public:
    std::vector<std::string> said;
    bool isBusy = false;
    std::shared_ptr<int> canary;

    // The word is taken by value, because the routine outlives the call that started it and a
    // reference could dangle after the wait.
    Routine SayAfter(Wait wait, std::string word) {
        co_await wait;
        said.push_back(word);
    }
    Routine Whole() {
        // Lives in the routine's own frame, so it is released when the routine finishes and also
        // when it is stopped halfway.
        const RaisedFlag busy(isBusy);
        said.push_back("begun");
        co_await SayAfter(Steps(2), "part");
        said.push_back("whole");
    }
    Routine Behind(RoutineHandle other) {
        co_await other;
        said.push_back("behind");
    }
    Routine AwaitOther(Runner* other) {
        co_await other->Whole();
        // Reads the other component after its scene may have been unloaded, which works only while
        // the awaited routine keeps that component in memory.
        if (other->IsDestroyed() && !other->Owner().OwnScene()) said.push_back(other->Owner().Name() + " is gone");
    }
    Routine EndOwner(bool isAtOnce) {
        // When true, the owner is destroyed before this call has even returned to its caller.
        if (!isAtOnce) co_await Step();
        Owner().Destroy();
        // Destroying the owner does not cut off the running section; the routine ends at its next
        // wait.
        said.push_back("finished the section");
        co_await Step();
        said.push_back("too late");
    }
    Routine AwaitEndOwner(bool isAtOnce) {
        co_await EndOwner(isAtOnce);
        said.push_back("too late");
    }
    Routine Restart() {
        co_await Step();
        // This stops the caller too, but only from its next wait on. What it starts after this
        // line is new and survives.
        StopRoutines();
        SayAfter(Step(), "survivor");
        co_await Step();
        said.push_back("too late");
    }
    Routine Throw() {
        co_await Step();
        throw std::runtime_error("out of tune");
    }
    Routine Catch() {
        try {
            co_await Throw();
        } catch (const std::exception& error) {
            said.push_back(error.what());
        }
    }
    Routine ReadDeltas(Wait wait, std::vector<float>* deltas) {
        co_await wait;
        *deltas = {Time::Delta(), Time::UnscaledDelta()};
    }
    std::vector<std::string>* lastWords = nullptr;

protected:
    void OnDestroy() override {
        // Copied out because the tests read it when the component is gone. They expect the word
        // said after Destroy, so OnDestroy must come later than that section.
        if (lastWords) *lastWords = said;
    }
};

struct RoutineTest : EngineTest {
    // Set up right after the EngineTest constructor and before any SetUp, so objects must already
    // be creatable by then.
    Runner& runner = Object::Create("Runner").AddComponent<Runner>();
};
}  // namespace
COMPONENT(Runner, Component)

TEST_F(RoutineTest, ResumeInTheOrderOfTheFrameThenOfWaiting) {
    player.Frames();
    runner.SayAfter(EndOfFrame(), "end");
    runner.SayAfter(Seconds(0.01f), "seconds");
    runner.SayAfter(Frame(), "frame");
    runner.SayAfter(Step(), "step");
    runner.SayAfter(ServiceStep(), "service");
    runner.SayAfter(Step(), "step 2");
    player.Frames();
    // Routines waiting for a step or a service step share one queue in the order they began to
    // wait. Those waiting for time, the frame and its end follow, although they were started in
    // another order.
    EXPECT_THAT(runner.said, ElementsAre("step", "service", "step 2", "seconds", "frame", "end"));
}

TEST_F(RoutineTest, APauseHoldsStepsAndSecondsButNotServiceAndRealTime) {
    std::vector<float> inService, inStep;
    Time::SetScale(0.5f);
    Time::Pause();
    // Paused twice on purpose: the single Resume below must be enough.
    Time::Pause();
    runner.SayAfter(Seconds(0.1f), "seconds");
    runner.SayAfter(RealSeconds(0.1f), "real");
    runner.ReadDeltas(ServiceStep(), &inService);
    runner.ReadDeltas(Step(), &inStep);
    player.Wait(1);
    EXPECT_THAT(runner.said, ElementsAre("real"));
    // A service step during a pause sees no game time but its full real length.
    EXPECT_THAT(inService, ElementsAre(0, 0.02f));
    EXPECT_TRUE(inStep.empty());

    Time::Resume();
    // At half speed 0.1 s takes 0.2 s, which is 12 frames, so the word must be missing after 11.
    player.Frames(11);
    EXPECT_THAT(inStep, ElementsAre(0.02f, 0.02f));
    EXPECT_EQ(runner.said.size(), 1u);
    player.Frames();
    EXPECT_THAT(runner.said, ElementsAre("real", "seconds"));
}

TEST_F(RoutineTest, WhoAwaitsARoutineGoesOnAtOnceWhenItEnds) {
    const RoutineHandle whole = runner.Whole();
    runner.Behind(whole);
    EXPECT_TRUE(runner.isBusy);
    runner.SayAfter(Steps(2), "later");
    // Switching the component off does not stop its routines; only an inactive object loses them.
    runner.SetOn(false);
    player.Steps(2);
    // "later" waits for the same step as "part", yet comes last, since the end of a part carries
    // on through all who await it before the next routine gets its turn.
    EXPECT_THAT(runner.said, ElementsAre("begun", "part", "whole", "behind", "later"));
}

TEST_F(RoutineTest, StoppingEndsThePartsAndFreesThoseWhoWait) {
    runner.Behind(runner.Whole());
    // Stopping the whole also ends the part it waits for, so neither "part" nor "whole" is said,
    // while Behind is let go.
    runner.StopRoutines("Whole");
    EXPECT_FALSE(runner.isBusy);
    player.Steps(5);
    EXPECT_THAT(runner.said, ElementsAre("begun", "behind"));

    runner.said.clear();
    runner.Whole();
    // Stopping just the part counts as its end, so Whole goes on.
    runner.StopRoutines("SayAfter");
    player.Steps(5);
    EXPECT_THAT(runner.said, ElementsAre("begun", "whole"));
}

TEST_F(RoutineTest, ABusyFlagStaysUpUntilTheLastOfItsRoutinesEnds) {
    const RoutineHandle first = runner.Whole();
    runner.Whole();
    first.Stop();
    EXPECT_TRUE(runner.isBusy);
    player.Steps(2);
    EXPECT_FALSE(runner.isBusy);
}

TEST_F(RoutineTest, AnInactiveObjectLosesItsRoutinesAndGetsNoNewOnes) {
    Runner& author = Object::Create("Author").AddComponent<Runner>();
    // Written by author but owned by runner, so deactivating runner's object has to end it, and
    // the word would land in author's list.
    Start(runner, author.SayAfter(Step(), "lost"));
    runner.Owner().SetActive(false);
    runner.Whole();
    runner.Owner().SetActive(true);
    player.Steps(5);
    EXPECT_TRUE(runner.said.empty() && author.said.empty());
    EXPECT_TRUE(player.HasLogged("Whole not started"));
}

TEST_F(RoutineTest, TheRunningSectionEndsAfterItsOwnStop) {
    runner.Restart();
    player.Steps(5);
    EXPECT_THAT(runner.said, ElementsAre("survivor"));

    for (const bool isAtOnce : {true, false}) {
        std::vector<std::string> said;
        Runner& doomed = Object::Create("Doomed").AddComponent<Runner>();
        doomed.lastWords = &said;
        doomed.AwaitEndOwner(isAtOnce);
        player.Steps(5);
        EXPECT_THAT(said, ElementsAre("finished the section"));
    }
}

TEST_F(RoutineTest, AnExceptionReachesTheAwaiterOrTheLog) {
    runner.Catch();
    // Nobody awaits this one, so its exception goes to the log under the names of component and
    // routine.
    runner.Throw();
    player.Steps();
    EXPECT_THAT(runner.said, ElementsAre("out of tune"));
    EXPECT_THAT(player.TakeFaults(), ElementsAre(HasSubstr("Runner.Throw failed: out of tune")));
}

TEST_F(RoutineTest, OnAnotherOwnerItOutlivesItsAuthorAndTheScene) {
    Scene& scene = player.LoadObjects(R"([{"name": "Author", "Runner": {}}])");
    auto& author = player.Find<Runner>("Author");
    const auto canary = std::make_shared<int>();
    author.canary = canary;
    runner.AwaitOther(&author);
    scene.UnloadNow();
    player.Steps(1);
    // One count is the test's, the other belongs to the component, which is still in memory
    // although its scene is gone.
    EXPECT_EQ(canary.use_count(), 2);
    player.Steps(2);
    EXPECT_THAT(runner.said, ElementsAre("Author is gone"));
    // Once the routine has finished, nothing holds the component and its share is released.
    EXPECT_EQ(canary.use_count(), 1);
}
