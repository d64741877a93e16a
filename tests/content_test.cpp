#include "engine/data/content.h"
#include "engine/drawing/animation/animator.h"
#include "tests/driver/engine_test.h"

// Whatever is unknown in a file is a fault in the log, and that fails these tests.
namespace {
using ContentTest = EngineTest;

std::vector<std::string> NamesIn(std::string_view folder) {
    std::vector<std::string> names = Content::List(folder, ".json");
    for (std::string& name : names) name = name.substr(folder.size() + 1, name.rfind('.') - folder.size() - 1);
    return names;
}

void ExpectSingletonsActive(const Object& object, bool isActive, std::string_view scene) {
    for (const Component* component : object.Components()) {
        EXPECT_TRUE(isActive || !component->Class().isSingleton)
            << scene << ": " << object.Path() << ":" << component->Class().name << " is stored inactive and gets no Instance()";
    }
    for (const Object* child : object.Children()) ExpectSingletonsActive(*child, isActive && child->IsActive(), scene);
}

void ExpectAnimatedPartsThere(const Object& root, std::string_view file) {
    for (const Animator* animator : root.GetAllInChildren<Animator>(EFind::AlsoInactive)) {
        EXPECT_EQ(animator->FirstBadPart(), "") << file << ": " << animator->Owner().Path() << " lacks what its clips key";
    }
}
}  // namespace

TEST_F(ContentTest, EveryCurveAndAnimationLoads) {
    for (const std::string& name : NamesIn("curves")) EXPECT_FALSE(Curve::Named(name).IsEmpty()) << name;
    for (const std::string& name : NamesIn("animations")) EXPECT_TRUE(Asset<Animation>::Load(name)) << name;
}

TEST_F(ContentTest, EveryTemplateLoads) {
    for (const std::string& name : NamesIn("templates")) {
        const auto loaded = Asset<Template>::Load(name);
        ASSERT_TRUE(loaded) << name;
        EXPECT_NE(loaded->Original().Name(), "") << name << " has no name";
        ExpectAnimatedPartsThere(loaded->Original(), name);
    }
}

TEST_F(ContentTest, EverySceneLoadsWithItsSingletonsActive) {
    for (const std::string& name : NamesIn("scenes")) ExpectSingletonsActive(*Scene::Inspect(name), true, name);
}
