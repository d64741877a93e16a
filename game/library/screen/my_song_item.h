#pragma once

#include "game/library/screen/previewed_row.h"
#include "game/library/screen/song_actions.h"

class SongBadgeController;
class Text;

// What the library's rows share: their paper, and a name that takes the room which the buttons leave.
class LibraryRow : public PreviewedRow {
public:
    std::vector<Color> colorPaper;  // in turn
    Ref<Text> textName;
    Ref<Object> parentNames, parentButtons, parentButtonDelete;

protected:
    void Dress(const std::string& name, int index);  // once the buttons are chosen
};

// An own or a published song. Template: "library/my_song_row".
class MySongItem : public LibraryRow {
public:
    struct Place {
        int index = 0;
        bool isSharedSong = false;  // in the lists of all players
        bool isUnfolded = false;    // it shows its author
    };

    Ref<Text> textArtist;
    std::string templateArtist;
    Ref<PaperButton> buttonLikes;
    Asset<Sprite> iconLiked, iconNotLiked;
    Ref<Object> parentButtonPublish, parentButtonUnpublish, parentButtonAdminCustomSong, iconUnfold;
    Ref<SongBadgeController> badgeBesideButtons, badgeOnPicture;  // the second where the row is narrow
    Asset<Template> authorPanel;

    void Init(const UserSongData& song, Place place);
    const std::string& MySongId() const { return m_Song.id; }

    void OnButtonSelect() { SongActions::Instance()->OnMySongItemSelect(m_Song); }
    void OnButtonLike() { SongActions::Instance()->OnMySongItemLike(m_Song.id); }
    void OnButtonDelete() { SongActions::Instance()->OnMySongItemDelete(m_Song.id); }
    void OnButtonPublish() { SongActions::Instance()->OnMySongItemPublish(m_Song.id); }
    void OnButtonUnpublish() { SongActions::Instance()->OnMySongItemUnpublish(m_Song.id); }
    void OnButtonCustomSong();
    void OnPreview();
    void OnTogglePlayerStats();

private:
    void InitMaintenanceArea(const UserSongData& song);
    void ShowLikes(int likes, bool isLiked, bool isTappable);
    void SetSongBadge(const UserSongData& song);
    void ShowAuthor(const UserSongData& song, bool isUnfolded);

    ListedSong m_Song;
    Ref<Object> m_AuthorPanel;
};

// A template for the composer. Template: "library/template_row".
class SongTemplateItem : public LibraryRow {
public:
    void Init(const SongTemplateData& templateData, int index);
    const std::string& Name() const { return m_Name; }

    void OnButtonSelect();
    void OnButtonDelete();
    void OnPreview();

private:
    const SongTemplateData* TemplateData() const;  // none where a reconnection has just brought others

    std::string m_Name;
    ESongTemplateCategory m_Category = ESongTemplateCategory::MaxCount;
};
