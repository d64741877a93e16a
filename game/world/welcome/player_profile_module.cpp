/*
 * Runs the form in which a player enters a name and an age, both on the welcome scene and on the
 * profile screen. ShowContent fills it with what is known, and every change decides anew whether
 * the save button can be pressed. Saving is a routine: the name is checked and, with a connection,
 * registered; only then are name and age stored and announced. The error mark on the name field
 * carries the result of the check, so whatever sets or clears it also decides whether a profile is
 * saved. Most buttons do nothing while a save runs.
 */
#include "game/world/welcome/player_profile_module.h"

#include "engine/data/unicode.h"
#include "engine/interface/button.h"
#include "engine/interface/input_field.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/age_gate_pop_up.h"
#include "game/backend/account/facebook_manager.h"
#include "game/backend/account/player_names.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/backend/account/player_sign_in_module.h"
#include "game/backend/account/privacy_consent_pop_up.h"
#include "game/backend/account/server_player_social_stats_manager.h"
#include "game/backend/connection/server_connector_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/library/screen/library_screen.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/ui/styles/paper_button.h"
#include "game/world/welcome/player_profile_screen.h"

COMPONENT(PlayerProfileModule, Component, parentContent, playerAgeInfo, inputPlayerProfileName, playerNameLengthMin,
          parentPlayerProfileAge, buttonPlayerProfileAge, templateNamePlaceholder, templateNameInfo, templateNoAge,
          templateWarningDuplicateName, templateWarningBannedWord, templateWarningNoAnswer, buttonProfileSave,
          parentButtonAlreadyMember, parentButtonSkip, parentButtonExit, OnPlayerProfileInputChange, OnClickPlayerProfileAge,
          OnButtonPlayerAgeInfo, OnPlayerProfileSave, OnButtonSkip, OnButtonAlreadyMember)

namespace {
SaveManager& Save() { return *SaveManager::Instance(); }
bool IsConnected() { return ServerManager::Instance()->IsValidConnection(); }
// The limit itself counts as full age: with a limit of 16, 15 is below it and 16 is not.
bool IsFullAge(int age) { return age >= Tuner::Instance()->ParentAgeLimit(); }

void SavePlayerName(const std::string& name) {
    Save().SavePlayerSocialName(name);
    Save().SavePlayerName(name);
    Save().SavePlayerNameGiven(true);
}

// The gate, the age and the mark for consent change together, so that they can't contradict each
// other.
void SavePlayerAge(int age) {
    Save().SetAgeGateEnabled(false);
    Save().SetPlayerAge(age);
    PrivacyConsentPopUp::SetPlayerFullAge(IsFullAge(age));
}
}  // namespace

// ---- What it shows

void PlayerProfileModule::ShowContent(bool enable) {
    parentContent->SetActive(enable);
    // Without an old name, CheckAndRegister takes any name as new and checks it in full.
    if (!enable) return m_OldPlayerName.reset();
    const bool isWelcome = SceneLauncher::IsWelcome();
    HideWarning();
    SetProfileCreationDefaultValues();
    parentPlayerProfileAge->SetActive(!Save().IsStudyModeEnabled());
    parentButtonAlreadyMember->SetActive(!isWelcome && PlayerSignInManager::Instance()->IsShowButtonAlreadyMember());
    parentButtonSkip->SetActive(isWelcome);
    if (parentButtonExit) parentButtonExit->SetActive(!isWelcome);
    m_ProfileSaveSuccess = false;
}

void PlayerProfileModule::SetProfileCreationDefaultValues() {
    const std::string name = UserSongManager::Instance()->FindPlayerArtistName();
    const bool isDefault = name.find(Tuner::Instance()->playerUserNameDefault) != name.npos;
    const std::string typed = ServerManager::Instance()->UserName();
    // A name that contains the default one was never chosen. With a default of "Guest" and an
    // artist name of "Guest 12", the server's user name is proposed instead. If that is empty too,
    // the welcome scene shows an empty field, and elsewhere "Guest 12" stays.
    const bool isProposed = isDefault && (SceneLauncher::IsWelcome() || !typed.empty());
    // No event is raised here; SetAge below brings the save button up to date, once the name is in
    // place.
    inputPlayerProfileName->field->SetTextWithoutEvent(isProposed ? typed : name);
    SetAge(0);
}

void PlayerProfileModule::SetAge(int age) {
    m_Age = age;
    // Asks Age() rather than the argument, so that 0 clears the choice but still shows an age that
    // is saved.
    buttonPlayerProfileAge->SetLabel(Age() == 0 ? templateNoAge : std::to_string(Age()));
    OnPlayerProfileInputChange();
}

// What isn't chosen here stays as it is by now: a parent may have withdrawn it on another device.
int PlayerProfileModule::Age() const { return m_Age == 0 ? Save().PlayerAge() : m_Age; }

void PlayerProfileModule::HideWarning() {
    inputPlayerProfileName->SetTexts(templateNamePlaceholder, templateNameInfo);
    inputPlayerProfileName->EnableError(false);
}

// The warning takes the place of the usual hint below the name. The mark stays until HideWarning,
// even though typing can free the save button before that.
void PlayerProfileModule::Warn(const std::string& warning) {
    inputPlayerProfileName->SetTexts(templateNamePlaceholder, warning);
    inputPlayerProfileName->EnableError(true);
    buttonProfileSave->SetInteractable(warning == templateWarningNoAnswer);  // the name itself may be fine then
}

// ---- Its buttons

void PlayerProfileModule::OnPlayerProfileInputChange() {
    const bool hasName = inputPlayerProfileName->Length() >= playerNameLengthMin;
    // Study mode hides the age, so there the name alone is enough.
    buttonProfileSave->SetInteractable(hasName && (Age() != 0 || Save().IsStudyModeEnabled()));
}

void PlayerProfileModule::OnClickPlayerProfileAge() {
    // The routine is kept in m_Asking, which holds off a second picker, and also saving and
    // skipping, while one is open.
    if (!m_Asking.IsRunning() && !IsSavingProfile() && !m_ProfileSaveSuccess) m_Asking = AskForAge();
}

Routine PlayerProfileModule::AskForAge() {
    AgeGatePopUp& picker = *AgeGatePopUp::Instance();
    picker.ResetItems(Age() == 0 ? "" : std::to_string(Age()));
    picker.ShowPopUp(true);
    while (picker.IsShowing()) co_await ServiceStep();
    // A picker that was closed without an answer leaves the age as it was.
    if (picker.IsAgeSubmitted()) SetAge(picker.UserAge());
}

void PlayerProfileModule::OnButtonPlayerAgeInfo() { playerAgeInfo->OnButtonShow(); }

void PlayerProfileModule::OnPlayerProfileSave() {
    if (IsSavingProfile() || m_Asking.IsRunning()) return;
    m_ProfileSaveSuccess = false;
    // A phone's keyboard puts a blank behind a word that it completes.
    const std::string name(Unicode::Trim(inputPlayerProfileName->GetText()));
    m_Saving = SavePlayerProfile(name, Age());  // in study groups, which don't ask for it, the one that is known
}

void PlayerProfileModule::OnButtonSkip() {
    if (IsSavingProfile() || m_Asking.IsRunning()) return;
    AnalyticsManager::Instance()->SendButtonEvent(EButtonType::PlayerProfileSkip);
    // Skipping counts as done although nothing is stored. Outside the welcome scene the screen
    // must also be closed from here.
    m_ProfileSaveSuccess = true;
    if (!SceneLauncher::IsWelcome()) PlayerProfileScreen::Instance()->Exit();
}

void PlayerProfileModule::OnButtonAlreadyMember() {
    if (SceneLauncher::IsHub() && !IsSavingProfile()) PlayerProfileScreen::Instance()->OnButtonAlreadyMember();
}

// ---- Saving

Routine PlayerProfileModule::SavePlayerProfile(std::string name, int age) {
    // Lives as long as the routine, so the overlay covers the whole save, whichever way it ends.
    const Shown<ServerConnectorPopUp> overlay;
    // Clears the mark of an earlier try; otherwise the check below would still find it and refuse
    // a good name.
    HideWarning();
    co_await CheckAndRegister(name);
    if (!inputPlayerProfileName->IsError()) {
        SavePlayerName(name);
        SavePlayerAge(age);
        co_await AnnounceName(name);
        AnalyticsManager::Instance()->SendUserAgeEvent(age);
        if (Tuner::Instance()->enableFacebook && IsFullAge(age)) FacebookManager::Instance()->Activate();
        // Comes last, so that success is reported only after the name has been announced.
        m_ProfileSaveSuccess = true;
    }
}

// The save button counts blanks too, which are cut off afterwards.
bool PlayerProfileModule::IsUsable(const std::string& name) const {
    // The length is taken after the trim: with a minimum of 3, "Al" and a blank is enough for the
    // button but is refused here.
    return Unicode::Length(name) >= playerNameLengthMin && PlayerNames::IsFitToShow(name);
}

Routine PlayerProfileModule::CheckAndRegister(std::string name) {
    const bool isNew = name != m_OldPlayerName;
    // A default name is refused even if it is the old one. The other checks are for new names
    // only, so a player can keep an old name that wouldn't pass them today.
    if (PlayerNames::HoldsDefaultName(name) || (isNew && !IsUsable(name))) co_return Warn(templateWarningBannedWord);
    // Offline, the routine ends without a warning, and the name is stored on the device without
    // being registered.
    if (!IsConnected()) co_return;
    if (!isNew) {
        ServerPlayerSocialStatsManager& names = *ServerPlayerSocialStatsManager::Instance();
        // The first wait lets other work of the manager finish before the name is handed over, the
        // second lasts until this save is through.
        co_await names.WhileOccupiedOrBusy();
        names.SavePlayerName(name);
        co_await names.WhileOccupiedOrBusy();
        co_return;
    }
    PlayerNames::ERegistration result{};
    co_await PlayerNames::Register(name, &result);
    // Any result other than these two leaves the field unmarked, which SavePlayerProfile takes as
    // success.
    if (result == PlayerNames::ERegistration::Taken) Warn(templateWarningDuplicateName);
    if (result == PlayerNames::ERegistration::NoAnswer) Warn(templateWarningNoAnswer);
}

Routine PlayerProfileModule::AnnounceName(std::string name) {
    if (IsConnected()) co_await PlayerNames::Announce();
    AnalyticsManager::Instance()->SendPlayerNameCreatedEvent(name);
    if (!Save().IsScreenVisitedNewWelcomeScreen()) co_return;
    co_await OnUpdatePlayerArtistName();
    // The library may not be there at this point, so it is cleared only if it exists.
    if (const auto library = LibraryScreen::Instance()) library->ClearMySongs();
    ServerPublishedSongsManager::Instance()->UpdateNewSongs();
}

// The form may be empty, or hold a name that was refused: neither may take the place of what the account has brought.
void PlayerProfileModule::SavePlayerProfileNameAge() {
    const std::string name(Unicode::Trim(inputPlayerProfileName->GetText()));
    if (IsUsable(name) && !inputPlayerProfileName->IsError() && !Save().IsPlayerArtistNameExist()) SavePlayerName(name);
    // Here the saved age goes before the chosen one, the other way round than in Age(): with 20
    // saved and 15 chosen, 20 stays. If both are 0, nothing is stored.
    if (const int age = Save().PlayerAge() != 0 ? Save().PlayerAge() : m_Age) SavePlayerAge(age);
}

Routine PlayerProfileModule::OnUpdatePlayerArtistName() {
    // While the published songs aren't known yet, the change of name is only noted. The note is
    // taken back below, after the songs have been published under the new name.
    if (!ServerPublishedSongsManager::Instance()->IsDatabaseResultsDone()) co_return Save().SaveUpdatePlayerArtistName(true);
    UserSongManager::Instance()->UpdateUserName(false, false);
    while (UserSongManager::Instance()->IsPublishing()) co_await ServiceStep();
    Save().SaveUpdatePlayerArtistName(false);
}
