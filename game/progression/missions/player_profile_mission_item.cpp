/*
 * Shows one mission as a row and hands a press of its button to the profile pop-up. Init keeps a
 * copy of the mission, and the checkpoints and the difficulty of the run are derived from that
 * copy, so Init must run first and again whenever the counts have changed. ShowCompletions can
 * then move a single bar without touching colours, checkmarks or the copy.
 */
#include "game/progression/missions/player_profile_mission_item.h"

#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/options/practice_options.h"
#include "game/progression/bar_share.h"
#include "game/progression/missions/player_mission_manager.h"
#include "game/progression/profile/profile_pop_up_old.h"

RECORD(PlayerProfileMissionItem::Stretch, fill, checkmark)
COMPONENT(PlayerProfileMissionItem, Component, isPuzzleEndMissionProgress, textKey, textScale, textThemeCenter, stretches,
          colorProgressFill, colorProgressShadow, parentButtonPlay, parentButtonCompleted, OnButtonPlay)

namespace {
// Easy, Medium and Hard must be consecutive in the enum, as the result indexes stretches. Max has
// to lie above them, since CheckpointsReached passes it in for a mastered mission.
int StretchOf(ESongDifficulty difficulty) { return static_cast<int>(difficulty) - static_cast<int>(ESongDifficulty::Easy); }
}  // namespace

void PlayerProfileMissionItem::Init(const PlayerMissionScaleKeyData& missionData) {
    m_Mission = missionData;
    const bool isRhythm = m_Mission.Theme() == ELevelType::RiverMelody;
    for (const Ref<Text>& text : {textKey, textScale}) text->Owner().SetActive(!isRhythm);
    textThemeCenter->Owner().SetActive(isRhythm);
    textKey->SetText(NoteManager::GetScaleKeySimpleText(m_Mission.ScaleKey()));
    textScale->SetText(NoteManager::Instance()->GetScaleTypeText(m_Mission.ScaleType()));
    textThemeCenter->SetText(PracticeOptions::GetGameTypeDescription(m_Mission.Theme()));

    for (const auto difficulty : {ESongDifficulty::Easy, ESongDifficulty::Medium, ESongDifficulty::Hard}) {
        const int index = StretchOf(difficulty);
        // Completions gives no null for these three difficulties, so it can be dereferenced.
        ShowCompletions(difficulty, static_cast<float>(*m_Mission.Completions(difficulty)));
        // With 5 repeats, 5/2/1 has reached one checkpoint: stretch 0 is filled and checked,
        // stretch 1 is the current one in the fill colour, and stretch 2 shows its one early
        // completion in the shadow colour.
        stretches.at(index).fill->color = index > CheckpointsReached() ? colorProgressShadow : colorProgressFill;
        stretches.at(index).checkmark->SetActive(index < CheckpointsReached());
    }
    const bool isMastered = m_Mission.GetCurrentMissionDifficulty() == ESongDifficulty::Max;
    parentButtonPlay->SetActive(!isMastered && !isPuzzleEndMissionProgress);
    parentButtonCompleted->SetActive(isMastered);
}

void PlayerProfileMissionItem::ShowCompletions(ESongDifficulty difficulty, float completions) {
    const auto repeats = static_cast<float>(PlayerMissionManager::Instance()->missionDifficultyRepeatScaleKey);
    // Fractions are allowed, so a bar can glide: 2.5 of 5 completions fill half of it.
    SetBarShare(stretches.at(StretchOf(difficulty)).fill->Rectangle(), completions / repeats);
}

int PlayerProfileMissionItem::CheckpointsReached() const { return StretchOf(m_Mission.GetCurrentMissionDifficulty()); }

void PlayerProfileMissionItem::OnButtonPlay() {
    ProfilePopUpOld::Instance()->PlayMissionRun(m_Mission, m_Mission.GetCurrentMissionDifficulty());
}
