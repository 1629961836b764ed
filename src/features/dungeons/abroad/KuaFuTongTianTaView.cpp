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

constexpr int32_t firstTower = 100;

// Asks whether the sweep is worth its price.
class KuFuTongQueRenView : public querenyjtgUI {
public:
    KuFuTongQueRenView() {
        closeOther = false;
        award_.targetObj(0, width());
        click(but_huodong, [this] {
            close("ok");
            agree(lab_txt.text(), rule_);
        });
        click(but_chongzhi, [this] { close("cancel"); });
    }
    void setData(const Rule& rule, const Value& items, const Value& counts) {
        lab_txt.text(rule().text);
        setAwaditem(award_, items, counts);
        rule_ = rule;
        popup();
    }

private:
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(var_item1, 4, 1);
    Rule rule_;
};

// How high the player has climbed among all servers. The first tower leads here.
class KuaFuTongTianTaView : public kuafutongtiantaUI {
public:
    KuaFuTongTianTaView() {
        demonTower();
        click(but_start, &KuaFuTongTianTaView::challenge);
        click(but_yjsd, &KuaFuTongTianTaView::sweep);
        click(btn_ttt, [this] { ranking_.turn(); });
        redrawOn(Events::upkuafu_tongtian_info, &KuaFuTongTianTaView::showState);
        addEvent(Events::kuafu_saodang_updata,
                 [this] { UIeffadd::playOnceEff("saodang", *this, width() / 2, height() / 2); });
        addEvent(Events::updatakuafu_tongrank_info, &KuaFuTongTianTaView::rankingCame);
        showState();
        follow(*this, missingFloor).tell([this](int32_t floor) {
            lab_kaiqi.fillIn(floor);
            showIf(floor, lab_kaiqi);
            showIf(!floor, lab_bishi);
            but_start.disabled(floor);
            but_yjsd.disabled(floor);
        });
    }
    void startOver() override { ranking_.close(); }
    void dataSource(const Value&) override {
        showTop(list_ph, {});
        showIf(true, zanwupaiming);
        SendEvent(Events::send_kuafutongtian_info);
        SendEvent(Events::send_kuafutongtian_RankInfo, best);
    }

private:
    static constexpr AbroadRankingAsk best{1, 1, 5};

    struct Floors {
        int32_t next, cleared;
    };
    static Floors floors() {
        const TowerState& state = demonTower().tongGuan;
        return {std::clamp(state.dangguan, 1, std::max(KuaFuTongTianControl::maxGuan(), 1)), state.maxGuan};
    }
    void showState() {
        auto [next, cleared] = floors();
        const Value &ahead = KuaFuTongTianControl::row(next), &behind = KuaFuTongTianControl::row(std::max(cleared, 1));
        clip_cs1.text("第" + std::to_string(next) + "层");
        clip_cs2.text(cleared ? "第" + std::to_string(cleared) + "层" : "无");
        setAwaditem(award_, behind["award_item"], behind["award_num"]);
        podium.show(ahead["monster_id"][0].s());
        showPower(podium, lab_zdl, clip_zdl, ahead.s("fight"));
        base_price.text(behind["saodang_item"][1].s());
        yun_1.index(MoneyUtil::MoneyIconIndex(behind["saodang_item"][0].i()));
    }
    // Pages of the whole ranking that are farther down aren't about the best.
    void rankingCame(const std::vector<AbroadRanked>& rows, int32_t, const AbroadRankingAsk& asked) {
        if (asked != best || rows.empty()) return;
        std::vector<TopClimber> all;
        for (const AbroadRanked& row : rows) all.push_back({row.index, row.name});
        showTop(list_ph, all);
        showIf(false, zanwupaiming);
    }
    // To which he has to climb in the first tower before, or 0. Where that is lower, its top will do.
    static int32_t missingFloor() {
        int32_t floor = session<MapData>().dangguan, needed = std::min(firstTower, highestFloor());
        return floor && floor < needed ? needed : 0;
    }

    void challenge() { SendEvent(Events::send_kuafutongtian_Join, floors().next); }
    void sweep() {
        Asking asked = sweeping();
        if (asked.text.empty() || !asked.cost.checkMoney()) return;
        auto [next, cleared] = floors();
        auto [items, counts] = rewards(next, cleared);
        session<KuFuTongQueRenView>().setData(sweeping, items, counts);
    }
    static Asking sweeping() {
        auto [next, cleared] = floors();
        if (demonTower().tongGuan.saodang >= KuaFuTongTianControl::row(1).i("saodang")) {
            AlertCode(Texts::sweptToday);
            return Asking();
        }
        if (next >= cleared) {
            AlertCode(nothingToSweep);
            return Asking();
        }
        std::string gained = "第" + std::to_string(next) + "至" + std::to_string(cleared) + "层的奖励";
        return paying(KuaFuTongTianControl::row(cleared)["saodang_item"], "花费{0}立即获得" + gained + "？",
                      {Events::send_kuafutongtian_saodang, cleared});
    }
    // Of all floors together.
    static std::pair<Value, Value> rewards(int32_t from, int32_t to) {
        std::vector<Value> items, counts;
        for (int32_t floor = from; floor <= to; ++floor) {
            const Value& row = KuaFuTongTianControl::row(floor);
            for (int i = 0; i < static_cast<int>(row["award_item"].size()); ++i) {
                auto known = std::ranges::find(items, row["award_item"][i]);
                if (known == items.end()) {
                    items.push_back(row["award_item"][i]);
                    counts.push_back(row["award_num"][i]);
                } else {
                    Value& count = counts[static_cast<size_t>(known - items.begin())];
                    count = count.d() + row["award_num"][i].d();
                }
            }
        }
        return {items, counts};
    }

    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(img_wp4, 4, 1);
    Sheet<UIBase3D>& ranking_ = add<Sheet<UIBase3D>>([] { return ranking.fresh(); });
};

const Registered<KuaFuTongTianTaView> kuaFuTongTianTaView;
// For scripts.
const OfferMember asksWhether("setData", [](KuFuTongQueRenView& view, std::string price, Order yes, const Value& items,
                                            const Value& counts) {
    auto asks = [](const std::string& price, const Order& yes) -> Asking {
        return {"花费" + price + "立即获得以下奖励？", yes};
    };
    view.setData({asks, price, yes}, items, counts);
});

}  // namespace
