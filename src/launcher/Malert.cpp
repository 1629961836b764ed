#include "launcher/Malert.h"

#include "config/ServerConfig.h"
#include "velm/Panel.h"
#include "velm/StageObj.h"
#include "velm/UILabel.h"
#include "velm/UILoader.h"

namespace {

// A picture of the screens that are there before the game's own pictures are. A dark area with a text stands in for it
// until it has come, or for good: whoever has no connection must still be able to read and to choose.
class ImageLoader : public UILoader {
public:
    // The name of a file below "assets/loading/".
    ImageLoader(const std::string& key, double width, double height, std::string_view text = {}) {
        Image::skin("1");
        setSize(width, height);
        color(text.empty() ? 0x202020 : 0x505050);
        if (!text.empty()) {
            text_ = &add<UILabel>();
            text_->setSize(width, height);
            text_->size(25), text_->color(0xFFFFFF), text_->align("center");
            text_->y((height - 30) / 2);
            text_->text(text);
        }
        load(ServerConfig::res + "assets/loading/" + key);
    }
    // It has come.
    void skin(std::string_view skin) override {
        color(0xFFFFFF);
        setSize(NAN, NAN);
        UILoader::skin(skin);
        if (text_) text_->visible(false);
    }

private:
    UILabel* text_ = nullptr;
};

constexpr double panelWidth = 672, panelHeight = 463, buttonWidth = 147, buttonHeight = 51, buttonTop = 382;
constexpr double textHeight = 250;
constexpr int largest = 25, smallest = 14;

}  // namespace

Malert::Malert(std::string_view text, Callback yes, Callback no)
    : yes_(std::move(yes)), no_(std::move(no)), veil_(add<Image>("1")), panel_(add<UIBase3D>()) {
    name = "Malert";
    veil_.color(0), veil_.alpha(0.5);
    panel_.add<ImageLoader>("gonggao/bg.wdp", panelWidth, panelHeight);
    auto& space = panel_.add<Panel>();
    space.setPosition(50, 105), space.setSize(panelWidth - 100, textHeight);
    space.vScrollBarSkin("drag");
    auto& label = space.content().add<UILabel>();
    label.name = "text";
    label.setSize(panelWidth - 100, textHeight);
    label.color(0xFFFFFF), label.align("center"), label.wordWrap(true);
    label.text(text);
    // What is new in a patch may be a lot.
    for (int size = largest; label.size(size), size > smallest && label.textHeight() > textHeight;) --size;
    label.y(std::max(0., std::floor((textHeight - label.textHeight()) / 2)));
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
