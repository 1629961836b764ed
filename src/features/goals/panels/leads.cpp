// Activities that go on elsewhere: what they bring, and the way there.
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Prompts.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/LeadPage.h"
#include "screens/panels/UIopenManager.h"

namespace {

struct XinZhuZaiView : LeadPage {
    XinZhuZaiView() : LeadPage("effect", "greatsword") {}
    void go() override { UIopenManager::Open({"wangchengzhengba", 0, MenuParams::OPEN}); }
};
const Registered<XinZhuZaiView> city;

// Bosses for all, at some hours of the day.
struct XinZhuangBeiView : LeadPage {
    XinZhuangBeiView() : LeadPage("neiguan", "minotaur") {}
    void go() override {
        constexpr int32_t scene = 11900, station = 461, closed = -1221;
        const Value& window = table("scene")[scene]["open_time"][0];
        if (!activity() || !DateUtil::isOpenActivity(window.i("start"), window.i("end"))) return AlertCode(closed);
        Prompts::chuansong(station, 0);
        UIopenManager::closeDialog(MenuParams::FuLi);
    }
};
const Registered<XinZhuangBeiView> brawl;

struct XinHeFuJiDouView : LeadPage {
    XinHeFuJiDouView() : LeadPage("neiguan", "skeleton_knight_boss") {}
    void go() override {
        constexpr int32_t station = 462;
        Prompts::chuansong(station, 0);
    }
};
const Registered<XinHeFuJiDouView> mergeBrawl;

struct XinYiShouLaiXiView : LeadPage {
    XinYiShouLaiXiView() : LeadPage("neiguan", "wyvern_fire") {}
    void go() override { Prompts::exeStr("击杀(10200,500910009,0,0)"); }
};
const Registered<XinYiShouLaiXiView> beasts;

}  // namespace
