/*
 * Repeats two of the library's enums for ENUM; ESongSearchType isn't among them.
 */
#include "game/types/library_types.h"

#include "engine/data/enums.h"

ENUM(ESongTemplateCategory, Beats, Basslines, ChordProgression, Melodies, MaxCount)
ENUM(ESongCategory, MySongs, Published, New, Templates, MaxCount)
