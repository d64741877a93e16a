#pragma once

#include "engine/drawing/animation/curve.h"
#include "engine/drawing/sorting_layer.h"
#include "engine/objects/component.h"

class PuzzleBaseController;
class SpriteWater;

// How a block swims, is pinned to a wave, and sinks. Off, it ignores the water.
class InteractsWithWater : public Component {
public:
    float buoyancy = 40;           // for each unit of depth
    float submergedAirForce = 40;  // presses it down while it is above the surface
    float submergedDrag = 3, airDrag = 1;
    float partingForce = 14;  // between two blocks of which one lies on the other, so that it slides in beside it
    Curve tapJumpCurve;
    float tapJumpHeightBlocks = 0.75f, tapJumpDuration = 1;

    void SetSubmerged(float surfaceY);
    void ResetSubmerged();
    bool IsSubmerged() const { return m_Now.isSubmerged; }
    void SetWaterSpriteLayers();
    void SetReady(bool isReady);
    bool IsReady() const { return m_Now.isReady; }  // the river isn't spreading it

    void SetLevelController(PuzzleBaseController* builder);  // who brings it back after it has sunk
    void Sink();
    bool IsSinking() const { return m_Now.isSinking; }

    // ---- Pinned
    void SetAsFixedNote();
    bool IsFixedNoteBlock() const { return m_Now.isFixedNoteBlock; }
    void SetIsFixedFollowWaterSprite(bool isFollowing);
    void TouchInteraction();  // it may hop
    bool IsFixedTouchJump() const { return m_Now.isFixedTouchJump; }
    void SetIsFixedTouchJump(bool isJumping) { m_Now.isFixedTouchJump = isJumping; }

protected:
    void OnStep() override;
    void OnFrame() override;
    void OnReset() override;
    void OnContactBegin(const Contact& contact) override;
    void OnContactEnd(const Contact& contact) override;

private:
    struct State {
        float surfaceY = 0, tapJumpTimer = 0, underwaterTime = 0;
        std::optional<Vector2> letGoAt;  // by the last finger; none once it slips or sinks
        std::optional<Vector2> pin;      // none until the frame after pinning
        bool isSubmerged = false, isReady = true, isSinking = false;
        bool isFixedNoteBlock = false, isFixedFollowWaterSprite = false, isFixedTouchJump = false;
        bool isLeapingOut = false;
    };

    void Swim();
    void StayWhereLetGo();
    void StandUpright();
    bool LeapOut();
    void SlipOffTheBank();
    void MakeRoom();
    bool IsSqueezedBy(const Object& other) const;
    Routine SinkAndReturn();
    float WaveOffset() const;

    State m_Now;
    std::vector<Ref<Object>> m_TouchedBlocks;
    Ref<SpriteWater> m_CurrentWaterSprite;
    Ref<PuzzleBaseController> m_LevelController;
};
