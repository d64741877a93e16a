/*
 * Shows the message that InAppMessagesManager has chosen and carries out its action. ShowPopUp
 * starts a wait until the hub is free; then the message is copied, laid out and opened. Both ways
 * of closing end in OnClosed, which uses the message up and, after a click on the action, calls
 * RunAction. For song packs the way leads on through OnChooseSongPack, which turns the planet
 * before the pack is opened.
 */
#include "game/outreach/in_app_message_pop_up.h"

#include "engine/data/unicode.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/player_account_screen.h"
#include "game/core/input/keyboard_input_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/util/presence.h"
#include "game/core/util/text_utils.h"
#include "game/economy/shop/coin_shop_pop_up.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/library/screen/library_screen.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/outreach/in_app_messages_manager.h"
#include "game/practice/challenge/daily_challenge_pop_up.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "game/progression/daily/daily_rewards_pop_up.h"
#include "game/tutorials/taps/tutorial_button_tap.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/hub_sphere.h"
#include "game/world/hub/hub_widgets.h"

COMPONENT(InAppMessagePopUp, PopUpController, picture, imageDefault, imageHatShop, imageEconomy, imageDailyChallenge, textMessage,
          buttonAction, buttonClose, hint, fingerIntoSong, fingerAway, defaultFontSize, OnClick)

namespace {
using enum EMessageAction;

// A size of 100 becomes 72 and one of 10 becomes 28; zero or less counts as not given and takes
// defaultFontSize.
constexpr int SmallestFont = 28, LargestFont = 72;
constexpr int LongName = 18;
constexpr int LongestText = 600;  // more could not be read in its box

// Messages stay away during the guide, except at the step where the first song is selected.
bool DoesGuideAllowMessages() {
    const EFirstTimeUserExperience step = SaveManager::Instance()->TutorialState_FTUE();
    return step == EFirstTimeUserExperience::SelectFirstSong || step == EFirstTimeUserExperience::Finished;
}
}  // namespace

// ---- Showing

void InAppMessagePopUp::ShowPopUp() {
    const auto hub = CanvasHubManager::Instance();
    // While ShowWhenFree still waits, IsShowing is not yet true. The test of m_Waiting keeps a
    // second call from starting a second wait.
    if (!hub || IsShowing() || m_Waiting.IsRunning() || !DoesGuideAllowMessages()) return;
    m_Waiting = Start(*hub, ShowWhenFree());
}

Routine InAppMessagePopUp::ShowWhenFree() {
    while (SceneFader::Instance()->IsFadedOut() || IsAnyOpen<DailyRewardsPopUp>()) co_await ServiceStep();
    // Asked only after the wait, because the message can be withdrawn in the meantime, for example
    // by RefreshMessages.
    const InAppMessagesManager& messages = *InAppMessagesManager::Instance();
    if (!messages.IsReadyToShow()) co_return;
    // A copy, so a new selection in the manager does not change the message on screen or the
    // action behind its button.
    m_Message = messages.MessageData();
    // For other messages the manager's id may be left from an earlier selection, so NoValue
    // replaces it here and in the analytics events.
    m_SongId = m_Message.IsAboutSongPack() ? messages.CustomSongId() : InAppMessageData::NoValue;
    m_IsActionChosen = false;

    const int fontSize = m_Message.FONT_SIZE_MESSAGE > 0 ? m_Message.FONT_SIZE_MESSAGE : defaultFontSize;
    textMessage->SetText(Words());
    textMessage->SetFontSize(static_cast<float>(Clamp(fontSize, SmallestFont, LargestFont)));
    textMessage->SetAlign(m_Message.MessageAlignment());
    picture->SetSprite(ChoosePicture());
    hint->parentPosition = m_Message.IsAboutSongPack() ? fingerIntoSong : fingerAway;
    buttonAction->SetActive(m_Message.HasButton());
    buttonClose->SetActive(!m_Message.HasButton());
    HubWidgets::OnOpenPopUp();
    Open();
}

// The message is cut to its limit before the parameters go in, so a cut can split a placeholder
// but not a song name, and the result may exceed LongestText. The title has a limit of its own. A
// title without a message gets no blank lines after it.
std::string InAppMessagePopUp::Words() const {
    std::string message(Unicode::Left(m_Message.TEXT_MESSAGE, LongestText));
    const auto song = [this] { return ShortName(SongDataManager::Instance()->GetSongPackName(m_SongId)); };
    if (m_Message.ActionType() == OpenSongPack_Continue) message = TextUtils::SetParameter(message, song());
    if (m_Message.ActionType() == OpenSongPack_Purchase) {
        message = TextUtils::SetParameters(message, {song(), InAppMessagesManager::Instance()->GetPurchaseSongEndMessage()});
    }
    if (m_Message.TEXT_TITLE.empty()) return message;
    return Join("<b>", Unicode::Left(m_Message.TEXT_TITLE, LongestText), "</b>", message.empty() ? "" : "\n\n", message);
}

// Adds whole words while the name stays below LongName characters. "Songs of the Deep Blue Sea"
// reaches 17 with "Deep" and would reach 22 with "Blue", so it becomes "Songs of the Deep...". The
// first word is kept whole however long it is, and a comma before the dots is dropped.
std::string InAppMessagePopUp::ShortName(std::string_view songPackName) {
    std::string name;
    for (const auto& word : Unicode::Split(songPackName, " ")) {
        const std::string longer = name.empty() ? std::string(word) : Join(name, " ", word);
        if (!name.empty() && Unicode::Length(longer) >= LongName) {
            if (name.ends_with(',')) name.pop_back();
            return name + "...";
        }
        name = longer;
    }
    return name;
}

// The order sets the precedence: the pictures tied to an action win over a downloaded one, and
// that one wins over the wizard hat and the default.
Asset<Sprite> InAppMessagePopUp::ChoosePicture() const {
    const EMessageAction action = m_Message.ActionType();
    if (action == OpenHatShop) return imageHatShop;
    if (action == GameEconomy) return imageEconomy;
    if (action == DailyChallenge) return imageDailyChallenge;
    if (const Asset<Sprite>& downloaded = InAppMessagesManager::Instance()->MessagePicture()) return downloaded;
    return m_Message.ShowsWizardHat() ? imageHatShop : imageDefault;
}

// ---- Closing

void InAppMessagePopUp::OnKeyboardInput(EKeyboardInput key) {
    if (key == EKeyboardInput::Return || key == EKeyboardInput::Space) OnClick();
    if (key == EKeyboardInput::Escape) OnExit();
}

void InAppMessagePopUp::OnClick() {
    // A second click or key press while the pop-up fades would otherwise close it twice.
    if (!IsOpen() || IsFading()) return;
    // Return and Space arrive here even where the action button is hidden; such a message just
    // closes.
    m_IsActionChosen = m_Message.HasButton();
    Close();
}

void InAppMessagePopUp::OnExit() {
    if (!IsOpen() || IsFading()) return;
    const EMessageAction action = m_Message.ActionType();
    // A declined SelectSongPack is reported without its pack, while the other two song pack
    // actions keep theirs.
    AnalyticsManager::Instance()->SendInAppMessageCloseEvent(m_Message.GetAgeGroup(), action,
                                                             action == SelectSongPack ? InAppMessageData::NoValue : m_SongId);
    Close();
}

void InAppMessagePopUp::ForceClose() {
    // Without this, a wait still under way would open the pop-up after it had been told to close.
    m_Waiting.Stop();
    PopUpController::ForceClose();
}

// Consume drops the manager's hold on the downloaded picture and the next line drops the one here.
// RunAction comes last, so that the hub's widgets have been told of the closing before another
// screen opens, and it is skipped if the hub has gone.
void InAppMessagePopUp::OnClosed() {
    InAppMessagesManager::Instance()->Consume();
    picture->SetSprite(imageDefault);  // lets go of a downloaded one
    HubWidgets::OnClosePopUp();
    if (m_IsActionChosen && CanvasHubManager::Instance()) RunAction();
}

void InAppMessagePopUp::RunAction() {
    AnalyticsManager::Instance()->SendInAppMessageEvent(m_Message.GetAgeGroup(), m_Message.ActionType(), m_SongId);
    switch (m_Message.ActionType()) {
        case OpenCoinShop: return CoinShopPopUp::Instance()->Open();
        case OpenSequencer:
        case OpenSequencerNotVisited:
        case OpenSequencerAlreadyVisited:
            SequencerManager::Instance()->ResetSongLoadTypes();
            return GUIController::Instance()->Sequencer();
        case OpenSongPack_Purchase:
        case OpenSongPack_Continue:
        case SelectSongPack: return OnChooseSongPack(m_SongId);
        case OpenHatShop: return LibraryScreen::Instance()->OpenShopHats();
        case OpenPractice: return PracticeModePopUp::Instance()->ShowPopUp();
        case OpenPublishedSongs:
            LibraryScreen::Instance()->OpenSongsLibrary();
            return LibraryScreen::Instance()->ShowPublishedSongs();
        case PlayerSignIn: return PlayerAccountScreen::Instance()->Show();
        case DailyChallenge: return DailyChallengePopUp::Instance()->ShowPopUp();
        default: return;
    }
}

// ---- To a song pack

void InAppMessagePopUp::OnChooseSongPack(int songId) {
    // Reached from elsewhere, the call may find a message on screen. That message is put away
    // without being used up.
    if (IsShowing()) ForceClose();
    const auto hub = CanvasHubManager::Instance();
    const bool isKnown = SongDataManager::Instance()->GetSongPack(songId) || SongDataManager::IsNewCustomSongPack(songId);
    // Gives the world its input back, since no pack will open to take over.
    if (!hub || !isKnown) return EnableWorldInput(true);
    Start(*hub, OpenSongPack(songId));
}

// Input through the event system is off while the planet turns, so that no tap lands on the moving
// hub. It is back on before the song selection opens.
Routine InAppMessagePopUp::OpenSongPack(int songId) {
    const EWorldType world = SongDataManager::Instance()->GetSongPackGenre(songId);
    HubWidgets::OnOpenPopUp();
    GUIController::Instance()->EnableInputController(false);
    {
        GUIController::Instance()->EnableEventSystem(false);
        // A guard rather than a plain call at the end, so that events also come back if the
        // routine is destroyed during the turn. By then the GUIController may be gone, hence the
        // test.
        const ScopeGuard giveBack([] {
            if (const auto screens = GUIController::Instance()) screens->EnableEventSystem(true);
        });
        co_await HubSphere::Instance()->BringToFocus(world);
        while (HubSphere::Instance()->IsRotating()) co_await Step();
    }
    co_await Step();
    SongSelectionPopUp::Instance()->SelectOpenOption(world, songId);
}
