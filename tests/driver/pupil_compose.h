#pragma once

class Pupil;

// Solves a compose puzzle without leaving the one-by-one mode: it hears one phrase, places it and sends the bird, again and
// again.
void SolvePhraseByPhrase(Pupil& pupil);
