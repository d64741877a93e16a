#pragma once

#include <string>
#include <vector>

struct Program {
    std::string name;     // on the window, and of the player's data folder
    std::string command;  // by which a person starts it, for the hints
    std::string firstScene;
    std::vector<std::string> contentFolders;
};

// All of main(): reads the options, opens the window and runs frames until the player leaves. Gives the exit status.
int Launch(const Program& program, int argumentCount, const char* const* arguments);
