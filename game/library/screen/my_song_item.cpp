/*
 * Fills the library's rows, for songs of the player or of others and for the composer's templates.
 * Init picks the buttons from ownership, connection, likes and developer rights, and Dress then
 * fits the name into the width they leave. A row keeps an id, or a name and category, and not the
 * data itself. Taps pass these on or look the data up again, so a list that was replaced meanwhile
 * does no harm beyond a tap without effect.
 */
#include "game/library/screen/my_song_item.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/interface/layout_group.h"
#include "engine/interface/text.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/text_utils.h"
#include "game/library/screen/author_panel.h"
#include "game/library/screen/export_custom_song_pack_pop_up.h"
#include "game/library/screen/genre_disc.h"
#include "game/library/screen/library_screen.h"
#include "game/library/screen/songs_page.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/shared/server_song_template_manager.h"
#include "game/library/shortened_text.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/progression/song_badge_controller.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(LibraryRow, PreviewedRow, colorPaper, textName, parentNames, parentButtons, parentButtonDelete)
COMPONENT(MySongItem, LibraryRow, textArtist, templateArtist, buttonLikes, iconLiked, iconNotLiked, parentButtonPublish,
          parentButtonUnpublish, parentButtonAdminCustomSong, iconUnfold, badgeBesideButtons, badgeOnPicture, authorPanel,
          OnButtonSelect, OnButtonLike, OnButtonDelete, OnButtonPublish, OnButtonUnpublish, OnButtonCustomSong, OnPreview,
          OnTogglePlayerStats)
COMPONENT(SongTemplateItem, LibraryRow, OnButtonSelect, OnButtonDelete, OnPreview)

namespace {
constexpr float ButtonsMargin = 36;  // beside the buttons, on both sides together
constexpr float NarrowRow = 1200;
constexpr int MostLikesShown = 9999;

bool IsDeveloper() { return SaveManager::Instance()->IsDeveloperCustomSongsEnabled(); }
}  // namespace

// ---- All rows

void LibraryRow::Dress(const std::string& name, int index) {
    // Papers repeat down the list: with three colours, row 4 takes colour 1. There must be at
    // least one colour, as the remainder of a division by zero is undefined.
    Get<Image>()->color = colorPaper.at(index % colorPaper.size());
    RectTransform& names = RectTransform::Of(*parentNames);
    Edges margins = names.Margins();
    // Buttons needing 300 units give a right margin of 336. The name is shortened after that,
    // because the margin decides how much of it fits.
    margins.right = parentButtons->Get<LayoutGroup>()->NeededSize().x + ButtonsMargin;
    names.SetMargins(margins);
    SetShortenedText(*textName, name);
}

// ---- A song

void MySongItem::Init(const UserSongData& song, Place place) {
    // Comes first, since the buttons and the author's part read isShared from it.
    m_Song = {song.uniqueId, place.isSharedSong};
    disc->Show(song.Genre());
    InitMaintenanceArea(song);
    SetSongBadge(song);
    // Must follow InitMaintenanceArea, which switches the buttons on and off that Dress measures.
    Dress(song.songName, place.index);
    textArtist->Owner().SetActive(!song.userName.empty());
    SetShortenedText(*textArtist, TextUtils::SetParameter(templateArtist, song.userName));
    ShowAuthor(song, place.isUnfolded);
    FollowPreview(PreviewKey::MySong(song.uniqueId));
}

void MySongItem::InitMaintenanceArea(const UserSongData& song) {
    const ServerPublishedSongsManager& published = *ServerPublishedSongsManager::Instance();
    const bool isOwn = UserSongManager::Instance()->IsMySongId(song.uniqueId);
    const bool isOnline = ServerManager::Instance()->IsValidConnection();
    const bool isSharing = isOnline && !SaveManager::Instance()->IsDisablePublishedSongs();
    // A negative count stands for a song that isn't published. A shared row carries its own count;
    // the player's row asks the published songs by id. While sharing is possible, -1 brings the
    // publish button and 0 or more the likes, so never both.
    const int likes = m_Song.isShared ? song.Likes() : published.GetSongLikesWithId(song.uniqueId);

    parentButtonPublish->SetActive(isSharing && likes < 0);
    // Taking a song back is offered in the shared lists, to its owner alone.
    parentButtonUnpublish->SetActive(isSharing && m_Song.isShared && isOwn);
    // Deleting belongs to the player's own list, and needs a connection.
    parentButtonDelete->SetActive(isOnline && !m_Song.isShared);
    parentButtonAdminCustomSong->SetActive(!m_Song.isShared && IsDeveloper());
    buttonLikes->Owner().SetActive(isSharing && likes >= 0);
    // Nobody can like an own song: it counts as not liked, and its button shows the number without
    // reacting.
    ShowLikes(likes, !isOwn && published.IsPublishedSongLiked(song.uniqueId), !isOwn);
}

void MySongItem::ShowLikes(int likes, bool isLiked, bool isTappable) {
    buttonLikes->Get<Button>()->SetInteractable(isTappable);
    buttonLikes->SetButtonStyle(isLiked ? EGuiButtonType::Action : EGuiButtonType::OutlineWhite, true);
    // A button that can't be tapped bears the liked icon too, though in the outline style; the
    // other icon is left for songs that the player may still like.
    buttonLikes->SetIcon(isLiked || !isTappable ? iconLiked : iconNotLiked);
    // 9999 is written in full, 10000 becomes "9999+", which keeps the label to five characters.
    buttonLikes->SetLabel(likes > MostLikesShown ? Join(MostLikesShown, "+") : Join(likes));
}

void MySongItem::SetSongBadge(const UserSongData& song) {
    const bool wasPlayed = song.MapLevelCount() > 0 && SaveManager::Instance()->IsMyNewSongPurchased(song.uniqueId);
    // Without levels, or before the song has been purchased, the row gets no badge.
    if (!wasPlayed) return;
    const int stars = SongDataManager::GetMySongMedalStarsWithId(song.uniqueId, song.MapLevelCount());
    // A row of 1199 units puts the badge on the picture, one of 1200 beside the buttons.
    SongBadgeController& badge = RectTransform::Of(Owner()).Width() < NarrowRow ? *badgeOnPicture : *badgeBesideButtons;
    badge.Owner().Parent()->SetActive(true);
    badge.Init(song.Difficulty(), stars);
}

void MySongItem::ShowAuthor(const UserSongData& song, bool isUnfolded) {
    // Unfolding is for shared songs; on other rows the name isn't a button and the arrow is
    // hidden.
    parentNames->Get<Button>()->SetOn(m_Song.isShared);
    iconUnfold->SetActive(m_Song.isShared);
    iconUnfold->SetLocalAngle(isUnfolded ? 180 : 0);
    // A second Init on the same row replaces the panel instead of stacking another on top.
    if (m_AuthorPanel) m_AuthorPanel->Destroy();
    if (!isUnfolded) return;
    m_AuthorPanel = &Instantiate(*authorPanel, {.parent = &Owner()});
    m_AuthorPanel->Get<AuthorPanel>()->LoadPlayerSocialStats(song.userId, song.userName);
}

// Passes a copy of the id, which stays valid even if the page rebuilds its rows, this one
// included, during the call.
void MySongItem::OnTogglePlayerStats() { SongsPage::Instance()->OnTogglePlayerStats(std::string(m_Song.id)); }

void MySongItem::OnPreview() {
    const UserSongData* song = m_Song.Data();
    // The song may have left its list since the row was filled.
    if (!song) return;
    SoundManager::Instance()->SetDefaultSequencerVolumes();
    LibraryScreen::Instance()->OnPreviewMySong(*song);
}

void MySongItem::OnButtonCustomSong() {
    // Show tells whether the lost connection's pop-up came up; if it did, the export stays closed.
    if (!LostWifiPopUp::Instance()->Show(nullptr, true)) ExportCustomSongPackPopUp::Instance()->ShowPopUp(m_Song.id);
}

// ---- A template

void SongTemplateItem::Init(const SongTemplateData& templateData, int index) {
    m_Name = templateData.name;
    m_Category = templateData.category;
    // Needs at least one track. The first one stands for the whole template: its instrument is
    // pictured, and it picks the world whose colour the disc takes.
    const std::string& instrument = templateData.songTracksData.front().instrumentName;
    disc->Show(InstrumentManager::GetWorldTypeFromInstruments(std::vector{instrument}), instrument);
    // Set before Dress, which measures the buttons. Templates are shared by all players, so
    // deleting one is left to developers.
    parentButtonDelete->SetActive(IsDeveloper());
    Dress(m_Name, index);
    FollowPreview(PreviewKey::SongTemplate(templateData.serverPath));
}

const SongTemplateData* SongTemplateItem::TemplateData() const {
    // Looked up at each use by name and category, because a pointer kept from Init could outlast
    // the list it points into.
    return ServerSongTemplateManager::Instance()->GetTemplateData(m_Name, m_Category);
}

void SongTemplateItem::OnButtonSelect() {
    if (const auto* found = TemplateData()) SongActions::Instance()->OnSongTemplateItemSelect(*found);
}

void SongTemplateItem::OnButtonDelete() {
    if (const auto* found = TemplateData()) SongActions::Instance()->OnSongTemplateItemDelete(*found);
}

void SongTemplateItem::OnPreview() {
    const SongTemplateData* found = TemplateData();
    if (!found) return;
    // Restores the sequencer's volumes before the preview starts, and not at all when the template
    // is gone.
    SoundManager::Instance()->SetDefaultSequencerVolumes();
    LibraryScreen::Instance()->OnPreviewSongTemplate(*found);
}
