/*
 * Prepares a gift and shows it later. The checks and GiveFreeInstrument go through Activate, which
 * fills in the card and raises the waiting flag; ShowPopUp then records the instrument as
 * purchased, lowers the flag and opens. In a puzzle the main canvas is hidden meanwhile, and
 * closing brings it back and resumes time.
 */
#include "game/economy/instruments/gift_instrument_pop_up.h"

#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/time_utils.h"
#include "game/economy/instruments/instrument_data_manager.h"
#include "game/economy/instruments/instrument_icons.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/puzzle/screen/canvas_puzzle_manager.h"

COMPONENT(GiftInstrumentPopUp, PopUpController, icon, textInstrumentName)

namespace {
constexpr int FanfareStars = 3;
}

void GiftInstrumentPopUp::CheckPuzzleInstrument() {
    const GameController& game = *GameController::Instance();
    // Only the puzzle with number 0 can open with a gift.
    if (game.currentPuzzleNumber != 0) return;
    if (InstrumentDataManager::Instance()->IsValidPuzzleGiftInstrument(game.currentPuzzleInstrument))
        Activate(game.currentPuzzleInstrument);
}

void GiftInstrumentPopUp::CheckSongCompleteInstrument() {
    const auto gift = InstrumentDataManager::Instance()->GetValidSongCompleteGiftInstrument();
    if (!gift) return;
    Activate(*gift);
    Give();  // now, since other cards come first
}

bool GiftInstrumentPopUp::GiveFreeInstrument(std::string_view instrumentName, bool isForced) {
    if (!isForced && SaveManager::Instance()->IsInstrumentPurchased(instrumentName)) return false;
    Activate(instrumentName);
    return true;
}

void GiftInstrumentPopUp::Activate(std::string_view instrumentName) {
    // There is room for one gift: another call before ShowPopUp replaces the name, and with it
    // what Give hands over.
    m_InstrumentName = instrumentName;
    m_IsWaitingToShow = true;
    textInstrumentName->SetText(ShopItemUtils::GetInstrumentShopName(instrumentName));
    icon->SetInstrument(instrumentName);
}

void GiftInstrumentPopUp::Give() const {
    AnalyticsManager::Instance()->SendGiftInstrumentEvent(m_InstrumentName);
    SaveManager::Instance()->SetInstrumentPurchased(m_InstrumentName, true, true);
}

void GiftInstrumentPopUp::ShowPopUp() {
    Give();
    // Lowered as the card opens, so that whoever polls IsWaitingToShow doesn't show it again.
    m_IsWaitingToShow = false;
    SoundManager::Instance()->PlaySoundLevelCompletePopUp(FanfareStars);
    Open();
    if (const auto canvas = CanvasPuzzleManager::Instance()) canvas->ShowMain(false);
}

void GiftInstrumentPopUp::OnExit() {
    // A tap during a fade does nothing; Close starts only once the card stands still.
    if (!IsFading()) Close();
}

void GiftInstrumentPopUp::OnClosed() {
    SetUseFader(true);
    if (!SceneLauncher::IsPuzzle()) return;
    // The counterpart of ShowMain(false) in ShowPopUp; the canvas may be absent in both places.
    if (const auto canvas = CanvasPuzzleManager::Instance()) canvas->ShowMain(true);
    TimeScaleUtils::ResumeTime();
}

// On a map the return queue sees to that.
void GiftInstrumentPopUp::EnableWorldInput(bool enable) {
    if (!SceneLauncher::IsMap()) PopUpController::EnableWorldInput(enable);
}
