#pragma once
#include "base/text.h"
#include "velm/UIBase3D.h"

class TextField;

// A text. Only the links in it can be tapped, unless it is given a hit area.
class UILabel : public UIBase3D {
public:
    UILabel();
    void receive(const UIMouseEvent& event) override;

    const std::string& text() const { return text_; }
    virtual void text(std::string_view text);
    void pattern(std::string_view text);  // what its layout has for it
    // That text, with the values in the places of "{0}", "{1}" and so on.
    template <class... T> void fillIn(const T&... values) { text(::fillIn(pattern_, {Value(values).s()...})); }
    // As it is, past the replacements that the operator asks for.
    virtual void show(std::string_view text);
    bool isHtml() const { return isHtml_; }  // the text is markup
    void isHtml(bool on);

    int size() const;
    void size(int pixels);
    // "left", "center" or "right"; "none" hides what leaves the box.
    void align(std::string_view align);
    double leading() const;  // between the lines
    void leading(double pixels);
    void wordWrap(bool on);
    // Of a text that is higher than its box: 0 shows its top, 1 its end.
    void scrollV(double share);

    double width() const override;
    double height() const override;
    void width(double value) override;
    void height(double value) override;
    double measureWidth() const override { return width(); }
    double measureHeight() const override { return textHeight() + 2; }
    double textWidth() const;
    double textHeight() const;

    // The text as it is drawn; pictures for <img> are added here.
    TextField& nativeText;

protected:
    // What is drawn for the text.
    virtual std::string drawn() const { return text_; }
    void fill();
    void resized() override;
    void paint() override;

private:
    std::string text_, pattern_;
    uint32_t painted_ = 0;
    bool paintedGray_ = false;
    bool isHtml_ = false, takesLinks_ = false;
};
