#pragma once
#include "engine/text/TextField.h"

struct Glow {
    int shade = 0;  // how bright beside the letters, of 255
    int blur = 0;   // in pixels; half of it shows beyond them
};

// One line over a thing of the world, such as its name. Its glow is a darker shade of its own colour.
class TextLine : public TextField {
public:
    explicit TextLine(std::string_view text = {});

    // In pixels, and only once it hangs in a Text.
    using TextField::width;
    double width() const override;

protected:
    double glyphScale() const override;

private:
    friend class Text;
};

// All names over the things, which are drawn at once.
class Text : public GameObject3D {
public:
    explicit Text(int fontSize = 12, const Glow& glow = {}, double dpiScale = 1);

    // Takes it from where it was.
    void addText(std::shared_ptr<TextLine> line);

    double dpiScale;  // pixels for a unit of the world

private:
    const int fontSize_;
    const Glow glow_;
};
