/*
 * Draws the days of the reward calendar: the heap with its amount, the slot with its place and
 * state, and the countdown. A slot is given its day and reward once by Init, and Refresh then only
 * switches between its looks.
 */
#include "game/progression/daily/daily_reward_slot.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/core/util/text_utils.h"
#include "game/progression/daily/log_in_date_manager.h"

COMPONENT(DailyRewardHeap, Component, spriteCoins, spriteGems, heaps, textRewardAmount)
COMPONENT(DailyRewardSlot, Component, looks, textDay, TEMPLATE_DAY, heap, wrapped, largeWrapped)
COMPONENT(DailyRewardTimer, Component, textTime)

namespace {
constexpr int Columns = 4;  // in two rows; the last day takes two
constexpr float HalfGap = 8;
}  // namespace

void DailyRewardHeap::Show(const DailyRewardsData& reward) {
    // Ids count from 1 and are held within the list: with 5 heaps, id 0 gives the first and id 9
    // the last. There must be at least one heap.
    const Ref<Object> shown = heaps.at(std::clamp<int>(reward.GetIconId(), 1, std::ssize(heaps)) - 1);
    for (const Ref<Object>& heap : heaps) heap->SetActive(heap.Get() == shown.Get());
    // Inactive pieces are included, so none keeps the sprite of the other currency.
    for (Image* piece : shown->GetAllInChildren<Image>(EFind::AlsoInactive)) {
        piece->SetSprite(reward.GetRewardType() == EDailyRewardType::Gems ? spriteGems : spriteCoins);
    }
    textRewardAmount->SetText(Join(reward.GetRewardAmount()));
    textRewardAmount->Owner().SetActive(reward.GetRewardAmount() > 0);
}

void DailyRewardSlot::Init(int day, const DailyRewardsData& reward) {
    m_Day = day;
    textDay->SetText(TextUtils::SetParameter(TEMPLATE_DAY, day));
    heap->Show(reward);
    const bool isLast = day == LogInDateManager::DaysInCycle;
    wrapped->SetActive(!isLast);
    largeWrapped->SetActive(isLast);

    // Day 3 gets left 0.5 in the upper row, and day 6 left 0.25 in the lower. Day 7 also starts at
    // 0.5 but reaches to 1, filling two columns.
    const float left = static_cast<float>((day - 1) % Columns) / Columns, bottom = day > Columns ? 0 : 0.5f;
    const float right = isLast ? 1 : left + 1.f / Columns;
    RectTransform& rectangle = RectTransform::Of(Owner());
    rectangle.SetAnchor({{left, bottom}, {right, bottom + 0.5f}});
    rectangle.SetMargins({HalfGap, HalfGap, HalfGap, HalfGap});
}

void DailyRewardSlot::Refresh(int dayCount, bool isDue) {
    // With a day count of 3, days 1 to 3 are collected and later ones wait. If a reward is due,
    // day 3 is open instead.
    ERewardState shown = m_Day > dayCount ? ERewardState::Waiting : ERewardState::Collected;
    if (isDue && m_Day == dayCount) shown = ERewardState::Open;
    for (int state = 0; const Ref<Object>& look : looks) look->SetActive(state++ == static_cast<int>(shown));
}

void DailyRewardTimer::OnLateFrame() {
    // Whole-number division drops the part of a second that has begun.
    const auto wholeSeconds = Clock::UntilLocalMidnight().ticks / TimeSpan::TicksPerSecond;
    textTime->SetText(TextUtils::GetHoursMinutesSecondsFromSeconds(static_cast<float>(wholeSeconds)));
}
