/*
 * Lays a tree of JSON nodes over rows, one for each record, with the long texts of some records in
 * rows apart. An access first looks up the deepest kind that covers the path; its depth splits the
 * path into the row's key and the way inside the row. Reads cut the node out of its row, hang in
 * the records from below and put back the long texts. Writes clear what was there and spread the
 * new value over the rows. Settle has to follow them, as it moves long texts out and checks the
 * sizes. The rows are shared, so copies of a Tree see the same data.
 */
#include "backend/core/tree.h"

#include "backend/core/codes.h"
#include "backend/core/path_pattern.h"
#include "backend/core/refusal.h"
#include "backend/core/ticks.h"

namespace BackendParts {

namespace {
// Settle moves texts out of a row from above 8,192 bytes at first and from above 256 at last. It
// stops once the row is down to 1 MiB; the row must not pass 4 MiB, nor the record with its texts
// apart 16 MiB.
constexpr size_t LongText = 8 << 10, ShortText = 256, RoomyRow = 1 << 20, LargestRow = 4 << 20, LargestRecord = 16 << 20;
constexpr size_t SizeOfNode = 16, VersionLength = 16;

struct RecordKind {
    PathPattern pattern;
    bool isShared = false;         // few, and the same for all players
    bool keepsTextsApart = false;  // the long ones, so that a small write doesn't rewrite them; the record holds [size] for each
    int64_t lifeTicks = 0;
};

// A record's row holds all below it, but for the records that begin there.
const RecordKind RecordKinds[] = {
    {.pattern = "users/*", .keepsTextsApart = true},
    {.pattern = "playerStats/*", .keepsTextsApart = true},
    {.pattern = "playerStats/*/practiceRuns", .keepsTextsApart = true},
    {"playerSocial/playerNames|playerIdentification/*"},
    {"classroom/*"},
    {"signIn/*/*"},
    {"publishedSongs/*"},
    {"publishedSongs/*/likes"},
    {"publishedSongs/*/playerLikes/*"},
    {.pattern = "songPacks|songDifficulty|songTemplates/*", .isShared = true},
    {.pattern = "combinedData/splitData/*", .isShared = true},
    {.pattern = "dailyChallenge/splitData", .isShared = true},
    {.pattern = "taskTemplates/*/*", .isShared = true},
    {.pattern = "errorReports/mySong/createPuzzles/*", .lifeTicks = 90 * Ticks::Day},
    {"teacherTasks/*"},
    {"studyGroups/*"},
    {"studyGroups/*/members|collaboration/*"},
    {"studyGroups/*/taskPractice/*/results/*/*"},
};

const RecordKind* KindOf(PathView path) {
    const RecordKind* deepest = nullptr;
    for (const RecordKind& kind : RecordKinds) {
        if (kind.pattern.Covers(path)) deepest = &kind;
    }
    return deepest;
}

// No key holds a "#", so these rows are never taken for a part of the tree.
std::string KeyOfTextApart(const std::string& recordKey, std::string_view child) {
    // The mark goes in behind the tree's letter: D/users/u1 and the child Notes give
    // D/#/users/u1/Notes.
    return std::string(recordKey).insert(1, "/#").append("/").append(child);
}

// Without a tree's letter, so both trees share the version of a root.
std::string KeyOfVersion(const std::string& root) { return "versions/" + root; }

// An estimate: 16 for a node, plus its key and text. {"Notes": [9000]} is 16 + 5 + 16 = 37 for the
// row alone, and 9,037 with the texts apart.
size_t SizeOf(const Value& value, bool withTextsApart) {
    size_t size = SizeOfNode;
    if (value.is_string()) size += value.get_string().size();
    if (value.is_array() && withTextsApart) size += value.get_array().at(0).to_number<size_t>();
    for (const auto& child : Values::Children(value)) size += child.key().size() + SizeOf(child.value(), withTextsApart);
    return size;
}
}  // namespace

Value Tree::Read(PathView path, const Sieve& sieve) {
    Value node = ReadOwn(path, sieve);
    if (!HasRecordsBelow(path)) return node;
    for (const std::string& below : m_Rows.KeysBelow(Key(path))) {  // parents come first
        if (below.starts_with('#')) continue;
        const Path rest = Paths::Split(below);
        Value record(m_Rows.Get(Key(path) + "/" + below), node.storage());
        // The sieve runs before the texts are fetched, so those it drops are not read; it judges
        // the [size] in a text's place as it would the text.
        if (sieve) record = sieve(Paths::Split(Paths::Joined(path) + "/" + below), std::move(record));
        FetchTextsApart(Key(path) + "/" + below, record);
        // Builds the parents that have no row of their own, and adds nothing for a record that the
        // sieve emptied.
        Values::Put(node, rest, std::move(record));
    }
    return node;
}

Value Tree::ReadOwn(PathView path, const Sieve& sieve) {
    const RecordKind* kind = KindOf(path);
    if (!kind) return {};
    const std::string key = Key(path.first(kind->pattern.Depth()));
    const PathView inside = path.subspan(kind->pattern.Depth());
    Value node(Values::At(m_Rows.Get(key), inside), {});
    if (sieve) node = sieve(Path(path.begin(), path.end()), std::move(node));
    // An array in a record stands for a text apart, and just among its direct children; so the
    // path names that text itself, and its row is the answer.
    if (node.is_array()) return m_Rows.Get(KeyOfTextApart(key, inside.back()));
    if (inside.empty()) FetchTextsApart(key, node);
    return node;
}

bool Tree::Exists(PathView path) {
    const RecordKind* kind = KindOf(path);
    if (kind && !Values::At(m_Rows.Get(KeyOfRecord(path)), path.subspan(kind->pattern.Depth())).is_null()) return true;
    return HasRecordsBelow(path) && !m_Rows.KeysBelow(Key(path), 1).empty();
}

void Tree::Hold(PathView path) {
    if (KindOf(path)) m_Rows.Get(KeyOfRecord(path));
}

void Tree::Write(PathView path, const Value& value) {
    if (HasRecordsBelow(path)) {
        // Parent first here too: writers that took the same rows in opposite orders could end up
        // waiting for each other.
        Hold(path);
        for (const std::string& below : m_Rows.KeysBelow(Key(path))) {
            PutIntoRecord(Paths::Split(Paths::Joined(path) + "/" + below), nullptr);
        }
    }
    Place(path, value);
}

std::string Tree::KeyOfRecord(PathView path) const {
    const RecordKind* kind = KindOf(path);
    return kind ? Key(path.first(kind->pattern.Depth())) : "";
}

std::set<std::string> Tree::KeysOfRecords(PathView path) {
    std::set<std::string> keys;
    if (KindOf(path)) keys.insert(KeyOfRecord(path));
    if (!HasRecordsBelow(path)) return keys;
    for (const std::string& below : m_Rows.KeysBelow(Key(path))) keys.insert(Key(path) + "/" + below);
    return keys;
}

// Works on what the rows hold after the writes. Up to six thresholds are tried, 8,192 halved down
// to 256, until the row fits 1 MiB; texts above 8,192 move out even of a small record. Kinds that
// keep no texts apart just face the two limits at the end.
void Tree::Settle(const std::string& recordKey) {
    const Path path = Paths::Split(recordKey);
    // The key's first part is the tree's letter and no part of the path.
    const bool keepsTextsApart = KindOf(PathView(path).subspan(1))->keepsTextsApart;
    const auto fits = [&](size_t most, bool withTextsApart) { return SizeOf(m_Rows.Get(recordKey), withTextsApart) <= most; };
    for (size_t longest = LongText; keepsTextsApart && longest >= ShortText; longest /= 2) {
        StoreTextsApart(recordKey, longest);
        if (fits(RoomyRow, false)) break;
    }
    Require(fits(LargestRow, false) && fits(LargestRecord, true), "the record is too large");
}

std::string Tree::VersionOf(PathView shared) { return Values::Text(m_Rows.Get(KeyOfVersion(shared.front()))); }

bool Tree::IsShared(PathView path) {
    const auto holdsIt = [path](const RecordKind& kind) { return kind.isShared && kind.pattern.Agrees(path); };
    return !path.empty() && std::ranges::any_of(RecordKinds, holdsIt);
}

size_t Tree::DepthOfRecord(PathView path) {
    const RecordKind* kind = KindOf(path);
    return kind ? kind->pattern.Depth() : 0;
}

// The empty path has size 0 and depth 0, and would pass for a record without the first test.
bool Tree::IsRecord(PathView path) { return !path.empty() && DepthOfRecord(path) == path.size(); }

bool Tree::HasRecordsBelow(PathView path) {
    return std::ranges::any_of(RecordKinds, [path](const RecordKind& kind) { return kind.pattern.LiesBelow(path); });
}

bool Tree::IsRoomy(PathView path) { return HasRecordsBelow(path) || (IsRecord(path) && KindOf(path)->keepsTextsApart); }

// publishedSongs is one. studyGroups/g1 isn't, since a record holds it, nor is songPacks, whose
// records are shared.
bool Tree::IsLongList(PathView path) {
    return !KindOf(path) && std::ranges::any_of(RecordKinds, [path](const RecordKind& kind) {
        return !kind.isShared && kind.pattern.LiesBelow(path);
    });
}

std::string Tree::Key(PathView path) const {
    std::string key = m_Database == EDatabase::Europe ? "E" : "D";
    for (const std::string& part : path) key.append("/").append(part);
    return key;
}

// Goes down until no record begins below: {"Name": "A", "members": {"u1": {...}}} at
// studyGroups/g1 puts Name into that group's row, and u1 into the row of
// studyGroups/g1/members/u1.
void Tree::Place(PathView path, const Value& value) {
    if (!HasRecordsBelow(path)) return PutIntoRecord(path, value);
    Require(value.is_null() || value.is_object(), "this node has children, not a value");
    // Has to come before the children, or it would wipe those just put into the same record.
    PutIntoRecord(path, nullptr);
    for (const auto& [key, child] : Values::Children(value)) Place(Paths::Below(path, key), child);
}

void Tree::PutIntoRecord(PathView path, Value value) {
    const RecordKind* kind = KindOf(path);
    // Removing where no record can be is no error, as nothing is stored there; Place relies on
    // this for nodes above the records.
    Allow(kind || value.is_null(), "the tree has no such node");
    if (!kind) return;
    const std::string key = Key(path.first(kind->pattern.Depth()));
    const PathView inside = path.subspan(kind->pattern.Depth());
    Value& record = m_Rows.Edit(key);

    // When the whole record is replaced, its [size] marks go with it, and they alone tell which
    // rows apart belong to it. So those rows are emptied first.
    if (inside.empty()) {
        for (const auto& [child, old] : Values::Children(record)) {
            if (old.is_array()) m_Rows.Put(KeyOfTextApart(key, child), nullptr);
        }
    } else if (Values::Child(record, inside.front()).is_array()) {
        m_Rows.Edit(KeyOfTextApart(key, inside.front())) = nullptr;
    }
    Values::Put(record, inside, std::move(value));
    if (kind->isShared) m_Rows.Put(KeyOfVersion(path.front()), Value(Codes::Random(VersionLength)));
    if (kind->lifeTicks) m_Rows.SetLife(key, kind->lifeTicks);
}

// Takes two passes, so that one Fetch can ask for the rows together before they are put in one by
// one. A record that the sieve emptied is null and needs none.
void Tree::FetchTextsApart(const std::string& recordKey, Value& record) {
    if (!record.is_object()) return;
    std::vector<std::string> keys;
    for (const auto& child : record.get_object()) {
        if (child.value().is_array()) keys.push_back(KeyOfTextApart(recordKey, child.key()));
    }
    m_Rows.Fetch({}, keys);  // whoever writes them holds the record
    for (auto& child : record.get_object()) {
        if (child.value().is_array()) child.value() = m_Rows.Get(KeyOfTextApart(recordKey, child.key()));
    }
}

void Tree::StoreTextsApart(const std::string& recordKey, size_t longest) {
    Value& record = m_Rows.Edit(recordKey);
    if (!record.is_object()) return;
    for (auto& child : record.get_object()) {
        // What is no text counts as 0 and stays, and so does a [size] from an earlier pass, which
        // makes it harmless to repeat this with a smaller threshold. At 8,192, a text of 9,000
        // bytes is swapped for [9000].
        const size_t size = child.value().is_string() ? child.value().get_string().size() : 0;
        if (size <= longest) continue;
        m_Rows.Put(KeyOfTextApart(recordKey, child.key()), std::exchange(child.value(), boost::json::array{size}));
    }
}

}  // namespace BackendParts
