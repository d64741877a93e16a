/*
 * One index picks paper colour and line sprite; outside either list, at() throws.
 */
#include "game/puzzle/pieces/phrase_picture.h"

#include "engine/drawing/sprite_renderer.h"

COMPONENT(PhrasePicture, Component, paper, line, colors, lines)

void PhrasePicture::Show(int picture) {
    paper->color = colors.at(picture);
    line->sprite = lines.at(picture);
}
