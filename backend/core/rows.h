#pragma once

#include <functional>
#include <limits>
#include <map>
#include <mutex>
#include <set>

#include "backend/core/value.h"
#include "backend/storage/storage.h"

namespace BackendParts {

using StorageOpener = std::function<std::unique_ptr<RowStorage>()>;

// Connections to one database, for any number of threads.
class StoragePool {
public:
    explicit StoragePool(StorageOpener open) : m_Open(std::move(open)) {}

    bool IsSetUp() const { return static_cast<bool>(m_Open); }
    std::unique_ptr<RowStorage> Take();
    void GiveBack(std::unique_ptr<RowStorage> connection);
    void DropIdle();  // when one has gone stale, the others have too

private:
    StorageOpener m_Open;
    std::mutex m_Mutex;
    std::vector<std::unique_ptr<RowStorage>> m_Idle;
};

enum class EAccess {
    Read,
    Try,  // sees what its changes would do, holds no row, and stores nothing
    Write,
};

// One transaction: stored rows as values. It sees its own changes, and no row that has expired. In one that writes, a row
// that was asked for by its key is held to the end; rows found by prefix are guarded by holding their parent first.
// Keys that begin with "E/" lie in Europe's database, where there is one.
class Rows {
public:
    static constexpr int64_t All = std::numeric_limits<int32_t>::max();

    Rows(StoragePool& main, StoragePool& europe, EAccess access, int64_t now);

    int64_t Now() const { return m_Now; }

    void Fetch(std::vector<std::string> held, std::vector<std::string> peeked = {});  // many in one go
    const Value& Get(const std::string& key) { return Loaded(key).value; }
    std::vector<std::string> KeysBelow(const std::string& key, int64_t limit = All);  // in order, without "key/"

    Value& Edit(const std::string& key);
    void Put(const std::string& key, Value value, int64_t lifeTicks = 0);  // null removes; without a life it stays
    void SetLife(const std::string& key, int64_t lifeTicks);

    bool HasChanges();  // what is put as it was is none
    int64_t Growth();   // in bytes
    void Commit();
    void Abandon();  // without either, the connections are dropped

private:
    struct Row {
        Value value;
        std::optional<std::string> stored;   // none where it was put without a look
        std::optional<std::string> changed;  // the value as it will be stored, once that is known
        int64_t expires = 0;
        bool isTouched = false;
    };
    struct Database {
        StoragePool& pool;
        std::unique_ptr<RowStorage> connection;
    };

    Database& DatabaseOf(std::string_view key);
    RowStorage& Connected(Database& database);
    Row& Loaded(const std::string& key);
    void Keep(std::vector<StoredRow> found);
    static bool IsChanged(Row& row);
    void End(Database& database, std::span<const StoredRow> changes);

    Database m_Main, m_Europe;
    EAccess m_Access;
    int64_t m_Now;
    std::map<std::string, Row> m_Rows;
    std::set<std::string> m_WholePrefixes;  // of which all rows are here, and aren't read again
};

}  // namespace BackendParts
