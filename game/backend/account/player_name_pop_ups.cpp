/*
 * Runs the entry of a player name, from the first letter to the saved result. Ask opens the
 * pop-up, OnInputChange decides whether it can be saved, and OnSave filters the name and starts
 * the Save routine. Save registers the name if there is a connection, stores it, and lets the
 * derived pop-up finish in AfterSaving before it closes. The input's error mark links these steps:
 * Warn sets it, an edit or a new attempt clears it, and Save stores nothing while it is set.
 */
#include "game/backend/account/player_name_pop_ups.h"

#include <future>

#include "engine/data/crypto.h"
#include "engine/data/unicode.h"
#include "engine/interface/button.h"
#include "engine/interface/input_field.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/player_names.h"
#include "game/backend/account/player_sign_in_module.h"
#include "game/backend/connection/server_connector_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/core/util/text_utils.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/songs/user_song_manager.h"

COMPONENT(NameEntryPopUp, PopUpController, inputUserName, buttonSave, buttonCancel, usernameLengthMin, templateUserName,
          templateWarningUsernameLength, templateWarningDuplicateName, templateWarningBannedWord, templateWarningNoAnswer,
          OnInputChange, OnSave, OnCancelled)
COMPONENT(PlayerNameIngamePopUp, NameEntryPopUp)
COMPONENT(PlayerNamePopUp, NameEntryPopUp)
COMPONENT(PlayerSignInPopUp, NameEntryPopUp, inputPassword, passwordLengthMin)

namespace {
bool IsConnected() { return ServerManager::Instance()->IsValidConnection(); }
}  // namespace

void NameEntryPopUp::OnCreate() {
    inputUserName->field->onEdit.Add(this, [this](const std::string&) { OnInputChange(); });
    inputUserName->field->onSubmit.Add(this, [this](const std::string&) { OnSave(); });
    buttonSave->onClick.Add(this, &NameEntryPopUp::OnSave);
    buttonCancel->onClick.Add(this, &NameEntryPopUp::OnCancelled);
}

void NameEntryPopUp::Ask(const std::string& placeholder) {
    // No until Save has gone through, so a cancelled pop-up reads as a refusal.
    m_IsAnswerYes = false;
    Open();
    inputUserName->field->SetTextWithoutEvent(ServerManager::Instance()->UserName());
    inputUserName->field->placeholder->SetText(placeholder);
    // The text was set without an event, so the hint and the save button are brought up to date by
    // hand.
    OnInputChange();
}

void NameEntryPopUp::OnInputChange() {
    // Decoded into whole characters, so that dropping the last one can't cut a multi-byte letter
    // in two.
    std::u32string letters = Unicode::Decode(inputUserName->GetText());
    if (!letters.empty() && ServerPublishedSongsManager::Instance()->IsInvalidCharacter(letters.back())) {
        letters.pop_back();
        // Without the event, which would call this method again.
        inputUserName->field->SetTextWithoutEvent(Unicode::Encode(letters));
    }
    inputUserName->textInfo->SetText(templateWarningUsernameLength);
    inputUserName->EnableError(false);
    buttonSave->SetInteractable(IsComplete());
}

bool NameEntryPopUp::IsComplete() const { return inputUserName->Length() >= usernameLengthMin; }

void NameEntryPopUp::OnSave() {
    // Submitting from the keyboard comes here too, without the button, so its state has to be
    // checked. A save that is still running isn't started twice.
    if (!IsOpen() || m_Saving.IsRunning() || !buttonSave->IsInteractable()) return;
    const std::string name = TextUtils::RemoveEmptySpaceFromEnd(inputUserName->GetText());
    inputUserName->field->SetTextWithoutEvent(name);
    inputUserName->EnableError(false);
    // The filter runs locally, before anything is sent or stored.
    if (!PlayerNames::IsFitToShow(name)) return Warn(templateWarningBannedWord);
    m_Saving = Save(name);
}

void NameEntryPopUp::OnCancelled() {
    if (!IsOpen()) return;
    AnalyticsManager::Instance()->SendPlayerNameCancelledEvent();
    Close();
}

Routine NameEntryPopUp::Save(std::string name) {
    // Held by the routine itself, so it lasts through registration and AfterSaving and goes on
    // either outcome.
    const Shown<ServerConnectorPopUp> overlay;
    // Offline the name is accepted without asking whether it is free.
    if (IsConnected()) co_await Register(name);
    // Register reports failure through this mark. OnSave has cleared it, so a warning from an
    // earlier attempt doesn't count.
    if (!inputUserName->IsError()) {
        SaveManager::Instance()->SavePlayerName(name);
        SaveManager::Instance()->SavePlayerNameGiven(true);
        co_await AfterSaving(name);
        // Set before Close, since the caller reads the answer once the pop-up is no longer
        // showing.
        m_IsAnswerYes = true;
        Close();
    }
}

Routine NameEntryPopUp::Register(std::string name) {
    PlayerNames::ERegistration result{};
    co_await PlayerNames::Register(name, &result);
    if (result == PlayerNames::ERegistration::Done) co_return;
    // A taken name leaves the button off until the text is edited.
    if (result == PlayerNames::ERegistration::Taken) co_return Warn(templateWarningDuplicateName);
    Warn(templateWarningNoAnswer);
    // Must follow Warn, which switches the button off; the same name can then be sent again.
    buttonSave->SetInteractable(true);  // the name itself may be fine
}

void NameEntryPopUp::Warn(const std::string& warning) {
    inputUserName->textInfo->SetText(warning);
    inputUserName->EnableError(true);
    buttonSave->SetInteractable(false);
}

// ---- The three kinds

void PlayerNameIngamePopUp::ShowPopUp() {
    // A player who has an artist name already is only marked as named, and the pop-up doesn't
    // open.
    if (UserSongManager::Instance()->GetPlayerArtistName().empty()) return Ask(templateUserName);
    SaveManager::Instance()->SavePlayerNameGiven(true);
}

Routine PlayerNameIngamePopUp::AfterSaving(std::string name) {
    if (IsConnected()) co_await PlayerNames::Announce();
    AnalyticsManager::Instance()->SendPlayerNameCreatedEvent(name);
    // Until the results of the published songs are there, the change of artist name is noted in
    // the save and not carried out here.
    if (!ServerPublishedSongsManager::Instance()->IsDatabaseResultsDone()) {
        co_return SaveManager::Instance()->SaveUpdatePlayerArtistName(true);
    }
    // Publishing goes on after this call, so the loop below keeps the pop-up and its overlay up
    // until it is done.
    UserSongManager::Instance()->UpdateUserName(!isDisableSongArtistUpdateFader, false);
    while (UserSongManager::Instance()->IsPublishing()) co_await ServiceStep();
}

void PlayerNamePopUp::ShowPopUp() {
    // A default name counts as none, so its holder is asked.
    if (PlayerNames::HoldsDefaultName(SaveManager::Instance()->GetPlayerName())) return Ask(templateUserName);
    SaveManager::Instance()->SavePlayerNameGiven(true);
}

Routine PlayerNamePopUp::AfterSaving(std::string name) {
    co_return AnalyticsManager::Instance()->SendPlayerNameCreatedEvent(name);
}

void PlayerSignInPopUp::ShowPopUp() {
    const std::string name = SaveManager::Instance()->GetPlayerName();
    inputPassword->Empty();
    // Offers the present name as placeholder, except on the splash scene or while it is still the
    // default.
    Ask(SceneLauncher::IsSplash() || name == Tuner::Instance()->playerUserNameDefault ? templateUserName : name);
}

bool PlayerSignInPopUp::IsComplete() const {
    // Both fields must be long enough: with the default lengths, 3 for the name and 6 for the
    // password.
    return NameEntryPopUp::IsComplete() && inputPassword->Length() >= passwordLengthMin;
}

Routine PlayerSignInPopUp::AfterSaving(std::string) {
    if (!SceneLauncher::IsSplash()) UserSongManager::Instance()->UpdateUserName(true);
    // Hashed on another thread so that frames go on meanwhile. The task gets its own copy of the
    // text, so the field can be emptied right away.
    std::future<std::string> hash = std::async(std::launch::async, Crypto::PasswordHash, inputPassword->GetText());
    inputPassword->Empty();
    while (hash.wait_for(std::chrono::seconds(0)) != std::future_status::ready) co_await Frame();
    // The hash is ready by now, so get doesn't block.
    SaveManager::Instance()->SavePlayerPassword(hash.get());
}
