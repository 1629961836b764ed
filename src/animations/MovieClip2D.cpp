#include "animations/MovieClip2D.h"

#include "base/clock.h"

MovieClip2D::MovieClip2D() {
    mouseEnabled = mouseChildren = false;
    isHideMissImage = true;
}

void MovieClip2D::setAnimation(std::shared_ptr<ActionData> animation, int first, int count) {
    shown_ = std::move(animation);
    first_ = first;
    count_ = count;
    Currframe = 0;
    lastTimer_ = CacheTimer::time;
    skin(shown_ ? shown_->keyName : "");
}

void MovieClip2D::overhandler(Callback handler) {
    over_ = std::move(handler);
    frameloop = over_.alive();
}

void MovieClip2D::gotoAndPlay(int frame) {
    isPlaying = true;
    goTo(frame);
}

void MovieClip2D::gotoAndStop(int frame) {
    isPlaying = false;
    goTo(frame);
}

void MovieClip2D::goTo(int frame) {
    if (frame == Currframe) return;
    Currframe = frame < framenum() ? std::max(frame, 0) : 0;
    play();
}

// Draws the current frame. The frames were cropped to what is visible in them. So each has a size of its own, and is
// drawn where it was in the uncropped picture.
void MovieClip2D::play() {
    if (!asset() || Currframe >= framenum()) return;
    const Rectangle& region = shown_->rectVo[first_ + Currframe];
    bool isEmpty = region.width <= 0 || region.height <= 0;
    if (isEmpty) return Image::width(0);

    Rectangle inTexture = region;
    if (flipped_) {  // a negative width mirrors the frame
        inTexture.x = region.right();
        inTexture.width = -region.width;
    }
    double textureWidth = asset()->w, textureHeight = asset()->h;
    setUVRect(inTexture.x / textureWidth, inTexture.y / textureHeight, inTexture.width / textureWidth,
              inTexture.height / textureHeight);
    Image::width(fixedWidth_ > 0 ? fixedWidth_ : region.width * defScale_);
    Image::height(fixedHeight_ > 0 ? fixedHeight_ : region.height * defScale_);

    // The clip's position is the middle of the uncropped picture, from which the corner is measured.
    const ActionData::Point& corner = shown_->pointVo[first_ + Currframe];
    double left = flipped_ ? -corner.x - region.width : corner.x;
    offsetX(-left / region.width);
    offsetY(-corner.y / region.height);
}

void MovieClip2D::update2() {
    bool isFrameOver = CacheTimer::time - lastTimer_ > frameSpeed;
    if (!count_ || !isFrameOver) return;
    lastTimer_ = CacheTimer::time;
    if (!isPlaying) return;
    ++Currframe;
    ended_ = Currframe >= framenum();
    if (ended_) Currframe = 0;
    bool isPlayedOnce = frameloop;
    if (!ended_ || !isPlayedOnce) return play();
    isPlaying = false;      // the last frame stays visible
    Callback over = over_;  // a copy, because the callback may set another one
    over();
}

void MovieClip2D::addedToStage() {
    if (frameloop) isPlaying = true;
    doFrameLoop(1, &MovieClip2D::update2);
}

void MovieClip2D::removedFromStage() { clearTimer(&MovieClip2D::update2); }
