/*
 * Fills one row of a list with its colour, picture, names, cells and buttons. GroupRowView::Show
 * picks the picture first, since that decides where the names begin, then places each cell in its
 * column and lets GroupCellView fill it. Some parts are only switched on or recoloured here and
 * never put back, which is why a row needs its reset before it shows another GroupRow.
 */
#include "game/groups/rows/group_row_view.h"

#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/groups/rows/group_buttons.h"
#include "game/library/packs/song_item.h"
#include "game/library/packs/song_row.h"
#include "game/library/shortened_text.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/bar_share.h"
#include "game/progression/song_badge_controller.h"
#include "game/ui/widgets/portrait_hat.h"

RECORD(GroupPictureLook, icon, color)
COMPONENT(GroupCellView, Component, words, code, tick, bar, fill, badge, colorWaiting, colorDone)
COMPONENT(GroupRowView, Component, colorItem, pictures, disc, icon, instrument, portrait, textName, textDetail, cells, buttons)

namespace {
constexpr float NameStart = 36, NameStartAfterPicture = 148;
constexpr float AboveBar = 22;  // how far a cell's words make way for its bar
}  // namespace

// Columns are measured leftwards from the right end, so the middle turns negative: 256.5 becomes
// an x of -256.5. The y stays as it was.
void GroupColumnPlaces::Put(RectTransform& rectangle, Place place) {
    rectangle.SetWidth(place.width);
    rectangle.SetAnchoredPosition({-place.middle, rectangle.AnchoredPosition().y});
}

void GroupCellView::Show(const GroupCell& cell) {
    const bool isCode = cell.look == GroupCell::ELook::Code, isDone = cell.look == GroupCell::ELook::Done;
    code->Owner().Parent()->SetActive(isCode);
    code->SetText(isCode ? cell.text : "");

    words->Owner().SetActive(!isCode && !cell.text.empty());
    words->SetText(cell.text);
    if (isDone) words->color = colorDone;
    if (cell.look == GroupCell::ELook::Waiting) words->color = colorWaiting;
    // A done cell shows its tick instead of the bar, even when it has a share, and its words move
    // up all the same.
    if (cell.share || isDone) words->Rectangle().SetAnchoredPosition({0, AboveBar});

    tick->SetActive(isDone);
    bar->SetActive(cell.share && !isDone);
    if (cell.share) SetBarShare(*fill, *cell.share);

    badge->Owner().SetActive(cell.medal.has_value());
    if (!cell.medal) return;
    badge->Init(BadgeTypeOf(cell.medal->difficulty), cell.medal->stars);
}

void GroupRowView::Show(const GroupRow& row, int index, const GroupColumnPlaces& columns) {
    // The colours take turns: with two of them, rows 0, 2 and 4 get the first. There must be at
    // least one, or the remainder would divide by zero.
    Get<Image>()->color = colorItem.at(index % colorItem.size());
    const float left = ShowPicture(row) ? NameStartAfterPicture : NameStart;
    ShowNames(row, left, columns.nameEnd);
    for (size_t column = 0; column < row.cells.size(); ++column) {
        // A row may have fewer cells than the page has columns but not more, as at throws for a
        // cell without a view or a place.
        GroupCellView& cell = *cells.at(column);
        cell.Owner().SetActive(true);
        GroupColumnPlaces::Put(RectTransform::Of(cell.Owner()), columns.cells.at(column));
        cell.Show(row.cells[column]);
    }
    buttons->Show(row.actions);
}

bool GroupRowView::ShowPicture(const GroupRow& row) {
    if (row.picture == "Student") {
        portrait->Get<PortraitHat>()->TryOn(EPlayerAccessoryHat::Invalid);  // or all would wear the hat of who is looking
        portrait->SetActive(true);
        return true;
    }
    const bool isSong = row.songId > 0;
    const SongPackFacts song = isSong ? SongDataManager::Instance()->GetSongPackFacts(row.songId) : SongPackFacts();
    // A song is looked up by the name of its genre, so the keys of pictures hold genres beside the
    // pages' own names. Without a match the row has no picture, and its names start at 36 instead
    // of 148.
    const auto look = pictures.find(isSong ? std::string(Enum::Name(song.genre)) : row.picture);
    if (look == pictures.end()) return false;

    disc->Owner().Parent()->SetActive(true);
    disc->color = look->second.color;
    icon->Owner().SetActive(!isSong);
    icon->SetSprite(look->second.icon);
    instrument->Owner().Parent()->Parent()->SetActive(isSong);
    if (isSong) SongRow::ShowLeadInstrument(*instrument, song);
    return true;
}

void GroupRowView::ShowNames(const GroupRow& row, float left, float right) {
    const bool hasDetail = !row.detail.empty();
    textDetail->Owner().SetActive(hasDetail);
    const Edges name = textName->Rectangle().Margins(), detail = textDetail->Rectangle().Margins();
    // Without a detail the bottom margin copies the top one, which centres the name's rectangle in
    // the height of the row.
    textName->Rectangle().SetMargins({left, right, name.top, hasDetail ? name.bottom : name.top});
    textDetail->Rectangle().SetMargins({left, right, detail.top, detail.bottom});
    SetShortenedText(*textName, row.name);
    SetShortenedText(*textDetail, row.detail);
}
