#pragma once

#include "engine/objects/component.h"

class GenreDisc;
class Image;
class Text;
struct UserProfileData;

// Unfolds below a published song: its author's level, favourite instrument and genre. Template: "library/author_panel".
class AuthorPanel : public Component {
public:
    Ref<Object> parentLoading, parentEmpty, parentContent;
    Ref<Text> textLevel, textInstrument, textGenre;
    Ref<Image> imageInstrument;
    Ref<GenreDisc> discGenre;

    Routine LoadPlayerSocialStats(std::string userId, std::string userName);

private:
    void Show(const UserProfileData& profile);
};
