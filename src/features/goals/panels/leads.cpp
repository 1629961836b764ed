// Activities that go on elsewhere: what they bring, and the way there.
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

// Bosses for all, at some hours of the day.
template <int32_t activityId, int32_t arena, int32_t station> struct BrawlPage : LeadPage {
    using LeadPage::LeadPage;

    static bool isOn() {
        const Value& window = table("scene")[arena]["open_time"][0];
        int32_t lastDay = table("activity_info")[activityId].i("time_end");
        return session<XinHuoDongGanS>().ActivityHave(activityId) && (!lastDay || DateUtil::openday() < lastDay) &&
               DateUtil::isOpenActivity(window.i("start"), window.i("end"));
    }
    void go() override {
        if (!isOn()) return AlertCode(Texts::notBegun);
        Prompts::chuansong(station, 0);
    }
};
struct XinZhuangBeiView : BrawlPage<XinHuoDongGanS::kfJidou, MAP_JIDOUBOSS, 461> {
    XinZhuangBeiView() : BrawlPage("neiguan", "minotaur") {}
    // For whom it is.
    void redraw() override {
        LeadPage::redraw();
        timeLabel.text(activityTime(hid_, true));
        auto rows = session<XinHuoDongGanS>().getOtherHDArr(hid_);
        if (!rows.empty())
            nameLabel.text(nameLabel.text() + " " + zhuanHuan(rows[0].row.i("special_condition")) + "以上");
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
    void go() override { Prompts::exeStr("击杀(10120,500910009,0,0)"); }
};
const ActivityKind<XinYiShouLaiXiView> beasts(67);

}  // namespace
