#include "launcher/Malert.h"

#include "launcher/ImageLoader.h"
#include "velm/StageObj.h"
#include "velm/UILabel.h"

namespace {

constexpr double panelWidth = 672, panelHeight = 463, buttonWidth = 147, buttonHeight = 51, buttonTop = 382;
constexpr double textHeight = 250;
constexpr int largest = 25, smallest = 14;

}  // namespace

Malert::Malert(std::string_view text, Callback yes, Callback no)
    : yes_(std::move(yes)), no_(std::move(no)), veil_(add<Image>("1")), panel_(add<UIBase3D>()) {
    name = "Malert";
    veil_.color(0), veil_.alpha(0.5);
    panel_.add<ImageLoader>("gonggao/bg.wdp", panelWidth, panelHeight);
    auto& label = panel_.add<UILabel>();
    label.name = "text";
    label.setPosition(50, 105), label.setSize(panelWidth - 100, textHeight);
    label.color(0xFFFFFF), label.align("center"), label.wordWrap(true);
    label.text(text);
    // What is new in a patch may be a lot.
    for (int size = largest; label.size(size), size > smallest && label.textHeight() > textHeight;) --size;
    label.y(label.y() + std::max(0., std::floor((textHeight - label.textHeight()) / 2)));
    bool isTwoBtn = no_.alive();
    addButton("gonggao/qd.wdp", "确定", isTwoBtn ? 150 : 262.5, then([this] { removeSelf(), yes_(); }));
    if (isTwoBtn) addButton("gonggao/qx.wdp", "取消", 375, then([this] { removeSelf(), no_(); }));
    Malert::updateLayout();
}

void Malert::addButton(const char* key, const char* name, double x, const Callback& answer) {
    auto& button = panel_.add<ImageLoader>(key, buttonWidth, buttonHeight, name);
    button.name = name;
    button.setPosition(x, buttonTop);
    button.clickHandler(answer);
}

void Malert::updateLayout() {
    veil_.setSize(StageObj::startWidth, StageObj::startHeight);
    panel_.setPosition((StageObj::startWidth - panelWidth) / 2, (StageObj::startHeight - panelHeight) / 2);
}
