#pragma once

#include "engine/objects/component.h"

// On the puzzle's camera, for phones: it closes in on what fingers move while the bird waits, and further on the slots while a
// block is carried. The builder says how, where that helps. The player may look elsewhere meanwhile. Onto what fingers move at a
// river its own button leads: the musician, who plays the rhythm again, would be out of reach.
class PuzzleCloseUp : public SingletonComponent<PuzzleCloseUp> {
public:
    struct Views {
        std::optional<Rect> atWork, slots;
    };
    void SetViews(const Views& views);
    const std::optional<Rect>& AtWork() const { return m_Views.atWork; }

    void ShowSlots();                                                      // until no finger has held a block for a moment
    bool IsShowingSlots() const { return m_ViewBeforeSlots.has_value(); }  // also on the way back

protected:
    void OnFrame() override;

private:
    void UpdateSlots();
    void ForgetViewBeforeSlots();
    void UpdateWork();

    Views m_Views;
    std::optional<Rect> m_ViewBeforeSlots;
    float m_RestAtSlots = 0;
    bool m_IsLeavingSlots = false;
    bool m_IsWorkDue = true;  // once each time that the bird begins to wait
};
