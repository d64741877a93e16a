/*
 * Fills one row of the practice screen and carries out its arrows. RowOf turns the row's option
 * into a setter, a text and two flags, read from the practice manager at each call. Refresh uses
 * the text and the flags, OnArrow the setter, after which the whole panel is refreshed.
 */
#include "game/practice/screen/practice_option_item.h"

#include "engine/interface/button.h"
#include "engine/interface/text.h"
#include "game/practice/practice_mode_manager.h"
#include "game/practice/screen/practice_options_panel.h"

ENUM(EPracticeOption, Difficulty, Scale, Key, TimeSignature, ScaleNoteAmount, ScaleNoteType, MelodyPattern, IntervalPattern,
     IntervalDegree, ChordPattern)
COMPONENT(PracticeOptionItem, Component, option, textValue, arrows, OnArrow)

namespace {
struct Row {
    // A pointer to a member function, so that OnArrow can change whichever option the row stands
    // for without a switch of its own.
    void (PracticeOptions::*step)(int);
    std::string value;
    bool isShown = true, hasChoice = true;
};

// The one place that ties an option to its setter, its text and the themes that show it. A new
// option needs a case here, or it acts as the difficulty.
Row RowOf(EPracticeOption option) {
    using Options = PracticeOptions;
    const Options& chosen = *PracticeModeManager::Instance();
    const auto is = [&](ELevelType theme) { return chosen.CurrentGameType() == theme; };
    switch (option) {
        // Leaves the switch for the return at the end.
        case EPracticeOption::Difficulty: break;
        case EPracticeOption::Scale: return {&Options::StepScale, chosen.GetScaleDescription(), !is(ELevelType::RiverMelody)};
        case EPracticeOption::Key: return {&Options::StepKey, chosen.GetKeyDescription(), !is(ELevelType::RiverMelody)};
        case EPracticeOption::TimeSignature:
            // The arrows are locked when the pattern brings its own time signature or when there
            // is just one to choose from: with 3 available and no signature from the pattern, they
            // work.
            return {.step = &Options::StepTimeSignature,
                    .value = chosen.GetTimeSignatureDescription(),
                    .hasChoice = !chosen.HasPatternOwnTimeSignature() && chosen.AvailableTimeSignatures().size() > 1};
        case EPracticeOption::ScaleNoteAmount:
            return {.step = &Options::StepScaleNoteAmount,
                    .value = Join(chosen.CurrentScaleNoteAmount()),
                    .isShown = is(ELevelType::Stairs),
                    .hasChoice = chosen.AvailableScaleNoteAmounts().size() > 1};
        case EPracticeOption::ScaleNoteType:
            return {&Options::StepScaleNoteType, chosen.GetScaleNoteTypeDescription(), is(ELevelType::Stairs)};
        case EPracticeOption::MelodyPattern:
            return {&Options::StepMelodyPreset, chosen.GetMelodyPresetDescription(), is(ELevelType::Melody)};
        case EPracticeOption::IntervalPattern:
            return {&Options::StepIntervalPreset, chosen.GetIntervalPresetDescription(), is(ELevelType::Interval)};
        case EPracticeOption::IntervalDegree:
            return {&Options::StepIntervalDegree, chosen.GetIntervalDegreeDescription(), is(ELevelType::Interval)};
        case EPracticeOption::ChordPattern:
            return {&Options::StepChordPreset, chosen.GetChordPresetDescription(), is(ELevelType::Chord)};
    }
    return {&Options::StepDifficulty, chosen.GetDifficultyDescription()};
}
}  // namespace

void PracticeOptionItem::Refresh(bool hasArrows) {
    const Row row = RowOf(option);
    Owner().SetActive(row.isShown);
    textValue->SetText(row.value);
    for (const Ref<Button>& arrow : arrows) {
        // Two separate states: a preview has no arrows at all, while a row with nothing to choose
        // keeps them visible but dead.
        arrow->Owner().SetActive(hasArrows);
        arrow->SetInteractable(row.hasChoice);
    }
}

void PracticeOptionItem::OnArrow(int step) {
    std::invoke(RowOf(option).step, *PracticeModeManager::Instance(), step);
    // Refreshing this row alone wouldn't do, since one option can alter another: a pattern with
    // its own time signature locks that row.
    Owner().GetInParents<PracticeOptionsPanel>()->RefreshOptions();
}
