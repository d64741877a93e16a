/*
 * Fills two wells with a group's top songs and themes and places them by the shape of the room
 * they have. Show can be called again with other lists: entries are added or destroyed until their
 * number fits, and those that remain get new contents.
 */
#include "game/groups/screen/group_top_lists_view.h"

#include "engine/interface/image.h"
#include "engine/interface/layout.h"
#include "engine/interface/text.h"
#include "game/groups/rows/row_texts.h"
#include "game/library/shortened_text.h"
#include "game/progression/bar_share.h"

COMPONENT(GroupTopListsView, Component, songs, themes, songEntry, themeEntry, themeIcons)

namespace {
// Each well keeps this far from the middle, so the gap between them is 20.
constexpr float HalfGap = 10;

// Leaves as many entries in the well as its list has.
const std::vector<Object*>& MakeEntries(const RectTransform& well, const Template& entry, size_t count) {
    // Both wells need children named Empty and Entries, which are used here without a test.
    well.Owner().Child("Empty")->SetActive(count == 0);
    Object& entries = *well.Owner().Child("Entries");
    while (entries.Children().size() > count) entries.Children().back()->Destroy();
    while (entries.Children().size() < count) Instantiate(entry, {.parent = &entries});
    Layout::Update();
    return entries.Children();
}

Text& TextOf(const Object& entry, std::string_view name) { return *entry.Child(name)->Get<Text>(); }
}  // namespace

void GroupTopListsView::Show(const GroupTopLists& lists) {
    const Vector2 size = RectTransform::Of(Owner()).Size();
    // A square counts as upright, with the songs above the themes.
    const bool isRow = size.x > size.y;
    songs->SetAnchor(isRow ? Anchors{{0, 0}, {0.5f, 1}} : Anchors{{0, 0.5f}, {1, 1}});
    themes->SetAnchor(isRow ? Anchors{{0.5f, 0}, {1, 1}} : Anchors{{0, 0}, {1, 0.5f}});
    songs->SetMargins(isRow ? Edges{.right = HalfGap} : Edges{.bottom = HalfGap});
    themes->SetMargins(isRow ? Edges{.left = HalfGap} : Edges{.top = HalfGap});

    size_t rank = 0;
    for (const Object* entry : MakeEntries(*songs, *songEntry, lists.songs.size())) {
        SetShortenedText(TextOf(*entry, "Name"), lists.songs.at(rank).name);
        // The name was read at index 0 before this raises the rank, so the first entry shows 1.
        TextOf(*entry, "Rank").SetText(Join(++rank));
    }
    rank = 0;
    for (const Object* entry : MakeEntries(*themes, *themeEntry, lists.themes.size())) {
        const GroupTopLists::Entry& theme = lists.themes.at(rank++);
        // The picture is the name of the theme's enum value. at() throws if themeIcons has no
        // sprite under it.
        entry->Child("Icon")->Get<Image>()->SetSprite(themeIcons.at(theme.picture));
        TextOf(*entry, "Name").SetText(theme.name);
        TextOf(*entry, "Count").SetText(Join(theme.count));
        // The list comes sorted by count, so the first theme sets the full bar: counts of 8, 4 and
        // 2 fill the whole, a half and a quarter.
        SetBarShare(RectTransform::Of(*entry->DeepChild("Fill")), RowTexts::Share(theme.count, lists.themes.front().count));
    }
}
