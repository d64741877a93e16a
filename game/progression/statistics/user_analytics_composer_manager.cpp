/*
 * Builds two lists for the composer's statistics: the instruments with the notes played on them,
 * and the scales of the player's songs with how many songs use each. Init fills both in a loading
 * step, and the getters return what it left.
 */
#include "game/progression/statistics/user_analytics_composer_manager.h"

#include "game/core/startup/loading_step.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/progression/profile/profile_manager.h"

COMPONENT(UserAnalyticsComposerManager, Component)

namespace {
const LoadingStepRow count({.state = ELoadingState::UserAnalytics,
                            .start = [] { UserAnalyticsComposerManager::Instance()->Init(); }});
}

std::string AnalyticsUserMySongKeyScale::KeyScaleDescription() const {
    std::string key = NoteManager::GetScaleKeyText(scaleKey);
    // Drops the spaces inside the key text, so the one before the scale type is the only one
    // between them.
    std::erase(key, ' ');
    return Join(key, " ", NoteManager::Instance()->GetScaleTypeText(scaleType));
}

void UserAnalyticsComposerManager::Init() {
    // Cleared first, so a second Init does not double the entries.
    m_Instruments.clear();
    for (const auto& [name, notes] : ProfileManager::Instance()->GetInstrumentNotePlaysComposer()) {
        if (notes != 0) m_Instruments.push_back({name, notes});
    }
    AnalyticsUserPlayInstrument::Sort(m_Instruments);

    m_KeyScales.clear();
    for (const UserSongData& song : UserSongManager::Instance()->UserSongs()) {
        auto entry = std::ranges::find_if(m_KeyScales, [&](const AnalyticsUserMySongKeyScale& each) {
            return each.scaleType == song.SongDataScaleType() && each.scaleKey == song.SongDataScaleKey();
        });
        // Uses the iterator from insert, as growth of the vector would invalidate the old one. The
        // counter starts at 0 and is raised below.
        if (entry == m_KeyScales.end()) entry = m_KeyScales.insert(entry, {song.SongDataScaleType(), song.SongDataScaleKey()});
        ++entry->counter;
    }
    // Two songs in C major and one in A minor give A minor first; equal counts keep the order of
    // the songs.
    std::ranges::stable_sort(m_KeyScales, {}, &AnalyticsUserMySongKeyScale::counter);
}
