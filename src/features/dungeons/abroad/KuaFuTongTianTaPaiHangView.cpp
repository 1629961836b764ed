#include "features/dungeons/abroad/events.h"
#include "features/dungeons/abroad/KuaFuTongTianControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "kuafutttpaiming_listUI.h"
#include "kuafutttpaimingUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/PagedList.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"
#include "velm/OfferRow.h"

namespace {

constexpr int64_t rolesOfServer = 100000;  // ids of characters tell their server

const Value& rewards() { return KuaFuTongTianControl::row(1)["rank_award"]; }

// A row of the ranking, or what a range of places brings.
struct Place {
    AbroadRanked row{};
    std::string paim = {};  // "4-10"

    Place(AbroadRanked row = {}, std::string paim = {}) : row(std::move(row)), paim(std::move(paim)) {}
};

const ScriptShape<Place> shownPlace([](const Place& place) {
    ScriptValue told = toScript(place.row);
    told.object()->set("paim", place.paim);
    return told;
});

struct KuafuTongTianPaiListItem : kuafutttpaiming_listUI {
    BaseBoxpanel& award = addOver<BaseBoxpanel>(img_wp1, 4, 1);

    KuafuTongTianPaiListItem() {}
    void dataSource(const Place& place) {
        const AbroadRanked& row = place.row;
        bool isKnown = row.index > 0, isReward = !place.paim.empty(), hasMedal = isKnown && row.index < 4;
        showIf(hasMedal, clip_qianwu, clip_hg);
        showIf(isKnown && !hasMedal, lab_pm);
        if (hasMedal) {
            clip_qianwu.index(row.index - 1);
            clip_hg.index(row.index - 1);
        }
        lab_pm.text(isReward ? place.paim : std::to_string(row.index));
        lab_wjmc.text(isReward ? "" : row.name);
        lab_cengshu.text(isReward ? "" : row.id ? std::to_string(row.value) : "无");
        lab_qufu.text(isReward ? "" : row.id ? serverOf(row.id) : "无");
        int tier = std::max(MoreUtil::rankOf(rewards()["rank1"], row.index), 0);
        setAwaditem(award, rewards()["award_item1"][tier], rewards()["award_num1"][tier]);
    }
    static std::string serverOf(int64_t role) {
        return table("qufu_show")[static_cast<int32_t>(role / rolesOfServer)].s();
    }
};

// Who has climbed how high, of all servers, and what their places bring.
class KuaFuTongTianTaPaiHangView : public kuafutttpaimingUI {
public:
    KuaFuTongTianTaPaiHangView() {
        tabs_.addBtnArr({&but_paiming, &but_paimingjl});
        click(but_guanbi, [this] { removeSelf(); });
        addEvent(Events::updatakuafu_tongrank_info2, &KuaFuTongTianTaPaiHangView::setData);
        std::vector<Place> ranges;
        for (const Value& range : rewards()["rank1"].items())
            ranges.emplace_back(AbroadRanked{range[0].i()}, range[0].s() + "-" + range[1].s());
        list_pmjl.array<KuafuTongTianPaiListItem>(ranges);
    }
    void addedToStage() override {
        tabs_.setindex(0, true);
        places_.begin({1});
    }

private:
    void choose(int tab) {
        showIf(tab == 0, list_pm, lab_mz, lab_qf, lab_cj);
        showIf(tab == 1, list_pmjl);
    }
    void setData(const std::vector<AbroadRanked>& rows, int32_t total, int32_t own, bool,
                 const AbroadRankingAsk& asked) {
        wodepaiming1.text(std::to_string(own));
        places_.came(asked, {rows.begin(), rows.end()}, total);
    }

    TabPane& tabs_ = add<TabPane>(then(&KuaFuTongTianTaPaiHangView::choose), false);
    PagedList<KuafuTongTianPaiListItem, Place, AbroadRankingAsk> places_{
        list_pm, then([](const AbroadRankingAsk& query) { SendEvent(Events::send_kuafutongtian_RankInfo, query); })};
};

const Registered<KuaFuTongTianTaPaiHangView> kuaFuTongTianTaPaiHangView;
// For scripts.
const OfferRow<KuafuTongTianPaiListItem> climberRow([](const Value& told) {
    return Place(fromScript<AbroadRanked>(fromValue(told)), told.s("paim"));
});

}  // namespace
