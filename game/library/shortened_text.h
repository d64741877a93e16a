#pragma once

#include <string>

class Text;

// For words of any length in one line: before they get too small to read, they lose their end.
void SetShortenedText(Text& label, const std::string& words);
