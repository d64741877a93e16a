#pragma once

#include "game/backend/transport/answer.h"

// An answer that a routine waits for. The routine may be stopped meanwhile.
//     const AwaitedAnswer read;  store.Read(path, read);  co_await read.Arrival();  if (read->IsDone()) …
class AwaitedAnswer {
public:
    operator Reply() const {
        return Reply([slot = m_Slot](const Answer& answer) { *slot = answer; });
    }
    bool IsThere() const { return m_Slot->has_value(); }
    Routine Arrival() const {
        while (!IsThere()) co_await Frame();
    }
    const Answer& operator*() const { return m_Slot->value(); }
    const Answer* operator->() const { return &**this; }

private:
    std::shared_ptr<std::optional<Answer>> m_Slot = std::make_shared<std::optional<Answer>>();
};
