/*
 * Lists the fields of DrumPadPictures and KeyPictures for the engine.
 */
#include "game/concert/keyboards/key_pictures.h"

#include "engine/drawing/sprite.h"

RECORD(DrumPadPictures, instrument, pictures)
COMPONENT(KeyPictures, Component, whiteKey, blackKey, pad, signSprites, kits)
