#include "features/dungeons/tower/events.h"
#include "features/dungeons/tower/TowerPage.h"
#include "features/social/rankings/events.h"
#include "features/social/rankings/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/Tower.h"
#include "gamedata/UserData.h"
#include "screens/Goal.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/Sheet.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Screen.h"
#include "tongtianta_diUI.h"
#include "tongtiantaUI.h"
#include "world/map/MapData.h"
#include "world/notices/events.h"

namespace {

constexpr RankingRequest best{5, 0, 0, 8};
constexpr int32_t privileges = 211138, keeperOfTower = 388;
enum Tab { Mine, Training, Heavens, Abroad };

const Screen<UIBase3D> towerRanking("TongTianPaiming");

struct TongTianTaControl : BaseControl {
    TongTianTaControl() {
        reply(Events::s_tongtiansaodang, [] {
            SendEvent(Events::s_tongtianxinxi);
            SendEvent(Events::saodangchenggong);
        });
    }
};

// How high the player has climbed, what waits on the next floor, and what it brings.
class TongTianTaView : public tongtiantaUI {
public:
    TongTianTaView() {
        click(but_start, &TongTianTaView::challenge);
        click(but_yjsd, &TongTianTaView::sweep);
        click(btn_ttt, [this] { ranking_.turn(); });
        redrawOn(Events::s_tongtiangeng, &TongTianTaView::setShuju);
        server_.reply(Events::s_tongtianjoin, [] { UIopenManager::closeDialog("TongTianTa"); });
        addEvent(Events::tongtiantalist, &TongTianTaView::setlistData);
        addEvent(Events::saodangchenggong,
                 [this] { UIeffadd::playOnceEff("saodang", *this, width() / 2, height() / 2); });
    }
    void startOver() override { ranking_.close(); }
    void dataSource(const Value&) override {
        SendEvent(Events::s_tongtianxinxi);
        SendEvent(Events::s_paihanglist, best);
        setShuju();
    }

private:
    // Whoever has cleared them all fights for the highest one again.
    static int32_t nextFloor() { return std::clamp(session<MapData>().dangguan, 1, std::max(highestFloor(), 1)); }
    void setShuju() {
        int32_t next = nextFloor(), cleared = session<Tower>().maxGuan;
        const Value &ahead = Tower::rowOf(next), &behind = Tower::rowOf(std::max(cleared, 1));
        clip_cs1.text("第" + std::to_string(next) + "层");
        clip_cs2.text(cleared ? "第" + std::to_string(cleared) + "层" : "无");
        const Value& first = Tower::rowOf(cleared + 1)["first_award"];
        lab_first.text(cleared < highestFloor() ? "首次通关奖励" : "已经登上塔顶");
        setAwaditem(first_, first["award_item"], first["award_num"]);
        setAwaditem(again_, behind["award_item"], behind["award_num"]);
        podium.show(ahead["monster_id"][0].s());
        showPower(podium, lab_zdl, clip_zdl, ahead.s("fight"));

        bool free = isSweepFree();
        showIf(!free, money_text, bdyb);
        price_ = behind["saodang_by"];
        lab_bd.text(free ? language(Texts::freeOfCharge) : price_[1].s());
        bdyb.skin(MoneyUtil::showMoneyIcon(price_[0].i()));
        if (UIopenManager::isOpen("TongTianTaKeji")) SendEvent(Events::s_tongtiankejigeng);
    }
    // The pages of the whole ranking come by the same event.
    void setlistData(const std::vector<Ranked>& rows, int32_t, const RankingRequest& asked) {
        if (asked != best) return;
        std::vector<TopClimber> all;
        for (const Ranked& row : rows) all.push_back({row.index, row.name});
        showTop(list_ph, all);
    }
    static bool isSweepFree() {
        return myself().tequanLvl > 0 && session<UserData>().getCurrTeQuan()["saodang"].truthy();
    }
    static bool checkLevel() { return reachLvl(table("scene")[MAP_TONGTIAN].i("lvl"), Aloud); }

    void challenge() {
        if (checkLevel()) SendEvent(Events::s_tongtianjoin, nextFloor());
    }
    void sweep() {
        if (!checkLevel()) return;
        if (!session<Tower>().maxGuan) return AlertCode(nothingToSweep);
        if (session<Tower>().saodang >= Tower::rowOf(1).i("saodang")) return AlertCode(Texts::sweptToday);
        if (isSweepFree() || MoneyUtil::haveMoenyByType(price_[1].d(), price_[0].i(), Aloud))
            return SendEvent(Events::s_tongtiansaodang, session<Tower>().maxGuan);
        auto offering = [](const std::string& text) -> Asking {
            return {text, [] { UIopenManager::Open({.type = "quanli", .action = MenuParams::OPEN}); }};
        };
        MessageAlert({offering, money_text.text()}, {.ok = language(privileges)});
    }

    BaseBoxpanel& first_ = addOver<BaseBoxpanel>(img_wp4, 4, 1);
    BaseBoxpanel& again_ = addOver<BaseBoxpanel>(img_wp1, 4, 1);
    Sheet<UIBase3D>& ranking_ = add<Sheet<UIBase3D>>([] { return towerRanking.fresh(); });
    Value price_;
    BaseControl server_;
};

// The mine, the training rooms and both towers.
class TongTianTaDi : public tongtianta_diUI {
public:
    TongTianTaDi() {
        tabs_.setPosition(20, 104);
        tabs_.additem(btn_wakuang, "NpcKuangGongView");
        tabs_.additem(btn_liangong, "LianGongFangView");
        tabs_.additem(but_ttt, "TongTianTaView");
        tabs_.additem(but_mwt, "KuaFuTongTianTaView");
    }
    void opened() override { tabs_.setindex(index, true); }

private:
    TabPane& tabs_ = add<TabPane>();
};

const Controller<TongTianTaControl> requests;
const Goal climbing(TaskDataManager::Climbing, []() -> std::optional<GoalState> {
    constexpr int32_t guard = 800500424, climb = 21003, kind = 21004;
    if (!reachLvl(table("scene")[MAP_TONGTIAN].i("lvl"), Silently)) return {};
    return GoalState{.name = language(climb), .type = language(kind), .npc = guard};
});
const Registered<TongTianTaView> page;
const Registered<TongTianTaDi> towers("TongTianTa");
const NpcService keeper(keeperOfTower, [](int32_t npc) {
    openAt(npc, {.type = "TongTianTa", .index = Heavens, .action = MenuParams::OPEN});
});

}  // namespace
