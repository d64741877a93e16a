/*
 * Sets out the moves in a grid, row by row, each in a frame with its name, and replaces each on a
 * timer; a cue sends its object one operation at the start.
 */
#include "tests/playground/move_gallery.h"

#include "engine/drawing/text/world_text.h"
#include "engine/objects/template.h"

COMPONENT(MoveGallery, Component, moves, frame, firstPlace, columns, corner, step, seconds)
COMPONENT(Cue, Component, operation, number)

void MoveGallery::OnStart() {
    int number = firstPlace;
    for (const Object* move : moves->Children()) {
        // With 9 columns, number 10 stands in column 1 of row 1. Zero columns would divide by
        // zero.
        const Vector2 place = corner + step * Vector2{static_cast<float>(number % columns), static_cast<float>(number / columns)};
        Instantiate(*frame, {.position = place}).Child("Name")->Get<WorldText>()->SetText(move->Name());
        ShowForever(*move, place);
        ++number;
    }
}

Routine MoveGallery::ShowForever(const Object& move, Vector2 place) {
    while (true) {
        const Ref<Object> shown = &Instantiate(move, {.parent = &Owner(), .position = place});
        co_await Seconds(seconds);
        // The object may have gone by itself during the wait.
        if (shown) shown->Destroy();
    }
}

void Cue::OnStart() {
    if (number) return Owner().Send(operation, *number);
    Owner().Send(operation);
}
