#pragma once

#include "game/core/save/save_values.h"

// Two copies of one player's save meet: the one on the device takes over what it lacks of the other. What was earned or made is
// united, whichever copy is older; of what is only chosen, as a setting, the own value holds where the record lacks it yet.
void UniteSaveWith(SaveValues other);
