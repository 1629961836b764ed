#pragma once
#include "base/listeners.h"
#include "engine/core/GameObject3D.h"
#include "engine/text/TextLayout.h"

// A text on the screen, plain or with markup. After a change it is laid out again only when it is drawn or measured.
// Moving or fading a text doesn't change its layout.
class TextField : public GameObject3D {
public:
    explicit TextField(std::string_view text = {}, std::string_view font = "SimSun", int fontSize = 12,
                       uint32_t color = 0);

    // The text without its markup. Each picture in it is the character U+E779. When a text is set, the two characters
    // "\" and "n" are also a line break.
    const std::string& text() const { return text_; }
    void text(std::string_view value);
    // The text with its markup, see readMarkup().
    const std::string& htmlText() const { return htmlText_; }
    void htmlText(std::string_view value);
    // Sets the node that is shown for <img src='id' width='...'/>.
    void addImgWithID(std::shared_ptr<Node3D> dis, const std::string& id) { pictures_[id] = std::move(dis); }

    // The append functions add a text in the field's own style, or a picture that takes the width `xadvance`, at the
    // end of the text.
    void appendText(std::string_view value);
    void appendImg(std::shared_ptr<Node3D> dis, double xadvance);

    // The following functions change the style of the whole text, also of parts to which markup has given another
    // colour or size. Colours are 0xRRGGBB.
    using Node3D::a;
    using Node3D::color;
    void a(double value) override;
    void color(uint32_t value) override;
    int fontSize() const { return plain_.fontSize; }
    void fontSize(int value);
    int underline() const { return plain_.underline; }
    void underline(int thickness);
    // The name of the font is only stored: all texts are drawn with the game's only font.
    const std::string& font() const { return font_; }
    void font(std::string_view value) { font_ = value; }

    // The size of the box in which the text is laid out.
    using Node3D::height;
    using Node3D::width;
    double width() const override { return layout_.width; }
    double height() const override { return layout_.height; }
    void width(double value) override { change(layout_.width, value); }
    void height(double value) override { change(layout_.height, value); }
    // Whether lines that are wider than the box are broken.
    bool wordWrap() const { return layout_.wordWrap; }
    void wordWrap(bool on) { change(layout_.wordWrap, on); }
    // The alignment: "left", "center", "right" or "none". With "none" the text is aligned to the left, and characters
    // outside the box are hidden.
    const std::string& autoSize() const { return layout_.autoSize; }
    void autoSize(std::string_view value) { change(layout_.autoSize, std::string(value)); }
    // Additional space between the lines.
    double leading() const { return layout_.leading; }
    void leading(double value) { change(layout_.leading, value); }
    // The scroll position of a text that is higher than its box: 0 shows the beginning of the text, 1 its end.
    double scrollV() const { return layout_.scrollV; }
    void scrollV(double value) { change(layout_.scrollV, value); }

    double getTextWidth() const { return laidOut().textWidth; }
    double getTextHeight() const { return laidOut().textHeight; }
    // The place of a character. Nothing if there is no such character, or if it is hidden.
    std::optional<Rectangle> getCharBoundaries(int charIndex) const;
    // The place of the text cursor before this character.
    Rectangle getCaret(size_t charIndex) const { return laidOut().caret(charIndex, plain_.fontSize); }

    bool hasATag() const { return !links_.empty(); }
    // The address of the link at this place, or an empty text if there is no link.
    std::string linkAt(double x, double y) const;
    // The callback runs when a link is tapped. It gets the part of the address behind "event:".
    void onLink(Callback callback) { link_.add(std::move(callback)); }
    void sendLink(const std::string& text) { link_.send("link", text); }

    // The number of pixels for each unit of the interface. Characters are drawn into the texture in that size, so that
    // they are sharp.
    static inline double textGscale = 1;

protected:
    // Returns the size in which the characters of this text are drawn into the texture, in pixels for each unit of the
    // text.
    virtual double glyphScale() const { return textGscale; }

    mutable TextLayout layout_;  // laidOut() brings it up to date

private:
    friend class TextMaterial;
    // Sets a value of the layout. The text is laid out again if the value has changed.
    template <class T> void change(T& value, const T& newValue) {
        if (value == newValue) return;
        value = newValue;
        changed();
    }
    template <class T> void restyle(T TextStyle::*part, T value);
    void clear();
    void append(std::string_view text, const TextLayout::Run& run);
    void appendImgTag(const MarkupRun& tag);
    void appendPicture(std::shared_ptr<Node3D> dis, const TextLayout::Run& run);
    void changed();
    const TextLayout& laidOut() const;
    void prepare();

    std::string text_, htmlText_, font_;
    TextStyle plain_;  // the style of text without markup
    std::vector<std::string> links_;
    std::map<std::string, std::shared_ptr<Node3D>> pictures_;  // the nodes for <img>, by their ids
    std::vector<std::pair<size_t, Node3D*>> shownPictures_;    // with the index of the character that stands for each
    Listeners link_;
    mutable double scale_ = 0;     // the glyphScale() for which the text was laid out
    int charSetVersion_ = 0;       // the CharSet::version for which the characters were looked up
    mutable bool dirty_ = true;    // whether the text has to be laid out again
    mutable bool filled_ = false;  // whether the layout has all characters that are to be drawn
};
