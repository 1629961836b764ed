#include "engine/sprites/MovieClip3D.h"

#include "base/clock.h"
#include "engine/core/Engine3D.h"
#include "engine/core/TextureIO.h"

MovieClip3D::MovieClip3D(bool shadow, double scaleY) : Image3D(0, 0, 1, scaleY) { this->shadow = shadow; }

void MovieClip3D::setAnimation(int frames, const std::string& key) {
    keyName = key;
    hasFrames_ = frames > 0;
    frameLen = hasFrames_ ? frames : 8;
    Currframe = 0;
    isend_ = isPlaying = false;
    lastTimer = 0;
}

void MovieClip3D::gotoAndPlay(int frame) {
    if (frame == Currframe) return;
    Currframe = frame < frameLen ? frame : 0;
    play();
}

void MovieClip3D::play() {
    if (isdispose) return;
    isPlaying = true;
    if (!hasFrames_) return loadBase();  // lastTimer stays as it is, so that the next update() calls play() again
    if (Engine3D::io && Engine3D::io->texture(keyName)) loadImage(keyName);
    else loadBase();
    lastTimer = CacheTimer::time;
}

void MovieClip3D::update(double milliseconds) {
    bool isTimeForNext = milliseconds - lastTimer > frameSpeed;
    if (!isPlaying || isdispose || !isTimeForNext) return;
    ++Currframe;
    isend_ = Currframe >= frameLen;
    if (isend_) Currframe = 0;
    if (!isend_ || !frameloop) return play();
    stop();
    loopfun();
}
