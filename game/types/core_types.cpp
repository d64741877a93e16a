/*
 * Repeats the members of the core enums for ENUM, in the header's order. Names of LevelState end
 * up in stored data, so a renamed member no longer matches what was saved.
 */
#include "game/types/core_types.h"

#include "engine/data/enums.h"

ENUM(ESceneType, Core, Splash, Hub, MapUniversal, MapPop, MapClassical, MapRock, Puzzle, Library, Sequencer, SpinWheel, SimonSays,
     YoutubePlayer, CheatActivation, MapElectronic, WelcomeScreen, Concert, StagePop, StageClassical, StageRock, StageElectronic,
     CommonAssets, EmptyScene)
ENUM(LevelState, locked, unlocked, completed, perfect, waitingToUnlock, invalid)
ENUM(EScreenAspectType, Box, WideScreen, Custom, iPhoneX, SonyXperia)
ENUM(ENoteFaceType, Smiley, NoteLetter, NoteNumber)
ENUM(ECheatType, PlayerReset, MapUnlock)
ENUM(EPerformanceMode, Intro, Concert)
