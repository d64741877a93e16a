/*
 * Loads small scenes into the engine, lets time run, and compares where bodies end up, which
 * contact and trigger hooks were called and what queries find. Most expected values are worked out
 * by hand from a step of 0.02 s. PhysicsProbe is the witness: its hooks add lines to a list, and
 * Take hands the list over and empties it, so a check sees just what came since the last one. A
 * test can also act through the probe, inside a step or in the middle of a hook. LoadRestingBlock
 * is the shared start for tests about contacts that already exist.
 */
#include "engine/physics/physics.h"

#include "engine/physics/physics_world.h"
#include "tests/driver/engine_test.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Writes down what its object is told, and does what a test wants done in a step or a hook.
struct PhysicsProbe : Component {
    // One line for each begin, end, enter or exit, in the order of the calls, such as "begin
    // Ground". Stays are only counted, since one comes in every step and would bury the rest.
    std::vector<std::string> told;
    int stays = 0;
    // Both belong to the latest contact that began; a new one overwrites them.
    Vector2 impact, point;
    std::function<void()> inStep;
    std::function<void(Object& other)> inHook;

    std::vector<std::string> Take() { return std::exchange(told, {}); }

protected:
    void OnStep() override {
        if (inStep) inStep();
    }
    void OnContactBegin(const Contact& contact) override {
        // Stored before Note, because Note may run a hook that changes or destroys the objects of
        // this contact.
        impact = contact.relativeVelocity;
        point = contact.points[0];
        Note("begin ", contact.other);
    }
    void OnContactEnd(const Contact& contact) override { Note("end ", contact.other); }
    void OnTriggerEnter(Collider& other) override { Note("enter ", other); }
    void OnTriggerStay(Collider&) override { ++stays; }
    void OnTriggerExit(Collider& other) override { Note("exit ", other); }

private:
    void Note(std::string_view what, Collider& other) {
        // The line goes in before the hook runs, so whatever the hook sets off is listed after its
        // cause.
        told.push_back(Join(what, other.Owner().Name()));
        if (inHook) inHook(other.Owner());
    }
};
COMPONENT(PhysicsProbe, Component)

class PhysicsTest : public EngineTest {
protected:
    // A block that lies on a line of ground, inside a slot.
    void LoadRestingBlock() {
        // The block's lower side starts 0.1 above the ground line, while its box already overlaps
        // the slot. That is why "enter Slot" must come before "begin Ground" below.
        player.LoadObjects(R"([
            {"name":"Ground", "layer":"Collider", "EdgeCollider":{"points":[[-9,0],[9,0]]}, "PhysicsProbe":{}},
            {"name":"Slot", "position":[0,0.6], "BoxCollider":{"isTrigger":true}, "PhysicsProbe":{}},
            {"name":"Block", "layer":"Note", "position":[0,0.6], "RigidBody":{}, "BoxCollider":{}, "PhysicsProbe":{}}])");
        player.Steps(50);
        // Besides checking the start, these calls empty the three lists, so a test that uses this
        // scene sees only what its own changes cause.
        EXPECT_THAT(Probe("Block").Take(), ElementsAre("enter Slot", "begin Ground"));
        EXPECT_THAT(Probe("Slot").Take(), ElementsAre("enter Block"));
        EXPECT_THAT(Probe("Ground").Take(), ElementsAre("begin Block"));
    }
    PhysicsProbe& Probe(std::string_view name) { return player.Find<PhysicsProbe>(name); }
    RigidBody& Body(std::string_view name) { return player.Find<RigidBody>(name); }
    Vector3 Where(std::string_view name) { return player.Find(name).Position(); }
    static std::string NameOf(const Collider* collider) { return collider ? collider->Owner().Name() : ""; }
};

TEST_F(PhysicsTest, AStepAddsForceAndGravityThenDragsThenMoves) {
    player.LoadObjects(R"([{"name":"Ball", "position":[1,2,-3], "RigidBody":{"mass":2, "gravityScale":5, "drag":3}}])");
    RigidBody& body = Body("Ball");
    body.velocity = {1, 0};
    body.AddForce({100, 0});
    const Vector3 start = Where("Ball");
    player.Steps();
    // The force gives 100 / 2 = 50 units/s², so x goes from 1 to 2 in one step, and gravity gives
    // y = -0.981. Drag then divides both by 1 + 3 * 0.02 = 1.06, which leaves about (1.887,
    // -0.925). The position moves by this new velocity, not by the old one.
    const Vector2 expected = Vector2{1 + 50 * 0.02f, -9.81f * 5 * 0.02f} / 1.06f;
    EXPECT_LT(Distance(body.velocity, expected), 1e-5f);
    EXPECT_LT(Distance(Where("Ball"), start + expected * 0.02f), 1e-5f);

    body.Owner().SetPosition({50, 0, 4});
    player.Steps();
    // With the force gone, only drag acts on x: 1.887 / 1.06 is about 1.78.
    EXPECT_FLOAT_EQ(body.velocity.x, expected.x / 1.06f) << "the force lasted one step, the move kept the velocity";
    EXPECT_FLOAT_EQ(Where("Ball").x, 50 + body.velocity.x * 0.02f);
    // A step moves x and y alone; the depth stays as it was placed.
    EXPECT_EQ(Where("Ball").z, 4);
}

TEST_F(PhysicsTest, ASlotsSpringIsSteadyForLightAndHeavyPieces) {
    player.LoadObjects(R"([{"name":"Piece", "RigidBody":{"gravityScale":0}, "BoxCollider":{}, "PhysicsProbe":{}}])");
    RigidBody& body = Body("Piece");
    // The lightest piece is the hard case. At 0.5 from the middle, one step's pull shifts it by
    // 550 * 0.5 / 0.25 * 0.02² = 0.44, nearly the whole way, so without the damping by 0.81 it
    // would swing for long.
    Probe("Piece").inStep = [&] {
        body.AddForce(-Where("Piece").XY() * 550);
        body.velocity *= 0.9f * 0.9f;
    };
    for (const float mass : {0.25f, 1.f, 2.f}) {
        body.mass = mass;
        body.Owner().SetPosition({0.5f, 0});
        player.Steps(8);
        // The speed is cut after 8 of the 17 steps that make up 0.34 s, so the piece has to close
        // in from a standstill during the last 9.
        body.velocity = {};
        player.Steps(9);
        EXPECT_LT(Where("Piece").Length(), 0.15f) << "near enough to lock after 0.34 s, with mass " << mass;
        player.Steps(100);
        EXPECT_LT(Where("Piece").Length(), 1e-3f) << mass;
    }
}

TEST_F(PhysicsTest, WhatFallsAtFullSpeedLandsAndRestsWithExactlyNoSpeed) {
    // Each floor has its top at y = 0, so one expected height serves them all. They differ in what
    // could upset a landing: a joint between two edges just beside the middle, a line drawn from
    // right to left, a thin box, and a body frozen on every axis.
    const char* floors[] = {
        R"("EdgeCollider":{"points":[[-9,0],[0.1,0],[9,0]]})",
        R"("EdgeCollider":{"points":[[9,0],[-9,0]]})",
        R"("BoxCollider":{"size":[9,0.1], "offset":[0,-0.05]})",
        R"("BoxCollider":{"size":[3,1], "offset":[0,-0.5]}, "RigidBody":{"freezeX":true, "freezeY":true, "freezeRotation":true})",
    };
    for (const float contactOffset : {0.01f, 0.002f}) {
        for (const char* floor : floors) {
            for (const char* shape : {"BoxCollider", "CircleCollider"}) {
                SCOPED_TRACE(testing::Message() << shape << " on " << floor << ", " << contactOffset);
                // Each of the 2 * 4 * 2 = 16 combinations starts the engine anew, and the contact
                // offset is set after that start and before the objects load.
                player.StartEngine();
                Physics::SetContactOffset(contactOffset);
                player.LoadObjects(Join(R"([{"name":"Floor",)", floor, R"(}, {"name":"Bird", "position":[0,6.3], ")", shape,
                                        R"(":{}, "RigidBody":{"freezeRotation":true, "gravityScale":5}, "PhysicsProbe":{}}])"));
                RigidBody& body = Body("Bird");
                // At 40 units/s the bird covers 0.8 in a step, eight times the thickness of the
                // thin box, so a test of end positions alone could miss that floor.
                body.velocity = {0, -40};
                for (int hop = 0; hop < 3; ++hop) {
                    // Exact zero can't be met by chance at the top of a hop: gravity takes 0.981
                    // per step, so the speed goes from 0.114 straight to -0.867.
                    ASSERT_TRUE(player.WaitUntil([&] { return body.velocity.y == 0; }, 1));
                    player.Steps(15);
                    EXPECT_EQ(body.velocity.y, 0);
                    // A body comes to rest with the contact offset as a gap, so its centre is half
                    // its height plus that offset above the floor.
                    EXPECT_NEAR(Where("Bird").y, 0.5f + contactOffset, 0.012f);
                    if (hop == 0) {
                        // Positive although the bird falls, since the velocity is that of the
                        // floor as seen from the bird. Gravity adds to the 40 on the way down.
                        // Later hops land far slower, so only the first is checked.
                        EXPECT_GT(Probe("Bird").impact.y, 40) << "the speed before the hit";
                    }
                    body.velocity = {0, 6};
                }
                // Three landings but two ends: no step follows the last upward push, so the third
                // contact is still open.
                EXPECT_THAT(Probe("Bird").told,
                            ElementsAre("begin Floor", "end Floor", "begin Floor", "end Floor", "begin Floor"));
                EXPECT_NEAR(Probe("Bird").point.y, 0, 0.4f);
            }
        }
    }
}

TEST_F(PhysicsTest, AFrozenAxisIsAWallForWhoeverPushes) {
    // Held has no friction, so it can press on Frozen without holding back its climb. Frozen is 9
    // high, so it still stands in the way after rising by 1.
    player.LoadObjects(R"([
        {"name":"Held", "position":[-1.2,0], "RigidBody":{"gravityScale":0, "freezeRotation":true}, "BoxCollider":{"friction":0},
         "PhysicsProbe":{}},
        {"name":"Frozen", "RigidBody":{"gravityScale":0, "freezeX":true, "freezeRotation":true}, "BoxCollider":{"size":[1,9]}}])");
    Probe("Held").inStep = [&] { Body("Held").AddForce({1000, 0}); };
    Body("Frozen").velocity = {5, 1};
    player.Steps(50);
    // The 5 along x has no effect, while the 1 along y still counts. Frozen's left side stays at
    // -0.5, which stops the centre of Held near -1.
    EXPECT_EQ(Where("Frozen").x, 0);
    EXPECT_NEAR(Where("Frozen").y, 1, 0.01f);
    EXPECT_NEAR(Where("Held").x, -1, 0.03f);

    // Freezing binds the steps, not the code that places an object. The left side is now at -0.3,
    // so Held follows to about -0.8.
    player.Find("Frozen").SetPositionXY({0.2f, 0});
    player.Steps(20);
    EXPECT_EQ(Where("Frozen").x, 0.2f);
    EXPECT_NEAR(Where("Held").x, -0.8f, 0.03f);
}

TEST_F(PhysicsTest, BodiesTurnMirroredAndBelowMovingParents) {
    // Outer is turned by 180 degrees about y, which mirrors x, and Ring doubles everything. Tail
    // therefore lies at (-2, 0) and reaches from -3 to -1, and Inner starts at (0, 10).
    player.LoadObjects(R"([{"name":"Ring", "scale":[2,2], "children":[
        {"name":"Outer", "rotation":[0,180,0], "RigidBody":{"type":"Kinematic", "on":false}, "children":[
            {"name":"Tail", "position":[1,0], "BoxCollider":{}},
            {"name":"Inner", "position":[0,5], "RigidBody":{"gravityScale":0}}]}]}])");
    Body("Outer").SetOn(true);
    Body("Outer").spin = 90;
    Body("Inner").velocity = {1, 0};
    EXPECT_EQ(NameOf(Physics::At({-2.9f, 0})), "Tail");
    player.Steps(50);
    // A spin of 90 degrees per second for 50 steps is a quarter turn. It runs anticlockwise in the
    // world despite the mirroring, so (-2, 0) goes to (0, -2).
    EXPECT_LT(Distance(Where("Tail"), {0, -2}), 1e-3f);
    // Inner has a body of its own, so Outer's spin leaves it alone and it covers 1 unit in 1 s.
    EXPECT_LT(Distance(Where("Inner"), {1, 10}), 1e-3f) << "it goes its own way";

    Body("Outer").spin = 0;
    player.Find("Ring").SetPosition({10, 0});
    player.Steps(50);
    // The 10 from Ring and another second at speed 1 add up: 1 + 10 + 1 = 12.
    EXPECT_LT(Distance(Where("Inner"), {12, 10}), 1e-3f) << "a parent's position moves it";
}

TEST_F(PhysicsTest, ResizingMovingAndRelayeringEndNothingThatStillHolds) {
    LoadRestingBlock();
    Object &block = player.Find("Block"), &slot = player.Find("Slot");
    // The changes pile up, as none is undone. Before the last one the block is 0.25 * 6 = 1.5 wide
    // around x = 0.3, so it covers -0.45 to 1.05 and still overlaps the slot once that has shrunk
    // to 0.5.
    const std::function<void()> changes[] = {
        [&] {
            block.SetLocalScale({0.25f, 1, 0});
        },
        [&] { block.Get<BoxCollider>()->size.x = 6; },
        [&] { block.SetLayer(Layer::Named("GrabbedNote")); },
        [&] { block.SetPosition(block.Position() + Vector3(0.3f, 0, -1)); },
        [&] {
            block.SetRotation(Quaternion::FromAngles({0, 180, 0}));
        },
        [&] { block.SetParent(&Object::Create("Holder")); },
        [&] { block.Get<RigidBody>()->freezeX = true; },
        [&] { slot.Get<BoxCollider>()->size.x = 0.5f; },
    };
    for (const auto& change : changes) {
        Probe("Slot").stays = 0;
        change();
        player.Steps(5);
        // A contact that was dropped and found again would leave an end and a begin here. The
        // printed number is the index of the change.
        EXPECT_THAT(Probe("Block").Take(), IsEmpty()) << &change - changes;
        // One stay for each of the 5 steps shows that the overlap had no gap either.
        EXPECT_EQ(Probe("Slot").stays, 5);
        EXPECT_EQ(Body("Block").velocity.y, 0);
    }
}

TEST_F(PhysicsTest, WhatMayNoLongerTouchEndsAndBeginsAgainInOneStep) {
    LoadRestingBlock();
    Object& block = player.Find("Block");
    Collider& collider = *block.Get<Collider>();
    // Without gravity the block keeps its height while nothing holds it, so a single step is
    // enough to find the ground again.
    Body("Block").gravityScale = 0;
    const Layer note = Layer::Named("Note");
    // Each entry breaks the touch when given false and must restore it fully when given true,
    // because the next entry starts from that state.
    const std::function<void(bool)> switches[] = {
        [&](bool on) { collider.SetOn(on); },
        [&](bool on) { block.SetActive(on); },
        [&](bool on) { block.SetLocalScale(on ? Vector3(1, 1) : Vector3()); },
        [&](bool on) { block.SetLayer(on ? note : Layer::Named("UI")); },
        [&](bool on) { block.Get<RigidBody>()->SetOn(on); },
        [&](bool on) {
            for (const char* other : {"Default", "Collider"}) Physics::SetLayersTouch(Layer::Named(other), note, on);
        },
        [&](bool on) {
            for (const char* other : {"Slot", "Ground"}) Physics::SetIgnored(player.Find<Collider>(other), collider, !on);
            if (!on) collider.SetOn(false), collider.SetOn(true);  // which forgets nothing
        },
    };
    for (const auto& set : switches) {
        SCOPED_TRACE(&set - switches);
        set(false);
        player.Steps();
        // Only the lists of the two others are read here; what the block itself hears is the
        // subject of the next test.
        EXPECT_THAT(Probe("Ground").Take(), ElementsAre("end Block"));
        EXPECT_THAT(Probe("Slot").Take(), ElementsAre("exit Block"));
        set(true);
        player.Steps();
        EXPECT_THAT(Probe("Ground").Take(), ElementsAre("begin Block"));
        EXPECT_THAT(Probe("Slot").Take(), ElementsAre("enter Block"));
    }
    block.Destroy();
    EXPECT_THAT(Probe("Slot").Take(), ElementsAre("exit Block")) << "at once, for no step may come before it is freed";
}

TEST_F(PhysicsTest, WhatIsDeactivatedOrDestroyedHearsItsOwnEnds) {
    LoadRestingBlock();
    PhysicsProbe& probe = Probe("Block");
    probe.Owner().SetActive(false);
    // No step runs in between, so both lines must arrive during SetActive itself. Their order is
    // left open.
    EXPECT_THAT(probe.Take(), testing::UnorderedElementsAre("end Ground", "exit Slot"));
    probe.Owner().SetActive(true);
    player.Steps(5);
    // Drops the begin and enter that follow from activating the block again.
    probe.Take();
    probe.Owner().Destroy();
    // The probe is still readable here, as a destroyed object is freed only later.
    EXPECT_THAT(probe.Take(), testing::UnorderedElementsAre("end Ground", "exit Slot"));
}

TEST_F(PhysicsTest, FrictionAndBouncinessThatAreNoNumbersCountAsNone) {
    LoadRestingBlock();
    Collider& block = player.Find<Collider>("Block");
    for (const float value : {NAN, INFINITY, -INFINITY}) {
        block.friction = block.bounciness = value;
        // Sliding and pressing down at once brings both friction and bounciness into play. If
        // either value leaked into the position as NaN, the check below would fail, since NaN is
        // near nothing.
        Body("Block").velocity = {1, -3};
        player.Steps(5);
        EXPECT_NEAR(Where("Block").y, 0.52f, 0.05f) << value;
    }
}

TEST_F(PhysicsTest, APooledBlockIgnoresNobodyAfterItsReset) {
    LoadRestingBlock();
    Object& pooled = Instantiate(player.Find("Block"));
    Physics::SetIgnored(*pooled.Get<Collider>(), player.Find<Collider>("Ground"), true);
    // An ignored pair that outlasted the reset would let a reused block fall through the ground.
    ResetFromTemplate(pooled, player.Find("Block"));
    EXPECT_FALSE(Physics::IsIgnored(*pooled.Get<Collider>(), player.Find<Collider>("Ground")));
}

TEST_F(PhysicsTest, ABodyHearsOfTheCollidersBelowIt) {
    player.LoadObjects(R"([{"name":"River", "BoxCollider":{"isTrigger":true}}, {"name":"Foot", "CircleCollider":{}},
                           {"name":"Bird", "RigidBody":{"type":"Kinematic"}, "PhysicsProbe":{}}])");
    // Foot and River are known to the physics before Foot comes under a body, so the step after
    // SetParent has to notice the new owner and tell Bird, which has no collider itself.
    player.Steps(2);
    player.Find("Foot").SetParent(&player.Find("Bird"));
    player.Steps();
    EXPECT_THAT(Probe("Bird").Take(), ElementsAre("enter River"));
    // The circle's bounds begin at 0.45 and River's corner is at 0.5, so the bounds overlap. The
    // corner is 0.45 * 1.41 = 0.64 from the centre, though, which is more than the radius of 0.5.
    player.Find("Bird").SetPosition({0.95f, 0.95f});  // only their bounds overlap
    player.Steps();
    EXPECT_THAT(Probe("Bird").Take(), ElementsAre("exit River"));
}

TEST_F(PhysicsTest, HooksMayDoAnythingAndEveryEndHadItsBeginning) {
    for (uint64_t seed = 1; seed <= 20; ++seed) {
        player.settings.seed = seed;
        player.StartEngine();
        player.LoadObjects(R"([{"name":"Witness", "BoxCollider":{"size":[9,1]}, "PhysicsProbe":{}}])");
        std::vector<Ref<Object>> things;
        // Runs inside hooks, so it changes objects while the physics is still reporting on them.
        // It holds the list by reference, because the list is filled further down.
        const auto wreak = [&](Object& other) {
            // The upper bound of Random::Int is not included, so half the time the victim is the
            // object just met, otherwise one from the list, which is null if already destroyed.
            Object* victim = Random::Int(0, 2) ? &other : things[Random::Int(0, std::ssize(things))].Get();
            Object* parent = things[Random::Int(0, std::ssize(things))];
            // Witness must last, as its list is the evidence. It also has no RigidBody, which some
            // of the cases use unchecked.
            if (!victim || victim->Name() == "Witness") return;
            // Draws 0 to 15, and the values from 9 up do nothing, so some contacts run their
            // normal course.
            switch (Random::Int(0, 16)) {
                case 0: return victim->Destroy();
                case 1: return victim->SetActive(!victim->IsActive());
                case 2: return victim->Get<Collider>()->SetOn(!victim->Get<Collider>()->IsOn());
                case 3: return victim->Get<RigidBody>()->SetOn(!victim->Get<RigidBody>()->IsOn());
                case 4: return victim->SetLayer(Layer::Named("ShufflingNote"));
                // A parent from inside the victim would close a loop in the tree, so then the
                // victim goes to the top level instead.
                case 5: return victim->SetParent(parent && !parent->IsInside(*victim) ? parent : nullptr);
                // Widths around zero, some of them mirrored, make boxes appear and vanish.
                case 6: return victim->SetLocalScale({Random::Float(-0.001f, 0.002f), 1});
                case 7: victim->Get<RigidBody>()->velocity.x = NAN; return;
                case 8: victim->Get<RigidBody>()->type = static_cast<EBodyType>(Random::Int(0, 3)); return;
            }
        };
        for (int index = 0; index < 30; ++index) {
            Object& thing = Object::Create(Join("Thing", index));
            thing.SetPosition({Random::Float(-2, 2), Random::Float(0.8f, 4)});
            thing.AddComponent<RigidBody>().freezeX = index % 3 == 0;
            thing.AddComponent<BoxCollider>().isTrigger = index % 7 == 0;
            thing.AddComponent<PhysicsProbe>().inHook = wreak;
            things.push_back(&thing);
        }
        player.Steps(60);
        // Destroying the survivors closes every contact still open, so the counts can be held to
        // zero. A hook may destroy others meanwhile, which is why each reference is tested when
        // its turn comes.
        for (Object* thing : things) {
            if (thing) thing->Destroy();
        }
        std::map<std::string, int> open;
        for (const std::string& line : Probe("Witness").told) {
            // The key is the name with its leading space, so "begin Thing3" raises the same count
            // that "end Thing3" lowers. A second beginning would give 2 and an end without one -1.
            int& count = open[line.substr(line.find(' '))];
            count += line.starts_with("begin") || line.starts_with("enter") ? 1 : -1;
            ASSERT_TRUE(count == 0 || count == 1) << line << ", seed " << seed;
        }
        // Guards against a run in which Witness met nobody, where the other checks would pass
        // without testing anything.
        EXPECT_FALSE(open.empty());
        for (const auto& [name, count] : open) EXPECT_EQ(count, 0) << name << ", seed " << seed;
    }
}

TEST_F(PhysicsTest, QueriesFindWhatLiesThereNow) {
    player.LoadObjects(R"([
        {"name":"Old", "BoxCollider":{"isTrigger":true}}, {"name":"Young", "BoxCollider":{}},
        {"name":"Front", "layer":"UI", "position":[0,0,-1], "CircleCollider":{"radius":0.2}},
        {"name":"Skipped", "layer":"Unqueried", "position":[0,0,-9], "BoxCollider":{}},
        {"name":"Asleep", "active":false, "position":[0,0,-9], "BoxCollider":{}}])");
    // The lowest z wins. Skipped and Asleep would lie further in front, but one has a layer that
    // queries leave out and the other is inactive.
    EXPECT_EQ(NameOf(Physics::At({})), "Front");
    // Old and Young share the same place and depth; the one loaded first is expected.
    EXPECT_EQ(NameOf(Physics::At({}, LayerMask::Of({"Default"}))), "Old");
    EXPECT_EQ(Physics::AllAt({}).size(), 3u);
    // Measured to the corner at (0.5, 0.5): from 0.8 it is 0.42 away, within the radius of 0.5,
    // and from 0.9 it is 0.57.
    EXPECT_EQ(NameOf(Physics::At({0.8f, 0.8f}, LayerMask::All(), 0.5f)), "Old");
    EXPECT_EQ(NameOf(Physics::At({0.9f, 0.9f}, LayerMask::All(), 0.5f)), "");

    Object& young = player.Find("Young");
    young.SetPosition({20, 0});
    young.SetAngle(45);
    young.SetLocalScale({-4, 1});
    // No step is run after the move, so the query itself has to take it in. The box is now 4 long
    // on the rising diagonal: (21, 1) lies 1.41 along it, within 2, while (21, -1) lies 1.41
    // across it, beyond 0.5.
    EXPECT_EQ(NameOf(Physics::At({21, 1})), "Young");
    EXPECT_EQ(NameOf(Physics::At({21, -1})), "");
    young.SetLocalScale({});
    EXPECT_EQ(NameOf(Physics::At({20, 0}, LayerMask::All(), 0.5f)), "");
}

TEST_F(PhysicsTest, AFingerTakesTheBlockUnderItElseTheNearest) {
    player.LoadObjects(R"([{"name":"Long", "BoxCollider":{"size":[4,1]}},
                           {"name":"Short", "position":[2.2,0], "BoxCollider":{"size":[0.25,1]}}])");
    // In the second case Long's edge is nearer, 0.2 against 0.27, yet Short is expected: its
    // centre is 0.76 away and Long's is 2.02. The last finger is 0.6 above Long, out of reach.
    const std::pair<Vector2, const char*> cases[] = {
        {{1.9f, 0}, "Long"}, {{1.9f, 0.7f}, "Short"}, {{-1, 0.9f}, "Long"}, {{0, 1.1f}, ""}};
    for (const auto& [finger, name] : cases) EXPECT_EQ(NameOf(Physics::Closest(finger, LayerMask::All(), 0.5f)), name);
}

TEST_F(PhysicsTest, InsideTheGroundIgnoresPieces) {
    player.LoadObjects(R"([
        {"name":"Hill", "layer":"Collider", "EdgeCollider":{"points":[[-4,-6],[-4,0],[4,0],[4,-6]]}},
        {"name":"Piece", "layer":"Note", "position":[1,-1], "BoxCollider":{}}])");
    const Collider& hill = player.Find<Collider>("Hill");
    // The piece covers this very point, but the answer has to come from the hill's line, which is
    // open at the bottom.
    EXPECT_TRUE(Physics::IsInsideGround({1, -1}, hill));
    EXPECT_FALSE(Physics::IsInsideGround({1, 0.1f}, hill));
    EXPECT_FALSE(Physics::IsInsideGround({5, -3}, hill));
    hill.Owner().SetActive(false);
    EXPECT_FALSE(Physics::IsInsideGround({1, 0.1f}, hill));
}

TEST_F(PhysicsTest, InsideTheGroundIgnoresTheBordersThatCrossIt) {
    player.LoadObjects(R"([{"template":"grounds/bridge_pop"}])");
    const Collider& bank = player.Find<Collider>("Start Ground");
    // The probes are set off from the top right corner of the bounds, so they follow the template
    // if the bank is moved or resized.
    const Vector2 corner = bank.Bounds().max;
    EXPECT_TRUE(Physics::IsInsideGround(corner + Vector2{-0.5f, -0.5f}, bank));
    EXPECT_FALSE(Physics::IsInsideGround(corner + Vector2{-0.5f, 0.1f}, bank));
    EXPECT_FALSE(Physics::IsInsideGround(corner + Vector2{0.1f, -0.5f}, bank));
}

TEST_F(PhysicsTest, PicturesShowEvenMovementAtSixtyFramesOverFiftySteps) {
    player.LoadObjects(R"([{"name":"Flying", "RigidBody":{"gravityScale":0, "velocity":[6,0]}},
                           {"name":"Led", "RigidBody":{"gravityScale":0}, "PhysicsProbe":{}}])");
    // 0.12 per step is 6 units/s, the speed of Flying, so one expected value fits a body moved by
    // velocity and one moved by code.
    Probe("Led").inStep = [&] { player.Find("Led").Translate({0.12f, 0}); };
    player.Steps(2);
    for (const char* name : {"Flying", "Led"}) {
        float before = Body(name).DrawnPosition().x;
        // Twelve frames last 0.2 s and hold just ten steps, so the real position stands still in
        // some frames and jumps by 0.12 in others. The drawn one must advance by 6 / 60 = 0.1 each
        // time.
        for (int frame = 0; frame < 12; ++frame) {
            player.Frames();
            const Vector3 real = Where(name);
            {
                // While this object lives, positions read as the drawn ones. The braces end it
                // before the check that the real position is back unchanged.
                const SmoothedBodies smoothed;
                EXPECT_NEAR(Where(name).x - before, 0.1f, 1e-4f) << name;
                before = Where(name).x;
            }
            EXPECT_EQ(Where(name), real);
        }
    }
    player.Find("Flying").SetPosition({1, 1});
    EXPECT_EQ(Body("Flying").DrawnPosition(), Vector3(1, 1)) << "what a frame places is shown just there";
}
