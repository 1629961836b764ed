/*
 * Runs the window where the player learns a further class, and the NPC entry that opens it. Tab
 * index plus one is the class number throughout, and the learnt classes are read from `funArr` in
 * the session's `UserData`. Opening marks the learnt classes and selects a tab, whose handler
 * shows the model; the button then goes through the checks in `confirm` before a question carries
 * the event `playerzhuanzhi` with the class.
 */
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

constexpr int classCount = 3;

// The window of the teacher, from whom the player learns the other two classes. A class has its own set of equipment.
struct NpcZhuanZhiView : npc_zhuanzhiUI {
    static constexpr int loopFrom = 10;  // the frames before are a greeting, which is played once

    GameClip2D& model = add<GameClip2D>();
    TabPane& tabs = add<TabPane>(then(&NpcZhuanZhiView::showClass), false);

    NpcZhuanZhiView() {
        model.setPosition(543, 446);
        model.frameSpeed = 70;
        // Frame 0 starts the greeting, and each end of the clip jumps back to `loopFrom`, so the
        // greeting isn't repeated.
        model.overhandler(then([this] { model.gotoAndPlay(loopFrom); }));
        tabs.addBtnArr({&warriorButton, &mageButton, &taoistButton});
        secondClassLabel.fillIn(zhuanHuan(SystemOpen::OpenLvls("zhuanzhi", 0)));
        thirdClassLabel.fillIn(zhuanHuan(SystemOpen::OpenLvls("zhuanzhi", 1)));
        click(learnButton, &NpcZhuanZhiView::confirm);
    }
    static bool isOwned(int32_t job) { return has(session<UserData>().funArr, job); }

    void opened() override {
        int selectedTab = 0;
        for (int tab = 0; tab < classCount; ++tab) {
            bool isLearnt = isOwned(tab + 1);
            tabs.getBut(tab)->disabled(isLearnt);
            learntLabel[tab]->visible(isLearnt);
            // The last class not learnt wins: with only class 1 learnt, tabs 1 and 2 both pass and
            // tab 2 is selected.
            if (!isLearnt) selectedTab = tab;
        }
        tabs.setindex(selectedTab, true);
    }
    void showClass(int tab) {
        model.setSourcedata("neiguan", modelOf(tab + 1, myself().gender), true);
        model.gotoAndPlay(0);
    }
    // Asks the player whether he wants to learn the selected class, if he can learn it now.
    void confirm() {
        constexpr int32_t alreadyLearnt = 215373, onlyInSafeZone = -2401;
        int32_t job = tabs.index() + 1;
        if (isOwned(job)) return AlertCode(alreadyLearnt);
        int learntClasses = static_cast<int>(session<UserData>().funArr.size());
        // The count picks the condition: one learnt class gives index 0, two give index 1,
        // matching the two labels filled in the constructor.
        if (!SystemOpen::PageOpen("zhuanzhi", learntClasses - 1, Aloud)) return;
        if (!MapUtil::issafety(avatar().pathPosition)) return AlertCode(onlyInSafeZone);
        auto askToLearn = [](int32_t job) -> Asking {
            constexpr int32_t question = 215377;
            return {language(question, MoreUtil::jobName(job)), {Events::playerzhuanzhi, job}};
        };
        MyAlert({askToLearn, job});
    }
};

const Registered<NpcZhuanZhiView> zhuanzhi("zhuanzhi");
const NpcService teacher(430, [](int32_t) {
    constexpr int32_t allClassesLearnt = 215376;
    if (session<UserData>().funArr.size() >= classCount) AlertCode(allClassesLearnt);
    else UIopenManager::Open({"zhuanzhi"});
});

}  // namespace
