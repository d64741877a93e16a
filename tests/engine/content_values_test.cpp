/*
 * Checks how JSON content pulls in values of other content files by "@" references, and which
 * fault a wrong reference leaves.
 */
#include "engine/data/content.h"
#include "tests/driver/engine_test.h"

namespace {
class ContentValuesTest : public EngineTest {
protected:
    void SetUp() override {
        player.WriteContent("values/zoo.json",
                            R"({"Owl": {"Title": "Hoo", "age": 3, "calls": ["a", "@b"]}, "Cat": {"age": 9, "legs": 4}})");
    }
};
}  // namespace

TEST_F(ContentValuesTest, AFileGetsWhatItRefersTo) {
    // A fetched value is not resolved again, so "@b" arrives as it stands. In a merge the object's
    // own fields win, then the first one listed: age is Cat's 9, not Owl's 3, and calls is 4.
    // Owl's Title is not merged in, though a direct reference reaches it.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"a":[{"b":"@zoo/Owl/Title"},"@zoo/Owl/calls/1"]})", R"({"a":[{"b":"Hoo"},"@b"]})"},
        {R"({"@":"zoo/Owl"})", R"({"age":3,"calls":["a","@b"]})"},
        {R"({"z":1,"@":["zoo/Cat","zoo/Owl"],"calls":"@zoo/Cat/legs"})", R"({"z":1,"calls":4,"age":9,"legs":4})"},
        {R"(["@@zoo","me@zoo"])", R"(["@zoo","me@zoo"])"},
    };
    for (const auto& [text, wanted] : cases) EXPECT_EQ(Content::ParseJson(text, "a.json").Root().Serialized(), wanted);
    EXPECT_EQ(Content::Text("zoo/Owl/Title"), "Hoo");
}

TEST_F(ContentValuesTest, AWrongPlaceIsAFaultThatNamesFileAndPlace) {
    // In turn: a missing field, a merge with a number, an index past the end and an unknown file.
    for (const char* text : {R"(["@zoo/Owl/name"])", R"({"@":"zoo/Owl/age"})", R"(["@zoo/Owl/calls/2"])", R"(["@zooo/Owl"])"}) {
        Content::ParseJson(text, "a.json");
        EXPECT_THAT(player.TakeFaults(), testing::ElementsAre(testing::ContainsRegex("^a.json: .*@zoo"))) << text;
    }
}
