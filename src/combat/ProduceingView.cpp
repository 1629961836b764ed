#include "combat/ProduceingView.h"

#include "combat/Gathering.h"
#include "gamedata/Scenes.h"
#include "screens/panels/UIopenManager.h"
#include "velm/App.h"
#include "velm/StageObj.h"
#include "world/map/MapUtil.h"

namespace {

constexpr double belowMiddle = 100;

}  // namespace

void ProduceingView::show(Kind kind) {
    type_ = kind;
    upDate(0);
    setPosition((StageObj::startWidth - width()) / 2, (StageObj::startHeight - height()) / 2 + belowMiddle);
    App::getBottom().addChild(*this);
    if (MapUtil::here() == MAP_WAKUANG) UIopenManager::Open({.type = MenuParams::WAKUANG, .action = MenuParams::OPEN});
}

void ProduceingView::close() {
    if (!isShown()) return;
    removeSelf();
    if (type_ == Node) session<Gathering>().stop();
    for (const char* panel : {MenuParams::VIPWAKUANG, MenuParams::WAKUANG})
        if (UIopenManager::isOpen(panel)) UIopenManager::closeDialog(panel);
}
