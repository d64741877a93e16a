#pragma once

#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"
#include "game/music/theory/note.h"

class BoxCollider;
class Grabbable;
class NoteObject;
class PuzzleNotePillarController;
class SnapGuideController;
class SnapGuideSprite;
class SpriteRenderer;
class SpriteWater;

// Where a length stands in a list for a quarter, an eighth and a sixteenth; none for any other.
std::optional<size_t> IndexOfNoteLength(float lengthMultiplier);

// An answer slot: it takes a piece that is let go over it, and knows whether that is the right one.
class SnapController : public Component {
public:
    Ref<SnapGuideController> snapGuideEffect;  // these two are looked for below it where they aren't set
    Ref<SnapGuideSprite> snapGuideSprite;
    Ref<SpriteRenderer> snapRenderer;
    std::vector<Asset<Sprite>> sprites, spritesThick;  // these three: for a quarter, an eighth and a sixteenth
    std::vector<Ref<SpriteRenderer>> spritesGrayed;

    Ref<Object> currentlySnapped;

    // ---- What it wants
    void SetCorrectNotes(Note note) { m_CorrectNotes = {note}; }
    void SetCorrectNotes(std::span<const Note> notes) { m_CorrectNotes.assign(notes.begin(), notes.end()); }
    const std::vector<Note>& CorrectNotes() const { return m_CorrectNotes; }
    Note GetCorrectNote(int index) const;  // Z past the end
    void SetSnapGridLength(float lengthMultiplier);
    float LengthMultiplier() const { return m_CorrectLength; }
    float GetSnapGridColliderWidth() const;
    void ShowSnapGrid(bool enable);
    bool IsVisibleSnapGrid() const;
    void SetIsSetWaterSprite(bool isSet);  // it rides on a wave from the next frame on

    // ---- What it holds
    NoteObject* CurrentNoteObject() const;
    bool IsGridSlotEmpty() const { return !currentlySnapped; }
    bool IsHoldingEmptyNote() const;
    bool IsCorrectNote() const { return m_IsCorrectNote; }
    void TakeBlock(NoteObject& block);                   // judges it and snaps it in, wherever it is
    void SnapObjectToSlot(Object& piece);                // unjudged
    static bool Offer(Grabbable& piece, Vector2 place);  // to a slot that lies there; false where none takes it
    void ReleaseSnappedObject();
    void ReleaseSnappedObject(Grabbable* grabbable);
    bool IsSnappedGrabbableDisabled() const;
    void SetGrabbableDisabled();
    static bool IsBirdieReady();                      // else slots neither take pieces nor give them up
    static bool IsBarredBy(const NoteObject& block);  // it lies before an open slot that is too narrow for it

    // ---- When the bird has landed on it
    bool NoteAnswerConfirmed() const { return m_NoteAnswerConfirmed; }
    void SetNoteAnswerConfirmed(bool isConfirmed) { m_NoteAnswerConfirmed = isConfirmed; }
    void FixNoteOnConfirm();
    void UpdateNoteColor();  // the right block shows its colour

    // ---- One-by-one mode
    void DisableSlot();
    void EnableSlot();
    void ChangeGridColorAndPulse();
    void ChangeSpriteToThick();
    void ChangeSpriteToDisabled();
    void DisableGraySprites();
    void DoPulse();
    void ShowArrow();

    PuzzleNotePillarController* PillarController() const;  // whose top it is, or none

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;  // only while it rides on the water
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    bool WouldTake(Grabbable& piece) const;
    void Take(Grabbable& piece);
    bool IsNearestTaker(Grabbable& piece, const Collider& pieceCollider) const;
    bool Fits(const NoteObject& block) const;
    void ShowOutline(const std::vector<Asset<Sprite>>& byLength);

    std::vector<Note> m_CorrectNotes;
    float m_CorrectLength = 1, m_StartPosY = 0;
    Ref<NoteObject> m_CurrentNoteObject;
    Ref<SpriteWater> m_CurrentWaterSprite;
    bool m_IsCorrectNote = false, m_NoteAnswerConfirmed = false, m_SnapObjectDisabled = false, m_IsSetWaterSprite = false;
};
