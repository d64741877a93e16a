#pragma once

#include "engine/interface/pointer_event.h"
#include "engine/interface/widget.h"

// Moves `content` inside the rectangle of content's parent, which usually is its own object and carries a RectMask.
// The content's pivot is the side that stays when it grows or is too small to scroll: [0.5, 1] for a column, [0, 0.5] for a row.
// Off, it stands still.
class ScrollView : public Widget {
public:
    Ref<RectTransform> content;
    bool horizontal = false, vertical = true;
    bool softEnds = true;  // it can be pulled beyond its ends, and springs back
    Event<> onScrolled;    // once in each frame in which the content has moved

    float HorizontalPosition() const { return Position().x; }  // 0 is the left end
    float VerticalPosition() const { return Position().y; }    // 1 is the top
    // They stop a glide, and still hold after the layout of what was just put in.
    void SetHorizontalPosition(float share) { Want(0, share); }
    void SetVerticalPosition(float share) { Want(1, share); }

    bool IsDragged() const { return m_IsDragged; }
    bool IsGliding() const;
    void Stop() { m_Velocity = {}; }
    virtual void TurnWheel(float notches);  // positive: towards the top or the left
    bool ScrollsAlong(Vector2 movement) const;

protected:
    void OnLateFrame() override;
    void OnDisable() override;
    void OnReset() override {
        Stop();
        m_Wanted = {};
    }
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnResized() override;
    void Arrange() override;
    bool Catches(Vector2 localPoint) const override { return Covers(localPoint); }

    // All in local positions of the content.
    virtual Rect Limits() const;
    virtual void Glide();
    virtual void OnLetGo() {}
    Rect View() const;
    Vector2 Place() const;
    void MoveTo(Vector2 place);  // along the axes that scroll
    Vector2 GlideLeft() const;   // the way that its present speed would still carry it

    Vector2 m_Velocity;  // units a frame

private:
    Vector2 Position() const;
    void Want(int axis, float share);
    bool HasWish() const { return m_Wanted[0] || m_Wanted[1]; }
    void GoToWanted();

    bool m_IsDragged = false;
    int m_Finger = 0;
    Vector2 m_Pulled;  // by the finger, in this frame
    Vector2 m_LastPlace;
    std::array<std::optional<float>, 2> m_Wanted;  // a position that was set in this frame or the last
    Rect m_WantedLimits;
    int64_t m_WantedFrame = 0;
};
