#include <filesystem>
#include <fstream>

#include "engine/drawing/drawing.h"
#include "game/folders.h"
#include "tests/driver/player.h"

// SDL looks for the desktop's message bus when it starts, and that library loses some bytes where there is none.
extern "C" const char* __lsan_default_suppressions() { return "leak:libdbus-1.so"; }
// The leak check guesses where the thread-local variables of a loaded graphics driver lie, and now and then crashes on a wrong
// guess. They are blocks of the loader, which it finds without guessing.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

::Picture Player::Look() {
    Frames();
    return Drawing::Capture();
}

::Picture Player::Picture(std::string_view name) {
    ::Picture picture = Look();
    Keep(picture, name);
    return picture;
}

void Player::Keep(const ::Picture& picture, std::string_view name) {
    const std::filesystem::path file = Join(SourceFolder(), "/build/pictures/", name, ".png");
    std::filesystem::create_directories(file.parent_path());
    if (!(std::ofstream(file, std::ios::binary) << picture.ToPng()))
        throw std::runtime_error(Join("can't write ", file.string()));
}
