/*
 * Drives scroll views with simulated fingers and a mouse wheel and checks where the content comes
 * to rest. Each test builds its list with ShowList, may lengthen it with AddRows, and mostly
 * judges the result by Scrolled. That offset is 0 at the top and grows as the rows move up; with
 * rows 100 high in a view of 600, a plain list rests at no more than rows * 100 - 600.
 */
#include "engine/drawing/batch.h"
#include "engine/drawing/drawing.h"
#include "engine/interface/button.h"
#include "engine/interface/snap_scroll.h"
#include "tests/engine/interface/interface_test.h"

namespace {
constexpr Vector2 Middle{960, 540};

class ScrollTest : public InterfaceTest {
protected:
    // 600 high, of rows 100 high.
    void ShowList(int rows, std::string_view type = "ScrollView") {
        player.WriteContent("templates/row.json", R"({"RectTransform": {"size": [0, 100]}, "Image": {}, "Button": {}})");
        Show(Join(R"({"name": "List", "RectTransform": {"size": [800, 600]}, "RectMask": {}, ")", type,
                  R"(": {"content": "Canvas/List/Rows"}, "children": [{"name": "Rows", "LayoutGroup": {"stretch": true},
            "RectTransform": {"anchor": "StretchTop", "pivot": [0.5, 1]}, "SizeFitter": {"height": true}}]})"));
        list = &player.Find<ScrollView>("List");
        AddRows(rows);
        player.Frames();
    }
    void AddRows(int count) {
        Object& rows = list->content->Owner();
        while (count-- > 0) {
            Object& row = *Instantiate("row", {&rows});
            // The new row is already among the children, hence the minus one. Numbering runs on,
            // so rows added to a list of 2 start at #2.
            row.SetName(Join("#", rows.Children().size() - 1));
            Listen(row.Get<Button>()->onClick, row.Name());
        }
    }
    float Scrolled() const { return list->content->AnchoredPosition().y; }

    ScrollView* list = nullptr;
};

TEST_F(ScrollTest, ARowGivesWayToTheDragAndIsTappedOnlyInView) {
    ShowList(30);
    player.Press(player.PixelOf("#3"));
    EXPECT_TRUE(player.Find<Button>("#3").IsPressed());
    player.Move(player.PixelOf("#3") + Vector2{0, 240}, 0, 8);
    EXPECT_FALSE(player.Find<Button>("#3").IsPressed());
    // Holding still before the lift lets the speed die, so the list isn't thrown onward and stays
    // at 240.
    player.Wait(0.3f);
    player.Lift();
    player.Wait(1);
    EXPECT_NEAR(Scrolled(), 240, 1);
    player.TapAt(player.PixelOf("#1"));  // behind the mask
    EXPECT_TRUE(player.Tap("#29"));
    EXPECT_EQ(TakeHeard(), "#29");
}

TEST_F(ScrollTest, OnlyTheFirstFingerPullsTheList) {
    ShowList(30);
    // Finger 0 is not lifted, so finger 1 drags beside it, and the offset must stay 100 instead of
    // reaching 200.
    for (const int finger : {0, 1}) {
        player.Press(Middle, finger);
        player.Move(Middle + Vector2{0, 100}, finger, 5);
        EXPECT_NEAR(Scrolled(), 100, 1) << finger;
    }
}

TEST_F(ScrollTest, AThrownListGlidesEvenInAPauseAndATouchOnlyStopsIt) {
    ShowList(100);
    Time::Pause();
    player.Swipe(Middle, Middle + Vector2{0, 200}, 5);
    player.Wait(0.3f);
    EXPECT_GT(Scrolled(), 500);
    // Catching the gliding list must not count as a click on the row under the finger.
    player.TapAt(Middle);
    const float stopped = Scrolled();
    player.Wait(1);
    EXPECT_EQ(Scrolled(), stopped);
    EXPECT_EQ(TakeHeard(), "");
}

TEST_F(ScrollTest, EndsAreSoftForTheFingerAndHardForTheWheel) {
    ShowList(8);
    player.Scroll("List", {0, -280});
    EXPECT_THAT(Scrolled(), testing::AllOf(testing::Lt(-60), testing::Gt(-160)));
    player.Wait(1);
    EXPECT_EQ(list->VerticalPosition(), 1);
    player.Swipe(Middle, Middle + Vector2{0, 180}, 2);
    player.Wait(1.5f);
    EXPECT_EQ(list->VerticalPosition(), 0);
    // 8 rows leave 200 to scroll. One notch goes back 120, from 200 to 80; five more would go 600
    // but stop dead at 0.
    player.TurnWheel(Middle, 1);
    EXPECT_EQ(Scrolled(), 80);
    player.TurnWheel(Middle, 5);
    EXPECT_EQ(Scrolled(), 0);
    list->SetOn(false);
    player.Scroll("List", {0, 100});
    EXPECT_EQ(Scrolled(), 0);
}

TEST_F(ScrollTest, APositionSetBeforeTheLayoutHoldsAfterIt) {
    ShowList(2);
    list->SetVerticalPosition(0);
    AddRows(20);
    player.Frames();
    EXPECT_EQ(Scrolled(), 1600);
    player.Frames();
    // 22 rows gave 2200 - 600 = 1600. These five raise the limit to 2100, yet the offset stays: a
    // position once applied doesn't tie the list to its end.
    AddRows(5);
    player.Frames(2);
    EXPECT_EQ(Scrolled(), 1600);
}

TEST_F(ScrollTest, ASidewaysStripHandsUpwardDragsToTheListAroundIt) {
    ShowList(30);
    Object& cards = Object::Create("Cards", &player.Find("#3"));
    RectTransform::Of(cards).SetSize({3000, 100});
    ScrollView& strip = player.Find("#3").AddComponent<ScrollView>();
    strip.content = cards.Get<RectTransform>();
    std::swap(strip.horizontal, strip.vertical);
    player.Scroll("#3", {-220, 20});
    player.Scroll("#3", {20, 160});
    // Each drag goes whole to one view, by its main direction. If both views took their share,
    // these would read -200 and 180.
    EXPECT_NEAR(cards.LocalPosition().x, -220, 1);
    EXPECT_NEAR(Scrolled(), 160, 1);
}

TEST_F(ScrollTest, APickerRestsOnItsTargetPanel) {
    ShowList(90, "SnapScroll");
    SnapScroll& picker = player.Find<SnapScroll>("List");
    picker.startPanel = 78;
    picker.SetUp();
    EXPECT_THAT(player.PixelOf("#78"), IsAt(960, 540));
    // 230 is 2.3 rows back from 78, which makes 75.7, and the nearest panel is 76.
    player.Scroll("List", {0, -230});
    EXPECT_EQ(picker.TargetPanel(), 76);
    player.Swipe(Middle, Middle + Vector2{0, 280}, 2);
    EXPECT_EQ(picker.TargetPanel(), 89);
    picker.GoToPanel(88);
    player.Wait(1.5f);
    EXPECT_THAT(player.PixelOf("#88"), IsAt(960, 540));
}

TEST_F(ScrollTest, OnlyWhatIsInViewIsDrawn) {
    ShowList(500);
    list->SetVerticalPosition(0.5f);
    Batch batch;
    Drawing::Build(batch);
    // The offset is half of 49400, so rows 247 to 252 exactly fill the view.
    EXPECT_THAT(batch.Quads().size(), testing::AllOf(testing::Ge(6), testing::Le(20)));
}
}  // namespace
