/*
 * Fills a ranking's title and rows: Show hands the list a count and a callback, and through it
 * each row gets its score by index.
 */
#include "game/library/scoreboards/scoreboard_screen.h"

#include "engine/data/numbers.h"
#include "engine/interface/text.h"
#include "game/core/util/text_utils.h"
#include "game/library/shortened_text.h"
#include "game/ui/widgets/reusing_list.h"

COMPONENT(ScoreboardScreen, Component, textScoreboardName, list)
COMPONENT(ScoreboardRankingItem, Component, textRanking, textUserName, textScoreSingleLine, colorPlayerText)

namespace {
// "59:59:99", and from an hour on "01:00:00:00".
std::string TimeText(int64_t milliseconds) {
    // Hundredths are cut, not rounded: 83456 ms is 83 s and gives "01:23:45".
    const int64_t seconds = milliseconds / 1000, hours = seconds / 3600;
    const auto two = [](int64_t value) { return Numbers::Padded(value, 2); };
    return Join(hours > 0 ? two(hours) + ":" : "", two(seconds / 60 % 60), ":", two(seconds % 60), ":",
                two(milliseconds / 10 % 100));
}
}  // namespace

void ScoreboardScreen::Show(const std::string& name, std::vector<MyLeaderboardScore> scores, const std::string& ownPlayerId) {
    SetShortenedText(*textScoreboardName, name);
    // The callback holds copies of the scores and the id, so it can still be called once Show has
    // returned.
    list->Show({.count = std::ssize(scores), .fill = [scores, ownPlayerId](Object& row, int index) {
                    // The own row is found by id, as an alias may be missing.
                    row.Get<ScoreboardRankingItem>()->Init(scores.at(index), scores.at(index).playerId == ownPlayerId);
                }});
    // A list scrolled down for an earlier ranking starts again at the top.
    list->SetScrolled(0);
}

void ScoreboardRankingItem::Init(const MyLeaderboardScore& score, bool isOwn) {
    textRanking->SetText(TextUtils::GetRankText(score.rank));
    SetShortenedText(*textUserName, score.alias.value_or(score.playerId));
    textScoreSingleLine->SetText(TimeText(score.score));
    if (isOwn) textRanking->color = textUserName->color = textScoreSingleLine->color = colorPlayerText;
}
