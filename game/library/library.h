#pragma once

#include "game/core/stand_in.h"
#include "game/library/screen/library_screen.h"
#include "game/library/shared/published_song_items_manager.h"
#include "game/library/song_template_data.h"
#include "game/library/songs/user_song_manager.h"
