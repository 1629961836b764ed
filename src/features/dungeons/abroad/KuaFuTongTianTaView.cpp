#include "features/dungeons/abroad/events.h"
#include "features/dungeons/abroad/KuaFuTongTianControl.h"
#include "features/dungeons/tower/TowerPage.h"
#include "gamedata/MoneyUtil.h"
#include "kuafutongtiantaUI.h"
#include "querenyjtgUI.h"
#include "screens/Deal.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/Sheet.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "script/Screen.h"
#include "world/map/MapData.h"

namespace {

const Screen<UIBase3D> ranking("KuaFuTongTianTaPaiHangView");

constexpr int32_t floorToOpen = 100;  // the floor of the first tower that the player has to clear for the demon tower

// Asks the player whether he wants to sweep the tower, and shows the price and the rewards.
class KuFuTongQueRenView : public querenyjtgUI {
public:
    KuFuTongQueRenView() {
        closeOther = false;
        award_.targetObj(0, width());
        click(okButton, [this] {
            close("ok");
            agree(questionLabel.text(), rule_);
        });
        click(cancelButton, [this] { close("cancel"); });
    }
    void setData(const Rule& rule, const Value& items, const Value& counts) {
        questionLabel.text(rule().text);
        setAwaditem(award_, items, counts);
        rule_ = rule;
        popup();
    }

private:
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 4, 1);
    Rule rule_;
};

// The page about the player's progress in the demon tower.
class KuaFuTongTianTaView : public kuafutongtiantaUI {
public:
    KuaFuTongTianTaView() {
        demonTower();
        click(startButton, &KuaFuTongTianTaView::challenge);
        click(sweepButton, &KuaFuTongTianTaView::sweep);
        click(rankingButton, [this] { ranking_.turn(); });
        // The server has sent the player's progress or the ranking.
        redrawOn(Events::upkuafu_tongtian_info, &KuaFuTongTianTaView::showState);
        addEvent(Events::updatakuafu_tongrank_info, &KuaFuTongTianTaView::rankingCame);
        // The player has swept the tower, so an animation is played.
        addEvent(Events::kuafu_saodang_updata,
                 [this] { UIeffadd::playOnceEff("saodang", *this, width() / 2, height() / 2); });
        showState();
        // Until the player has reached a certain floor of the first tower, the buttons are disabled, and a text names
        // this floor.
        follow(*this, missingFloor).tell([this](int32_t neededFloor) {
            bool isClosed = neededFloor > 0;
            conditionLabel.fillIn(neededFloor);
            showIf(isClosed, conditionLabel);
            showIf(!isClosed, introductionLabel);
            startButton.disabled(isClosed);
            sweepButton.disabled(isClosed);
        });
    }
    void startOver() override { ranking_.close(); }
    void dataSource(const Value&) override {
        showTop(topList, {});
        showIf(true, noRankingImage);
        SendEvent(Events::send_kuafutongtian_info);
        SendEvent(Events::send_kuafutongtian_RankInfo, topPlaces);
    }

private:
    static constexpr AbroadRankingAsk topPlaces{1, 1, 5};

    struct Floors {
        int32_t next, cleared;  // the floor that the player fights for, and the highest one that he has cleared
    };
    static Floors floors() {
        const TowerState& state = demonTower().tongGuan;
        int32_t highest = std::max(KuaFuTongTianControl::maxGuan(), 1);
        return {std::clamp(state.dangguan, 1, highest), state.maxGuan};
    }
    // Shows the next floor with its boss, and the highest cleared floor with the reward and the price for sweeping it.
    void showState() {
        auto [next, cleared] = floors();
        const Value& nextRow = KuaFuTongTianControl::row(next);
        const Value& clearedRow = KuaFuTongTianControl::row(std::max(cleared, 1));
        nextFloorLabel.text("第" + std::to_string(next) + "层");
        podium.show(nextRow["monster_id"][0].s());
        showPower(podium, powerCaption, powerClip, nextRow.s("fight"));
        clearedFloorLabel.text(cleared ? "第" + std::to_string(cleared) + "层" : "无");
        setAwaditem(award_, clearedRow["award_item"], clearedRow["award_num"]);
        const Value& price = clearedRow["saodang_item"];
        priceLabel.text(price[1].s());
        moneyClip.index(MoneyUtil::MoneyIconIndex(price[0].i()));
    }
    // Shows the three best players. The event also comes for other parts of the ranking, which are left out here.
    void rankingCame(const std::vector<AbroadRanked>& rows, int32_t, const AbroadRankingAsk& asked) {
        if (asked != topPlaces || rows.empty()) return;
        std::vector<TopClimber> climbers;
        for (const AbroadRanked& row : rows) climbers.push_back({row.index, row.name});
        showTop(topList, climbers);
        showIf(false, noRankingImage);
    }
    // Returns the floor of the first tower that the player still has to reach before he can enter the demon tower, or 0
    // if he can enter. If the first tower has fewer floors, its highest floor is enough.
    static int32_t missingFloor() {
        int32_t ownFloor = session<MapData>().dangguan;
        int32_t neededFloor = std::min(floorToOpen, highestFloor());
        return ownFloor && ownFloor < neededFloor ? neededFloor : 0;
    }

    void challenge() { SendEvent(Events::send_kuafutongtian_Join, floors().next); }
    void sweep() {
        Asking question = askToSweep();
        if (question.text.empty() || !question.cost.checkMoney()) return;
        auto [next, cleared] = floors();
        auto [items, counts] = rewardsOf(next, cleared);
        session<KuFuTongQueRenView>().setData(askToSweep, items, counts);
    }
    // Returns the question before the player sweeps the floors from his present one up to the highest cleared one. It
    // is empty if he has swept the tower today, or if there is no floor to sweep.
    static Asking askToSweep() {
        auto [next, cleared] = floors();
        int32_t sweepsToday = demonTower().tongGuan.saodang, sweepsADay = KuaFuTongTianControl::row(1).i("saodang");
        if (sweepsToday >= sweepsADay) {
            AlertCode(Texts::sweptToday);
            return Asking();
        }
        bool hasFloorToSweep = next < cleared;
        if (!hasFloorToSweep) {
            AlertCode(nothingToSweep);
            return Asking();
        }
        std::string rewards = "第" + std::to_string(next) + "至" + std::to_string(cleared) + "层的奖励";
        return paying(KuaFuTongTianControl::row(cleared)["saodang_item"], "花费{0}立即获得" + rewards + "？",
                      {Events::send_kuafutongtian_saodang, cleared});
    }
    // Adds up the rewards of several floors. Returns a list of items and a list of their counts.
    static std::pair<Value, Value> rewardsOf(int32_t firstFloor, int32_t lastFloor) {
        std::vector<Value> items, counts;
        for (int32_t floor = firstFloor; floor <= lastFloor; ++floor) {
            const Value& row = KuaFuTongTianControl::row(floor);
            for (int i = 0; i < static_cast<int>(row["award_item"].size()); ++i) {
                const Value &item = row["award_item"][i], &count = row["award_num"][i];
                auto known = std::ranges::find(items, item);
                if (known == items.end()) {
                    items.push_back(item);
                    counts.push_back(count);
                } else {
                    Value& sum = counts[static_cast<size_t>(known - items.begin())];
                    sum = sum.d() + count.d();
                }
            }
        }
        return {items, counts};
    }

    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 4, 1);
    Sheet<UIBase3D>& ranking_ = add<Sheet<UIBase3D>>([] { return ranking.fresh(); });
};

const Registered<KuaFuTongTianTaView> kuaFuTongTianTaView;
// For scripts.
const OfferMember asksWhether("setData", [](KuFuTongQueRenView& view, std::string price, Order yes, const Value& items,
                                            const Value& counts) {
    auto askForPrice = [](const std::string& price, const Order& yes) -> Asking {
        return {"花费" + price + "立即获得以下奖励？", yes};
    };
    view.setData({askForPrice, price, yes}, items, counts);
});

}  // namespace
