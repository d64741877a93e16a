#pragma once

#include <string>

class Text;

// For a name of any length in one line of a label that shrinks: before it gets too small to read, it loses its end.
void SetShortenedText(Text& label, const std::string& words);
