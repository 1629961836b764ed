#pragma once
#include "base/listeners.h"
#include "engine/core/GameObject3D.h"
#include "engine/text/TextLayout.h"

// A text on the screen, plain or with markup. It is laid out when somebody wants to see or measure it after a change;
// moving or fading it changes nothing. All texts that follow each other are drawn at once.
class TextField : public GameObject3D {
public:
    explicit TextField(std::string_view text = {}, std::string_view font = "SimSun", int fontSize = 12,
                       uint32_t color = 0);

    // Without markup; pictures stand in it as U+E779. A line break may also come as "\" and "n".
    const std::string& text() const { return text_; }
    void text(std::string_view value);
    const std::string& htmlText() const { return htmlText_; }
    void htmlText(std::string_view value);
    // What <img src='id' width='...'/> shows, at the top of its line.
    void addImgWithID(std::shared_ptr<Node3D> dis, const std::string& id) { pictures_[id] = std::move(dis); }

    // More behind what stands there: a text that looks as the rest would, or a picture of this width.
    void appendText(std::string_view value);
    void appendImg(std::shared_ptr<Node3D> dis, double xadvance);

    // These hold for all characters, also for those that markup made different. Colours are 0xRRGGBB.
    using Node3D::a;
    using Node3D::color;
    void a(double value) override;
    void color(uint32_t value) override;
    int fontSize() const { return plain_.fontSize; }
    void fontSize(int value);
    int underline() const { return plain_.underline; }
    void underline(int thickness);
    const std::string& font() const { return font_; }
    void font(std::string_view value) { font_ = value; }  // all are drawn with the game's one font

    // The box that the text is laid out in.
    using Node3D::height;
    using Node3D::width;
    double width() const override { return layout_.width; }
    double height() const override { return layout_.height; }
    void width(double value) override { change(layout_.width, value); }
    void height(double value) override { change(layout_.height, value); }
    bool wordWrap() const { return layout_.wordWrap; }
    void wordWrap(bool on) { change(layout_.wordWrap, on); }  // breaks a line before what would leave the box
    // "left", "center" or "right"; "none" is left, and hides what leaves the box.
    const std::string& autoSize() const { return layout_.autoSize; }
    void autoSize(std::string_view value) { change(layout_.autoSize, std::string(value)); }
    double leading() const { return layout_.leading; }  // between the lines
    void leading(double value) { change(layout_.leading, value); }
    double scrollV() const { return layout_.scrollV; }  // of a text that is higher than its box: 0 its top, 1 its end
    void scrollV(double value) { change(layout_.scrollV, value); }

    double getTextWidth() const { return laidOut().textWidth; }
    double getTextHeight() const { return laidOut().textHeight; }
    // Where a character stands. Nothing for one that isn't there or isn't shown.
    std::optional<Rectangle> getCharBoundaries(int charIndex) const;
    // Where what is typed before this character would come.
    Rectangle getCaret(size_t charIndex) const { return laidOut().caret(charIndex, plain_.fontSize); }

    bool hasATag() const { return !links_.empty(); }
    // Where the link at this place leads to; empty when there is none.
    std::string linkAt(double x, double y) const;
    // Whoever listens to links gets what stands behind "event:" in them.
    void onLink(Callback callback) { link_.add(std::move(callback)); }
    void sendLink(const std::string& text) { link_.send("link", text); }

    // Pixels of the screen for a unit of the interface: characters are drawn in the size in which they are seen.
    static inline double textGscale = 1;

protected:
    virtual double glyphScale() const { return textGscale; }

    mutable TextLayout layout_;  // as of the last time that somebody asked

private:
    friend class TextMaterial;
    template <class T> void change(T& value, const T& to) {
        if (value != to) {
            value = to;
            changed();
        }
    }
    template <class T> void restyle(T TextStyle::*part, T value);
    void clear();
    void append(std::string_view text, const TextLayout::Run& run);
    void append(const MarkupRun& picture);
    void appendPicture(std::shared_ptr<Node3D> dis, const TextLayout::Run& run);
    void changed();
    const TextLayout& laidOut() const;
    void prepare();

    std::string text_, htmlText_, font_;
    TextStyle plain_;
    std::vector<std::string> links_;
    std::map<std::string, std::shared_ptr<Node3D>> pictures_;
    std::vector<std::pair<size_t, Node3D*>> shown_;  // pictures, and the characters that stand for them
    Listeners link_;
    mutable double scale_ = 0;   // that it was laid out with
    int version_ = 0;            // of the texture that it was filled from
    mutable bool dirty_ = true;  // to be laid out again
    mutable bool filled_ = false;
};
