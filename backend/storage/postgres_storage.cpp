#include <endian.h>
#include <libpq-fe.h>

#include <cstring>
#include <map>

#include "backend/storage/storage.h"

namespace {
using Result = std::unique_ptr<PGresult, decltype(&PQclear)>;
using EKind = StorageError::EKind;

// Statements are queued and travel together, so that a write costs two round trips: one to read, one to commit. Rows are
// held by advisory locks on the hash of their path, which also covers a row that doesn't exist yet.
class PostgresStorage : public RowStorage {
public:
    explicit PostgresStorage(const std::string& address) {
        const char* keys[] = {"connect_timeout", "client_encoding", "dbname", nullptr};
        const char* values[] = {"5", "UTF8", address.c_str(), nullptr};
        m_Connection.reset(PQconnectdbParams(keys, values, true));
        // The library's own message may quote the address, and so its password.
        if (PQstatus(Connection()) != CONNECTION_OK) {
            throw StorageError(EKind::Unavailable, "no connection to PostgreSQL; psql with the same address tells why");
        }
        PQsetNoticeProcessor(
            Connection(), [](void*, const char*) {}, nullptr);
        PQenterPipelineMode(Connection());
        Queue("set lock_timeout = '10s'");
        Queue("set idle_in_transaction_session_timeout = '30s'");  // a process that hangs must not keep its rows
        Queue("set enable_seqscan = off");                         // plans are made once, perhaps while the table is tiny
        Queue("set plan_cache_mode = force_generic_plan");
        Queue("select '', '', 0::bigint where to_regclass('records_by_expiry') is null");
        if (!Finish().empty()) CreateTable();
    }

    void Begin(bool willWrite) override {
        m_WillWrite = willWrite;
        Queue(willWrite ? "begin isolation level read committed" : "begin isolation level repeatable read read only");
    }

    std::vector<StoredRow> Get(std::span<const std::string> held, std::span<const std::string> peeked) override {
        // A statement of its own: the next one then sees what the last holder has written.
        if (m_WillWrite && !held.empty()) {
            Queue("select pg_advisory_xact_lock(hashtextextended(path, 0)) from unnest($1::text[]) path", {Array(held)});
        }
        std::vector<std::string> paths(held.begin(), held.end());
        paths.insert(paths.end(), peeked.begin(), peeked.end());
        Queue("select path, data, expires from records where path = any($1::text[])", {Array(paths)});
        return Finish();
    }

    std::vector<StoredRow> WithPrefix(const std::string& prefix, int64_t limit) override {
        Queue("select path, data, expires from records where path >= $1 and path < $2 order by path limit $3",
              {prefix, PastPrefix(prefix), Binary(limit)});
        return Finish();
    }

    std::vector<StoredRow> After(const std::string& path, int64_t limit) override {
        Queue("select path, data, expires from records where path > $1 order by path limit $2", {path, Binary(limit)});
        return Finish();
    }

    void Commit(std::span<const StoredRow> changes) override {
        for (const StoredRow& row : changes) {
            if (row.data.empty()) {
                Queue("delete from records where path = $1", {row.path});
                continue;
            }
            Queue(
                "insert into records (path, data, expires) values ($1, $2, $3) "
                "on conflict (path) do update set data = excluded.data, expires = excluded.expires",
                {row.path, row.data, Binary(row.expires)});
        }
        Queue("commit");
        m_IsCommitting = !changes.empty();
        Finish();
        m_IsCommitting = false;
    }

    // Both conditions look at the life, since a row may get a new one in between.
    int64_t RemoveExpired(int64_t now, int64_t limit) override {
        Queue(
            "delete from records where expires > 0 and expires <= $1 and path = any(array(select path from records "
            "where expires > 0 and expires <= $1 limit $2)) returning path, '', expires",
            {Binary(now), Binary(limit)});
        return std::ssize(Finish());
    }

private:
    PGconn* Connection() const { return m_Connection.get(); }

    void CreateTable() {
        Queue("begin");
        Queue("select pg_advisory_xact_lock(0)");  // several processes may start at once
        Queue(
            "create table if not exists records (path text collate \"C\" primary key, expires bigint not null, "
            "data text compression lz4 not null) with (fillfactor = 70, toast_tuple_target = 8160)");
        Queue("create index if not exists records_by_expiry on records (expires) where expires > 0");
        Commit({});
    }

    static std::string Binary(int64_t number) {
        const uint64_t bytes = htobe64(number);
        return {reinterpret_cast<const char*>(&bytes), sizeof bytes};
    }

    // A text[] in PostgreSQL's binary form, which needs no quoting.
    static std::string Array(std::span<const std::string> texts) {
        constexpr size_t Dimensions = 1, HasNulls = 0, TextType = 25, FirstIndex = 1;
        std::string bytes;
        for (const size_t word : {Dimensions, HasNulls, TextType, texts.size(), FirstIndex}) bytes += Binary(word).substr(4);
        for (const std::string& text : texts) bytes.append(Binary(text.size()).substr(4)).append(text);
        return bytes;
    }

    void Queue(const char* sql, std::initializer_list<std::string_view> parameters = {}) {
        const auto [name, isNew] = m_Names.try_emplace(sql, std::to_string(m_Names.size()));
        if (isNew) PQsendPrepare(Connection(), name->second.c_str(), sql, 0, nullptr);
        std::vector<const char*> values;
        std::vector<int> lengths, areBinary(parameters.size(), true);
        for (const std::string_view parameter : parameters) {
            values.push_back(parameter.data());
            lengths.push_back(static_cast<int>(parameter.size()));
        }
        if (!PQsendQueryPrepared(Connection(), name->second.c_str(), static_cast<int>(values.size()), values.data(),
                                 lengths.data(), areBinary.data(), true)) {
            ThrowLost();
        }
    }

    // Sends what is queued, and gives the rows that it found.
    std::vector<StoredRow> Finish() {
        std::vector<StoredRow> rows;
        if (!PQpipelineSync(Connection())) ThrowLost();
        while (PQstatus(Connection()) == CONNECTION_OK) {
            const Result result(PQgetResult(Connection()), PQclear);
            if (!result) continue;  // between two statements
            const ExecStatusType status = PQresultStatus(result.get());
            if (status == PGRES_PIPELINE_SYNC) return rows;
            if (status != PGRES_TUPLES_OK && status != PGRES_COMMAND_OK) Throw(result.get());
            if (PQnfields(result.get()) == 3) Collect(result.get(), rows);
        }
        ThrowLost();
    }

    static void Collect(const PGresult* result, std::vector<StoredRow>& rows) {
        for (int row = 0; row < PQntuples(result); ++row) {
            const auto text = [&](int column) {
                return std::string(PQgetvalue(result, row, column), PQgetlength(result, row, column));
            };
            uint64_t expires = 0;
            std::memcpy(&expires, PQgetvalue(result, row, 2), sizeof expires);
            rows.push_back({text(0), text(1), static_cast<int64_t>(be64toh(expires))});
        }
    }

    [[noreturn]] void Throw(const PGresult* result) const {
        const char* field = PQresultErrorField(result, PG_DIAG_SQLSTATE);
        const std::string state = field ? field : "";
        if (state.empty() || state.starts_with("57P")) ThrowLost();  // it is shutting down
        throw StorageError(state.starts_with("40") ? EKind::Collision : EKind::Unavailable, "PostgreSQL's error " + state);
    }

    // Nobody knows whether a commit that was on its way has happened, so that one is not simply tried again.
    [[noreturn]] void ThrowLost() const {
        throw StorageError(m_IsCommitting ? EKind::Unavailable : EKind::Collision, "the connection to PostgreSQL was lost");
    }

    std::unique_ptr<PGconn, decltype(&PQfinish)> m_Connection{nullptr, PQfinish};
    std::map<const char*, std::string> m_Names;  // of the prepared statements, by the literal's address
    bool m_WillWrite = false, m_IsCommitting = false;
};
}  // namespace

std::unique_ptr<RowStorage> OpenPostgres(const std::string& address) { return std::make_unique<PostgresStorage>(address); }

std::string PostgresInWords(const std::string& address) {
    const std::unique_ptr<PQconninfoOption, decltype(&PQconninfoFree)> parts(PQconninfoParse(address.c_str(), nullptr),
                                                                             PQconninfoFree);
    std::string words = "PostgreSQL";
    for (const PQconninfoOption* part = parts.get(); part && part->keyword; ++part) {
        const std::string_view name = part->keyword, value = part->val ? part->val : "";
        if (value.empty() || (name != "dbname" && name != "host")) continue;
        words.append(name == "host" ? " at " : ", database ");
        words += value.substr(value.rfind('@') + 1);  // the end of a password with a slash in it would stand before that
    }
    return words;
}
