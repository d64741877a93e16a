#pragma once

#include <string>
#include <vector>

// What the build knows and the code can't.
std::string SourceFolder();
std::vector<std::string> ContentFolders();  // what is written by hand, then what tools/make makes of it
std::string GameVersion();
