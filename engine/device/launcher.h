#pragma once

#include <string>
#include <vector>

// An option of this program alone.
struct ProgramOption {
    std::string name, usage;  // "--server", and its line of the help
    void (*take)(std::string value);
};

struct Program {
    std::string name;     // on the window, and of the player's data folder
    std::string command;  // by which a person starts it, for the hints
    std::string firstScene;
    std::vector<std::string> contentFolders;
    std::vector<ProgramOption> options;
};

// All of main(): reads the options, opens the window and runs frames until the player leaves. Gives the exit status.
int Launch(const Program& program, int argumentCount, const char* const* arguments);
