#include "animations/GameClip2D.h"
#include "gamedata/modelOf.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "npc_zhuanzhiUI.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/TabPane.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/player/Player.h"

namespace {

// A character may learn the other two classes beside his own, each with clothes of its own.
struct NpcZhuanZhiView : npc_zhuanzhiUI {
    static constexpr int loopFrom = 10;  // the first frames are a greeting

    GameClip2D& model = add<GameClip2D>();
    TabPane& tabs = add<TabPane>(then(&NpcZhuanZhiView::showClass), false);

    NpcZhuanZhiView() {
        model.setPosition(543, 446);
        model.frameSpeed = 70;
        model.overhandler(then([this] { model.gotoAndPlay(loopFrom); }));
        tabs.addBtnArr({&btn_z, &btn_f, &btn_d});
        zzkq.fillIn(zhuanHuan(SystemOpen::OpenLvls("zhuanzhi", 0)));
        zzkq1.fillIn(zhuanHuan(SystemOpen::OpenLvls("zhuanzhi", 1)));
        click(but_ck, &NpcZhuanZhiView::confirm);
    }
    static bool isOwned(int32_t job) { return has(session<UserData>().funArr, job); }

    void opened() override {
        int wanted = 0;
        for (int i = 0; i < 3; ++i) {
            tabs.getBut(i)->disabled(isOwned(i + 1));
            jiesuo[i]->visible(isOwned(i + 1));
            if (!isOwned(i + 1)) wanted = i;
        }
        tabs.setindex(wanted, true);
    }
    void showClass(int tab) {
        model.setSourcedata("neiguan", modelOf(tab + 1, myself().gender), true);
        model.gotoAndPlay(0);
    }
    void confirm() {
        int32_t wanted = tabs.index() + 1;
        if (isOwned(wanted)) return AlertCode(215373);
        if (!SystemOpen::PageOpen("zhuanzhi", static_cast<int>(session<UserData>().funArr.size()) - 1, Aloud)) return;
        if (!MapUtil::issafety(avatar().pathPosition)) return AlertCode(-2401);
        auto learning = [](int32_t wanted) -> Asking {
            return {language(215377, MoreUtil::jobName(wanted)), {Events::playerzhuanzhi, wanted}};
        };
        MyAlert({learning, wanted});
    }
};

const Registered<NpcZhuanZhiView> zhuanzhi("zhuanzhi");
const NpcService teacher(430, [](int32_t) {
    constexpr int32_t allClassesText = 215376;
    constexpr size_t all = 3;
    if (session<UserData>().funArr.size() >= all) AlertCode(allClassesText);
    else UIopenManager::Open({"zhuanzhi"});
});

}  // namespace
