/*
 * Lets components change the scene at random from inside their own hooks, and checks that the
 * engine keeps its promises meanwhile. The test loads copies of Cage, feeds them swipes and taps,
 * and draws. The hooks lead to Meddle, which may carry out one random deed, and that deed sets off
 * further hooks. Afterwards the test walks all objects and compares their state with what their
 * parents and switches imply.
 */
#include "engine/drawing/batch.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/drawing.h"
#include "engine/physics/physics_world.h"
#include "tests/driver/engine_test.h"

// Where the folders meet: hooks of every kind change the scene at random, under the address checks.
namespace {
constexpr std::string_view Cage = R"({"name": "Cage", "Monkey": {}, "SortingGroup": {}, "children": [
    {"name": "Ground", "position": [0, -1], "layer": "Collider", "BoxCollider": {"size": [20, 1]}, "Monkey": {}},
    {"name": "Slot", "BoxCollider": {"isTrigger": true, "size": [3, 3]}, "Monkey": {}},
    {"name": "Block", "template": "note_block", "layer": "Note", "RigidBody": {"freezeX": true}, "BoxCollider": {}, "Monkey": {},
     "AudioSource": {"sample": "sounds/soundUnlock", "playsWhenEnabled": true}, "children": [{"name": "Ear", "CircleCollider": {}}]},
    {"template": "effects/sparkle", "Monkey": {}},
    {"name": "Camera", "tag": "MainCamera", "Camera": {}, "Monkey": {}},
    {"name": "Canvas", "Canvas": {}, "Monkey": {}, "children": [
        {"name": "List", "RectTransform": {"anchor": "Stretch"}, "RectMask": {}, "ScrollView": {"content": "Canvas/List/Rows"}, "children": [
            {"name": "Rows", "RectTransform": {}, "LayoutGroup": {}, "SizeFitter": {"height": true}, "Monkey": {}, "children": [
                {"name": "Button", "RectTransform": {"size": [900, 400]}, "Image": {}, "TouchArea": {}, "Monkey": {},
                 "Toggle": {"checkmark": "Slot", "onValueChanged": ":Monkey.Meddle", "onRelease": ":Monkey.Meddle"}},
                {"name": "Field", "RectTransform": {"size": [900, 400]}, "Text": {},
                 "InputField": {"label": "Canvas/List/Rows/Field", "onEnd": ":Monkey.Meddle"}}]}]}]}]})";

// The budget of deeds, refilled to 12 each round; it bounds how far deeds that trigger deeds can
// go.
PerRun<int> deedsLeft;

void Collect(const std::vector<Object*>& objects, std::vector<Object*>& all) {
    for (Object* object : objects) all.push_back(object), Collect(object->Children(), all);
}

// Parents come before their children. The pointers hold only until the next change, so each deed
// and each check takes a new list.
std::vector<Object*> AllObjects() {
    std::vector<Object*> all;
    for (const Scene* scene : Scene::All()) Collect(scene->Roots(), all);
    return all;
}

// Null for an empty list; the upper bound of Random::Int is exclusive, so the index stays in
// range.
template <class T>
T* AnyOf(const std::vector<T*>& list) {
    return list.empty() ? nullptr : list[Random::Int(0, std::ssize(list))];
}

class Monkey : public Component {
public:
    bool isTold = false;  // OnEnable came last, not OnDisable

    // Five calls in six do nothing. The deed is paid for before it is done, because its hooks come
    // back here while it is still running.
    void Meddle() {
        if (*deedsLeft <= 0 || Random::Int(0, 6) > 0) return;
        --*deedsLeft;
        const std::vector<Object*> all = AllObjects();
        if (all.empty()) return;
        Object &victim = Random::Int(0, 2) ? Owner() : *AnyOf(all), &other = *AnyOf(all);
        Component* component = AnyOf(victim.Components());
        Object* cage = Object::Find("Cage", EFind::AlsoInactive);
        // Each branch returns straight after its deed, since this component may be gone by then
        // and no member may be touched.
        switch (Random::Int(0, 12)) {
            case 0: return victim.Destroy();
            case 1: return victim.SetActive(!victim.IsActive());
            case 2: return victim.SetActive(false), victim.SetActive(true);
            case 3: return component ? component->SetOn(!component->IsOn()) : void();
            case 4: return component ? component->Remove() : void();
            // Moving an object into its own subtree would close a loop in the tree, and whatever
            // holds a camera also stays where it is.
            case 5:
                return other.IsInside(victim) || victim.GetInChildren<Camera>(EFind::AlsoInactive) ? void()
                                                                                                   : victim.SetParent(&other);
            // A copy brings its whole subtree, so without this limit copies of copies would grow
            // the scene out of hand.
            case 6: return all.size() < 150 ? void(Instantiate(victim, {victim.Parent()})) : void();
            case 7: return ResetFromTemplate(cage ? *cage : victim, *Asset<Template>::Load("cage"));
            case 8: return void(victim.AddComponent<Monkey>());
            case 9: return StopRoutines();
            case 10: return component ? void(Start(*component, Wander())) : void();
            // Only 11 is left for this branch, and one time in 20 it unloads the main scene: about
            // one deed in 240.
            default: return Random::Int(0, 20) || !Scene::Main() ? void() : Scene::Main()->UnloadNow();
        }
    }

protected:
    void OnCreate() override { Meddle(); }
    void OnEnable() override { Tell(true); }
    void OnDisable() override { Tell(false); }
    void OnStart() override { Wander(); }
    void OnStep() override { Work(); }
    void OnFrame() override { Work(); }
    void OnLateFrame() override { Work(); }
    void OnDestroy() override {
        EXPECT_FALSE(isTold);
        Meddle();
    }
    void OnReset() override { Meddle(); }
    void OnContactBegin(const Contact&) override { Meddle(); }
    void OnContactEnd(const Contact&) override { Meddle(); }
    void OnTriggerStay(Collider&) override { Meddle(); }
    void OnTriggerExit(Collider&) override { Meddle(); }
    void OnPointerDown(const PointerEvent&) override { Meddle(); }
    void OnPointerUp(const PointerEvent&) override { Meddle(); }

private:
    // Enable and disable must strictly alternate. The new state is stored before Meddle runs,
    // because a deed may switch this component again within the call.
    void Tell(bool isEnabled) {
        EXPECT_NE(std::exchange(isTold, isEnabled), isEnabled);
        Meddle();
    }
    // Frame hooks may come only while the component is on and its object active. They try Meddle
    // just one time in 20, leaving deeds for the rarer hooks.
    void Work() {
        EXPECT_TRUE(isTold && IsOn() && Owner().IsActiveInTree());
        if (Random::Int(0, 20) == 0) Meddle();
    }
    Routine Nap() {
        // Runs whenever the routine ends, also when it is stopped during the wait, so deeds happen
        // in the middle of that cleanup too.
        const ScopeGuard waking([this] { Meddle(); });
        co_await Step();
        Meddle();
    }
    Routine Wander() {
        while (true) {
            co_await Nap();
            co_await Seconds(0.1f);
        }
    }
};

using MonkeyTest = EngineTest;
}  // namespace
COMPONENT(Monkey, Component, Meddle)

TEST_F(MonkeyTest, HooksOfEveryKindMayChangeAnything) {
    player.WriteContent("templates/cage.json", Cage);
    // Tries the template once before any round grants deeds, so a mistake in Cage itself shows up
    // here.
    Instantiate("cage");
    ASSERT_THAT(player.TakeFaults(), testing::IsEmpty());
    Batch batch;
    for (int seed = 0; seed < 40 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        // Set before the start so that the run draws from this seed; the trace above names it when
        // a check fails.
        player.settings.seed = seed;
        player.StartEngine();
        for (int round = 0; round < 30; ++round) {
            *deedsLeft = 12;
            // A scene lives for three rounds: the one loaded in round 3 is unloaded at the end of
            // round 5.
            if (round % 3 == 0) player.LoadObjects(R"([{"template": "cage"}])", Join("Round", round));
            player.Swipe({960, Random::Float(100, 1000)}, {960, Random::Float(100, 1000)}, 1);
            player.TapAt({960, Random::Float(100, 1000)});
            const SmoothedBodies smoothed;
            Drawing::Build(batch);
            for (const Object* object : AllObjects()) {
                // Worked out anew from the object's own switch and its parent's state. As all
                // objects are visited, this covers the chain up to the root.
                const bool isActive = object->IsActive() && (!object->Parent() || object->Parent()->IsActiveInTree());
                ASSERT_TRUE(!object->IsDestroyed() && object->IsActiveInTree() == isActive) << object->Path();
                for (const Component* part : object->Components()) ASSERT_EQ(part->IsEnabled(), isActive && part->IsOn());
            }
            if (round % 3 == 2) Scene::Unload(Join("Round", round - 2));
        }
    }
    player.StopEngine();
    player.TakeFaults();  // characters without their parts, and layouts that fight
}
