/*
 * Checks and carries out a caller's writes to the tree. Update and Add turn their input into edits
 * for Apply, which cleans the values, lets Changes note the touched nodes and ask for the rights,
 * writes, settles the sizes, and then runs the rules' checks and keeps. The order matters: Changes
 * reads the earlier values from the store, so it must see the edits before the first write, while
 * CheckAndKeep needs the new values in place. A check can thus refuse after rows were changed, and
 * it is up to the transaction to drop them.
 */
#include "backend/core/tree_writes.h"

#include "backend/core/refusal.h"
#include "backend/core/rules.h"
#include "backend/core/songs.h"

namespace BackendParts {

namespace {
constexpr size_t Deepest = 16, MostPaths = 1000, MostNodes = 20'000, LongestText = 4 << 20;

// What belongs to the device's sign-in never reaches a record, whatever a client sends.
bool IsLeftOut(PathView path) {
    // Cleaned gives null for these: inside a larger value they drop out, and an edit of such a
    // node alone becomes a removal.
    return path.size() >= 3 && path[0] == "users" &&
           (path[2].starts_with("SignIn") || path[2].starts_with("CollectedEmail") || path[2] == "PlayerPassword");
}

// Leaves, nulls and empty objects count as well: {"a": {"b": 1}} has 3 nodes.
size_t NodesIn(const Value& value) {
    size_t count = 1;
    for (const auto& child : Values::Children(value)) count += NodesIn(child.value());
    return count;
}

// As the tree holds it: without nulls and empty objects.
Value Cleaned(Path& path, const Value& value) {
    // Counted from the tree's root, not from the value: an edit at a path of two parts has 14
    // levels left.
    Require(path.size() <= Deepest, "the path is too deep");
    Require(!value.is_array(), "the tree holds no lists");
    Require(!value.is_string() || value.get_string().size() <= LongestText, "the text is too long");
    Require(!value.is_double() || std::isfinite(value.get_double()), "the number is too large");
    if (IsLeftOut(path)) return {};
    if (!value.is_object()) return value;
    Values::Object children;
    for (const auto& [key, child] : value.get_object()) {
        Require(IsValidBackendKey(key), "a key is not valid");
        path.emplace_back(key);
        if (Value cleaned = Cleaned(path, child); !cleaned.is_null()) children.emplace(key, std::move(cleaned));
        path.pop_back();
    }
    // Works from the leaves up: {"a": {"b": null}, "c": 1} becomes {"c": 1}, while {"a": {"b":
    // null}} becomes null, so that writing it removes the node.
    return children.empty() ? Value() : Value(std::move(children));
}

// Sorts what a write touches by the nodes that have a rule, and refuses it where the caller has no right to one.
class Changes {
public:
    explicit Changes(const Visit& visit) : m_Visit(visit) {}

    // Gives whether anything is there or comes: else no right is asked, and nothing may be touched.
    bool Add(const TreeWrites::Edit& edit) {
        Allow(m_Visit.database == EDatabase::Default || Rules::IsInBothTrees(edit.path));
        Allow(!Tree::IsLongList(edit.path) || m_Visit.caller.IsAdministrator());
        Path path = edit.path;
        Tree nodes = m_Visit.Nodes();
        // A parent is held before its children, by everybody.
        if (path.size() > 1) nodes.Hold(PathView(path).first(2));
        // Who has no right here, or none to the node's own values, is refused before all of a class's songs are read.
        const auto finder = Rules::Finder::At(path);
        // Without a right, removing what isn't there counts as done and the edit is dropped;
        // anything else is refused.
        if (!finder.Grants(&Rule::write, m_Visit, path) && !finder.Grants(&Rule::remove, m_Visit, path)) {
            Allow(edit.value.is_null() && !nodes.Exists(path));
            return false;
        }
        // This walk knows the record's own values, the next one also those of the records below. A
        // node met in both is kept once, as the first walk found it.
        if (Tree::HasRecordsBelow(path)) Walk(finder, path, nodes.ReadOwn(path), edit.value, false);
        const Value before = nodes.Read(path);
        Walk(finder, path, before, edit.value, false);
        return !before.is_null() || !edit.value.is_null();
    }

    void CheckAndKeep() {
        const Caller& caller = m_Visit.caller;
        // The new values are read for all changes before the first check, and all checks have
        // passed before the first keep runs.
        for (auto& [path, change] : m_Changes) change.after = m_Visit.Nodes().ReadOwn(path);
        for (auto& [path, change] : m_Changes) {
            const bool isAdministratorBound = change.rule.write == Who::Administrators || change.rule.write == Who::VerifiedOwner;
            // Who is no administrator faces each check. An administrator faces those of rules
            // whose write right is Administrators or VerifiedOwner, unless it is the backend
            // itself. What goes along with a removed parent isn't checked, but its keep still
            // runs.
            const bool isBound = !caller.IsAdministrator() || (isAdministratorBound && !caller.isBackendItself);
            if (change.rule.check && isBound && !change.isCarried) change.rule.check(change);
        }
        for (auto& [path, change] : m_Changes) {
            if (change.rule.keep) change.rule.keep(change);
        }
    }

private:
    // Doesn't compare values: a leaf counts as touched even if it stays the same, so sending it
    // again needs the right too.
    void Walk(const Rules::Finder& finder, Path& path, const Value& before, const Value& after, bool isCarried) {
        if (before.is_null() && after.is_null()) return;
        if (finder.IsAtRule() && after.is_null() && !isCarried) {
            // A removal is judged at the topmost rule that allows it; from there down the nodes
            // are carried, and Touch asks no write right for them. A rule that has a check and
            // leaves removal to administrators carries nothing, so that its leaves need the write
            // right.
            const bool isRemovable = finder.rule->remove != Who::Administrators || !finder.rule->check;
            isCarried = isRemovable && Rules::IsIn(finder.rule->remove, m_Visit, *finder.rule, path);
        }
        const auto isLeaf = [](const Value& value) { return !value.is_null() && !value.is_object(); };
        // Where a leaf gives way to an object, or an object to a leaf, the node itself is touched
        // and the walk still goes on to the children.
        if (isLeaf(before) || isLeaf(after)) Touch(finder.rule, path, isCarried);
        const auto walkChild = [&](std::string_view key) {
            path.emplace_back(key);
            Walk(finder.Below(key), path, Values::Child(before, key), Values::Child(after, key), isCarried);
            path.pop_back();
        };
        // A key on both sides is walked once, here; the second loop adds those that the new value
        // lacks.
        for (const auto& child : Values::Children(after)) walkChild(child.key());
        for (const auto& child : Values::Children(before)) {
            if (!Values::Children(after).contains(child.key())) walkChild(child.key());
        }
    }

    void Touch(const Rule* rule, const Path& leaf, bool isCarried) {
        // A leaf without a rule is left to administrators, and no check or keep hears of it.
        Allow(rule || m_Visit.caller.IsAdministrator());
        if (!rule) return;
        const size_t depth = rule->pattern.Depth();
        const Path node(leaf.begin(), leaf.begin() + depth);
        auto known = m_Changes.find(node);
        if (known == m_Changes.end()) {
            // The right is asked once for each node, at its first leaf. The earlier value is read
            // at this point because the write will replace it.
            Allow(isCarried || Rules::IsIn(rule->write, m_Visit, *rule, node));
            known = m_Changes
                        .emplace(node, Change{.visit = m_Visit,
                                              .rule = *rule,
                                              .path = node,
                                              .before = m_Visit.Nodes().ReadOwn(node),
                                              .isCarried = isCarried})
                        .first;
        }
        // With a rule of depth 2, the leaf users/u1/Profile/Name belongs to the node users/u1 and
        // touches Profile. A node that is a leaf itself gives an empty key.
        known->second.touched.insert(leaf.size() > depth ? leaf[depth] : "");
    }

    const Visit& m_Visit;
    std::map<Path, Change> m_Changes;  // parents first
};
}  // namespace

Path TreeWrites::CheckedPath(std::string_view text) {
    // Split skips empty parts, so a text of nothing but slashes would pass the depth test below.
    // This limits it to 64 slashes before it is split.
    Require(std::ranges::count(text, '/') <= static_cast<int>(4 * Deepest), "the path is too deep");
    Path path = Paths::Split(text);
    Require(path.size() <= Deepest, "the path is too deep");
    Require(std::ranges::all_of(path, IsValidBackendKey), "a key is not valid");
    return path;
}

void TreeWrites::Apply(const Visit& visit, std::vector<Edit> edits) {
    size_t nodes = 0;  // each is checked while the write holds its rows, in SQLite all rows
    for (const Edit& edit : edits) nodes += NodesIn(edit.value);
    Require(nodes <= MostNodes || visit.caller.isBackendItself, "the request is too large");

    // Sorted part by part, a path stands right before those below it, so comparing neighbours is
    // enough: of a, a/b and c the first two are refused, and so is the same path twice.
    std::ranges::sort(edits, {}, &Edit::path);
    for (size_t index = 0; index < edits.size(); ++index) {
        Path& path = edits[index].path;
        const bool holdsNext = index + 1 < edits.size() && std::ranges::mismatch(path, edits[index + 1].path).in1 == path.end();
        Require(!path.empty() && !holdsNext, "the paths of an update must lie apart");
        edits[index].value = Cleaned(path, edits[index].value);
    }
    Changes changes(visit);
    // Each edit is added before the first one is written, in the sorted order; those with nothing
    // to remove or store fall out.
    std::erase_if(edits, [&](const Edit& edit) { return !changes.Add(edit); });
    std::set<std::string> records;
    for (const Edit& edit : edits) {
        visit.Nodes().Write(edit.path, edit.value);
        records.merge(visit.Nodes().KeysOfRecords(edit.path));
    }
    // Comes after the last edit, so a record that several of them touch is settled once.
    for (const std::string& key : records) visit.Nodes().Settle(key);
    changes.CheckAndKeep();
}

void TreeWrites::Update(const Visit& visit, PathView path, const Value& changes) {
    Require(changes.is_object() && changes.get_object().size() <= MostPaths, "an update has up to 1,000 paths");
    std::vector<Edit> edits;
    const std::string parent = Paths::Joined(path) + "/";
    for (const auto& [child, value] : changes.get_object()) {
        // A key may be a path: Profile/Name below users/u1 gives users/u1/Profile/Name. A key of
        // just a slash would give the parent itself, hence the next test.
        edits.push_back({CheckedPath(parent + std::string(child)), value});
        Require(edits.back().path.size() > path.size(), "a child's path is empty");
    }
    Apply(visit, std::move(edits));
}

Value TreeWrites::Add(const Visit& visit, const Path& path, int64_t amount) {
    if (path.size() == 3 && PathPattern("publishedSongs/*/likes").Covers(path)) {
        return Value(std::to_string(Songs::CountLike(visit, path[1], amount)));
    }
    const auto finder = Rules::Finder::At(path);
    // The new value is given back, so the caller needs the right to read; Apply asks for the one
    // to write.
    Allow(finder.rule && Rules::IsIn(finder.rule->read, visit, *finder.rule, path));
    const Value before = visit.Nodes().ReadOwn(path);
    int64_t sum = 0;
    // An absent node has no number and is refused, and so is a sum that doesn't fit 64 bits.
    Require(Values::Whole(before) && !__builtin_add_overflow(*Values::Whole(before), amount, &sum), "there is no number");
    // The number stops at zero: 3 and -5 give 0.
    sum = std::max<int64_t>(sum, 0);
    // A number kept as text stays text: "5" and 2 give "7", while 5 and 2 give 7.
    const Value after = before.is_string() ? Value(std::to_string(sum)) : Value(sum);
    Apply(visit, {{path, after}});
    return after;
}

}  // namespace BackendParts
