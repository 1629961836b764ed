#include "app/GlobalConfig.h"
#include "features/bosses/hub/BossTiaoZhanMangeS.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/RouteTarget.h"
#include "jizhanbossUI.h"
#include "meirihuodong_boss_itemUI.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"
#include "session/session.h"
#include "world/entities/GameClip2D.h"
#include "world/replication/FlyControl.h"
#include "yongzhezhilu_xiyouUI.h"

namespace {

using Bosses = BossTiaoZhanMangeS;

constexpr int32_t levelText = 10006, minutesText = 10255, backIn = 130354, mayNot = -3608;

std::string levelsOf(const Value& row) {
    const Value& levels = row["lvl_xianshi"];
    if (levels.isNull()) return table("scene")[row["scene"][0].i()].s("lvl") + language(levelText);
    return levels[0].s() + "-" + levels[1].s() + language(levelText);
}

struct BossTiaoZhanItem : meirihuodong_boss_itemUI {
    BossTiaoZhanItem() { showIf(false, img_kn); }
    void dataSource(const Bosses::Entry& boss) {
        lab_name.text(boss.row->s("name"));
        lab_lvl.text(table("robot")[boss.id].s("lvl") + language(levelText));
        showIf(boss.isKilled, img_jisha2);
    }
};

// The bosses of one set, and where each can be met.
class XinBossLieBiaoView : public yongzhezhilu_xiyouUI {
public:
    XinBossLieBiaoView() {
        award_.setPosition(item1.x(), item1.y());
        item1.removeSelf();
        preview_.setPosition(di.x() + di.width() / 2, di.y() + di.height() - 60);
        list_boss.selectHandler(then(&XinBossLieBiaoView::refreshBossEff));
        for (int64_t i = 0; i < std::ssize(but_map); ++i) click(*but_map[i], [this, i] { go(i); });
        addEvent("refreshBossTiaoZhanBossData", &XinBossLieBiaoView::refreshBossInfo);
    }
    void buttonSelect(Bosses::Set set) {
        set_ = set;
        refreshBossInfo();
    }
    void clearTimeDown() { clearTimer(&XinBossLieBiaoView::showBttonDate); }

private:
    void refreshBossInfo() {
        list_boss.array<BossTiaoZhanItem>(session<Bosses>().getDatarr(set_));
        list_boss.selectedIndex(-1);
        list_boss.selectedIndex(0);
    }
    void refreshBossEff(int) {
        const auto* boss = list_boss.selectedItem<Bosses::Entry>();
        showIf(boss != nullptr, lab_name, lab_desc, lab_lvl, lab_time, award_, preview_, *but_map[0], *but_map[1],
               *but_map[2]);
        if (!boss) return clearTimeDown();
        const Value& row = *boss->row;
        lab_name.text(row.s("name") + "  " + table("robot")[boss->id].s("lvl") + language(levelText));
        lab_desc.text(row.s("desc"));
        lab_lvl.text(levelsOf(row));
        lab_lvl.color(Bosses::bossCanlvl(row["lvl_xianshi"]) ? normal_ : refused_);
        lab_time.text(language(minutesText, row.i("time") / 60));
        preview_.setSourcedata("neiguan", std::to_string(boss->id), true);
        setAwaditem(award_, row["show_item"], {});
        showBttonDate();
        doLoop(1000, &XinBossLieBiaoView::showBttonDate);
    }
    // A button for each place: its name, or how long the boss is still away.
    void showBttonDate() {
        const auto* boss = list_boss.selectedItem<Bosses::Entry>();
        if (!boss) return;
        for (int64_t i = 0; i < std::ssize(but_map); ++i) {
            int32_t scene = (*boss->row)["scene"][i].i(), back = session<Bosses>().getDieTimeNum(boss->id, scene);
            showIf(scene != 0, *but_map[i]);
            but_map[i]->label(back ? language(backIn, DateUtil::getPeriodTimes(back - GlobalConfig::lastServerTime()))
                                   : table("scene")[scene].s("name"));
        }
    }
    void go(int64_t place) {
        const auto* boss = list_boss.selectedItem<Bosses::Entry>();
        if (!boss) return;
        int32_t scene = (*boss->row)["scene"][place].i();
        if (!reachLvl(table("scene")[scene].i("lvl")) || !Bosses::bossCanlvl((*boss->row)["lvl_xianshi"]))
            return AlertCode(mayNot);
        if (auto route = RouteTarget{.scene = scene, .thing = boss->id}.route()) session<FlyControl>().Fly(*route);
        UIopenManager::closeDialog(MenuParams::braveRoad);
    }

    static constexpr uint32_t refused_ = 0xFF5A4A;
    const uint32_t normal_ = lab_lvl.color();
    Bosses::Set set_ = Bosses::Classic;
    GameClip2D& preview_ = add<GameClip2D>();
    BaseBoxpanel& award_ = add<BaseBoxpanel>(4, 2, SlotLook{.autohide = true});
};

// Where one learns of all bosses and goes to them.
class fightingBossView : public jizhanbossUI {
public:
    fightingBossView() {
        list_.setPosition(vie_page.x(), vie_page.y());
        tabs_.additem(but_liebiao);
        tabs_.additem(but_teshu);
    }
    void show() override {
        jizhanbossUI::show();
        SendEvent("boss_refresh_info");
        tabs_.setindex(std::max(index, 0), true);
    }
    void close(const std::string& type = {}) override {
        list_.clearTimeDown();
        jizhanbossUI::close(type);
    }

private:
    void selectTab(int tab) { list_.buttonSelect(tab ? Bosses::ForLevels : Bosses::Classic); }

    XinBossLieBiaoView& list_ = add<XinBossLieBiaoView>();
    TabPane& tabs_ = add<TabPane>(then(&fightingBossView::selectTab));
};

const Registered<fightingBossView> yongzhezhilu(MenuParams::braveRoad);

}  // namespace
