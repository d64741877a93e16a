#include "backend/core/visit.h"

#include "backend/core/refusal.h"

namespace BackendParts {

namespace {
constexpr int64_t Megabyte = 1 << 20, Step = 64 << 10;
}

bool Visit::Spend(const std::string& counter, RateLimit limit, int64_t amount) const {
    const std::string key = SideRow::Key(SideRow::Tries, counter);
    const int64_t count = Values::Whole(rows.Get(key)).value_or(0);
    if (count + amount > limit.count) return false;
    rows.Edit(key) = count + amount;
    if (count == 0) rows.SetLife(key, limit.ticks);
    return true;
}

void Visit::Refund(const std::string& counter) const {
    Value& count = rows.Edit(SideRow::Key(SideRow::Tries, counter));
    const int64_t left = Values::Whole(count).value_or(0) - 1;
    count = left > 0 ? Value(left) : Value();
}

// An account's bytes count for its address in steps. So a school's writes don't wait for each other, and whoever stores little
// doesn't notice that a neighbour has used up the address's room.
void Visit::SpendRoom() const {
    const int64_t growth = caller.IsAdministrator() ? 0 : rows.Growth();
    if (growth <= 0) return;
    const std::string counter = "bytes/" + caller.userId;
    const int64_t before = Values::Whole(rows.Get(SideRow::Key(SideRow::Tries, counter))).value_or(0);
    const int64_t steps = (before + growth) / Step - before / Step;
    const BackendLimits& limits = settings.limits;
    Require(Spend(counter, limits.megabytesStored.Times(Megabyte), growth) &&
                (steps == 0 || Spend("bytes/" + network, limits.megabytesStoredOfAddress.Times(Megabyte / Step), steps)),
            "there is no room for more today");
}

}  // namespace BackendParts
