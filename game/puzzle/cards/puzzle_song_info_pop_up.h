#pragma once

#include "game/puzzle/cards/pause_card.h"

// Tells about the song, or about the options of a practice run: in a puzzle, on a map, in a concert.
class PuzzleSongInfoPopUp : public SingletonComponent<PuzzleSongInfoPopUp, PauseCard> {
public:
    std::string songNamePractice;
    Ref<Text> textSongName, textComposer;
    // The values. Each lies right below its row, which is shown or hidden with it.
    Ref<Text> textCommonDifficulty, textCommonScaleKey, textCommonTempo, textRhythmTimeSignature;
    Ref<Text> textScaleElements, textMelodyPattern, textIntervalProgression, textIntervalDegree, textChordProgression;

    void RefreshContentOnSceneLoad();  // where the song can't be found, it keeps what it shows
    void ShowPopUp(bool isFaderImmediate);

private:
    void ShowPracticeRows();
};
