// The pages of activities that take place in a scene of the world. Each page shows the rewards, and has a button that
// leads the player to the scene.
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Prompts.h"
#include "gamedata/Scenes.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/ActivityTime.h"
#include "screens/panels/LeadPage.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "script/session.h"

namespace {

struct XinZhuZaiView : LeadPage {
    XinZhuZaiView() : LeadPage("effect", "greatsword") {}
    void go() override { UIopenManager::Open({"wangchengzhengba", 0, MenuParams::OPEN}); }
};
const ActivityKind<XinZhuZaiView> city(5);

// The page of a battle against bosses for all players, at some hours of the day.
template <int32_t activityId, int32_t arena, int32_t station> struct BrawlPage : LeadPage {
    using LeadPage::LeadPage;

    // Whether the battle is on now.
    static bool isOn() {
        const Value& hours = table("scene")[arena]["open_time"][0];
        int32_t endDay = table("activity_info")[activityId].i("time_end");  // 0 if it never ends
        bool isRunning = session<XinHuoDongGanS>().ActivityHave(activityId);
        bool isOver = endDay && DateUtil::openday() >= endDay;
        return isRunning && !isOver && DateUtil::isOpenActivity(hours.i("start"), hours.i("end"));
    }
    void go() override {
        if (!isOn()) return AlertCode(Texts::notBegun);
        Prompts::chuansong(station, 0);
    }
};
struct XinZhuangBeiView : BrawlPage<XinHuoDongGanS::kfJidou, MAP_JIDOUBOSS, 461> {
    XinZhuangBeiView() : BrawlPage("neiguan", "minotaur") {}
    // Adds to the name which rebirth level a player needs.
    void redraw() override {
        LeadPage::redraw();
        timeLabel.text(activityTime(hid_, true));
        auto rows = session<XinHuoDongGanS>().getOtherHDArr(hid_);
        if (rows.empty()) return;
        std::string neededLevel = zhuanHuan(rows[0].row.i("special_condition"));
        nameLabel.text(nameLabel.text() + " " + neededLevel + "以上");
    }
};
struct XinHeFuJiDouView : BrawlPage<XinHuoDongGanS::hfJidou, MAP_HFJIDOU, 462> {
    XinHeFuJiDouView() : BrawlPage("neiguan", "skeleton_knight_boss") {}
};
const ActivityKind<XinZhuangBeiView> xinZhuangBeiView(24);
const ActivityKind<XinHeFuJiDouView> xinHeFuJiDouView(25);
const ActivityRule dots[] = {ActivityRule(XinHuoDongGanS::kfJidou, XinZhuangBeiView::isOn),
                             ActivityRule(XinHuoDongGanS::hfJidou, XinHeFuJiDouView::isOn)};

struct XinYiShouLaiXiView : LeadPage {
    XinYiShouLaiXiView() : LeadPage("neiguan", "wyvern_fire") {}
    // The numbers are the scene and the monster to which the player is led.
    void go() override { Prompts::exeStr("击杀(10120,500910009,0,0)"); }
};
const ActivityKind<XinYiShouLaiXiView> beasts(67);

}  // namespace
