#pragma once

#include "engine/objects/component.h"
#include "game/music/theory/note.h"

class BoxCollider;
class NoteBlockLook;
class SortingGroup;

// What every block has: a length, a face and a place in the drawing order. Its paper is the NoteBlockLook's.
class NoteBaseObject : public Component {
public:
    bool isMuted = false;            // its own plays are silent; a tap still sounds
    bool isDisableTapSound = false;  // not even that
    Ref<Object> topSide;             // where the bird lands
    Ref<NoteBlockLook> look;
    int sortingOrderFrontAddition = 1;

    void SetNoteLength(float multiplier);  // in quarter notes
    virtual void SetNote(Note) {}
    virtual void SetNote(const NoteGroup&) {}

    int NoteLength() const { return m_NoteLength; }  // in sixteenths
    float NoteLengthMultiplier() const { return m_NoteLengthMultiplier; }
    int NoteOrderId() const { return m_NoteOrderId; }  // its place among the free blocks
    void SetNoteOrderId(int id) { m_NoteOrderId = id; }

    float GetNoteBlockWidth() const;
    float GetNoteBlockHeight() const;
    Vector3 GetTopSidePosition() const { return topSide->Position(); }
    void EnableCollisionBox(bool enable);

    void HideSprites();  // for good
    bool IsHiddenNote() const { return m_IsHiddenNote; }
    void SetSortingOrderInFront(int order);
    void SetSortingOrderDefault() { SetSortingOrderInFront(0); }

protected:
    struct Face {
        bool isNeutralColor = false, isEmptyNote = false;
    };

    void OnReset() override;
    void ShowCorrectNoteFace(const NoteGroup& noteGroup, Face face);

    std::string m_NoteBlockLetter, m_NoteBlockNumber;  // of a block of two or three notes

private:
    std::string FaceText(const NoteGroup& noteGroup) const;  // empty for the smiley

    int m_NoteLength = 4, m_NoteOrderId = 0;
    float m_NoteLengthMultiplier = 1;
    int m_FrontOrder = 0;  // what has been added to its sorting order
    bool m_IsHiddenNote = false;
};
