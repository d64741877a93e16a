/*
 * Reads stored puzzle results and merges two lists of them, keeping the better result for each
 * place. The fields stay texts as stored, and the getters parse them at each call, falling back to
 * 0 or false for an unreadable number or flag.
 */
#include "game/progression/statistics/analytics_custom_song_puzzle_data.h"

#include "engine/data/numbers.h"
#include "game/core/util/json_utils.h"
#include "game/core/util/text_utils.h"

RECORD(AnalyticsCustomSongPuzzleData, mapSongId, levelNumber, puzzleNumber, mistakes, isPillars, theme, result)

namespace {
using Puzzle = AnalyticsCustomSongPuzzleData;

// Identifies a puzzle within one song. The map song id is not part of it, so both lists given to
// Unite must belong to the same song.
auto Place(const Puzzle& puzzle) { return std::tuple(puzzle.LevelNumber(), puzzle.PuzzleNumber(), puzzle.IsPillars()); }

// A solved puzzle is better than one that was left, whatever the mistakes.
auto Merit(const Puzzle& puzzle) { return std::pair(puzzle.Result() == EPuzzleResult::Completed, -puzzle.Mistakes()); }
}  // namespace

std::optional<Puzzle::List> Puzzle::ReadList(std::string_view json, std::string_view source) {
    // No text gives no list at all, which a caller can tell from a list without entries.
    if (json.empty()) return {};
    return JsonUtils::FromJson<Puzzle>(json, source);
}

bool Puzzle::Unite(List& list, const List& others) {
    bool hasChanged = false;
    for (const Puzzle& other : others) {
        const auto own = std::ranges::find(list, Place(other), Place);
        if (own == list.end()) {
            // Merit compares completion first: completed with 5 mistakes is (true, -5) and beats
            // (false, 0).
            list.push_back(other);
        } else if (Merit(other) > Merit(*own)) {
            *own = other;
        } else {
            // An equal result keeps the own entry and does not count as a change.
            continue;
        }
        hasChanged = true;
    }
    return hasChanged;
}

int Puzzle::MapSongId() const { return Numbers::ParseInt(mapSongId).value_or(0); }
int Puzzle::LevelNumber() const { return Numbers::ParseInt(levelNumber).value_or(0); }
int Puzzle::PuzzleNumber() const { return Numbers::ParseInt(puzzleNumber).value_or(0); }
float Puzzle::Mistakes() const { return Numbers::ParseFloat(TextUtils::SanitizeDecimalNumber(mistakes)).value_or(0); }
bool Puzzle::IsPillars() const { return Numbers::ParseBool(isPillars).value_or(false); }
ELevelType Puzzle::Theme() const { return Enum::Parse<ELevelType>(theme); }
EPuzzleResult Puzzle::Result() const { return Enum::Parse<EPuzzleResult>(result); }
