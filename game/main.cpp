/*
 * Starts the program: Launch gets the content folders and one option, --server, whose address goes
 * to BackendLine, and its result is the exit code.
 */
#include "engine/device/launcher.h"
#include "game/backend/transport/backend_line.h"
#include "game/folders.h"

int main(int count, char** arguments) {
    const ProgramOption server{"--server",
                               "--server ADDRESS    play with a server (./serve): https://…, or http://127.0.0.1:8080",
                               BackendLine::SetAddressOption};
    return Launch({"Tavelo", "./play", "FirstScreen", ContentFolders(), {server}}, count, arguments);
}
