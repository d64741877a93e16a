#include "game/tutorials/tutorials.h"

COMPONENT(TutorialButtonTap, Component, OnClick)
