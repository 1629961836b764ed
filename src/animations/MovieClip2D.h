#pragma once
#include "animations/ActionData.h"
#include "velm/Image.h"

// A picture of the interface that steps through the frames of an animation. It can't be touched.
class MovieClip2D : public Image {
public:
    MovieClip2D();

    // Shows so many frames of an animation that is ready, from this one on.
    void setAnimation(std::shared_ptr<ActionData> animation, int first, int count);
    int framenum() const { return count_; }

    // Does nothing when it is at that frame already; one behind the last is the first.
    void gotoAndPlay(int frame);
    void gotoAndStop(int frame);
    // Draws the current frame.
    virtual void play();
    void stop() { isPlaying = false; }
    bool isEndframe() const { return ended_; }  // it has just begun anew

    // With a handler it plays once, stays at the last frame and calls; without one it plays on and on.
    void overhandler(Callback handler);

    // Shows nothing until it is given frames again.
    void dispose() { setAnimation(nullptr, 0, 0); }
    void removeAllChild() override { dispose(); }  // they are all that it has

    // All frames in this size, and not each in its own.
    using Image::height;
    using Image::width;
    void width(double value) override {
        fixedWidth_ = value;
        play();
    }
    void height(double value) override {
        fixedHeight_ = value;
        play();
    }

    void addedToStage() override;
    void removedFromStage() override;

    int frameSpeed = 130;  // milliseconds a frame
    int Currframe = 0;
    bool isPlaying = true;
    bool frameloop = false;  // ends after the last frame, and calls

protected:
    virtual void update2();

    double defScale_ = 1;   // of the pictures, beside the scale of the clip
    bool flipped_ = false;  // left is right

private:
    void goTo(int frame);

    std::shared_ptr<ActionData> shown_;
    int first_ = 0, count_ = 0;
    Callback over_;
    double lastTimer_ = 0, fixedWidth_ = 0, fixedHeight_ = 0;
    bool ended_ = false;
};
