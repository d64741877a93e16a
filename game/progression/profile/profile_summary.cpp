/*
 * Fills the summary with the player's level, completed songs, favourites and play times. Show
 * first has the ProfileManager bring its data up to date and then copies it into texts, bars and
 * icons, so the numbers stay as they were at that call until the next one. The level is read
 * straight from the save and the experience table. The two buttons lead to the sign-in of the
 * enclosing profile and to the trophy road.
 */
#include "game/progression/profile/profile_summary.h"

#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/presence.h"
#include "game/core/util/text_utils.h"
#include "game/economy/instruments/instrument_icons.h"
#include "game/progression/bar_share.h"
#include "game/progression/player_data_manager.h"
#include "game/progression/profile/profile_manager.h"
#include "game/progression/profile/profile_pop_up.h"
#include "game/progression/trophies/trophy_road_screen.h"

RECORD(ProfileSummary::Favorite, icon, placeholder, textName, textNotesPlayed)
RECORD(ProfileSummary::GenreLook, instrument, color)
COMPONENT(ProfileSummary, Component, textPlayerName, textPlayerLevel, textPlayerExperience, textCompletedSongsTotalValue,
          fillExperience, fillCompletedSongs, favoriteInstrument, favoriteGenre, genreDisc, genreLooks, textPlayTimeTotal,
          textPlayTimeSongs, textPlayTimeConcert, textPlayTimeComposer, textPlayTimePractice, templateCompletedSongs,
          templatePlayerExperienceText, templateNotePlays, OnSignIn, OnButtonPlayerLevel)

namespace {
// A whole of 0 or less gives a full bar and avoids the division by zero.
float Share(int part, int whole) { return whole > 0 ? static_cast<float>(part) / static_cast<float>(whole) : 1; }
}  // namespace

void ProfileSummary::Show(const std::string& playerName) {
    ProfileManager::Instance()->UpdatePlayerProfileScreenData();
    const ProfileScreenData& data = ProfileManager::Instance()->ScreenData();
    textPlayerName->SetText(playerName);
    UpdatePlayerLevel();

    const int songs = data.completedSongsTotalGold + data.completedSongsTotalSilver + data.completedSongsTotalBronze;
    textCompletedSongsTotalValue->SetText(
        TextUtils::SetParameters(templateCompletedSongs, {Join(songs), Join(data.completedSongsTotalMax)}));
    SetBarShare(*fillCompletedSongs, Share(songs, data.completedSongsTotalMax));

    const bool hasGenre = data.favoriteSongCategoryId != EWorldType::MaxCount;
    // The looks are indexed by world, so the template needs one for each, in the enum's order; a
    // missing one makes at throw. Without a favourite a default look stands in, and its disc is
    // hidden.
    const GenreLook genre = hasGenre ? genreLooks.at(static_cast<size_t>(data.favoriteSongCategoryId)) : GenreLook();
    genreDisc->Owner().SetActive(hasGenre);
    genreDisc->color = genre.color;
    // A genre is pictured by the instrument of its look, so both favourites can share
    // UpdateFavorite.
    UpdateFavorite(favoriteGenre, hasGenre ? Enum::Name(genre.instrument) : "", data.favoriteSongCategoryName,
                   data.favoriteSongCategoryNotes);
    UpdateFavorite(favoriteInstrument, data.favoriteInstrumentId, data.favoriteInstrumentName, data.favoriteInstrumentNotes);

    textPlayTimeTotal->SetText(data.playtimeTotal);
    textPlayTimeSongs->SetText(data.playtimeSongs);
    textPlayTimeConcert->SetText(data.playtimeConcert);
    textPlayTimeComposer->SetText(data.playtimeComposer);
    textPlayTimePractice->SetText(data.playtimePractice);
}

void ProfileSummary::UpdatePlayerLevel() {
    const PlayerDataManager& levels = *PlayerDataManager::Instance();
    const int level = SaveManager::Instance()->PlayerLevel(), exp = SaveManager::Instance()->PlayerExp();
    // Requirements are running totals, so the bar shows the part within the level: with 100 for
    // this level, 300 for the next and 150 reached, it is 50 / 200 = 0.25, while the text shows
    // 150 and 300. If the next requirement is 0, the text shows the experience twice and Share
    // gives a full bar.
    const int from = levels.GetRequiredExp(level), to = levels.GetRequiredExp(level + 1);
    textPlayerLevel->SetText(Join(level));
    textPlayerExperience->SetText(TextUtils::SetParameters(templatePlayerExperienceText, {Join(exp), Join(to > 0 ? to : exp)}));
    SetBarShare(*fillExperience, Share(exp - from, to - from));
}

void ProfileSummary::UpdateFavorite(const Favorite& favorite, std::string_view instrumentId, const std::string& name,
                                    int64_t notes) {
    favorite.icon->SetInstrument(instrumentId);
    // The placeholder appears just when the icon manager finds no icon for the id.
    favorite.placeholder->SetActive(!InstrumentShopIconManager::Instance()->Find(instrumentId));
    favorite.textName->SetText(name);
    favorite.textNotesPlayed->SetText(TextUtils::SetParameter(templateNotePlays, Join(notes)));
}

// The owner must sit below a ProfilePopUp, which is looked up among its parents, so the same
// summary works in either profile.
void ProfileSummary::OnSignIn() { Owner().GetInParents<ProfilePopUp>()->OnSignIn(); }

void ProfileSummary::OnButtonPlayerLevel() {
    // The trophy road stays shut while the age gate is showing.
    if (!IsAnyShowing<ParentAgeGate>()) TrophyRoadScreen::Instance()->Show();
}
