#pragma once
#include "animations/ActionData.h"
#include "velm/Image.h"

// A picture in a window that plays the frames of an animation. It can't be touched.
class MovieClip2D : public Image {
public:
    MovieClip2D();

    // Sets the animation, which must be loaded, and the frames that are played: `count` frames, beginning with `first`.
    void setAnimation(std::shared_ptr<ActionData> animation, int first, int count);
    int framenum() const { return count_; }

    // Go to a frame. Beyond the last frame it is the first one. If the clip is at this frame already, it isn't drawn
    // again.
    void gotoAndPlay(int frame);
    void gotoAndStop(int frame);
    // Draws the current frame.
    virtual void play();
    void stop() { isPlaying = false; }
    bool isEndframe() const { return ended_; }  // the animation has just started again

    // Sets the callback for the end of the animation. With one the animation is played a single time and stops at the
    // last frame. Without one it is repeated.
    void overhandler(Callback handler);

    // Removes the animation. The clip is invisible until it gets another one.
    void dispose() { setAnimation(nullptr, 0, 0); }
    void removeAllChild() override { dispose(); }  // the clip has no children but its picture

    // Draw all frames in this size. Without it each frame has a size of its own.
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

    int frameSpeed = 130;  // how long a frame is shown, in milliseconds
    int Currframe = 0;
    bool isPlaying = true;
    bool frameloop = false;  // the animation is played once, see overhandler()

protected:
    // Shows the next frame when the time of the current one is over. It is called in each frame of the game.
    virtual void update2();

    double defScale_ = 1;   // the scale of the frames, by which the clip's own scale is multiplied
    bool flipped_ = false;  // the frames are mirrored

private:
    void goTo(int frame);

    std::shared_ptr<ActionData> shown_;
    int first_ = 0, count_ = 0;
    Callback over_;
    double lastTimer_ = 0, fixedWidth_ = 0, fixedHeight_ = 0;
    bool ended_ = false;
};
