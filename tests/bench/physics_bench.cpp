/*
 * Gives the mean time of a physics step in a scene of two ground edges, a bird and eight slots
 * with their blocks and buttons. Fifty steps run before the clock starts, so that the first
 * contacts aren't part of the measurement.
 */
#include "engine/physics/physics.h"
#include "tests/bench/bench.h"
#include "tests/driver/player.h"

// A step of a puzzle in mid-play, against the 90 µs that a whole frame may take in a test of a level.
BENCH(physicsStep, 0.1) {
    constexpr double FrameBudget = 90e-6;
    constexpr int Slots = 8;
    Player player;
    player.LoadObjects(R"([
        {"name":"Start", "layer":"Collider", "EdgeCollider":{"points":[[-9,0],[-1,0],[-1,-5]]}},
        {"name":"End", "layer":"Collider", "EdgeCollider":{"points":[[10,-5],[10,0],[19,0]]}},
        {"name":"Bird", "layer":"Player", "position":[-3,1], "BoxCollider":{},
         "RigidBody":{"gravityScale":5, "freezeX":true, "freezeRotation":true}}])");
    for (int index = 0; index < Slots; ++index) {
        const float x = static_cast<float>(index);
        Object &slot = Object::Create("Slot"), &block = Object::Create("Block"), &button = Object::Create("Button");
        slot.SetPosition({x, 0});
        slot.AddComponent<BoxCollider>().isTrigger = true;
        button.SetLayer(Layer::Named("UI"));
        button.AddComponent<BoxCollider>();

        const bool isPlaced = index < Slots / 2;
        // Blocks 0 to 3 sit in their slots and can't turn. Blocks 4 to 7 hang at x = 8, 10, 12 and
        // 14, far enough apart to spin without touching.
        block.SetPosition(isPlaced ? Vector3(x, 0) : Vector3(2 * x, 4));
        block.AddComponent<BoxCollider>().size = {0.96f, 0.96f};
        RigidBody& body = block.AddComponent<RigidBody>();
        // Without gravity or spin drag the loose blocks keep turning, however many steps have run.
        body.gravityScale = body.spinDrag = 0;
        body.freezeRotation = isPlaced;
        if (!isPlaced) body.velocity = {0, 1e-3f}, body.spin = 5;
    }
    player.Steps(50);
    return {SecondsPerCall([&] { player.Steps(50); }) / 50, FrameBudget};
}
