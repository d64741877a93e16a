/*
 * Fills the daily challenge's card from the DailyChallengeManager, which holds all the state
 * except the musician on display. Refresh first has the manager work out the current day, then
 * chooses between the challenge and the waiting section and fills in theme, weekly progress and
 * day marks. OffersPlay reads the button that Refresh has set, so it is only as fresh as the last
 * Refresh. The musician is a created object that SetCharacter replaces when the instrument changes
 * and Clear removes.
 */
#include "game/practice/challenge/challenge_card.h"

#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/concert/band/simple_npc_controller.h"
#include "game/core/util/text_utils.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/practice/challenge/daily_challenge_manager.h"
#include "game/practice/options/practice_options.h"
#include "game/types/instrument_type.h"

COMPONENT(ChallengeCard, Component, mainSectionChallenge, mainSectionWaiting, parentComeBackLater, markTodayDone, buttonPlay,
          character, parentCharacters, bird, birdBesideMusician, imageTheme, textTheme, themeIcons, parentDays,
          textWeeklyProgressMessage, templateWeeklyProgressDayMessage, templateWeeklyProgressDaysMessage, parentRewardCoins,
          parentRewardGems)

namespace {
DailyChallengeManager& Challenges() { return *DailyChallengeManager::Instance(); }

// Empty when today is outside the week, when the week has been paid, or when the day has no
// preset.
std::optional<PracticePreset> TodaysRun() {
    if (!Challenges().IsCurrentValidChallenge()) return {};
    return Challenges().CurrentChallenge();
}
}  // namespace

void ChallengeCard::Refresh() {
    DailyChallengeManager& challenges = Challenges();
    // The manager's day comes first, as everything below is read from it.
    challenges.OnRefresh();
    // A week also counts when only a later day can be played, for instance before its first day.
    const bool hasWeek = challenges.IsCurrentValidChallenge() || challenges.IsNextValidChallenge();
    mainSectionChallenge->SetActive(hasWeek);
    mainSectionWaiting->SetActive(!hasWeek);

    const auto run = TodaysRun();
    const bool isDone = challenges.IsCurrentDailyChallengeCompleted();
    buttonPlay->Owner().SetActive(run && !isDone);
    // The message covers both cases without a button: nothing to play today, and today already
    // played.
    parentComeBackLater->SetActive(!run || isDone);
    markTodayDone->SetActive(isDone);
    // Max stands for no musician. This runs before the return below, so a card without a week
    // loses its musician too.
    SetCharacter(run ? run->instrument : EInstrumentType::Max);
    if (!hasWeek) return;
    SetTheme();
    SetWeeklyProgress();
    SetDays();
}

bool ChallengeCard::OffersPlay() const { return buttonPlay->Owner().IsActive(); }

void ChallengeCard::Clear() { SetCharacter(EInstrumentType::Max); }

void ChallengeCard::SetCharacter(EInstrumentType instrument) {
    // The new instrument is stored and compared with the old one in one step. Repeated refreshes
    // with the same instrument leave the musician standing instead of creating it again.
    if (std::exchange(m_Instrument, instrument) == instrument) return;
    if (m_Character) m_Character->Destroy();
    const bool hasMusician = instrument != EInstrumentType::Max;
    // Beside a musician the bird moves to birdBesideMusician, and alone it returns to 0; its
    // height is kept.
    bird->SetLocalPositionXY({hasMusician ? birdBesideMusician : 0, bird->LocalPosition().y});
    if (!hasMusician) return;
    const std::string_view id = Enum::Name(instrument);
    m_Character = &Instantiate(*character, {.parent = parentCharacters.Get()});
    m_Character->Get<SimpleNpcController>()->SetupCharacter(InstrumentManager::GetWorldTypeFromInstruments(id), id);
}

void ChallengeCard::SetTheme() {
    const auto run = TodaysRun();
    textTheme->Owner().Parent()->SetActive(run.has_value());
    if (!run) return;
    // themeIcons needs an icon for each theme's place, because at() throws when the list is too
    // short.
    imageTheme->SetSprite(themeIcons.at(PlaceOfTheme(run->theme)));
    textTheme->SetText(PracticeOptions::GetGameTypeDescription(run->theme));
}

void ChallengeCard::SetWeeklyProgress() {
    const DailyChallengeManager& challenges = Challenges();
    int daysLeft = challenges.CurrentWeeklyChallengeDayCount() - challenges.CurrentWeeklyChallengeDayIndex();
    // Today counts as left until it is played. On day index 2 of 7 there are 5 days left, and 4
    // once today is done. The last day stays at 1, so the message never falls to zero.
    if (challenges.IsCurrentDailyChallengeCompleted() && daysLeft > 1) --daysLeft;
    const std::string& message = daysLeft == 1 ? templateWeeklyProgressDayMessage : templateWeeklyProgressDaysMessage;
    // The message's first parameter is the number of days, the second the reward that can still be
    // won.
    textWeeklyProgressMessage->SetText(
        TextUtils::SetParameters(message, {Join(daysLeft), Join(challenges.CurrentWeeklyChallengeReward())}));
    parentRewardCoins->SetActive(challenges.WeeklyChallengeRewardType() == EPriceType::Coins);
    parentRewardGems->SetActive(challenges.WeeklyChallengeRewardType() == EPriceType::Diamonds);
}

void ChallengeCard::SetDays() {
    const DailyChallengeManager& challenges = Challenges();
    const int today = challenges.CurrentWeeklyChallengeDayIndex();
    int day = 0;
    for (Object* place : parentDays->Children()) {
        const bool isDone = challenges.IsDayCompleted(day);
        // The card may have more places than the week has days; the surplus ones are hidden.
        place->SetActive(day < challenges.CurrentWeeklyChallengeDayCount());
        place->Child("Done")->SetActive(isDone);
        place->Child("Today")->SetActive(day == today);
        // Today isn't missed while it can still be played, so only earlier days get this mark.
        place->Child("Missed")->SetActive(day < today && !isDone);
        place->Child("Number")->SetActive(!isDone);
        // Days count from 0 but are labelled from 1. The increment also moves the loop on, so it
        // has to stay the last use of day.
        place->Child("Number")->Get<Text>()->SetText(Join(++day));
    }
}
