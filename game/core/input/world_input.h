#pragma once

#include "engine/interface/event_system.h"
#include "game/core/input/puzzle_screen_touch.h"

class Camera;
class CameraSwipe;

// Receives the fingers of one scene, and keeps a touch object in the world under each. What a press, a hold and a release
// mean is up to the scene's own subclass. `screenPoint`s are pixels; all other points lie in the world.
class WorldInput : public Component, public WorldTouchReader {
public:
    static constexpr int TOUCH_CACHE_MAX = 20;  // touch objects made with the scene; more come when needed

    Asset<Template> touchPrefab;           // without one a touch object is only its PuzzleScreenTouch
    float tapHitRadius = 0.5f;             // of casts with the extra radius
    float clickDistanceThreshold = 0.25f;  // a touch that moved this far is no tap
    LayerMask uiMask;

    Event<Object*> onTouchDown, onTouchUp, onInputGrab;  // with the touch object
    Event<Object*, int> onTouchDownWithId;

    // ---- From the driver
    virtual void OnButtonDown(Vector2 /*screenPoint*/, int /*touchId*/) {}
    virtual void OnButtonHold(Vector2 /*screenPoint*/, int /*touchId*/) {}
    virtual void OnButtonUp(Vector2 /*screenPoint*/, int /*touchId*/) {}
    void CancelTouch(int touchId, Vector2 screenPoint = {});  // a release that is never a tap
    void FlushActiveTouches();                                // cancels all

    // ---- From the game. These drop touches without any event.
    virtual void Pause();
    virtual void Continue(bool isRemoveTouches = true);
    virtual void RemoveAllTouches();
    void ResetSwiping();  // and stops the camera dead
    void SetPlayerInputOnly(bool isOnly) { m_IsPlayerInputOnly = isOnly; }
    void SetPlayerInputDisabled(bool isDisabled) { m_IsPlayerInputDisabled = isDisabled; }

    bool IsPaused() const { return m_IsPaused; }
    bool IsActiveTouches() const { return !m_ActiveTouches.empty(); }
    int ActiveTouchCount() const { return std::ssize(m_ActiveTouches); }
    virtual bool IsMultiTouch() const { return ActiveTouchCount() > 1; }
    PuzzleScreenTouch* FindTouch(int touchId) const;  // none unless it is active
    Vector2 TouchCentre() const;                      // the middle of all active touches

    // ---- What lies where
    Vector2 GetPosition(Vector2 screenPoint);
    Object* CastHit(Vector2 point, LayerMask mask = LayerMask::All(), bool isExtraRadius = false) const;
    Object* CastHitClosest(Vector2 point, LayerMask mask, bool isExtraRadius) const;
    bool WantsTouchAt(Vector2 screenPoint) override;
    bool IsTouchingUIElement(Vector2 point) const { return CastHit(point, uiMask); }

    void NotifyTouchDown(Object* touchObject, int touchId);
    void NotifyTouchUp(Object* touchObject) { onTouchUp.Raise(touchObject); }
    void NotifyInputGrab(Object* grabber) { onInputGrab.Raise(grabber); }

protected:
    void OnCreate() override;
    void OnLateFrame() override;

    virtual void SetCamera();  // called when the camera is first needed
    CameraSwipe* Swipe();      // none where the camera has none

    PuzzleScreenTouch& AddTouch(Vector2 screenPoint, int touchId);  // an active id keeps its touch, which moves there
    void RemoveTouch(int touchId);
    bool IsTap(const PuzzleScreenTouch& touch);  // ask this in OnButtonUp: it knows of cancelled touches

    Ref<Camera> m_Camera;
    Vector2 m_ClickStart;  // of the latest press, whichever finger it was
    std::vector<int> m_ListVirtualInstrumentTouchId;
    bool m_IsPaused = false, m_IsPlayerInputOnly = false, m_IsPlayerInputDisabled = false;

private:
    struct ActiveTouch {
        int id;
        PuzzleScreenTouch* touch;
    };

    PuzzleScreenTouch& GetFreeTouchObject();
    PuzzleScreenTouch& CreateNewTouchObject();
    void SetZoomTouch();

    std::vector<PuzzleScreenTouch*> m_Pool;  // on its children
    std::vector<ActiveTouch> m_ActiveTouches;
    std::vector<int> m_ListTempTouchIds;
    bool m_IsCancelling = false;
};
