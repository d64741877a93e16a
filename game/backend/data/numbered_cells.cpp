/*
 * Joins numbered cells into one text and cuts a text into such cells. ReadDatabase starts Fetch,
 * which waits for the snapshot and fills m_Text; the push goes the other way with CutIntoCells.
 * Both hold m_IsOccupied while they wait.
 */
#include "game/backend/data/numbered_cells.h"

#include "engine/data/unicode.h"

COMPONENT(NumberedCellsManager, ServerDatabaseActionManager, pathSplitData, splitDataCellLengthMax, splitDataCellCountMax)
COMPONENT(ServerCombinedDataManager, NumberedCellsManager, myServerPathId, dataSeparator, developerCombinedData)
COMPONENT(ServerDailyChallengeManager, NumberedCellsManager)

namespace {
constexpr int SpareCells = 10;  // that are read beyond those that are written
}

void NumberedCellsManager::ReadDatabase() {
    if (m_IsDatabaseResultsDone || IsOccupied()) return;
    Init();
    Fetch();
}

Routine NumberedCellsManager::Fetch() {
    const RaisedFlag occupied(m_IsOccupied);
    OnReadDatabase(m_MainDatabaseRef, CellsPath());
    co_await WhileBusy();
    // A failed read keeps the old text, and a later ReadDatabase may try again.
    if (!ReturnBoolean()) co_return;
    m_Text.clear();
    for (int number = 0; number < splitDataCellCountMax + SpareCells; ++number) {
        const std::string cell = m_ExtraDataSnapshot.Root()[Join(number)].AsText().value_or("");
        if (cell.empty()) break;
        m_Text += cell;
    }
    // An empty result doesn't count as done, so it is asked for again.
    m_IsDatabaseResultsDone = !m_Text.empty();
}

StoreChanges NumberedCellsManager::CutIntoCells(std::string_view text) const {
    StoreChanges cells;
    // Writes all cells, also the empty ones, to wipe the rest of a longer old text: 300 characters
    // at 130 give 130, 130 and 40, then empty cells from 3 on.
    for (int number = 0; number <= splitDataCellCountMax; ++number) {
        const std::string_view cell = Unicode::Left(text, splitDataCellLengthMax);
        cells[Join(number)] = cell;
        text.remove_prefix(cell.size());
    }
    return cells;
}

Routine ServerCombinedDataManager::OnPushDeveloperCombinedData() {
    const RaisedFlag occupied(m_IsOccupied);
    Init();
    PushData(m_MainDatabaseRef, CellsPath(), CutIntoCells(developerCombinedData));
    co_await WhileBusy();
}
