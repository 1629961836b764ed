#include "velm/UILoader.h"

#include "engine/core/Engine3D.h"
#include "engine/core/TextureIO.h"
#include "engine/core/TextureSet.h"

namespace {

constexpr int afterLostLine = 10000;

}  // namespace

void UILoader::load(const std::string& url, Callback done) {
    done_ = std::move(done);
    if (!wanted_.empty() && wanted_ != url) Image::skin("");  // nobody should take it for the other one's
    wanted_ = url;
    clearTimer(&UILoader::request);
    request();
}

void UILoader::request() { Engine3D::io->loadTexture({wanted_, 0, false}, then(&UILoader::loaded)); }

void UILoader::loaded(const std::string& key, const std::shared_ptr<TextureSet>& texture) {
    if (key != wanted_) return;
    if (texture) {
        PackMgr::addTexture(key, *texture);
        skin(key);
    } else doOnce(afterLostLine, &UILoader::request);  // what was lost with the network comes with it
    done_(texture != nullptr);
}
