#include "engine/sprites/MovieClip3D.h"

#include "base/clock.h"
#include "engine/core/Engine3D.h"
#include "engine/core/TextureIO.h"

MovieClip3D::MovieClip3D(bool shadow, double scaleY) : Image3D(0, 0, 1, scaleY) { this->shadow = shadow; }

void MovieClip3D::setAnimation(int frames, const std::string& key) {
    constexpr int usualFrames = 8;
    keyName = key;
    hasFrames_ = frames > 0;
    frameLen = hasFrames_ ? frames : usualFrames;
    Currframe = 0;
    isend_ = false;
    isPlaying = false;
    lastTimer = 0;
}

void MovieClip3D::gotoAndPlay(int frame) {
    if (frame == Currframe) return;
    bool exists = frame < frameLen;
    Currframe = exists ? frame : 0;
    play();
}

void MovieClip3D::play() {
    if (isdispose) return;
    isPlaying = true;
    if (!hasFrames_) return loadBase();  // lastTimer stays as it is, so that the next update() calls play() again
    bool isSheetLoaded = Engine3D::io && Engine3D::io->texture(keyName);
    if (isSheetLoaded) loadImage(keyName);
    else loadBase();
    lastTimer = CacheTimer::time;
}

void MovieClip3D::update(double milliseconds) {
    bool isTimeForNext = milliseconds - lastTimer > frameSpeed;
    if (!isPlaying || isdispose || !isTimeForNext) return;
    ++Currframe;
    isend_ = Currframe >= frameLen;
    if (isend_) Currframe = 0;
    bool hasToStop = isend_ && frameloop;  // despite its name, `frameloop` means that the clip plays only once
    if (hasToStop) {
        stop();
        loopfun();
    } else {
        play();  // shows the new frame
    }
}
