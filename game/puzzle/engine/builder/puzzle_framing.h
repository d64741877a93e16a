#pragma once

#include <functional>

#include "game/puzzle/screen/puzzle_close_up.h"
#include "game/puzzle/screen/puzzle_controls.h"

// How the camera frames a puzzle: it is told what must be seen and where buttons lie over that, and answers with views. Lengths
// are quarter notes, and a size is half of a view's height.
class PuzzleFraming {
public:
    struct Subject {                                 // places in the world
        std::vector<Vector2> steps;                  // the middles of those that stand there
        Vector2 firstStep, lastStep, highestStep;    // of the whole solution
        std::vector<float> lengths;                  // of its steps
        Vector2 start, end;                          // where the bird stands, and where it lands beside the creature
        Vector2 pile;                                // what the blocks before the start need beyond one column, and their height
        int blocksToFall = 0;                        // onto that pile
        float stageSize = 0, stageBottom = 0;        // of the view for a ground that is laid out by hand; else 0
        bool isOnPillars = false, hasHints = false;  // a hint's hand may point at everybody
    };
    PuzzleFraming(Subject subject, const PuzzleButtons& buttons) : m_Subject(std::move(subject)), m_Buttons(buttons) {}

    Rect WholePuzzle() const;
    std::optional<Rect> ScrollingView(const Rect& whole) const;  // the left end of a long melody; none where the whole is near
    PuzzleCloseUp::Views CloserViews(const Rect& whole) const;   // on a phone

    float FindDefaultCameraZoomValue() const;  // at which the puzzle is as wide as the view
    Rect FindDefaultCameraStartPosition(float size, bool isRecalculateZoomValue) const;  // in a larger size where it is too high
    bool IsValidMelodySolutionForIntroZoomIn() const;

private:
    struct Heights {
        float bottom = 0, top = 0;
        float freeBlocks = 0;  // must stay below the buttons, which cover more of the world the taller the puzzle is
    };

    // Pieces leaves out who needn't be seen while the player works: the bird, whose tap the play button takes, or at a river,
    // where it stands between the blocks and the water, the musician.
    enum class EShown { All, Pieces };
    using Frame = std::function<std::optional<Rect>(const Rect& area, Vector2 view)>;

    // The room that they take in the world, at that size of the camera: a row of buttons, and the play button below the musician.
    float ButtonMargin(float size) const { return m_Buttons.row * 2 * size; }
    float PlayButtonMargin(float size) const;

    Heights HeightsToShow() const;
    std::pair<float, float> HeightsOfSteps() const;  // of the middles of the lowest and the highest

    // ---- On a phone, where a finger would hide the smallest blocks and their slots
    // Of the whole puzzle; none where that size is too small for it. Of a long melody, which scrolls, only the height counts.
    std::optional<Rect> CloseView(float usualSize, bool isWhole) const;
    std::optional<Rect> WorkView(const Rect& whole) const;  // of all that a finger moves, where that is closer
    bool IsBirdCovered(const Rect& view) const;             // by the keyboard's button
    bool IsStepCovered(const Rect& view) const;             // by the play button
    std::optional<Rect> ViewOfSteps(float usualSize) const;
    std::optional<Rect> ClosestView(EShown shown, float usualSize, const Frame& frame) const;
    Rect LeastArea(EShown shown, float size, bool isCreatureAboveButton) const;
    float SizeForFingers() const;  // at which the shortest step is as wide as a child's finger needs it

    Subject m_Subject;
    PuzzleButtons m_Buttons;
};
