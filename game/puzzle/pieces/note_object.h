#pragma once

#include "game/puzzle/pieces/note_base_object.h"

class Grabbable;
class InteractsWithWater;
class PuzzleNotePillarCollider;
class PuzzleNotePillarController;
class SmoothSpriteColor;
class SnapGuideController;
class SpriteRenderer;

// The block that a child drags: its notes, its colour, and when it sounds.
class NoteObject : public NoteBaseObject {
public:
    std::vector<Ref<SmoothSpriteColor>> smoothColors;  // its coloured papers, the lowest note's first
    std::vector<Ref<SpriteRenderer>> neutralColorLines;
    NoteGroup noteGroup;
    bool playOnEnable = true;
    float tapVolume = 1;
    float cooldownTime = 0.5f;           // after a contact's sound, for that layer
    bool isIntroCollisionSound = false;  // it is falling into the scene, and sounds where it lands
    bool isIgnoreCollision = false;
    bool enableNoteCollisionSounds = false, enableGroundCollisionSounds = false;
    bool isPuzzleNoteBlock = true;  // a tap shows an effect
    Ref<SnapGuideController> snapGuideController;

    // ---- What it is
    void SetNote(Note note) override;
    void SetNote(const NoteGroup& group) override;
    Note GetNote() const { return noteGroup.First(); }  // the first
    void SetAsEmptyNote(bool isFixedObject = true);
    bool IsEmptyNote() const { return m_IsEmptyNote; }
    void SetAsJokerNote();  // unless the puzzle has all its jokers
    void SetJokerNoteValue();
    bool IsJokerNote() const { return m_IsJokerNote; }
    int JokerNoteValue() const { return m_JokerNoteValue; }

    // ---- Colour and face. Neutral hides the note.
    bool IsNeutralColor() const { return m_IsNeutralColor; }
    void SetIsNeutralColor(bool isNeutral);  // the mark and the face, not the colour
    void SetNeutralColor();
    void SetCorrectColor();       // always with a flash
    void ShowCorrectNoteColor();  // only where it is neutral
    virtual void RefreshColor();
    void UpdateNoteColor();
    virtual void SetSingleColor(Color color);
    void ShowNeutralColorLines(bool enable);
    void RefreshNoteFace();
    void RefreshNoteFaceAfterDisable();
    virtual void HighlightSprite();
    void ResetHighlight();
    void SetNoteDrawOrderVersusPlayer(bool isNotesInFront);

    // ---- Sound
    void Play() { PlayAtVolume(1); }
    virtual void PlayAtVolume(float volume);  // with a flash; nothing while it is muted
    void PlayNoteSound(float volume = 1);
    void PlayShootNote();
    void ShowNoteBlockTapEffect();
    void EnableCollisionSounds(bool enable) { enableNoteCollisionSounds = enableGroundCollisionSounds = enable; }
    static bool IsPlayingDictation();  // of either creature
    static void StopDictation();

    // ---- Fingers
    virtual void OnColliderTouchDown(Object* clicker);
    virtual void OnColliderTouchUp(Object* /*clicker*/) {}
    void SetGrabbed(Object* grabbedBy);
    bool IsDisabled() const { return m_IsDisabled; }  // it answers no touch
    void SetIsDisabled(bool isDisabled) { m_IsDisabled = isDisabled; }

    // ---- Movement
    Grabbable* GetGrabbable() const;
    bool IsFixed() const;
    void SetIsFixed(bool isFixed);
    bool IsTouchInteractionDisabled() const;
    Object* SnappedTo() const;
    void PrepareMovementForSoloJumps();
    void SetMovementForSoloJumps(bool enable);
    void FreezeAllMovement();  // these two make a static body dynamic
    void FreezeHorizontalMovement();

    // ---- In the river
    InteractsWithWater* WaterInteraction() const;
    bool IsFixedWaterBlock() const;
    void SetAsFixedWaterNote();
    void EnableFixedWaterNoteFloat(bool enable);
    void WaterBlockInteraction();

    // ---- On a pillar
    PuzzleNotePillarController* PillarController() const;
    void SetPillarController(PuzzleNotePillarController* pillar);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnReset() override;
    void OnContactBegin(const Contact& contact) override;
    void OnContactEnd(const Contact& contact) override;

    void PlayTapSound();
    void StandUpToHeldBlock(const Contact& contact);

private:
    struct Cooldown {
        Layer layer;
        int64_t end;  // in units of game time
    };

    Grabbable* PushedByHeldBlock(const Contact& contact) const;  // its own, where it is loose and the other is held
    void PlayContactSound(const Contact& contact);
    bool IsCoolingDown(Layer layer) const;
    void CoolDown(Layer layer);
    Routine EndIntroCollisions();
    bool SoundsAsJoker() const;

    std::vector<Cooldown> m_Cooldowns;
    Ref<PuzzleNotePillarController> m_PillarController;
    int m_JokerNoteValue = 0;
    bool m_IsNeutralColor = false, m_IsEmptyNote = false, m_IsJokerNote = false, m_IsDisabled = false;
};
