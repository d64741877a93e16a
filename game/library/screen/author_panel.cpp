/*
 * Finds an author's profile in up to three steps and shows it. LoadPlayerSocialStats asks the
 * profile manager again after each wait and skips the remaining steps once the profile is known.
 * At the end the loading sign gives way to the content or to the empty notice.
 */
#include "game/library/screen/author_panel.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/backend/account/server_player_social_stats_manager.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/library/screen/genre_disc.h"
#include "game/library/shared/server_published_songs_manager.h"

COMPONENT(AuthorPanel, Component, parentLoading, parentEmpty, parentContent, textLevel, textInstrument, textGenre,
          imageInstrument, discGenre)

// By the author's id where there is one to be found, else by the name.
Routine AuthorPanel::LoadPlayerSocialStats(std::string userId, std::string userName) {
    ServerPlayerSocialStatsManager& profiles = *ServerPlayerSocialStatsManager::Instance();
    // A level below 0 stands for a profile that is not known. The lambda refers to userId, so it
    // also uses an id found further down.
    const auto isKnown = [&] { return profiles.GetUserProfileData(userId, userName).playerLevel >= 0; };
    // A request already under way may bring this very profile.
    if (!isKnown()) co_await profiles.WhileOccupiedOrBusy();
    if (!isKnown() && userId.empty()) {
        profiles.GetPlayerIdentificationId(userName);
        co_await profiles.WhileOccupiedOrBusy();
        const auto ofOtherSong = ServerPublishedSongsManager::Instance()->GetUserIdWithArtistName(userName);
        // The server's answer comes first, then the id known from a published song; with neither,
        // the load by id is skipped.
        userId = profiles.TempServerValue().value_or(ofOtherSong.value_or(""));
    }
    if (!isKnown() && !userId.empty()) {
        profiles.LoadPlayerSocialDataFromUsersDatabase(userId);
        co_await profiles.WhileOccupiedOrBusy();
    }
    if (!isKnown()) {
        profiles.LoadPlayerSocialDataFromSocialStatsDatabase(userName);
        co_await profiles.WhileOccupiedOrBusy();
    }
    parentLoading->SetActive(false);
    parentEmpty->SetActive(!isKnown());
    if (isKnown()) Show(profiles.GetUserProfileData(userId, userName));
}

void AuthorPanel::Show(const UserProfileData& profile) {
    parentContent->SetActive(true);
    textLevel->SetText(Join(profile.playerLevel));
    const Asset<Sprite> instrument = ShopItemUtils::GetInstrumentSprite(profile.instrumentId);
    // The parent is switched, so that the whole row goes when there is no sprite.
    textInstrument->Owner().Parent()->SetActive(static_cast<bool>(instrument));
    imageInstrument->SetSprite(instrument);
    textInstrument->SetText(profile.instrumentName);
    textGenre->Owner().Parent()->SetActive(!profile.genreName.empty());
    discGenre->Show(profile.genreType);
    textGenre->SetText(profile.genreName);
}
