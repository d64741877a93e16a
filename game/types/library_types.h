#pragma once

enum class ESongTemplateCategory { Beats, Basslines, ChordProgression, Melodies, MaxCount };

enum class ESongSearchType { None, SongName, Username };

// The lists of the library, in the order of their tabs.
enum class ESongCategory { MySongs, Published, New, Templates, MaxCount };
