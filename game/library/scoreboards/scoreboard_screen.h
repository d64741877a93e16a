/*
 * Declares the data of one score and the two components that show a ranking: the screen takes all
 * its scores, a row just one.
 */
#pragma once

#include "engine/objects/component.h"

class ReusingList;
class Text;

struct MyLeaderboardScore {
    std::string playerId;
    // Without an alias the row shows the playerId instead.
    std::optional<std::string> alias;
    int rank = 1;
    int64_t score = 0;  // milliseconds
};

// One ranking.
class ScoreboardScreen : public Component {
public:
    Ref<Text> textScoreboardName;
    Ref<ReusingList> list;

    void Show(const std::string& name, std::vector<MyLeaderboardScore> scores, const std::string& ownPlayerId = {});
};

// A line of it: place, player and time.
class ScoreboardRankingItem : public Component {
public:
    Ref<Text> textRanking, textUserName, textScoreSingleLine;
    Color colorPlayerText;

    void Init(const MyLeaderboardScore& score, bool isOwn);
};
