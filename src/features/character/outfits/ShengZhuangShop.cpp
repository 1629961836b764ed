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

constexpr int32_t offeredType = 2;

bool canDuihuan(int32_t cid) { return Needed(ShenZhuangControl::rowOf(cid)).isThere(); }
bool calls(int32_t cid) { return canDuihuan(cid) && whyInVain(cid).empty(); }

// What the shop has for the player today.
std::vector<int32_t> offers() {
    std::vector<int32_t> all;
    for (const Value::Field& row : table("shenzhuang_hc").fields()) {
        bool isThere = row.value.i("show_type") == offeredType &&
                       DateUtil::kfDayNum() >= row.value.i("xianshitianshu") && hasReached(row.value.i("sfxianshi"));
        const Value& item = table("item")[row.key.s()];
        if (isThere && item.i("equip_lvl") == 1 && isFor(item, session<UserData>().getBaseFun()))
            all.push_back(row.key.i());
    }
    sortBy(all, [](int32_t cid) { return ShenZhuangControl::rowOf(cid).i("paixu"); });
    return all;
}

struct SzShopItem : duihuan_itemUI {
    SzShopItem() { img_wuping.showTips = false; }
    void dataSource(int32_t cid) {
        const Value& row = ShenZhuangControl::rowOf(cid);
        img_wuping.show(cid);
        if (Node3D* kind = img_wuping.getChildByName("type")) kind->visible(false);  // all here are of one
        number_2.text(table("item")[cid].s("name"));
        img_1.skin("png.shenzhuang." + row.s("sub_item"));
        number_1.text(Needed(row).name() + "x" + row.s("sub_num"));
        followTishi(*this, 5, 5, [cid] { return calls(cid); });
    }
    void dataSource(const Value& row) override { dataSource(row.i("id")); }  // a script's list
};

// First pieces of the divine outfit, several at a time, for what one makes them of.
struct ShengZhuangShop : shenzhuang_duihuanUI {
    ShopNumControl count{btn_jia, btn_jian, lab_bangding, then(&ShengZhuangShop::showCost)};
    ProTextShow attributes;
    int32_t chosen = 0;
    BaseControl server_;

    ShengZhuangShop() {
        attributes.setArr(lab_sx, lab_);
        list_shang.selectHandler(then([this](int place) {
            if (auto* cid = list_shang.getItem<int32_t>(place)) select(*cid);
        }));
        list_shang.clickRest = true;
        click(btn_zidong, &ShengZhuangShop::exchange);
        addEvent(Events::eqdata_update, [this] {
            list_shang.refresh();
            showHeld();
        });
        count.emptied = 1;
        server_.reply(makeOutfit, [this](Asked<int32_t> made, const Asked<OwnSlot>&, Asked<int32_t>) {
            if (made == chosen) count.setNum(1);
        });
    }
    void startOver() override { chosen = 0; }  // and how many of it
    void dataSource(const Value&) override {
        auto all = offers();
        showIf(!all.empty(), page);
        list_shang.array<SzShopItem>(all);
        list_shang.selectedIndex(0);
    }

    Needed cost() const { return Needed(ShenZhuangControl::rowOf(chosen)); }
    void select(int32_t cid) {
        if (chosen != cid) {
            chosen = cid;
            count.setNum(1);
        }
        EquipVO piece(cid);
        img_wp.show(piece.cid);
        lab_wupin.text(piece.name);
        lab_zhanli.text("战力 " + std::to_string(ZhanDouLi::getEqVoValue(&piece)));
        attributes.setRegText(piece.property, piece.job ? piece.job : myself().faction);
        lab_xh.text(cost().name());
        showHeld();
    }
    void showHeld() {
        btn_zidong.label(canDuihuan(chosen) ? "兑换" : "获取途径");
        count.MaxNum = std::max(1, toInt(1. * cost().held() / std::max(cost().count, 1)));
        if (count.getNum() > count.MaxNum) count.setNum(count.MaxNum);
        showCost();
    }
    int64_t needed() const { return int64_t{count.getNum()} * cost().count; }
    void showCost() {
        lab_yy.text(std::to_string(cost().held()) + "/" + std::to_string(needed()));
        lab_yy.color(canDuihuan(chosen) ? Color::GREEN : Color::RED);
    }
    void exchange() {
        if (!canDuihuan(chosen)) return Prompts::showKuaiJie("shenzhuanghecheng");
        MyAlert({exchanging, chosen, count.getNum()});
    }
    static Asking exchanging(int32_t cid, int count) {
        if (!canDuihuan(cid)) return {};
        Needed cost(ShenZhuangControl::rowOf(cid));
        return Deal{{{cost.cid, int64_t{count} * cost.count}}, {{cid, count}}}.asking(
            language(Texts::askToExchange, Deal::sum, Deal::name, Price(cid, count).text()),
            {[](int32_t cid, int32_t count) { session<ShenZhuangControl>().s_hecheng(cid, {}, count); }, cid, count});
    }
};

const Registered<ShengZhuangShop> shengZhuangShop;
const RedDot exchangeWaits("rongzhuang", 3, [] { return any(offers(), calls); });

// For scripts.
const OfferAs exchanges("ShenZhuangControl.canDuihuan", canDuihuan);
const OfferMember shownAnew("setData", [](ShengZhuangShop& shop) { shop.dataSource(Value()); });

}  // namespace
