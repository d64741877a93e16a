/*
 * Sets the object system against plain C++ that does the bare part of the same work: component
 * updates against virtual calls, template copies against heap blocks, and a scene load against a
 * parse of its text. The drifting component serves all three, and the JSON texts name it as it is
 * registered below. Where a run leaves objects or blocks behind, a second function clears them.
 */
#include <boost/json/parse.hpp>

#include "tests/bench/bench.h"
#include "tests/driver/player.h"

namespace {
constexpr int Many = 10'000;

class Drifter : public Component {
public:
    Vector3 velocity{1, 2};
    // Moving doesn't read it. The scene text fills it for every tenth thing, so that loading has
    // references to resolve.
    Ref<Object> target;

protected:
    void OnFrame() override { Owner().SetLocalPosition(Owner().LocalPosition() + velocity * Time::Delta()); }
};

// A group counts as one of its own objects, so the inner loop starts at 1: 100 groups of 50 are
// 100 groups and 4,900 things.
std::string SceneOf(int groups, int objectsInEach) {
    std::string text = R"({"children":[)";
    for (int group = 0; group < groups; ++group) {
        text += Join(group ? "," : "", R"({"name":"Group )", group, R"(","children":[)");
        for (int index = 1; index < objectsInEach; ++index) {
            // A comma goes before each entry but the first. The target is the first thing of the
            // same group, which stands earlier in the text.
            text += Join(index > 1 ? "," : "", R"({"name":"Thing )", index, R"(","position":[)", index,
                         R"(.5,2.25],"rotation":12,)", R"("Drifter":{"velocity":[0.5,1])",
                         index % 10 ? "" : Join(R"(,"target":"Group )", group, R"(/Thing 1")"), "}}");
        }
        text += "]}";
    }
    return text + "]}";
}
}  // namespace
COMPONENT(Drifter, Component, velocity, target)

// Outside the unnamed namespace, or the compiler knows the one class there is and leaves the virtual call out.
struct PlainMover {
    Vector3 position, velocity{1, 2};

    virtual ~PlainMover() = default;
    [[gnu::noinline]] virtual void Move() { position += velocity * Time::Delta(); }
};

BENCH(moving10000, 5.0) {
    Player player;
    std::vector<std::unique_ptr<PlainMover>> movers;
    for (int index = 0; index < Many; ++index) Object::Create("Drifter").AddComponent<Drifter>();
    for (int index = 0; index < Many; ++index) movers.push_back(std::make_unique<PlainMover>());
    return Compare({[&] { player.Frames(); }}, {[&] {
                       for (const auto& mover : movers) mover->Move();
                   }});
}

BENCH(create10000, 10.0) {
    Player player;
    player.WriteContent("templates/drifter.json", R"({"name": "Drifter", "Drifter": {"velocity": [3, 4]}})");
    const auto drifter = Asset<Template>::Load("drifter");
    Ref<Object> parent;
    const auto copy = [&] {
        for (int index = 0; index < Many; ++index) Instantiate(*drifter, {parent});
    };
    // This has to run before copying, which puts its objects under the parent made here. On the
    // first call there is no parent yet to destroy.
    const auto clear = [&] {
        if (parent) parent->Destroy();
        player.Frames();
        parent = &Object::Create("Copies");
    };

    using Block = std::array<char, sizeof(Object) + sizeof(Drifter)>;
    std::vector<std::unique_ptr<Block>> blocks;
    // With the room reserved, the growth of the vector stays out of the measured time, and
    // clearing keeps that room for the next run.
    blocks.reserve(Many);
    const auto allocate = [&] {
        for (int index = 0; index < Many; ++index) blocks.push_back(std::make_unique<Block>());
    };
    return Compare({copy, clear}, {allocate, [&] { blocks.clear(); }});
}

BENCH(scene5000, 3.0) {
    Player player;
    const std::string text = SceneOf(100, 50);
    player.WriteContent("scenes/crowd.json", text);
    const auto unload = [&] {
        Scene::Unload("Crowd");
        player.Frames();
    };
    return Compare({[&] { player.LoadScene("Crowd"); }, unload}, {[&] { benchmark::DoNotOptimize(boost::json::parse(text)); }});
}
