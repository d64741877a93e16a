#pragma once

#include <string>
#include <string_view>
#include <vector>

enum class EPlatform { Desktop, Android, IPhone };

struct Sharing {
    std::string text;
    std::string file;   // a path in the data folder
    std::string title;  // of the dialog
    bool operator==(const Sharing&) const = default;
};

// What the game runs on, and the ways out of it.
namespace Device {
EPlatform Platform();
void SetPlatform(EPlatform platform);
std::string PlatformName();  // "Linux", "Android", "IPhone"
std::string Model();         // the kind of machine, never its owner's name for it
bool IsTablet();             // no desktop, and 6.5 inches or more across
bool HasTouchScreen();       // else the mouse stands in for the fingers

inline bool CanRecordScreen() { return false; }

// The dialog comes after this frame, and the game is in the background while it shows. On a desktop the text goes to the
// clipboard and a copy of the file to the folder "shared", which opens. False where the file is missing or can't be copied.
bool Share(Sharing sharing);
bool OpenAddress(std::string_view address);  // in the browser, the store page too; only http and https

// All of this run, in order. Headless, nothing else comes of them.
const std::vector<Sharing>& Shared();
const std::vector<std::string>& Opened();

void ShowSharingDialogs();  // the engine's, after a frame
}  // namespace Device
