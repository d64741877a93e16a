#include "engine/device/launcher.h"
#include "game/folders.h"

int main(int count, char** arguments) { return Launch({"Tavelo", "./play", "FirstScreen", ContentFolders()}, count, arguments); }
