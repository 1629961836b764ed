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

// An artifact that the player can rent.
struct Rental {
    ShownRow row;
    int32_t price;                         // less than the full price if the player has rented a lower one
    bool isBelow;                          // he has rented a better one
    bool isUpgrade;                        // he has rented a lower one
    int attribute = Strength::MoreDamage;  // the attribute that the artifact raises; -1 for none
    int32_t privilege = 0;                 // the privilege that it needs
};

class XinShenQiListItem : public tehui_shenqizulin_listUI {
public:
    XinShenQiListItem() {
        click(rentButton, &XinShenQiListItem::rent);
        click(upgradeButton, &XinShenQiListItem::rent);
    }
    // Shows the artifact with its halo, and how many per cent it adds to the player's damage or to another attribute.
    void dataSource(const Rental& rental) {
        rental_ = rental;
        int32_t cid = rental.row.data.i("get_condition1");
        const Value& item = table("item")[cid];
        artifactSlot.show(cid);
        std::string halo = rental.row.data.s("special_condition_desc");
        if (!halo.empty()) halo_.setSourcedata("effect", halo, true);
        showIf(!halo.empty(), halo_);
        nameLabel.text(item.s("name"));
        bool hasBonus = rental.attribute >= 0;
        int32_t bonus = hasBonus ? item["property"][rental.attribute].i() : 0;  // 100 stands for 1%
        bonusLabel.text(std::to_string(bonus / 100) + "%");
        showOffer();
    }

    void dataSource(const ShownRow& row);  // called when a script's list has this row

private:
    void showOffer() {
        bool isRented = rental_.row.isDone(), isOffered = !isRented && !rental_.isBelow;
        showIf(rental_.privilege > 0 && !isRented, privilegeLabel);
        privilegeLabel.text(
            language(Texts::privilegeNeeded, ItemConst::TeQuanName(std::max(rental_.privilege, 1) - 1)));
        priceLabel.text(std::to_string(rental_.price));
        showIf(isOffered, ingotIcon, priceLabel);
        showIf(isOffered && !rental_.isUpgrade, rentButton);
        showIf(isOffered && rental_.isUpgrade, upgradeButton);
        showIf(isRented, rentedImage);
    }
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

    GameClip2D& halo_ = haloView.add<GameClip2D>();
    Rental rental_{};
};

// The place of the best artifact that the player has rented, among those below `place`. -1 if there is none. The
// artifacts are sorted from the weakest to the best.
int32_t rentedBelow(const std::vector<ShownRow>& artifacts, int32_t place) {
    int32_t best = -1;
    for (const ShownRow& row : artifacts)
        if (row.isDone() && row.place < place) best = row.place;
    return best;
}
// The full price without what the player has paid for the best rented one below it.
int32_t priceOf(const std::vector<ShownRow>& artifacts, int32_t place, int32_t fullPrice) {
    int32_t rented = rentedBelow(artifacts, place);
    int32_t paid = rented < 0 ? 0 : artifacts[static_cast<size_t>(rented)].data.i("get_condition1_num");
    return std::max(0, fullPrice - paid);
}

Rental rentalOf(const std::vector<ShownRow>& artifacts, const ShownRow& row) {
    int32_t bestRented = rentedBelow(artifacts, INT32_MAX);
    bool isBelow = row.place < bestRented;
    bool isUpgrade = row.isDue() && bestRented >= 0 && row.place > bestRented;
    return {row, priceOf(artifacts, row.place, row.data.i("get_condition1_num")), isBelow, isUpgrade};
}
void XinShenQiListItem::dataSource(const ShownRow& row) { dataSource(rentalOf(activityRows(row.hid, row.ptype), row)); }

// The page on which the player rents an artifact (神器租赁). When he changes to a better one, he pays only the
// difference.
struct XinShenQiZhuLingView : tehui_shenqizulinUI, ActivityRowsPanel {
    void redraw() override {
        descriptionLabel.text(info().s("activity_desc"));
        std::vector<ShownRow> artifacts = rows();
        std::vector<Rental> rentals;
        for (const ShownRow& row : artifacts) rentals.push_back(rentalOf(artifacts, row));
        if (!rentals.empty()) rentalList.array<XinShenQiListItem>(std::move(rentals));
    }
};
// A second kind of page, in which each artifact has its full price and needs a privilege. Only packages use it.
struct XinShenQiZuLingList2 : XinShenQiListItem {
    void dataSource(const ShownRow& row) {
        constexpr int attributes[] = {Strength::MoreDamage, Strength::MoreCoins, Strength::LessDamage};
        int attribute = row.place < 3 ? attributes[row.place] : -1;
        int32_t price = row.data.i("get_condition1_num"), privilege = row.data.i("special_condition");
        XinShenQiListItem::dataSource(Rental{row, price, false, false, attribute, privilege});
    }
};
struct XinShenQiZuLingView2 : tehui_shenqizulinUI, ActivityRowsPanel {
    void redraw() override {
        descriptionLabel.text(info().s("activity_desc"));
        std::vector<ShownRow> rentals = rows();
        if (!rentals.empty()) rentalList.array<XinShenQiZuLingList2>(std::move(rentals));
    }
};
const ActivityKind<XinShenQiZhuLingView> xinShenQiZhuLingView(34);
const Registered<XinShenQiZuLingView2> xinShenQiZuLingView2;
const OfferRow<XinShenQiListItem, ShownRow> rentalRow;
const OfferRow<XinShenQiZuLingList2, ShownRow> otherRentalRow;

// Whether the player can rent a better artifact than the best one that he has. The rows are sorted from the weakest to
// the best, so a rented one cancels the offers before it.
bool isBetterOffered() {
    using All = XinHuoDongGanS;
    bool isOffered = false;
    for (const auto& [row, index] : session<All>().getOtherHDArr(All::shenqiZuLinId)) {
        int32_t state = session<All>().stateOf(All::shenqiZuLinId, index);
        if (state == XinHuoDong::Claimable) isOffered = true;
        if (state >= XinHuoDong::Taken) isOffered = false;
    }
    return isOffered;
}
const ActivityRule rentalRule(XinHuoDongGanS::shenqiZuLinId, isBetterOffered);

// For scripts.
std::vector<ShownRow> rentals() { return activityRows(XinHuoDongGanS::shenqiZuLinId, 0); }
const OfferAs rentalRules[] = {
    {"XinHuoDongGanS.isZuLinIndex", [] { return rentedBelow(rentals(), INT32_MAX); }},
    {"XinHuoDongGanS.ZulinSinglePric", [](int32_t place, int32_t price) { return priceOf(rentals(), place, price); }},
};

}  // namespace
