/*
 * Keeps rows in one SQLite table and finds them by exact path, by prefix or in batches by path
 * order. All SQL runs through Collect, which takes a statement from Prepared, binds, steps and
 * resets it; Run does the same and drops the rows. Check turns their failures into a StorageError.
 * A caller puts its changes between Begin and Commit, and after a commit the log hook decides
 * whether to copy the log back into the database.
 */
#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <atomic>
#include <map>
#include <thread>

#include "backend/storage/storage.h"

namespace {
constexpr int LockWaitMilliseconds = 10'000;
constexpr int LooksAtDamage = 3;
constexpr int UsualLog = 1000, LongestLog = 16'000;  // in pages of 4 KB

class SqliteStorage : public RowStorage {
public:
    SqliteStorage(const std::string& file, EDurability durability, bool isAlone) {
        // O_EXCL leaves an existing file unopened: closing a second descriptor to it would drop
        // the locks that this process holds there through other connections.
        close(open(file.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, 0600));  // a new one is for its owner's eyes alone
        sqlite3* connection = nullptr;
        const int result = sqlite3_open_v2(file.c_str(), &connection, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
        m_Connection.reset(connection);
        Check(result);
        // Must come before the first access in WAL mode. With no busy handler set, a file that is
        // in use fails at once instead of after a long wait.
        if (isAlone) Run("pragma locking_mode = exclusive");
        if (!isAlone) sqlite3_busy_handler(connection, WaitForLock, nullptr);
        Run(durability == EDurability::SurvivesKill ? "pragma synchronous = normal" : "pragma synchronous = full");
        Run("pragma journal_mode = wal");
        // SQLite's automatic checkpoint sits on this same hook, so setting it leaves the regular
        // checkpoints to KeepLogShort.
        sqlite3_wal_hook(connection, KeepLogShort, nullptr);
        Run("create table if not exists records (path text primary key, expires integer not null, data text not null)");
        Run("create index if not exists records_by_expiry on records (expires) where expires > 0");
    }

    // One writer at a time holds the whole file.
    void Begin(bool willWrite) override { Run(willWrite ? "begin immediate" : "begin"); }

    // Both lists are read alike: "begin immediate" has already shut out other writers, so `held`
    // needs no locks of its own.
    std::vector<StoredRow> Get(std::span<const std::string> held, std::span<const std::string> peeked) override {
        std::vector<StoredRow> rows;
        for (const auto paths : {held, peeked}) {
            for (const std::string& path : paths) Collect(rows, "select path, data, expires from records where path = ?", path);
        }
        return rows;
    }

    std::vector<StoredRow> WithPrefix(const std::string& prefix, int64_t limit) override {
        std::vector<StoredRow> rows;
        // The prefix "a/" becomes the range from "a/" up to but without "a0", as "0" follows "/"
        // in ASCII. The primary key serves such a range in order.
        Collect(rows, "select path, data, expires from records where path >= ? and path < ? order by path limit ?", prefix,
                PastPrefix(prefix), limit);
        return rows;
    }

    std::vector<StoredRow> After(const std::string& path, int64_t limit) override {
        std::vector<StoredRow> rows;
        Collect(rows, "select path, data, expires from records where path > ? order by path limit ?", path, limit);
        return rows;
    }

    // If a change throws, the commit isn't reached, and closing the dropped connection rolls the
    // whole transaction back.
    void Commit(std::span<const StoredRow> changes) override {
        for (const StoredRow& row : changes) {
            if (row.data.empty()) {
                Run("delete from records where path = ?", row.path);
                continue;
            }
            Run("insert into records (path, data, expires) values (?, ?, ?) "
                "on conflict (path) do update set data = excluded.data, expires = excluded.expires",
                row.path, row.data, row.expires);
        }
        Run("commit");
    }

    // With `now` at 100, rows that expire at 1 to 100 go, while 0 and 101 stay. The limit bounds
    // how long the write lock is held.
    int64_t RemoveExpired(int64_t now, int64_t limit) override {
        Run("delete from records where path in (select path from records where expires > 0 and expires <= ? limit ?)", now,
            limit);
        return sqlite3_changes64(m_Connection.get());
    }

    bool IsSound() {
        std::vector<StoredRow> findings;
        Collect(findings, "pragma integrity_check(1)");
        return findings.size() == 1 && findings[0].path == "ok";
    }

private:
    using Statement = std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)>;

    static void Check(int result) {
        if (result == SQLITE_OK || result == SQLITE_DONE) return;
        const bool isDamaged = result == SQLITE_CORRUPT || result == SQLITE_NOTADB;
        throw StorageError(isDamaged ? StorageError::EKind::Damaged : StorageError::EKind::Unavailable, sqlite3_errstr(result));
    }

    // SQLite's own way to wait looks ever more rarely, so that whoever writes without a pause would come first each time.
    static int WaitForLock(void*, int looks) {
        // `looks` starts at 0 for each wait, so the call with 10,000 gives up, after ten seconds
        // or more, and the statement fails as busy.
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return looks < LockWaitMilliseconds;
    }

    // The log begins anew only where nobody reads from it. So readers who never pause would let it fill the disk, unless it waits
    // for those who read now. Nobody can write meanwhile: if one reads on, it waits again only once the log is twice as long.
    static int KeepLogShort(void*, sqlite3* connection, const char* database, int pages) {
        // At 16,000 pages the bound goes to 32,000 before the wait, and comes back only if the
        // checkpoint succeeds. All connections of the process share it, from whatever thread,
        // hence the atomic.
        static std::atomic<int> longest = LongestLog;
        if (pages >= longest) {
            longest = 2 * pages;
            // A connection has one busy handler: this timeout replaces WaitForLock for the
            // checkpoint, so it has to be set again afterwards.
            sqlite3_busy_timeout(connection, LockWaitMilliseconds / 2);
            if (sqlite3_wal_checkpoint_v2(connection, database, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr) == SQLITE_OK)
                longest = LongestLog;
            sqlite3_busy_handler(connection, WaitForLock, nullptr);
        } else if (pages >= UsualLog) {
            sqlite3_wal_checkpoint_v2(connection, database, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
        }
        return SQLITE_OK;  // what was written is stored in any case
    }

    static int Bind(sqlite3_stmt* statement, int index, int64_t number) { return sqlite3_bind_int64(statement, index, number); }
    static int Bind(sqlite3_stmt* statement, int index, const std::string& text) {
        // SQLITE_STATIC makes SQLite keep the pointer without a copy, so the text must live until
        // the stepping ends; Collect's parameters do.
        return sqlite3_bind_text64(statement, index, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
    }

    static std::string Text(sqlite3_stmt* statement, int column) {
        const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, column));
        return {bytes, bytes + sqlite3_column_bytes(statement, column)};
    }

    // Takes literals only: a buffer filled anew at the same address would find the statement of
    // its old text.
    sqlite3_stmt* Prepared(const char* sql) {
        if (const auto known = m_Statements.find(sql); known != m_Statements.end()) return known->second.get();
        sqlite3_stmt* statement = nullptr;
        Check(sqlite3_prepare_v2(m_Connection.get(), sql, -1, &statement, nullptr));
        m_Statements.emplace(sql, Statement(statement, sqlite3_finalize));
        return statement;
    }

    void Collect(std::vector<StoredRow>& rows, const char* sql, const auto&... parameters) {
        sqlite3_stmt* statement = Prepared(sql);
        [[maybe_unused]] int index = 0;
        (Check(Bind(statement, ++index, parameters)), ...);
        while (sqlite3_step(statement) == SQLITE_ROW) {
            rows.push_back({Text(statement, 0), Text(statement, 1), sqlite3_column_int64(statement, 2)});
        }
        Check(sqlite3_reset(statement));  // it tells what the last step met
    }

    void Run(const char* sql, const auto&... parameters) {
        std::vector<StoredRow> ignored;
        Collect(ignored, sql, parameters...);
    }

    std::unique_ptr<sqlite3, decltype(&sqlite3_close)> m_Connection{nullptr, sqlite3_close};
    // Declared after the connection and so destroyed before it: sqlite3_close refuses while
    // statements remain.
    std::map<const char*, Statement> m_Statements;  // by the literal's address
};
}  // namespace

std::unique_ptr<RowStorage> OpenSqlite(const std::string& file, EDurability durability, bool isAlone) {
    return std::make_unique<SqliteStorage>(file, durability, isAlone);
}

bool IsSqliteSound(const std::string& file) {
    for (int look = 0; look < LooksAtDamage; ++look) {
        try {
            if (SqliteStorage(file, EDurability::SurvivesKill, /*isAlone=*/false).IsSound()) return true;
        } catch (const StorageError&) {
        }
    }
    return false;
}
