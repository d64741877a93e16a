#pragma once

// Stored and compared as numbers: from Hub on, a scene is one that the player plays in.
// clang-format off
enum class ESceneType {
    Core, Splash, Hub, MapUniversal, MapPop, MapClassical, MapRock, Puzzle, Library, Sequencer, SpinWheel, SimonSays,
    YoutubePlayer, CheatActivation, MapElectronic, WelcomeScreen, Concert, StagePop, StageClassical, StageRock,
    StageElectronic, CommonAssets, EmptyScene,
};
// clang-format on

// Of a puzzle or a level; stored by name. Perfect: solved without a wrong answer.
enum class LevelState { locked, unlocked, completed, perfect, waitingToUnlock, invalid };
constexpr bool IsSolved(LevelState state) { return state == LevelState::completed || state == LevelState::perfect; }

// Width over height: Box below 1.5, Custom from 1.5, WideScreen from 1.7, iPhoneX from 2, SonyXperia from 2.33.
enum class EScreenAspectType { Box, WideScreen, Custom, iPhoneX, SonyXperia };

// How note blocks are labelled.
enum class ENoteFaceType { Smiley, NoteLetter, NoteNumber };

enum class ECheatType { PlayerReset, MapUnlock };

// Intro: the concert that opens a song pack the first time.
enum class EPerformanceMode { Intro, Concert };

constexpr bool IsMapScene(ESceneType scene) {
    return (scene >= ESceneType::MapUniversal && scene <= ESceneType::MapRock) || scene == ESceneType::MapElectronic;
}
