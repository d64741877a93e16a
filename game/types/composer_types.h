#pragma once

// The hints of the note grid.
enum class ETutorialStep { Invalid, TapToAddNote, SwipeToDragNote, TapToRemoveNote, MaxCount };
