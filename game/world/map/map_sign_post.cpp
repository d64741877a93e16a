/*
 * Runs the sign that leads from a map into a performance or the composer. Init must come first, as
 * it keeps the map that the unlock walk needs. Unlock makes the sign usable at once, but a
 * composer's sign stays closed to the eye until ActivateUnlockVisuals has sent the bird to it;
 * m_ShowUnlockVisuals is set for that time, and MapReturnManager waits on it. A tap either toggles
 * the locked message or leaves the map.
 */
#include "game/world/map/map_sign_post.h"

#include "engine/drawing/particles/particle_system.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/text_utils.h"
#include "game/library/songs/sequencer_import_song_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/progression/profile/profile_manager.h"
#include "game/ui/behaviours/single_scale.h"
#include "game/world/map/map_character_group.h"
#include "game/world/map/map_character_solo.h"
#include "game/world/map/map_layout_controller.h"
#include "game/world/map/map_save.h"
#include "game/world/map/map_speech_bubble.h"
#include "game/world/scenery/decorations.h"

COMPONENT(MapSignPost, Component, sceneToEnter, unlockEffectDuration, lockedMessage, templateLockedMessage, parentSignOpen,
          parentSignClosed, signPole, signPoleDefaultScaleY, signPoleOpenScaleY, levelUnlockEffect, levelUnlockScale,
          characterOffset, characterGroup, OnColliderTouchUp)

namespace {
constexpr float WalkSeconds = 2.5f, UnlockVolume = 1.5f;
constexpr float ClearedWidth = 5;  // to each side

GameController& Game() { return *GameController::Instance(); }
bool IsMySong() { return SongDataManager::IsCurrentlyMySongPack(); }

void EnterConcert() {
    Game().performanceMode = EPerformanceMode::Concert;
    if (IsMySong()) return GUIController::Instance()->MySongPerformance(std::string(Game().currentMySondID));
    GUIController::Instance()->Performance(Game().currentSongPackID);
}

void EnterComposer() {
    // The first three cases tell the sequencer or the save what to load, and then open the scene.
    // A catalogue pack returns early instead, leaving the rest to OnImportSong.
    SequencerManager& song = *SequencerManager::Instance();
    if (IsMySong() && Game().isCurrentMySongShared) {
        song.SetLoadingSharedSong(Game().currentMySondID, Game().currentMySongName);
    } else if (IsMySong()) {
        song.ResetSongLoadTypes();
        // Another device may have renamed it since the map was opened; one that was edited there has another id.
        const std::string name = UserSongManager::Instance()->GetMyOrSharedSongNameWithId(Game().currentMySondID);
        SaveManager::Instance()->SetMySequencerSong(name.empty() ? Game().currentMySongName : name);
    } else if (Game().isNewCustomSongPack) {
        song.isCustomSongPack = true;
        song.customSongPackId = Game().currentSongPackID;
    } else {
        return SequencerImportSongManager::Instance()->OnImportSong(Game().currentSongPackID);
    }
    GUIController::Instance()->Sequencer();
}
}  // namespace

void MapSignPost::Init(MapLayoutController& map) {
    m_Map = &map;
    Owner().SetActive(true);
    if (characterGroup && !SongDataManager::IsCurrentlyTutorialSongPack()) {
        // Duplicates are asked for, so an instrument that two puzzles of the last level use is
        // passed twice.
        characterGroup->CreateNpc(MapSave::Instruments(MapSave::LevelCount(), true));
    }
    // A player's song has its sign open from the start, which is why Unlock does nothing for it.
    SetUnlocked(IsMySong());
}

void MapSignPost::HideDecorations() { MapDecorationFilter::HideDecorationX(Owner().Position().x, ClearedWidth); }

// ---- Opening

void MapSignPost::SetUnlocked(bool isUnlocked) {
    m_IsUnlocked = isUnlocked;
    EnableSignOpen(isUnlocked);
}

void MapSignPost::EnableSignOpen(bool enable) {
    parentSignOpen->SetActive(enable);
    parentSignClosed->SetActive(!enable);
    // Only the height changes: by default the pole grows from 1 to 1.3 when the sign opens.
    signPole->SetLocalScale({signPole->LocalScale().x, enable ? signPoleOpenScaleY : signPoleDefaultScaleY, 1});
}

void MapSignPost::Unlock() {
    if (IsMySong()) return;
    // Both are set before the branch, because ShowSignpostUnlockVisuals clears the second. A
    // concert's sign leaves this method with it false, a composer's with it true.
    m_IsUnlocked = m_ShowUnlockVisuals = true;
    if (!IsComposer()) ShowSignpostUnlockVisuals();
}

void MapSignPost::ActivateUnlockVisuals() {
    m_Map->EnableControls(false);
    ShowUnlockVisuals();
}

Routine MapSignPost::ShowUnlockVisuals() {
    SoundManager::Instance()->PlaySoundMapLevelUnlock();
    m_Map->PlayerCharacter().MoveToPoint(Owner(), WalkSeconds, characterOffset);
    m_Map->PlayerCharacter().ShowPlaySign(false);
    // The walk itself isn't waited for. In the tutorial pack the sign opens after 2.5 seconds,
    // when the bird should be there; elsewhere it opens as the bird sets off.
    if (SongDataManager::IsCurrentlyTutorialSongPack()) co_await Seconds(WalkSeconds);
    ShowSignpostUnlockVisuals();
    SoundManager::Instance()->PlaySoundUnlock(UnlockVolume);
    SetLatestPlayedLevel();
    m_Map->EnableControls(true);
}

void MapSignPost::ShowSignpostUnlockVisuals() {
    EnableSignOpen(true);
    lockedMessage->Hide();
    levelUnlockScale->ScaleDown(true);
    levelUnlockScale->ScaleUp(unlockEffectDuration, false, false);
    levelUnlockEffect->Play();
    // Ends the wait in MapReturnManager, so it comes after the sign has been opened.
    m_ShowUnlockVisuals = false;
}

// One beyond the last level: the next visit looks at the signpost.
void MapSignPost::SetLatestPlayedLevel() const {
    // With 12 levels, 13 is saved. A concert's sign and a player's song leave the saved level
    // alone.
    if (IsComposer() && !IsMySong()) MapSave::SetLatestLevel(MapSave::LevelCount() + 1);
}

// ---- A tap

void MapSignPost::OnColliderTouchUp(Object*) {
    // Nothing in the class resets the flag, so further taps during the scene change can't send the
    // event or count the pack twice. Taps on a locked sign don't set it.
    if (m_IsClicked) return;
    if (!m_IsUnlocked) {
        if (lockedMessage->IsShowing()) return lockedMessage->Hide();
        return lockedMessage->Show(TextUtils::SetParameter(templateLockedMessage, Game().currentMapConcertUnlockLevel));
    }
    m_IsClicked = true;
    GUIController::Instance()->EnableInputController(false);
    AnalyticsManager::Instance()->SendMapSignPostEvent(sceneToEnter);
    SetLatestPlayedLevel();
    if (!IsMySong()) ProfileManager::Instance()->IncrementSongPack(Game().currentSongPackID);
    if (IsComposer()) return EnterComposer();
    EnterConcert();
}
