/*
 * Draws a film frame by frame into one texture that is registered under a fixed key, while its
 * sound plays. The film ends by a tap or when no further picture can be painted, and both ways
 * lead to end().
 */
#include "launcher/SplashFilm.h"

#include "base/clock.h"
#include "engine/core/TextureSet.h"
#include "engine/io/IO.h"
#include "engine/sprites/Image3D.h"
#include "platform/Sound.h"

namespace {

constexpr const char* key = "splash film";

}  // namespace

SplashFilm::SplashFilm(const std::string& file, Callback ended)
    : film_(file), picture_(add<Image3D>(0.0, 0.0, 1.0, -1.0)), ended_(std::move(ended)) {
    Pixels first{film_.width, film_.height, {}};
    // Without a first picture `texture_` stays null, so canPlay() is false and neither sound nor
    // timer starts.
    if (!film_.paint(0, first.bytes)) return;
    texture_ = std::make_shared<TextureSet>(std::move(first), key, TextureSet::Kept);
    IO::current->pushTexture(key, texture_);
    picture_.loadImage(key);
    began_ = CacheTimer::time;
    sound_ = Sound(file).play();
    clickHandler(then(&SplashFilm::end));
    doFrameLoop(1, &SplashFilm::play);
}

SplashFilm::~SplashFilm() {
    Sound::stop(sound_);
    IO::current->disposeAsset(key);
}

void SplashFilm::setSize(double w, double h) {
    // The larger scale fills the whole area, and the rest sticks out: a film of 100x50 in 200x200
    // gets scale 4 and becomes 400x200.
    double scale = std::max(w / film_.width, h / film_.height);
    picture_.setSize(static_cast<int>(std::ceil(film_.width * scale)),
                     static_cast<int>(std::ceil(film_.height * scale)));
    picture_.x(w / 2), picture_.y(h / 2);
    uirect = Rectangle{0, 0, w, h};
}

void SplashFilm::play() {
    if (!film_.paint((CacheTimer::time - began_) / 1000, texture_->data.bytes)) return end();
    texture_->needUpload(0, film_.height);
}

void SplashFilm::end() {
    clearTimer(&SplashFilm::play);
    mouseEnabled = false;
    // A copy, because the callback may delete this object and `ended_` with it.
    Callback ended = ended_;
    ended();
}
