/*
 * Passes showing, and the question whether it shows, straight on to one linked fader.
 */
#include "game/puzzle/screen/pop_up_fader_puzzle_canvas.h"

#include "game/ui/popups/pop_up_faders.h"

COMPONENT(PopUpFaderPuzzleCanvas, Component, faderSingle)

void PopUpFaderPuzzleCanvas::Show() { faderSingle->Show(); }
bool PopUpFaderPuzzleCanvas::IsShowing() const { return faderSingle->IsShowing(); }
