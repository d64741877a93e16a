#pragma once

#include <string>

#include "game/types/library_types.h"

// Where the hub opens when the player comes back to it.
enum class EWayBack {
    Hub,
    SongPack,  // the choice for currentSongPackID, over its island's list
    SongList,  // one of the library's
    PracticeScreen,
    StudentPractice,  // a group's practice tasks; the run that is played is one of them
    ComposeResults    // what students have composed for a task; the composer shows one of their songs
};

// With what is needed there. Whoever leads out of the hub sets it anew; the hub forgets it on arrival.
struct WayBack {
    EWayBack to = EWayBack::Hub;
    float listPosition = 0;  // as the list there tells it

    ESongCategory songList = ESongCategory::MySongs;
    std::string songId;  // it asks for its mode again; empty for a new song

    std::string groupId, taskName, taskDescription;
    std::string copyId;  // the student's; empty for the teacher's own
};
