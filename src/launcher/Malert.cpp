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
            text_->size(25);
            text_->color(0xFFFFFF);
            text_->align("center");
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

constexpr double buttonWidth = 147, buttonHeight = 51;
constexpr int largest = 25, smallest = 14;

}  // namespace

Malert::Malert(std::string_view text, Callback yes, Callback no, UIAlertStyle style)
    : style_(std::move(style)),
      yes_(std::move(yes)),
      no_(std::move(no)),
      veil_(add<Image>("1")),
      panel_(add<UIBase3D>()) {
    name = "Malert";
    veil_.color(0);
    veil_.alpha(0.5);
    panel_.add<ImageLoader>(style_.bg, style_.imagew, style_.imageh);
    auto& space = panel_.add<Panel>();
    space.setPosition(style_.tfx, style_.tfy);
    space.setSize(style_.tfw, style_.tfh);
    space.vScrollBarSkin("drag");
    auto& label = space.content().add<UILabel>();
    label.name = "text";
    label.setSize(style_.tfw, style_.tfh);
    label.color(0xFFFFFF);
    label.align("center");
    label.wordWrap(true);
    label.text(text);
    // What is new in a patch may be a lot.
    for (int size = largest; label.size(size), size > smallest && label.textHeight() > style_.tfh;) --size;
    label.y(std::max(0., std::floor((style_.tfh - label.textHeight()) / 2)));
    bool isTwoBtn = no_.alive();
    addButton(style_.btna, "确定", isTwoBtn ? style_.btnax : style_.btnx, then([this] {
                  removeSelf();
                  yes_();
              }));
    if (isTwoBtn)
        addButton(style_.btnb, "取消", style_.btnbx, then([this] {
                      removeSelf();
                      no_();
                  }));
    Malert::updateLayout();
}

void Malert::addButton(const std::string& key, const char* name, double x, const Callback& answer) {
    auto& button = panel_.add<ImageLoader>(key + ".wdp", buttonWidth, buttonHeight, name);
    button.name = name;
    button.setPosition(x, style_.btny);
    button.clickHandler(answer);
}

void Malert::updateLayout() {
    veil_.setSize(StageObj::startWidth, StageObj::startHeight);
    panel_.setPosition((StageObj::startWidth - style_.imagew) / 2, (StageObj::startHeight - style_.imageh) / 2);
}
