/*
 * Draws the milestones as a strip that scrolls sideways, with a small ring of pieces that are
 * reused as the road moves. A new road passes through SetMilestones, which filters it, sets the
 * content's width and makes the pieces forget their places. Each late frame then gives pieces to
 * the places around the view and sets up those whose place has changed. Scrolling itself only
 * recolours the room.
 */
#include "game/progression/trophies/trophy_road_view.h"

#include "engine/device/screen.h"
#include "engine/interface/button.h"
#include "engine/interface/rect_transform.h"
#include "engine/interface/scroll_view.h"
#include "game/progression/trophies/trophy_road_item.h"
#include "game/progression/trophies/trophy_road_screen.h"
#include "game/ui/widgets/paper_page.h"

RECORD(TrophyRoadView::BackgroundColor, wall, rings)
COMPONENT(TrophyRoadView, Component, scrollView, room, buttonClose, item, itemWidth, backgroundColors, colorDistanceShow,
          colorDistanceSwitch)

namespace {
constexpr float EndMargin = 50;
constexpr int PiecesBeyondView = 1;  // on each side, since the road may move after them in the frame

std::vector<Color> Blend(std::vector<Color> from, const std::vector<Color>& to, float share) {
    // The second list must be at least as long as the first, or at() throws; colours beyond that
    // length are ignored.
    for (size_t index = 0; index < from.size(); ++index) from[index] = Lerp(from[index], to.at(index), share);
    return from;
}
}  // namespace

void TrophyRoadView::OnCreate() {
    buttonClose->onClick.Add(this, [] { TrophyRoadScreen::Instance()->OnClose(); });
    scrollView->onScrolled.Add(this, [this] { UpdateBackgroundColor(); });
    // Forgetting is enough here: the next late frame finds no piece at its place and sets all of
    // them up again, adding more if the view has become wider.
    Screen::OnChanged().Add(this, &TrophyRoadView::ForgetPieces);
}

void TrophyRoadView::Show(const TrophyRoadMilestoneData::List& road, std::vector<float> itemOffsetY) {
    m_Heights = std::move(itemOffsetY);
    SetMilestones(road);
    GoToNewest();
}

void TrophyRoadView::Lengthen(const TrophyRoadMilestoneData::List& road) {
    // Measured before SetMilestones changes the width. The content's x falls as the road scrolls
    // towards its end, so whoever is within half a piece of the newest, 165 units at a width of
    // 330, counts as being there and is taken along to the new end.
    const bool isAtNewest = scrollView->content->AnchoredPosition().x <= PlaceOfNewest() + itemWidth / 2;
    SetMilestones(road);
    if (isAtNewest) GoToNewest();
}

void TrophyRoadView::SetMilestones(const TrophyRoadMilestoneData::List& road) {
    m_Milestones.clear();
    std::ranges::copy_if(road, std::back_inserter(m_Milestones), TrophyRoadItem::IsShown);
    ForgetPieces();
    // Ten milestones of 330 with a margin of 50 at both ends make 3400.
    scrollView->content->SetWidth(itemWidth * static_cast<float>(MilestoneCount()) + 2 * EndMargin);
}

void TrophyRoadView::ForgetPieces() {
    for (Piece& piece : m_Pieces) piece.place.reset();
}

float TrophyRoadView::PlaceOfNewest() const {
    // The x at which the content's right end meets that of the view: a view of 1000 and a content
    // of 3400 give -2400. A road shorter than the view stays at 0, its left end.
    return std::min(RectTransform::LocalRectOf(Owner()).Width() - scrollView->content->Width(), 0.f);
}

void TrophyRoadView::GoToNewest() {
    scrollView->Stop();
    scrollView->content->SetAnchoredPosition({PlaceOfNewest(), 0});
    UpdateListItemVisibility();
    UpdateBackgroundColor();
}

void TrophyRoadView::UpdateListItemVisibility() {
    RectTransform& content = *scrollView->content;
    // The whole pieces that fit, two for those cut off at the edges, and the spare ones on both
    // sides: a view of 1000 with pieces of 330 needs 3 + 2 + 2 = 7.
    const auto needed = static_cast<size_t>(RectTransform::LocalRectOf(Owner()).Width() / itemWidth) + 2 + 2 * PiecesBeyondView;
    while (m_Pieces.size() < needed) {
        m_Pieces.push_back({&*Instantiate(*item, {.parent = &content.Owner()}).Get<TrophyRoadItem>(), {}});
    }
    const int count = static_cast<int>(m_Pieces.size());  // also where the window was wider before
    // At x = -2400 this is floor(2350 / 330) - 1 = 6. It has to be floor and not a plain cast,
    // because the value is negative at the start of the road: at x = 0 it gives -1 - 1 = -2.
    const int first = static_cast<int>(std::floor((-content.AnchoredPosition().x - EndMargin) / itemWidth)) - PiecesBeyondView;
    for (int place = first; place < first + count; ++place) {
        // The remainder of a negative place is negative in C++, hence the second step: with 7
        // pieces, place -2 gives -2, then 5. As a place keeps its piece while the count stays the
        // same, a scroll by one place sets up one piece.
        Piece& piece = m_Pieces[(place % count + count) % count];
        if (std::exchange(piece.place, place) == place) continue;
        RectTransform& rectangle = RectTransform::Of(piece.item->Owner());
        rectangle.SetAnchoredPosition(
            {EndMargin + itemWidth * (static_cast<float>(place) + 0.5f), rectangle.AnchoredPosition().y});
        // Places before the first and after the last milestone hold a piece too, which is set up
        // without a milestone.
        if (place < 0 || place >= MilestoneCount()) {
            piece.item->Init(nullptr, place, 0);
        } else {
            // The heights repeat along the road: with three of them, place 7 takes the one at
            // index 1. There must be at least one, since their number is the divisor.
            piece.item->Init(&m_Milestones[place], place, m_Heights.at(place % m_Heights.size()));
        }
    }
}

void TrophyRoadView::UpdateBackgroundColor() {
    const float pieces = std::max(-scrollView->content->AnchoredPosition().x, 0.f) / itemWidth;
    const auto hold = static_cast<float>(colorDistanceShow), period = hold + static_cast<float>(colorDistanceSwitch);
    // One turn is a hold and a blend. With 6 and 2, a road scrolled by 15 pieces is in turn 1 at 7
    // of 8, so its share is (7 - 6) / 2 = 0.5, halfway from the second colour to the third. During
    // the hold the share would be negative and is clamped to 0.
    const auto turn = static_cast<size_t>(pieces / period);
    const float share = Clamp((std::fmod(pieces, period) - hold) / (period - hold), 0.f, 1.f);
    const BackgroundColor& from = backgroundColors.at(turn % backgroundColors.size());
    const BackgroundColor& to = backgroundColors.at((turn + 1) % backgroundColors.size());
    room->wall = Blend(from.wall, to.wall, share);
    room->rings = Blend(from.rings, to.rings, share);
    room->Repaint();
}
