#pragma once

#include <set>

#include "backend/core/path_pattern.h"
#include "backend/core/visit.h"

namespace BackendParts {

// Sets of callers. Administrators are in all of them, and nobody who isn't signed in is in any.
namespace Who {
enum : unsigned {
    Administrators = 0,
    SignedIn = 1 << 0,
    Verified = 1 << 1,  // not anonymous
    Owner = 1 << 2,     // {uid} of the path
    VerifiedOwner = 1 << 3,
    OwnId = 1 << 4,      // {uid} is the caller's, or one that its device has proven
    Classmate = 1 << 5,  // teacher or member of a group of {uid}
    Author = 1 << 6,     // of {song}, by an own id
    Teacher = 1 << 7,    // of {group}
    Member = 1 << 8,
    OwnerAsMember = 1 << 9,
    CodeHolder = 1 << 10,       // has just typed the code of {group}
    ConcernedByCopy = 1 << 11,  // a member or code holder, where {copy} is the teacher's or names the caller
    Founder = 1 << 12,          // of {group}, which isn't there yet
};
}

struct Rule;

// What a write does to one node that has a rule.
struct Change {
    const Visit& visit;
    const Rule& rule;
    Path path;
    Value before, after;                         // without the records below it
    std::set<std::string, std::less<>> touched;  // the children that were written, changed or not; "" for the node itself
    bool isCarried = false;                      // goes because a parent is removed as a whole

    const std::string& Key() const { return path.back(); }
    bool IsNew() const { return before.is_null(); }
    bool IsGone() const { return after.is_null(); }
    bool Is(unsigned who) const;
    bool TouchesOnly(const PathPattern& children) const;
    bool HasOnlyTexts(const PathPattern& children) const;
    void Amend(std::string_view child, Value value);  // the server's word in place of the client's
};

// A row of the table of rights. It holds for its node and all below it that has no row of its own.
struct Rule {
    PathPattern pattern;
    unsigned read = Who::Administrators;
    unsigned write = Who::Administrators;
    void (*check)(Change&) = nullptr;       // of what is written; it binds administrators only where just they or the owner write
    unsigned remove = Who::Administrators;  // the node as a whole, with all below it and unchecked
    unsigned exists = Who::Administrators;  // besides those who may read some of it
    void (*keep)(Change&) = nullptr;        // the rows beside the tree in step; after all checks, whoever wrote
    bool isPersonal = false;                // a player's data: an administrator's read is logged
};

namespace Rules {
std::span<const Rule> Table();

// Walks down the tree, with only those rows that can still apply.
struct Finder {
    const Rule* rule = nullptr;  // that holds here
    std::vector<const Rule*> deeper;
    size_t depth = 0;

    static Finder At(PathView path);
    Finder Below(std::string_view key) const;
    bool IsAtRule() const { return rule && rule->pattern.Depth() == depth; }
    // Whether the caller may have that right to something at or below the path. To tell it, the nodes need not be read.
    bool Grants(unsigned Rule::*right, const Visit& visit, PathView path) const;
};

// Of a path that ends above a part of the rule's: whether that may hold for a node below it.
bool IsIn(unsigned who, const Visit& visit, const Rule& rule, PathView path);
bool IsInBothTrees(PathView path);  // the others lie in the default one only
}  // namespace Rules

}  // namespace BackendParts
