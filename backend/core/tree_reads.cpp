/*
 * Answers reads of the tree with what the table of rights lets the caller see. Read first asks
 * View for the nodes that are put together rather than read as stored; then it gives
 * administrators the stored node whole, and others what a sieve leaves of it, record by record.
 * Exists asks the store directly where a rule has a right for that, and otherwise relies on Read.
 * Nothing is kept between calls: the visit brings the caller, the database and the nodes.
 */
#include "backend/core/tree_reads.h"

#include "backend/core/groups.h"
#include "backend/core/refusal.h"
#include "backend/core/rules.h"
#include "backend/core/songs.h"

namespace BackendParts {

namespace {
// Walks the node and the rules side by side. Where no rule lies deeper, the one in force decides
// on the whole node; otherwise an object is rebuilt from the children that may be seen, and is
// null if there are none. A leaf goes by the rule in force even where deeper ones exist. The path
// grows and shrinks with the walk, and is as before on return.
Value Visible(const Visit& visit, const Rules::Finder& finder, Path& path, Value node) {
    if (node.is_null()) return node;
    if (!node.is_object() || finder.deeper.empty()) {
        return finder.rule && Rules::IsIn(finder.rule->read, visit, *finder.rule, path) ? std::move(node) : Value();
    }
    Values::Object seen;
    for (auto& child : node.get_object()) {
        path.emplace_back(child.key());
        Value part = Visible(visit, finder.Below(child.key()), path, std::move(child.value()));
        if (!part.is_null()) seen.emplace(child.key(), std::move(part));
        path.pop_back();
    }
    return seen.empty() ? Value() : Value(std::move(seen));
}

// What the caller may see of a node.
Value Seen(const Visit& visit, Tree nodes, PathView path) {
    // The path comes by value because Visible changes it; the finder starts afresh at each record.
    return nodes.Read(
        path, [&visit](Path record, Value node) { return Visible(visit, Rules::Finder::At(record), record, std::move(node)); });
}

Value Leaderboards(const Visit& visit) {
    Value boards;
    for (const auto& [song, likes] : Songs::Top(visit, Rows::All)) Values::Put(boards, Path{"publishedSong", song}, likes);
    return boards;
}

Value CallersGroups(const Visit& visit) {
    Value groups;
    for (const std::string& group : Groups::OfCaller(visit)) {
        const Path path{"studyGroups", group};
        Values::Put(groups, Path{group}, Seen(visit, visit.Nodes(), path));
    }
    return groups;
}

// The nodes that are not read as they are stored, since they would be far too large or aren't stored at all.
std::optional<Value> View(const Visit& visit, PathView path) {
    // An empty optional sends Read on to the stored tree, while one that holds null is already the
    // answer.
    if (path.empty()) return {};
    if (path[0] == "leaderboards") return Values::At(Leaderboards(visit), path.subspan(1));
    if (visit.caller.IsAdministrator()) return {};
    if (path[0] == "studyGroups" && path.size() == 1) return CallersGroups(visit);
    if (path[0] != "publishedSongs" || path.size() == 1 || path.size() > 3) return {};
    return Values::At(Songs::Read(visit, path[1]), path.subspan(2));
}

// A teacher doesn't know in which region a pupil's statistics lie.
Tree NodesOf(const Visit& visit, PathView path) {
    const bool isOthersStatistics = path.size() > 1 && path[0] == "playerStats" && path[1] != visit.caller.userId;
    // The visit's own tree goes first. The other one is given without asking whether it has the
    // node.
    if (!isOthersStatistics || visit.caller.isBackendItself || visit.Nodes().Exists(path.first(2))) return visit.Nodes();
    return visit.Nodes(visit.database == EDatabase::Default ? EDatabase::Europe : EDatabase::Default);
}

// The caller's own nodes aside, which the game looks for before it has any.
bool IsForAdministrators(const Visit& visit, PathView path) {
    const auto finder = Rules::Finder::At(path);
    const auto isForThem = [](const Rule* rule) { return rule->read == Who::Administrators; };
    // A single deeper rule with another right is enough for the read to go on to the sieve.
    return finder.rule && isForThem(finder.rule) && std::ranges::all_of(finder.deeper, isForThem) &&
           finder.rule->pattern.KeyFor("{uid}", path) != visit.caller.userId;
}

void LogAdministrator(const Visit& visit, PathView path) {
    if (visit.caller.isBackendItself || !visit.settings.log) return;
    // A read high in the tree can touch several personal rules and gets a line for each, with the
    // rule's pattern instead of the path.
    for (const Rule& rule : Rules::Table()) {
        if (!rule.isPersonal || !rule.pattern.Agrees(path) || rule.pattern.KeyFor("{uid}", path) == visit.caller.userId) continue;
        visit.settings.log("the administrator " + visit.caller.administratorName + " reads " + std::string(rule.pattern.Text()));
    }
}
}  // namespace

Value TreeReads::Read(const Visit& visit, PathView path) {
    if (visit.database == EDatabase::Europe && !path.empty() && !Rules::IsInBothTrees(path)) return {};
    // Comes before the refusal of long lists: studyGroups is such a list, yet gives callers their
    // own groups.
    if (auto view = View(visit, path)) return std::move(*view);
    if (visit.caller.IsAdministrator()) {
        LogAdministrator(visit, path);
        return NodesOf(visit, path).Read(path);
    }
    Allow(!Tree::IsLongList(path) && !IsForAdministrators(visit, path));
    Tree nodes = NodesOf(visit, path);
    Value seen;
    if (Rules::Finder::At(path).Grants(&Rule::read, visit, path)) seen = Seen(visit, nodes, path);
    // Asks the same tree that was read, which for another's statistics may not be the visit's own.
    Allow(!seen.is_null() || !nodes.Exists(path));
    return seen;
}

bool TreeReads::Exists(const Visit& visit, PathView path) {
    const auto finder = Rules::Finder::At(path);
    const bool isStored = !path.empty() && path[0] != "leaderboards";
    // Read refuses this long list to players, so the store is asked directly.
    if (path.size() == 1 && path[0] == "publishedSongs") return visit.Nodes().Exists(path);
    // A rule's right to know of a node is apart from its right to read it.
    if (isStored && finder.IsAtRule() && Rules::IsIn(finder.rule->exists, visit, *finder.rule, path))
        return visit.Nodes().Exists(path);
    return !Read(visit, path).is_null();
}

}  // namespace BackendParts
