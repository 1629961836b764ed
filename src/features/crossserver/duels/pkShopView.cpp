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

struct pkListItem : shoucang_anniuUI {
    void dataSource(const std::string& grade) { lab_name.text(grade); }
};

struct Ware {
    int32_t cid;
    double money;
    int32_t index;  // of the grade that one must have reached
};
struct pkShopItem : shangcheng_item2UI {
    Ware ware{};

    pkShopItem() { click(btn_sd, &pkShopItem::buy); }
    void dataSource(const Ware& shown) {
        ware = shown;
        item1.show(ware.cid);
        lab_name.text(nameOf(ware.cid));
        lab_yb.text(MoneyUtil::getMoneyShowStr(ware.money));
    }
    static std::string nameOf(int32_t cid) { return table("item")[cid].s("name"); }
    void buy() {
        constexpr int32_t tooLow = 215339;
        const auto& duels = session<DuelControl>();
        if (DuelControl::getIndexByJifen(duels.getMaxJIFEN()) < ware.index) return alertLanguage(tooLow);
        auto buying = [](int32_t cid, double money) -> Asking {
            return Deal{{{MoneyUtil::RONGYAOBI, money}}, {{cid, 1}}}.buying({Events::S_1V1BuyShop, cid});
        };
        MessageAlert({buying, ware.cid, ware.money}, {.cancel = true, .id = Again::Shop});
    }
};

// Sells for coins of honour: everybody sees all of it, but buys only what his grade allows.
class pkShopView : public kuafurongyao_1v1_sdUI {
public:
    pkShopView() {
        std::vector<std::string> grades;
        for (size_t i = 0; i < DuelControl::jifenArr().size(); ++i)
            grades.push_back(DuelControl::getStrByIndex(static_cast<int32_t>(i)));
        btnbox.selectHandler(then(&pkShopView::showGrade));
        btnbox.clickRest = true;
        btnbox.array<pkListItem>(grades);
        redrawOn(Events::UpDateRONGYAO, &pkShopView::showCoins);
    }
    void dataSource(const Value&) override {
        btnbox.choose(0);
        showCoins();
    }

private:
    static bool isFor(const Value& item) {
        auto suits = [&](const char* field, int32_t own) { return !item.i(field) || item.i(field) == own; };
        return suits("job", session<UserData>().getBaseFun()) && suits("sex", myself().gender);
    }
    void showGrade(int grade) {
        if (grade < 0) return;
        std::vector<Ware> wares;
        for (const Value& row : table("kf_config")["shop"][grade + 1].items())
            if (isFor(table("item")[row.s("item_id")])) wares.push_back({row.i("item_id"), row.d("sub_num"), grade});
        list_shang.array<pkShopItem>(wares);
    }
    void showCoins() { lab_bangding.text(std::to_string(session<DuelControl>().money)); }
};

const Registered<pkShopView> pkShopViewRow;
const OfferRow<pkListItem, std::string> tabRow;
const OfferRow<pkShopItem, Ware> wareRow;

}  // namespace
