/*
 * Shows one cell of a picture grid by choosing its part of the texture, and animates it with a
 * timer. Each tick calls step(), which advances through index(). That setter also detects the end
 * of playFromTo(), so setting the frame by hand can finish a playback too.
 */
#include "velm/UIClip.h"

#include "config/Config.h"
#include "velm/Properties.h"

UIClip::UIClip() : interval_(Config::MOVIE_INTERVAL) {}

static const Properties<UIClip> clipProperties{
    {"index", &UIClip::index, &UIClip::index},
    {"clipX", &UIClip::clipX, &UIClip::clipX},
    {"clipY", &UIClip::clipY, &UIClip::clipY},
    {"interval", &UIClip::interval, &UIClip::interval},
    {"autoPlay", &UIClip::autoPlay, &UIClip::autoPlay},
    {"autoStopAtRemoved", &UIClip::autoStopAtRemoved, &UIClip::autoStopAtRemoved},
};

void UIClip::index(int frame) {
    index_ = frame;
    showFrame();
    bool isAtEnd = end_ >= 0 && frame == end_;
    if (!isAtEnd) return;
    stop();
    end_ = -1;
    std::exchange(complete_, {})();  // taken out before the call, which may start playFromTo() again
}

void UIClip::showFrame() {
    // Only the drawn frame wraps, not index_. In a grid of 4 by 4, index 21 shows frame 5, in
    // column 1 and row 1.
    int frame = std::max(remainder(index_, totalFrame()), 0);
    int column = remainder(frame, clipX_), row = divide(frame, clipX_);
    double width = 1.0 / std::max(clipX_, 1), height = 1.0 / std::max(clipY_, 1);  // fractions of the picture
    setUVRect(column * width, row * height, width, height);
}

void UIClip::interval(int milliseconds) {
    if (interval_ == milliseconds) return;
    interval_ = milliseconds;
    if (playing_) doLoop(interval_, &UIClip::step);
}

void UIClip::autoPlay(bool on) {
    if (autoPlay_ == on) return;
    autoPlay_ = on;
    if (on) play();
    else stop();
}

void UIClip::play() {
    if (autoStopAtRemoved_ && !scene()) return;
    playing_ = true;
    doLoop(interval_, &UIClip::step);
    index(0);  // after starting the timer, because playFromTo() may end with this frame and stop it
}

void UIClip::stop() {
    playing_ = false;
    clearTimer(&UIClip::step);
}

void UIClip::step() {
    // While the clip is hidden or off the scene the timer runs on but the frame stands still,
    // which also delays `complete`.
    if (scene() && visible()) index(index_ + 1);
}

void UIClip::playFromTo(int from, int to, Callback complete) {
    // The end and the callback must be in place before playing starts, because gotoAndPlay()
    // already passes frames to index().
    end_ = to < 0 ? totalFrame() - 1 : to;
    complete_ = std::move(complete);
    gotoAndPlay(std::max(from, 0));
}

void UIClip::addedToStage() {
    if (autoPlay_) play();
}

void UIClip::removedFromStage() {
    if (autoStopAtRemoved_ && playing_) stop();
}
