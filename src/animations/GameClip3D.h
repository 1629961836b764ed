#pragma once
#include "animations/ActionData.h"
#include "engine/sprites/MovieClip3D.h"

// An animated model or effect in the game world. It plays one action, and looks into one of eight directions. The
// model's feet stand at the position of the clip.
class GameClip3D : public MovieClip3D {
public:
    // An effect has no direction.
    explicit GameClip3D(bool shadow = false, bool isEffect = false) : MovieClip3D(shadow), isEffect_(isEffect) {}

    // Sets the model. Without an id nothing is shown. While the model is loaded, the plain body for `loadBaseType`
    // appears.
    void setSourcedata(const std::string& category, const std::string& id, bool load = false);
    const std::string& cid() const { return id_; }
    // Starts an action, which is repeated. With `once` it is played a single time and stops at the last frame. `over`
    // is called then, or after two seconds if the action isn't finished by that time. A `frameTime` other than 0
    // replaces the usual time of a frame, also for later actions.
    void SetAction(int action, bool once = false, Callback over = {}, int frameTime = 0);
    int action() const { return action_; }
    // Turns the model. The action goes on with the same frame.
    void setDir(int direction);
    int dir() const { return dir_; }
    void load();

    // Adds a clip that always shows the same frame as this one, such as the weapon or the wings of a model.
    void pushNode(GameClip3D& follower);

    void setFarmeSpeed(int milliseconds) { speed_ = milliseconds; }  // the time of a frame; 0: the usual one
    void setStopGary(bool on);                                       // makes the model grey and stops its animation

    using MovieClip3D::scaleX;
    using MovieClip3D::scaleY;
    void scaleX(double value) override { scaleX_ = value; }
    void scaleY(double value) override { scaleY_ = value; }

    void play() override;
    void update(double milliseconds) override;

    int loadBaseType = 0;           // 1: the plain body of a man, 2: that of a woman, 0: none
    ActionData::Point centerPoint;  // an offset at which the frames are drawn

private:
    void checkComplete();
    void show(std::shared_ptr<ActionData> data);
    void draw();
    void showFrame();
    void end();
    void finish();
    int frameTime() const;
    std::string modelName() const;

    const bool isEffect_;
    std::string category_, id_;
    bool isBig_ = false;                 // each direction is stored in a file of its own
    std::shared_ptr<ActionData> data_;   // the requested animation, which may not be loaded yet
    std::shared_ptr<ActionData> shown_;  // the animation that is drawn
    ActionData::Slice slice_;            // the frames of shown_ for the current direction
    int action_ = 0, dir_ = isEffect_ ? 1 : 5, speed_ = 0;
    double scaleX_ = 1, scaleY_ = 1;
    Callback over_;
    std::vector<std::weak_ptr<Node3D>> followers_;
    std::weak_ptr<Node3D> target_;  // the clip to which this one was added by pushNode()
};
