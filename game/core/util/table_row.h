#pragma once

#include <vector>

// A row of a table that the subsystems fill, each from its own .cpp, so that the table's reader needn't know them.
// It is in the table for as long as it lives: a test may keep one for a while.
template <class Entry>
class TableRow {
public:
    explicit TableRow(const Entry& entry) : m_Entry(entry) { Table().push_back(&m_Entry); }
    TableRow(const TableRow&) = delete;
    ~TableRow() { std::erase(Table(), &m_Entry); }

    static const std::vector<const Entry*>& All() { return Table(); }

private:
    static std::vector<const Entry*>& Table() {
        static std::vector<const Entry*> table;
        return table;
    }

    Entry m_Entry;
};
