/*
 * Checks the paper page with its tabs and its reusing list. The fixture builds one page with three
 * tabs and a list of 10,000 rows, and the tests then tap, scroll and refill it. The list asks for
 * the content and height of a row through callbacks, so rows exist as objects just around the part
 * in view.
 */
#include "engine/interface/text.h"
#include "game/ui/widgets/paper_page.h"
#include "game/ui/widgets/reusing_list.h"
#include "tests/driver/core_test.h"
#include "tests/driver/screen_check.h"

namespace {
class PageTest : public CoreTest {
protected:
    // The base set-up has to come first, and the list can be looked up only once the scene is
    // loaded. The scene owns it; the fixture merely points to it.
    void SetUp() override {
        CoreTest::SetUp();
        player.LoadObjects(
            R"([{ "name": "Camera", "tag": "MainCamera", "Camera": {} }, { "name": "Screen", "Canvas": {}, "children": [
          { "template": "kit/page", "at": {
            "Room": { "PaperRoom": { "@": "look/rooms/study" } },
            "Banner/Title": { "Text": { "text": "Library" } },
            "Back Button": { "Button": { "onClick": ["/Screen/Page/Tabs:PaperTabs.Choose", 0] } },
            "Tabs": { "children": [
              { "name": "Mine", "template": "kit/tab", "PaperTab": { "icon": "ui/icon_composer", "label": "My songs" } },
              { "name": "New", "template": "kit/tab", "PaperTab": { "icon": "ui/icon_star", "label": "New" } },
              { "name": "Templates", "template": "kit/tab", "PaperTab": { "icon": "ui/icon_scale", "label": "Templates" } }] },
            "Body": { "children": [{ "template": "kit/list", "at": { "Empty": { "Text": { "text": "Nothing yet" } } } }] } } }] }])");
        list = &player.Find<ReusingList>("List");
        ShowRows(10'000);
    }

    // Row 1 is 150 higher than the others, so a place in the list cannot be worked out from one
    // fixed height. A row object may serve several indices, so fill has to set whatever depends on
    // the index.
    void ShowRows(int count) {
        list->Show({.count = count,
                    .fill = [](Object& row, int index) { row.Child("Label")->Get<Text>()->SetText(Join("Song ", index)); },
                    .height = [](int index) { return index == 1 ? 294.f : 144.f; }});
    }
    std::string LabelOf(int index) const { return NotNone(list->RowAt(index))->Child("Label")->Get<Text>()->GetText(); }

    ReusingList* list = nullptr;
};
}  // namespace

TEST_F(PageTest, ATappedTabIsChosenAndThePageIsSoundInEveryShape) {
    std::vector<int> chosen;
    player.Find<PaperTabs>("Tabs").onChosen.Add(this, [&](int tab) { chosen.push_back(tab); });
    player.Frames();
    ASSERT_TRUE(player.Tap("New/Loose"));
    // Tabs are numbered from 0 in their order on the page, so "New" is 1. One tap must report one
    // choice.
    EXPECT_EQ(chosen, std::vector{1});
    EXPECT_TRUE(player.Find("New/Chosen").IsActive() && player.Find("Mine/Loose").IsActive());
    for (const auto& [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        ExpectSoundScreen(player, "kit_page");
    }
}

TEST_F(PageTest, ALongListMakesOnlyTheRowsInViewAndKeepsItsPlace) {
    for (int pull = 0; pull < 10; ++pull) player.Scroll("List", {0, 400});
    // An estimate of the row at the top, off by about one because of the taller row 1. Looking two
    // rows further down stays within view.
    const int top = static_cast<int>(list->Scrolled() / 150);
    EXPECT_GT(top, 20);
    EXPECT_EQ(LabelOf(top + 2), Join("Song ", top + 2));
    // A row that has been scrolled out of view has no object, so RowAt gives null.
    EXPECT_FALSE(list->RowAt(0));
    EXPECT_LE(player.Find("Rows").Children().size(), 11u);

    list->ScrollTo(5000);
    const float bodyTop = RectTransform::WorldRectOf(player.Find("Body")).max.y;
    EXPECT_NEAR(RectTransform::WorldRectOf(*list->RowAt(5000)).max.y, bodyTop, 0.01);
    // A refresh must not lose the place: row 5000 is still there afterwards.
    list->Refresh();
    EXPECT_EQ(LabelOf(5000), "Song 5000");
    // The list is still scrolled to row 5000 when it shrinks to three rows; it has to come back to
    // the top and leave no surplus rows behind.
    ShowRows(3);
    EXPECT_EQ(LabelOf(0), "Song 0");
    EXPECT_EQ(player.Find("Rows").GetAllInChildren<Text>().size(), 3u);
    EXPECT_FALSE(player.Find("Empty").IsActive());
    ShowRows(0);
    EXPECT_TRUE(player.Find("Empty").IsActive());
}
