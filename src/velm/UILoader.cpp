#include "velm/UILoader.h"

#include "engine/core/Engine3D.h"
#include "engine/core/TextureIO.h"
#include "engine/core/TextureSet.h"

void UILoader::load(const std::string& url, Callback done) {
    done_ = std::move(done);
    if (!wanted_.empty() && wanted_ != url) Image::skin("");  // nobody should take it for the other one's
    wanted_ = url;
    auto loaded = [this](const std::string& key, const std::shared_ptr<TextureSet>& texture) {
        if (key != wanted_) return;
        if (!texture) return done_(false);
        PackMgr::addTexture(key, *texture);
        skin(key);
        done_(true);
    };
    Engine3D::io->loadTexture({url, url.ends_with(".atf"), 0, false}, then(loaded));
}
