#pragma once
#include "velm/Image.h"

// A picture that holds a grid of frames and shows one of them, or one after the other.
class UIClip : public Image {
public:
    UIClip();

    // Counts on while it plays; the frame shown is the rest by the number of frames.
    int index() const { return index_; }
    void index(int frame);
    int clipX() const { return clipX_; }  // columns
    int clipY() const { return clipY_; }  // rows
    void clipX(int columns) {
        clipX_ = columns;
        showFrame();
    }
    void clipY(int rows) {
        clipY_ = rows;
        showFrame();
    }
    int totalFrame() const { return clipX_ * clipY_; }
    int interval() const { return interval_; }  // milliseconds a frame
    void interval(int milliseconds);

    bool isPlaying() const { return playing_; }
    bool autoPlay() const { return autoPlay_; }  // whenever it is on the stage
    void autoPlay(bool on);
    bool autoStopAtRemoved() const { return autoStopAtRemoved_; }
    void autoStopAtRemoved(bool on) { autoStopAtRemoved_ = on; }
    void play();  // from its first frame
    void stop();
    void gotoAndStop(int frame) {
        stop();
        index(frame);
    }
    void gotoAndPlay(int frame) {
        play();
        index(frame);
    }
    // Once from one frame to another; -1 stands for the first and the last.
    void playFromTo(int from, int to, Callback complete = {});

    void addedToStage() override;
    void removedFromStage() override;

private:
    void showFrame();
    void step();

    Callback complete_;
    int index_ = 0, clipX_ = 1, clipY_ = 1, interval_, end_ = -1;
    bool playing_ = false, autoPlay_ = false, autoStopAtRemoved_ = true;
};
