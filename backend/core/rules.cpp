/*
 * Decides who may do what at which path. A table pairs path patterns with the roles that may read,
 * write, remove or ask for existence, and with functions that check and complete a change. A
 * Finder narrows that table key by key until it holds the rule for a node and the rules that may
 * apply below it. IsIn then tries the roles of a rule one by one, through Roles, which looks up
 * groups, copies and authors in the same visit. Administrators pass before any role is tried.
 */
#include "backend/core/rules.h"

#include "backend/core/checks.h"

namespace BackendParts {

namespace {
using namespace Who;
using namespace Checks;

// Roles are single bits, and a sum of them means that any one is enough: a class is its teacher or
// a member.
constexpr unsigned Class = Teacher | Member, Watchers = Owner | Classmate;

// What no row allows is refused. Of two rows of one depth the first holds.
const Rule AllRules[] = {
    // A player's save and statistics, in either tree
    {.pattern = "users/{uid}", .read = Owner, .remove = VerifiedOwner, .exists = SignedIn, .isPersonal = true},
    {"users/{uid}/PlayerLevel|Profile_FavoriteInstrument|Profile_FavoriteGenre", SignedIn, VerifiedOwner, Leaf},
    {.pattern = "users/{uid}/PlayerAge", .read = Owner, .write = VerifiedOwner, .check = Leaf, .keep = ForgetAdult},
    {"users/{uid}/Writer", Owner, VerifiedOwner, Writer},
    {"users/{uid}/*", Owner, VerifiedOwner, Leaf},
    {.pattern = "playerStats/{uid}", .read = Watchers, .remove = Owner, .exists = Owner, .isPersonal = true},
    {"playerStats/{uid}/playerName", Watchers, Owner, PlayerName},
    {"playerStats/{uid}/practiceRuns/*", Watchers, Owner, PracticeRun},
    {"playerStats/{uid}/customSongMapLevelProgress/*", Watchers, Owner, HighestLevel},
    {"playerStats/{uid}/customSongStars/*", Watchers, Owner, Stars},
    {"playerStats/{uid}/customSongPuzzles_*", Watchers, Owner, Text},
    {.pattern =
         "playerStats/{uid}/practice|practice_01|practice_02|practice_03|practice_04|practice_05|practice_06|customSongProgress",
     .remove = Owner},

    // Names and addresses
    {.pattern = "playerSocial/playerNames", .exists = SignedIn, .isPersonal = true},
    {.pattern = "playerSocial/playerNames/*", .write = SignedIn, .check = RegisteredName, .exists = SignedIn, .keep = KeepHolder},
    {"playerSocial/playerIdentification/*", SignedIn, SignedIn, Identification},
    {.pattern = "classroom/*", .write = Verified, .check = EmptyText, .isPersonal = true},
    {.pattern = "signIn/Apple|Google|Facebook|UserEmail/{uid}",
     .write = VerifiedOwner,
     .check = AdultsAddress,
     .isPersonal = true},

    // Songs
    {.pattern = "publishedSongs/{song}",
     .read = SignedIn,
     .write = SignedIn,
     .check = Song,
     .remove = Author,
     .exists = SignedIn,
     .keep = KeepSong},
    {.pattern = "publishedSongs/{song}/playerLikes/{uid}", .read = OwnId, .write = OwnId, .check = Like, .keep = KeepLike},
    {"leaderboards/publishedSong/*", SignedIn},

    // What administrators publish
    {"songPacks/_nextSongId", SignedIn, Administrators, NextSongId},
    {"songPacks/*", SignedIn},
    {"songDifficulty/*", SignedIn},
    {"songTemplates/*", SignedIn},
    {"combinedData/splitData/*", SignedIn, Administrators, CombinedCells},
    {"dailyChallenge/splitData", SignedIn, Administrators, ChallengeCells},
    {"taskTemplates/composer|practice/*", SignedIn},

    {.pattern = "errorReports/mySong/createPuzzles/*", .write = SignedIn, .check = ErrorReport, .isPersonal = true},
    {.pattern = "teacherTasks/{uid}", .read = Owner, .remove = Owner, .isPersonal = true},
    {"teacherTasks/{uid}/compose|practice|complete-song/*", Owner, Owner, Text},

    // Study groups
    {.pattern = "studyGroups/{group}",
     .read = Class | CodeHolder,
     .write = Class | CodeHolder | Founder,
     .check = Group,
     .remove = Teacher,
     .exists = SignedIn,
     .keep = KeepGroup,
     .isPersonal = true},
    {.pattern = "studyGroups/{group}/members/{uid}",
     .read = Class,
     .write = Owner,
     .check = Joining,
     .remove = Teacher,
     .keep = KeepMember},
    {.pattern = "studyGroups/{group}/collaboration/{copy}",
     .read = Teacher | ConcernedByCopy,
     .write = Class,
     .check = TaskCopy,
     .keep = KeepCopy},
    {.pattern = "studyGroups/{group}/taskCompleteSong/*", .read = Class, .write = Teacher, .check = Text, .keep = KeepSize},
    {.pattern = "studyGroups/{group}/taskCompleteSongInfo/*",
     .read = Class,
     .write = Teacher,
     .check = TaskDescription,
     .keep = KeepSize},
    {.pattern = "studyGroups/{group}/taskPractice/*",
     .read = Class,
     .write = Teacher,
     .check = PracticeTask,
     .remove = Teacher,
     .keep = KeepSize},
    {.pattern = "studyGroups/{group}/taskPractice/*/results/{uid}/*",
     .read = Teacher | OwnerAsMember,
     .write = OwnerAsMember,
     .check = PracticeResult,
     .keep = KeepSize},
};

// Answers the questions of Who for one node, or whether one below it may be the caller's.
struct Roles {
    // Holds references and a view, so it must not outlive the call of IsIn that makes it. The path
    // may be shorter than the pattern, when Grants asks about rules further down.
    const Visit& visit;
    const PathPattern& pattern;
    PathView path;

    // Empty where the pattern has no such part, or where the path ends before it.
    std::string Part(std::string_view name) const { return pattern.KeyFor(name, path); }
    const std::string& Me() const { return visit.caller.userId; }
    // Reads a field of the node that the first keys name: for depth 2 and "ownerId" that is
    // studyGroups/{group}/ownerId. The path must have at least that many keys.
    std::string FieldOf(size_t depth, std::string_view field) const {
        return Values::Text(visit.Nodes().ReadOwn(Paths::Below(path.first(depth), field)));
    }

    // True above the player's node: for the path "playerStats" no uid is known yet, so Owner
    // holds, as one of the nodes below may be the caller's. For "playerStats/u1" it holds for u1
    // alone.
    bool IsAnybodys() const { return Part("{uid}").empty(); }
    bool IsOwner() const { return IsAnybodys() || Part("{uid}") == Me(); }
    // Asks for studyGroups/{group}/members/ and the caller's id.
    bool IsMember() const { return visit.Nodes().Exists(Path{path[0], path[1], "members", Me()}); }
    bool IsCodeHolder() const {
        const Value& code = visit.rows.Get(SideRow::Key(SideRow::CodeHolders, Me(), Part("{group}")));
        // The code that was noted for the caller must still be the group's groupId, so a new
        // groupId ends what the old code allowed. Without the test for null, a caller with no code
        // could match a group that has none.
        return !code.is_null() && Values::Text(code) == FieldOf(2, "groupId");
    }
    bool IsClassmate() const {  // asked for each value of a player's statistics
        // The answer is kept in the visit for each player, so a read of many values looks up the
        // groups once.
        const auto [known, isNew] = visit.classmates.try_emplace(Part("{uid}"));
        // Goes through the other player's groups and looks for the caller's own row for the same
        // group; the first one in common is enough.
        const auto isMine = [this](const std::string& group) {
            return !visit.rows.Get(SideRow::Key(SideRow::GroupsOf, Me(), group)).is_null();
        };
        if (isNew)
            known->second = std::ranges::any_of(visit.rows.KeysBelow(SideRow::Key(SideRow::GroupsOf, known->first)), isMine);
        return known->second;
    }
    bool IsConcernedByCopy() const {
        // A path that ends before the copy, or a copy that names no members, concerns everybody in
        // the group. The caller must still be a member or hold the code.
        const std::string members = path.size() < 4 ? "" : FieldOf(4, "memberData");
        return (members.empty() || NamesOnly(members, Me())) && (IsMember() || IsCodeHolder());
    }

    bool Is(unsigned role) const {
        // Expects a single bit. A sum of roles would match no case and be refused, which is why
        // IsIn takes it apart.
        switch (role) {
            case SignedIn: return true;
            case Verified: return !visit.caller.isAnonymous;
            case Owner: return IsOwner();
            case VerifiedOwner: return IsOwner() && !visit.caller.isAnonymous;
            // Unlike Owner, this asks the caller's Owns instead of comparing with the user id.
            case OwnId: return IsAnybodys() || visit.caller.Owns(Part("{uid}"));
            case Classmate: return IsClassmate();
            case Author: return visit.caller.Owns(FieldOf(2, "userId"));
            case Teacher: return FieldOf(2, "ownerId") == Me();
            case Member: return IsMember();
            case OwnerAsMember: return IsOwner() && IsMember();
            case CodeHolder: return IsCodeHolder();
            case ConcernedByCopy: return IsConcernedByCopy();
            // Holds while the group has no owner yet, so that somebody can create it; from then on
            // Teacher decides.
            case Founder: return FieldOf(2, "ownerId").empty();
            default: return false;
        }
    }
};
}  // namespace

std::span<const Rule> Rules::Table() { return AllRules; }

Rules::Finder Rules::Finder::At(PathView path) {
    Finder finder;
    // Keeps the order of the table, on which the choice between two rows of one depth rests.
    for (const Rule& rule : AllRules) finder.deeper.push_back(&rule);
    // An empty path leaves no rule and all rows as deeper ones. For "users/u1" the first key keeps
    // the rows of "users"; the second makes "users/{uid}" the rule and leaves the four longer ones
    // below it.
    for (const std::string& key : path) finder = finder.Below(key);
    return finder;
}

Rules::Finder Rules::Finder::Below(std::string_view key) const {
    // Starts with the rule reached so far, so a node without a row of its own stays under that of
    // its nearest ancestor.
    Finder below{.rule = rule, .depth = depth + 1};
    for (const Rule* candidate : deeper) {
        // Rows in deeper are longer than the present depth, so the pattern has a part to compare
        // here.
        if (!candidate->pattern.Fits(depth, key)) continue;
        if (candidate->pattern.Depth() > below.depth) {
            below.deeper.push_back(candidate);
        } else if (!below.IsAtRule()) {
            below.rule = candidate;
        }
    }
    return below;
}

bool Rules::Finder::Grants(unsigned Rule::*right, const Visit& visit, PathView path) const {
    // The pointer to member picks which right of the row is asked for, such as read or remove.
    const auto isGranted = [&](const Rule* each) { return IsIn(each->*right, visit, *each, path); };
    // A yes may come from a row further down, and then says that something below may be open, not
    // that the whole node is. Administrators are asked about first because, where no row fits,
    // IsIn would not be called at all.
    return visit.caller.IsAdministrator() || (rule && isGranted(rule)) || std::ranges::any_of(deeper, isGranted);
}

bool Rules::IsIn(unsigned who, const Visit& visit, const Rule& rule, PathView path) {
    if (visit.caller.IsAdministrator()) return true;
    const Roles roles{visit, rule.pattern, path};
    // Walks the bits from the lowest up: for 6 it tries 2 and 4. Roles that aren't in the set are
    // skipped before Is, which may have to read rows. With 0 the loop doesn't run, and nobody but
    // an administrator passes.
    for (unsigned role = 1; role <= who; role <<= 1) {
        if ((who & role) && roles.Is(role)) return true;
    }
    return false;
}

bool Rules::IsInBothTrees(PathView path) { return !path.empty() && (path[0] == "users" || path[0] == "playerStats"); }

bool Change::Is(unsigned who) const { return Rules::IsIn(who, visit, rule, path); }

bool Change::TouchesOnly(const PathPattern& children) const {
    // Each touched child is compared with the first part of the pattern, so the pattern should
    // have just one. A change that touches nothing passes.
    return std::ranges::all_of(touched, [&](const std::string& child) { return children.Fits(0, child); });
}

bool Change::HasOnlyTexts(const PathPattern& children) const {
    // A removed node is no object and fails, while an empty object passes. The pattern is again
    // compared by its first part.
    return after.is_object() && std::ranges::all_of(after.get_object(), [&](const auto& child) {
               return child.value().is_string() && children.Fits(0, child.key());
           });
}

void Change::Amend(std::string_view child, Value value) {
    // Changes the stored nodes and the value in hand alike, so that whatever looks at after later
    // sees what was written. The value is moved in the second step, so the write has to come
    // first.
    visit.Nodes().Write(Paths::Below(path, child), value);
    Values::Put(after, Paths::Split(child), std::move(value));
}

}  // namespace BackendParts
