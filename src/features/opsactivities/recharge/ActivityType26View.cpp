#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/Definitions.h"
#include "kuafuxiaofei_listUI.h"
#include "kuafuxiaofeiUI.h"
#include "paimingjiangliUI.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/OfferRow.h"

namespace {

struct Place {
    int32_t place;
    std::string name, server;
};
Place placeOf(const ActivityRow& row) {
    constexpr int32_t idsPerServer = 100000;
    std::vector<std::string_view> fields = placeIn(*row.activity, static_cast<size_t>(row.index));
    if (fields.size() < 2 || fields[0].empty())
        return {row.row.info3, language(Texts::unranked), language(Texts::unranked)};
    auto server = static_cast<int32_t>(Value(std::string(fields[1])).d() / idsPerServer);
    return {row.row.info3, std::string(fields[0]), table("qufu_show")[server].s()};
}
struct ActivityType26ListItem : kuafuxiaofei_listUI {
    void dataSource(const Place& who) {
        constexpr int32_t medals = 3;
        showIf(who.place <= medals, paiming1);
        showIf(who.place > medals, lab_pm1);
        paiming1.index(std::clamp(who.place, 1, medals) - 1);
        lab_pm1.text(std::to_string(who.place));
        lab_name.text(who.name);
        lab_qf.text(who.server);
    }
};

struct PrizeOfPlaces {
    std::string places;
    std::vector<ItemCount> items;
};
struct ActivityType26ListItem2 : paimingjiangliUI {
    BaseBoxpanel& awards = addOver<BaseBoxpanel>(img_wp1, 5, 1, SlotLook{.offx = 0});

    void dataSource(const PrizeOfPlaces& prize) {
        lab_pm1.text(prize.places);
        setAwaditem(awards, prize.items);
    }
};

// Who buys or spends the most. The prizes come by mail when it is over.
struct ActivityType26View : ActivityPage<kuafuxiaofeiUI> {
    void redraw() override {
        tou.show(activity);
        std::vector<Place> places;
        for (const ActivityRow& row : rowsOf(activity)) places.push_back(placeOf(row));
        list_cz.array<ActivityType26ListItem>(std::move(places));
        showPrizes();
        if (activity.itemObjArr.empty()) return;
        clip_num.text(std::to_string(activity.itemObjArr.front().info2));
        const ActivityItemOV& last = activity.itemObjArr.back();  // it tells of the player himself
        lab_name.text(last.myInfo1 > 0 ? std::to_string(last.myInfo1) : "未上榜");
        lab_xh.text(std::to_string(last.myInfo2));
        xiaofei2.text(activity.type == ActivityVO::RankBySpending ? "当前消耗钻石:" : "当前充值钻石:");
    }
    void showPrizes() {
        const Value* found = nullptr;
        for (const Value& row : table("backstage_award_info")[activity.type].items())
            if (row.i("award_index") == activity.award) found = &row;
        if (!found) return;
        std::vector<PrizeOfPlaces> prizes;
        for (const Value& range : (*found)["sub_item"].items()) {
            int32_t from = range[0].i(), to = range[1].i();
            if (from < 1 || from > static_cast<int32_t>(activity.itemObjArr.size())) continue;
            prizes.push_back({std::to_string(from) + (from == to ? "" : "--" + std::to_string(to)),
                              activity.itemObjArr[static_cast<size_t>(from) - 1].items});
        }
        list_pmjl.array<ActivityType26ListItem2>(std::move(prizes));
    }
};

const ActivityTab<ActivityType26View> acrossServers(ActivityVO::RankByRecharge, ActivityVO::RankBySpending);
const OfferRow<ActivityType26ListItem> placeAbroadRow([](const Value& told) {
    return placeOf(fromScript<ActivityRow>(fromValue(told)));
});
const OfferRow<ActivityType26ListItem2> prizeOfPlacesRow([](const Value& told) {
    PrizeOfPlaces prize{told.s("pm"), {}};
    for (int i = 0; i < static_cast<int>(told["item_arr"].size()); ++i)
        prize.items.push_back({told["item_arr"][i].i(), told["item_conts"][i].i()});
    return prize;
});

}  // namespace
