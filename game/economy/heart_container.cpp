/*
 * Keeps a display of hearts in step with the save and runs the wait for the next one. Each late
 * frame first lets a due heart grow, where there is a countdown container, and then redraws the
 * count if it has changed. A loss is taken from the save at once, but while its animation runs the
 * frame's redraw is held back, so that the routine can change the picture at the top of the jump.
 * The cheat stands apart and only measures how long a press lasted.
 */
#include "game/economy/heart_container.h"

#include "engine/drawing/particles/particle_system.h"
#include "engine/interface/text.h"
#include "game/analytics/puzzle_analytics.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/text_utils.h"
#include "game/ui/behaviours/linear_transform.h"
#include "game/ui/behaviours/single_scale.h"

COMPONENT(HeartContainer, Component, sceneType, textHearts, heartImages, containerHeartTimeLimit, textHeartTimer,
          effectLostHeartScale, effectLostHeartMove, effectHeartBreak, effectRefill, heartJumpEffectDuration)
COMPONENT(HeartCheat, Component)

void HeartContainer::OnStart() { OnLateFrame(); }

void HeartContainer::OnLateFrame() {
    if (containerHeartTimeLimit) UpdateTimeLimit();
    if (!IsHeartLostEffect()) RefreshHeartCounter();
}

void HeartContainer::RemoveHeart() {
    SaveManager& save = *SaveManager::Instance();
    if (sceneType == ESceneType::Puzzle) PuzzleAnalytics::Instance()->AddLivesLost();
    // Asked before the heart goes: only a loss from full sets the increase time. A second loss,
    // say from 4 to 3 of 5, leaves the wait that is already running as it is.
    if (save.IsFullHearts()) {
        save.SetHeartIncreaseTime();
        if (sceneType == ESceneType::Puzzle) save.StartHeartTimeProgressPause();
    }
    save.RemovePlayerHearts(1);
    // An older effect ends first, since both routines would drive the same scale and movement.
    m_HeartLostEffect.Stop();
    // With no effect, or while hidden, no routine starts, and the next late frame that runs shows
    // the new count.
    if (effectLostHeartScale && Owner().IsActiveInTree()) m_HeartLostEffect = HeartLostEffect();
}

// The hearts come forward and jump; at the top of the jump one breaks, and the others go back.
Routine HeartContainer::HeartLostEffect() {
    SingleScale& scale = *effectLostHeartScale;
    scale.ScaleUp();
    effectLostHeartMove->MoveToEndPoint();
    while (scale.IsScaling() || effectLostHeartMove->IsActive()) co_await Frame();

    scale.ScaleUp(heartJumpEffectDuration / 2, false, true);
    SoundManager::Instance()->PlaySoundHeartLost();
    while (scale.IsScaling()) co_await Frame();

    scale.ScaleUp(heartJumpEffectDuration / 2, false, false);
    // OnLateFrame skips this while the routine runs. Afterwards m_CurrentHearts is also the place
    // of the first image that went out: from 3 to 2, places 0 and 1 stay and the break plays at
    // place 2.
    RefreshHeartCounter();
    if (effectHeartBreak && m_CurrentHearts < std::ssize(heartImages)) {
        effectHeartBreak->Owner().SetPosition(heartImages.at(m_CurrentHearts)->Position());
        effectHeartBreak->Restart();
    }
    while (scale.IsScaling()) co_await Frame();

    scale.ScaleDown();
    effectLostHeartMove->MoveToStartPoint();
    while (scale.IsScaling() || effectLostHeartMove->IsActive()) co_await Frame();
    scale.ResetScaling();
}

void HeartContainer::RefreshHeartCounter() {
    const int hearts = SaveManager::Instance()->PlayerHearts();
    // The starting -1 differs from any real count, so the first call draws everything, while the
    // test for before >= 0 keeps the refill effect from playing then.
    const int before = std::exchange(m_CurrentHearts, hearts);
    if (before == hearts) return;
    if (effectRefill && before >= 0 && hearts > before) effectRefill->Restart();
    if (textHearts) textHearts->SetText(Join(hearts));
    for (int place = 0; place < std::ssize(heartImages); ++place) heartImages[place]->SetActive(place < hearts);
}

// By the wall clock, so that the time in the background counts.
void HeartContainer::GrowHearts() {
    SaveManager& save = *SaveManager::Instance();
    save.ActivateHeartTimer();
    if (!save.IsFullHearts() && save.GetHeartTimerTotalSeconds() <= 0) save.SetHeartTimerFinished();
}

void HeartContainer::UpdateTimeLimit() {
    GrowHearts();
    const SaveManager& save = *SaveManager::Instance();
    containerHeartTimeLimit->SetActive(!save.IsFullHearts());
    if (!save.IsFullHearts()) textHeartTimer->SetText(CountdownText());
}

std::string HeartContainer::CountdownText() {
    // A wait that is overdue reads as zero, not as a negative time.
    const int seconds = std::max(SaveManager::Instance()->GetHeartTimerTotalSeconds(), 0);
    return TextUtils::GetMinutesSecondsFromSeconds(static_cast<float>(seconds));
}

void HeartCheat::ButtonDown() { m_PressTime = Time::Game(); }

void HeartCheat::ButtonUp() {
    const Tuner& tuner = *Tuner::Instance();
    if (!tuner.enableCheats || !tuner.enableCheatHeartHoldRefill) return;
    // Judged on release, so nothing fills while the press still lasts.
    if (Time::Game() - m_PressTime >= tuner.heartHoldCheatTime) SaveManager::Instance()->ResetPlayerHearts();
}
