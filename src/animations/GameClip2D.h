#pragma once
#include "animations/MovieClip2D.h"

// An animated model or effect in a window. It is invisible until its frames are loaded.
class GameClip2D : public MovieClip2D {
public:
    // Sets the model. With `load` its animation is loaded at once, otherwise by load() or setAction().
    void setSourcedata(const std::string& category, const std::string& id, bool load = false);
    void setAction(int action, bool load = true);
    // Sets the AnConst::Direction into which the model looks after the next load(). With 0 all frames of the file are
    // played.
    void setDir(int direction) { dir_ = direction; }
    void load();

    // Adds a clip that always shows the same frame as this one, such as the weapon or the wings of a model.
    void AddClip(GameClip2D& follower);

    void play() override;
    void addedToStage() override;

protected:
    void update2() override;

private:
    void checkComplete();
    bool isReady() const { return data_ && data_->ready(); }

    std::string category_, id_;
    std::shared_ptr<ActionData> data_;
    std::vector<std::weak_ptr<Node3D>> followers_;
    std::weak_ptr<Node3D> target_;  // the clip to which this one was added by AddClip()
    int action_ = 0, dir_ = 0;
};
