/*
 * Copies the table's rows, sorts them by turn on each call, and runs one chosen share of those
 * rows that have it.
 */
#include "game/core/scenes/reconnection.h"

#include <algorithm>

std::vector<Reconnection> ReconnectionRow::InOrder() {
    std::vector<Reconnection> rows;
    for (const Reconnection* row : All()) rows.push_back(*row);
    std::ranges::stable_sort(rows, {}, &Reconnection::turn);
    return rows;
}

void ReconnectionRow::Do(void (*Reconnection::*share)()) {
    for (const Reconnection& row : InOrder()) {
        if (row.*share) (row.*share)();
    }
}
