/*
 * Loads scenes and templates from JSON text and checks what they become as live objects, as
 * copies, after a reset and in fault messages. The fixture writes three templates before a test
 * runs: nest places owl inside itself, and mirror places itself. TestOwl has fields of many kinds
 * for the reader to fill, and the macros after the namespace declare which of its members take
 * part. Most checks follow a reference to see that it ends in the placed object or the scene, not
 * in the template.
 */
#include "tests/driver/engine_test.h"

using testing::ElementsAre;

namespace {
enum class EOwlMood { Awake, Asleep, MaxCount };

struct Perch {
    Ref<Object> place;
    int visits = 0;
};

class TestOwl : public Component {
public:
    float interval = 2;
    EOwlMood mood = EOwlMood::Awake;
    Ref<Object> lid;
    Ref<TestOwl> partner;
    std::vector<Perch> perches;
    std::optional<std::vector<int>> hoots;
    Asset<Template> egg;
    Event<float> onWoken;

    // The overload without an argument leaves MaxCount behind, so a test can tell from the mood
    // which of the two an event has called.
    void Feel() { mood = EOwlMood::MaxCount; }
    void Feel(EOwlMood newMood) { mood = newMood; }
    void SetInterval(float seconds) { interval = seconds; }
    Color Tint() const { return m_Tint; }

private:
    // Lets the declaration below reach the private m_Tint, which JSON calls "tint".
    friend Declaration<TestOwl>;
    Color m_Tint;
};

struct SceneFileTest : EngineTest {
    SceneFileTest() {
        // Both children are called Lid, so "Lid 2" means the second and plain "Lid" the first.
        // ":TestOwl.SetInterval" names no object before the colon and so means the owl itself; the
        // float that is raised becomes its interval.
        player.WriteContent("templates/owl.json", R"({"name": "Owl", "children": [{"name": "Lid"}, {"name": "Lid"}],
            "TestOwl": {"interval": 8, "lid": "Lid 2", "perches": [{"place": "Lid"}], "onWoken": ":TestOwl.SetInterval"}})");
        player.WriteContent("templates/nest.json",
                            R"({"name": "Nest", "children": [{"template": "owl", "TestOwl": {"partner": "/Moon"}}]})");
        player.WriteContent("templates/mirror.json", R"({"children": [{"template": "mirror"}]})");
    }
};
}  // namespace
ENUM(EOwlMood, Awake, Asleep, MaxCount)
RECORD(Perch, place, visits)
COMPONENT(TestOwl, Component, interval, mood, lid, partner, perches, hoots, egg, onWoken, m_Tint, (void())Feel,
          (void(EOwlMood))Feel, SetInterval)

TEST_F(SceneFileTest, APlacedTemplateTakesWhatDiffers) {
    // Under "at", the first entry of the list alters the TestOwl that the template brings, and the
    // second adds another that is off. Tree's owl refers to Moon, which comes later in the list,
    // so a reference can't be looked up before all objects exist.
    player.LoadObjects(R"([
        {"name": "Tree", "template": "nest", "position": [3, 1], "at": {"Owl": {"TestOwl": [{"tint": "#ff000080"}, {"on": false}]}}},
        {"name": "Moon", "TestOwl": {"partner": "Tree/Owl:TestOwl 2", "hoots": [], "onWoken": ["Tree/Owl:TestOwl.Feel", "Asleep"]}}])");
    auto &owl = player.Find<TestOwl>("Tree/Owl"), &moon = player.Find<TestOwl>("Moon");
    EXPECT_EQ(owl.interval, 8);
    EXPECT_EQ(owl.Tint(), (Color{1, 0, 0, 128 / 255.f}));
    EXPECT_EQ(owl.lid, owl.Owner().Children()[1]);
    // The lid is given no position, so it stands where its parents put it, at Tree's (3, 1).
    EXPECT_EQ(owl.lid->Position(), Vector3(3, 1));
    EXPECT_EQ(owl.partner, &moon);
    EXPECT_FALSE(moon.partner->IsOn());
    // An empty list in JSON fills the optional with an empty vector, while a key left out leaves
    // it without a value.
    EXPECT_TRUE(moon.hoots && !owl.hoots);
    // The argument written in the scene, "Asleep", is what arrives, not the raised 1, and it
    // selects the overload that takes a mood.
    moon.onWoken.Raise(1);
    EXPECT_EQ(owl.mood, EOwlMood::Asleep);
    EXPECT_EQ(Instantiate("nest")->GetInChildren<TestOwl>()->partner, &moon);
}

TEST_F(SceneFileTest, ACopyRefersToItselfAndCanBeMadeAsNew) {
    auto& first = *Instantiate("owl")->Get<TestOwl>();
    int codeCalls = 0;
    // This listener is added by code and isn't part of the template, so the copy below must not
    // take it over, yet a reset must leave it in place.
    first.onWoken.Add(this, [&] { ++codeCalls; });
    auto& second = *Instantiate(first.Owner(), {.position = Vector3(5, 0)}).Get<TestOwl>();
    EXPECT_EQ(second.Owner().Name(), "Owl");
    EXPECT_EQ(second.perches[0].place->Parent(), &second.Owner());
    // Reaches the copy's own SetInterval: its interval turns from 8 to 3 while the first owl keeps
    // 8.
    second.onWoken.Raise(3);
    EXPECT_EQ(second.interval, 3);
    EXPECT_EQ(first.interval, 8);
    EXPECT_EQ(codeCalls, 0);

    first.perches[0].visits = 7;
    first.lid->SetActive(false);
    first.lid = nullptr;
    ResetFromTemplate(first.Owner(), *Asset<Template>::Load("owl"));
    EXPECT_EQ(first.perches[0].visits, 0);
    EXPECT_EQ(first.lid, first.Owner().Children()[1]);
    EXPECT_TRUE(first.lid->IsActive());
    first.onWoken.Raise(1);
    EXPECT_EQ(codeCalls, 1);
}

TEST_F(SceneFileTest, AResetKeepsReferencesIntoTheSceneAndLeadsNoneIntoTheTemplate) {
    player.LoadObjects(R"([{"name": "Moon", "TestOwl": {}}])");
    Object& nest = *Instantiate("nest");
    auto& owl = *nest.GetInChildren<TestOwl>();
    // The second Lid is gone for good, as a reset doesn't make children anew. The field must then
    // end up empty instead of pointing at the Lid inside the template.
    owl.lid->Destroy();
    ResetFromTemplate(nest, *Asset<Template>::Load("nest"));
    EXPECT_EQ(owl.partner, &player.Find<TestOwl>("Moon"));
    EXPECT_EQ(owl.perches[0].place, owl.Owner().Child("Lid"));
    EXPECT_FALSE(owl.lid);
}

TEST_F(SceneFileTest, AFaultNamesFilePlaceAndName) {
    const std::pair<const char*, const char*> cases[] = {
        {R"("Owlet": {})", "scenes/test.json: Tree/A.Owlet: unknown component"},
        {R"("colour": 1)", "scenes/test.json: Tree/A.colour: unknown key"},
        {R"("layer": "Sky")", "scenes/test.json: Tree/A.layer: unknown layer \"Sky\""},
        {R"("SpriteRenderer": {"sprite": "ui/none"})",
         "scenes/test.json: Tree/A:SpriteRenderer.sprite: unknown asset \"ui/none\""},
        {R"("Quad": {"layer": "Sky"})", "scenes/test.json: Tree/A:Quad.layer: unknown sorting layer \"Sky\""},
        {R"("TestOwl": {"wings": 2})", "scenes/test.json: Tree/A:TestOwl.wings: unknown field"},
        {R"("TestOwl": {"interval": "soon"})", "scenes/test.json: Tree/A:TestOwl.interval: expected a number"},
        {R"("TestOwl": {"mood": "Cross"})", "scenes/test.json: Tree/A:TestOwl.mood: unknown member \"Cross\""},
        {R"("TestOwl": {"perches": [{"place": "B"}]})", "scenes/test.json: Tree/A:TestOwl.perches[0].place: no object at \"B\""},
        {R"("TestOwl": {"partner": "Tree"})", "scenes/test.json: Tree/A:TestOwl.partner: no fitting component at \"Tree\""},
        {R"("TestOwl": {"egg": "../egg"})", "scenes/test.json: Tree/A:TestOwl.egg: unknown asset \"../egg\""},
        {R"("TestOwl": {"onWoken": ":TestOwl.Fly"})",
         "scenes/test.json: Tree/A:TestOwl.onWoken: unknown operation \":TestOwl.Fly\""},
        {R"("template": "nest")", "templates/nest.json: Tree/A/Owl:TestOwl.partner: no object at \"/Moon\""},
        {R"("template": "mirror")", "templates/mirror.json: the template contains itself"},
    };
    for (const auto& [keys, fault] : cases) {
        // The keys are spliced into object A, a child of Tree, and the tail closes A, the
        // children, Tree and the list in turn. Exactly one fault may come of it.
        player.LoadObjects(Join(R"([{"name": "Tree", "children": [{"name": "A", )", keys, "}]}]"));
        EXPECT_THAT(player.TakeFaults(), ElementsAre(fault));
    }
    // The text breaks off in its second line, which is the line the fault has to name.
    player.WriteContent("scenes/cut_off.json", "{\n\"children\": [");
    const SceneJob load = Scene::Load("CutOff");
    player.Frames();
    EXPECT_TRUE(load.HasFailed());
    EXPECT_THAT(player.TakeFaults(), ElementsAre(testing::StartsWith("scenes/cut_off.json: line 2")));
}
