/*
 * Loads the curves, animations, templates and scenes that the content folders list, so that a new
 * file is tested without being named here. NamesIn turns a folder's listing into names to load,
 * and Check walks the loaded object trees for mistakes that would otherwise show only in play.
 * Check reports through the log and not through assertions, so it depends on the fixture failing a
 * test for faults that are left there.
 */
#include "engine/data/content.h"
#include "engine/drawing/animation/animator.h"
#include "game/core/util/text_utils.h"
#include "game/ui/behaviours/beat_animation.h"
#include "tests/driver/engine_test.h"

// Whatever is unknown in a file is a fault in the log, and that fails these tests.
namespace {
using ContentTest = EngineTest;

std::vector<std::string> NamesIn(std::string_view folder) {
    std::vector<std::string> names = Content::List(folder, ".json");
    // Cuts off the folder with its slash and the ending: for "curves/ease.json" it keeps the 4
    // characters from position 7, "ease".
    for (std::string& name : names) name = name.substr(folder.size() + 1, name.rfind('.') - folder.size() - 1);
    return names;
}

std::vector<std::string> ParametersAskedOf(const Animator& animator) {
    const auto beat = animator.Get<BeatAnimationController>();
    if (!beat) return {};
    std::vector<std::string> names = beat->animationParamInterval;
    names.push_back(beat->animationParamRest);
    // The play parameters are numbered from 1, so a count of 1 asks for isPlay_1 alone.
    for (int number = 1; number <= beat->playAnimationCount; ++number) {
        names.push_back(TextUtils::SetParameter(beat->animationParamPlay, number));
    }
    return names;
}

// Adds the faults that loading alone doesn't show, since nothing wakes.
void Check(const Object& object, std::string_view file, bool isActive = true) {
    // One inactive ancestor makes the whole branch below it inactive. The flag is passed by value,
    // so siblings are not affected.
    isActive &= object.IsActive();
    for (const Component* component : object.Components()) {
        if (isActive || !component->Class().isSingleton) continue;
        Log::Fault(file, ": ", object.Path(), ":", component->Class().name, " is stored inactive and gets no Instance()");
    }
    if (const auto animator = object.Get<Animator>()) {
        const std::string part = animator->FirstBadPart();
        if (!part.empty()) Log::Fault(file, ": ", object.Path(), " lacks the part ", part, " that its clips key");
        for (const std::string& name : ParametersAskedOf(*animator)) {
            // Setting and reading back reveals a missing parameter, which stays false. The
            // parameters that exist are left set on the checked object.
            animator->SetBool(name, true);
            if (!animator->GetBool(name)) Log::Fault(file, ": ", object.Path(), " has no parameter ", name);
        }
    }
    for (const Object* child : object.Children()) Check(*child, file, isActive);
}
}  // namespace

TEST_F(ContentTest, EveryCurveAndAnimationLoads) {
    for (const std::string& name : NamesIn("curves")) EXPECT_FALSE(Curve::Named(name).IsEmpty()) << name;
    for (const std::string& name : NamesIn("animations")) EXPECT_TRUE(Asset<Animation>::Load(name)) << name;
}

TEST_F(ContentTest, EveryTemplateLoads) {
    for (const std::string& name : NamesIn("templates")) {
        const auto loaded = Asset<Template>::Load(name);
        // Stops here, since the lines below dereference the template.
        ASSERT_TRUE(loaded) << name;
        EXPECT_NE(loaded->Original().Name(), "") << name << " has no name";
        Check(loaded->Original(), name);
    }
}

TEST_F(ContentTest, EverySceneLoadsWithItsSingletonsActive) {
    for (const std::string& name : NamesIn("scenes")) Check(*Scene::Inspect(name), name);
}

TEST_F(ContentTest, TheCheckNamesFileAndPlaceOfWhatWouldFailOnlyInPlay) {
    player.WriteContent("animations/nod.json", R"({"clips": {"nod": {"when": "isRest", "parts": {"Head": {"angle": 5}}}}})");
    // The inactive flag is on the parent and the faults are on the child, so the check has to
    // carry it down. The clip's condition knows isRest, so only isPlay_1 is missing. Taking the
    // faults out of the log keeps these intended ones from failing the test.
    player.WriteContent("scenes/bad.json", R"({"children": [{"name": "Band", "active": false, "children": [{"name": "Moose",
        "EventSystem": {}, "Animator": {"animation": "nod"}, "BeatAnimationController": {"playAnimationCount": 1}}]}]})");
    Check(*Scene::Inspect("Bad"), "bad");
    EXPECT_THAT(player.TakeFaults(), testing::ElementsAre("bad: Band/Moose:EventSystem is stored inactive and gets no Instance()",
                                                          "bad: Band/Moose lacks the part Head that its clips key",
                                                          "bad: Band/Moose has no parameter isPlay_1"));
}
