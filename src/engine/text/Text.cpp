/*
 * Gives the names above entities one look: a Text passes its font size and outline to each line
 * added, and the line takes its scale from that parent.
 */
#include "engine/text/Text.h"

TextLine::TextLine(std::string_view text) : TextField(text) {
    autoSize("left");
    layout_.margin = 0;
    color(0xFFFFFF);
}

double TextLine::width() const { return parent() ? getTextWidth() * glyphScale() : 0; }

double TextLine::glyphScale() const {
    auto* names = dynamic_cast<const Text*>(parent());
    return names ? names->dpiScale : 1;
}

Text::Text(int fontSize, const Glow& glow, double dpiScale) : dpiScale(dpiScale), fontSize_(fontSize), glow_(glow) {}

void Text::addText(std::shared_ptr<TextLine> line) {
    // The division drops the remainder: a blur of 3 gives an outline of 1.
    line->layout_.outline = glow_.blur / 2;
    line->layout_.outlineBrightness = glow_.outlineBrightness;
    line->layout_.usesCharPictures = true;
    line->fontSize(fontSize_);
    add(std::move(line));
}
