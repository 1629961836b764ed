#pragma once
#include <string>
#include <vector>

// How characters look. Sizes are in units of the design.
struct TextStyle {
    uint32_t color = 0;  // 0xRRGGBB
    int fontSize = 12;
    int underline = 0;  // how thick
    int link = 0;       // which one, counted from 1
};

// A text in one style, or a picture of this width.
struct MarkupRun {
    std::string text;
    TextStyle style;
    std::string picture;
    double width = 0;
};

struct Markup {
    std::vector<MarkupRun> runs;
    std::vector<std::string> links;
};

// Reads <font color='#ff0000' size='20'>, <a href='event:...'>, <img src='' width=''/>, <u> and <br/>; all else shows
// what is in it. Tables, servers and players write it, so nothing in it is an error: what is no element is text, an
// element that isn't closed goes on to the end. Blanks at both ends of a text are dropped; "&nbsp;" stays one.
Markup readMarkup(std::string_view text, const TextStyle& plain);
