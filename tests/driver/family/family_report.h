#pragma once

#include "engine/data/reflection.h"

// What the walk asks of one of its games.
struct FamilyOrder {
    std::string server;       // its address
    std::string deed;         // a name of the table in family_game.cpp; empty for any that is possible
    std::string player;       // whom it concerns; empty for any
    std::string other;        // who plays on the other device
    bool isTogether = false;  // two play on one account, and nobody may be interrupted
    int luck = 0;             // its choices come from here
    int lastThing = 0;        // each thing has a number of its own
    int64_t ticks = 0;        // of the wall clock
};

// What a game tells of its deeds. A thing is a tune, the stars of a level, or a purchase.
struct FamilyReport {
    std::string deed;    // that was chosen; empty for none
    std::string maker;   // whose save lay on the device before, and got all that follows
    std::string player;  // whose lies there now
    std::vector<std::string> diary;

    std::vector<std::string> made;                // and not stored by the child: it is kept until something newer is made of it
    std::vector<std::string> outgrown;            // by that, unless the child has stored it
    std::vector<std::string> reworked;            // the same while it was in the library: then it may also stay
    std::vector<std::string> laidAside;           // by the game, as a song of its own, where another was opened
    std::vector<std::string> stored;              // by the child, and only the child can take it away
    std::vector<std::string> replaced;            // by what the child has stored in its place
    std::vector<std::string> published;           // a replaced one may come back then, or its author could never take it back
    std::vector<std::string> takenAway;           // by the child
    std::map<std::string, std::string> handedIn;  // to the class, which then has it; by task
    std::vector<std::string> doubtful;            // either is right
    std::array<int, 2> earned{}, spent{};         // coins and diamonds
    std::map<std::string, std::array<std::string, 2>> renamed;  // the old and the new name of a tune's song

    std::vector<std::string> present;          // on this device, doubles too
    std::vector<std::string> ownSongs;         // its tunes in the library, without an unnamed one
    std::map<std::string, std::string> names;  // of the tunes in the library
    std::vector<std::string> shelf;            // its tunes, with the places where they lie
    std::array<int, 2> purse{}, starter{};     // what there is, and what it began with
    bool isShared = false, isAway = false;     // with a class; without the server
    bool isSent = false;                       // the server that all share has all that the player has done here
    std::string fault;                         // for which the walk ends
    int lastThing = 0;
    int64_t ticks = 0;
};
