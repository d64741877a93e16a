/*
 * Judges single writes to the tree: a check gets a Change with the value before and after, returns
 * if it may pass and throws a Refusal if not. The form is mostly tested first, then the caller's
 * right, and the rate limits last, so that a write refused earlier uses up no tries. ForgetAdult
 * and KeepHolder refuse nothing but bring other data into line with the write. RegisteredName and
 * KeepHolder share one row for each name, and the check has to read it before the other changes
 * it.
 */
#include "backend/core/checks.h"

#include "backend/core/cells.h"
#include "backend/core/name_rule.h"

namespace BackendParts {

namespace {
constexpr int64_t AdultAge = 18, HighestMapSongId = 99'999, MostStars = 3, FirstSongId = 14;
constexpr size_t LongestMemberName = 40, LongestAddress = 254;
constexpr int64_t Unbounded = std::numeric_limits<int64_t>::max();

// What holds no whole number lies in no range, so a missing value fails here, too.
bool IsBetween(const auto& value, int64_t lowest, int64_t highest) {
    const auto number = Values::Whole(value);
    return number && *number >= lowest && *number <= highest;
}

bool IsAdult(const Value& age) { return IsBetween(age, AdultAge, Unbounded); }

// Of one of the game's enumerations, or empty.
bool IsMemberName(const Value& value) {
    const std::string name = Values::Text(value);
    return !value.is_object() && name.size() <= LongestMemberName &&
           std::ranges::all_of(name, [](unsigned char letter) { return std::isalnum(letter) || letter == '_'; });
}

// A text in numbered cells is replaced as a whole, or a reader would join halves of two.
void CheckCells(const Change& change, int last) {
    if (change.IsGone()) return;
    Checks::Form(change.HasOnlyTexts("*"));
    for (const auto& [number, cell] : change.after.get_object()) {
        Checks::Form(IsBetween(std::string_view(number), 0, last) && NameRule::Length(cell.get_string()) <= Cells::LongestText);
        // If "0" and "1" are stored and a write brings a new "0" alone, "1" is still in the result
        // but was not touched, and the write is refused.
        Allow(change.touched.contains(std::string_view(number)), "all cells are written together");
    }
}

// Who shares a device owns the other accounts' ids, too, but of their names only a guest's.
bool IsOwnName(const Visit& visit, const std::string& holder) {
    if (holder == visit.caller.userId) return true;
    const std::string account = SideRow::Key(SideRow::Accounts, holder);
    // Which account row is needed depends on the holder, so it is fetched here. A holder without
    // such a row is a guest.
    visit.rows.Fetch({}, {account});
    return visit.caller.Owns(holder) && visit.rows.Get(account).is_null();
}
}  // namespace

void Checks::Leaf(Change& change) { Form(!change.after.is_object()); }
void Checks::Text(Change& change) { Form(change.IsGone() || change.after.is_string()); }
void Checks::EmptyText(Change& change) { Form(change.after == ""); }

// "<who writes>.<which of its writings>/<the last writing that it has read>": of two devices that play at once, neither writes
// over what it doesn't know.
void Checks::Writer(Change& change) {
    const auto until = [](std::string_view text, char end) { return text.substr(0, text.find(end)); };
    // After "B.3/A.4", device A may write "A.5/B.3", since it has read B.3; had B written B.4
    // meanwhile, A's write would be outdated. B itself may go on without that proof. The first
    // writing of all has nothing behind its slash: "A.1/". A value without a slash, and so a
    // removal, is refused.
    const std::string names = Values::Text(change.after), before = Values::Text(change.before);
    const std::string_view writing = until(names, '/'), last = until(before, '/');
    Form(writing.size() < names.size());
    const bool isOwn = until(writing, '.') == until(last, '.');
    Allow(isOwn || std::string_view(names).substr(writing.size() + 1) == last, BackendError::Outdated);
}

// An unknown age counts as a child's. The token goes only when the age falls, since a child's also marks its region.
void Checks::ForgetAdult(Change& change) {
    if (change.isCarried || IsAdult(change.after)) return;
    const std::string& userId = change.path[1];
    for (const char* provider : {"Apple", "Google", "Facebook", "UserEmail"}) {
        change.visit.Nodes(EDatabase::Default).Write(Path{"signIn", provider, userId}, nullptr);
    }
    // A change from 30 to 12 removes the token as well; a first age of 12 removes the sign-in
    // entries alone.
    if (IsAdult(change.before)) change.visit.Nodes().Write(Path{"users", userId, "RegistrationToken"}, nullptr);
}

void Checks::PlayerName(Change& change) {
    Text(change);
    // An unchanged name passes without being judged again, so a stricter word list does not block
    // a player who already has it.
    Decent(change.IsGone() || change.after == change.before || change.visit.names.Allows(Values::Text(change.after)));
}

void Checks::PracticeRun(Change& change) {
    Text(change);
    Form(IsBetween(change.Key(), 0, Unbounded));
}

void Checks::HighestLevel(Change& change) {
    Form(change.IsGone() || (IsBetween(change.Key(), 0, HighestMapSongId) && IsBetween(change.after, 1, Unbounded)));
}

void Checks::Stars(Change& change) { Form(change.IsGone() || IsBetween(change.after, 0, MostStars)); }

void Checks::RegisteredName(Change& change) {
    const Visit& visit = change.visit;
    EmptyText(change);
    const std::string holder =
        Values::Text(visit.rows.Get(SideRow::Key(SideRow::NameHolders, NameRule::PlayerKey(change.Key()))));
    // Without a recorded holder, a name can be taken but an existing entry cannot be written
    // again. With one, even a repeated write has to come from its owner.
    Allow(holder.empty() ? change.IsNew() : IsOwnName(visit, holder), "the name is taken");
    if (!change.IsNew()) return;
    Decent(visit.names.Allows(change.Key()) && !NameRule::IsDefaultName(change.Key()));
    Require(visit.Spend("names/" + visit.caller.userId, visit.settings.limits.newNames) &&
                visit.Spend("names/" + visit.network, visit.settings.limits.newNamesOfAddress),
            BackendError::TooManyTries);
}

void Checks::KeepHolder(Change& change) {
    const Caller& caller = change.visit.caller;
    Value& holder = change.visit.rows.Edit(SideRow::Key(SideRow::NameHolders, NameRule::PlayerKey(change.Key())));
    // A name taken as a guest passes to the account that the player signs in to on the same
    // device. Between two guests it stays with the first.
    const bool wasGuests = !caller.isAnonymous && caller.Owns(Values::Text(holder));  // who has an account now
    if (holder.is_null() || wasGuests) holder = caller.userId;
    // This comes last, since a removal has to win over the assignment above.
    if (change.IsGone()) holder = nullptr;
}

void Checks::Identification(Change& change) {
    Form(change.after.is_object() && change.TouchesOnly("PlayerLevel|Profile_FavoriteInstrument|Profile_FavoriteGenre|userId"));
    const Value &level = Values::Child(change.after, "PlayerLevel"), &firstUser = Values::Child(change.before, "userId");
    Form(level.is_null() || IsBetween(level, 0, std::numeric_limits<int32_t>::max()));
    Form(IsMemberName(Values::Child(change.after, "Profile_FavoriteInstrument")));
    Form(IsMemberName(Values::Child(change.after, "Profile_FavoriteGenre")));

    const Value& user = Values::Child(change.after, "userId");
    // The id can be left out or set once, to the caller's own. After that it can be neither
    // changed nor removed.
    Allow(user == firstUser || (firstUser.is_null() && Values::Text(user) == change.visit.caller.userId));
}

void Checks::AdultsAddress(Change& change) {
    if (change.IsGone()) return;
    const std::string address = Values::Text(change.after, "email");
    Form(change.HasOnlyTexts("email") && address.size() <= LongestAddress && address.find('@') != address.npos);
    const Path age{"users", change.Key(), "PlayerAge"};
    // An adult's age in either database is enough, but it has to be stored before the address is.
    Allow(IsAdult(change.visit.Nodes(EDatabase::Default).Read(age)) || IsAdult(change.visit.Nodes(EDatabase::Europe).Read(age)),
          "no address of a child is kept");
}

void Checks::NextSongId(Change& change) {
    // If 20 is stored and the highest pack has 25, the lowest id allowed is 26. The stored number
    // counts as well, so that the id of a removed pack does not come back.
    int64_t lowest = Values::Whole(change.before).value_or(FirstSongId);
    const Value packs = change.visit.Nodes().Read(Path{"songPacks"});
    for (const auto& pack : Values::Children(packs)) {
        lowest = std::max(lowest, Values::Whole(Values::Child(pack.value(), "songId")).value_or(0) + 1);
    }
    Allow(IsBetween(change.after, lowest, Unbounded), "the next id only rises, above all that are in use");
}

void Checks::CombinedCells(Change& change) { CheckCells(change, Cells::LastOfSettings); }
void Checks::ChallengeCells(Change& change) { CheckCells(change, Cells::LastOfChallenges); }

void Checks::ErrorReport(Change& change) {
    const Visit& visit = change.visit;
    Once(change);
    Form(IsBetween(change.Key(), 0, Unbounded) &&
         change.HasOnlyTexts(
             "errorMessage|timestamp|userId|userName|platform|device|isPublishedSong|songMainData|songTracksData"));
    Allow(Values::Text(change.after, "userId") == visit.caller.userId);
    Require(visit.Spend("reports/" + visit.caller.userId, visit.settings.limits.errorReports), BackendError::TooManyTries);
}

}  // namespace BackendParts
