#pragma once

#include "engine/objects/component.h"
#include "game/music/theory/note.h"
#include "game/types/piece_types.h"

class Camera;
class LineRenderer;

// The piano roll on which puzzles are laid out: a row for each note of the current scale, the lowest at y 0.
class GridManager : public SingletonComponent<GridManager> {
public:
    Ref<Camera> myCamera;  // none: the main one
    float normalLineSize = 0.03f, beatLineSize = 0.04f;
    float slotSize = 1.14f;                  // the width of a quarter note
    float vericalSlotSizeMultiplier = 0.5f;  // a row's height, as a share of that
    float gridPosZ = 2;
    Ref<Object> gridParentTransform;  // of the lines; none: its own object

    float PuzzleSlotSizeVertical() const { return slotSize * vericalSlotSizeMultiplier; }

    void Init();  // for each puzzle
    void Clear();
    void SetPuzzlePianoRollNotes();  // after each change of the scale

    // ---- Places in the world
    float GetBorderValue(EScreenBorder border) const;
    float GetPuzzleGridNotePositionY(Note note) const;  // 0 for a note without a row
    // Of those that the puzzle's instrument has; the lower of two equally near, and Z where there is none.
    Note GetClosestGridNoteFromPosY(float targetPosY) const;

    // ---- The lines; they are made only where the Tuner shows them
    void DrawPuzzleGrid();
    void RefreshPuzzleGridVisuals(float firstPuzzleNoteBlockPosX);  // beats count from that block's column
    void HidePuzzleGrid();

private:
    Camera& ViewCamera() const;
    LineRenderer& DrawLine(Vector2 start, Vector2 end, std::string_view name);
    void SetLineStyle(LineRenderer& line, bool isBeat) const;

    std::vector<Note> m_Rows;
    std::vector<Ref<LineRenderer>> m_VerticalPuzzleLines, m_HorizontalPuzzleLines;
};
