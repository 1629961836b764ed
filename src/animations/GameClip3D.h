#pragma once
#include "animations/ActionData.h"
#include "engine/sprites/MovieClip3D.h"

// A model or an effect in the world: one of its actions, seen from one of eight sides. Its foot point lies on its
// place.
class GameClip3D : public MovieClip3D {
public:
    // An effect looks the same from all sides.
    explicit GameClip3D(bool shadow = false, bool isEffect = false) : MovieClip3D(shadow), isEffect_(isEffect) {}

    // What it shows; nothing without an id. Until the files are there, a player's body is that of `loadBaseType`.
    void setSourcedata(const std::string& category, const std::string& id, bool load = false);
    const std::string& cid() const { return id_; }
    // On and on, or once: then it stays at the last frame and calls, after two seconds at the latest. A time a frame
    // other than 0 replaces the usual one for good.
    void SetAction(int action, bool once = false, Callback over = {}, int frameTime = 0);
    int action() const { return action_; }
    // The action goes on where it is.
    void setDir(int direction);
    int dir() const { return dir_; }
    void load();

    // A weapon or wings: it shows the frame that this clip shows.
    void pushNode(GameClip3D& follower);

    void setFarmeSpeed(int milliseconds) { speed_ = milliseconds; }  // 0 is the usual one
    void setStopGary(bool on);                                       // grey, and without moving

    using MovieClip3D::scaleX;
    using MovieClip3D::scaleY;
    void scaleX(double value) override { scaleX_ = value; }
    void scaleY(double value) override { scaleY_ = value; }

    void play() override;
    void update(double milliseconds) override;

    int loadBaseType = 0;  // 1 a man, 2 a woman
    ActionData::Point centerPoint;

private:
    void checkComplete();
    void show(std::shared_ptr<ActionData> data);
    void draw();
    void showFrame();
    void end();
    void finish();
    int frameTime() const;

    const bool isEffect_;
    std::string category_, id_;
    bool isBig_ = false;                        // each direction is a model of its own
    std::shared_ptr<ActionData> data_, shown_;  // what it shall show, and what it shows meanwhile
    ActionData::Slice slice_;
    int action_ = 0, dir_ = isEffect_ ? 1 : 5, speed_ = 0;
    double scaleX_ = 1, scaleY_ = 1;
    Callback over_;
    std::vector<std::weak_ptr<Node3D>> followers_;
    std::weak_ptr<Node3D> target_;  // the clip that this one follows
};
