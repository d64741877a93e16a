/*
 * Runs the instrument pages: a main page of categories and one page of cards for each category. It
 * works in two ways: Open shows it over a scene and switches world input off, while ShowInShop
 * places it inside the library, which then handles category and exit taps. ShowScreen is the one
 * place that swaps cards, so m_Cards holds just those of the current page. A tap on a card ends in
 * a purchase, a choice for a track or an instrument for practice.
 */
#include "game/economy/instruments/instrument_selection.h"

#include "engine/data/content.h"
#include "engine/interface/button.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/core/camera/camera_swipe.h"
#include "game/core/context/game_controller.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/economy/instruments/instrument_item.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/keyboards/midi_manager.h"
#include "game/library/screen/library_screen.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "game/types/instrument_type.h"
#include "game/ui/popups/blockers.h"

COMPONENT(InstrumentSelection, Component, screenObject, cameraSwipe, callerObjects, scrollView, textTitle, categoryCards,
          instrumentCard, OnButtonExit)

namespace {
// Ties a page to its category, its title and the names under which events report it. Pages is
// searched by screen or by category, so both must be unique in it.
struct Page {
    EShopScreen screen;
    EInstrumentCategory category;
    std::string_view titleKey;
    EPopUpType eventScreen;
    EButtonType eventButton;
};

// clang-format off
constexpr Page Pages[] = {
    {EShopScreen::ShopInstruments, EInstrumentCategory::Max, "ShopInstruments", EPopUpType::SequencerInstruments, EButtonType::Exit},
    {EShopScreen::ShopGuitar, EInstrumentCategory::Guitars, "ShopGuitar", EPopUpType::SequencerInstrumentsGuitar, EButtonType::InstrumentsGuitar},
    {EShopScreen::ShopDrums, EInstrumentCategory::Drums, "ShopDrums", EPopUpType::SequencerInstrumentsDrum, EButtonType::InstrumentsDrum},
    {EShopScreen::ShopKeys, EInstrumentCategory::Keys, "ShopKeys", EPopUpType::SequencerInstrumentsKey, EButtonType::InstrumentsKey},
    {EShopScreen::ShopBass, EInstrumentCategory::Bass, "ShopBass", EPopUpType::SequencerInstrumentsBass, EButtonType::InstrumentsBass},
    {EShopScreen::ShopMisc, EInstrumentCategory::Misc, "ShopMisc", EPopUpType::SequencerInstrumentsMisc, EButtonType::InstrumentsMisc},
};
// clang-format on

// While practice waits for an instrument, the shop shows only what its theme can play.
bool IsOffered(const AssetBundleInstrumentItem& item) {
    if (!ShopItemUtils::IsValidShopItem(item.instrumentID)) return false;
    const auto practice = PracticeModePopUp::Instance();
    // Without a waiting practice the shop test alone decides.
    if (!practice || !practice->IsWaitingToReturn()) return true;
    const std::vector<EInstrumentType> allowed = PracticeModeManager::Instance()->AvailableInstruments();
    return std::ranges::count(allowed, InstrumentManager::GetInstrumentType(item.instrumentID)) > 0;
}

// Takes the column to search as a member pointer; null means that no page has the value.
template <class Key>
const Page* PageWhere(Key Page::*field, Key value) {
    const Page* page = std::ranges::find(Pages, value, field);
    return page == std::end(Pages) ? nullptr : page;
}
}  // namespace

// ---- Opening and closing

void InstrumentSelection::Open() {
    // Close reads this to know whether input, the library flag and the blocker are its to restore.
    m_IsInShop = false;
    GameController::Instance()->isSequencerLibraryOpen = true;
    if (SceneLauncher::IsConcert()) MidiManager::Instance()->ResetPianoKeys();
    EnableWorld(false);
    Show();
}

void InstrumentSelection::ShowInShop(EShopScreen screenType) {
    m_IsInShop = true;
    if (!m_IsOpen) Show();
    // Show has already built the main page, so asking for that one doesn't build it a second time.
    if (screenType != m_CurrentScreen) ShowScreen(screenType);
}

void InstrumentSelection::Show() {
    m_IsOpen = true;
    m_SelectedInstrument.clear();
    // No page is current yet. If ShopInstruments were left here from last time, ShowScreen would
    // store the old scroll position over the 0 set below.
    m_CurrentScreen = EShopScreen::MaxCount;
    m_SavedScrollPosition = 0;
    screenObject->SetActive(true);
    ShowCallers(false);
    ShowScreen(EShopScreen::ShopInstruments);
}

void InstrumentSelection::Close() {
    // A second call does nothing, so input and callers aren't switched on again by a page that is
    // already closed.
    if (!std::exchange(m_IsOpen, false)) return;
    if (!m_IsInShop) {
        GameController::Instance()->isSequencerLibraryOpen = false;
        BlockerMaskFront::Instance()->Hide();
        if (const auto composer = SequencerScreenMain::Instance()) composer->ActivateTutorials();
        EnableWorld(true);
    }
    screenObject->SetActive(false);
    ShowCallers(true);
}

void InstrumentSelection::EnableWorld(bool enable) {
    GUIController::Instance()->EnableInputController(enable);
    if (!cameraSwipe) return;
    // Reset both ways, so that no swipe carries over into or out of the shop.
    cameraSwipe->ResetSwiping();
    cameraSwipe->SetOn(enable);
}

void InstrumentSelection::ShowCallers(bool show) {
    for (const Ref<Object>& caller : callerObjects) caller->SetActive(show);
}

// ---- The pages

void InstrumentSelection::ShowScreen(EShopScreen screenType) {
    // Read before the cards go. Leaving the main page at 0.4 for the guitars, which start at 0,
    // and coming back puts it at 0.4 again.
    if (m_CurrentScreen == EShopScreen::ShopInstruments) m_SavedScrollPosition = scrollView->HorizontalPosition();
    m_CurrentScreen = screenType;
    // The exchange empties m_Cards first, so the new page starts its list from nothing.
    for (const Ref<Object>& card : std::exchange(m_Cards, {})) card->Destroy();
    const Page* page = PageWhere(&Page::screen, screenType);
    if (!page) return;

    textTitle->SetText(Content::Text(Join("economy/InstrumentSelection/SetScreenTitle/", page->titleKey)));
    if (screenType != EShopScreen::ShopInstruments) return AddInstrumentCards(page->category);
    for (const Asset<Template>& card : categoryCards) {
        m_Cards.push_back(&Instantiate(*card, {.parent = &scrollView->content->Owner()}));
        const EInstrumentCategory category = m_Cards.back()->Get<InstrumentCategoryItem>()->category;
        // A category with nothing to offer keeps its card in the list but hides it, as can happen
        // while practice narrows the choice.
        m_Cards.back()->SetActive(std::ranges::any_of(ShopItemUtils::GetShopItems(category), IsOffered));
    }
    scrollView->SetHorizontalPosition(m_SavedScrollPosition);
}

void InstrumentSelection::AddInstrumentCards(EInstrumentCategory category) {
    for (const AssetBundleInstrumentItem& item : ShopItemUtils::GetShopItems(category)) {
        if (!IsOffered(item)) continue;
        m_Cards.push_back(&InstrumentItem::Create(*instrumentCard, scrollView->content->Owner(), item).Owner());
    }
    scrollView->SetHorizontalPosition(0);
}

void InstrumentSelection::RefreshInstrumentPrice() {
    for (const Ref<Object>& card : m_Cards) {
        // The main page's cards are categories without an InstrumentItem, and are passed over.
        if (const auto item = card->Get<InstrumentItem>()) item->RefreshPriceIcons();
    }
}

EPopUpType InstrumentSelection::CurrentEventScreen() const {
    const Page* page = PageWhere(&Page::screen, m_CurrentScreen);
    return page ? page->eventScreen : EPopUpType::SequencerInstruments;
}

// ---- Taps

void InstrumentSelection::SendButtonEvent(EButtonType button) const {
    // Events go out only from the sequencer scene.
    if (SceneLauncher::IsSequencer()) AnalyticsManager::Instance()->SendButtonEvent(CurrentEventScreen(), button);
}

void InstrumentSelection::OnCategory(EInstrumentCategory category) {
    const Page* page = PageWhere(&Page::category, category);
    if (!page) return;
    // Inside the library its screen takes the tap over; nothing is sent or shown from here.
    if (m_IsInShop) return LibraryScreen::Instance()->OnPageButton(page->screen, page->eventButton);
    SendButtonEvent(page->eventButton);
    ShowScreen(page->screen);
}

void InstrumentSelection::OnButtonExit() {
    if (m_IsInShop) return LibraryScreen::Instance()->OnButtonExit();
    // Sent before the page changes, since the event's screen is worked out from m_CurrentScreen.
    SendButtonEvent(EButtonType::Exit);
    // Exit goes up one level: from a category to the main page, and only from there out of the
    // shop.
    if (m_CurrentScreen == EShopScreen::ShopInstruments) return Close();
    ShowScreen(EShopScreen::ShopInstruments);
}

void InstrumentSelection::OnSelectInstrument(Button& button) {
    const auto item = button.Get<InstrumentItem>();
    // Locked cards and those refused access stop here, before it matters whether they are owned.
    if (!item || item->IsLocked() || !InstrumentManager::Instance()->VerifyInstrumentItemAccess(*item, &button)) return;
    if (!item->IsPurchased()) return item->BuyItem();
    if (IsChoosingForTrack()) {
        Select(item->InstrumentName());
    } else if (const auto library = LibraryScreen::Instance(); library && button.IsOn()) {
        library->OnPracticeModeInstrument(item->InstrumentName());
    }
}

// Looks only among the cards of the current page; a name that isn't on it does nothing.
void InstrumentSelection::OnSelectInstrument(std::string_view instrumentName) {
    for (const Ref<Object>& card : m_Cards) {
        const auto item = card->Get<InstrumentItem>();
        if (item && item->InstrumentName() == instrumentName) return OnSelectInstrument(*card->Get<Button>());
    }
}

// The name is taken by value because the routine outlives the call: the card it came from may be
// destroyed during the wait.
Routine InstrumentSelection::Select(std::string instrumentName) {
    co_await ServiceStep();
    // The shop may have been closed during the wait, and then the choice is dropped.
    if (!m_IsOpen) co_return;
    m_SelectedInstrument = instrumentName;
    ShowCallers(true);
    // Outside the sequencer the choice ends the visit at once; within it the page stays open
    // behind the blocker.
    if (!SceneLauncher::IsSequencer()) {
        Close();
        co_return;
    }
    AnalyticsManager::Instance()->SendSequencerInstrumentAddEvent(instrumentName);
    InstrumentManager::Instance()->OnScaleChange(instrumentName);
    // Close hides this again, provided the page was opened through Open.
    BlockerMaskFront::Instance()->Show();  // until the composer has taken the instrument, and closes this
}
