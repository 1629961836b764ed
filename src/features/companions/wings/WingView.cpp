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

// Puts the trained wings on the player, also when a script has trained them.
struct WingControl : BaseControl {
    WingControl() {
        reply(raiseWings, [](const WingTrained& result) { session<ItemDataManager>().addEquByCid(result.id); });
    }
};

// The window in which the player trains his wings (翅膀).
class WingView : public TierView {
    static constexpr int32_t tooLittleMaterial = 18042, newTierReached = 10208;

public:
    WingView()
        : TierView(Tiers::wings, {.title = "翅膀",
                                  .resource = "chibang",
                                  .noneYet = "你的第一双翅膀就要展开了",
                                  .tooLittle = tooLittleMaterial,
                                  .newTier = newTierReached,
                                  .tellsEach = false,
                                  .document = "chibang",
                                  .effect = "zhenbao_jinjiechenggong"}) {
        showIf(false, mountButton, autoMountCheckBox);
        for (Image* icon : artifactIcons_) click(*icon, [icon] { open(*icon); });
        redrawOn(Events::return_xinhuodonglist, &WingView::redraw);
        server_.reply(askWings, [this](int32_t lucky) { luckyIs(lucky); });
        server_.reply(raiseWings, [this](const WingTrained& result) { trained(result.lucky, result.isMore > 0); });
        server_.refused(raiseWings, [this] { refused(); });
        server_.unknown(raiseWings, [this] { lost(); });
    }

private:
    // If the player has the task to train his wings and doesn't touch anything, the game trains them once for him.
    void ask() override {
        constexpr int untilTrained = 8000;  // milliseconds
        server_.con.Send(askWings);
        const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
        bool isTraining = task && task->isSuperTask("chibang_caozuo");
        if (isTraining && task->tState < TaskTrackItemVO::DELIVER) trains_.in(untilTrained);
    }
    void guide() override {
        bool hasWings = tiers_.tier() > 0;
        UIBase3D& button = hasWings ? static_cast<UIBase3D&>(trainButton) : activateButton;
        session<NewbieControl>().show("chibang", button, hasWings);
    }
    Order training() const override {
        return [] {
            session<WingControl>().con.Send(raiseWings);
            session<NewbieControl>().removeFormlast("chibang");
        };
    }
    void showMore() override {
        bool hasWings = tiers_.tier() > 0;
        showWingSkill(hasWings ? tiers_.own() : tiers_.ids()[0], skillNameLabel, skillTextLabel, hasWings);
        showIf(hasWings, coldBloodIcon, coldBloodLabel, devourIcon, devourLabel);
        for (Image* icon : artifactIcons_) icon->gray(!isActivated(*icon));
    }
    // Two of the skills in this window come from artifacts, which the player gets in an activity. The name of an icon
    // is the id of its skill.
    static bool isActivated(const Image& icon) {
        constexpr int32_t activity = XinHuoDongGanS::shenqiZuLing2Id;
        const auto& activities = session<XinHuoDongGanS>();
        for (const auto& [row, index] : activities.getOtherHDArr(activity))
            if (row.s("get_condition1") == icon.name) return activities.stateOf(activity, index) >= XinHuoDong::Taken;
        return false;
    }
    // Shows the tips of the skill, or the window in which the player can get it.
    static void open(const Image& icon) {
        int32_t id = Value(icon.name).i();
        if (!isActivated(icon)) return UIopenManager::Open({"shengqijihuo", id, MenuParams::OPEN});
        auto skill = std::make_shared<SkillVO>(id);
        skill->lvl = 1;
        Hooks::showTips(skill, false, "hero");
    }

    const std::array<Image*, 2> artifactIcons_{&coldBloodIcon, &devourIcon};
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
