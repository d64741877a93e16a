#pragma once

#include "engine/objects/component.h"
#include "game/music/theory/note.h"

class BirdieChordPressController;
class ChordObject;
class ContentGetNoteBlock;
class SnakebroGrabbableHeadController;
class SnakebroSpringController;
class SnapController;
class Sprite;
class SpriteRenderer;

// The snake of the chord puzzle. Its neck carries the three slots; pressed by the bird, it plays and judges them.
class SnakebroController : public SingletonComponent<SnakebroController> {
public:
    Ref<Object> headBodyTransform;           // the chord comes out above it
    std::vector<Ref<SnapController>> snaps;  // root, third, fifth; found at its creation
    float pressDuration = 2;
    Asset<Sprite> neutral, happy, sad;
    Ref<SpriteRenderer> face;
    Ref<Object> eyes;  // of the neutral face; the others have their own
    float correctAnswerSpringScale = 1.25f;
    Ref<Object> birdieJumpPosition;

    // ---- From the bird
    void Press(BirdieChordPressController& birdie);
    bool AllSnapsContainNotes() const;
    bool AnswerIsCorrect() const;
    bool IsActiveWrongAnswer() const { return m_IsActiveWrongAnswer; }  // until its blocks are back
    void SetMovementForSoloJumps(bool enable);
    void ReleaseSpringDrag();
    void EnableReferenceSound(bool enable);
    void HideSnapGrids();
    void RefreshNoteFaces();
    ContentGetNoteBlock* NoteBlockGetEffect() const;

    std::vector<Object*> GetSnappedNoteObjects() const;
    void PlaySnappedNotes();
    void ShowDictationGuideEffect();
    void SpawnWrongAnswerNotes(Object& unstableChord);  // when that gives up
    void SetExpression(const Asset<Sprite>& sprite, float duration);

    SnakebroSpringController& Spring() const;
    SnakebroGrabbableHeadController& Head() const;

protected:
    void OnCreate() override;
    void OnStart() override { IdleBreathe(); }
    void OnStep() override;
    void OnLateFrame() override;

private:
    NoteGroup SnappedNotes() const;
    void SetCorrectNotesToFixed();
    Routine PressCoroutine(Ref<BirdieChordPressController> birdie, bool answerIsCorrect);
    Routine DisturbCoroutine();
    void SpawnChord(bool answerIsCorrect);
    void SpawnResultChord(const NoteGroup& notes);
    void SpawnUnstableChord(const NoteGroup& notes);
    Object& PlaceChord(const Template& chord, float upwardSpeed);
    void DeactivateWrongAnswerNotes();
    Routine ExpressionCo(Asset<Sprite> sprite, float duration);
    Routine IdleBreathe();

    Ref<SnakebroSpringController> m_SnakebroSpringController;
    Ref<SnakebroGrabbableHeadController> m_GrabbableHeadController;
    Ref<ContentGetNoteBlock> m_NoteBlockGetEffect;
    Ref<ChordObject> m_PuzzleResultBlock;
    std::vector<Ref<Object>> m_WrongAnswerNonFixedNotes, m_SquashedBlocks;
    float m_UnstableChordDuration = 0;
    bool m_IsIdling = true, m_IsActiveWrongAnswer = false;
};
