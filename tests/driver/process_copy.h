#pragma once

#include <functional>
#include <string>

// Runs something in a copy of this process, so that nothing has to be undone: the game here goes on from where it stands.
// Gives what it answers; a crash throws. Files and servers aren't copied: keep to a TestBackend in memory.
std::string InProcessCopy(const std::function<std::string()>& run);
