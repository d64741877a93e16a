/*
 * Checks the life of objects and components: the order of hooks, destruction in mid-call, scenes,
 * placement and events. Witness enters its hooks in calls, as its owner's name and the hook, and
 * then runs inEachHook, through which a test can step in at that very moment. TakeCalls hands over
 * the record and empties it, so some tests call it just to drop what building the scene wrote.
 */
#include "engine/drawing/camera.h"
#include "tests/driver/engine_test.h"

using testing::ElementsAre;

namespace {
PerRun<std::vector<std::string>> calls;
PerRun<std::function<void(Component&, std::string_view hook)>> inEachHook;

class Witness : public Component {
public:
    void Hear(int times) { Saw(Join("Hear ", times)); }

protected:
    void OnCreate() override { Saw("Create"); }
    void OnEnable() override { Saw("Enable"); }
    void OnStart() override {
        Wander();
        Saw("Start");
    }
    void OnStep() override { Saw("Step"); }
    void OnFrame() override { Saw("Frame"); }
    void OnLateFrame() override { Saw("Late"); }
    void OnDisable() override { Saw("Disable"); }
    void OnDestroy() override { Saw("Destroy"); }

private:
    // After its entry the routine waits another 100 seconds, so a component destroyed in the
    // meantime still has one pending.
    Routine Wander() {
        co_await Steps(2);
        Saw("Routine");
        co_await Seconds(100);
    }
    // The entry comes first because the callback may destroy this component; nothing of it is
    // touched afterwards.
    void Saw(std::string hook) {
        calls->push_back(Join(Owner().Name(), " ", hook));
        if (*inEachHook) (*inEachHook)(*this, hook);
    }
};

class OnlyOne : public SingletonComponent<OnlyOne> {
public:
    bool newestWins = false;

protected:
    bool NewestWins() const override { return newestWins; }
    void OnCreate() override { calls->push_back(Owner().Name()); }
};

std::vector<std::string> TakeCalls() { return std::exchange(*calls, {}); }

void ExpectNear(Vector3 actual, Vector3 wanted) {
    EXPECT_LT(Distance(actual, wanted), 1e-3f) << actual.x << ", " << actual.y << ", " << actual.z;
}

using ObjectTest = EngineTest;
}  // namespace
COMPONENT(Witness, Component, Hear)
COMPONENT(OnlyOne, Component, newestWins)

TEST_F(ObjectTest, HooksComeInTheirOrder) {
    player.LoadObjects(R"([{"name": "A", "Witness": {}}, {"name": "B", "first": true, "Witness": {}},
                           {"name": "Off", "Witness": {"on": false}}, {"name": "Hidden", "active": false, "Witness": {}}])");
    // A component that is off is still created, though not enabled. On an inactive object it isn't
    // even created.
    EXPECT_THAT(TakeCalls(), ElementsAre("A Create", "B Create", "Off Create", "A Enable", "B Enable"));
    player.Frames();
    // B is marked first, so its frame hooks precede A's although it was created later.
    EXPECT_THAT(TakeCalls(), ElementsAre("B Start", "A Start", "B Frame", "A Frame", "B Late", "A Late"));

    const Ref<Object> b = &player.Find("B");
    // Disable comes at once and the reference empties, but Destroy waits until the end of the next
    // frame.
    b->Destroy();
    EXPECT_FALSE(b || Object::Find("B", EFind::AlsoInactive));
    player.Find<Witness>("Off").SetOn(true);
    player.Find<Witness>("A").SetOn(false);
    // A component that is off still hears messages, while the one on Hidden, not yet created, does
    // not.
    player.Find("A").Send("Hear", 2);
    player.Find("Hidden").Send("Hear", 3);
    player.Frames();
    EXPECT_THAT(TakeCalls(), ElementsAre("B Disable", "Off Enable", "A Disable", "A Hear 2", "Off Start", "Off Step", "Off Frame",
                                         "Off Late", "B Destroy"));
}

TEST_F(ObjectTest, ActivityIsReadAtTheMomentOfEachCall) {
    player.LoadObjects(R"([{"name": "A", "Witness": {}}, {"name": "B", "Witness": {}}, {"name": "C", "Witness": {}}])");
    *inEachHook = [&](Component& component, std::string_view hook) {
        const std::string call = Join(component.Owner().Name(), " ", hook);
        if (call == "A Frame") player.Find("B").SetActive(false);
        if (call == "C Start") component.Owner().SetActive(false);
    };
    TakeCalls();
    player.Frames();
    // B has started but gets no Frame, because A switched it off earlier in the same round of
    // calls. C drops out right after its Start.
    EXPECT_THAT(TakeCalls(), ElementsAre("A Start", "B Start", "C Start", "C Disable", "A Frame", "B Disable", "A Late"));
}

TEST_F(ObjectTest, TheCallingOrderOutlastsManyDestructions) {
    std::vector<Object*> objects;
    for (int index = 0; index < 5000; ++index) objects.push_back(&Object::Create(Join(index)).AddComponent<Witness>().Owner());
    for (int index = 0; index < 5000; ++index) {
        if (index != 70 && index != 4999) objects[index]->Destroy();
    }
    // Gets the starts and pending destructions over with, so the next frame shows plain frame
    // hooks only.
    player.Frames();
    TakeCalls();
    player.Frames();
    EXPECT_THAT(TakeCalls(), ElementsAre("70 Step", "4999 Step", "70 Frame", "4999 Frame", "70 Late", "4999 Late"));
}

TEST_F(ObjectTest, AnyHookMayDestroyItselfItsOwnerItsParentOrTheScene) {
    const std::function<void(Component&)> deeds[] = {
        [](Component& component) { component.Remove(); },
        [](Component& component) { component.Owner().Destroy(); },
        [](Component&) { Object::Find("Parent", EFind::AlsoInactive)->Destroy(); },
        [](Component&) { Scene::Named("Test")->UnloadNow(); },
    };
    for (const std::string hook : {"Create", "Enable", "Start", "Step", "Frame", "Late", "Routine", "Disable", "Destroy"}) {
        for (size_t deed = 0; deed < std::size(deeds); ++deed) {
            SCOPED_TRACE(Join(hook, ", deed ", deed));
            player.StartEngine();
            bool isDone = false;
            *inEachHook = [&](Component& component, std::string_view now) {
                // isDone is set only once hook and owner match, and before the deed, so that hooks
                // set off by the deed can't repeat it.
                if (now == hook && component.Owner().Name() == "Doer" && !std::exchange(isDone, true)) deeds[deed](component);
            };
            player.LoadObjects(R"([{"name": "Parent", "Witness": {}, "children": [
                {"name": "Doer", "Witness": [{}, {}], "children": [{"name": "Child", "Witness": {}}]}, {"name": "Sibling", "Witness": {}}]}])");
            player.Frames(5);
            // If Doer has survived the deed it is destroyed here, which also brings on the Disable
            // and Destroy hooks for the runs that wait for them.
            if (Object* doer = Object::Find("Doer")) doer->Destroy();
            player.Frames();
            Scene::Unload("Test");
            player.Frames(2);
            EXPECT_TRUE(isDone);
            for (const std::string name : {"Parent", "Doer", "Child", "Sibling"}) {
                const auto count = [&](const char* call) { return std::ranges::count(*calls, name + call); };
                // The two are compared with each other, not with a fixed number, since a deed may
                // keep some objects from being created at all.
                EXPECT_EQ(count(" Create"), count(" Destroy")) << name;
                EXPECT_EQ(count(" Enable"), count(" Disable")) << name;
            }
        }
    }
}

TEST_F(ObjectTest, ASingletonGivesWayToTheOlderOneWhileThatLives) {
    player.LoadObjects(R"([{"name": "First", "OnlyOne": {}}, {"name": "Second", "OnlyOne": {}}])");
    EXPECT_THAT(TakeCalls(), ElementsAre("First"));
    EXPECT_FALSE(Object::Find("Second"));
    player.Find("First").Destroy();
    EXPECT_FALSE(OnlyOne::Instance());
    player.LoadObjects(R"([{"name": "Third", "OnlyOne": {}}, {"name": "Fourth", "OnlyOne": {"newestWins": true}}])");
    player.Frames();
    // newestWins turns the rule round, but Third keeps its object, whereas Second, refused as a
    // newcomer, lost its own.
    EXPECT_EQ(OnlyOne::Instance(), &player.Find<OnlyOne>("Fourth"));
    EXPECT_TRUE(Object::Find("Third"));
}

TEST_F(ObjectTest, TheMainCameraIsThereForWhatIsCreatedBeforeIt) {
    std::vector<const Camera*> seen;
    *inEachHook = [&](Component&, std::string_view) { seen.push_back(Camera::Main()); };
    player.LoadObjects(R"([{"name": "Early", "Witness": {}}, {"name": "Off", "tag": "MainCamera", "Camera": {"on": false}},
                           {"name": "Main", "tag": "MainCamera", "Camera": {}}])");
    *inEachHook = nullptr;
    const Camera* main = &player.Find<Camera>("Main");
    // One entry from Create and one from Enable: both already find Main, further down the list,
    // and pass over the camera that is off.
    EXPECT_THAT(seen, ElementsAre(main, main));
}

TEST_F(ObjectTest, ALentObjectSurvivesTheSceneWhenItIsTakenBack) {
    player.WriteContent("scenes/pool_keeper.json", R"({"children": [{"name": "Pool", "children": [{"name": "Lent"}]}]})");
    player.WriteContent("scenes/level.json", R"({"children": [{"name": "Stage", "Witness": {}}]})");
    Scene::Load("PoolKeeper", Scene::ERole::Beside);
    const SceneJob load = Scene::Load("Level");
    EXPECT_FALSE(load.IsDone());
    player.Frames();
    const Ref<Object> lent = &player.Find("Lent"), loose = &Object::Create("Loose");
    // Under Stage, Lent belongs to the main scene; without the way back to Pool it would go down
    // with Level, as Loose does.
    lent->SetParent(&player.Find("Stage"));
    EXPECT_EQ(lent->OwnScene(), Scene::Main());
    lent->SetParent(&player.Find("Pool"));

    TakeCalls();
    Scene::Unload("Level");
    Scene::Load("Level");
    player.Frames();
    // The old Stage is gone before the new one is created, though both were asked for before the
    // same frame.
    EXPECT_THAT(std::span(*calls).first(3), ElementsAre("Stage Disable", "Stage Destroy", "Stage Create"));
    EXPECT_TRUE(lent && !loose);
}

TEST_F(ObjectTest, PlacementHoldsThroughTurnedMirroredAndFlatParents) {
    player.LoadObjects(R"([{"name": "Mirror", "position": [2, 1], "rotation": 90, "scale": [-2, 2, 0]},
        {"name": "Flat", "scale": [0, 0, 0]}, {"name": "Block", "position": [5, 5, 1], "rotation": -30}])");
    Object &block = player.Find("Block"), &mirror = player.Find("Mirror");
    const Vector3 corner = block.ToWorld({1, 1});
    block.SetParent(&mirror);
    ExpectNear(block.ToWorld({1, 1}), corner);
    EXPECT_NEAR(block.Angle(), 330, 1e-3);
    // The move follows Mirror's own x axis, which its rotation of 90 points upward, and isn't
    // scaled, so Block goes from y 5 to 6.
    mirror.Translate({1, 0});
    ExpectNear(block.Position(), {5, 6, 1});

    block.SetParent(&player.Find("Flat"));
    // Under a scale of 0 no x or y but the parent's can be reached, while z is left unscaled and
    // stays 3.
    block.SetPosition({3, 3, 3});
    ExpectNear(block.Position(), {0, 0, 3});

    // Following overrides the parent in x and y but keeps z. It ends when Mirror is destroyed, and
    // Block falls back to its place under Flat.
    block.Follow(&mirror);
    mirror.SetPosition({7, 7});
    ExpectNear(block.Position(), {7, 7, 3});
    mirror.Destroy();
    ExpectNear(block.Position(), {0, 0, 3});
}

TEST(Quaternion, AnglesReadBackAndBlendsTakeTheShortWay) {
    // One turn can have several sets of angles, as (0, 180, 0) and (180, 0, 180) do, so reading
    // the same set back is a demand of its own.
    for (const Vector3 angles : {Vector3(0, 180, 0), Vector3(0, 0, 190), Vector3(20, 300, 45)}) {
        ExpectNear(Quaternion::FromAngles(angles).Angles(), angles);
    }
    // 350 and 30 are 40 apart by way of 0, so halfway is 10; the plain mean would be 190.
    ExpectNear(Quaternion::Blend(Quaternion::AboutZ(350), Quaternion::AboutZ(30), 0.5f).Angles(), {0, 0, 10});
}

TEST_F(ObjectTest, AnEventReachesAllWhoWereThereWhenItWasRaised) {
    auto& first = Object::Create("First").AddComponent<Witness>();
    auto& second = Object::Create("Second").AddComponent<Witness>();
    Event<int> event;
    // Removes itself and First during the first raise. That raise still reaches those who were
    // there when it began, so First hears 1 but not 2.
    event.Add(this, [&] {
        event.RemoveAll(this);
        event.Remove(&first, &Witness::Hear);
    });
    event.Add(&first, &Witness::Hear);
    event.Add(&second, &Witness::Hear);
    TakeCalls();
    event.Raise(1);
    event.Raise(2);
    // Second was not removed from the event by hand; its destruction alone must keep the third
    // raise from reaching it.
    second.Owner().Destroy();
    event.Raise(3);
    EXPECT_THAT(TakeCalls(), ElementsAre("First Hear 1", "Second Hear 1", "Second Hear 2", "Second Disable"));
}
