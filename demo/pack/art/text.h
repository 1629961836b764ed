#pragma once
#include "art/draw.h"

// Words as part of a picture, where a font in the game can't do it: captions with colours of their own, digits, marks.
struct Lettering {
    float size = 24;
    Paint paint = vertical(rgb(0xFFF3C4), rgb(0xE8A23C), .1f, .9f);  // over a line from 0 to 1
    float rim = 2;
    Colour rimColour = rgb(0x2A1508);
    float bold = .04f;  // of the size
};
// As high as its line, and as wide as the words with their rim.
Picture lettering(std::string_view text, const Lettering& style);

// A grid of equal cells with a character in the middle of each, as the game's picture texts want them.
Picture sheet(std::string_view characters, int columns, int cellWidth, int cellHeight, const Lettering& style);

Picture& layCentred(Picture& below, const Picture& top, int x, int y);
