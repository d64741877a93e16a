#pragma once

#include "game/groups/rows/group_row.h"

struct GroupColumn {
    std::string title;
    float width = 180;             // on the narrowest screen
    bool isBehindButtons = false;  // one of the last: it shares the buttons' room, and never grows
};

// One of the buttons that choose what a list shows: a difficulty or a genre. On the other sheets, one of their buttons.
struct GroupOption {
    std::string name;  // one of the page's `optionLooks`
    bool isChosen = false;
    std::function<void()> onTap;
};

// What a group plays most.
struct GroupTopLists {
    struct Entry {
        std::string name, picture;
        int count = 0;
    };

    std::vector<Entry> songs, themes;
};

// All that a page of the study groups shows, from top to bottom. What is left empty takes no room.
struct GroupPage {
    struct Headline {
        std::string name, description;
        GroupActions actions;
    };

    std::string title;
    std::function<void()> onBack, onRefresh;  // without onBack the arrow leaves, as the cross does
    std::function<void()> showAgain;  // as it is known by now: what has been loaded meanwhile renews the page in its place
    std::vector<GroupOption> options;
    GroupActions tools;
    std::optional<Headline> headline;
    std::string nameTitle;
    std::vector<GroupColumn> columns;
    GroupRows rows;
    std::string whileEmpty;      // what to do next
    std::string codeWhileEmpty;  // of a group without students: large enough to be read from the back of a room
    std::optional<GroupTopLists> topLists;
};
