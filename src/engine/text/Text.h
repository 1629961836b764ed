#pragma once
#include "engine/text/TextField.h"

// The outline of names.
struct Glow {
    int outlineBrightness = 0;  // from 0 for black to 255 for the brightness of the letters
    int blur = 0;               // twice the thickness of the outline in pixels
};

// A line of text above an entity of the world, such as the name of a player.
class TextLine : public TextField {
public:
    explicit TextLine(std::string_view text = {});

    // The width in pixels. It is 0 as long as the line has no parent.
    using TextField::width;
    double width() const override;

protected:
    double glyphScale() const override;

private:
    friend class Text;
};

// The parent of all names above entities, so that they are drawn with one call.
class Text : public GameObject3D {
public:
    explicit Text(int fontSize = 12, const Glow& glow = {}, double dpiScale = 1);

    // Adds a line, and gives it the font size and the outline of this Text. The line leaves its previous parent.
    void addText(std::shared_ptr<TextLine> line);

    double dpiScale;  // how many pixels a unit of the world is wide

private:
    const int fontSize_;
    const Glow glow_;
};
