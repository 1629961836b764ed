#include "animations/GameClip2D.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemConst.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Strength.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/checkPrivilege.h"
#include "screens/texts.h"
#include "script/Offer.h"
#include "tehui_shenqizulin_listUI.h"
#include "tehui_shenqizulinUI.h"
#include "velm/OfferRow.h"

namespace {

constexpr int32_t betterOwnedText = 215402;

// What it still costs when a lower one is rented already.
struct Rental {
    ShownRow row;
    int32_t price;
    bool isBelow;  // a better one is rented
    bool isUpgrade;
    int attribute = Strength::MoreDamage;  // that it raises; -1: none
    int32_t privilege = 0;                 // that it takes
};

class XinShenQiListItem : public tehui_shenqizulin_listUI {
public:
    XinShenQiListItem() {
        click(but_gm, &XinShenQiListItem::rent);
        click(but_sj, &XinShenQiListItem::rent);
    }
    void dataSource(const Rental& rental) {
        rental_ = rental;
        int32_t cid = rental.row.data.i("get_condition1");
        const Value& item = table("item")[cid];
        img_item.show(cid);
        std::string halo = rental.row.data.s("special_condition_desc");
        if (!halo.empty()) halo_.setSourcedata("effect", halo, true);
        showIf(!halo.empty(), halo_);
        lab_name.text(item.s("name"));
        int32_t bonus = rental.attribute < 0 ? 0 : item["property"][rental.attribute].i();
        lab_jc.text(std::to_string(bonus / 100) + "%");
        showIf(rental.privilege > 0 && !rental.row.isDone(), lab_tqdj);
        lab_tqdj.text(language(Texts::privilegeNeeded, ItemConst::TeQuanName(std::max(rental.privilege, 1) - 1)));
        base_price.text(std::to_string(rental.price));
        bool isOffered = !rental.row.isDone() && !rental.isBelow;
        showIf(isOffered, yb, base_price);
        showIf(isOffered && !rental.isUpgrade, but_gm);
        showIf(isOffered && rental.isUpgrade, but_sj);
        showIf(rental.row.isDone(), yizulin);
    }

    void dataSource(const ShownRow& row);  // in a list of a script

private:
    void rent() {
        if (rental_.isBelow) return alertLanguage(betterOwnedText);
        if (!checkPrivilege(rental_.privilege)) return;
        auto renting = [](const ShownRow& row, int32_t price, bool isUpgrade) {
            std::string name = table("item")[row.data.i("get_condition1")].s("name");
            return row.asking("确定花费{0}" + std::string(isUpgrade ? "升级为" : "租用") + name + "吗？",
                              {MoneyUtil::Yuanbao, price});
        };
        MessageAlert({renting, rental_.row, rental_.price, rental_.isUpgrade}, {.cancel = true});
    }

    GameClip2D& halo_ = view_clip.add<GameClip2D>();
    Rental rental_{};
};

// The best one below this place that he has rented; -1: none.
int32_t rentedBelow(const std::vector<ShownRow>& all, int32_t place) {
    int32_t best = -1;
    for (const ShownRow& row : all)
        if (row.isDone() && row.place < place) best = row.place;
    return best;
}
int32_t priceOf(const std::vector<ShownRow>& all, int32_t place, int32_t price) {
    int32_t rented = rentedBelow(all, place);
    int32_t paid = rented < 0 ? 0 : all[static_cast<size_t>(rented)].data.i("get_condition1_num");
    return std::max(0, price - paid);
}

Rental rentalOf(const std::vector<ShownRow>& all, const ShownRow& row) {
    int32_t best = rentedBelow(all, INT32_MAX);
    return {row, priceOf(all, row.place, row.data.i("get_condition1_num")), row.place < best,
            row.isDue() && best >= 0 && row.place > best};
}
void XinShenQiListItem::dataSource(const ShownRow& row) { dataSource(rentalOf(activityRows(row.hid, row.ptype), row)); }

// Weapons of legend for rent. Who takes a better one pays only the difference.
struct XinShenQiZhuLingView : tehui_shenqizulinUI, ActivityRowsPanel {
    void redraw() override {
        lab_ms.text(info().s("activity_desc"));
        std::vector<ShownRow> all = rows();
        std::vector<Rental> rentals;
        for (const ShownRow& row : all) rentals.push_back(rentalOf(all, row));
        if (!rentals.empty()) list_chengjiu.array<XinShenQiListItem>(std::move(rentals));
    }
};
// The other kind, which no activity shows yet: each one has its full price and wants a privilege.
struct XinShenQiZuLingList2 : XinShenQiListItem {
    void dataSource(const ShownRow& row) {
        constexpr int attributes[] = {Strength::MoreDamage, Strength::MoreCoins, Strength::LessDamage};
        XinShenQiListItem::dataSource(Rental{row, row.data.i("get_condition1_num"), false, false,
                                             row.place < 3 ? attributes[row.place] : -1,
                                             row.data.i("special_condition")});
    }
};
struct XinShenQiZuLingView2 : tehui_shenqizulinUI, ActivityRowsPanel {
    void redraw() override {
        lab_ms.text(info().s("activity_desc"));
        std::vector<ShownRow> rentals = rows();
        if (!rentals.empty()) list_chengjiu.array<XinShenQiZuLingList2>(std::move(rentals));
    }
};
const ActivityKind<XinShenQiZhuLingView> xinShenQiZhuLingView(34);
const Registered<XinShenQiZuLingView2> xinShenQiZuLingView2;
const OfferRow<XinShenQiListItem, ShownRow> rentalRow;
const OfferRow<XinShenQiZuLingList2, ShownRow> otherRentalRow;

// Whoever has a good one needs none that is worse.
bool isBetterOffered() {
    using All = XinHuoDongGanS;
    bool isOffered = false;
    for (const auto& [row, index] : session<All>().getOtherHDArr(All::shenqiZuLinId)) {
        int32_t state = session<All>().stateOf(All::shenqiZuLinId, index);
        isOffered = state == XinHuoDong::Claimable || (isOffered && state < XinHuoDong::Taken);
    }
    return isOffered;
}
const ActivityRule better(XinHuoDongGanS::shenqiZuLinId, isBetterOffered);

// For scripts.
std::vector<ShownRow> rentals() { return activityRows(XinHuoDongGanS::shenqiZuLinId, 0); }
const OfferAs rentalRules[] = {
    {"XinHuoDongGanS.isZuLinIndex", [] { return rentedBelow(rentals(), INT32_MAX); }},
    {"XinHuoDongGanS.ZulinSinglePric", [](int32_t place, int32_t price) { return priceOf(rentals(), place, price); }},
};

}  // namespace
