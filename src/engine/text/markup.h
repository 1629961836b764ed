#pragma once
#include <string>
#include <vector>

// How characters look. Sizes are in units of the interface.
struct TextStyle {
    uint32_t color = 0;  // 0xRRGGBB
    int fontSize = 12;
    int underline = 0;  // its thickness; 0 means none
    int link = 0;       // index of the link in Markup::links plus 1; 0 means none
};

// A piece of text in one style. If `picture` isn't empty, it is a picture with this id and width instead.
struct MarkupRun {
    std::string text;
    TextStyle style;
    std::string picture;
    double width = 0;
};

struct Markup {
    std::vector<MarkupRun> runs;
    std::vector<std::string> links;  // the addresses of the links
};

// Reads a text with the tags <font color='#ff0000' size='20'>, <a href='event:...'>, <img src='' width=''/>, <u> and
// <br/>. Of other tags only the content is shown. `plain` is the style of text outside all tags. Tables, servers and
// players write such texts, so there are no errors: "<" without a tag is shown as text, and a tag that isn't closed
// holds until the end. Spaces before and behind each tag are dropped; "&nbsp;" gives a space that stays.
Markup readMarkup(std::string_view text, const TextStyle& plain);
