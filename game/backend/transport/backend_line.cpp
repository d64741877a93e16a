/*
 * Picks the transport when a line is opened. The opener and the address option are globals that
 * Open reads at each call, so they take effect only for lines opened after they were set.
 */
#include "game/backend/transport/backend_line.h"

#include "engine/data/files.h"
#include "game/backend/transport/embedded_line.h"
#include "game/backend/transport/http_line.h"

namespace {
// Both outlive a run.
BackendLine::Opener ownOpener;
std::string addressOption;
}  // namespace

std::unique_ptr<BackendLine> BackendLine::Open(LineSettings settings) {
    if (ownOpener) return ownOpener();
    // This replaces the whole settings, so a Europe address among them is dropped too, and
    // HttpLine sends Europe's requests to this one server.
    if (!addressOption.empty()) settings = {.address = addressOption};
    if (!settings.address.empty()) {
        settings.answersFolder = Files::Locate("server_answers").value_or("");
        return std::make_unique<HttpLine>(settings);
    }
    const std::string folder = Files::Locate("").value_or("");
    BackendSettings core = EmbeddedLine::CoreIn(folder);
    core.allowedSites = std::move(settings.allowedSites);
    return std::make_unique<EmbeddedLine>(folder, std::move(core), std::move(settings.country));
}

void BackendLine::SetAddressOption(std::string address) { addressOption = std::move(address); }
void BackendLine::SetOpener(Opener opener) { ownOpener = std::move(opener); }
