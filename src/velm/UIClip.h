#pragma once
#include "velm/Image.h"

// Shows one frame of a picture that consists of a grid of frames, or plays them as an animation.
class UIClip : public Image {
public:
    UIClip();

    // The current frame. While the clip plays it counts on beyond the last frame, and the frames are repeated.
    int index() const { return index_; }
    void index(int frame);
    int clipX() const { return clipX_; }  // the number of columns in the picture
    int clipY() const { return clipY_; }  // the number of rows
    void clipX(int columns) {
        clipX_ = columns;
        showFrame();
    }
    void clipY(int rows) {
        clipY_ = rows;
        showFrame();
    }
    int totalFrame() const { return clipX_ * clipY_; }
    int interval() const { return interval_; }  // how long each frame is shown, in milliseconds
    void interval(int milliseconds);

    bool isPlaying() const { return playing_; }
    bool autoPlay() const { return autoPlay_; }  // the clip starts to play whenever it is added to the scene
    void autoPlay(bool on);
    bool autoStopAtRemoved() const { return autoStopAtRemoved_; }  // it stops when it is removed from the scene
    void autoStopAtRemoved(bool on) { autoStopAtRemoved_ = on; }
    void play();  // starts with the first frame
    void stop();
    void gotoAndStop(int frame) {
        stop();
        index(frame);
    }
    void gotoAndPlay(int frame) {
        play();
        index(frame);
    }
    // Plays once from one frame to another, and then calls `complete`. With -1 it starts at the first frame, or ends at
    // the last.
    void playFromTo(int from, int to, Callback complete = {});

    void addedToStage() override;
    void removedFromStage() override;

private:
    void showFrame();
    void step();

    Callback complete_;
    int index_ = 0, clipX_ = 1, clipY_ = 1, interval_;
    int end_ = -1;  // the frame at which playFromTo() ends; -1: the clip plays on and on
    bool playing_ = false, autoPlay_ = false, autoStopAtRemoved_ = true;
};
