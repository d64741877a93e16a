/*
 * Lays out a column from running sums and shows it with a pool of reused objects. Show computes
 * m_Tops, frees the pool and restores the scroll position. SetScrolled and the late frame run
 * ShowRowsInView, which frees rows that left the range and has ShowRow fill the gaps. m_Tops holds
 * one entry more than there are rows, which gives the content's height and lets a row's height be
 * read back as a difference.
 */
#include "game/ui/widgets/reusing_list.h"

#include "engine/interface/rect_transform.h"
#include "engine/interface/scroll_view.h"

COMPONENT(ReusingList, Component, templates, rowHeight, spacing, whileEmpty)

namespace {
constexpr float Overhang = 200;  // a row comes so far ahead of the view, since the list may move after it in the frame

RectTransform& ContentOf(const ReusingList& list) { return *list.Get<ScrollView>()->content; }
}  // namespace

void ReusingList::Show(Rows rows) {
    m_Rows = std::move(rows);
    m_Tops = {0};
    // Three rows of 144 with a spacing of 6 give the tops 0, 150, 300 and 450.
    for (int index = 0; index < m_Rows.count; ++index) {
        m_Tops.push_back(m_Tops.back() + (m_Rows.height ? m_Rows.height(index) : rowHeight) + spacing);
    }
    // With the whole pool spare, the rows in view are filled again from the new data, even where
    // their index is the same.
    for (Row& row : m_Made) row.index = -1;
    if (whileEmpty) whileEmpty->SetActive(m_Rows.count == 0);
    const float scrolled = Scrolled();
    ContentOf(*this).SetHeight(m_Tops.back());
    SetScrolled(scrolled);
}

void ReusingList::ScrollTo(int index) { SetScrolled(m_Tops.at(index)); }

float ReusingList::Scrolled() const { return ContentOf(*this).AnchoredPosition().y; }

void ReusingList::SetScrolled(float length) {
    RectTransform& content = ContentOf(*this);
    Get<ScrollView>()->Stop();
    content.SetAnchoredPosition(
        {content.AnchoredPosition().x, Clamp(length, 0.f, std::max(content.Height() - ViewHeight(), 0.f))});
    ShowRowsInView();
}

Object* ReusingList::RowAt(int index) const {
    const auto row = std::ranges::find(m_Made, index, &Row::index);
    return row == m_Made.end() ? nullptr : row->object.Get();
}

float ReusingList::ViewHeight() const { return RectTransform::LocalRectOf(Owner()).Height(); }

void ReusingList::ShowRowsInView() {
    const auto rowsAbove = [this](float length) {
        return static_cast<int>(std::ranges::upper_bound(m_Tops, length) - m_Tops.begin());
    };
    // With tops 150 apart, a scroll of 500 and a view of 600, three tops are at most 300, so first
    // is 2, and nine are at most 1300, so end is 9. The limit to the count is needed because
    // m_Tops has that extra entry.
    const int first = std::max(rowsAbove(Scrolled() - Overhang) - 1, 0);
    const int end = std::min(rowsAbove(Scrolled() + ViewHeight() + Overhang), static_cast<int>(m_Rows.count));
    // Rows that left are freed before new ones are shown, so the same pass can reuse them.
    for (Row& row : m_Made) {
        if (row.index < first || row.index >= end) row.index = -1;
    }
    for (int index = first; index < end; ++index) {
        if (!RowAt(index)) ShowRow(index);
    }
    for (const Row& row : m_Made) {
        if (row.index < 0) row.object->SetActive(false);
    }
}

void ReusingList::ShowRow(int index) {
    const int kind = m_Rows.kind ? m_Rows.kind(index) : 0;
    auto row = std::ranges::find_if(m_Made, [kind](const Row& made) { return made.index < 0 && made.kind == kind; });
    if (row == m_Made.end()) {
        row = m_Made.insert(row, {&Instantiate(*templates.at(kind), {.parent = &ContentOf(*this).Owner()}), kind});
    } else {
        row->object->SetActive(false);  // lets go of a finger
        ResetFromTemplate(*row->object, *templates.at(kind));
    }
    // Set before the fill, so that RowAt already finds this row from inside the callback.
    row->index = index;
    Object& object = *row->object;
    RectTransform& rectangle = RectTransform::Of(object);
    const float height = m_Tops[index + 1] - m_Tops[index] - spacing;
    rectangle.SetAnchor({{0, 1}, {1, 1}});
    // Both anchors lie on the content's top edge, so the bottom margin is negative: a row of 144
    // at 150 gets -294.
    rectangle.SetMargins({.top = m_Tops[index], .bottom = -m_Tops[index] - height});
    object.SetActive(true);
    m_Rows.fill(object, index);
}
