/*
 * Runs a level's button on the map: its locked or open look, its stars, the show that unlocks it
 * and the taps on it. Saved state comes first and the visuals follow: unlocking is stored at once,
 * then a routine sends the bird over and opens the button halfway through its walk. Until that
 * moment m_ShowUnlockVisuals keeps the button looking locked and deaf to taps. UpdateVisuals can
 * also start this, when it finds a level that waits to be unlocked.
 */
#include "game/world/map/level_button.h"

#include "engine/drawing/camera.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/text/world_text.h"
#include "engine/physics/collider.h"
#include "game/concert/band/musician.h"
#include "game/core/context/debug_messages.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/sound/sound_manager.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/cards/level_confirmation_pop_up.h"
#include "game/ui/behaviours/looping.h"
#include "game/ui/behaviours/single_scale.h"
#include "game/world/map/linear_path_map_layout_controller.h"
#include "game/world/map/map_character_solo.h"
#include "game/world/map/map_return_manager.h"
#include "game/world/map/map_save.h"

COMPONENT(LevelMarker, Component, stateSprites, spriteLevelMarker, padlock, textLevelNumber, numberColorLocked,
          numberColorUnlocked)
COMPONENT(LevelButtonPlaceholder, LevelMarker, levelNumber, isUnlocked)
COMPONENT(LevelButton, LevelMarker, iconStarEmpty, iconStarFull, loopingScale, levelUnlockWaitScaleDuration,
          levelUnlockDoneScaleDuration, levelUnlockWaitScaleValue, levelUnlockDoneScaleValue, levelUnlockScale, levelUnlockEffect,
          selectedLevelEffectRing, specialLevelBeamOfLight, musicianPlaces, playerPosition, OnColliderTouchUp)
COMPONENT(MapSpecialLevelBeam, Component)

namespace {
constexpr int AllStars = 3;
constexpr float WalkSeconds = 1.5f, UnlockVolume = 1.5f;

LevelState StateByStars(int level) {
    // Stars stand in for the state: 3 give perfect, 1 or 2 completed. With none, level 1 is
    // unlocked and the others are locked.
    const int stars = MapSave::Stars(level);
    if (stars >= AllStars) return LevelState::perfect;
    if (stars > 0) return LevelState::completed;
    return level == 1 ? LevelState::unlocked : LevelState::locked;
}
}  // namespace

void LevelMarker::SetPlaceholder(int levelNumber, bool isUnlocked) {
    // Sprite 0 is the locked look and sprite 1 the open one, so the list needs both.
    spriteLevelMarker->sprite = stateSprites.at(isUnlocked ? 1 : 0);
    padlock->SetActive(!isUnlocked);
    textLevelNumber->SetText(Join(levelNumber));
    textLevelNumber->color = isUnlocked ? numberColorUnlocked : numberColorLocked;
}

// ---- LevelButton

void LevelButton::Init(LinearPathMapLayoutController& map, int levelNumber, bool isLastMapLevel) {
    m_Map = &map;
    m_LevelNumber = levelNumber;
    specialLevelBeamOfLight->SetActive(isLastMapLevel);
    // The last level's band waits at the composer's signpost.
    if (!isLastMapLevel || SongDataManager::IsCurrentlyTutorialSongPack()) ShowLevelCharacter();
}

void LevelButton::ShowLevelCharacter() {
    const std::vector<std::string> instruments = MapSave::Instruments(m_LevelNumber, m_LevelNumber == MapSave::LevelCount());
    // The shorter list decides: with 5 instruments and 3 places, the last 2 get no musician.
    for (size_t index = 0; index < std::min(instruments.size(), musicianPlaces.size()); ++index) {
        Musician::CreateOnMap(instruments[index], *musicianPlaces[index]);
    }
}

LevelState LevelButton::FirstPuzzleState() const {
    // While the level is shut, its stored state is not consulted and the stars alone tell.
    return MapSave::IsShut(m_LevelNumber) ? StateByStars(m_LevelNumber) : MapSave::State(m_LevelNumber);
}

void LevelButton::UnlockLevel() {
    if (FirstPuzzleState() == LevelState::locked) SetLevelToBeUnlocked();
}

void LevelButton::SetLevelToBeUnlocked() {
    MapSave::SetState(m_LevelNumber, LevelState::unlocked);
    MapSave::SetLatestLevel(m_LevelNumber);  // already now: the game may end before the bird has walked there
    m_ShowUnlockVisuals = true;
    Debug_Messages::ShowMessage(EDebugMessageType::LevelState, "Level is Unlocked: ", m_LevelNumber);
    ShowUnlockVisuals();
}

void LevelButton::UpdateVisuals() {
    loopingScale->Deactivate();
    if (FirstPuzzleState() == LevelState::waitingToUnlock) SetLevelToBeUnlocked();
    const bool isOpen = FirstPuzzleState() != LevelState::locked && !m_ShowUnlockVisuals;
    SetPlaceholder(m_LevelNumber, isOpen);
    if (!isOpen) return HideStarRanking();
    ShowStarRanking(MapSave::Stars(m_LevelNumber));
}

void LevelButton::ShowStarRanking(int stars) {
    // With 2 stars and 3 icons, full stars 0 and 1 and empty star 2 are on. The empty list must be
    // at least as long as the full one.
    for (int star = 0; star < std::ssize(iconStarFull); ++star) {
        iconStarFull[star]->SetActive(star < stars);
        iconStarEmpty.at(star)->SetActive(star >= stars);
    }
}

void LevelButton::HideStarRanking() {
    for (const Ref<Object>& star : iconStarFull) star->SetActive(false);
    for (const Ref<Object>& star : iconStarEmpty) star->SetActive(false);
}

bool LevelButton::SetLatestLevelEffects() {
    // The result is true for a level that is unlocking or has no stars yet. During the unlocking
    // no pulse starts here, because ShowUnlockVisuals pulses by itself.
    if (m_ShowUnlockVisuals) return true;
    if (MapSave::Stars(m_LevelNumber) > 0) return false;
    Pulse(levelUnlockDoneScaleDuration, levelUnlockDoneScaleValue);
    return true;
}

void LevelButton::Pulse(float duration, Vector2 scale) {
    // Stopped first, so that the loop starts anew with these values.
    loopingScale->Deactivate();
    loopingScale->scaleDuration = duration;
    loopingScale->loopScaleEnd = scale;
    loopingScale->ScaleWithLooping();
}

void LevelButton::ShowSelectedLevelEffect(bool enable) {
    // The second collider goes with the selection, so the object needs at least two.
    Owner().GetAll<Collider>().at(1)->SetOn(enable);  // the bird and its sign count as the level on which they stand
    if (!enable) return selectedLevelEffectRing->StopAndClear();
    selectedLevelEffectRing->Play();
}

Routine LevelButton::ShowUnlockVisuals() {
    while (MapReturnManager::IsAtWork()) co_await Frame();
    SoundManager& sound = *SoundManager::Instance();
    MapCharacterSolo& bird = m_Map->PlayerCharacter();
    // Map controls and touch events stay off until the button has opened, halfway through the
    // walk.
    m_Map->EnableControls(false);
    m_Map->EnableEventSystem(false);
    // If this level also opens the concert, the unlock sound belongs to the signpost and plays
    // before the delay; otherwise it waits until the button opens. Either way it plays once.
    const bool opensConcert = m_Map->LevelUnlockCheckConcertSignpost(m_LevelNumber);
    sound.PlaySoundMapLevelUnlock();
    if (opensConcert) {
        sound.PlaySoundUnlock(UnlockVolume);
        co_await Seconds(Tuner::Instance()->worldMapConcertSignpostOpenDelay);
    }

    Pulse(levelUnlockWaitScaleDuration, levelUnlockWaitScaleValue);
    bird.ShowPlaySign(false);
    bird.MoveToPoint(*playerPosition, WalkSeconds);
    co_await Seconds(WalkSeconds / 2);

    // The flag must fall before UpdateVisuals, which would otherwise draw the button as locked
    // again. The pulse comes after it, because UpdateVisuals stops the running one.
    m_ShowUnlockVisuals = false;
    UpdateVisuals();
    Pulse(levelUnlockDoneScaleDuration, levelUnlockDoneScaleValue);
    levelUnlockScale->ScaleUp();
    levelUnlockEffect->Play();
    if (!opensConcert) sound.PlaySoundUnlock(UnlockVolume);
    m_Map->UpdateSelectedLevelEffect();
    m_Map->EnableControls(true);
    m_Map->EnableEventSystem(true);
    co_await Seconds(WalkSeconds / 2);
    bird.ShowPlaySign(true);
}

void LevelButton::OnColliderTouchUp(Object*) {
    if (FirstPuzzleState() == LevelState::locked || m_ShowUnlockVisuals) return;
    if (SaveManager::Instance()->PlayerHearts() > 0) return LevelConfirmationPopUp::Instance()->ShowPopUp(m_LevelNumber);
    LostHeartsPopUp::Instance()->SetSelectedLevel(Owner(), m_LevelNumber);
    LostHeartsPopUp::Instance()->ShowPopUp();
}

// ---- MapSpecialLevelBeam

void MapSpecialLevelBeam::OnLateFrame() {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    // 1 when the beam is in the middle of the view and 0 at its side edge. With a half width of 5,
    // a beam 2 away has 0.6; farther out than 5 it would be negative, hence the clamp.
    const float nearness = 1 - std::abs(Owner().Position().x - camera->Owner().Position().x) / camera->HalfExtent().x;
    Get<SpriteRenderer>()->material.alpha = Tuner::Instance()->mapLevelBeamActivationCurve.Evaluate(Clamp01(nearness));
}
