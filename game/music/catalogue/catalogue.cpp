/*
 * Reads the song catalogue from one text of eight JSON lists and keeps the packs that can be
 * played whole. Melodies are read before puzzles, because puzzles are checked against them on
 * arrival. Bad rows and unusable puzzles don't stop the reading: they mark their pack in
 * m_SpoiledPacks, and DropUnsoundPacks later removes the marked packs with their puzzles.
 * Difficulties are added and the lists sorted after that, when each puzzle left has its song.
 */
#include "game/music/catalogue/catalogue.h"

#include <set>

#include "engine/data/numbers.h"
#include "engine/data/unicode.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/types/instrument_type.h"

using namespace std::literals;

namespace {
constexpr std::string_view Separator = ".....";
constexpr size_t SegmentCount = 8;
constexpr int MostLevels = 500;

std::array<std::string_view, SegmentCount> CutIntoSegments(std::string_view text) {
    std::array<std::string_view, SegmentCount> segments;
    for (std::string_view& segment : segments) {
        // Where no separator follows, the rest is taken and the later segments stay empty. From
        // a.....b the first turn takes a and removes 1 + 5 characters; the second takes b, and min
        // stops the removal at the end of the text, so the other six are empty.
        segment = text.substr(0, text.find(Separator));
        text.remove_prefix(std::min(text.size(), segment.size() + Separator.size()));
    }
    return segments;
}

// The keys whose values are whole numbers, where they aren't blank.
template <class Record>
constexpr std::array NumberKeys{"songId"sv, "level"sv, "puzzle"sv};
// A specialisation replaces the general list and adds nothing to it, so shared keys are repeated.
template <>
constexpr std::array NumberKeys<SongData>{"songId"sv, "tempo"sv, "priceValue"sv, "playerLevel"sv, "mapLevelCount"sv};
template <>
constexpr std::array NumberKeys<MelodyData>{"melodyId"sv, "lastBarId"sv};
template <>
constexpr std::array NumberKeys<PuzzleRhythmData>{"songId"sv, "level"sv, "puzzle"sv, "melodyId"sv, "notesCount"sv};
template <>
constexpr std::array NumberKeys<PuzzleMelodyData>{"songId"sv,   "level"sv,        "puzzle"sv,
                                                  "melodyId"sv, "melodyLength"sv, "extraFloatingNotes"sv};

template <class Record>
bool IsReadable(Json row) {
    return row.IsObject() && std::ranges::all_of(NumberKeys<Record>, [row](std::string_view key) {
               const std::string_view text = row[key].Text();
               return text.empty() || text == " " || Numbers::ParseInt(text);
           });
}

class Reader {
public:
    Catalogue Read(std::string_view text);

private:
    template <class Record>
    std::vector<std::unique_ptr<Record>> ReadRows(std::string_view segment);
    template <class Record>
    void ReadPuzzles(std::string_view segment);
    void ReadMelodies(std::string_view segment);
    bool HasItsMelodies(const PuzzleData& puzzle) const;
    bool CanBeDictated(const PuzzleMelodyData& puzzle) const;
    bool IsPlayable(const SongData& song) const;
    void DistrustPacksFromTheCut(size_t firstOfLastKind);
    void DropUnsoundPacks();

    Catalogue m_Catalogue;
    std::set<int> m_MelodyIds, m_SpoiledPacks;
    int m_BadRows = 0;
    bool m_IsCutOff = false;  // of the segment that was read last
};

Catalogue Reader::Read(std::string_view text) {
    const auto segments = CutIntoSegments(text);
    for (auto& song : ReadRows<SongData>(segments[0])) m_Catalogue.songs.push_back(std::move(*song));
    ReadMelodies(segments[1]);
    ReadPuzzles<PuzzleScaleData>(segments[2]);
    ReadPuzzles<PuzzleRhythmData>(segments[3]);
    ReadPuzzles<PuzzleMelodyData>(segments[4]);
    ReadPuzzles<PuzzleIntervalData>(segments[5]);
    ReadPuzzles<PuzzleChordData>(segments[6]);
    const size_t firstOfLastKind = m_Catalogue.puzzles.size();
    ReadPuzzles<PuzzleComposeData>(segments[7]);
    // The flag tells of the eighth segment, which is enough: a cut further up leaves that one
    // empty, and an empty segment counts as cut off too.
    if (m_IsCutOff) DistrustPacksFromTheCut(firstOfLastKind);
    DropUnsoundPacks();

    for (const auto& puzzle : m_Catalogue.puzzles) {
        // The search can't miss, as DropUnsoundPacks has left no puzzle without its song. Before
        // that call it could give the end iterator.
        std::ranges::find(m_Catalogue.songs, puzzle->GetSongID(), &SongData::songId)->AddDifficulty(puzzle->Difficulty());
    }
    std::ranges::stable_sort(m_Catalogue.songs, [](const auto& a, const auto& b) { return a.CompareTo(b) < 0; });
    std::ranges::stable_sort(m_Catalogue.melodies, [](const auto& a, const auto& b) { return a->CompareTo(*b) < 0; });
    // Empties the Reader, which therefore serves for one text.
    return std::move(m_Catalogue);
}

template <class Record>
std::vector<std::unique_ptr<Record>> Reader::ReadRows(std::string_view segment) {
    std::vector<std::unique_ptr<Record>> records;
    Reading reading("song catalogue", Reading::EKind::Stored);
    const auto take = [&](Json row) {
        if (IsReadable<Record>(row)) {
            Codec<Record>::Read(*records.emplace_back(std::make_unique<Record>()), row, reading);
            return records.back()->Init();
        }
        ++m_BadRows;
        // A row whose songId can't be read marks 0, which harms no pack, since IsPlayable refuses
        // ids below 1.
        m_SpoiledPacks.insert(static_cast<int>(row["songId"].AsInteger().value_or(0)));
    };
    m_IsCutOff = !segment.substr(0, segment.find_last_not_of(" \t\r\n") + 1).ends_with(']');
    if (const JsonDocument whole(segment); whole.Root().IsList()) {
        records.reserve(whole.Root().Size());
        for (const auto [unused, row] : whole.Root()) take(row);
        return records;
    }
    // No row holds another, so those of a damaged list can still be read one by one.
    for (size_t begin = segment.find('{'); begin != std::string_view::npos; begin = segment.find('{', begin + 1)) {
        // Each piece runs from a { to the next }. A last row that has lost its } is no whole
        // object and counts as bad. The document is a temporary, so take must be done with the row
        // before this statement ends.
        take(JsonDocument(segment.substr(begin, segment.find('}', begin) + 1 - begin)).Root());
    }
    return records;
}

void Reader::ReadMelodies(std::string_view segment) {
    for (auto& melody : ReadRows<MelodyData>(segment)) {
        const std::vector<float>& lengths = melody->LengthMultiplier();
        // Each note needs a length above zero. The empty test stands first because the minimum of
        // an empty range is undefined. The id of a melody refused here is not entered in
        // m_MelodyIds, so a puzzle that relies on it spoils its pack.
        if (lengths.empty() || lengths.size() != melody->Notes().size() || std::ranges::min(lengths) <= 0) {
            ++m_BadRows;
            continue;
        }
        m_MelodyIds.insert(melody->MelodyId());
        m_Catalogue.melodies.push_back(std::move(melody));
    }
}

template <class Record>
void Reader::ReadPuzzles(std::string_view segment) {
    for (auto& puzzle : ReadRows<Record>(segment)) {
        if (InstrumentManager::GetInstrumentType(puzzle->instrument) == EInstrumentType::Max || !HasItsMelodies(*puzzle)) {
            // One bad puzzle condemns its whole pack. The puzzle is still added below and goes out
            // with the pack in DropUnsoundPacks.
            m_SpoiledPacks.insert(puzzle->GetSongID());
        }
        m_Catalogue.puzzles.push_back(std::move(puzzle));
    }
}

bool Reader::HasItsMelodies(const PuzzleData& puzzle) const {
    const auto isThere = [this](int id) { return id < 1 || m_MelodyIds.contains(id); };  // below 1 none is named
    if (const auto* melody = dynamic_cast<const PuzzleMelodyData*>(&puzzle)) return CanBeDictated(*melody);
    if (const auto* rhythm = dynamic_cast<const PuzzleRhythmData*>(&puzzle)) return isThere(rhythm->GetMelodyId());
    const auto* compose = dynamic_cast<const PuzzleComposeData*>(&puzzle);
    // Each piece must be a number: for 3 0 melody 3 has to exist while 0 passes, and 3 x fails.
    // The kinds not tested for above need no melody.
    return !compose || std::ranges::all_of(Unicode::Split(compose->solutionIds, " "), [&](const std::string& piece) {
        const auto id = Numbers::ParseInt(piece);
        return id && isThere(*id);
    });
}

// It names a melody, or else asks for one by its length. With rests alone the bird would have nothing to jump on.
bool Reader::CanBeDictated(const PuzzleMelodyData& puzzle) const {
    return std::ranges::any_of(m_Catalogue.melodies, [&](const std::unique_ptr<MelodyData>& melody) {
        const bool isOfLength =
            melody->MelodyType() == EMelodyType::Melody && std::ssize(melody->Notes()) == puzzle.GetMelodyLength();
        // Melody id 0 with length 5 needs some melody of type Melody with five notes, not all
        // rests; another id needs a melody with that id, of whatever type.
        const bool isAskedFor = puzzle.GetMelodyId() == 0 ? isOfLength : melody->MelodyId() == puzzle.GetMelodyId();
        return isAskedFor && !std::ranges::all_of(melody->Notes(), &NoteGroup::IsRest);
    });
}

// Each of its levels has puzzles, numbered without a gap.
bool Reader::IsPlayable(const SongData& song) const {
    // The limits on mapLevelCount must be tested before it sizes the vector below, where a
    // negative count would turn into a huge size.
    if (song.songId < 1 || song.tempo < 1 || song.mapLevelCount < 1 || song.mapLevelCount > MostLevels) return false;
    if (song.WorldType() == EWorldType::MaxCount || song.ScaleType() == ScaleType::MaxCount) return false;
    std::vector<std::set<int>> numbers(song.mapLevelCount);
    for (const auto& puzzle : m_Catalogue.puzzles) {
        const int level = puzzle->GetLevelNumber();
        if (puzzle->GetSongID() != song.songId || level < 1 || level > song.mapLevelCount) continue;
        numbers[level - 1].insert(puzzle->GetPuzzleNumber());
    }
    return std::ranges::all_of(numbers, [](const std::set<int>& level) {
        // The numbers in a set are distinct, so there is no gap where the last is below the first
        // plus their count: 1 2 3 passes, as 3 is below 1 + 3, and 1 3 fails, as 3 is not below 1
        // + 2.
        return !level.empty() && *level.begin() <= 1 && *level.rbegin() < *level.begin() + std::ssize(level);
    });
}

// A level doesn't tell that its last puzzles are missing. The rows stand pack by pack, so a pack is whole where another follows
// it in the last list.
void Reader::DistrustPacksFromTheCut(size_t firstOfLastKind) {
    const auto& puzzles = m_Catalogue.puzzles;
    std::set<int> whole;
    for (size_t index = firstOfLastKind; index < puzzles.size(); ++index) whole.insert(puzzles[index]->GetSongID());
    // If the last list shows packs 4 4 7 9, then 4 and 7 are whole, while 9 may go on behind the
    // cut. With no rows there, all packs are distrusted.
    if (!whole.empty()) whole.erase(puzzles.back()->GetSongID());
    for (const SongData& song : m_Catalogue.songs) {
        if (!whole.contains(song.songId)) m_SpoiledPacks.insert(song.songId);
    }
}

void Reader::DropUnsoundPacks() {
    std::set<int> kept;
    std::string dropped;
    std::erase_if(m_Catalogue.songs, [&](const SongData& song) {
        // The insert stands last, so that a song claims its id after passing the other tests; a
        // second one with the same id is then dropped.
        const bool isKept = !m_SpoiledPacks.contains(song.songId) && IsPlayable(song) && kept.insert(song.songId).second;
        if (!isKept) dropped += Join(" ", song.songId);
        return !isKept;
    });
    const size_t lost =
        std::erase_if(m_Catalogue.puzzles, [&](const auto& puzzle) { return !kept.contains(puzzle->GetSongID()); });
    if (dropped.empty() && lost == 0 && m_BadRows == 0 && !m_IsCutOff) return;
    Log::Warning("song catalogue: ", m_IsCutOff ? "cut off; " : "", m_BadRows, " bad rows; left out: ", lost,
                 " puzzles and the packs", dropped.empty() ? " -" : dropped);
}
}  // namespace

Catalogue Catalogue::Read(std::string_view text) { return Reader().Read(text); }
