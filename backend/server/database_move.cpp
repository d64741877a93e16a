/*
 * Copies the rows in batches, each committed on its own, and splits them between two databases if
 * a second one is given. The signing key's row is held back and written last, so its presence
 * marks a finished copy. That is what the check at the start looks for, and an interrupted copy
 * passes it.
 */
#include "backend/server/database_move.h"

#include <filesystem>

#include "backend/core/accounts.h"
#include "backend/storage/storage.h"

namespace {
constexpr int64_t RowsAtOnce = 500;
const std::string SigningKey(BackendParts::Accounts::SigningKeyRow);

std::unique_ptr<RowStorage> OpenAlone(const std::string& file) {
    if (!std::filesystem::exists(file)) throw std::runtime_error("there is no " + file);
    try {
        return OpenSqlite(file, EDurability::SurvivesKill, true);
    } catch (const StorageError& error) {
        // Damage is reported as it is; other storage errors are taken to mean that the file is in
        // use.
        if (error.kind == StorageError::EKind::Damaged) throw;
        throw std::runtime_error("the file is in use: end the server first");
    }
}

void Put(RowStorage& storage, std::span<const StoredRow> rows) {
    storage.Begin(true);
    storage.Commit(rows);
}
}  // namespace

int64_t MoveToPostgres(const std::string& sqliteFile, const std::string& database, const std::string& europeDatabase) {
    const auto from = OpenAlone(sqliteFile), to = OpenPostgres(database);
    const auto europe = europeDatabase.empty() ? nullptr : OpenPostgres(europeDatabase);
    to->Begin(false);
    const bool isInUse = !to->Get({}, {&SigningKey, 1}).empty();
    to->Commit({});
    if (isInUse) throw std::runtime_error("a server has used this database already: make an empty one");

    int64_t count = 0;
    std::vector<StoredRow> last;  // that key comes when all others are there
    from->Begin(false);
    // Each batch starts after the last path of the one before: 1200 rows come as 500, 500 and 200,
    // then an empty batch ends the loop.
    for (auto rows = from->After("", RowsAtOnce); !rows.empty(); rows = from->After(rows.back().path, RowsAtOnce)) {
        std::vector<StoredRow> main, ofEurope;
        for (const StoredRow& row : rows) {
            // Without a second database, the rows under "E/" go to the main one, too.
            std::vector<StoredRow>& target = europe && row.path.starts_with("E/") ? ofEurope : main;
            (row.path == SigningKey ? last : target).push_back(row);
        }
        Put(*to, main);
        if (europe) Put(*europe, ofEurope);
        count += std::ssize(rows);
    }
    from->Commit({});
    Put(*to, last);
    return count;
}
