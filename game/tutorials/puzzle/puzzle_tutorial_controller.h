#pragma once

#include "engine/objects/component.h"
#include "game/tutorials/hint_hand.h"
#include "game/types/tutorial_types.h"

class NoteObject;

// What a hint inside a puzzle points at. Each kind of hint reads its own few.
struct PuzzleHintTargets {
    Ref<Object> avatar = {}, creature = {};
    Ref<Object> block = {}, fixedBlock = {}, slot = {};
    Ref<Object> head = {};              // of the snake
    std::optional<Vector3> place = {};  // in the river
    std::vector<Ref<Object>> steps = {}, blocks = {}, slots = {}, pillars = {};
};

// A place for the finger: beside an object, which it follows, or without one a point of the world.
struct HintSpot {
    Ref<Object> object = {};
    Vector3 offset = {};

    Vector3 At() const { return object ? object->Position() + offset : offset; }
};

// The base of the hands inside a puzzle. Once started it repeats its kind's Demonstrate until that kind IsTutorialDone.
// A finger of the child, the bird's run or the creature's tune break a demonstration off at once: the hand leaves the screen,
// and begins anew when all is calm. So a kind only says what the hand does, and what the child has to do.
class PuzzleTutorialController : public Component {
public:
    EPuzzleTutorialType tutorialType = EPuzzleTutorialType::MaxValue;
    int orderId = 0;
    Vector3 pivotPointOffset{0.1f, -0.12f},
        birdiePointOffset{0.1f, 0.6f};  // of the finger, from a block and from the bird's feet
    float lerpCoefficient = 0.05f;
    Vector3 handScaleDefault{1, 1, 1}, handScaleDown{0.75f, 0.75f, 1};

    virtual void Init(const PuzzleHintTargets& targets) { m_Targets = targets; }
    void Begin();
    void Abort();  // at once and for good
    virtual void SetFinished() {}
    void SetPuzzleSolved() { m_IsPuzzleSolved = true; }
    void EnableHandSprite(bool enable) { m_IsSpriteEnabled = enable; }

    bool IsStarted() const { return m_IsStarted; }
    bool IsFinished() const { return m_IsFinished; }
    const PuzzleHintTargets& Targets() const { return m_Targets; }

protected:
    void OnCreate() override;
    void OnLateFrame() override;

    // ---- What a kind says
    virtual Routine Demonstrate() = 0;  // once; the hand leaves by itself afterwards
    virtual bool IsTutorialDone() = 0;  // asked every frame until it is true; also true where it has nothing to point at
    virtual void OnBegin() {}
    virtual void OnDemonstrationEnd() {}  // also where it was broken off
    virtual void OnEnd() {}
    virtual float StartDelay() const { return 0; }
    virtual float RepeatDelay() const { return TutorialDelay(); }
    virtual bool IsHeldUp() const;
    virtual bool IsInvisible() const;

    // ---- Gestures. The first two do nothing where a spot is out of reach, but wait, and bring the puzzle back into view.
    Routine Tap(HintSpot spot);
    Routine Drag(HintSpot from, HintSpot to, float arcHeight = 0);
    Routine MoveTo(HintSpot spot) { return MoveTo(spot, {.share = lerpCoefficient}); }
    Routine MoveTo(HintSpot spot, Glide glide);
    Routine FlickAndHold(int holdSteps = 5);  // these two with all of its hands
    Routine ReleaseFlick(int passes = 7, float share = 0.3f, int holdSteps = 5);
    Routine BringIntoView();
    void PlayDragSound() const;
    void Sound(NoteObject& block) const;  // as a tap does

    HintSpot SpotOn(Object* piece) const { return {piece, pivotPointOffset}; }
    HintSpot BirdSpot() const { return {m_Targets.avatar, birdiePointOffset}; }
    static bool IsInView(const HintSpot& spot);
    static bool IsInReach(const HintSpot& spot);  // also under no button
    static bool IsBirdRunning();
    static bool IsChordRight();
    static float TutorialDelay();

    PuzzleHintTargets m_Targets;
    std::vector<Ref<HintHand>> m_Hands;
    bool m_IsEnableSounds = true;

private:
    Routine Run();
    Routine Rest(float seconds);
    Routine WaitForCalm();
    Routine Retreat();
    Routine Bend(HandPose pose, int passes, float share);
    void Watch();
    void Park();
    bool IsAudible() const { return m_IsEnableSounds && m_Hands.at(0)->IsShown(); }

    Ref<Object> m_IdlePosition;
    bool m_IsStarted = false, m_IsDone = false, m_IsFinished = false, m_IsPuzzleSolved = false;
    bool m_IsSpriteEnabled = true, m_IsParked = true;
};
