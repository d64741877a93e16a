#pragma once

#include <future>

#include "engine/data/preferences.h"

// A table in a file of the data folder, read when it is first needed: what the preferences and the secrets stand on.
class StoredTable {
public:
    enum class ESpare { None, PreviousFlush };  // what takes the place of a damaged file

    StoredTable(std::string path, ESpare spare) : m_Path(std::move(path)), m_Spare(spare) {}

    // False where a file is there but couldn't be read. It may be healthy, so nothing is written for the rest of the run.
    bool IsReadable() {
        Entries();
        return !m_IsUnreadable;
    }
    const Preferences::Table& Entries();
    template <class T>
    const T* Find(std::string_view key) {
        const auto found = Entries().find(key);
        return found == m_Entries.end() ? nullptr : std::get_if<T>(&found->second);
    }
    void Set(std::string_view key, Preferences::Value value);
    void Delete(std::string_view key);
    void DeleteAll();
    bool Flush();
    std::shared_future<bool> FlushAside();
    void AwaitThread();

private:
    bool Write(const Preferences::Table& entries);
    void Load();
    std::optional<Preferences::Table> Read(std::string_view path);
    bool SetDamagedFileAside();
    void KeepSpare() const;
    std::string SparePath() const { return m_Path + ".previous"; }

    std::string m_Path;
    ESpare m_Spare;
    Preferences::Table m_Entries;
    bool m_IsLoaded = false, m_IsChanged = false, m_IsFileDamaged = false, m_IsWiped = false, m_IsUnreadable = false;
    std::shared_future<bool> m_Writing;  // by a thread, with a copy of the entries
};
