#include "velm/UILabel.h"

#include "engine/text/TextField.h"
#include "platform/DeviceUtils.h"
#include "velm/HeXie.h"
#include "velm/Properties.h"
#include "velm/StageObj.h"
#include "velm/Styles.h"
#include "velm/UIMouseMgr.h"

// "{0} of {1} points" becomes " of  points".
static std::string withoutPlaceholders(std::string_view pattern) {
    std::string text;
    size_t from = 0;  // behind the last placeholder
    while (true) {
        size_t open = pattern.find('{', from);
        text += pattern.substr(from, open - from);
        size_t close = pattern.find('}', open);
        bool wasLast = close == pattern.npos;
        if (wasLast) return text;
        from = close + 1;
    }
}

// Draws the label's text without its placeholders. They are filled in when a value has come from the server, and the
// player shouldn't see "{0}" until then.
static void hidePlaceholders(UILabel& label) {
    std::string shown = withoutPlaceholders(label.text());
    bool hasPlaceholders = shown.size() != label.text().size();
    if (!hasPlaceholders) return;
    if (label.isHtml()) label.nativeText.htmlText(shown);
    else label.nativeText.text(shown);
}

UILabel::UILabel() : nativeText(add<TextField>()) {
    align("left");
    leading(4);
    color(Styles::labelColor);
}

static const Properties<UILabel> labelProperties{
    {"text", &UILabel::pattern, &UILabel::text},
    {"isHtml",
     +[](UILabel& label, std::string_view on) {
         label.isHtml(toFlag(on));
         hidePlaceholders(label);
     }},
    {"size", &UILabel::size, &UILabel::size},
    {"align", &UILabel::align},
    {"autoSize", &UILabel::align},
    {"leading", &UILabel::leading, &UILabel::leading},
    {"wordWrap", &UILabel::wordWrap},
    {"scrollV", &UILabel::scrollV},
};

void UILabel::pattern(std::string_view text) {
    this->text(text);
    pattern_ = text;
    hidePlaceholders(*this);
}

void UILabel::text(std::string_view text) { show(HeXie::active() ? HeXie::hexie(text) : text); }

void UILabel::show(std::string_view text) {
    text_ = text;
    fill();
}

void UILabel::isHtml(bool on) {
    isHtml_ = on;
    fill();
}

// Draws the text again after a change of its characters or of isHtml().
void UILabel::fill() {
    if (isHtml_) nativeText.htmlText(drawn());
    else nativeText.text(drawn());
    if (paintedGray_) nativeText.color(painted_);  // over the colours that the markup names
    bool hasLinks = nativeText.hasATag();
    if (takesLinks_ && !hasLinks) uirect.reset();  // the label takes no touches any more
    takesLinks_ = hasLinks;
    resized();
}

// If the text contains links, its bounds become the hit area of the label.
void UILabel::resized() {
    if (nativeText.hasATag()) {
        const std::string& align = nativeText.autoSize();
        double freeWidth = width() - textWidth(), left = 0;
        if (align == "center") left = freeWidth / 2;
        else if (align == "right") left = freeWidth;
        uirect = Rectangle{.x = left, .y = 0, .width = textWidth(), .height = textHeight()};
    }
    UIBase3D::resized();
}

// Follows a link that was tapped. A link "event:NAME" is sent to the listeners of the text field. Any other link is the
// address of a web page.
void UILabel::receive(const UIMouseEvent& event) {
    if (event.type == UIEvent::click && takesLinks_) {
        constexpr std::string_view eventPrefix = "event:";
        UIPoint finger = mouse(event.touchPointID);
        std::string link = nativeText.linkAt(finger.x, finger.y);
        if (link.starts_with(eventPrefix)) nativeText.sendLink(link.substr(eventPrefix.size()));
        else if (!link.empty()) DeviceUtils::openURL(link);
    }
    UIBase3D::receive(event);
}

// The grey of the same brightness, computed like the grey of pictures.
static uint32_t grayOf(uint32_t color) {
    uint32_t red = color >> 16 & 255, green = color >> 8 & 255, blue = color & 255;
    double brightness = 0.299 * red + 0.578 * green + 0.114 * blue;
    return static_cast<uint32_t>(brightness) * 0x10101;  // the same value for red, green and blue
}

void UILabel::paint() {
    nativeText.a(shownAlpha());
    uint32_t newColor = shownGray() ? grayOf(color()) : color();
    bool isColoredAgain = paintedGray_ && !shownGray();
    paintedGray_ = shownGray();
    if (painted_ == newColor) return;
    painted_ = newColor;
    nativeText.color(newColor);  // also replaces the colours that the markup names
    if (isHtml_ && isColoredAgain) nativeText.htmlText(std::string(nativeText.htmlText()));  // restores them
}

int UILabel::size() const { return nativeText.fontSize(); }
void UILabel::size(int pixels) {
    nativeText.fontSize(pixels);
    resized();
}
void UILabel::align(std::string_view align) {
    nativeText.autoSize(align);
    resized();
}
double UILabel::leading() const { return nativeText.leading(); }
void UILabel::leading(double pixels) {
    nativeText.leading(pixels);
    resized();
}
void UILabel::wordWrap(bool on) {
    nativeText.wordWrap(on);
    resized();
}
void UILabel::scrollV(double fraction) { nativeText.scrollV(fraction); }

double UILabel::width() const { return nativeText.width(); }
double UILabel::height() const { return nativeText.height(); }
void UILabel::width(double value) {
    nativeText.width(value);
    resized();
}
void UILabel::height(double value) {
    nativeText.height(value);
    resized();
}
double UILabel::textWidth() const { return nativeText.getTextWidth(); }
double UILabel::textHeight() const { return nativeText.getTextHeight(); }
