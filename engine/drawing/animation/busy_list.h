#pragma once

#include <vector>

#include "engine/objects/fault_guard.h"
#include "engine/objects/ref.h"

// The components of one kind that have something to do in a frame; all others cost nothing.
template <class T>
class BusyList {
public:
    // `isListed` is the component's own mark, which keeps it from being listed twice.
    void Add(T& component, bool& isListed) {
        if (!std::exchange(isListed, true)) m_Entries.push_back({&component, &isListed});
    }

    // Drops those for which `advance` answers false or throws. It may add, switch off and destroy any of them.
    void Run(auto advance) {
        size_t kept = 0;
        for (size_t index = 0; index < m_Entries.size(); ++index) {
            const Entry entry = m_Entries[index];
            if (!entry.component) continue;
            bool isBusy = false;
            FaultGuard::Run(entry.component, [&] { isBusy = advance(*entry.component); });
            if (isBusy) {
                m_Entries[kept++] = entry;
            } else if (entry.component) {
                *entry.isListed = false;
            }
        }
        m_Entries.resize(kept);
    }

private:
    struct Entry {
        Ref<T> component;
        bool* isListed = nullptr;
    };
    std::vector<Entry> m_Entries;
};
