#include "engine/text/Text.h"

TextLine::TextLine(std::string_view text) : TextField(text) {
    autoSize("left");
    layout_.margin = 0;
    color(0xFFFFFF);
}

double TextLine::width() const { return parent() ? getTextWidth() * glyphScale() : 0; }

void TextLine::color(uint32_t value) {
    TextField::color(value);
    auto shade = [&](int shift) { return (value >> shift & 255) * (glow_ >> shift & 255) / 255; };
    outlineColor_ = shade(16) | shade(8) << 8 | shade(0) << 16;
}

double TextLine::glyphScale() const {
    auto* all = dynamic_cast<const Text*>(parent());
    return all ? all->dpiScale : 1;
}

Text::Text(int fontSize, const Glow& glow, double dpiScale) : dpiScale(dpiScale), fontSize_(fontSize), glow_(glow) {}

void Text::addText(std::shared_ptr<TextLine> line) {
    line->outline_ = glow_.blur / 2;
    line->glow_ = glow_.color;
    line->color(line->color());
    line->fontSize(fontSize_);
    add(std::move(line));
}
