#pragma once

#include "backend/core/protocol.h"
#include "backend/core/rows.h"

namespace BackendParts {

// One of the two trees inside a transaction, past all rights. It is stored as one row for each record, not for each value;
// tree.cpp says where records begin.
class Tree {
public:
    Tree(Rows& rows, EDatabase database) : m_Rows(rows), m_Database(database) {}

    // Gives what is kept of a node: of each record by itself, before the texts are fetched that lie apart from it.
    using Sieve = std::function<Value(const Path& path, Value node)>;

    Value Read(PathView path, const Sieve& sieve = {});
    Value ReadOwn(PathView path, const Sieve& sieve = {});  // without the records that begin below it
    bool Exists(PathView path);
    void Hold(PathView path);                       // its record, against other writers
    void Write(PathView path, const Value& value);  // in place of all that was there
    // Each small write rewrites the record's row. So of a large record the texts go into rows of their own, from the longest
    // down; one that is too large all the same is refused.
    void Settle(const std::string& recordKey);

    std::string KeyOfRecord(PathView path) const;        // the row that holds it; empty above all records
    std::set<std::string> KeysOfRecords(PathView path);  // with those that begin below it
    std::string VersionOf(PathView shared);              // changes with every write below its root
    static bool IsShared(PathView path);                 // what administrators publish for all
    static bool IsRecord(PathView path);
    static size_t DepthOfRecord(PathView path);  // of the one that holds it; 0 above all records
    static bool IsLongList(PathView path);       // with a record for each player or song: nobody reads it by the way
    static bool HasRecordsBelow(PathView path);
    static bool IsRoomy(PathView path);  // has room for all that a player or a class stores

private:
    std::string Key(PathView path) const;
    void Place(PathView path, const Value& value);
    void PutIntoRecord(PathView path, Value value);
    void FetchTextsApart(const std::string& recordKey, Value& record);
    void StoreTextsApart(const std::string& recordKey, size_t longest);

    Rows& m_Rows;
    EDatabase m_Database;
};

}  // namespace BackendParts
