/*
 * Fills roots of the tree from JSON files in the content folders. For a root, a row beside the
 * tree remembers the hash of the file's text and the paths planted from it. Comparing that row
 * with the file tells whether there is work to do, and which records have to go because the file
 * no longer has them.
 */
#include "backend/core/seeds.h"

#include "backend/core/codes.h"
#include "backend/core/content_files.h"
#include "backend/core/refusal.h"
#include "backend/core/rules.h"
#include "backend/core/tree_writes.h"

namespace BackendParts {

namespace {
constexpr std::string_view HashKey = "";

std::set<std::string> Roots(const BackendSettings& settings) {
    std::set<std::string> roots;
    for (const std::string& folder : settings.contentFolders) {
        // A folder without backend/ sets this error and gives an empty range instead of throwing.
        std::error_code none;
        for (const auto& file : std::filesystem::directory_iterator(folder + "/backend", none)) {
            if (file.path().extension() == ".json") roots.insert(file.path().stem());
        }
    }
    return roots;
}

// Administrators is 0, so any other write right means that somebody else may write there.
bool DoPlayersWrite(const std::string& root) {
    return std::ranges::any_of(Rules::Table(), [&](const Rule& rule) { return rule.pattern.Fits(0, root) && rule.write; });
}

void CollectRecords(const Path& path, const Value& node, std::vector<TreeWrites::Edit>& records) {
    if (Tree::IsRecord(path)) return records.push_back({path, node});
    for (const auto& [key, child] : Values::Children(node)) CollectRecords(Paths::Below(path, key), child, records);
}
}  // namespace

void Seeds::Plant(const Visit& visit) {
    for (const std::string& root : Roots(visit.settings)) {
        const std::string text = ContentFiles::Read(visit.settings.contentFolders, "backend/" + root + ".json").value_or("");
        const std::string row = SideRow::Key(SideRow::Seeds, root), hash = Codes::Hash(text);
        const Value before = visit.rows.Get(row);
        // A root that players write is planted only while it has no row, or a changed file would
        // overwrite their data.
        if (Values::Text(before, HashKey) == hash || (!before.is_null() && DoPlayersWrite(root))) continue;
        const auto seed = Values::Parse(text);
        Require(seed.has_value(), "a seed file is no JSON");
        std::vector<TreeWrites::Edit> records;
        CollectRecords({root}, *seed, records);
        // Built before the removals join the records, so the row lists only what the file holds.
        // HashKey is in it as well, so the loop below doesn't take the old hash for a dropped
        // path.
        Values::Object planted{{HashKey, hash}};
        for (const TreeWrites::Edit& record : records) planted[Paths::Joined(record.path)] = true;
        // The title, island and difficulty of a song are its name here: corrected, it would stand beside the old one.
        for (const auto& [path, unused] : Values::Children(before)) {
            if (!planted.contains(path)) records.push_back({Paths::Split(path), nullptr});
        }
        // The counter must not go back: with 10 in the file and 25 in the tree, this record is
        // dropped and 25 stays.
        std::erase_if(records, [&](const TreeWrites::Edit& record) {
            return record.path.back() == "_nextSongId" &&
                   Values::Whole(record.value) < Values::Whole(visit.Nodes().Read(record.path));
        });
        TreeWrites::Apply(visit, std::move(records));
        visit.rows.Put(row, std::move(planted));
    }
}

}  // namespace BackendParts
