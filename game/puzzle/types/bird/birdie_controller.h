#pragma once

#include <optional>

#include "engine/objects/component.h"
#include "game/puzzle/types/bird/jump_curve.h"
#include "game/types/level_type.h"
#include "game/types/piece_types.h"

class Animator;
class BirdieBaseController;
class BodyAnimationController;
class BoxCollider;
class NoteObject;
class PlayerAccessories;
class RigidBody;

// The bird's body: its tap, looks, sounds and collisions, and the jumps on which its BirdieBaseController sends it.
class BirdieController : public SingletonComponent<BirdieController> {
public:
    using Objects = std::vector<Ref<Object>>;

    Ref<Animator> myAnimator;
    float riverJumpGravityScale = 6;
    float myColliderWidthIdle = 1.5f, myColliderWidthDefaultJumping = 0.16f;
    float myColliderWidthMelodyJumping = 1, myColliderWidthRiverJumping = 1;
    float idleHopForce = 12.5f, idleHopForceMin = 4.5f, idleHopForceMax = 7.5f;  // upward speeds
    Vector2 walkVelocity{3, 3.5f};
    float maxFallingVelocity = 40;
    float landingVolumeScale = 0.01f;           // for each squared unit of speed
    Curve jumpCurvePhraseStepHeightMultiplier;  // by the length of a note, up to a quarter
    float phraseBlockJumpWidthMultiplier = 0.5f, phraseBlockJumpOffsetMultiplier = 1.8f, phraseBlockGapJumpMultiplierMin = 1;
    float soloJumpCurveKeyTangentCheckY = 9.9f, soloJumpCurveKeyTangentMinY = 9;
    float soloJumpCurveKeyTangentSmallMultiY = 2, soloJumpCurveKeyTangentBigMultiY = 2.5f;

    // ---- Taps and the input's switches
    void OnColliderTouchUp(Object* clicker);
    void Ready(bool isReady);
    void EnableGameControls(bool enable);
    void EnableOutroTap(bool enable);
    void EnablePuzzleEndControls();
    bool IsReady() const { return m_Ready; }
    bool IsIntroFinished() const { return m_IsIntroFinished; }
    void SetIntroFinished(bool isFinished) { m_IsIntroFinished = isFinished; }

    // ---- Collisions with blocks
    void ResetCollisions();        // none
    void DisableNoteCollisions();  // none either, but single blocks can be enabled
    void EnableNoteCollision(Object& selectedNote, bool enable);
    void EnableNoteCollisions(const Objects& selectedNotes);  // these alone
    void EnableCollision(Collider* otherCollider, bool enable);

    // ---- Looks and posture
    void ShowWalkAnimation(bool enable);
    void ShowFlyingAnimation(bool enable);
    void SetJumpAnimation(bool toTheLeft);
    void ShowLanding();  // a squash
    void ShowHop();      // a squash and off again
    void TurnSoloRight();
    void FreezeHorizontalMovement(bool enable);
    void EnableRiverGravityScale(bool enable);

    // ---- Sounds and effects
    void Tweet();
    void ShortTweet();
    void Frustrated();
    void EnableLandingSound(bool enable) { m_EnableLandingSound = enable; }
    void PlayLandindSound();
    void OnLanding(float volume);
    void ShowParticleEffect(EffectType type);
    void ShowParticleEffect(EffectType type, Vector3 position);
    void SpawnFeathers() { ShowParticleEffect(EffectType::BirdFeather); }
    void OnVictory();
    void OnWrongAnswer();

    // ---- Single jumps. An object as the target may move.
    Routine JumpToTarget(Ref<Object> target, float seconds);
    Routine JumpToTarget(Vector2 target, float seconds);
    float TakeBeatJumpTime(int beatsPerMinute);  // seconds of a beat, unless the default or a forced tempo holds
    Routine OnPuzzleOutroJumpAway();
    void SetDefaultJumpTempo(bool isDefault) { m_IsDefaultJumpTempo = isDefault; }
    // Each for the next jump only.
    void SetJumpPeakExtraOffset(float offset) { m_JumpPeakExtraOffset = offset; }
    void SetForcedJumpTempo(int beatsPerMinute) { m_ForcedJumpTempo = beatsPerMinute; }

    // ---- The way over an answer. While the answer's track plays it keeps in step with that, whenever the following begins.
    void CreateJumpCurve(const Objects& answerObjects, int lastValidObjectIndex, float defaultJumpTime);
    void CreatePhraseBlockJumpCurve(const Objects& answerObjects, int lastValidObjectIndex, float defaultJumpTime);
    bool UpdateSoloJumpCurvePosition();  // once a frame; true at a landing
    bool IsSoloJumpCurveFinished() const { return m_IsSoloJumpCurveFinished; }
    int GetCurrentNoteLandingIndex() const;  // in the answer; -1 for none
    int GetLastNoteLandingIndex() const;
    float GetNoteBlockJumpPeakOffset() const;
    int SecondPhraseBlockLandingStep() const { return m_SecondPhraseBlockLandingStep; }  // from 1; 0 for none
    float PhrasePuzzleGoalJumpDuration() const { return m_PhrasePuzzleGoalJumpDuration; }

    Vector3 MyPosition() const { return Owner().Position(); }
    BirdieBaseController* GetBirdieBaseController() const;
    PlayerAccessories* GetPlayerAccessories() const;

protected:
    bool NewestWins() const override { return true; }
    void OnCreate() override;
    void OnStep() override;
    void OnContactBegin(const Contact& contact) override;

private:
    struct SingleJump {
        Vector2 target;
        Ref<Object> movingTarget = {};
        float height = 0, duration = 0;
    };

    void OnTouchUp();
    void FlyAwayOnTap();
    void SetTapColliderWidth(bool isWaiting);
    Routine PlayWalkingSteps();
    Routine ShowMood(const char* clip, float seconds);

    SingleJump PlanJump(Vector2 target, Ref<Object> movingTarget, float duration);
    Routine Fly(SingleJump jump);
    void PlaceAt(Vector2 position);
    JumpCurve::Shape CurveShape() const;
    void BeginCurve();
    void ApproachDueBlock();
    float NextCurveTime() const;

    ELevelType m_PuzzleType = ELevelType::Empty;
    Ref<RigidBody> m_Body;
    Ref<Collider> m_Collider;
    Ref<BoxCollider> m_TapCollider;
    Ref<BodyAnimationController> m_BodyAnimController;
    float m_DefaultGravityScale = 1;

    JumpCurve m_JumpCurve;
    float m_SoloJumpCurveDuration = 0, m_SoloJumpCurveTimer = 0, m_PhrasePuzzleGoalJumpDuration = 0;
    int m_CurrentNoteApproachArrayIndex = -1, m_CurrentNoteLandingArrayIndex = -1, m_SecondPhraseBlockLandingStep = 0;
    bool m_IsSoloJumpCurveFinished = false;

    float m_JumpPeakExtraOffset = 0;
    std::optional<int> m_ForcedJumpTempo;
    bool m_IsDefaultJumpTempo = false, m_EnableLandingSound = false, m_IsIntroFinished = false, m_Ready = false;
    bool m_IsGameControlsEnabled = false, m_IsEnableOutroTap = false, m_IsInMood = false;
};
