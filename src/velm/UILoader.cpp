#include "velm/UILoader.h"

#include "engine/core/Engine3D.h"
#include "engine/core/TextureIO.h"
#include "engine/core/TextureSet.h"

void UILoader::load(const std::string& url, Callback done) {
    done_ = std::move(done);
    bool showsOther = !wanted_.empty() && wanted_ != url;
    if (showsOther) Image::skin("");  // the old picture would be mistaken for the new one until that is loaded
    wanted_ = url;
    clearTimer(&UILoader::request);  // a further attempt for the old picture
    request();
}

void UILoader::request() { Engine3D::io->loadTexture({wanted_, 0, false}, then(&UILoader::loaded)); }

// Shows the loaded picture. `texture` is null when the download has failed: then it is tried again after a pause.
void UILoader::loaded(const std::string& key, const std::shared_ptr<TextureSet>& texture) {
    constexpr int pause = 10000;  // milliseconds, after which the network may be back
    if (key != wanted_) return;
    bool isLoaded = texture != nullptr;
    if (isLoaded) {
        PackMgr::addTexture(key, *texture);
        skin(key);
    } else {
        doOnce(pause, &UILoader::request);
    }
    done_(isLoaded);
}
