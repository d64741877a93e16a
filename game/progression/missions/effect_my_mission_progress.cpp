/*
 * Plays a list of missions one by one, each from its state before the last completion to the state
 * after it. ShowNext takes the front of m_Following and starts Present, which fills the bar and
 * then waits for a tap or turns the page. OnClick cuts that short, and the end runs through Hide
 * to ForceClose. m_IsActive stays true through the hiding.
 */
#include "game/progression/missions/effect_my_mission_progress.h"

#include "engine/interface/event_system.h"
#include "engine/interface/text.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/presence.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/practice/options/practice_options.h"
#include "game/progression/missions/player_profile_mission_item.h"
#include "game/puzzle/screen/effect_screen_fireworks.h"
#include "game/ui/behaviours/single_scale.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/popups/pop_up_faders.h"

COMPONENT(EffectMyMissionProgress, Component, durationShow, durationPauseBeforeProgress, durationProgress,
          durationPauseBeforeNext, durationHide, containerScaler, panel, parentEffectLines, popUpFader, OnClick)

namespace {
constexpr float ShortestFireworkWait = 0.05f, LongestFireworkWait = 0.6f;
constexpr float TurningScale = 0.92f;  // from which the panel springs back with the next mission

PlayerMissionScaleKeyData BeforeCompletion(PlayerMissionScaleKeyData mission) {
    // Works on a copy, so the caller's mission keeps its count. A difficulty the mission doesn't
    // count gives no pointer and changes nothing.
    if (int* count = mission.Completions(SongDataManager::GetCurrentSongDifficulty())) --*count;
    return mission;
}

bool HasReachedCheckpoint(const PlayerMissionScaleKeyData& mission) {
    // A checkpoint was reached if one completion fewer would put the mission at another
    // difficulty.
    return BeforeCompletion(mission).GetCurrentMissionDifficulty() != mission.GetCurrentMissionDifficulty();
}

void StopFireworks() {
    if (const auto fireworks = EffectScreenFireworks::Instance()) fireworks->Deactivate();
}

void CloseAtOnce() {
    if (IsAnyActive<EffectMyMissionProgress>()) EffectMyMissionProgress::Instance()->ForceClose();
}

const ReconnectionRow reconnection({.turn = EReconnection::MissionProgress, .close = CloseAtOnce});
}  // namespace

void EffectMyMissionProgress::Show(PlayerMissionScaleKeyData::List missions) {
    if (missions.empty()) return;
    // A Hide left over from the last showing would otherwise close this one when its wait ends.
    StopRoutines();
    // Has to be set before the object is switched on: OnStart copies it to the object's active
    // state.
    m_IsActive = true;
    m_Following = std::move(missions);
    GUIController::Instance()->EnableEventSystem(true);
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::CurrencyReward, true);
    Owner().SetActive(true);
    if (!m_Panel) {
        m_Panel = &Instantiate(*panel, {.parent = &containerScaler->Owner()});
        m_Item = m_Panel->GetInChildren<PlayerProfileMissionItem>();
    }
    if (!SceneLauncher::IsPuzzle()) popUpFader->Show();
    containerScaler->ScaleUp(durationShow, true, false);
    ShowNext();
}

void EffectMyMissionProgress::ShowNext() {
    // Needs at least one mission waiting; both callers make sure of that.
    m_Mission = m_Following.front();
    m_Following.erase(m_Following.begin());
    m_Panel->DeepChild("Title")->Get<Text>()->SetText(PracticeOptions::GetGameTypeDescription(m_Mission.Theme()));
    parentEffectLines->SetActive(false);
    StopFireworks();
    // Present may have led here itself, by way of TurnToNext. Its handle is replaced then, so
    // turning has to stay its last step.
    m_Presenting = Present();
}

Routine EffectMyMissionProgress::Present() {
    const ESongDifficulty played = SongDataManager::GetCurrentSongDifficulty();
    PlayerMissionScaleKeyData before = BeforeCompletion(m_Mission);
    // Points into `before`, which therefore has to live as long as the fill.
    const int* count = before.Completions(played);
    m_Item->Init(before);
    // Real time, so a slowed or paused game clock doesn't hold up the panel.
    co_await RealSeconds(durationShow + durationPauseBeforeProgress);

    for (float timer = 0; count && timer < durationProgress; timer += Time::UnscaledDelta()) {
        // With a count of 2 and half the duration gone, the bar shows 2.5. ShowResult then sets
        // the exact end.
        m_Item->ShowCompletions(played, static_cast<float>(*count) + timer / durationProgress);
        co_await Frame();
    }
    // With no checkpoint and nothing following, neither branch runs, and the panel stays until a
    // tap.
    if (ShowResult()) {
        parentEffectLines->SetActive(true);
        const auto fireworks = EffectScreenFireworks::Instance();
        if (fireworks) fireworks->Activate(ShortestFireworkWait, LongestFireworkWait);
    } else if (!m_Following.empty()) {
        co_await RealSeconds(durationPauseBeforeNext);
        TurnToNext();
    }
}

bool EffectMyMissionProgress::ShowResult() {
    // Read before Init replaces the old state. Once the result is on show both numbers are equal,
    // so a tap afterwards repeats neither the checkmarks nor the sound.
    const int before = m_Item->CheckpointsReached();
    m_Item->Init(m_Mission);
    const int reached = m_Item->CheckpointsReached();
    // Going from 1 checkpoint to 2 pops up only the checkmark at index 1.
    for (int index = before; index < reached; ++index) m_Item->stretches.at(index).checkmark->Get<SingleScale>()->ScaleUp();
    if (reached <= before) return false;
    SoundManager::Instance()->NormalizeSound();  // the bird has faded it out where a map follows
    SoundManager::Instance()->PlaySoundLevelCompletePopUp(reached);
    return true;
}

void EffectMyMissionProgress::OnClick() {
    if (!m_IsActive || m_Hiding.IsRunning()) return;
    // Stopped first, or Present would go on and turn the page by itself.
    m_Presenting.Stop();
    ShowResult();
    // Drops the missions before the next checkpoint. If none has one the list becomes empty, and
    // the panel hides.
    m_Following.erase(m_Following.begin(), std::ranges::find_if(m_Following, HasReachedCheckpoint));
    if (!m_Following.empty()) return TurnToNext();
    m_Hiding = Hide();
}

void EffectMyMissionProgress::TurnToNext() {
    EventSystem::TurnPage();
    containerScaler->Owner().SetLocalScale({TurningScale, TurningScale, 1});
    containerScaler->ScaleUp(false);
    ShowNext();
}

Routine EffectMyMissionProgress::Hide() {
    StopFireworks();
    if (popUpFader->IsShowing()) popUpFader->Hide();
    containerScaler->ScaleDown(durationHide, false);
    // Leaves time to shrink; OnClick ignores taps meanwhile because this routine is running.
    co_await RealSeconds(durationHide);
    ForceClose();
}

void EffectMyMissionProgress::ForceClose() {
    m_IsActive = false;
    StopFireworks();
    Owner().SetActive(false);
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::CurrencyReward, false);
}
