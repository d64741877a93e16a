#include "backend/core/groups.h"

#include "backend/core/checks.h"
#include "backend/core/codes.h"
#include "backend/core/group_code.h"
#include "backend/core/name_rule.h"

namespace BackendParts {

namespace {
constexpr int64_t CodeHolderLife = 15 * Ticks::Minute;
constexpr const char* SongOfCopy =
    "memberData|jsonMainData|jsonTrackData_1|jsonTrackData_2|jsonTrackData_3|jsonTrackData_4|jsonTrackData_5|jsonTrackData_6|"
    "jsonTrackData_7|jsonTrackData_8";
constexpr const char* HeadOfCopy = "timestamp|uniqueId|groupId|ownerId|name|description|collaborationType|collaborationEditType";

Path GroupOf(const Change& change) { return {change.path[0], change.path[1]}; }

// The group of a code, or none, which is a wrong guess.
std::optional<std::string> Guess(const Visit& visit, const std::string& code, const RequestOrigin& origin) {
    Require(IsGroupCode(code), "a code has 6 digits and capital letters");
    const std::string ofAccount = "codes/" + visit.caller.userId, ofAddress = "codes/" + Codes::Hash(origin.networkAddress);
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

void CheckMembersNewCopy(const Change& change) {
    const Value group = change.visit.Nodes().ReadOwn(GroupOf(change));
    for (const char* field : {"groupId", "ownerId"}) Allow(Values::Child(change.after, field) == Values::Child(group, field));
    const Value copies = change.visit.Nodes().Read(Paths::Below(GroupOf(change), "collaboration"));
    const auto isItsTask = [&](const auto& copy) {
        return Values::Text(copy.value(), "memberData").empty() &&
               Values::Child(copy.value(), "name") == Values::Child(change.after, "name");
    };
    Allow(std::ranges::any_of(Values::Children(copies), isItsTask), "there is no such task");
}

void Index(const Change& change, const Value& group, bool isThere) {
    if (group.is_null()) return;
    const Value key = isThere ? Value(change.Key()) : Value();
    change.visit.rows.Put(SideRow::Key(SideRow::GroupCodes, Values::Text(group, "groupId")), key);
    change.visit.rows.Put(SideRow::Key(SideRow::GroupsOf, Values::Text(group, "ownerId"), change.Key()), key);
}
}  // namespace

void Checks::Group(Change& change) {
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
    Index(change, change.before, false);
    Index(change, change.after, true);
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
    if (change.IsNew()) return CheckMembersNewCopy(change);
    Allow(NamesOnly(Values::Text(change.before, "memberData"), me) && change.TouchesOnly(SongOfCopy));
}

void Checks::TaskDescription(Change& change) { Form(change.IsGone() || change.HasOnlyTexts("description")); }
void Checks::PracticeTask(Change& change) { Form(change.IsGone() || change.HasOnlyTexts("contentData")); }

void Checks::PracticeResult(Change& change) {
    Once(change);
    Form(change.HasOnlyTexts("run|mistakes|playTime|practiceRunId"));
    Allow(change.visit.Nodes().Exists(Paths::Below(PathView(change.path).first(4), "contentData")), "there is no such task");
}

bool Checks::NamesOnly(std::string_view memberData, std::string_view userId) {
    const Value wrapped = Values::Parse(memberData).value_or(nullptr);
    const boost::json::array* members = Values::Child(wrapped, "array").if_array();
    return members && members->size() == 1 && Values::Text(members->front(), "memberId") == userId;
}

std::vector<std::string> Groups::OfCaller(const Visit& visit) {
    std::vector<std::string> groups = visit.rows.KeysBelow(SideRow::Key(SideRow::GroupsOf, visit.caller.userId));
    std::ranges::move(visit.rows.KeysBelow(SideRow::Key(SideRow::CodeHolders, visit.caller.userId)), std::back_inserter(groups));
    return groups;
}

std::optional<std::string> Groups::Open(const Visit& visit, const std::string& code, const RequestOrigin& origin) {
    const auto group = Guess(visit, code, origin);
    if (group) visit.rows.Put(SideRow::Key(SideRow::CodeHolders, visit.caller.userId, *group), Value(code), CodeHolderLife);
    return group;
}

bool Groups::IsCodeFree(const Visit& visit, const std::string& code, const RequestOrigin& origin) {
    if (Guess(visit, code, origin)) return false;
    visit.rows.Put(SideRow::Key(SideRow::FreeCodes, visit.caller.userId, code), true, CodeHolderLife);
    return true;
}

}  // namespace BackendParts
