#pragma once
#include "animations/MovieClip2D.h"

// A model or an effect in a screen. It loads its frames by itself, and shows nothing until they are there.
class GameClip2D : public MovieClip2D {
public:
    void setSourcedata(const std::string& category, const std::string& id, bool load = false);
    void setAction(int action, bool load = true);
    // 1 to 8, clockwise from up, for what is loaded from now on; 0 plays all frames in their order.
    void setDir(int direction) { dir_ = direction; }
    void load();

    // A weapon or wings: it shows the frame that this clip shows.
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
    std::weak_ptr<Node3D> target_;  // the clip that this one follows
    int action_ = 0, dir_ = 0;
};
