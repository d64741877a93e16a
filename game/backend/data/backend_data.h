/*
 * Answers for data managers without any backend: a read is finished before it is asked for and
 * brings no data.
 */
#pragma once

#include <span>
#include <string>
#include "game/core/stand_in.h"
#include "game/library/custom_song_pack_data.h"
#include "game/library/library.h"
#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/shared/server_song_template_manager.h"
#include "game/types/library_types.h"

// A ServerDatabaseActionManager whose every read works at once, and finds nothing.
template <class T>
class DataManagerStandIn : public ResidentStandIn<T> {
public:
    virtual void Init() {}
    virtual void ReadDatabase() {}
    void RestartDatabaseRead() {}
    void CreateDatabaseResults() {}
    // True from the start, so code that waits for a snapshot goes on at once; it must cope with
    // finding nothing in it.
    virtual bool IsDataSnapshot() const { return true; }
    bool IsDatabaseResultsDone() const { return true; }
    bool IsBusy() const { return false; }
    bool IsOccupied() const { return false; }
};

class ScoreboardScreen : public PopUpStandIn<ScoreboardScreen> {};
