#pragma once

#include <string>

// Offers an instrument in the PurchasePopUp, and leads back to where the player came from.
namespace PurchaseInstrumentPopUp {
void ShowPopUp(const std::string& instrumentName);
}
