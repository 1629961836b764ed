#include "features/companions/tiers/TierView.h"
#include "features/companions/tiers/wingSkill.h"
#include "features/companions/wings/events.h"
#include "features/companions/wings/messages.h"
#include "gamedata/ItemDataManager.h"
#include "net/BaseControl.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/rules.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/NewbieControl.h"

namespace {

class WingView : public TierView {
public:
    WingView() : TierView(Tiers::wings, {"翅 膀", "chibang", "你的第一双翅膀就要展开了"}), control_(*this) {
        showIf(false, btn_shangxia, zidongshangma);
        model_.scale(.85), model_.y(view_model.y() + 30);
    }

private:
    struct Control : BaseControl {
        explicit Control(WingView& view) {
            request(Events::wingLucky_data, 101112);
            request(Events::wing_guard, 101113);
            reply(501112, [view = &view](int32_t lucky) {
                view->luckyIs(lucky);
                SendEvent(Events::upchibanglvl);
            });
            addEvent(Events::s_tequansuccess, [] { SendEvent(Events::wingLucky_data); });
            reply(501113, [view = &view](const WingTrained& now) {
                session<ItemDataManager>().addEquByCid(now.id);
                view->trained(now.lucky, now.isMore > 0);
            });
            refused<Silent>(501113, [view = &view](int32_t) { view->failed(); });
        }
    };

    void ask() override {
        SendEvent(Events::wingLucky_data);
        bool isWorn = tiers_.tier() > 0;
        session<NewbieControl>().show("chibang", isWorn ? static_cast<UIBase3D&>(btn_peiyan) : but_jihuo, isWorn);
        const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
        if (task && task->tState < TaskTrackItemVO::DELIVER && task->isSuperTask("chibang_caozuo")) stepSoon();
    }
    void train() override {
        SendEvent(Events::wing_guard);
        session<NewbieControl>().removeFormlast("chibang");
    }
    void showMore() override {
        showWingSkill(tiers_.ids()[static_cast<size_t>(page_) - 1], lab_skill, lab_skill2, skill_);
    }

    const std::string skill_ = lab_skill.text();
    Control control_;
};

const RedDot waits(MenuParams::Wing, 0, [] { return Tiers::wings.canTrain() || Tiers::wings.canBegin(); });
const Registered<WingView> chibang(MenuParams::Wing);

}  // namespace
