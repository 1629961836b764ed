#include "velm/UILabel.h"

#include "engine/text/TextField.h"
#include "platform/DeviceUtils.h"
#include "velm/HeXie.h"
#include "velm/Properties.h"
#include "velm/StageObj.h"
#include "velm/Styles.h"
#include "velm/UIMouseMgr.h"

// A layout's "{0}" waits for a value from the server; until it comes, nobody should see it.
static void hideGaps(UILabel& label) {
    std::string_view pattern = label.text();
    std::string shown;
    for (size_t from = 0, open = 0; open != pattern.npos; from = pattern.find('}', open) + 1) {
        open = pattern.find('{', from);
        shown += pattern.substr(from, open - from);
        if (pattern.find('}', open) == pattern.npos) break;
    }
    if (shown.size() == pattern.size()) return;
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
         hideGaps(label);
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
    hideGaps(*this);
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

void UILabel::fill() {
    if (isHtml_) nativeText.htmlText(drawn());
    else nativeText.text(drawn());
    if (paintedGray_) nativeText.color(painted_);
    if (!nativeText.hasATag() && takesLinks_) uirect.reset();
    takesLinks_ = nativeText.hasATag();
    resized();
}

// Links can be tapped where the text is.
void UILabel::resized() {
    if (nativeText.hasATag()) {
        const std::string& align = nativeText.autoSize();
        double rest = width() - textWidth(), left = align == "center" ? rest / 2 : align == "right" ? rest : 0;
        uirect = Rectangle{left, 0, textWidth(), textHeight()};
    }
    UIBase3D::resized();
}

// "event:name" is for whoever listens to the text, anything else a web page.
void UILabel::receive(const UIMouseEvent& event) {
    if (event.type == UIEvent::click && takesLinks_) {
        UIPoint at = mouse(event.touchPointID);
        std::string link = nativeText.linkAt(at.x, at.y);
        if (link.starts_with("event:")) nativeText.sendLink(link.substr(6));
        else if (!link.empty()) DeviceUtils::openURL(link);
    }
    UIBase3D::receive(event);
}

// Grey as a picture would become. Markup gets its own colours back when that ends.
void UILabel::paint() {
    nativeText.a(shownAlpha());
    uint32_t c = color();
    double light = 0.299 * (c >> 16 & 255) + 0.578 * (c >> 8 & 255) + 0.114 * (c & 255);
    uint32_t wanted = shownGray() ? static_cast<uint32_t>(light) * 0x10101 : c;
    bool wasGray = std::exchange(paintedGray_, shownGray());
    if (painted_ == wanted) return;
    painted_ = wanted;
    nativeText.color(wanted);
    if (isHtml_ && wasGray && !shownGray()) nativeText.htmlText(std::string(nativeText.htmlText()));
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
void UILabel::scrollV(double share) { nativeText.scrollV(share); }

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
