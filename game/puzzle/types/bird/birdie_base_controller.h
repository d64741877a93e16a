#pragma once

#include <optional>
#include <span>

#include "engine/objects/component.h"
#include "engine/objects/recovers.h"
#include "game/types/piece_types.h"

class BirdieController;
class BoxCollider;
class InstantiateOnVictory;
class NoteObject;
class PuzzleBaseController;
class PuzzleCreature;
class RigidBody;
struct NoteGroup;

// What the bird does in a puzzle: it walks in, plays and judges the answer when it is tapped, counts the mistakes and leaves.
// Each kind of puzzle has a subclass, which jumps over its answer and then starts one of the four outcomes.
class BirdieBaseController : public SingletonComponent<BirdieBaseController>, public Recovers {
public:
    using Objects = std::vector<Ref<Object>>;

    // ---- From the builder
    virtual void Init(PuzzleBaseController& levelController);  // its last step: the walk-in begins
    Routine ShowBirdAppearHops();
    void OnPuzzleStarted();
    virtual void RefreshNoteFaces() {}
    void ResetMyPuzzleMistakes() { m_MyPuzzleMistakes = 0; }

    // ---- From the player
    virtual void Activate() { Activate(false); }  // the tap on the bird
    virtual void PuzzleVictoryFlyAway();          // ends a solved puzzle
    void PuzzleVictoryFadeOut();                  // the same without the flight; once
    void CheatSkipPuzzle();
    void CheatSkipLevel();

    void Ready(bool isReady, bool isBirdieJumping = false);
    void SoloTapPreparations(bool isJumping);
    void EnableGameContent(bool enable, bool immediate);  // behind the on-screen keyboard
    void ResetGameContent();
    void UpdatePuzzleTempo();

    bool IsDoneIntroWalk() const { return m_IsDoneIntroWalk; }
    bool IsActive() const { return m_Active; }  // it plays or judges an answer; stays set after one with nothing to jump on
    bool IsJumpingOnBlocks() const { return m_IsJumpingOnBlocks; }
    BirdieController* GetBirdieController() const;
    BoxCollider* GetAnswerCollider(int index) const;  // none outside the list

    // Seconds until the landing on that step, with one beat of lead-in.
    static float CalculatePuzzleScrollingDuration(std::span<const NoteGroup> solutionNotes,
                                                  std::span<const float> solutionLengthMultipliers, int lastValidIndex,
                                                  float defaultJumpTime);

protected:
    bool NewestWins() const override { return true; }
    void OnCreate() override;
    void OnRoutineFailed(std::string_view routine) override;  // the player may go on

    // ---- Starting an answer
    void Activate(bool isJumping);
    virtual const Objects& FindMelodyAnswerObjects();          // into m_AnswerObjects: blocks and empty slots, from the left
    virtual bool AnswerEqualsSolution(const Objects& answer);  // passes over empty slots
    bool FitsStep(const NoteObject& block, int step) const;
    virtual void PrepareNoteMovementForJumping();
    static void SetNoteMovementForJumping(const Objects& answerObjects, bool enable);
    static void SortFromLeft(Objects& objects);
    virtual void SetTotalSongScrollindDuration();
    virtual void UpdatePuzzleTrackNotes();
    virtual void UpdatePuzzleTrackNotes(int lastValidIndex);
    virtual void SetDefaultMass() {}
    virtual void DeactivateNoteCollisionSounds() {}
    virtual void ActivateNoteCollisionSounds() {}
    Routine WaitForAutoZoom();

    // ---- Single jumps. Without a time they take a beat.
    Routine JumpTowardsPosition(Ref<Object> target);
    Routine JumpTowardsPosition(Vector2 target, std::optional<float> seconds = {});
    Routine DoIdleHops(int hopCount, bool isRandomFlyAnimation);

    // ---- A row of blocks
    enum class EOutcome { Correct, Incomplete, Wrong };

    bool CollectAnswerColliders();                 // false where there is nothing to jump on
    Routine HopOverAnswer();                       // along the curve that the body has been given
    virtual void LandOn(int /*index*/) {}          // in the answer
    float FinalJumpTime(int lastJumpIndex) const;  // the last note and the rests after it; at least a beat

    static bool DrawsUnstable(bool isAlways);  // whether a wrong block wobbles before it floats again

    // ---- After the last landing
    virtual void FinalNoteBlockJump(bool isCorrect);
    void LockSolvedPuzzle();  // the same ahead of the jump, where one block is the whole answer
    void StopSoloJumpTracks();
    void ScrollBackToStart();  // the camera, in the time of the jump back
    Routine OnJumpingOnCorrectAnswer(std::optional<float> jumpSeconds = {});
    Routine OnJumpingOnWrongAnswer(bool isFixedNote = false);  // a fixed block costs nothing
    Routine OnJumpingOnPartialAnswer();
    Routine OnFirstNoteEmpty();

    virtual Routine JumpIntoScene();
    virtual void OpenEndScenario();
    Routine OnFinishWrongAnswer(bool isFixedNote);
    Routine OnFinishWrongAnswerLoseHeart();
    virtual void ReadyForNextTry();  // the end of a wrong and of a partial answer

    // ---- Effects
    void ShowEffect(EffectType type);
    void ShowJumpStartEffects();
    void ShowWrongNoteBlockEffect();
    void ShowWrongNoteBlockEffect(Vector3 position);
    void ShowDictationCreatureFrustrated();

    Ref<PuzzleBaseController> m_PuzzleController;
    Ref<BirdieController> m_BirdieController;
    Ref<RigidBody> m_Body;
    Objects m_AnswerObjects, m_MainTrackPlaybackNotes;
    std::vector<Ref<BoxCollider>> m_ListAnswerColliders;  // of the blocks that it lands on, in that order
    int m_BeatsPerMinute = 0;
    float m_DefaultJumpDuration = 0, m_EmptyBarJumpDuration = 0;  // seconds of a beat and of a bar
    float m_TotalSongScrollingDuration = 0;
    int m_FirstWrongStepIndex = -1, m_LastSolutionNoteBlockIndex = 0;
    bool m_Active = false;

private:
    PuzzleCreature* Creature() const;  // may be none
    void ReadTempo();
    void SoloJumpZoomPreparations();
    void TakeOffTowards(float x);

    void WalkInAgain(std::string_view failed);
    void PlaceForWalk();
    Routine WalkIn();
    void ShootNotesOnce();
    Routine ShowDictationNpcIntro();
    Routine OnPuzzleStartedWithIntroSpinDone();

    Routine JumpBackToStart();
    void RestAfterJumps();

    void Celebrate();
    void ShowPuzzleEndBubble();
    Routine WaitForOutroTap();
    Routine OnPuzzleVictoryFlyAway();
    Routine OnCheatCorrectAnswer();
    Routine PuzzleInstrumentFadeOut(float duration);

    Ref<InstantiateOnVictory> m_VictoryObject;
    int m_MyPuzzleMistakes = 0;
    bool m_IsDoneIntroWalk = false, m_IsJumpingOnBlocks = false, m_IsCheatSkipPuzzle = false, m_IsEnabledLoseHearts = false;
    bool m_HasShotNotes = false, m_HasWalkedInAgain = false, m_IsFlyingAway = false, m_HasLeft = false;
};
