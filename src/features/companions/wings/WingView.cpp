#include "features/companions/tiers/TierView.h"
#include "features/companions/tiers/wingSkill.h"
#include "features/companions/wings/messages.h"
#include "gamedata/DragVO.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/XinHuoDongGanS.h"
#include "net/BaseControl.h"
#include "net/ScriptRows.h"
#include "screens/hooks.h"
#include "screens/panels/events.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/NewbieControl.h"
#include "script/Offer.h"

namespace {

// He wears the new ones, whoever has asked for them.
struct WingControl : BaseControl {
    WingControl() {
        reply(raiseWings, [](const WingTrained& now) { session<ItemDataManager>().addEquByCid(now.id); });
    }
};

class WingView : public TierView {
public:
    WingView()
        : TierView(Tiers::wings, {"翅膀", "chibang", "你的第一双翅膀就要展开了", 18042, 10208, false, "chibang",
                                  "zhenbao_jinjiechenggong"}) {
        showIf(false, btn_shangxia, zidongshangma);
        for (Image* skill : artifacts_) click(*skill, [skill] { open(*skill); });
        redrawOn(Events::return_xinhuodonglist, &WingView::redraw);
        server_.reply(askWings, [this](int32_t lucky) { luckyIs(lucky); });
        server_.reply(raiseWings, [this](const WingTrained& now) { trained(now.lucky, now.isMore > 0); });
        server_.refused(raiseWings, [this] { refused(); });
        server_.unknown(raiseWings, [this] { lost(); });
    }

private:
    void ask() override {
        constexpr int patience = 8000;
        server_.con.Send(askWings);
        const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
        if (task && task->tState < TaskTrackItemVO::DELIVER && task->isSuperTask("chibang_caozuo"))
            trains_.in(patience);
    }
    void guide() override {
        bool isWorn = tiers_.tier() > 0;
        session<NewbieControl>().show("chibang", isWorn ? static_cast<UIBase3D&>(btn_peiyan) : but_jihuo, isWorn);
    }
    Order training() const override {
        return [] {
            session<WingControl>().con.Send(raiseWings);
            session<NewbieControl>().removeFormlast("chibang");
        };
    }
    void showMore() override {
        bool has = tiers_.tier() > 0;
        showWingSkill(has ? tiers_.own() : tiers_.ids()[0], lab_skill, lab_skill2, has);
        showIf(has, lenxue_1, lab_lenxue, shiwei_1, lab_shiwei);
        for (Image* skill : artifacts_) skill->gray(!isActivated(*skill));
    }
    // Two skills come with artifacts, which make heroes and wings stronger alike.
    static bool isActivated(const Image& skill) {
        const auto& activities = session<XinHuoDongGanS>();
        for (const auto& [row, index] : activities.getOtherHDArr(XinHuoDongGanS::shenqiZuLing2Id))
            if (row.s("get_condition1") == skill.name)
                return activities.stateOf(XinHuoDongGanS::shenqiZuLing2Id, index) >= XinHuoDong::Taken;
        return false;
    }
    static void open(const Image& skill) {
        int32_t id = Value(skill.name).i();
        if (!isActivated(skill)) return UIopenManager::Open({"shengqijihuo", id, MenuParams::OPEN});
        auto known = std::make_shared<SkillVO>(id);
        known->lvl = 1;
        Hooks::showTips(known, false, "hero");
    }

    const std::array<Image*, 2> artifacts_{&lenxue_1, &shiwei_1};
    BaseControl server_;
};

const RedDot wingsWait("chibang", 0, [] { return Tiers::wings.canTrain() || Tiers::wings.canBegin(); });
const Registered<WingView> chibang("chibang");
const Controller<WingControl> wingControl;

// For scripts.
const ScriptCommand blessingEvent("wingLucky_data", askWings);
const ScriptCommand trainEvent("wing_guard", raiseWings);
const OfferAs training[] = {
    {"WingControl.sendWingLuckyData", [] { session<WingControl>().con.Send(askWings); }},
    {"WingControl.sendWingRaise", [] { session<WingControl>().con.Send(raiseWings); }},
};
const ScriptNews<> wingsTrained("updataWingTishi", {raiseWings}), wingsKnown("upchibanglvl", {askWings});

}  // namespace
