#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

class Animator;
class AssetPipelineSpawner;
class SpriteRenderer;

// The colours of one world's stage.
struct StageLook {
    EWorldType worldType = EWorldType::Natural;
    Color podium, wall, curtain, step, floor;
    std::vector<Color> rings, lamps;  // the rings from the innermost
};

// Paints the stage for the current world, and seats an audience that hops while the band plays.
class StageDecor : public Component {
public:
    std::vector<StageLook> looks;  // the first also for a song of no world
    // All sprites on and below these take that colour.
    std::vector<Ref<Object>> podiums, walls, curtains, steps, floors, rings;
    std::vector<Ref<AssetPipelineSpawner>> audienceRows;

    void Init();
    void SetPlaying(bool isPlaying);
    const StageLook& Look() const;

private:
    std::vector<Ref<Animator>> m_Audience;
};
