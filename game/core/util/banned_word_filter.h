#pragma once

#include "backend/core/name_filter.h"
#include "engine/objects/component.h"

// Checks what other players will read against the lists that ship with the game. Until the start has loaded them, all passes.
class BannedWordFilter : public SingletonComponent<BannedWordFilter> {
public:
    std::string streamingAssetFolder_BannedWords = "Banned_Words";
    std::string streamingAsset_BannedWords = "banned_words", streamingAsset_BannedSegments = "banned_segments";
    std::string streamingAsset_BannedWords_Whitelist = "profanity_whitelist";

    void InitBannedWordsOffline();  // a list that can't be read stays empty

    // True where the text must be refused.
    bool CheckBannedWords(std::string_view text) const { return m_Filter.Refuses(text); }
    bool CheckBannedWordsOffline(std::string_view text) const { return m_Filter.HoldsBannedWord(text); }  // whole words only

private:
    std::string ReadList(const std::string& name) const;

    NameFilter m_Filter;
};
