/*
 * Reads the three word lists in one step of the start-up and builds from them the filter that
 * answers all checks.
 */
#include "game/core/util/banned_word_filter.h"

#include "engine/data/content.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/text_utils.h"

COMPONENT(BannedWordFilter, Component, streamingAssetFolder_BannedWords, streamingAsset_BannedWords,
          streamingAsset_BannedSegments, streamingAsset_BannedWords_Whitelist)

namespace {
// Without isBusy, as the lists are read within start itself.
const LoadingStepRow loadLists({.state = ELoadingState::BannedWordsOffline,
                                .start = [] { BannedWordFilter::Instance()->InitBannedWordsOffline(); }});
}

void BannedWordFilter::InitBannedWordsOffline() {
    // The filter is replaced as a whole, so a second call reads the lists anew and adds nothing to
    // the old ones.
    m_Filter = NameFilter({.words = ReadList(streamingAsset_BannedWords),
                           .segments = ReadList(streamingAsset_BannedSegments),
                           .whitelist = ReadList(streamingAsset_BannedWords_Whitelist)});
}

std::string BannedWordFilter::ReadList(const std::string& name) const {
    return Content::Read(TextUtils::TablePath(streamingAssetFolder_BannedWords, name)).value_or("");
}
