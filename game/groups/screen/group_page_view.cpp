/*
 * Lays out a GroupPage from top to bottom: title, toolbar, headline, column titles and a scrolling
 * list of rows. Show starts a page afresh, while Update fills the parts and hangs each below the
 * height taken so far. m_Page is what they share: taps find their actions in it, and a change of
 * the screen lays it out again. PlaceColumns has to run before the column titles and the rows,
 * which read their places from m_Columns. Renew shows a page again and restores how far it was
 * scrolled.
 */
#include "game/groups/screen/group_page_view.h"

#include "engine/data/scope_guard.h"
#include "engine/device/screen.h"
#include "engine/interface/button.h"
#include "engine/interface/event_system.h"
#include "engine/interface/image.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/text.h"
#include "game/groups/rows/group_buttons.h"
#include "game/groups/screen/group_top_lists_view.h"
#include "game/library/shortened_text.h"
#include "game/ui/styles/paper_button.h"
#include "game/ui/widgets/paper_page.h"
#include "game/ui/widgets/reusing_list.h"

RECORD(GroupOptionLook, label, picture, color, count)
COMPONENT(GroupPageView, Component, optionLooks, textTitle, textWelcomeTitle, textWelcomeDescription, textEmpty, textEmptyCode,
          textHeadlineName, textHeadlineDescription, sheetList, sheetWelcome, sheetTaskKinds, buttonRefresh, tabs, toolbar,
          headline, columnTitles, options, tools, headlineButtons, list, sideLists, OnTab, OnOption, OnRefresh, OnBack, OnExit)

namespace {
constexpr float Gap = 16;
constexpr float NarrowestBody = 1004;     // at 4:3
constexpr float MostColumnGrowth = 1.5f;  // on wider screens; the rest goes to the names
constexpr float BodyWithSideLists = 1420, SideListsRoom = 430;
constexpr float ShortestTitle = 240;
constexpr float BesideTitle = 490;  // for the ribbon's ends and the corner's button
constexpr float OptionWidth = 168, WideOptionWidth = 188, OptionPictureStep = 34;
constexpr float HeadlineSmall = 140, HeadlineBig = 230, SmallDescription = 60;
constexpr float HeadingHeight = 76, TopListsHeight = 420, BottomRoom = 20;

// ShowRows uses these values as indices into its heights, so both must keep the same order.
enum ERowTemplate { Strip, Heading, TopLists, ColumnTitles, EndRoom };

void HangAt(RectTransform& rectangle, float top) { rectangle.SetAnchoredPosition({rectangle.AnchoredPosition().x, -top}); }

// Cells are left out on purpose of the comparison, so a new result in a column doesn't make it
// another row. Actions are compared by their kind, since a std::function can't be compared with
// another.
bool IsSameRow(const GroupRow& one, const GroupRow& other) {
    return one.kind == other.kind && one.name == other.name && one.detail == other.detail &&
           std::ranges::equal(one.actions, other.actions, {}, &GroupAction::kind, &GroupAction::kind);
}

void Call(const std::function<void()> action) {  // a copy, since it may show another page
    if (action) action();
}
}  // namespace

void GroupPageView::OnCreate() { Screen::OnChanged().Add(this, &GroupPageView::FitToScreen); }

void GroupPageView::FitToScreen() {
    // Before the first Show there is nothing to lay out. Update takes its page by value, so m_Page
    // is copied before it is assigned to.
    if (m_PageNumber > 0) Update(m_Page);
}

void GroupPageView::Show(GroupPage page, ESheet sheet) {
    // A tap that is on its way still means the same row.
    if (m_IsRenewing && std::ranges::equal(m_Page.rows, page.rows, IsSameRow)) return Update(std::move(page));
    sheetList->SetActive(sheet == ESheet::List);
    sheetWelcome->SetActive(sheet == ESheet::Welcome);
    sheetTaskKinds->SetActive(sheet == ESheet::TaskKinds);
    // A renewal with the same rows has already gone to Update and keeps its number, so a changed
    // number means that the rows may be others.
    ++m_PageNumber;
    EventSystem::TurnPage();  // its rows are used again
    list->Show({});
    Update(std::move(page));
}

void GroupPageView::Update(GroupPage page) {
    // Stored even when the list's sheet is hidden, because OnOption, OnBack and OnRefresh look
    // here on the other sheets too.
    m_Page = std::move(page);
    ShowTitle();
    buttonRefresh->SetActive(static_cast<bool>(m_Page.onRefresh));
    if (!sheetList->IsActive()) return;

    const float width = RectTransform::Of(*sheetList).Width();
    // A sheet at least 1420 wide shows the top lists beside the rows and gives up 430 for them,
    // which leaves 990 at the least. On a narrower one they become the first row of the list,
    // provided that the page has rows.
    const bool hasSide = m_Page.topLists && width >= BodyWithSideLists;
    const float side = hasSide ? SideListsRoom : 0;
    sideLists->Owner().SetActive(hasSide);
    if (hasSide) sideLists->Show(*m_Page.topLists);

    float top = ShowToolbar();
    top += ShowHeadline(top);
    PlaceColumns(width - side);
    const bool beginsWithTopLists = m_Page.topLists && !hasSide && !m_Page.rows.empty();
    const bool hasTitles = !m_Page.nameTitle.empty() && !m_Page.rows.empty();
    // When the top lists open the list, the titles follow them as a row of their own and scroll
    // along. A fixed strip would then stand over the top lists instead of over the columns.
    columnTitles->Owner().SetActive(hasTitles && !beginsWithTopLists);
    if (columnTitles->Owner().IsActive()) {
        // The two margins differ by the strip's own height, so moving it down doesn't stretch it:
        // a top of 100 and a height of 40 give a bottom of -140.
        columnTitles->SetMargins({.right = side, .top = top, .bottom = -top - columnTitles->Height()});
        ShowColumnTitles(columnTitles->Owner());
        top += columnTitles->Height();
    }
    RectTransform::Of(list->Owner()).SetMargins({.right = side, .top = top});
    m_RowsAbove.clear();
    if (beginsWithTopLists) m_RowsAbove.push_back(TopLists);
    if (beginsWithTopLists && hasTitles) m_RowsAbove.push_back(ColumnTitles);
    ShowRows();
}

void GroupPageView::Renew(const std::function<void()>& show) {
    // While this flag is up, Show may go straight to Update. The scroll position has to be read
    // before show runs, since a full Show empties the list.
    const RaisedFlag renewing(m_IsRenewing);
    const float scrolled = list->Scrolled();
    show();
    list->SetScrolled(scrolled);
}

void GroupPageView::ShowTabs(std::vector<GroupTab> shown) {
    m_Tabs = std::move(shown);
    for (Object* tab : tabs->Owner().Children()) tab->SetActive(std::ranges::count(m_Tabs, tab->Name(), &GroupTab::name) > 0);
}

void GroupPageView::ChooseTab(std::string_view name) {
    const auto& all = tabs->Owner().Children();
    const auto tab = std::ranges::find(all, name, &Object::Name);
    if (tab != all.end() && (*tab)->IsActive()) tabs->Choose(static_cast<int>(tab - all.begin()));
}

float GroupPageView::Position() const { return list->Get<ScrollView>()->VerticalPosition(); }
void GroupPageView::SetPosition(float position) { list->Get<ScrollView>()->SetVerticalPosition(position); }

void GroupPageView::OnTab(int index) {
    // The index counts all tab objects, hidden ones included, while m_Tabs has only those of the
    // page in an order of its own. The name is what links the two.
    const auto tab = std::ranges::find(m_Tabs, tabs->Owner().Children().at(index)->Name(), &GroupTab::name);
    if (tab != m_Tabs.end()) Call(tab->onTap);
}

void GroupPageView::OnOption(int index) { Call(m_Page.options.at(index).onTap); }
void GroupPageView::OnRefresh() { Call(m_Page.onRefresh); }

void GroupPageView::OnBack() {
    if (!m_Page.onBack) return OnExit();
    Call(m_Page.onBack);
}

void GroupPageView::ShowTitle() {
    const float room = RectTransform::Of(*sheetList).Width() - BesideTitle;
    // The title first gets all the room, so that it is shortened only when it really doesn't fit,
    // and then shrinks to its words. On a sheet 1004 wide the room is 514, and the title ends up
    // between 240 and 514.
    textTitle->Rectangle().SetWidth(room);
    SetShortenedText(*textTitle, m_Page.title);
    textTitle->Rectangle().SetWidth(Clamp(std::ceil(textTitle->PreferredSize().x), ShortestTitle, room));
}

float GroupPageView::ShowToolbar() {
    const bool isShown = !m_Page.options.empty() || !m_Page.tools.empty();
    toolbar->Owner().SetActive(isShown);
    if (!isShown) return 0;

    const float width = m_Page.tools.empty() ? WideOptionWidth : OptionWidth;
    for (size_t index = 0; index < options.size(); ++index) {
        Object& button = options[index]->Owner();
        button.SetActive(index < m_Page.options.size());
        if (index >= m_Page.options.size()) continue;
        RectTransform::Of(button).SetWidth(width);
        // The x is the middle of a button, with gaps of 12: at a width of 188 the first two stand
        // at 94 and 294.
        RectTransform::Of(button).SetAnchoredPosition({width / 2 + static_cast<float>(index) * (width + Gap * 0.75f), 0});
        ShowOption(*options[index], m_Page.options[index]);
    }
    tools->Show(m_Page.tools);
    return toolbar->Height() + Gap;
}

void GroupPageView::ShowOption(Button& button, const GroupOption& option) {
    const GroupOptionLook& look = optionLooks.at(option.name);
    button.SetOn(!option.isChosen);
    button.Get<PaperButton>()->SetButtonStyle(option.isChosen ? EGuiButtonType::NoteLengthOn : EGuiButtonType::NoteLengthOff);
    button.Owner().DeepChild("Word")->Get<Text>()->SetText(look.label);
    int index = 0;
    for (Object* picture : button.Owner().DeepChild("Pictures")->Children()) {
        picture->SetActive(index < look.count);
        // Centres the pictures that show around 0: two stand at -17 and 17, three at -34, 0 and
        // 34. The index moves on inside this expression, so the check above has to come first.
        picture->SetLocalPositionXY(
            {OptionPictureStep * (static_cast<float>(index++) - static_cast<float>(look.count - 1) / 2), 0});
        picture->Get<Image>()->SetSprite(look.picture);
        picture->Get<Image>()->color = look.color;
    }
}

float GroupPageView::ShowHeadline(float top) {
    headline->Owner().SetActive(m_Page.headline.has_value());
    if (!m_Page.headline) return 0;

    headlineButtons->Show(m_Page.headline->actions);
    for (Text* text : {textHeadlineName.Get(), textHeadlineDescription.Get()}) {
        Edges margins = text->Rectangle().Margins();
        // Reckoned from the left margin and not from the old right one, so that repeated updates
        // don't add up. Two buttons of 112 with gaps of 16 keep 256 free beside the text.
        margins.right = margins.left + headlineButtons->WidthOf(m_Page.headline->actions);
        text->Rectangle().SetMargins(margins);
    }
    SetShortenedText(*textHeadlineName, m_Page.headline->name);
    Text& description = *textHeadlineDescription;
    std::string words = m_Page.headline->description;
    std::ranges::replace(words, '\n', ' ');  // a practice task lists each of its settings in a line
    description.SetText(words);
    // The height depends on the width, so this can be measured only after the margins above have
    // made way for the buttons.
    const bool isLong = description.PreferredSize(description.Rectangle().Width()).y > SmallDescription;
    headline->SetHeight(isLong ? HeadlineBig : HeadlineSmall);
    HangAt(*headline, top);
    return headline->Height() + Gap;
}

// The buttons of all rows get the same room, so that the columns stand straight.
void GroupPageView::PlaceColumns(float listWidth) {
    // Everything here is a distance from the right end. Rows without actions count as 0, so
    // buttonsEnd is at least one gap.
    float buttonsEnd = 0, end = Gap / 2;
    for (const GroupRow& row : m_Page.rows) buttonsEnd = std::max(buttonsEnd, tools->WidthOf(row.actions));
    buttonsEnd += Gap;

    // A list 1255 wide gives a growth of 1.25, and from 1506 on it stays at 1.5.
    const float growth = Clamp(listWidth / NarrowestBody, 1.f, MostColumnGrowth);
    m_Columns.cells.resize(m_Page.columns.size());
    // Goes from the last column to the first, since each begins where its right neighbour ends.
    for (size_t column = m_Page.columns.size(); column-- > 0;) {
        const bool isBehindButtons = m_Page.columns[column].isBehindButtons;
        const float width = m_Page.columns[column].width * (isBehindButtons ? 1 : growth);
        // The first column that isn't behind the buttons jumps past them, or past the columns
        // behind them if those reach further. With one button of 112, buttonsEnd is 112 + 16 + 16
        // = 144, so a column of 180 at a growth of 1.25 has its middle at 144 + 112.5 = 256.5 and
        // ends at 369.
        if (!isBehindButtons) end = std::max(end, buttonsEnd);
        m_Columns.cells[column] = {.middle = end + width / 2, .width = width - Gap};
        end += width;
    }
    // Without columns, or with all of them behind the buttons, the names still have to stop before
    // the buttons.
    m_Columns.nameEnd = std::max(end, buttonsEnd);
}

void GroupPageView::ShowColumnTitles(const Object& row) const {
    const auto& titles = row.Children();
    titles.front()->Get<Text>()->SetText(m_Page.nameTitle);
    // The first child is the title of the names, so the title of a column is one child further on.
    // Children beyond the page's columns are hidden and have no place to read.
    for (size_t column = 0; column + 1 < titles.size(); ++column) {
        Text& title = *titles[column + 1]->Get<Text>();
        title.Owner().SetActive(column < m_Page.columns.size() && !m_Page.columns[column].title.empty());
        if (column >= m_Page.columns.size()) continue;
        title.SetText(m_Page.columns[column].title);
        GroupColumnPlaces::Put(title.Rectangle(), m_Columns.cells[column]);
    }
}

void GroupPageView::ShowRows() {
    const auto rowCount = static_cast<int>(m_Page.rows.size()), above = static_cast<int>(m_RowsAbove.size());
    // The list holds the rows above, then the page's rows, then one piece of empty room. With 2
    // above and 5 rows that makes 8: indices 0 and 1, 2 to 6, and 7.
    const auto kind = [=, this](int index) -> int {
        if (index < above) return m_RowsAbove[index];
        if (index == above + rowCount) return EndRoom;
        return m_Page.rows[index - above].kind == GroupRow::EKind::Heading ? Heading : Strip;
    };
    const auto fill = [=, this](Object& object, int index) {
        // Counted from the page's first row, so that the colours take turns in the same way
        // whatever stands above.
        const int row = index - above;
        if (kind(index) == Strip) object.Get<GroupRowView>()->Show(m_Page.rows[row], row, m_Columns);
        if (kind(index) == Heading) object.Child("Name")->Get<Text>()->SetText(m_Page.rows[row].name);
        if (kind(index) == TopLists) object.Get<GroupTopListsView>()->Show(*m_Page.topLists);
        if (kind(index) == ColumnTitles) ShowColumnTitles(object);
    };
    const std::array heights{list->rowHeight, HeadingHeight, TopListsHeight, columnTitles->Height(), BottomRoom};
    list->Show({.count = above + rowCount + 1, .fill = fill, .kind = kind, .height = [=](int index) {
                    return heights.at(kind(index));
                }});

    RectTransform& empty = RectTransform::Of(*textEmpty->Owner().Parent());
    empty.Owner().SetActive(rowCount == 0);
    empty.SetMargins({.top = above > 0 ? TopListsHeight : 0});
    textEmpty->SetText(m_Page.whileEmpty);
    // The code takes the place of the bird, so only one of them shows on an empty page.
    const bool hasCode = !m_Page.codeWhileEmpty.empty();
    empty.Owner().Child("Bird")->SetActive(!hasCode);
    textEmptyCode->Owner().Parent()->SetActive(hasCode);
    textEmptyCode->SetText(m_Page.codeWhileEmpty);
}
