/*
 * Declares the component behind a profile page: the texts, bars and icons it fills, and the text
 * templates it fills them with. Show takes a player's name, while OnSignIn and OnButtonPlayerLevel
 * are entry points for events.
 */
#pragma once

#include "engine/objects/component.h"
#include "game/types/instrument_type.h"
#include "game/types/music_types.h"

class Image;
class ItemSpriteInstrument;
class RectTransform;
class Text;

// The first page of a profile: the player, level and songs, favourites and play times. Template: "progress/profile_summary".
class ProfileSummary : public Component {
public:
    struct Favorite {
        Ref<ItemSpriteInstrument> icon;
        Ref<Object> placeholder;  // while there is none
        Ref<Text> textName, textNotesPlayed;
    };
    // Pairs an instrument with a colour for one world; an entry that sets no instrument keeps Max.
    struct GenreLook {
        EInstrumentType instrument = EInstrumentType::Max;
        Color color;
    };

    Ref<Text> textPlayerName, textPlayerLevel, textPlayerExperience, textCompletedSongsTotalValue;
    Ref<RectTransform> fillExperience, fillCompletedSongs;
    Favorite favoriteInstrument, favoriteGenre;
    Ref<Image> genreDisc;
    std::vector<GenreLook> genreLooks;  // by world
    Ref<Text> textPlayTimeTotal, textPlayTimeSongs, textPlayTimeConcert, textPlayTimeComposer, textPlayTimePractice;
    std::string templateCompletedSongs, templatePlayerExperienceText, templateNotePlays;

    void Show(const std::string& playerName);
    void OnSignIn();
    void OnButtonPlayerLevel();

private:
    void UpdatePlayerLevel();
    // Takes the Favorite to fill as a parameter, so the same code can serve the instrument and the
    // genre.
    void UpdateFavorite(const Favorite& favorite, std::string_view instrumentId, const std::string& name, int64_t notes);
};
