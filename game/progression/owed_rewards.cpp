/*
 * Keeps two running debts in the save, one of experience and one of diamonds. The Note functions
 * raise them, StrikeOffExp and PaySongDiamonds lower them, and PayAll, which also runs as a
 * loading step, clears the rest through the same wallet and level rules.
 */
#include "game/progression/owed_rewards.h"

#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/startup/loading_step.h"
#include "game/economy/purchase/wallet.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/player_data_manager.h"
#include "game/progression/trophies/trophy_road_manager.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"

namespace {
const LoadingStepRow payAtStart({.state = ELoadingState::FinalSteps, .start = OwedRewards::PayAll, .order = -1});

SaveManager& Save() { return *SaveManager::Instance(); }

void PayDiamonds(int amount) {
    if (amount <= 0) return;
    // The debt goes down before the wallet earns, so nothing that Earn sets off can find the same
    // diamonds still owed.
    Save().AddOwedDiamonds(-amount);
    Wallet::Earn({EPriceType::Diamonds, amount}, EPurchaseCategory::SongComplete);
}
}  // namespace

int OwedRewards::SongCompleteDiamonds() {
    if (SongDataManager::IsCurrentlyOtherPublishedSong()) {
        return MySongAnalyzeManager::Instance()->GetRewardPublishedSongCompleteGems();
    }
    return SongDataManager::IsCustomGameMode() ? 0 : Tuner::Instance()->rewardSongCompleteGems;
}

void OwedRewards::NoteExp(int exp) { Save().AddOwedExp(exp); }
void OwedRewards::NoteSongDiamonds() { Save().AddOwedDiamonds(SongCompleteDiamonds()); }
void OwedRewards::StrikeOffExp(int exp) { Save().AddOwedExp(-exp); }

int OwedRewards::PaySongDiamonds() {
    // The debt is the upper limit: if the song gives 5 but 3 are owed, 3 are paid, and with
    // nothing owed the answer is 0.
    const int amount = std::min(SongCompleteDiamonds(), Save().OwedDiamonds());
    PayDiamonds(amount);
    return amount;
}

void OwedRewards::PayAll() {
    PayDiamonds(Save().OwedDiamonds());
    PlayerDataManager& levels = *PlayerDataManager::Instance();
    while (Save().OwedExp() > 0) {
        // Up to the next level at a time, so that each pays its reward.
        const int toNextLevel = levels.GetRequiredExpToReach(Save().PlayerLevel() + 1);
        // With 80 experience, a next level at 100 and 50 owed, the first turn pays 20 and the
        // second the other 30, if the level after that needs more. A 0 means that there is no next
        // row or its threshold is already met; the whole debt is then taken at once, as a step of
        // 0 would never end the loop.
        const int exp = toNextLevel > 0 ? std::min(Save().OwedExp(), toNextLevel) : Save().OwedExp();
        StrikeOffExp(exp);
        if (!levels.IncreasePlayerExp(exp)) continue;
        levels.PayLevelUpReward();
        TrophyRoadManager::Instance()->SetPlayerLevelUp(Save().PlayerLevel());
    }
}
