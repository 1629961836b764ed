#include "launcher/Malert.h"

#include "config/ServerConfig.h"
#include "velm/Panel.h"
#include "velm/StageObj.h"
#include "velm/UILabel.h"
#include "velm/UILoader.h"

namespace {

// A picture that is loaded from its own file, because the pictures of the interface aren't loaded yet. Until it has
// been loaded, a dark area with a text is shown in its place. So the player can also use the buttons without a
// connection.
class ImageLoader : public UILoader {
public:
    // `key` is the name of a file in "assets/loading/".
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
    // Called when the picture has been loaded.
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
constexpr int largestFont = 25, smallestFont = 14;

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
    addText(text);
    addButtons();
    Malert::updateLayout();
}

// Adds the text in an area that can be scrolled.
void Malert::addText(std::string_view text) {
    auto& area = panel_.add<Panel>();
    area.setPosition(style_.tfx, style_.tfy);
    area.setSize(style_.tfw, style_.tfh);
    area.vScrollBarSkin("drag");
    auto& label = area.content().add<UILabel>();
    label.name = "text";
    label.setSize(style_.tfw, style_.tfh);
    label.color(0xFFFFFF);
    label.align("center");
    label.wordWrap(true);
    label.text(text);
    // A long text gets a smaller font.
    int fontSize = largestFont;
    label.size(fontSize);
    while (fontSize > smallestFont && label.textHeight() > style_.tfh) label.size(--fontSize);
    label.y(std::max(0., std::floor((style_.tfh - label.textHeight()) / 2)));
}

void Malert::addButtons() {
    bool canRefuse = no_.alive();
    addButton(style_.btna, "确定", canRefuse ? style_.btnax : style_.btnx, then([this] {
                  removeSelf();
                  yes_();
              }));
    if (canRefuse)
        addButton(style_.btnb, "取消", style_.btnbx, then([this] {
                      removeSelf();
                      no_();
                  }));
}

void Malert::addButton(const std::string& key, const char* name, double x, const Callback& tapped) {
    auto& button = panel_.add<ImageLoader>(key + ".wdp", buttonWidth, buttonHeight, name);
    button.name = name;
    button.setPosition(x, style_.btny);
    button.clickHandler(tapped);
}

void Malert::updateLayout() {
    veil_.setSize(StageObj::startWidth, StageObj::startHeight);
    panel_.setPosition((StageObj::startWidth - style_.imagew) / 2, (StageObj::startHeight - style_.imageh) / 2);
}
