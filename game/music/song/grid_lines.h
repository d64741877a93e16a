#pragma once

#include <span>

#include "engine/objects/component.h"

class LineRenderer;
class NoteSequencer;

// Draws the composer's grid as the SequencerManager's settings and its song's time signature ask.
namespace GridLines {
using Lines = std::span<const Ref<LineRenderer>>;

LineRenderer& CreateGridLine(Vector3 startPos, Vector3 endPos, std::string_view name);  // on a new object
LineRenderer& SetAsDefaultLine(LineRenderer& line);
LineRenderer& SetAsBarLine(LineRenderer& line);
void SetAsVerticalBorderLine(LineRenderer& line);
void SetAsHorizontalBorderLine(LineRenderer& line);
void HideGridLines(Lines gridLines);
void ShowGridLines(Lines gridLines);

// `noteSteps` lines make a beat, and the first is that of a bar.
void UpdateBarLines(Lines verticalLines, int noteSteps);
void SetVerticalLineVisibility(Lines verticalLines, int noteSteps, bool enable, bool includeNormalLines, bool includeBarLines);

// Lays a note's mark into a track's panel, which shows the whole song in a rectangle of that size.
void SetCanvasPanelNote(NoteSequencer& mark, int noteSteps, int gridX, int gridY, int gridSlotsCountY, Vector2 panelSize);
}  // namespace GridLines
