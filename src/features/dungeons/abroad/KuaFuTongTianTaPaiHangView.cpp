#include "features/dungeons/abroad/events.h"
#include "features/dungeons/abroad/KuaFuTongTianControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/serverOfRole.h"
#include "kuafutttpaiming_listUI.h"
#include "kuafutttpaimingUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/PagedList.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"
#include "velm/OfferRow.h"

namespace {

const Value& rewards() { return KuaFuTongTianControl::row(1)["rank_award"]; }

// A player in the ranking, or a range of places in the list of the rewards.
struct Place {
    AbroadRanked row{};
    std::string paim = {};  // the range as text, such as 4-10; empty for a player

    Place(AbroadRanked row = {}, std::string paim = {}) : row(std::move(row)), paim(std::move(paim)) {}
};

const ScriptShape<Place> shownPlace([](const Place& place) {
    ScriptValue record = toScript(place.row);
    record.object()->set("paim", place.paim);
    return record;
});

struct KuafuTongTianPaiListItem : kuafutttpaiming_listUI {
    BaseBoxpanel& award = addOver<BaseBoxpanel>(rewardSlot, 4, 1);

    KuafuTongTianPaiListItem() {}
    // Shows a place with its reward. The first three places have a medal instead of a number.
    void dataSource(const Place& place) {
        constexpr int32_t medals = 3;
        const AbroadRanked& row = place.row;
        bool hasArrived = row.index > 0;  // the place is 0 until the server has sent it
        bool hasMedal = hasArrived && row.index <= medals;
        showIf(hasMedal, placeClip, crownClip);
        showIf(hasArrived && !hasMedal, placeLabel);
        if (hasMedal) {
            placeClip.index(row.index - 1);
            crownClip.index(row.index - 1);
        }
        showPlayer(place);
        int awardRow = std::max(MoreUtil::rankOf(rewards()["rank1"], row.index), 0);
        setAwaditem(award, rewards()["award_item1"][awardRow], rewards()["award_num1"][awardRow]);
    }
    // A range of places has no player, and a place that nobody has reached has neither a floor nor a server.
    void showPlayer(const Place& place) {
        const AbroadRanked& row = place.row;
        bool isRange = !place.paim.empty();
        placeLabel.text(isRange ? place.paim : std::to_string(row.index));
        nameLabel.text(isRange ? "" : row.name);
        std::string floor = row.id ? std::to_string(row.value) : "无";
        std::string server = row.id ? serverOf(row.id) : "无";
        floorLabel.text(isRange ? "" : floor);
        serverLabel.text(isRange ? "" : server);
    }
    static std::string serverOf(int64_t role) {
        return table("qufu_show")[static_cast<int32_t>(serverOfRole(role))].s();
    }
};

// The page with the ranking of the demon tower, and with the rewards for the places.
class KuaFuTongTianTaPaiHangView : public kuafutttpaimingUI {
public:
    KuaFuTongTianTaPaiHangView() {
        tabs_.addBtnArr({&rankingTab, &rewardsTab});
        click(closeButton, [this] { removeSelf(); });
        addEvent(Events::updatakuafu_tongrank_info2, &KuaFuTongTianTaPaiHangView::setData);
        std::vector<Place> ranges;
        for (const Value& range : rewards()["rank1"].items())
            ranges.emplace_back(AbroadRanked{range[0].i()}, range[0].s() + "-" + range[1].s());
        rewardsList.array<KuafuTongTianPaiListItem>(ranges);
    }
    void addedToStage() override {
        tabs_.setindex(0, true);
        places_.begin({1});
    }

private:
    void choose(int tab) {
        showIf(tab == 0, rankingList, nameCaption, serverCaption, floorCaption);
        showIf(tab == 1, rewardsList);
    }
    void setData(const std::vector<AbroadRanked>& rows, int32_t total, int32_t own, bool,
                 const AbroadRankingAsk& asked) {
        ownPlaceLabel.text(std::to_string(own));
        places_.came(asked, {rows.begin(), rows.end()}, total);
    }

    TabPane& tabs_ = add<TabPane>(then(&KuaFuTongTianTaPaiHangView::choose), false);
    PagedList<KuafuTongTianPaiListItem, Place, AbroadRankingAsk> places_{
        rankingList,
        then([](const AbroadRankingAsk& query) { SendEvent(Events::send_kuafutongtian_RankInfo, query); })};
};

const Registered<KuaFuTongTianTaPaiHangView> kuaFuTongTianTaPaiHangView;
// For scripts.
const OfferRow<KuafuTongTianPaiListItem> climberRow([](const Value& record) {
    return Place(fromScript<AbroadRanked>(fromValue(record)), record.s("paim"));
});

}  // namespace
