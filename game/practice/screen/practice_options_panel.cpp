/*
 * Shows the practice manager's current choices and writes the player's changes straight back to
 * it. Show adapts the controls to the use and then refreshes options and tempo; after a change of
 * theme, or an arrow in a row, RefreshOptions alone runs again. The buttons are passed on to the
 * pop-up, which decides what they do.
 */
#include "game/practice/screen/practice_options_panel.h"

#include "engine/data/numbers.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/image.h"
#include "engine/interface/slider.h"
#include "engine/interface/text.h"
#include "game/core/context/tuner.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/practice/practice_mode_manager.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "game/practice/screen/practice_option_item.h"
#include "game/ui/styles/paper_button.h"
#include "game/ui/widgets/paper_page.h"

RECORD(PracticeOptionsPanel::PlayLook, label, icon)
COMPONENT(PracticeOptionsPanel, Component, themeTabs, parentRows, rowColors, peaks, peakColors, tempoSlider, textTempo,
          textInstrument, instrumentIcon, buttonInstrument, buttonPlay, buttonBack, buttonHint, parentNoteTypes, listener,
          playLooks, OnGameType, OnTempoValueChanged)

namespace {
// The most visible rows that still leave room for the listener. With one row per option, the drum
// theme RiverMelody shows 2 and keeps it, while Melody shows 5 and loses it.
constexpr size_t RowsBesideListener = 4;

PracticeOptions& Options() { return *PracticeModeManager::Instance(); }
}  // namespace

void PracticeOptionsPanel::OnCreate() {
    buttonPlay->onClick.Add(this, [] { PracticeModePopUp::Instance()->OnPlay(); });
    buttonBack->onClick.Add(this, [] { PracticeModePopUp::Instance()->OnExit(); });
    buttonHint->onClick.Add(this, [] { PracticeModePopUp::Instance()->OnButtonHints(); });
    buttonInstrument->onClick.Add(this, [] { PracticeModePopUp::Instance()->OnSelectInstrument(); });
}

void PracticeOptionsPanel::Show(EPracticeUse use, bool hasBackButton) {
    // Must be set before RefreshOptions below, which takes from it whether the rows have arrows.
    m_Use = use;
    const bool isPreview = use == EPracticeUse::TeacherPreview;
    themeTabs->Get<CanvasGroup>()->interactable = !isPreview;
    tempoSlider->SetOn(!isPreview);
    buttonInstrument->SetOn(!isPreview);
    buttonBack->Owner().SetActive(hasBackButton);
    buttonHint->Owner().SetActive(use == EPracticeUse::Practice);
    parentNoteTypes->SetActive(use == EPracticeUse::Practice);

    // The looks lie in the order of EPracticeUse. A list that is too short throws here.
    const PlayLook& look = playLooks.at(static_cast<size_t>(use));
    buttonPlay->Get<PaperButton>()->SetIcon(look.icon);
    buttonPlay->Get<PaperButton>()->SetLabel(look.label);
    RefreshOptions();
    RefreshTempo();
}

void PracticeOptionsPanel::RefreshOptions() {
    themeTabs->Choose(PlaceOfTheme(Options().CurrentGameType()));

    size_t shown = 0;
    for (Object* row : parentRows->Children()) {
        // Comes before the test of IsActive, because Refresh is what hides or shows the row.
        if (const auto item = row->Get<PracticeOptionItem>()) item->Refresh(m_Use != EPracticeUse::TeacherPreview);
        // Only visible rows move the count on, so the colours alternate without a gap. With two
        // colours and the third row hidden, the fourth row has count 2 and takes colour 0.
        if (row->IsActive()) row->Get<Image>()->color = rowColors.at(shown++ % rowColors.size());
    }
    listener->SetActive(shown <= RowsBesideListener);
    const auto height = static_cast<size_t>(Options().CurrentDifficulty());
    // At a difficulty of value 2, peaks 0 and 1 take peakColors[2] and the rest take
    // peakColors[0]. The list therefore needs one colour more than the highest difficulty value.
    for (size_t peak = 0; peak < peaks.size(); ++peak) peaks[peak]->color = peakColors.at(peak < height ? height : 0);

    const std::string_view instrument = Enum::Name(Options().CurrentInstrument());
    instrumentIcon->SetSprite(ShopItemUtils::GetInstrumentSprite(instrument));
    textInstrument->SetText(ShopItemUtils::GetInstrumentShopName(instrument));
}

// A new range moves the slider, and with it the tempo.
void PracticeOptionsPanel::RefreshTempo() {
    // Read before the range is set, so that the tempo from before the slider's move can be put
    // back.
    const float tempo = Options().CurrentTempo();
    tempoSlider->SetRange(Tuner::Instance()->sequencerTempoMin, Tuner::Instance()->sequencerTempoMax);
    tempoSlider->SetValueWithoutEvent(tempo);
    // The slider was set without its event, so this call restores the manager's tempo and writes
    // the text.
    OnTempoValueChanged(tempo);
}

void PracticeOptionsPanel::OnGameType(int tab) {
    // The tab's number is a place in PracticeThemes, so the tabs must stand in that order.
    Options().OnGameType(PracticeThemes.at(tab));
    RefreshOptions();
}

void PracticeOptionsPanel::OnTempoValueChanged(float tempo) {
    Options().SetCurrentTempo(tempo);
    textTempo->SetText(Numbers::General(tempo));
}
