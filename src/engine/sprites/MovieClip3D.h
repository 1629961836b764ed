#pragma once
#include "engine/sprites/Image3D.h"

// An animated sprite. All its frames lie on one texture, the sheet. Derived classes choose the part of the sheet that
// belongs to the present frame.
class MovieClip3D : public Image3D {
public:
    explicit MovieClip3D(bool shadow = false, double scaleY = 1);

    // Sets the number of frames and the key of the sheet's texture. The clip stands at the first frame until play().
    void setAnimation(int frames, const std::string& keyName);
    // Does nothing if the clip is at that frame already.
    virtual void gotoAndPlay(int frame);
    // Shows the present frame. The next one follows after `frameSpeed`.
    virtual void play();
    // Called instead of showing the sheet when the sheet isn't loaded.
    virtual void loadBase() { loadImage(""); }
    void stop() { isPlaying = false; }
    void update(double milliseconds) override;
    // Whether the last frame has just been passed, and the clip is at its first frame again.
    bool isEndframe() const { return isend_; }

    // The colour of a node has only 256 steps for each part. These keep the exact values, so that a clip can fade in
    // steps smaller than that.
    double a() const { return exact_[0]; }
    double r() const { return exact_[1]; }
    double g() const { return exact_[2]; }
    double b() const { return exact_[3]; }
    void a(double value) override {
        exact_[0] = value;
        Image3D::a(value);
    }
    void r(double value) override {
        exact_[1] = value;
        Image3D::r(value);
    }
    void g(double value) override {
        exact_[2] = value;
        Image3D::g(value);
    }
    void b(double value) override {
        exact_[3] = value;
        Image3D::b(value);
    }

    int frameSpeed = 100;  // milliseconds for each frame
    // If true, the clip stops after the last frame and calls `loopfun`. If false, it begins again.
    bool frameloop = false;
    Callback loopfun;
    int Currframe = 0, frameLen = 8;  // index of the present frame, and the number of frames
    bool isPlaying = false;
    bool isdispose = false;  // if true, the clip is out of use, and neither play() nor update() does anything

protected:
    std::string keyName;   // the key of the sheet's texture
    double lastTimer = 0;  // when the present frame was shown

private:
    bool hasFrames_ = false;  // whether setAnimation() was called with a number of frames
    bool isend_ = false;
    double exact_[4] = {1, 1, 1, 1};  // alpha, red, green, blue
};
