/*
 * Creates the grid's lines and gives them the look and drawing order of normal, bar or border
 * lines, with colours, widths and material from the SequencerManager. Whether a vertical line
 * begins a bar is not stored: ForEachLine works it out from the line's index, so the span must
 * hold the lines in grid order from the start of a bar. The last function is separate and scales a
 * note's grid position down to a panel.
 */
#include "game/music/song/grid_lines.h"

#include "engine/drawing/line_renderer.h"
#include "engine/interface/rect_transform.h"
#include "game/composer/composer.h"
#include "game/music/song/sequencer_manager.h"

namespace {

// Four different ranks, with borders above bars and bars above normal lines, so that lines which
// meet don't tie.
constexpr int DefaultOrder = -2, BarOrder = -1, VerticalBorderOrder = 0, HorizontalBorderOrder = 1;

const SequencerManager& Song() { return *SequencerManager::Instance(); }

LineRenderer& Style(LineRenderer& line, Color color, float width, int order) {
    line.SetColor(color);
    line.SetWidth(width);
    line.order = order;
    return line;
}

// Calls `visit` with each line, and whether it begins a bar.
void ForEachLine(GridLines::Lines lines, int noteSteps, auto visit) {
    const size_t linesPerBar = std::max(noteSteps * BeatsPerBar(Song().TimeSignature()), 1);
    for (size_t index = 0; index < lines.size(); ++index) {
        // An empty entry is skipped but still counts in the index, so the bars after it stay in
        // place.
        if (lines[index]) visit(*lines[index], index % linesPerBar == 0);
    }
}

void SetActive(GridLines::Lines lines, bool isActive) {
    for (const auto& line : lines) {
        // Switches the line's whole object, whereas SetVerticalLineVisibility switches just the
        // renderer on it.
        if (line) line->Owner().SetActive(isActive);
    }
}

}  // namespace

LineRenderer& GridLines::CreateGridLine(Vector3 startPos, Vector3 endPos, std::string_view name) {
    Object& object = Object::Create(name);
    object.SetPosition(startPos);
    LineRenderer& line = object.AddComponent<LineRenderer>();
    line.material = Song().gridLineMaterial;
    // The points are world coordinates, so the object's own position doesn't shift them.
    line.isInWorldSpace = true;
    line.points = {startPos, endPos};
    return line;
}

LineRenderer& GridLines::SetAsDefaultLine(LineRenderer& line) {
    return Style(line, Song().gridLineColorDefault, Song().normalLineSize, DefaultOrder);
}

LineRenderer& GridLines::SetAsBarLine(LineRenderer& line) {
    return Style(line, Song().gridLineColorBar, Song().barLineSize, BarOrder);
}

// Changes the order alone. Colour and width stay as they were, unlike with the default and bar
// styles.
void GridLines::SetAsVerticalBorderLine(LineRenderer& line) { line.order = VerticalBorderOrder; }

void GridLines::SetAsHorizontalBorderLine(LineRenderer& line) { line.order = HorizontalBorderOrder; }

void GridLines::HideGridLines(Lines gridLines) { SetActive(gridLines, false); }

void GridLines::ShowGridLines(Lines gridLines) { SetActive(gridLines, true); }

void GridLines::UpdateBarLines(Lines verticalLines, int noteSteps) {
    // Restyles normal lines as well as bars, so after a change of time signature a former bar line
    // loses its bar look.
    ForEachLine(verticalLines, noteSteps,
                [](LineRenderer& line, bool isBar) { isBar ? SetAsBarLine(line) : SetAsDefaultLine(line); });
}

void GridLines::SetVerticalLineVisibility(Lines verticalLines, int noteSteps, bool enable, bool includeNormalLines,
                                          bool includeBarLines) {
    ForEachLine(verticalLines, noteSteps, [&](LineRenderer& line, bool isBar) {
        // Lines of a kind that isn't included keep their state. They are not switched the other
        // way.
        if (isBar ? includeBarLines : includeNormalLines) line.SetOn(enable);
    });
}

void GridLines::SetCanvasPanelNote(NoteSequencer& mark, int noteSteps, int gridX, int gridY, int gridSlotsCountY,
                                   Vector2 panelSize) {
    // A panel of 800 by 120 for 100 slots and 12 rows has cells of 8 by 10. A note of 4 steps at
    // column 10, row 3 is then 32 by 10 and lies at (80, 30). Both counts must be above zero.
    const Vector2 cell{panelSize.x / float(Song().SongGridSlots()), panelSize.y / float(gridSlotsCountY)};
    RectTransform::Of(mark.Owner()).SetSize({cell.x * float(noteSteps), cell.y});
    mark.Owner().SetLocalScale({1, 1, 1});
    mark.Owner().SetLocalPosition({cell.x * float(gridX), cell.y * float(gridY), 0});
    mark.SetPosition(gridX, gridY);
}
