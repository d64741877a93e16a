#pragma once

#include "game/puzzle/pieces/note_object.h"

// A block of several notes: a band of paper for each, from the lowest upwards.
class NoteBandObject : public NoteObject {
public:
    void RefreshColor() override;
    void SetSingleColor(Color color) override;

    static void PaintBands(std::span<const Ref<SmoothSpriteColor>> bands, const NoteGroup& group);
};
