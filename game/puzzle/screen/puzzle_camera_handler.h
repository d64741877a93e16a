#pragma once

#include "engine/objects/component.h"

class Camera;
class PuzzleCameraSwipe;
class PuzzleCameraZoom;

// On the puzzle's camera: its size and bounds, the switches of the player's drag and zoom, and the following of the bird.
class PuzzleCameraHandler : public SingletonComponent<PuzzleCameraHandler> {
public:
    enum class EState { Invalid, FollowToStartPoint, FollowToEndPoint };

    bool isPlayerInputEnabled = true;
    bool isVerticalScrollingEnabled = false;  // of the way to the end point

    Camera& GetCamera() const;
    PuzzleCameraSwipe& GetPuzzleCameraSwipe() const;
    PuzzleCameraZoom& GetPuzzleCameraZoom() const;

    // ---- The player's input. The drag stays off until EnablePuzzleCameraInput has been called once.
    void EnablePuzzleCameraInput();
    void EnablePlayerInput();
    void DisablePlayerInput();
    void EnablePlayerSwipe();
    void DisablePlayerSwipe();

    // ---- Size
    float CameraOrthographicSize() const;
    void SetOrthoSize(float size) { m_OrthoSize = size; }
    float GetCameraSize(float multiplier, float iPadCameraSizeAddition) const;
    void SetCameraSize(float size);  // also the default and the largest one

    // ---- Bounds of the drag; without an edge the present view becomes the limit
    void SetSwipeScreenBounds();
    void SetSwipeScreenBoundsTop();
    void SetSwipeScreenBoundsBottom();
    void SetSwipeScreenBoundsEdgeRight(float edge);

    // ---- Where the puzzle begins and ends
    Vector3 CameraStartPos() const { return {m_CameraStartPos, Owner().Position().z}; }
    Vector3 CameraEndPos() const { return {m_CameraEndPos, Owner().Position().z}; }
    void SetCameraStartPos(Vector2 position) { m_CameraStartPos = position; }
    void SetCameraEndPos(Vector2 position) { m_CameraEndPos = position; }
    float CameraStartPosX() const { return m_CameraStartPos.x; }
    float CameraStartPosY() const { return m_CameraStartPos.y; }
    bool IsPuzzleIntroZoomEnabled() const { return m_IsPuzzleIntroZoomEnabled; }
    void SetPuzzleIntroZoomEnabled(bool isEnabled) { m_IsPuzzleIntroZoomEnabled = isEnabled; }

    // ---- Moving. Over a river only the one "WithDuration" follows.
    Vector3 ForcePosition(Vector2 position);
    void SetToInvalid() { m_CurrentState = EState::Invalid; }
    void SetAutoScrollToStartPointWithDuration(float duration);
    void SetAutoScrollToEndPoint(float totalDuration);
    bool IsFollowing() const { return m_CurrentState != EState::Invalid; }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    void Follow(EState state, Vector2 from, Vector2 to, float duration);

    Vector2 m_CameraStartPos, m_CameraEndPos, m_ScrollLerpStart, m_ScrollLerpEnd;
    float m_OrthoSize = 0, m_MoveTimer = 0, m_MoveTime = 0;
    bool m_IsPuzzleIntroZoomEnabled = false;
    EState m_CurrentState = EState::Invalid;
};
