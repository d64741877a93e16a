/*
 * Draws the hub's islands as if they rode on a solid sphere, and answers taps on them. With each
 * movement an object's depth is stored anew, and its place, drawing order and, for islands,
 * visibility follow from it. Focus and lock are separate states: together they decide the alpha,
 * the colour elements and whether a tap opens the songs. The sky's tint is put on afresh in each
 * late frame while the island is visible.
 */
#include "game/world/hub/hub_world_object.h"

#include "engine/drawing/animation/animator.h"
#include "engine/drawing/sorting_group.h"
#include "engine/drawing/sprite_renderer.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/sound/sound_manager.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/outreach/button_deep_link.h"
#include "game/ui/exclamation_manager.h"
#include "game/ui/popups/blockers.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/sphere_rotator.h"
#include "game/world/sky/sky_manager.h"
#include "game/world/sky/sky_stars.h"

COMPONENT(HubSphereObject, Component, animations, spriteElements, listValue)
COMPONENT(HubWorldColorShowHide, ColorShowHide)
COMPONENT(HubWorldObject, HubSphereObject, worldType, spriteColorMask, hubWorldSky, colorShowHideElements, spriteLocked,
          exclamationSpawner)

namespace {
constexpr int SortingOrderPerUnit = 4;  // of depth
constexpr float NoteVolume = 2;         // as that of the buildings
}  // namespace

// ---- On the sphere

void HubSphereObject::Init(const SphereRotator& sphereRotator, float defaultAngle) {
    m_SphereRotator = &sphereRotator;
    m_DefaultAngle = defaultAngle;
    // Size and order are read before RefreshPosition overwrites both, so a second Init would take
    // the scaled size and shifted order for the defaults.
    m_DefaultSize = Owner().LocalScale().XY();
    m_FrontSortingOrder = Get<SortingGroup>()->order;
    RefreshPosition();
}

void HubSphereObject::RefreshPosition() {
    const Vector3 place = m_SphereRotator->GetCurrentPosition(m_DefaultAngle);
    m_Depth = place.z;
    // The object's z is its depth share from 0 to 1 and not its real depth on the sphere.
    Owner().SetPosition({m_SphereRotator->Owner().Position().XY() + place.XY(), GetObjectDepthPercentage()});
    Owner().SetLocalScale({m_DefaultSize * m_SphereRotator->GetScaleMultiplier(m_DefaultAngle), 1});
    UpdateDrawingOrder();
}

void HubSphereObject::EnableAnimations(bool enable) {
    if (!m_IsVisible) return;
    for (const Ref<Animator>& animator : animations) {
        animator->Play(animator->State());
        animator->SetOn(enable);
    }
}

void HubSphereObject::StopAnimations() {
    for (const Ref<Animator>& animator : animations) animator->SetOn(false);
}

void HubSphereObject::SetOnFocus(bool isOnFocus) {
    m_IsOnFocus = isOnFocus;
    UpdateColor();
}

float HubSphereObject::GetObjectDepthPercentage() const {
    // FocusItemDepth is negative, as the front is. With -5, a depth of -5 gives 0, a depth of 0 at
    // the side gives 0.5 and 5 at the back gives 1.
    return m_SphereRotator ? Clamp01((1 - m_Depth / m_SphereRotator->FocusItemDepth()) / 2) : 0;
}

void HubSphereObject::UpdateDrawingOrder() {
    // The farther back, the lower the order. With a front depth of -5, an object at the side has
    // offset 5 and lies 20 orders below its front order.
    const auto offset = static_cast<int>(std::lround(m_Depth - m_SphereRotator->FocusItemDepth()));
    Get<SortingGroup>()->order = m_FrontSortingOrder - SortingOrderPerUnit * offset;
}

// ---- A part of an island

void HubWorldColorShowHide::OnCreate() {
    ColorShowHide::OnCreate();
    if (const auto tuner = Tuner::Instance()) duration = tuner->hubWorldRotationDuration;
}

void HubWorldColorShowHide::Hide(bool immediate) {
    Init();
    m_HideColor = m_CurrentColor;
    m_HideColor.a = 0;
    ColorShowHide::Hide(immediate);
}

// ---- An island

void HubWorldObject::OnPointerDown(const PointerEvent&) {
    m_IsValidClick = !CanvasHubManager::IsGameUiActive();
    if (const auto invite = ButtonHubInviteFriends::Instance(); invite && m_IsValidClick) invite->ForceClose();
}

// On the click and not on the lift: a finger that is interrupted is let go too.
void HubWorldObject::OnPointerClick(const PointerEvent&) {
    // The exchange comes first so that the press is used up even when another check fails. A turn
    // that started since the press has already cleared it.
    if (!std::exchange(m_IsValidClick, false) || !m_IsOnFocus || CanvasHubManager::IsGameUiActive()) return;
    UiButtonBlocker::Instance()->OnBlockDoubleButtonTap();
    SoundManager::Instance()->PlayInPlaceOf(*Get<AudioSource>(), NoteVolume);
    OnSelect();
}

bool HubWorldObject::IsWorldOpen(EWorldType world) {
    const bool isFirstSong = SaveManager::Instance()->TutorialState_FTUE() == EFirstTimeUserExperience::FirstSong;
    if (isFirstSong && world != EWorldType::Natural) return false;
    return SongDataManager::Instance()->IsHubWorldUnlocked(world);  // false also for a world without packs
}

void HubWorldObject::Init(const SphereRotator& sphereRotator, float defaultAngle) {
    HubSphereObject::Init(sphereRotator, defaultAngle);
    SetLocked(!IsWorldOpen(worldType));
    if (exclamationSpawner) exclamationSpawner->Refresh();
    if (hubWorldSky) hubWorldSky->SetFadeDuration(Tuner::Instance()->hubWorldRotationDuration);
}

void HubWorldObject::ShowColorElements(bool enable, bool immediate) {
    if (hubWorldSky && enable) hubWorldSky->ShowStars(immediate);
    if (hubWorldSky && !enable) hubWorldSky->HideStars(immediate);
    for (const Ref<HubWorldColorShowHide>& element : colorShowHideElements) {
        // The stars above follow focus alone, but these parts also need the island unlocked.
        if (enable && !m_IsLocked) {
            element->Show(immediate);
        } else {
            element->Hide(immediate);
        }
    }
}

void HubWorldObject::OnSelect(int forcedSongId) {
    const auto selection = SongSelectionPopUp::Instance();
    if (selection && !m_IsLocked) selection->SelectOpenOption(worldType, forcedSongId);
}

void HubWorldObject::OnSongsSeen() {
    if (exclamationSpawner) exclamationSpawner->OnClick();
}

void HubWorldObject::SetLocked(bool isLocked) {
    m_IsLocked = isLocked;
    if (spriteLocked) spriteLocked->Owner().SetActive(isLocked);
    const Tuner& tuner = *Tuner::Instance();
    if (tuner.enableLockedHubIslandColor) SetAlpha(isLocked ? tuner.hubIslandLockedAlpha : 1);
}

void HubWorldObject::RefreshLock() {
    // Equal values mean a mismatch, since one says locked and the other open. Locked true and open
    // true, for example, falls through and unlocks.
    if (m_IsLocked != IsWorldOpen(worldType)) return;
    SetLocked(!m_IsLocked);
    // SetLocked may have written an alpha for the lock; the focus has the last word on it where
    // its option is on.
    UpdateColor();
    ShowColorElements(m_IsOnFocus, true);
}

void HubWorldObject::UpdateVisibility(float depthPercentage) {
    // Depth runs from 0 to 1, so a show distance of 0.5 would leave just the front half of the
    // sphere visible.
    const bool isVisible = depthPercentage <= Tuner::Instance()->hubIslandShowDistance;
    // From here on m_IsVisible holds the new value, which EnableAnimations below needs, as it
    // returns early for a hidden island.
    if (isVisible == std::exchange(m_IsVisible, isVisible)) return;
    for (const Ref<SpriteRenderer>& sprite : spriteElements) sprite->SetOn(isVisible);
    if (spriteLocked) spriteLocked->SetOn(isVisible);
    if (!isVisible) return StopAnimations();
    EnableAnimations(m_IsOnFocus);  // after two quick swipes it got the focus while it was still hidden
}

void HubWorldObject::UpdateMask() {
    const auto sky = SkyManager::Instance();
    if (!sky || !m_IsVisible) return;
    const Tuner& tuner = *Tuner::Instance();
    const float depth = GetObjectDepthPercentage();
    const float strength = tuner.hubIslandAlphaCurve.Evaluate(depth) * tuner.hubIslandColorMaskAlphaMax;
    // Strength 0 leaves plain white. A curve value of 0.5 and a maximum of 0.8 give 0.4 of the way
    // to the sky's colour.
    const Color tint = Lerp(Color::White(), sky->GetHubIslandMaskColor(depth), strength);
    for (const Ref<SpriteRenderer>& sprite : spriteColorMask) sprite->material.color = tint;
}

void HubWorldObject::UpdateColor() {
    const Tuner& tuner = *Tuner::Instance();
    if (!tuner.enableDisabledHubIslandColor) return;
    const float alpha = m_IsOnFocus ? 1 : tuner.hubIslandDisabledAlpha;
    SetAlpha(alpha);
    if (spriteLocked) spriteLocked->color.a = alpha;
}

void HubWorldObject::UpdateDrawingOrder() {
    HubSphereObject::UpdateDrawingOrder();
    UpdateVisibility(GetObjectDepthPercentage());
}

void HubWorldObject::SetAlpha(float alpha) const {
    // Alpha goes to the sprite's colour while UpdateMask writes the material's, so neither wipes
    // out the other.
    for (const Ref<SpriteRenderer>& sprite : spriteElements) sprite->color.a = alpha;
}
