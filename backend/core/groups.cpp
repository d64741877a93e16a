#include "backend/core/groups.h"

#include "backend/core/checks.h"
#include "backend/core/codes.h"
#include "backend/core/group_code.h"
#include "backend/core/name_rule.h"

namespace BackendParts {

namespace {
constexpr int64_t CodeHolderLife = 15 * Ticks::Minute, Megabyte = 1 << 20;
constexpr int64_t MostOwnCopies = 3;  // of a task, since several devices may each have made one at once
constexpr size_t LargestOwnCopy = 512 << 10, LongestResultText = 64;
constexpr int64_t RoomOfNode = 200;  // bytes beside its value
constexpr int64_t ShareOfFreeRoom = 8;
constexpr const char* SongOfCopy =
    "memberData|jsonMainData|jsonTrackData_1|jsonTrackData_2|jsonTrackData_3|jsonTrackData_4|jsonTrackData_5|jsonTrackData_6|"
    "jsonTrackData_7|jsonTrackData_8";
constexpr const char* HeadOfCopy = "timestamp|uniqueId|groupId|ownerId|name|description|collaborationType|collaborationEditType";

Path GroupOf(const Change& change) { return {change.path[0], change.path[1]}; }

// The group of a code, or none, which is a wrong guess.
std::optional<std::string> Guess(const Visit& visit, const std::string& code) {
    Require(IsGroupCode(code), "a code has 6 digits and capital letters");
    const std::string ofAccount = "codes/" + visit.caller.userId, ofAddress = "codes/" + visit.network;
    const BackendLimits& limits = visit.settings.limits;
    Require(visit.Spend(ofAccount, limits.wrongCodes) && visit.Spend(ofAddress, limits.wrongCodesOfAddress),
            BackendError::TooManyTries);
    const Value& group = visit.rows.Get(SideRow::Key(SideRow::GroupCodes, code));
    if (group.is_null()) return {};
    visit.Refund(ofAccount);
    visit.Refund(ofAddress);
    return Values::Text(group);
}

void CheckNewGroup(const Change& change) {
    const Visit& visit = change.visit;
    const std::string code = Values::Text(change.after, "groupId"), name = Values::Text(change.after, "name");
    Checks::Form(change.HasOnlyTexts("groupId|ownerId|name|description") && change.after.get_object().size() == 4);
    Checks::Form(IsGroupCode(code) && NameRule::GroupKey(name) == change.Key());
    Allow(Values::Text(change.after, "ownerId") == visit.caller.userId);
    Checks::Decent(!visit.names.HasBannedWord(name));
    // Otherwise making groups would be a way to guess codes without a limit.
    Allow(!visit.rows.Get(SideRow::Key(SideRow::FreeCodes, visit.caller.userId, code)).is_null(), "ask isCodeFree first");
    Allow(visit.rows.Get(SideRow::Key(SideRow::GroupCodes, code)).is_null(), "the code is in use");
}

// The one member that a copy names.
std::string MemberOf(std::string_view memberData) {
    const Value wrapped = Values::Parse(memberData).value_or(nullptr);
    const boost::json::array* members = Values::Child(wrapped, "array").if_array();
    return members && members->size() == 1 ? Values::Text(members->front(), "memberId") : "";
}

// Where the copies of a task are listed that name a member, or nobody, as the teacher's do: to read a class's songs for each new
// one would hold up everybody.
std::string ListOf(const Change& change, const Value& copy, const std::string& member) {
    return SideRow::Key(SideRow::TaskCopies, change.path[1], Codes::Hash(Values::Text(copy, "name") + "/" + member));
}

// Put without a look: to hold a row for each copy of a group that is deleted would take more locks than PostgreSQL has.
void List(const Change& change) {
    const auto place = [&](const Value& copy) {
        return copy.is_null() ? "" : SideRow::Key(ListOf(change, copy, MemberOf(Values::Text(copy, "memberData"))), change.Key());
    };
    const std::string before = place(change.before), after = place(change.after);
    if (before == after) return;
    if (!before.empty()) change.visit.rows.Put(before, nullptr);
    if (!after.empty()) change.visit.rows.Put(after, true);
}

void CheckMembersNewCopy(const Change& change) {
    const Value group = change.visit.Nodes().ReadOwn(GroupOf(change));
    for (const char* field : {"groupId", "ownerId"}) Allow(Values::Child(change.after, field) == Values::Child(group, field));
    const auto has = [&](const std::string& member, int64_t copies) {
        return std::ssize(change.visit.rows.KeysBelow(ListOf(change, change.after, member), copies)) == copies;
    };
    Allow(has("", 1), "there is no such task");
    Require(!has(change.visit.caller.userId, MostOwnCopies), "there are copies already");
    List(change);  // for the next one of the same write
}

// Whose work it is: of a student's copy and results the student's, else the teacher's.
std::string MakerOf(const Change& change, const std::string& teacher) {
    constexpr size_t DepthOfStudent = 5;
    if (change.path.size() > DepthOfStudent) return change.path[DepthOfStudent];
    const std::string member = MemberOf(Values::Text(change.IsGone() ? change.before : change.after, "memberData"));
    return IsValidBackendKey(member) ? member : teacher;
}

// Of a sum in one row, whose parts lie below it. Gives the new sum.
int64_t SetPart(Rows& rows, const std::string& whole, const std::string& part, int64_t bytes) {
    Value &known = rows.Edit(SideRow::Key(whole, part)), &sum = rows.Edit(whole);
    const int64_t all = Values::Whole(sum).value_or(0) + bytes - Values::Whole(known).value_or(0);
    known = bytes ? Value(bytes) : Value();
    sum = all ? Value(all) : Value();
    return all;
}

int64_t RoomFor(const Value& node) { return node.is_null() ? 0 : RoomOfNode + std::ssize(Values::InOrder(node)); }

// A write below a group repeats its code, since by now another group may have the name.
bool SaysOnlyWhich(const Change& change) {
    return change.TouchesOnly("groupId") && Values::Child(change.before, "groupId") == Values::Child(change.after, "groupId");
}

void Index(const Change& change, const Value& group, bool isThere) {
    if (group.is_null()) return;
    const Value key = isThere ? Value(change.Key()) : Value();
    change.visit.rows.Put(SideRow::Key(SideRow::GroupCodes, Values::Text(group, "groupId")), key);
    change.visit.rows.Put(SideRow::Key(SideRow::GroupsOf, Values::Text(group, "ownerId"), change.Key()), key);
}
}  // namespace

void Checks::Group(Change& change) {
    if (SaysOnlyWhich(change)) return;
    if (change.IsNew()) {
        CheckNewGroup(change);
    } else {
        Allow(Values::Text(change.before, "ownerId") == change.visit.caller.userId && change.TouchesOnly("description"),
              "it exists already");
        Form(Values::Child(change.after, "description").is_string());
    }
    Decent(!change.visit.names.HasBannedWord(Values::Text(change.after, "description")));
}

void Checks::KeepGroup(Change& change) {
    if (SaysOnlyWhich(change)) return;
    Index(change, change.before, false);
    Index(change, change.after, true);
    if (!change.IsGone()) return;
    Rows& rows = change.visit.rows;
    const std::string ofTeacher = SideRow::Key(SideRow::GroupBytes, Values::Text(change.before, "ownerId")),
                      ofGroup = SideRow::Key(ofTeacher, change.Key());
    for (const std::string& maker : rows.KeysBelow(ofGroup)) SetPart(rows, ofTeacher, SideRow::Key(change.Key(), maker), 0);
}

void Checks::Joining(Change& change) {
    Allow(!change.IsGone(), "only the teacher removes a member");
    EmptyText(change);
    Allow(!change.IsNew() || change.Is(Who::CodeHolder), "joining takes the group's code");
}

void Checks::KeepMember(Change& change) {
    if (change.IsNew() == change.IsGone()) return;
    const std::string &group = change.path[1], &member = change.Key();
    const bool belongs = !change.IsGone() || Values::Text(change.visit.Nodes().ReadOwn(GroupOf(change)), "ownerId") == member;
    change.visit.rows.Put(SideRow::Key(SideRow::GroupsOf, member, group), belongs ? Value(group) : Value());
    change.visit.rows.Put(SideRow::Key(SideRow::CodeHolders, member, group), nullptr);
}

void Checks::TaskCopy(Change& change) {
    static const std::string allFields = std::string(HeadOfCopy) + "|" + SongOfCopy;
    Form(change.IsGone() || change.HasOnlyTexts(allFields.c_str()));
    if (change.Is(Who::Teacher)) return;
    const std::string& me = change.visit.caller.userId;
    Allow(NamesOnly(Values::Text(change.after, "memberData"), me));
    Require(Values::InOrder(change.after).size() <= LargestOwnCopy, "the song is too large");
    if (change.IsNew()) return CheckMembersNewCopy(change);
    Allow(NamesOnly(Values::Text(change.before, "memberData"), me) && change.TouchesOnly(SongOfCopy));
}

void Checks::KeepCopy(Change& change) {
    List(change);
    KeepSize(change);
}

void Checks::TaskDescription(Change& change) { Form(change.IsGone() || change.HasOnlyTexts("description")); }
void Checks::PracticeTask(Change& change) { Form(change.IsGone() || change.HasOnlyTexts("contentData")); }

void Checks::PracticeResult(Change& change) {
    Once(change);
    Form(change.HasOnlyTexts("run|mistakes|playTime|practiceRunId"));
    for (const auto& text : change.after.get_object()) Form(text.value().get_string().size() <= LongestResultText);
    Allow(change.visit.Nodes().Exists(Paths::Below(PathView(change.path).first(4), "contentData")), "there is no such task");
}

// A teacher's game reads all its groups at once, so they have a common room. A student has an eighth of what is free in it: so
// none, and no stranger with the code, can take that of the class.
void Checks::KeepSize(Change& change) {
    const Visit& visit = change.visit;
    const std::string teacher = Values::Text(visit.Nodes().ReadOwn(GroupOf(change)), "ownerId");
    const int64_t growth = RoomFor(change.after) - RoomFor(change.before);
    if (teacher.empty() || growth == 0) return;  // or the whole group is gone
    const std::string all = SideRow::Key(SideRow::GroupBytes, teacher),
                      part = SideRow::Key(change.path[1], MakerOf(change, teacher));
    const int64_t known = Values::Whole(visit.rows.Get(SideRow::Key(all, part))).value_or(0);
    const int64_t ofMaker = known + growth;
    const int64_t free = visit.settings.limits.megabytesOfGroups * Megabyte - SetPart(visit.rows, all, part, ofMaker);
    const bool fits = visit.caller.userId == teacher ? free >= 0 : ofMaker <= free / ShareOfFreeRoom;
    Require(growth < 0 || visit.caller.IsAdministrator() || fits, "there is no room for more in the groups");
}

bool Checks::NamesOnly(std::string_view memberData, std::string_view userId) {
    return !userId.empty() && MemberOf(memberData) == userId;
}

std::vector<std::string> Groups::OfCaller(const Visit& visit) {
    std::vector<std::string> groups = visit.rows.KeysBelow(SideRow::Key(SideRow::GroupsOf, visit.caller.userId));
    std::ranges::move(visit.rows.KeysBelow(SideRow::Key(SideRow::CodeHolders, visit.caller.userId)), std::back_inserter(groups));
    return groups;
}

std::optional<std::string> Groups::Open(const Visit& visit, const std::string& code) {
    const auto group = Guess(visit, code);
    if (group) visit.rows.Put(SideRow::Key(SideRow::CodeHolders, visit.caller.userId, *group), Value(code), CodeHolderLife);
    return group;
}

bool Groups::IsCodeFree(const Visit& visit, const std::string& code) {
    if (Guess(visit, code)) return false;
    visit.rows.Put(SideRow::Key(SideRow::FreeCodes, visit.caller.userId, code), true, CodeHolderLife);
    return true;
}

}  // namespace BackendParts
