/*
 * Turns a point of the map into a view and moves the ground, four engine layers and the overlays
 * there. `adjust` sets the goal, and `update` brings a gliding view closer in each frame. Both go
 * through `show`, which alone changes `view_`; a shake shifts just the ground around it.
 */
#include "world/map/MapMove.h"

#include "engine/core/Engine3D.h"
#include "script/session.h"
#include "velm/StageObj.h"
#include "world/map/MapData.h"
#include "world/map/MapLayer.h"
#include "world/map/MapUtil.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

constexpr int MAP_MOVE_STEP = 20;               // frames for which the view glides
constexpr int shakeTime = 24, shakeTicks = 21;  // milliseconds of a tick, and their number
constexpr int shakeHeight = 40;                 // pixels

}  // namespace

MapMove::MapMove(BasicEngine3D& engine, MapLayer& ground) : engine_(engine), ground_(ground) {
    doFrameLoop(1, &MapMove::update);
}

void MapMove::adjust(MapPoint point, bool buffer) {
    const Grid& grid = session<MapData>().grid();
    MapPoint size(grid.width, grid.height), screen(StageObj::mobileWidth, StageObj::mobileHeight);
    point_ = point;
    screenChange_ = StageObj::SCALEV;
    // Starts from the view that is on the screen now, so a new goal in the middle of a glide
    // causes no jump.
    from_ = view_;
    to_ = MapUtil::GetMapOffPoint(size, point, screen);
    glideFrame_ = buffer ? 1 : 0;
    if (!buffer) show(to_);
}

void MapMove::update() {
    if (screenChange_ != StageObj::SCALEV) adjust(point_);  // the window has another size now
    if (!glideFrame_) return;
    double progress = static_cast<double>(glideFrame_) / MAP_MOVE_STEP;
    // Frame 20 is still shown with progress 20 / 20, exactly at `to_`; then 0 ends the glide.
    glideFrame_ = glideFrame_ < MAP_MOVE_STEP ? glideFrame_ + 1 : 0;
    show({std::trunc(from_.x + (to_.x - from_.x) * progress), std::trunc(from_.y + (to_.y - from_.y) * progress)});
}

void MapMove::show(MapPoint view) {
    view_ = view;
    ground_.setViewCenter(view);
    for (Layer* layer : {&engine_.eff3d0, &engine_.root3d, &engine_.eff3d, &engine_.top3d}) {
        layer->x(view.x);
        layer->y(view.y);
    }
    for (const auto& overlay : overlays_) {
        overlay->x(view.x);
        overlay->y(view.y);
    }
}

void MapMove::lay(const std::shared_ptr<Node3D>& overlay) {
    // Without this the node would be out of place until the next `show`.
    overlay->x(view_.x);
    overlay->y(view_.y);
    overlays_.push_back(overlay);
}

void MapMove::MapDou() {
    if (!FuzhuDatacontrol::isShown(FuzhuDatacontrol::shaking) || shakeTick_) return;
    doLoop(shakeTime, &MapMove::shake);
}

// Moves the ground down for two ticks and back for two ticks. The things on it don't move.
void MapMove::shake() {
    // Ticks 2 and 3 are down, 4 and 5 back. The last tick, 20, gives 20 / 2 % 2 = 0, so the ground
    // ends in its place.
    bool isDown = shakeTick_ / 2 % 2 == 1;
    ground_.setViewCenter({view_.x, view_.y + (isDown ? shakeHeight : 0)});
    ++shakeTick_;
    if (shakeTick_ < shakeTicks) return;
    shakeTick_ = 0;
    clearTimer(&MapMove::shake);
}
