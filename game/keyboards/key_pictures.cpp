/*
 * Registers the shared templates and sprites; there is no logic here.
 */
#include "game/keyboards/key_pictures.h"

#include "engine/drawing/sprite.h"

COMPONENT(KeyPictures, Component, whiteKey, blackKey, pad, signSprites, kits)
