#include "launcher/ImageLoader.h"

#include "config/ServerConfig.h"
#include "velm/UILabel.h"

ImageLoader::ImageLoader(const std::string& key, double width, double height, std::string_view text) {
    // Calls the base version, because the override below is meant for the loaded picture.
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
void ImageLoader::skin(std::string_view skin) {
    color(0xFFFFFF);
    setSize(NAN, NAN);
    UILoader::skin(skin);
    // Null if the constructor got an empty text.
    if (text_) text_->visible(false);
}
