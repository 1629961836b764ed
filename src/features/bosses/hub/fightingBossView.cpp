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

// Where one learns of all bosses and goes to them.
class fightingBossView : public jizhanbossUI {
public:
    fightingBossView() {
        name = "yongzhezhilu";
        tabs_.additem(but_sj, "WorldBossMian");
        tabs_.additem(but_teshu, "BossesForLevels");
        tabs_.additem(but_liebiao, "ClassicBosses");
        tabs_.additem(but_fuben, "BossGeRenView");
        tabs_.additem(but_chaoxue, "RichangShenMiView");
        tabs_.additem(but_kuafu, "IslandBosses");
        tabs_.additem(but_diaoluo, "JipinView");
    }
    void opened() override {
        auto* told = std::any_cast<ScriptValue>(&tag);  // {mid: 500910009}
        if (told && told->get("mid").isNumber()) tag = fromScript<int32_t>(told->get("mid"));
        if (auto* boss = std::any_cast<int32_t>(&tag)) {
            session<WorldDataMange>().qmboss = *boss;
            if (index <= 0 && !session<WorldDataMange>().getTabData()) index = session<Bosses>().getIndexs(*boss);
        }
        tag.reset();
        SendEvent(Events::boss_refresh_info, int32_t{BossLives::World});
        SendEvent(Events::sendBosstixing, 0, false);
        SendEvent(Events::S_GeRenFuBenData);
        SendEvent(Events::s_yongzheinfo);
        bool isHunting = Bosses::isTeshuTask();
        tabs_.refreashButton();
        // Nobody has bosses of this kind on a server without their scenes.
        if (session<Bosses>().getTabrr(Bosses::Island).empty()) but_kuafu.visible(false);
        for (UIButton* button : {&but_sj, &but_liebiao, &but_fuben, &but_chaoxue, &but_kuafu, &but_diaoluo})
            button->disabled(isHunting);
        if (isHunting) session<Bosses>().getIndexs(Bosses::huntedBoss());
        tabs_.setindex(isHunting ? 1 : index, true);
        showIf(session<WorldDataMange>().getTabData().has_value(), img_biao1);
        session<NewbieControl>().show("yongzhezhilu", but_fuben);
    }
    void close(const std::string& type = {}) override {
        session<WorldDataMange>().qmboss = 0;
        tabs_.setindex(-1);
        jizhanbossUI::close(type);
        SendEvent(Events::bosstixing_infos);
    }

private:
    TabPane& tabs_ = addOver<TabPane>(vie_page);
};

template <int page> void showIsland(int32_t) {
    constexpr int island = 5;
    session<Bosses>().kfBossIndex = page;
    UIopenManager::Open({"yongzhezhilu", island});
}

const Registered<fightingBossView> yongzhezhilu("yongzhezhilu");
const NpcEntrance realms(455, showIsland<1>), depths(454, showIsland<2>);

}  // namespace
