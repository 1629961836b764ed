#include "world/map/MapMove.h"

#include "engine/core/Engine3D.h"
#include "script/session.h"
#include "velm/StageObj.h"
#include "world/map/MapData.h"
#include "world/map/MapLayer.h"
#include "world/map/MapUtil.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

constexpr int MAP_MOVE_STEP = 20;
constexpr int shakeTime = 24, shakeTicks = 21, shakeHeight = 40;

}  // namespace

MapMove::MapMove(BasicEngine3D& engine, MapLayer& ground) : engine_(engine), ground_(ground) {
    doFrameLoop(1, &MapMove::update);
}

void MapMove::adjust(MapPoint point, bool buffer) {
    const Grid& grid = session<MapData>().grid();
    MapPoint size(grid.width, grid.height), screen(StageObj::mobileWidth, StageObj::mobileHeight);
    point_ = point;
    stage_ = StageObj::SCALEV;
    from_ = view_;
    to_ = MapUtil::GetMapOffPoint(size, point, screen);
    step_ = buffer;
    if (!buffer) show(to_);
}

void MapMove::update() {
    if (stage_ != StageObj::SCALEV) adjust(point_);
    if (!step_) return;
    double part = static_cast<double>(step_) / MAP_MOVE_STEP;
    step_ = step_ < MAP_MOVE_STEP ? step_ + 1 : 0;
    show({std::trunc(from_.x + (to_.x - from_.x) * part), std::trunc(from_.y + (to_.y - from_.y) * part)});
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
    overlay->x(view_.x);
    overlay->y(view_.y);
    overlays_.push_back(overlay);
}

void MapMove::MapDou() {
    if (!FuzhuDatacontrol::isShown(FuzhuDatacontrol::shaking) || tick_) return;
    doLoop(shakeTime, &MapMove::shake);
}

// Down and up again, two ticks each; the things stay where they are.
void MapMove::shake() {
    ground_.setViewCenter({view_.x, view_.y + tick_ / 2 % 2 * shakeHeight});
    if (++tick_ < shakeTicks) return;
    tick_ = 0;
    clearTimer(&MapMove::shake);
}
