#pragma once
#include "base/text.h"
#include "velm/UIBase3D.h"

class TextField;

// Shows a text. A label can't be touched unless its text contains links, or its `uirect` is set.
class UILabel : public UIBase3D {
public:
    UILabel();
    void receive(const UIMouseEvent& event) override;

    const std::string& text() const { return text_; }
    virtual void text(std::string_view text);
    // Sets the text of the layout document, which may contain the placeholders "{0}", "{1}" and so on.
    void pattern(std::string_view text);
    // Shows the text of the layout document with these values in place of the placeholders.
    template <class... T> void fillIn(const T&... values) { text(::fillIn(pattern_, {Value(values).s()...})); }
    // Shows a text without the word replacements of HeXie, which text() applies.
    virtual void show(std::string_view text);
    bool isHtml() const { return isHtml_; }  // the text contains markup, such as <font color="#ff0000">
    void isHtml(bool on);

    int size() const;
    void size(int pixels);
    // "left", "center" or "right". With "none" the text is aligned to the left, and clipped to the label's size.
    void align(std::string_view align);
    double leading() const;  // the gap between the lines
    void leading(double pixels);
    void wordWrap(bool on);
    // Scrolls a text that is higher than the label: 0 shows its beginning, and 1 its end.
    void scrollV(double fraction);

    double width() const override;
    double height() const override;
    void width(double value) override;
    void height(double value) override;
    double measureWidth() const override { return width(); }
    double measureHeight() const override { return textHeight() + 2; }
    double textWidth() const;
    double textHeight() const;

    // Draws the text. The pictures for <img> tags are added to it.
    TextField& nativeText;

protected:
    // The characters that are drawn for text(). A password field returns dots.
    virtual std::string drawn() const { return text_; }
    void fill();
    void resized() override;
    void paint() override;

private:
    std::string text_, pattern_;
    uint32_t painted_ = 0;      // the colour in which the text is drawn: color(), or its grey value
    bool paintedGray_ = false;  // the text is drawn grey
    bool isHtml_ = false;
    bool takesLinks_ = false;  // the text contains links, which can be tapped
};
