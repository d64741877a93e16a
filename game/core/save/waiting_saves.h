#pragma once

#include <set>
#include <string>
#include <string_view>

#include "game/core/save/save_values.h"

// The saves of those who have played on this device and don't now. Each waits whole, in a file of its own, until its player comes
// back. One may be taken up twice, as after a kill, since it is united with what is there.
namespace WaitingSaves {
struct Save {
    SaveValues values;
    std::set<std::string> unsent;  // keys of values that the backend has yet to confirm
};

bool Has(std::string_view userId);
Save Find(std::string_view userId);
void Delete(std::string_view userId);  // once it is united with the present save, and that on the disk

void Keep();  // the present save, until its account comes back
// How many saves have made room in this run. Whoever keeps something for a player compares it, since an id may change: a guest
// gets an account, and a server that has lost its data gives a new one.
int Turn();

// While a class shares the device, its own player's save waits once more: it comes back with the device.
void KeepDevicesOwn();       // when a pupil signs in; only the first finds it
void BringBackDevicesOwn();  // at the start after the sharing has ended
}  // namespace WaitingSaves
