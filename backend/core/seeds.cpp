#include "backend/core/seeds.h"

#include "backend/core/codes.h"
#include "backend/core/content_files.h"
#include "backend/core/refusal.h"
#include "backend/core/rules.h"
#include "backend/core/tree_writes.h"

namespace BackendParts {

namespace {
std::set<std::string> Roots(const BackendSettings& settings) {
    std::set<std::string> roots;
    for (const std::string& folder : settings.contentFolders) {
        std::error_code none;
        for (const auto& file : std::filesystem::directory_iterator(folder + "/backend", none)) {
            if (file.path().extension() == ".json") roots.insert(file.path().stem());
        }
    }
    return roots;
}

bool DoPlayersWrite(const std::string& root) {
    return std::ranges::any_of(Rules::Table(), [&](const Rule& rule) { return rule.pattern.Fits(0, root) && rule.write; });
}

void CollectRecords(const Visit& visit, const Path& path, const Value& node, std::vector<TreeWrites::Edit>& records) {
    if (!Tree::IsRecord(path)) {
        for (const auto& [key, child] : Values::Children(node)) CollectRecords(visit, Paths::Below(path, key), child, records);
        return;
    }
    const bool lowersCounter = path.back() == "_nextSongId" && Values::Whole(node) < Values::Whole(visit.Nodes().Read(path));
    if (!lowersCounter) records.push_back({path, node});
}
}  // namespace

void Seeds::Plant(const Visit& visit) {
    for (const std::string& root : Roots(visit.settings)) {
        const std::string text = ContentFiles::Read(visit.settings.contentFolders, "backend/" + root + ".json").value_or("");
        const std::string row = SideRow::Key(SideRow::Seeds, root), hash = Codes::Hash(text);
        const std::string planted = Values::Text(visit.rows.Get(row));
        if (planted == hash || (!planted.empty() && DoPlayersWrite(root))) continue;
        const auto seed = Values::Parse(text);
        Require(seed.has_value(), "a seed file is no JSON");
        std::vector<TreeWrites::Edit> records;
        CollectRecords(visit, {root}, *seed, records);
        TreeWrites::Apply(visit, std::move(records));
        visit.rows.Put(row, Value(hash));
    }
}

}  // namespace BackendParts
