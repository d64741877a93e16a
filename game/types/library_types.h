#pragma once

enum class ESongTemplateCategory { Beats, Basslines, ChordProgression, Melodies, MaxCount };
