#pragma once

#include "engine/objects/component.h"
#include "game/progression/missions/player_mission_scale_key_data.h"

class Image;
class Text;

// A mission as a row: key and scale, and three stretches that each end at a checkpoint. Template: "progress/mission_row".
class PlayerProfileMissionItem : public Component {
public:
    struct Stretch {
        Ref<Image> fill;
        Ref<Object> checkmark;
    };

    bool isPuzzleEndMissionProgress = false;  // in the effect it has no button
    Ref<Text> textKey, textScale;
    Ref<Text> textThemeCenter;                     // in their place for rhythm, which has neither
    std::vector<Stretch> stretches;                // Easy, Medium, Hard
    Color colorProgressFill, colorProgressShadow;  // the second for what was done ahead of its stage
    Ref<Object> parentButtonPlay, parentButtonCompleted;

    void Init(const PlayerMissionScaleKeyData& missionData);
    void ShowCompletions(ESongDifficulty difficulty, float completions);  // on its way to the next whole one
    int CheckpointsReached() const;
    void OnButtonPlay();

private:
    PlayerMissionScaleKeyData m_Mission;
};
