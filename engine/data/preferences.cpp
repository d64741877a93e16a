/*
 * Passes each call on to one StoredTable named "preferences". Getters and setters work on its
 * entries by key, and Flush or FlushAside writes them out. PerRun builds the table anew on
 * ResetAll.
 */
#include "engine/data/preferences.h"

#include "engine/data/stored_table.h"

namespace {
struct Store : StoredTable {
    Store() : StoredTable("preferences", ESpare::PreviousFlush) {}
};
PerRun<Store> store;
}  // namespace

bool Preferences::IsReadable() { return store->IsReadable(); }
bool Preferences::Has(std::string_view key) { return All().contains(key); }

std::string Preferences::GetString(std::string_view key, std::string_view otherwise) {
    // Null for a missing key and for a number alike, so Has can be true where this gives the
    // default.
    const auto* text = store->Find<std::string>(key);
    return text ? *text : std::string(otherwise);
}

int Preferences::GetInt(std::string_view key, int otherwise) {
    const int* number = store->Find<int>(key);
    // Tests the pointer, so a stored 0 is returned as 0.
    return number ? *number : otherwise;
}

void Preferences::SetString(std::string_view key, std::string_view value) { store->Set(key, std::string(value)); }
void Preferences::SetInt(std::string_view key, int value) { store->Set(key, value); }
void Preferences::Delete(std::string_view key) { store->Delete(key); }
void Preferences::DeleteAll() { store->DeleteAll(); }
const Preferences::Table& Preferences::All() { return store->Entries(); }

std::ranges::subrange<Preferences::Table::const_iterator> Preferences::WithPrefix(std::string_view prefix) {
    // Keys with a common prefix lie side by side in the sorted table: of "hat", "level1", "level2"
    // and "music", "level" gives the middle two. An empty prefix gives all.
    const auto first = All().lower_bound(prefix);
    return {first, std::find_if(first, All().end(), [prefix](const auto& entry) { return !entry.first.starts_with(prefix); })};
}

bool Preferences::Flush() { return store->Flush(); }
std::shared_future<bool> Preferences::FlushAside() { return store->FlushAside(); }
void Preferences::AwaitThread() { store->AwaitThread(); }
