#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

struct StoredRow {
    std::string path;
    std::string data;     // in a commit, empty removes the row
    int64_t expires = 0;  // ticks; 0 is never
};

// Its text never holds a value, a path or a password.
struct StorageError : std::runtime_error {
    enum class EKind {
        Unavailable,
        Collision,  // with another transaction, or with a connection that had gone stale: a new try may pass
        Damaged,
    };
    StorageError(EKind kind, const std::string& text) : runtime_error(text), kind(kind) {}

    EKind kind;
};

// One connection to a table of rows in the byte order of their paths, for one thread at a time. Everything may throw a
// StorageError, after which the connection is dropped.
class RowStorage {
public:
    virtual ~RowStorage() = default;

    virtual void Begin(bool willWrite) = 0;
    // Those that exist. Where the transaction will write, no other one gets any of `held`, existing or not, before it ends.
    virtual std::vector<StoredRow> Get(std::span<const std::string> held, std::span<const std::string> peeked) = 0;
    virtual std::vector<StoredRow> WithPrefix(const std::string& prefix, int64_t limit) = 0;  // the prefix ends in "/"
    virtual std::vector<StoredRow> After(const std::string& path, int64_t limit) = 0;         // of all that there are
    virtual void Commit(std::span<const StoredRow> changes) = 0;                              // none: only ends it
    virtual int64_t RemoveExpired(int64_t now, int64_t limit) = 0;  // outside a transaction; gives how many

protected:
    static std::string PastPrefix(std::string prefix) {
        ++prefix.back();
        return prefix;
    }
};

enum class EDurability {
    SurvivesKill,      // never waits for the disk in a commit; a power cut may take the last ones back, each as a whole
    SurvivesPowerCut,  // a commit is on the disk
};

// `isAlone` refuses a file that any other connection has open.
std::unique_ptr<RowStorage> OpenSqlite(const std::string& file, EDurability durability, bool isAlone = false);
bool IsSqliteSound(const std::string& file);  // reads all of it; a read that fails once looks like damage, too

// Linked into the server only.
std::unique_ptr<RowStorage> OpenPostgres(const std::string& address);
std::string PostgresInWords(const std::string& address);  // without a password
