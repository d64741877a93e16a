/*
 * Builds the playground's program description once, as a function-local static, puts one more
 * content folder into it and hands it to the launcher.
 */
#include "engine/device/launcher.h"
#include "game/folders.h"

namespace {
Program& Playground() {
    static Program playground{"Tavelo Playground",
                              "./play playground",
                              "Playground",
                              ContentFolders(),
                              {{"--scene", "--scene Moves       each small behaviour beside its name; or InterfaceMoves",
                                [](std::string scene) { Playground().firstScene = std::move(scene); }}}};
    return playground;
}
}  // namespace

int main(int count, char** arguments) {
    Program& playground = Playground();
    // Goes in at the front, so that it precedes the folders from ContentFolders().
    playground.contentFolders.insert(playground.contentFolders.begin(), SourceFolder() + "/tests/playground");
    return Launch(playground, count, arguments);
}
