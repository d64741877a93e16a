#include "engine/device/launcher.h"
#include "game/folders.h"

int main(int count, char** arguments) {
    Program playground{"Tavelo Playground", "./play playground", "Playground", ContentFolders()};
    playground.contentFolders.insert(playground.contentFolders.begin(), SourceFolder() + "/tests/playground");
    return Launch(playground, count, arguments);
}
