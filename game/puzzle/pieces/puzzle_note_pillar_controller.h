#pragma once

#include "engine/objects/component.h"
#include "game/music/theory/note.h"

class NoteObject;
class PuzzleNotePillarCollider;
class SpriteRenderer;
class Sprite;

// A block on a pillar that is dragged up and down: the height picks the note. Its first child is the block's slot.
class PuzzleNotePillarController : public Component {
public:
    Ref<Object> parentNoteSlot;
    Ref<Object> tutorialTargetStart;  // where the hint takes hold of it
    Ref<PuzzleNotePillarCollider> colliderLogic;
    Ref<Object> pillarTransform;                              // the shaft: folds, each a border with its inside as a child
    Ref<Object> grip;                                         // seen while it can be moved
    std::vector<Asset<Sprite>> borderSprites, insideSprites;  // for a quarter, an eighth and a sixteenth

    // ---- Setting up, in this order
    void SetNoteObject(NoteObject* noteObject);  // it carries the solution
    void SetNoteLengthMultiplier(float lengthMultiplier);
    void SetBoundaries(float minY, float maxY);
    void SetNoteList(bool isSongInfoScaleType, Note noteMin, Note noteMax);  // spread evenly between the boundaries
    void SetStartPosition();

    NoteObject* CurrentlySelectedNote() const;
    Note SolutionNote() const { return m_SolutionNoteArray.empty() ? Note::Z : m_SolutionNoteArray.front(); }
    const std::vector<Note>& SolutionNoteArray() const { return m_SolutionNoteArray; }
    float NoteLengthMultiplier() const { return m_NoteLengthMultiplier; }
    bool IsEmptyNote() const { return SolutionNote() == Note::Z; }         // hidden and inert
    const std::vector<float>& Heights() const { return m_ListPositionY; }  // at which it comes to rest, rising
    float SolutionHeight() const { return m_ListPositionY.at(m_SolutionIndex); }
    bool IsAtSolution() const { return m_CurrentIndex == m_SolutionIndex; }

    // ---- Dragging
    void StartPillarDrag();
    void UpdatePillarDrag(float deltaY);  // from where the drag began
    void EndPillarDrag() { UpdatePillarPosition(); }
    void SetPillarNoteIndex(int index);
    bool IsPillarDragged() const { return m_IsPillarDragged; }
    void ClearPillarDragged() { m_IsPillarDragged = false; }

    // ---- For its slot
    void DisableMovement();
    void SetPillarSolved() { m_IsPillarSolved = true; }
    void DisablePillar();
    void EnablePillar();
    bool IsPillarDisabled() const { return m_IsPillarDisabled; }
    bool IsPillarMovementDisabled() const { return m_IsPillarMovementDisabled; }
    bool IsPillarSolved() const { return m_IsPillarSolved; }

    // ---- Its looks
    void ActivateNoteColor();
    void UpdatePillarColor() { SetPillarColor(1); }
    void SetPillarColor(float alpha);
    void Hide();

private:
    void SetPillarSize(float lengthMultiplier);
    void SetNoteGroupOffset();
    int StartIndex() const;
    void UpdateNoteByPosition();
    void UpdatePillarPosition();
    void SetCurrentNoteGroup(int index, bool isPreset);
    std::vector<Note> ShapeOn(Note base) const;  // too short where it runs past the top of the scale
    std::optional<int> DrawWrongIndex() const;
    bool IsRandomWrongNoteIndexValid(int randomIndex) const;
    void UpdatePillarNote();
    void Interrupt();  // whatever sounds

    Ref<NoteObject> m_NoteScript;
    NoteGroup m_CurrentNoteGroup;
    std::vector<Note> m_SolutionNoteArray, m_ListNotes;
    std::vector<float> m_ListPositionY;
    std::vector<int> m_NoteGroupOffset;  // scale steps from each note of the solution to the next
    float m_PillarPosY_Min = 0, m_PillarPosY_Max = 0, m_PillarDragStartY = 0, m_NoteLengthMultiplier = 1;
    int m_CurrentIndex = 0, m_SolutionIndex = 0, m_CurrentRandomWrongIndex = -1;
    bool m_IsSongInfoScaleType = false, m_IsPillarDragged = false;
    bool m_IsPillarDisabled = false, m_IsPillarMovementDisabled = false, m_IsPillarSolved = false;
};
