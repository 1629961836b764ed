#include "features/crossserver/duels/DuelControl.h"
#include "features/crossserver/duels/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "kuafurongyao_1v1_sdUI.h"
#include "screens/Deal.h"
#include "shangcheng_item2UI.h"
#include "shoucang_anniuUI.h"
#include "velm/OfferRow.h"

namespace {

// A tab of the shop, for the wares of one grade.
struct pkListItem : shoucang_anniuUI {
    void dataSource(const std::string& grade) { lab_name.text(grade); }
};

struct Ware {
    int32_t cid;
    double money;
    int32_t index;  // the grade that the player needs to buy it
};
struct pkShopItem : shangcheng_item2UI {
    Ware ware{};

    pkShopItem() { click(buyButton, &pkShopItem::buy); }
    void dataSource(const Ware& shown) {
        ware = shown;
        wareSlot.show(ware.cid);
        nameLabel.text(nameOf(ware.cid));
        priceLabel.text(MoneyUtil::getMoneyShowStr(ware.money));
    }
    static std::string nameOf(int32_t cid) { return table("item")[cid].s("name"); }
    void buy() {
        constexpr int32_t gradeTooLowText = 215339;
        const auto& duels = session<DuelControl>();
        int32_t highestGrade = DuelControl::getIndexByJifen(duels.getMaxJIFEN());
        if (highestGrade < ware.index) return alertLanguage(gradeTooLowText);
        auto askToBuy = [](int32_t cid, double money) -> Asking {
            return Deal{{{MoneyUtil::RONGYAOBI, money}}, {{cid, 1}}}.buying({Events::S_1V1BuyShop, cid});
        };
        MessageAlert({askToBuy, ware.cid, ware.money}, {.cancel = true, .id = Again::Shop});
    }
};

// The shop for coins of honour. It shows the wares of all grades, but the player can buy only those up to his own
// grade.
class pkShopView : public kuafurongyao_1v1_sdUI {
public:
    pkShopView() {
        std::vector<std::string> grades;
        for (size_t i = 0; i < DuelControl::jifenArr().size(); ++i)
            grades.push_back(DuelControl::getStrByIndex(static_cast<int32_t>(i)));
        gradesList.selectHandler(then(&pkShopView::showGrade));
        gradesList.clickRest = true;
        gradesList.array<pkListItem>(grades);
        redrawOn(Events::UpDateRONGYAO, &pkShopView::showCoins);
    }
    void dataSource(const Value&) override {
        gradesList.choose(0);
        showCoins();
    }

private:
    // Whether the player can use the item. An item for all classes has 0 as its class, and the same holds for the
    // gender.
    static bool isFor(const Value& item) {
        int32_t playersClass = session<UserData>().getBaseFun();
        bool suitsClass = !item.i("job") || item.i("job") == playersClass;
        bool suitsGender = !item.i("sex") || item.i("sex") == myself().gender;
        return suitsClass && suitsGender;
    }
    void showGrade(int grade) {
        if (grade < 0) return;
        std::vector<Ware> wares;
        for (const Value& row : table("kf_config")["shop"][grade + 1].items())
            if (isFor(table("item")[row.s("item_id")])) wares.push_back({row.i("item_id"), row.d("sub_num"), grade});
        waresList.array<pkShopItem>(wares);
    }
    void showCoins() { coinsLabel.text(std::to_string(session<DuelControl>().money)); }
};

const Registered<pkShopView> pkShopViewRow;
const OfferRow<pkListItem, std::string> tabRow;
const OfferRow<pkShopItem, Ware> wareRow;

}  // namespace
