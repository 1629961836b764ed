#include "base/number.h"
#include "features/goals/bar/events.h"
#include "features/goals/bar/ZuoshangControl.h"
#include "gamedata/UserData.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "session/hud/events.h"
#include "velm/DialogManager.h"
#include "world/entities/events.h"
#include "zuoshang_lingquUI.h"
#include "zuoshang_tishiUI.h"

namespace {

constexpr int32_t leastLevel = 2;
constexpr int takesItself = 5000;

void showPicture(Image& picture, const Value& goal) {
    std::string key = std::to_string(goal.i("goal_id"));
    if (goal.s("open").empty() && goal.i("career")) key += "_" + std::to_string(myself().faction);
    picture.skin("png.zuoshangtips." + key);
}

// What a goal brings. Once it is reached, one takes it here.
struct ZuoShangAwardView : zuoshang_lingquUI {
    Value goal;

    ZuoShangAwardView() {
        closeOther = false;
        click(btn_lingqu, &ZuoShangAwardView::take);
    }
    void upData(const Value& row) {
        goal = row;
        showPicture(img_item, goal);
        text.text(goal.s("desc"));
        bool isReached = reachLvl(goal.i("level"));
        btn_lingqu.disabled(!isReached);
        if (isReached) doOnce(takesItself, &ZuoShangAwardView::take);
    }
    void take() {
        close({});
        auto panel = split(goal.s("open"), ',');
        if (panel.size() == 2)
            UIopenManager::Open({std::string(panel[0]), toInt(toNumber(panel[1])), MenuParams::OPEN});
        else SendEvent(Events::sendzuoshangdata, goal.i("goal_id"));
    }
    void close(const std::string& type = {}) override {
        clearTimer(&ZuoShangAwardView::take);
        zuoshang_lingquUI::close(type);
    }
};

// The next goal, beside the portrait.
class MobileZuoShangTiShi3DView : public zuoshang_tishiUI {
public:
    MobileZuoShangTiShi3DView() {
        uirect = Rectangle{0, 0, width(), height()};
        img_bg.mouseEnabled = false;
        clickHandler(then(&MobileZuoShangTiShi3DView::open));
        addEvent(Events::updateZuoShangTiShi, &MobileZuoShangTiShi3DView::updata);
        addEvent(Events::playerlvlup, &MobileZuoShangTiShi3DView::upLevel);
        updata();
    }

private:
    void updata() {
        goal_ = session<ZuoshangControl>().next();
        bool on = !goal_.isNull() && myself().lvl >= leastLevel;
        for (const auto& part : children()) part->visible(on);
        mouseEnabled = on;
        if (!on) return;
        showPicture(img_bg, goal_);
        lable_text.label(goal_.s("name"));
        lable_text.visible(!goal_.s("name").empty());
        labei4.text(goal_.s("level_str"));
    }
    // Whoever reaches a goal is told at once.
    void upLevel() {
        updata();
        if (!goal_.isNull() && reachLvl(goal_.i("level"))) open();
    }
    void open() {
        dialog_->upData(goal_);
        dialog_->show();
    }

    Value goal_;
    std::shared_ptr<ZuoShangAwardView> dialog_ = make<ZuoShangAwardView>();
};

const Registered<MobileZuoShangTiShi3DView> bar;

}  // namespace
