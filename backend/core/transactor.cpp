/*
 * Runs a piece of work as one transaction over both storages, and clears expired rows in portions.
 * Work gets its rows through a Visit; they are committed for write access and abandoned otherwise,
 * or when the work refuses.
 */
#include "backend/core/transactor.h"

#include <thread>

#include "backend/core/refusal.h"

namespace BackendParts {

namespace {
constexpr int MostTries = 5;
constexpr int64_t RemovedAtOnce = 500;
}  // namespace

Transactor::Transactor(BackendSettings settings)
    : m_Settings(std::move(settings)),
      m_Names(m_Settings.contentFolders),
      m_Main(m_Settings.openStorage),
      m_Europe(m_Settings.openEuropeStorage) {}

// In small portions with pauses between them, or everybody's writes would wait for it.
void Transactor::RemoveExpired() {
    using Clock = std::chrono::steady_clock;
    for (StoragePool* pool : {&m_Main, &m_Europe}) {
        if (!pool->IsSetUp()) continue;
        auto connection = pool->Take();
        // A portion of fewer than 500 means that nothing expired is left.
        for (auto start = Clock::now(); connection->RemoveExpired(m_Settings.now(), RemovedAtOnce) == RemovedAtOnce;
             start = Clock::now()) {
            // A portion that took 10 ms is followed by 20 ms of pause.
            std::this_thread::sleep_for(2 * (Clock::now() - start));
        }
        pool->GiveBack(std::move(connection));
    }
}

bool Transactor::Run(const Work& work, EAccess access) {
    for (int tries = 1;; ++tries) {
        // Each try starts with fresh rows and runs the work again, so it must bear being run up to
        // five times.
        Rows rows(m_Main, m_Europe, access, m_Settings.now());
        try {
            Visit visit{rows, m_Settings, m_Names};
            work(visit);
            const bool hasChanges = rows.HasChanges();
            if (access == EAccess::Write) {
                rows.Commit();
            } else {
                rows.Abandon();
            }
            return hasChanges;
        } catch (const Refusal&) {
            rows.Abandon();
            throw;
        } catch (const StorageError& error) {
            m_Main.DropIdle();
            m_Europe.DropIdle();
            // Only a collision is worth another try; other storage errors go to the caller at
            // once.
            if (error.kind != StorageError::EKind::Collision || tries == MostTries) throw;
        }
    }
}

}  // namespace BackendParts
