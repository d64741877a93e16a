/*
 * Turns a tune's number into four notes and back, so that a tune can be recognised in a song or in
 * stored text. The number is split into base-8 digits, the lowest in the first bar: tune 83 gives
 * rows 13, 12, 11 and 10.
 */
#include "tests/driver/family/family_tunes.h"

#include "engine/data/log.h"

namespace {
constexpr int StepsInBar = 16, LowestRow = 10, Rows = 8;
}

std::vector<GridNote> FamilyTunes::NotesOf(const std::string& tune) {
    std::vector<GridNote> notes;
    int number = std::stoi(tune.substr(tune.find(' ')));
    for (int bar = 0; bar < FamilyTunes::Bars; ++bar, number /= Rows)
        notes.push_back({bar * StepsInBar, LowestRow + number % Rows, 4});
    return notes;
}

std::string FamilyTunes::NameOf(const SequencerSong& song) {
    if (song.songTracksData.empty()) return "";
    const std::vector<GridNote>& notes = song.songTracksData[0].Notes();
    int number = 0;
    for (const GridNote& note : notes) number += (note.gridY - LowestRow) << (note.gridX / StepsInBar * 3);
    const std::string name = Join("tune ", number);
    // The sum alone would also accept extra or shifted notes, so the song must match the tune
    // rebuilt from it, in whatever order.
    return number > 0 && std::ranges::is_permutation(notes, NotesOf(name)) ? name : "";
}

bool FamilyTunes::IsIn(const std::string& tune, std::string_view storedTrack) {
    std::string rows;
    for (const GridNote& note : NotesOf(tune)) rows += Join(rows.empty() ? "" : ",", note.gridY);
    return storedTrack.find(Join("\"noteGridY\":[", rows, "]")) != storedTrack.npos;
}
