#include "base/number.h"
#include "duihuan_itemUI.h"
#include "features/character/outfits/messages.h"
#include "features/character/outfits/ShenZhuangControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/isFor.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "screens/Deal.h"
#include "screens/panels/rules.h"
#include "screens/texts.h"
#include "screens/whyDear.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/ShopNumControl.h"
#include "script/Offer.h"
#include "shenzhuang_duihuanUI.h"

namespace {

// Whether the player has the materials for a piece.
bool canDuihuan(int32_t cid) { return Needed(ShenZhuangControl::rowOf(cid)).isThere(); }
// Whether the piece gets a red dot: the player can have it, and it would be useful to him.
bool hasDot(int32_t cid) { return canDuihuan(cid) && whyInVain(cid).empty(); }

// Whether the shop has this row of the table for the player today.
bool isOffered(const Value::Field& row) {
    constexpr int32_t soldInShop = 2;
    int32_t firstDay = row.value.i("xianshitianshu"), neededLevel = row.value.i("sfxianshi");
    bool isSold = row.value.i("show_type") == soldInShop && DateUtil::kfDayNum() >= firstDay;
    if (!isSold || !hasReached(neededLevel)) return false;
    const Value& item = table("item")[row.key.s()];
    return item.i("equip_lvl") == 1 && isFor(item, session<UserData>().getBaseFun());
}
// The kinds of pieces that the shop has for the player today.
std::vector<int32_t> offers() {
    std::vector<int32_t> cids;
    for (const Value::Field& row : table("shenzhuang_hc").fields())
        if (isOffered(row)) cids.push_back(row.key.i());
    sortBy(cids, [](int32_t cid) { return ShenZhuangControl::rowOf(cid).i("paixu"); });
    return cids;
}

// A row in the list of the shop.
struct SzShopItem : duihuan_itemUI {
    SzShopItem() { itemBox.showTips = false; }
    void dataSource(int32_t cid) {
        const Value& row = ShenZhuangControl::rowOf(cid);
        itemBox.show(cid);
        Node3D* kindIcon = itemBox.getChildByName("type");
        if (kindIcon) kindIcon->visible(false);  // all items of the shop are of the same kind
        nameLabel.text(table("item")[cid].s("name"));
        materialIcon.skin("png.shenzhuang." + row.s("sub_item"));
        materialLabel.text(Needed(row).name() + "x" + row.s("sub_num"));
        followTishi(*this, 5, 5, [cid] { return hasDot(cid); });
    }
    void dataSource(const Value& row) override { dataSource(row.i("id")); }  // a row from a script
};

// The shop in which the player exchanges materials for first pieces of the divine outfit. He can take several at once.
struct ShengZhuangShop : shenzhuang_duihuanUI {
    ShopNumControl count{moreButton, fewerButton, countInput, then(&ShengZhuangShop::showCost)};
    ProTextShow attributes;
    int32_t selectedCid = 0;
    BaseControl server_;

    ShengZhuangShop() {
        attributes.setArr(attributeLabel, valueLabel);
        shopList.selectHandler(then([this](int row) {
            if (auto* cid = shopList.getItem<int32_t>(row)) select(*cid);
        }));
        shopList.clickRest = true;
        click(exchangeButton, &ShengZhuangShop::exchange);
        addEvent(Events::eqdata_update, [this] {
            shopList.refresh();
            showHeld();
        });
        count.emptied = 1;
        server_.reply(makeOutfit, [this](Asked<int32_t> madeCid, const Asked<OwnSlot>&, Asked<int32_t>) {
            if (madeCid == selectedCid) count.setNum(1);
        });
    }
    void startOver() override { selectedCid = 0; }  // so that select() also sets the count to 1
    void dataSource(const Value&) override {
        auto cids = offers();
        showIf(!cids.empty(), detailsBox);
        shopList.array<SzShopItem>(cids);
        shopList.selectedIndex(0);
    }

    Needed cost() const { return Needed(ShenZhuangControl::rowOf(selectedCid)); }  // the materials for one piece
    // Shows the details of a piece. If another piece was selected before, the count is set to 1.
    void select(int32_t cid) {
        if (selectedCid != cid) {
            selectedCid = cid;
            count.setNum(1);
        }
        EquipVO piece(cid);
        itemBox.show(piece.cid);
        nameLabel.text(piece.name);
        powerLabel.text("战力 " + std::to_string(ZhanDouLi::getEqVoValue(&piece)));
        attributes.setRegText(piece.property, piece.job ? piece.job : myself().faction);
        materialCaption.text(cost().name());
        showHeld();
    }
    void showHeld() {
        exchangeButton.label(canDuihuan(selectedCid) ? "兑换" : "获取途径");
        count.MaxNum = std::max(1, toInt(1. * cost().held() / std::max(cost().count, 1)));
        if (count.getNum() > count.MaxNum) count.setNum(count.MaxNum);
        showCost();
    }
    void showCost() {
        int64_t needed = int64_t{count.getNum()} * cost().count;
        materialLabel.text(std::to_string(cost().held()) + "/" + std::to_string(needed));
        materialLabel.color(canDuihuan(selectedCid) ? Color::GREEN : Color::RED);
    }
    void exchange() {
        if (!canDuihuan(selectedCid)) return Prompts::showKuaiJie("shenzhuanghecheng");
        MyAlert({askToExchange, selectedCid, count.getNum()});
    }
    static Asking askToExchange(int32_t cid, int count) {
        if (!canDuihuan(cid)) return {};
        Needed cost(ShenZhuangControl::rowOf(cid));
        Deal deal{.costs = {{cost.cid, int64_t{count} * cost.count}}, .brings = {{cid, count}}};
        auto exchange = [](int32_t cid, int32_t count) { session<ShenZhuangControl>().make(cid, {}, count); };
        return deal.asking(language(Texts::askToExchange, Deal::sum, Deal::name, Price(cid, count).text()),
                           {exchange, cid, count});
    }
};

const Registered<ShengZhuangShop> shengZhuangShop;
const RedDot exchangeWaits("rongzhuang", 3, [] { return any(offers(), hasDot); });

// For scripts.
const OfferAs exchanges("ShenZhuangControl.canDuihuan", canDuihuan);
const OfferMember shownAnew("setData", [](ShengZhuangShop& shop) { shop.dataSource(Value()); });

}  // namespace
