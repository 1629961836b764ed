#pragma once
#include "art/draw.h"

// How text is drawn as part of a picture: for captions with colours of their own, digits and marks that the fonts of
// the game can't show.
struct Lettering {
    float size = 24;                                                 // of the font, in pixels
    Paint paint = gradient(rgb(0xFFF3C4), rgb(0xE8A23C), .1f, .9f);  // heights are 0 to 1 from the top of the line
    float rim = 2;                                                   // width of the outline in pixels; 0: none
    Colour rimColour = rgb(0x2A1508);
    float bold = .04f;  // how much thicker than the font the strokes are, as a part of the size
};
// A picture of a line of text. It is just wide enough for the text and its rim.
Picture lettering(std::string_view text, const Lettering& style);

// A grid of equal cells with one character in the middle of each. Texts of the interface that are made of pictures take
// their characters from such sheets.
Picture characterSheet(std::string_view characters, int columns, int cellWidth, int cellHeight, const Lettering& style);

// Draws `top` on `below` with its centre at x and y.
Picture& drawCentred(Picture& below, const Picture& top, int x, int y);
