#pragma once

#include "game/types/music_types.h"
#include "game/ui/behaviours/color_fades.h"

class Animator;
class ExclamationSpawner;
class SkyStars;
class SphereRotator;

// Something that rides on a sphere, and faces the viewer. It needs a SortingGroup, whose order is the one it has in front.
class HubSphereObject : public Component {
public:
    std::vector<Ref<Animator>> animations;
    std::vector<Ref<SpriteRenderer>> spriteElements;
    int listValue = 0;  // its place around the sphere

    virtual void Init(const SphereRotator& sphereRotator, float defaultAngle);
    void RefreshPosition();
    void EnableAnimations(bool enable);  // both from their beginning
    void StopAnimations();
    void SetOnFocus(bool isOnFocus);
    virtual void ShowColorElements(bool /*enable*/, bool /*immediate*/) {}
    void ClearValidClick() { m_IsValidClick = false; }

    bool IsVisible() const { return m_IsVisible; }
    float GetObjectDepthPercentage() const;  // 0 in front, 1 right behind

protected:
    virtual void UpdateColor() {}
    virtual void UpdateDrawingOrder();

    bool m_IsVisible = true, m_IsOnFocus = false, m_IsValidClick = false;

private:
    Ref<const SphereRotator> m_SphereRotator;
    Vector2 m_DefaultSize;
    float m_DefaultAngle = 0, m_Depth = 0;
    int m_FrontSortingOrder = 0;
};

// A part of an island that shows only in front.
class HubWorldColorShowHide : public ColorShowHide {
public:
    void Hide(bool immediate) override;

protected:
    void OnCreate() override;
};

// A world's island. In front and unlocked, a tap on it opens the world's songs.
class HubWorldObject : public HubSphereObject {
public:
    EWorldType worldType = EWorldType::Natural;
    // Each of these may be left out.
    std::vector<Ref<SpriteRenderer>> spriteColorMask;  // take on the sky's colour with the distance
    Ref<SkyStars> hubWorldSky;
    std::vector<Ref<HubWorldColorShowHide>> colorShowHideElements;  // not on a locked one: its rim would say "touch me"
    Ref<SpriteRenderer> spriteLocked;
    Ref<ExclamationSpawner> exclamationSpawner;  // for songs that the player's level has just opened

    static bool IsWorldOpen(EWorldType world);

    void Init(const SphereRotator& sphereRotator, float defaultAngle) override;
    void ShowColorElements(bool enable, bool immediate) override;
    bool IsLocked() const { return m_IsLocked; }
    void OnSelect(int forcedSongId = 0);
    void OnSongsSeen();  // in their list
    void SetLocked(bool isLocked);
    void RefreshLock();  // the player's level may have come from another device
    void UpdateVisibility(float depthPercentage);
    void UpdateMask();
    void HideIsland() { Owner().SetActive(false); }
    void ShowIsland() { Owner().SetActive(true); }

protected:
    void OnLateFrame() override { UpdateMask(); }
    void OnPointerDown(const PointerEvent&) override;
    void OnPointerClick(const PointerEvent&) override;
    void UpdateColor() override;
    void UpdateDrawingOrder() override;

private:
    void SetAlpha(float alpha) const;

    bool m_IsLocked = false;
};
