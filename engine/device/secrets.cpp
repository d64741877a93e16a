/*
 * Keeps secrets in a stored table of their own and flushes it within each change, so that the
 * result tells the caller whether the change reached the disk.
 */
#include "engine/device/secrets.h"

#include "engine/data/stored_table.h"

namespace {
struct Store : StoredTable {
    Store() : StoredTable("secrets", ESpare::None) {}  // a spare would keep what was deleted
};
PerRun<Store> store;
}  // namespace

bool Secrets::IsReadable() { return store->IsReadable(); }

std::string Secrets::Get(std::string_view key) {
    // Null where there is none, so callers can't tell a missing secret from an empty one.
    const auto* secret = store->Find<std::string>(key);
    return secret ? *secret : "";
}

bool Secrets::Set(std::string_view key, std::string_view secret) {
    store->Set(key, std::string(secret));
    return store->Flush();
}

bool Secrets::Delete(std::string_view key) {
    store->Delete(key);
    return store->Flush();
}

bool Secrets::DeleteAll() {
    store->DeleteAll();
    return store->Flush();
}
