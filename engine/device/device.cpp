/*
 * Tells what machine the game runs on, and hands texts, files and web addresses to the world
 * outside. Share and OpenAddress check a request and record it. An address is opened at once,
 * while a sharing waits for ShowSharingDialogs, which pauses the game around each dialog. Without
 * a window, the records are all that comes of either.
 */
#include "engine/device/device.h"

#include <SDL.h>
#include <sys/utsname.h>

#include <filesystem>

#include "engine/data/files.h"
#include "engine/data/unicode.h"
#include "engine/device/application.h"
#include "engine/device/screen.h"
#include "engine/device/window.h"
#include "engine/time/date_time.h"

ENUM(EPlatform, Desktop, Android, IPhone)

namespace {
constexpr float SmallestTabletInches = 6.5f;
constexpr std::string_view SharedFolder = "shared";
constexpr const char* CopiedNotice = "Copied! Paste it wherever you want to share it.";

struct State {
    EPlatform platform = EPlatform::Desktop;
    std::vector<Sharing> shared;
    // How many of shared have had their turn, and so the index of the next one. The entries
    // themselves stay as a record.
    size_t dialogsShown = 0;
    std::vector<std::string> opened;
};
PerRun<State> device;

// The address goes to the browser as one argument, and no shell sees it.
void OpenOutside(const std::string& address) {
    if (SDL_OpenURL(address.c_str()) != 0) Log::Warning("could not open an address: ", SDL_GetError());
}

// Without what some system doesn't take in a file's name.
std::string AsFileName(std::string name) {
    for (char& letter : name) {
        const bool isRefused =
            static_cast<unsigned char>(letter) < ' ' || std::string_view("/\\:*?\"<>|").find(letter) != std::string::npos;
        if (isRefused) letter = '-';
    }
    return name;
}

// A copy, because the game writes its next recording or screenshot under the same name.
bool KeepSharedCopy(const Sharing& sharing) {
    const std::filesystem::path file = sharing.file;
    // "take.wav" with the title "My song" is kept as "My song.wav", without a title as "take.wav",
    // both with the time in front. The extension comes from the file, so that it still opens as
    // what it is.
    const std::string name =
        (sharing.title.empty() ? file.stem().string() : AsFileName(sharing.title)) + file.extension().string();
    const auto bytes = Files::Read(sharing.file);
    return bytes && Files::Write(Join(SharedFolder, "/", Clock::LocalNow().Format("yyyy-MM-dd HH.mm.ss "), name), *bytes);
}

void ShowDialog(const Sharing& sharing) {
    if (!sharing.file.empty()) OpenOutside(Files::Locate(SharedFolder).value_or(""));
    if (sharing.text.empty()) return;
    // Comes before the message box, which waits until it is closed: the player can paste as soon
    // as the notice is read.
    SDL_SetClipboardText(sharing.text.c_str());
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, sharing.title.c_str(), CopiedNotice, Window::Handle());
}
}  // namespace

EPlatform Device::Platform() { return device->platform; }
void Device::SetPlatform(EPlatform platform) { device->platform = platform; }

std::string Device::PlatformName() {
    return Platform() == EPlatform::Desktop ? SDL_GetPlatform() : std::string(Enum::Name(Platform()));
}

bool Device::HasTouchScreen() { return device->platform != EPlatform::Desktop || SDL_GetNumTouchDevices() > 0; }

std::string Device::Model() {
    utsname system{};
    uname(&system);
    return Join(system.sysname, " ", system.machine);
}

bool Device::IsTablet() {
    // The diagonal in pixels over the pixels for each inch: 1920x1200 has about 2264, which is 7.5
    // inches at 300 dpi, a tablet, but 5.7 at 400.
    return Platform() != EPlatform::Desktop && Screen::Size().Length() / Screen::Dpi() >= SmallestTabletInches;
}

bool Device::Share(Sharing sharing) {
    if (!sharing.file.empty() && !Files::Exists(sharing.file)) {
        Log::Warning("there is no file to share");
        return false;
    }
    // The copy is made here and not with the dialog, since the game may write the file again
    // before the frame ends. A request that fails isn't recorded.
    if (!sharing.file.empty() && Window::Handle() && !KeepSharedCopy(sharing)) return false;
    device->shared.push_back(std::move(sharing));
    return true;
}

bool Device::OpenAddress(std::string_view address) {
    const std::string small = Unicode::Lower(address);
    const bool isWeb = small.starts_with("http://") || small.starts_with("https://");
    if (!isWeb || std::ranges::any_of(address, [](unsigned char byte) { return byte < ' ' || byte == 0x7f; })) {
        Log::Warning("refused to open what is no web address");
        return false;
    }
    // Some openers split their argument at blanks.
    device->opened.push_back(Unicode::Replace(address, " ", "%20"));
    if (Window::Handle()) OpenOutside(device->opened.back());
    return true;
}

const std::vector<Sharing>& Device::Shared() { return device->shared; }
const std::vector<std::string>& Device::Opened() { return device->opened; }

void Device::ShowSharingDialogs() {
    while (device->dialogsShown < device->shared.size()) {
        // A copy, since a pause handler may call Share, and the growing vector would move its
        // entries. The loop then takes the new one too. The counter moves on first, so no dialog
        // comes twice.
        const Sharing sharing = device->shared[device->dialogsShown++];
        const bool wasPaused = Application::IsPaused();
        Application::SetPaused(true);
        if (Window::Handle()) ShowDialog(sharing);
        // Goes back to the state before, so a game that was in the background already isn't woken
        // by its dialog.
        Application::SetPaused(wasPaused);
    }
}
