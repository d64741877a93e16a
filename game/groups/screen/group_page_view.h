#pragma once

#include "game/groups/rows/group_row_view.h"
#include "game/groups/screen/group_page.h"

class Button;
class GroupTopListsView;
class PaperTabs;
class ReusingList;

struct GroupOptionLook {
    std::string label;
    Asset<Sprite> picture;
    Color color = Color::White();
    int count = 1;  // of the picture, side by side
};

// One tab of the column on the left.
struct GroupTab {
    std::string name;  // of its object
    std::function<void()> onTap;
};

// The paper on which every page of the study groups stands. Template: "groups/page".
class GroupPageView : public Component {
public:
    enum class ESheet { List, Welcome, TaskKinds };

    std::map<std::string, GroupOptionLook> optionLooks;
    Ref<Text> textTitle, textWelcomeTitle, textWelcomeDescription, textEmpty, textEmptyCode, textHeadlineName,
        textHeadlineDescription;
    Ref<Object> sheetList, sheetWelcome, sheetTaskKinds, buttonRefresh;
    Ref<PaperTabs> tabs;
    Ref<RectTransform> toolbar, headline, columnTitles;
    std::vector<Ref<Button>> options;
    Ref<GroupButtons> tools, headlineButtons;
    Ref<ReusingList> list;
    Ref<GroupTopListsView> sideLists;
    Event<> onExit;

    void Show(GroupPage page, ESheet sheet = ESheet::List);  // from its top
    void Update(GroupPage page);                             // where it was scrolled to
    void Renew(const std::function<void()>& show);           // the same, by what shows the page
    void ShowTabs(std::vector<GroupTab> shown);              // in the order of their objects
    void ChooseTab(std::string_view name);                   // one that doesn't show changes nothing
    const GroupPage& Page() const { return m_Page; }
    int PageNumber() const { return m_PageNumber; }                           // changes with each Show
    int ListIndexOf(int row) const { return std::ssize(m_RowsAbove) + row; }  // of one of the page's rows
    float Position() const;                                                   // of the list: 1 at its top, 0 at its end
    void SetPosition(float position);

    void OnTab(int index);
    void OnOption(int index);
    void OnRefresh();
    void OnBack();
    void OnExit() { onExit.Raise(); }

protected:
    void OnCreate() override;

private:
    void FitToScreen();
    void ShowTitle();
    float ShowToolbar();  // these two answer the height that they take
    float ShowHeadline(float top);
    void PlaceColumns(float listWidth);
    void ShowColumnTitles(const Object& row) const;
    void ShowOption(Button& button, const GroupOption& option);
    void ShowRows();

    GroupPage m_Page;
    GroupColumnPlaces m_Columns;
    std::vector<GroupTab> m_Tabs;
    std::vector<int> m_RowsAbove;  // the templates of what stands over the page's rows, and scrolls with them
    int m_PageNumber = 0;
    bool m_IsRenewing = false;
};
