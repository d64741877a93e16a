/*
 * Runs a transaction over up to two databases with a copy of its rows in memory. Rows enter m_Rows
 * through Fetch or KeysBelow, and Keep parses them; edits change the parsed values, and Commit
 * writes those whose text differs from the stored one. A connection is taken from its pool and its
 * transaction begun when a database is first needed, and Commit or Abandon gives it back.
 * StoragePool keeps idle connections for reuse across threads.
 */
#include "backend/core/rows.h"

#include <boost/json/monotonic_resource.hpp>

namespace BackendParts {

namespace {
Value ParseStored(const std::string& data) {
    boost::json::error_code error;
    Value value =
        boost::json::parse(data, error, boost::json::make_shared_resource<boost::json::monotonic_resource>(3 * data.size()));
    // Never "absent": a client would take that for a new player, and write over it.
    if (error) throw StorageError(StorageError::EKind::Unavailable, "a row can't be read");
    return value;
}
}  // namespace

std::unique_ptr<RowStorage> StoragePool::Take() {
    std::unique_lock lock(m_Mutex);
    if (m_Idle.empty()) {
        // Opening may take long, so other threads aren't kept from the pool meanwhile. The opener
        // must therefore bear being called by several at once.
        lock.unlock();
        return m_Open();
    }
    auto connection = std::move(m_Idle.back());
    m_Idle.pop_back();
    return connection;
}

void StoragePool::GiveBack(std::unique_ptr<RowStorage> connection) {
    const std::lock_guard lock(m_Mutex);
    m_Idle.push_back(std::move(connection));
}

void StoragePool::DropIdle() {
    const std::lock_guard lock(m_Mutex);
    // Connections that are in use are not touched, and still come back through GiveBack.
    m_Idle.clear();
}

Rows::Rows(StoragePool& main, StoragePool& europe, EAccess access, int64_t now)
    : m_Main{main}, m_Europe{europe}, m_Access(access), m_Now(now) {}

void Rows::Fetch(std::vector<std::string> held, std::vector<std::string> peeked) {
    for (Database* database : {&m_Main, &m_Europe}) {
        const auto missing = [&](const std::vector<std::string>& keys) {
            std::vector<std::string> wanted;
            for (const std::string& key : keys) {
                // Asks each database for just its own keys that aren't here yet. A row that was
                // peeked at is therefore not held by a later Fetch; whoever needs it held must ask
                // for that first.
                if (&DatabaseOf(key) == database && !m_Rows.contains(key)) wanted.push_back(key);
            }
            return wanted;
        };
        const auto toHold = missing(held), toPeek = missing(peeked);
        if (!toHold.empty() || !toPeek.empty()) Keep(Connected(*database).Get(toHold, toPeek));
    }
    for (auto* keys : {&held, &peeked}) {
        // Keys without a row, or with an expired one, get a null value and an empty stored text.
        // So they aren't asked for again, and leaving them null is no change. Rows that were found
        // stay as they are.
        for (std::string& key : *keys) m_Rows.try_emplace(std::move(key), Row{.stored = ""});
    }
}

std::vector<std::string> Rows::KeysBelow(const std::string& key, int64_t limit) {
    const std::string prefix = key + "/";
    if (!m_WholePrefixes.contains(prefix)) Keep(Connected(DatabaseOf(prefix)).WithPrefix(prefix, limit));
    // A limited read may have left rows out, so it doesn't mark the prefix as whole.
    if (limit == All) m_WholePrefixes.insert(prefix);
    std::vector<std::string> keys;
    for (auto row = m_Rows.lower_bound(prefix); row != m_Rows.end() && row->first.starts_with(prefix); ++row) {
        // Rows that this transaction has removed are null here and skipped, and new ones are
        // listed.
        if (!row->second.value.is_null() && std::ssize(keys) < limit) keys.push_back(row->first.substr(prefix.size()));
    }
    return keys;
}

Value& Rows::Edit(const std::string& key) {
    Row& row = Loaded(key);
    row.isTouched = true;
    // The caller may change the value through the reference, so the text computed earlier no
    // longer holds. All such changes must be done before HasChanges, Growth or Commit, which keep
    // the text they compute; later ones need a new call of Edit.
    row.changed.reset();
    return row.value;
}

void Rows::Put(const std::string& key, Value value, int64_t lifeTicks) {
    // Creates the entry without a stored text, so that Edit finds it and reads nothing from
    // storage.
    Row& row = m_Rows[key];
    Edit(key) = std::move(value);
    // Also called with 0 where the row had a life, so that the new value doesn't expire with the
    // old one's.
    if (lifeTicks || row.expires) SetLife(key, lifeTicks);
}

void Rows::SetLife(const std::string& key, int64_t lifeTicks) {
    Edit(key);
    Row& row = Loaded(key);
    row.expires = lifeTicks ? m_Now + lifeTicks : 0;
    // The comparison sees the text and not the life. Without a stored text the row counts as
    // changed even if just its life is new.
    row.stored.reset();
}

bool Rows::HasChanges() {
    return std::ranges::any_of(m_Rows, [](auto& row) { return IsChanged(row.second); });
}

int64_t Rows::Growth() {
    int64_t bytes = 0;
    for (auto& [key, row] : m_Rows) {
        const auto size = [&](const std::optional<std::string>& text) {
            return text && !text->empty() ? std::ssize(key) + std::ssize(*text) : 0;
        };
        // A row with a key of 3 bytes that grows from 10 to 14 adds 17 - 13 = 4; removed, it would
        // add -13. One that was put without a look counts in full, as its old size isn't known.
        if (IsChanged(row)) bytes += size(row.changed) - size(row.stored);
    }
    return bytes;
}

void Rows::Commit() {
    for (Database* database : {&m_Main, &m_Europe}) {
        std::vector<StoredRow> changes;
        for (auto& [key, row] : m_Rows) {
            // Moves the texts out, so the rows can't be compared afterwards: this is the
            // transaction's last step. An empty text stands for a removed row.
            if (&DatabaseOf(key) == database && IsChanged(row)) changes.push_back({key, std::move(*row.changed), row.expires});
        }
        // Rows that were put without a look may be the first use of their database, and End does
        // nothing without a connection.
        if (!changes.empty()) Connected(*database);
        End(*database, changes);
    }
}

void Rows::Abandon() {
    // Ends the storage's transaction with no changes, so the connection can go back to its pool.
    End(m_Main, {});
    End(m_Europe, {});
}

Rows::Database& Rows::DatabaseOf(std::string_view key) {
    // Without a database for Europe its rows lie in the main one, under the same keys with "E/".
    return key.starts_with("E/") && m_Europe.pool.IsSetUp() ? m_Europe : m_Main;
}

RowStorage& Rows::Connected(Database& database) {
    if (!database.connection) {
        database.connection = database.pool.Take();
        // EAccess::Try begins like a reading transaction.
        database.connection->Begin(m_Access == EAccess::Write);
    }
    return *database.connection;
}

Rows::Row& Rows::Loaded(const std::string& key) {
    if (!m_Rows.contains(key)) Fetch({key});
    // Fetch leaves an entry even for a row that doesn't exist, so at() finds one.
    return m_Rows.at(key);
}

void Rows::Keep(std::vector<StoredRow> found) {
    for (StoredRow& row : found) {
        // An expired row is treated as absent. One that is here already wins over what was read,
        // since it may carry changes.
        if ((row.expires && row.expires <= m_Now) || m_Rows.contains(row.path)) continue;
        Row known{.value = ParseStored(row.data), .expires = row.expires};
        if (m_Access != EAccess::Read) known.stored = std::move(row.data);  // to tell what has changed
        m_Rows.emplace(std::move(row.path), std::move(known));
        row.data = {};  // a class's songs are megabytes
    }
}

bool Rows::IsChanged(Row& row) {
    if (!row.isTouched) return false;
    if (!row.changed) row.changed = row.value.is_null() ? "" : boost::json::serialize(row.value);
    // No stored text differs from any text, even the empty one: removing a row that was put
    // without a look is written, while null over a row known to be absent is not.
    return row.changed != row.stored;
}

void Rows::End(Database& database, std::span<const StoredRow> changes) {
    if (!database.connection) return;
    // If this throws, the connection isn't given back, and the pool doesn't hand it out again.
    database.connection->Commit(changes);
    database.pool.GiveBack(std::move(database.connection));
}

}  // namespace BackendParts
