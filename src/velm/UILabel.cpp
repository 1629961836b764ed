#include "velm/UILabel.h"

#include "velm/HeXie.h"
#include "velm/Properties.h"
#include "velm/Styles.h"

UILabel::UILabel() { color(Styles::labelColor); }

bool UILabel::set(std::string_view property, std::string_view value) {
    static const Properties<UILabel> own = {
        {"text", &UILabel::text},         {"isHtml", &UILabel::isHtml},  {"size", &UILabel::size},
        {"align", &UILabel::align},       {"autoSize", &UILabel::align}, {"leading", &UILabel::leading},
        {"wordWrap", &UILabel::wordWrap},
    };
    return own.set(*this, property, value) || UIBase3D::set(property, value);
}

void UILabel::text(std::string_view text) { show(HeXie::active() ? HeXie::hexie(text) : text); }

void UILabel::show(std::string_view text) { text_ = text; }
void UILabel::isHtml(bool on) { isHtml_ = on; }
void UILabel::color(uint32_t value) { UIBase3D::color(value); }
void UILabel::size(int pixels) { size_ = pixels; }
void UILabel::align(std::string_view) {}
void UILabel::leading(double) {}
void UILabel::wordWrap(bool) {}
