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

constexpr RankingRequest topPlaces{5, 0, 0, 8};
constexpr int32_t privilegesText = 211138, keeperOfTower = 388;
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

// The page about the player's progress in the tower: the next floor, the rewards, and the price for sweeping the
// cleared floors.
class TongTianTaView : public tongtiantaUI {
public:
    TongTianTaView() {
        click(startButton, &TongTianTaView::challenge);
        click(sweepButton, &TongTianTaView::sweep);
        click(rankingButton, [this] { ranking_.turn(); });
        redrawOn(Events::s_tongtiangeng, &TongTianTaView::setShuju);
        server_.reply(Events::s_tongtianjoin, [] { UIopenManager::closeDialog("TongTianTa"); });
        addEvent(Events::tongtiantalist, &TongTianTaView::setlistData);
        addEvent(Events::saodangchenggong,
                 [this] { UIeffadd::playOnceEff("saodang", *this, width() / 2, height() / 2); });
    }
    void startOver() override { ranking_.close(); }
    void dataSource(const Value&) override {
        SendEvent(Events::s_tongtianxinxi);
        SendEvent(Events::s_paihanglist, topPlaces);
        setShuju();
    }

private:
    // When the player has cleared all floors, he fights for the highest one again.
    static int32_t nextFloor() { return std::clamp(session<MapData>().dangguan, 1, std::max(highestFloor(), 1)); }
    // Shows the next floor with its boss, and the highest cleared floor with the reward for sweeping it.
    void setShuju() {
        int32_t next = nextFloor(), cleared = session<Tower>().maxGuan;
        const Value &nextRow = Tower::rowOf(next), &clearedRow = Tower::rowOf(std::max(cleared, 1));
        nextFloorLabel.text("第" + std::to_string(next) + "层");
        podium.show(nextRow["monster_id"][0].s());
        showPower(podium, powerCaption, powerClip, nextRow.s("fight"));
        clearedFloorLabel.text(cleared ? "第" + std::to_string(cleared) + "层" : "无");
        setAwaditem(sweepReward_, clearedRow["award_item"], clearedRow["award_num"]);
        const Value& firstReward = Tower::rowOf(cleared + 1)["first_award"];
        firstRewardCaption.text(cleared < highestFloor() ? "首次通关奖励" : "已经登上塔顶");
        setAwaditem(firstReward_, firstReward["award_item"], firstReward["award_num"]);
        showPrice(clearedRow["saodang_by"]);
        // A window of scripts shows the player's progress, too.
        if (UIopenManager::isOpen("TongTianTaKeji")) SendEvent(Events::s_tongtiankejigeng);
    }
    // `price` is a kind of money and an amount. With some privileges sweeping is free of charge.
    void showPrice(const Value& price) {
        price_ = price;
        bool isFree = isSweepFree();
        showIf(!isFree, freeSweepLabel, moneyIcon);
        priceLabel.text(isFree ? language(Texts::freeOfCharge) : price_[1].s());
        moneyIcon.skin(MoneyUtil::showMoneyIcon(price_[0].i()));
    }
    // Shows the three best players. The event also comes for other parts of the ranking, which are left out here.
    void setlistData(const std::vector<Ranked>& rows, int32_t, const RankingRequest& asked) {
        if (asked != topPlaces) return;
        std::vector<TopClimber> climbers;
        for (const Ranked& row : rows) climbers.push_back({row.index, row.name});
        showTop(topList, climbers);
    }
    static bool isSweepFree() {
        return myself().tequanLvl > 0 && session<UserData>().getCurrTeQuan()["saodang"].truthy();
    }
    static bool checkLevel() { return reachLvl(table("scene")[MAP_TONGTIAN].i("lvl"), Aloud); }

    void challenge() {
        if (checkLevel()) SendEvent(Events::s_tongtianjoin, nextFloor());
    }
    // Sweeps all cleared floors. A player who can't pay is led to the privileges, because they make it free.
    void sweep() {
        if (!checkLevel()) return;
        if (!session<Tower>().maxGuan) return AlertCode(nothingToSweep);
        bool isSweptToday = session<Tower>().saodang >= Tower::rowOf(1).i("saodang");
        if (isSweptToday) return AlertCode(Texts::sweptToday);
        bool canPay = isSweepFree() || MoneyUtil::haveMoenyByType(price_[1].d(), price_[0].i(), Aloud);
        if (canPay) return SendEvent(Events::s_tongtiansaodang, session<Tower>().maxGuan);
        auto offerPrivileges = [](const std::string& text) -> Asking {
            return {text, [] { UIopenManager::Open({.type = "quanli", .action = MenuParams::OPEN}); }};
        };
        MessageAlert({offerPrivileges, freeSweepLabel.text()}, {.ok = language(privilegesText)});
    }

    BaseBoxpanel& firstReward_ = addOver<BaseBoxpanel>(firstRewardSlot, 4, 1);
    BaseBoxpanel& sweepReward_ = addOver<BaseBoxpanel>(sweepRewardSlot, 4, 1);
    Sheet<UIBase3D>& ranking_ = add<Sheet<UIBase3D>>([] { return towerRanking.fresh(); });
    Value price_;
    BaseControl server_;
};

// The window with the pages of the mine, the training rooms and both towers.
class TongTianTaDi : public tongtianta_diUI {
public:
    TongTianTaDi() {
        tabs_.setPosition(20, 104);
        tabs_.additem(mineTab, "NpcKuangGongView");
        tabs_.additem(trainingTab, "LianGongFangView");
        tabs_.additem(towerTab, "TongTianTaView");
        tabs_.additem(demonTowerTab, "KuaFuTongTianTaView");
    }
    void opened() override { tabs_.setindex(index, true); }

private:
    TabPane& tabs_ = add<TabPane>();
};

const Controller<TongTianTaControl> requests;
// The tower is shown among the player's tasks, and leads him to its guard.
const Goal climbing(TaskDataManager::Climbing, []() -> std::optional<GoalState> {
    constexpr int32_t guard = 800500424, climbText = 21003, kindText = 21004;
    if (!reachLvl(table("scene")[MAP_TONGTIAN].i("lvl"), Silently)) return {};
    return GoalState{.name = language(climbText), .type = language(kindText), .npc = guard};
});
const Registered<TongTianTaView> page;
const Registered<TongTianTaDi> towers("TongTianTa");
const NpcService keeper(keeperOfTower, [](int32_t npc) {
    openAt(npc, {.type = "TongTianTa", .index = Heavens, .action = MenuParams::OPEN});
});

}  // namespace
