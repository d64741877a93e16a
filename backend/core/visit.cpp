#include "backend/core/visit.h"

namespace BackendParts {

bool Visit::Spend(const std::string& counter, RateLimit limit) const {
    const std::string key = SideRow::Key(SideRow::Tries, counter);
    const int64_t count = Values::Whole(rows.Get(key)).value_or(0);
    if (count >= limit.count) return false;
    rows.Edit(key) = count + 1;
    if (count == 0) rows.SetLife(key, limit.ticks);
    return true;
}

void Visit::Refund(const std::string& counter) const {
    Value& count = rows.Edit(SideRow::Key(SideRow::Tries, counter));
    const int64_t left = Values::Whole(count).value_or(0) - 1;
    count = left > 0 ? Value(left) : Value();
}

}  // namespace BackendParts
