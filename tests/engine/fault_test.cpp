/*
 * Lets components throw in hooks, routines, events and timers, and checks that the engine reports
 * the fault, goes on with the frame and leaves other objects whole. The throwing types are
 * registered with COMPONENT, so that scenes written as JSON can name them and, for some, choose by
 * a field where they fail. Every test but the last ends with TakeFaults, which has to hold exactly
 * the expected number of reports.
 */
#include "engine/drawing/batch.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/renderer.h"
#include "engine/interface/widget.h"
#include "engine/objects/recovers.h"
#include "engine/physics/physics.h"
#include "engine/sound/audio.h"
#include "tests/driver/engine_test.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::SizeIs;

// Reaches for something that isn't there, in the one place that `where` names.
struct Clumsy : Widget {
    std::string where;
    // Never set, so using it throws, with a message that ends in "there is no Object".
    Ref<Object> nothing;
    Event<> onEvent;
    int frames = 0;

    void Message() { Trip("message"); }
    void Trip(std::string_view here) const {
        if (here == where) nothing->SetActive(true);
    }

protected:
    void OnCreate() override { Trip("create"); }
    void OnEnable() override { Trip("enable"); }
    void OnStart() override {
        // All three requests come before start's own Trip, so they are made even when start is
        // what fails.
        onEvent.Add(this, [this] { Trip("event"); });
        AtAudioTime(*this, 0, [this] { Trip("timer"); });
        AskForLayout();
        Trip("start");
    }
    void OnStep() override { Trip("step"); }
    // The order matters. A fault in the event or the message has to be caught before it gets back
    // here, or `frames` would fall behind. The count goes up before the last Trip, so a failing
    // frame counts too.
    void OnFrame() override { onEvent.Raise(), Owner().Send("Message"), ++frames, Trip("frame"); }
    void OnPointerDown(const PointerEvent&) override { Trip("touch"); }
    void Arrange() override { Trip("layout"); }
    void Paint(Batch&, float) override { Trip("paint"); }
    void OnDestroy() override { Trip("destroy"); }
};
COMPONENT(Clumsy, Widget, where, Message)

// Fails in its routine, whose lock it must give back, and then when it is switched off.
struct ClumsyPicture : Renderer, Recovers {
    bool isLocked = false;
    std::string failed;
    Ref<Object> nothing;

    Routine Play() {
        isLocked = true;
        // The lock is taken before the wait and the fault comes after it, so the routine ends
        // while it holds the lock.
        co_await Frame();
        nothing->Destroy();
    }
    Rect Bounds() const override { return {{-1, -1}, {1, 1}}; }

protected:
    // Nothing in Play runs after the throw, so only this can give the lock back.
    void OnRoutineFailed(std::string_view routine) override { failed = routine, isLocked = false; }
    void OnDisable() override { nothing->Destroy(); }
    void Draw(Batch&) override {}
};
COMPONENT(ClumsyPicture, Renderer)

struct ClumsyMaker : SingletonComponent<ClumsyMaker> {
    Routine Make() {
        Instantiate("clumsy");
        co_return;
    }
};
COMPONENT(ClumsyMaker, Component)

// Fails before its base has had its turn, in one of the two hooks.
template <class Base>
struct ClumsyHeir : Base {
    bool failsEntering = false, failsLeaving = false;

protected:
    void OnEnable() override {
        if (failsEntering) throw std::runtime_error("entering");
        Base::OnEnable();
    }
    void OnDisable() override {
        // The base's own clearing up is skipped here, yet the test asks that nothing of the object
        // remains in the physics or among the cameras.
        if (failsLeaving) throw std::runtime_error("leaving");
        Base::OnDisable();
    }
};
struct ClumsyBox : ClumsyHeir<BoxCollider> {};
struct ClumsyBody : ClumsyHeir<RigidBody> {};
struct ClumsyCamera : ClumsyHeir<Camera> {};
COMPONENT(ClumsyBox, BoxCollider, failsEntering, failsLeaving)
COMPONENT(ClumsyBody, RigidBody, failsEntering, failsLeaving)
COMPONENT(ClumsyCamera, Camera, failsEntering, failsLeaving)

TEST_F(EngineTest, AnOnEnableOrOnDisableThatFailsBeforeItsBaseLeavesTheOthersWhole) {
    for (const char* clumsy : {"ClumsyBox", "ClumsyBody", "ClumsyCamera"}) {
        for (const char* failing : {"failsEntering", "failsLeaving"}) {
            SCOPED_TRACE(Join(clumsy, " ", failing));
            // A fresh engine for each of the six pairs, so that objects of the last one don't
            // count.
            player.StartEngine();
            // Bad and Block share a place on Ground, whose top is at 0.5, so Block rests at 1. If
            // Ground were lost, Block would fall; if a collider of Bad stayed behind, AllAt would
            // find more than Block.
            player.LoadObjects(Join(R"([
                { "name": "Eye", "Camera": {} },
                { "name": "Ground", "layer": "Collider", "BoxCollider": { "size": [9, 1] } },
                { "name": "Bad", "layer": "Note", "position": [0, 1], "BoxCollider": {}, ")",
                                    clumsy, R"(": { ")", failing, R"(": true } },
                { "name": "Block", "layer": "Note", "position": [0, 1], "RigidBody": {}, "BoxCollider": {} }])"));
            player.Steps(3);
            // Off, on and off again gives the failing hook more than one chance to throw, and
            // still only one fault may be reported.
            for (const bool isActive : {false, true, false}) player.Find("Bad").SetActive(isActive), player.Steps(2);
            player.Find("Bad").Destroy();
            player.Steps(50);
            EXPECT_NEAR(player.Find("Block").Position().y, 1, 0.05f);
            EXPECT_THAT(Physics::AllAt({0, 1}), ElementsAre(&player.Find<Collider>("Block")));
            EXPECT_THAT(Camera::All(), SizeIs(1));
            EXPECT_THAT(player.TakeFaults(), SizeIs(1));
        }
    }
}

TEST_F(EngineTest, AFaultIsLoggedOnceAndTheFrameGoesOn) {
    for (const char* where :
         {"create", "enable", "start", "step", "frame", "event", "message", "timer", "touch", "layout", "paint", "destroy"}) {
        player.StartEngine();
        // Fine stands before Bad and After behind it, so a fault that broke off the round of
        // components would show as unequal counts of frames.
        player.LoadObjects(Join(R"([{ "name": "Screen", "Canvas": {}, "children": [
            { "name": "Fine", "Clumsy": {} },
            { "name": "Bad", "RectTransform": { "size": [99, 99] }, "Image": {}, "Clumsy": { "where": ")",
                                where, R"(" } },
            { "name": "After", "Clumsy": {} }] }])"));
        player.Frames(3);
        // The tap, the batch and the destroying below reach the places that plain frames may not,
        // so the faults are taken last.
        player.Tap("Bad");
        Batch batch;
        Drawing::Build(batch);
        EXPECT_EQ(player.Find<Clumsy>("Bad").frames, player.Find<Clumsy>("Fine").frames) << where;
        player.Find("Bad").Destroy();
        player.Frames();
        EXPECT_EQ(player.Find<Clumsy>("After").frames, player.Find<Clumsy>("Fine").frames) << where;
        // One entry, although step, frame, event and message trip again each time they are
        // reached.
        EXPECT_THAT(player.TakeFaults(), ElementsAre(EndsWith("Clumsy failed: there is no Object"))) << where;
    }
}

TEST_F(EngineTest, AnOnCreateThatThrowsInsideARoutineLeavesItsSiblingsWhole) {
    player.WriteContent("templates/clumsy.json", R"({ "name": "Pair", "children": [
        { "name": "Bad", "Clumsy": { "where": "create" } }, { "name": "After", "Clumsy": {} }] })");
    player.LoadObjects(R"([{ "name": "Maker", "ClumsyMaker": {} }])");
    // The routine has to run within this call, as After is expected to count both frames that
    // follow.
    ClumsyMaker::Instance()->Make();
    player.Frames(2);
    EXPECT_EQ(player.Find<Clumsy>("After").frames, 2);
    EXPECT_THAT(player.TakeFaults(), SizeIs(1));
}

struct Unreadable {
    void ReadFrom(Json, Reading&) { throw std::runtime_error("unreadable"); }
};
struct ClumsyReader : Component {
    Unreadable field;
};
COMPONENT(ClumsyReader, Component, field)

TEST_F(EngineTest, ASceneWhoseBuildingThrowsIsNotThere) {
    // Half comes before the sibling whose field throws, so a scene left half built would still
    // have it; the search below includes inactive objects for that reason.
    player.WriteContent("scenes/bad.json", R"({ "children": [{ "name": "Half" }, { "ClumsyReader": { "field": 1 } }] })");
    const SceneJob load = Scene::Load("Bad");
    player.Frames();
    EXPECT_TRUE(load.HasFailed());
    EXPECT_FALSE(Scene::Named("Bad") || Object::Find("Half", EFind::AlsoInactive));
    EXPECT_THAT(player.TakeFaults(), SizeIs(1));
}

TEST_F(EngineTest, AFaultInARoutineOrAnOnDisableLeavesNothingBehind) {
    player.LoadObjects(R"([{ "name": "Camera", "Camera": {} }, { "name": "Picture", "ClumsyPicture": {} }])");
    auto& picture = player.Find<ClumsyPicture>("Picture");
    picture.Play();
    player.Frames();
    EXPECT_EQ(picture.failed, "Play");
    EXPECT_FALSE(picture.isLocked);
    // Destroying runs OnDisable, which throws the second fault. The batch is then built to see
    // that drawing goes on without the renderer.
    picture.Owner().Destroy();
    player.Frames();
    Batch batch;
    Drawing::Build(batch);
    EXPECT_THAT(player.TakeFaults(), SizeIs(2));
}

TEST_F(EngineTest, WhatIsNoneThrowsWhenItIsUsed) {
    // No ClumsyMaker was loaded, so there is no instance. A missing singleton, component or asset
    // has to throw when it is used, which a plain null pointer would not do.
    EXPECT_THROW(ClumsyMaker::Instance()->Make(), std::logic_error);
    EXPECT_THROW(Object::Create("Bare").Get<Clumsy>()->Message(), std::logic_error);
    EXPECT_THROW(*Asset<Template>(), std::logic_error);
}
