/*
 * Serves requests from a BackendCore in the game's own process. Send answers quick requests at
 * once and puts slow ones on threads, and Receive hands out both as arrivals. Send gets the core
 * from Core, which makes it when there is none and then registers handlers with Http for its link
 * and file addresses. A core that reports damage is dropped once no thread works for it.
 */
#include "game/backend/transport/embedded_line.h"

#include <filesystem>
#include <utility>

#include "backend/storage/storage.h"
#include "engine/data/http.h"
#include "engine/data/log.h"
#include "engine/time/date_time.h"
#include "game/folders.h"

namespace {
constexpr std::string_view Scheme = "backend:";

std::string FileIn(const std::string& folder) { return std::filesystem::path(folder) / "backend.sqlite"; }

// A class has a thousand results and more.
bool TakesLongerThanAFrame(const BackendRequest& request) {
    return request.HashesPassword() || (request.IsOnGroups() && !request.IsWrite());
}
}  // namespace

BackendSettings EmbeddedLine::CoreIn(const std::string& folder) {
    return {.openStorage = [folder] { return OpenSqlite(FileIn(folder), EDurability::SurvivesKill); },
            .contentFolders = ContentFolders(),
            .filesFolder = std::filesystem::path(folder) / "backend_files",
            .fileAddress = Join("file://", (std::filesystem::path(folder) / "backend_files/").string()),
            .linkAddress = Join(Scheme, "/l/")};
}

EmbeddedLine::EmbeddedLine(std::string folder, BackendSettings settings, std::string country)
    : m_Folder(std::move(folder)), m_Settings(std::move(settings)), m_Origin{.country = std::move(country)} {
    // The core's clock stands still between two calls of Send. Threads may read it while Send sets
    // it, hence the atomic.
    m_Settings.now = [this] { return m_Now.load(); };
}

void EmbeddedLine::Send(int64_t number, const BackendRequest& request) {
    m_Now = Clock::UtcNow().ticks;
    BackendCore* core = Core();
    if (!core) {
        m_Arrivals.push_back({number, {.error = "the backend's file can't be opened"}});
    } else if (TakesLongerThanAFrame(request)) {
        // The thread shares ownership of the core and has its own copy of the request, since the
        // caller's may be gone before it is done.
        const auto serve = [number, request, core = m_Core, origin = m_Origin] {
            return Arrival{number, core->Serve(request, origin)};
        };
        m_OnThreads.push_back(std::async(std::launch::async, serve));
    } else {
        m_Arrivals.push_back({number, core->Serve(request, m_Origin)});
    }
}

std::vector<BackendLine::Arrival> EmbeddedLine::Receive(float waitSeconds) {
    // With 0 seconds this only asks whether a thread is done. A future stays in the list until its
    // arrival is taken, and Core leaves a damaged file alone until the list is empty.
    std::erase_if(m_OnThreads, [&](std::future<Arrival>& work) {
        if (work.wait_for(std::chrono::duration<float>(waitSeconds)) != std::future_status::ready) return false;
        m_Arrivals.push_back(work.get());
        return true;
    });
    return std::exchange(m_Arrivals, {});
}

BackendCore* EmbeddedLine::Core() {
    if (m_Core && m_Core->IsDamaged() && m_OnThreads.empty()) SetFileAsideIfDamaged();
    if (m_Core) return m_Core.get();
    // The second try is for a damaged file that the first has set aside. Any other error ends the
    // search at once.
    for (int tries = 0; tries < 2 && !m_Core; ++tries) {
        try {
            std::filesystem::create_directories(m_Folder);
            m_Core = std::make_shared<BackendCore>(m_Settings);
        } catch (const std::runtime_error& error) {
            Log::Warning("The embedded backend: ", error.what());
            const auto* ofStorage = dynamic_cast<const StorageError*>(&error);
            if (!ofStorage || ofStorage->kind != StorageError::EKind::Damaged) return nullptr;
            SetFileAsideIfDamaged();
        }
    }
    if (!m_Core) return nullptr;
    for (const auto& [prefix, page] : {std::pair{std::string(Scheme), ""}, {m_Settings.fileAddress, "/f/"}}) {
        // The handler holds the core weakly, so it doesn't keep the file of a dropped core open.
        // Cutting the prefix turns "backend:/l/x" into "/l/x", and x behind the file address into
        // "/f/x".
        Http::Serve(prefix, [core = std::weak_ptr(m_Core), origin = m_Origin, skip = prefix.size(),
                             page = page](const HttpRequest& request) {
            if (core.expired()) return HttpAnswer{.error = "no connection"};
            BackendPage answer = core.lock()->Get(page + request.address.substr(skip), origin);
            return HttpAnswer{answer.status, std::move(answer.body)};
        });
    }
    return m_Core.get();
}

void EmbeddedLine::SetFileAsideIfDamaged() {
    // The core must let go of the file before it is checked and renamed.
    m_Core.reset();
    if (IsSqliteSound(FileIn(m_Folder))) return;
    Log::Warning("The embedded backend's file is damaged: it is kept aside, and a new one begun");
    std::error_code ignored;
    // SQLite's log and its index move along under the same new name, since SQLite would take them
    // for the new file's if they stayed.
    for (const char* part : {"", "-wal", "-shm"}) {
        std::filesystem::rename(FileIn(m_Folder) + part, Join(FileIn(m_Folder), ".damaged-", m_Now.load(), part), ignored);
    }
}
