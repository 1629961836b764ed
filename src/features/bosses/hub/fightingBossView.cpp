#include "features/bosses/hub/BossTiaoZhanMangeS.h"
#include "features/bosses/hub/events.h"
#include "features/bosses/hub/WorldDataMange.h"
#include "features/bosses/personal/events.h"
#include "features/bosses/suit/events.h"
#include "jizhanbossUI.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/TabPane.h"
#include "script/session.h"
#include "script/shapes.h"

namespace {

using Bosses = BossTiaoZhanMangeS;

// The window with all bosses. It has a tab for each kind of them.
class fightingBossView : public jizhanbossUI {
public:
    fightingBossView() {
        name = "yongzhezhilu";
        tabs_.additem(worldTab, "WorldBossMian");
        tabs_.additem(levelsTab, "BossesForLevels");
        tabs_.additem(classicTab, "ClassicBosses");
        tabs_.additem(personalTab, "BossGeRenView");
        tabs_.additem(treasureTab, "RichangShenMiView");
        tabs_.additem(islandTab, "IslandBosses");
        tabs_.additem(dropsTab, "JipinView");
    }
    // If the caller has named a boss in `tag`, the window opens at this boss. Scripts name it in a record such as
    // {mid: 500910009}.
    void opened() override {
        auto* record = std::any_cast<ScriptValue>(&tag);
        if (record && record->get("mid").isNumber()) tag = fromScript<int32_t>(record->get("mid"));
        if (auto* boss = std::any_cast<int32_t>(&tag)) selectBoss(*boss);
        tag.reset();
        askServer();
        showTabs();
        // The mark at the tab of the world bosses: the named boss is one of them.
        bool isWorldBoss = session<WorldDataMange>().getTabData().has_value();
        showIf(isWorldBoss, wantedClip);
        session<NewbieControl>().show("yongzhezhilu", personalTab);
    }
    void close(const std::string& type = {}) override {
        session<WorldDataMange>().qmboss = 0;
        tabs_.setindex(-1);
        jizhanbossUI::close(type);
        SendEvent(Events::bosstixing_infos);
    }

private:
    // Remembers the boss for the page of the world bosses. Another boss has its own tab, which is opened if the caller
    // hasn't chosen a tab. World bosses are on the first tab, which is open anyway.
    void selectBoss(int32_t boss) {
        session<WorldDataMange>().qmboss = boss;
        bool isWorldBoss = session<WorldDataMange>().getTabData().has_value();
        bool hasCallerChosen = index > 0;
        if (!hasCallerChosen && !isWorldBoss) index = session<Bosses>().getIndexs(boss);
    }
    static void askServer() {
        SendEvent(Events::boss_refresh_info, int32_t{BossLives::World});
        SendEvent(Events::sendBosstixing, 0, false);
        SendEvent(Events::S_GeRenFuBenData);
        SendEvent(Events::s_yongzheinfo);
    }
    // While a task sends the player to a certain boss, only the tab of this boss can be used.
    void showTabs() {
        constexpr int tabForLevels = 1;
        bool isHunting = Bosses::isTeshuTask();
        bool hasIsland = !session<Bosses>().getTabrr(Bosses::Island).empty();
        tabs_.refreashButton();
        if (!hasIsland) islandTab.visible(false);
        for (UIButton* button : {&worldTab, &classicTab, &personalTab, &treasureTab, &islandTab, &dropsTab})
            button->disabled(isHunting);
        if (isHunting) session<Bosses>().getIndexs(Bosses::huntedBoss());
        tabs_.setindex(isHunting ? tabForLevels : index, true);
    }

    TabPane& tabs_ = addOver<TabPane>(pageView);
};

// Opens the window at a page of the island's bosses.
template <int page> void showIsland(int32_t) {
    constexpr int islandTab = 5;
    session<Bosses>().kfBossIndex = page;
    UIopenManager::Open({"yongzhezhilu", islandTab});
}

const Registered<fightingBossView> yongzhezhilu("yongzhezhilu");
const NpcEntrance realms(455, showIsland<1>), depths(454, showIsland<2>);

}  // namespace
