#pragma once

#include "engine/drawing/picture.h"

class Batch;
struct SDL_Window;

// The picture of a frame.
namespace Drawing {
// Once, before the first picture; false, with a warning, where the window has no graphics card. Without this call
// pictures are made off the screen. The window must stay to the end of the process.
bool UseWindow(SDL_Window* window, bool waitsForDisplay = true);

void DrawFrame();           // the engine's; shows it in the window, and paints nothing where it equals the last one
void PaintAnew();           // what the window showed is lost
int64_t PaintedPictures();  // of this run
void WaitForPicture();      // until the last one is really painted: for whoever measures

// For a new scene, while something covers it. The next drawn frame begins to read the pages of all that is switched on,
// in sight or not, and lets go of all others.
void ReadPagesAhead();
bool IsReadingAhead();  // never without a window: there a picture waits for its pages

// What the cameras see now, whether or not this frame is drawn. Layout is final after EndOfFrame().
Picture Capture();

void Build(Batch& batch);  // only the triangles
}  // namespace Drawing
