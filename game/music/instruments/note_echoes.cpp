#include "game/music/instruments/note_echoes.h"

#include "engine/drawing/camera.h"
#include "game/concert/stage/cache_performance_effects.h"
#include "game/core/context/game_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/progression/profile/profile_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/screen/cache_puzzle_effects.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/ui/behaviours/single_scale.h"

namespace {

void ShowParticles(Vector3 position) {
    if (SceneLauncher::IsConcert()) {
        if (const auto effects = CachePerformanceEffects::Instance()) effects->ShowEffect(EffectType::PerformanceNote, position);
    } else if (const auto effects = CachePuzzleEffects::Instance()) {
        const auto bird = SceneLauncher::IsPuzzle() ? BirdieBaseController::Instance() : nullptr;
        effects->ShowEffect(bird && bird->IsActive() ? EffectType::NoteBlockJump : EffectType::Notes, position);
    }
}

// While the answer of a song's or a practice run's last level is played.
bool IsFireworkTime() {
    const auto screen = SceneLauncher::IsPuzzle() ? PuzzleScreenController::Instance() : nullptr;
    if (!screen || !screen->IsPuzzleAnswerFirework()) return false;
    const GameController& game = *GameController::Instance();
    if (SongDataManager::Instance()->IsCurrentlyPracticeMode()) return game.currentLevelType == ELevelType::Compose;
    return game.isLastMapLevelSelected;
}

}  // namespace

void NoteEchoes::ShowNotePlayEffect(Object* target) {
    if (target) {
        ShowParticles(target->Position());
        if (auto* scale = target->GetInChildren<SingleScale>()) {
            scale->ResetScaling();
            scale->ScaleUp();
        }
        if (const auto block = target->Get<NoteObject>()) block->HighlightSprite();
    }
    if (IsFireworkTime() && Camera::Main()) Camera::Main()->Owner().Send("ShowBackgroundFirework");
}

void NoteEchoes::UpdatePlayerProfile() {
    ProfileManager& profile = *ProfileManager::Instance();
    const EWorldType world = GameController::Instance()->currentWorldType;
    if (SceneLauncher::IsPuzzle()) {
        const auto puzzle = PuzzleBaseController::Instance();
        if (puzzle && puzzle->IsPuzzleStarted()) profile.IncrementSongCategoryNotePlayPuzzles(world, 1);
    } else if (SceneLauncher::IsConcert()) {
        profile.IncrementSongCategoryNotePlayPerformance(world, 1);
    } else if (SceneLauncher::IsSequencer()) {
        const SequencerManager& song = *SequencerManager::Instance();
        if (song.isImportedSong || song.isCustomSongPack) {
            profile.IncrementSongCategoryNotePlayComposer(song.importedSongWorldType, 1);
        }
    }
}
