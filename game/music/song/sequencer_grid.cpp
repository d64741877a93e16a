/*
 * Picks the world size of a cell: three Android models have a size of their own, and the rest go
 * by aspect ratio.
 */
#include "game/music/song/sequencer_grid.h"

float SequencerGrid::GridWorldNoteSize() const {
    switch (ResolutionUtils::GetDeviceModel()) {
        case EDeviceModel::Android_Nova3: return gridWorldNoteSizeAndroid_Nova3;
        case EDeviceModel::Android_HonorView20: return gridWorldNoteSizeAndroid_HonorView20;
        case EDeviceModel::Android_Honor_1488: return gridWorldNoteSizeAndroid_Honor1488;
        default: return GetAspectRatioGridWorldNoteSize();
    }
}
