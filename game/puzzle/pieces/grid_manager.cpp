/*
 * Draws the lines of the puzzle grid and converts between notes and heights in the world. The
 * conversions rest on m_Rows, where a note's index times the row height is its y. Init empties the
 * rows along with the lines, so SetPuzzlePianoRollNotes has to run after it before a note can be
 * looked up. The lines are drawn in the normal style, and RefreshPuzzleGridVisuals later picks out
 * the beat lines among them.
 */
#include "game/puzzle/pieces/grid_manager.h"

#include "engine/drawing/camera.h"
#include "engine/drawing/line_renderer.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/ui/behaviours/params.h"

COMPONENT(GridManager, Component, myCamera, normalLineSize, beatLineSize, slotSize, vericalSlotSizeMultiplier, gridPosZ,
          gridParentTransform)

namespace {
constexpr int Columns = 120, Rows = 80;  // half of each lie left of the screen and below the lowest note
constexpr int ColumnsPerBeatLine = 4;
}  // namespace

void GridManager::Init() {
    Clear();
    if (Tuner::Instance()->showPuzzleGrid) DrawPuzzleGrid();
}

void GridManager::Clear() {
    for (auto* lines : {&m_VerticalPuzzleLines, &m_HorizontalPuzzleLines}) {
        // The exchange empties the member list before its lines are destroyed, so no entry for a
        // destroyed line stays behind.
        for (LineRenderer* line : std::exchange(*lines, {})) {
            if (line) line->Owner().Destroy();
        }
    }
    m_Rows.clear();
}

void GridManager::SetPuzzlePianoRollNotes() { m_Rows = NoteManager::Instance()->ScaleNotes(); }

float GridManager::GetBorderValue(EScreenBorder border) const {
    const Rect view = ViewCamera().View();
    switch (border) {
        case EScreenBorder::Top: return view.max.y;
        case EScreenBorder::Bottom: return view.min.y;
        case EScreenBorder::Left: return view.min.x;
        case EScreenBorder::Right: return view.max.x;
        default: return 0;
    }
}

float GridManager::GetPuzzleGridNotePositionY(Note note) const {
    // The third note in the rows has index 2 and so, with the default sizes, y = 2 * 1.14 * 0.5 =
    // 1.14.
    const auto row = std::ranges::find(m_Rows, note);
    return row == m_Rows.end() ? 0 : static_cast<float>(row - m_Rows.begin()) * PuzzleSlotSizeVertical();
}

Note GridManager::GetClosestGridNoteFromPosY(float targetPosY) const {
    const std::string& instrument = GameController::Instance()->currentPuzzleInstrument;
    Note closest = Note::Z;
    float least = INFINITY;
    for (size_t row = 0; row < m_Rows.size(); ++row) {
        const float distance = std::abs(targetPosY - static_cast<float>(row) * PuzzleSlotSizeVertical());
        // An unsupported row is passed over without lowering `least`, so a row further off can
        // still win. For 0.7 and rows 0.57 high, row 1 is nearest at 0.13; if the instrument lacks
        // it, row 2 wins at 0.44.
        if (distance >= least || !InstrumentManager::Instance()->IsSupportedNote(instrument, m_Rows[row])) continue;
        least = distance;
        closest = m_Rows[row];
    }
    return closest;
}

void GridManager::DrawPuzzleGrid() {
    const Vector2 cell{slotSize, PuzzleSlotSizeVertical()};
    const Vector2 corner{GetBorderValue(EScreenBorder::Left) - Columns / 2.f * cell.x, (0.5f - Rows / 2.f) * cell.y};
    for (int column = 1; column <= Columns; ++column) {
        const Vector2 foot = corner + Vector2{static_cast<float>(column) * cell.x, 0};
        m_VerticalPuzzleLines.push_back(&DrawLine(foot, foot + Vector2{0, Rows * cell.y}, Join("GridLine_Vertical_", column)));
    }
    for (int row = 0; row < Rows; ++row) {
        const Vector2 left = corner + Vector2{0, static_cast<float>(row) * cell.y};
        m_HorizontalPuzzleLines.push_back(
            &DrawLine(left, left + Vector2{Columns * cell.x, 0}, Join("GridLine_Horizontal_", row)));
    }
}

void GridManager::RefreshPuzzleGridVisuals(float firstPuzzleNoteBlockPosX) {
    const auto& lines = m_VerticalPuzzleLines;
    // Finds the nearest line to the left of the block. This relies on the lines being stored from
    // left to right, as DrawPuzzleGrid adds them.
    const auto first = std::ranges::adjacent_find(lines, [&](const LineRenderer* left, const LineRenderer* right) {
        return left->Owner().Position().x < firstPuzzleNoteBlockPosX && right->Owner().Position().x > firstPuzzleNoteBlockPosX;
    });
    // Left of the first beat line the difference is negative, but the remainder is still 0 at -4
    // and -8, so beats run both ways from it. Where no pair was found, all lines get the normal
    // style.
    for (auto line = lines.begin(); line != lines.end(); ++line)
        SetLineStyle(**line, first != lines.end() && (line - first) % ColumnsPerBeatLine == 0);
}

void GridManager::HidePuzzleGrid() {
    for (const auto* lines : {&m_VerticalPuzzleLines, &m_HorizontalPuzzleLines}) {
        // Hidden lines stay in the lists until Clear destroys them.
        for (const auto& line : *lines) line->Owner().SetActive(false);
    }
}

Camera& GridManager::ViewCamera() const { return myCamera ? *myCamera : *NotNone<Camera>(Camera::Main()); }

LineRenderer& GridManager::DrawLine(Vector2 start, Vector2 end, std::string_view name) {
    LineRenderer& line = Object::Create(name).AddComponent<LineRenderer>();
    line.Owner().SetPosition({start, gridPosZ});
    line.material = SequencerManager::Instance()->gridLineMaterial;
    line.isInWorldSpace = true;
    line.points = {{start, gridPosZ}, {end, gridPosZ}};
    line.Owner().SetParent(gridParentTransform ? gridParentTransform.Get() : &Owner());
    line.layer = SortingLayerParam::Background_05;
    SetLineStyle(line, false);
    return line;
}

void GridManager::SetLineStyle(LineRenderer& line, bool isBeat) const {
    const SequencerManager& composer = *SequencerManager::Instance();
    line.SetColor(isBeat ? composer.gridLineColorBar : composer.gridLineColorDefault);
    line.SetWidth(isBeat ? beatLineSize : normalLineSize);
}
