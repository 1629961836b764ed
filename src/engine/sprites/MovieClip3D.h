#pragma once
#include "engine/sprites/Image3D.h"

// A sprite that steps through the frames of a sheet. Which part of the sheet a frame shows is up to derived classes.
class MovieClip3D : public Image3D {
public:
    explicit MovieClip3D(bool shadow = false, double scaleY = 1);

    // So many frames of a sheet. The clip stands at the first one until it is played.
    void setAnimation(int frames, const std::string& keyName);
    // Does nothing when it is at that frame already.
    virtual void gotoAndPlay(int frame);
    // Shows the current frame. The next one follows after `frameSpeed`.
    virtual void play();
    virtual void loadBase() { loadImage(""); }
    void stop() { isPlaying = false; }
    void update(double milliseconds) override;
    bool isEndframe() const { return isend_; }  // it has begun anew with this frame

    // Kept exactly, for what fades in small steps.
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

    int frameSpeed = 100;    // milliseconds a frame
    bool frameloop = false;  // ends after the last frame, and calls
    Callback loopfun;
    int Currframe = 0, frameLen = 8;
    bool isPlaying = false;
    bool isdispose = false;  // out of use for now: nothing moves it

protected:
    std::string keyName;
    double lastTimer = 0;

private:
    bool hasFrames_ = false;
    bool isend_ = false;
    double exact_[4] = {1, 1, 1, 1};
};
