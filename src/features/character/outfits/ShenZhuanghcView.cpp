#include "features/character/outfits/events.h"
#include "features/character/outfits/messages.h"
#include "features/character/outfits/QiLingData.h"
#include "features/character/outfits/ShenZhuangControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/panels/cheakOpenDay.h"
#include "screens/panels/SystemOpen.h"
#include "screens/whyDear.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/UIeffadd.h"
#include "screens/widgets/User_eq.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "shenzhuang_hcUI.h"
#include "shenzhuang_zbUI.h"
#include "velm/ObjFilterUtil.h"
#include "world/notices/events.h"

namespace {

const ScriptEvent<> fanhui_shenzhuang_hechegn("fanhui_shenzhuang_hechegn");
using Kind = ShenZhuangControl::Kind;
constexpr int32_t howToGet = 215525;

// The slots of an outfit, and what the chosen piece becomes. The third page is for what the player's other classes
// wear.
struct ShenZhuangView : shenzhuang_zbUI {
    ShenZhuangControl& control = session<ShenZhuangControl>();
    TabPane& classes = add<TabPane>(then(&ShenZhuangView::showClass), false);
    QiLingData& spirits = session<QiLingData>();
    BaseControl server_;
    ProTextShow attributes;
    Basebox* chosen = nullptr;
    Kind kind = Kind::Divine;
    bool awakens = false;  // in place of making pieces

    ShenZhuangView() {
        classes.addBtnArr({&btn_jx, &btn_lh});
        attributes.setArr(lab_sx, lab_, lab_j);
        user_zb.init(true);
        user_zb.setShowTips(false);
        user_zb.selectClickHandler(then(&ShenZhuangView::select));
        click(btn_peiyan, &ShenZhuangView::make);
        click(btn_qiling, [this] {
            if (awakens || cheakOpenDay(DayFeature::Awakening)) showAwakenings(!awakens);
        });
        click(btn_sz, [this] { User_eq::showSet(myself(), awakens ? LevelSuits::Awakened : LevelSuits::Divine); });
        followTishi(btn_jx, 120, 0, [] { return ShenZhuangControl::isWaiting(Kind::Second); });
        followTishi(btn_lh, 120, 0, [] { return ShenZhuangControl::isWaiting(Kind::Third); });
        followTishi(btn_qiling, 120, 0, [this] {  // what waits where it leads
            return awakens ? ShenZhuangControl::isWaiting(Kind::Divine) : spirits.qilingRedBoo();
        });
        server_.reply(makeOutfit, *this, [this] { celebrate(UIeffadd::SHENGJI); });
        addEvent(fanhui_shenzhuang_hechegn, [this] {
            if (awakens) showAwakenings(false);
        });
        redrawOn(Events::upqiling_infodata, &ShenZhuangView::refresh);
        addEvent(Events::qiling_chenggong, &ShenZhuangView::showeff);
        redrawOn(Events::eqdata_update, &ShenZhuangView::refresh);
        addEvent({Events::add_bodyitem, Events::delete_bodyitem}, [this](int32_t part) {
            user_zb.addvo(part);
            doOnce(50, [this] {
                dress();
                refresh();
            });
        });
    }
    void startOver() override { awakens = false; }
    void dataSource(const Value& page) override {
        constexpr int ofClasses = 2;
        if (page.i() == ofClasses) classes.setindex(0, true);
        else showKind(page.i() ? Kind::Soul : Kind::Divine);
    }
    void showClass(int which) {
        constexpr int32_t onlyTwo = 215281;
        bool isOwned = session<UserData>().funArr.size() > static_cast<size_t>(which) + 1;
        if (which && !isOwned) {
            alertLanguage(onlyTwo);
            return classes.setindex(0, true);
        }
        showKind(which ? Kind::Third : Kind::Second);
    }
    bool isOfClass() const { return kind >= Kind::Second; }
    int32_t job() const {
        const auto& owned = session<UserData>().funArr;
        auto place = static_cast<size_t>(kind) - 1;
        return isOfClass() && place < owned.size() ? owned[place] : myself().faction;
    }
    void showKind(Kind shown) {
        kind = shown;
        showIf(kind == Kind::Divine, btn_sz, btn_qiling);
        showIf(isOfClass(), btn_jx, btn_lh);
        user_zb.funIndex(isOfClass() ? kind - 1 : -1);
        user_zb.upDateType(isOfClass() ? User_zb::Worn : kind == Kind::Soul ? User_zb::Soul : User_zb::Divine);
        dress();
        showAwakenings(awakens);
    }
    // As this class, in what is made here.
    void dress() {
        UsData figure = user_zb.dressed();
        isOfClass() ? renwu.setUncovered(figure) : renwu.setData(&figure);
    }
    void showAwakenings(bool on) {
        awakens = on;
        if (on) SendEvent(Events::sendqiling_infodata);
        btn_qiling.label(on ? "返回合成" : "启灵");
        btn_sz.label(on ? "启灵套装" : "神装套装");
        refresh();
    }
    void refresh() {
        constexpr int lastSlot = 26;  // the last six are for rebirths
        for (int slot = 1; slot <= lastSlot; ++slot) {
            Itembox* box = user_zb.getitemBox(slot);
            if (!box) continue;
            int32_t part = user_zb.partAt(slot);
            showTishi(*box, isWaiting(part), 44, awakens ? 44 : 2);  // not over the level
            box->showreglvl(awakens ? spirits.getQlingPartLvl(part) : 0);
        }
        if (chosen) select(chosen);
    }
    bool isWaiting(int32_t part) const { return awakens ? spirits.SingRed(part) : control.isWaiting(part, kind); }

    void showeff() { celebrate(UIeffadd::JIHUO); }
    void celebrate(const char* effect) {
        if (scene() && visible()) UIeffadd::playOnceEff(effect, *this, 260, 206);
    }

    void select(Basebox* slot) {
        chosen = slot;
        if (awakens) return showAwakening();
        auto worn = control.wornAt(user_zb.partAt(slot->index), kind);
        int32_t next = control.nextOf(user_zb.partAt(slot->index), kind);
        const Value &item = table("item")[next], &row = control.rowOf(next);
        bool isTop = worn && !control.rowOf(worn->cid).isNull() && !next;  // ordinary pieces are in no chain
        item1.data(worn);
        lab_name1.text(worn ? worn->name : "未拥有");
        lab_name3.text(next ? item.s("name") : isTop ? "已达最高" : worn ? "卸下后可合成" : "还没有这个职业");
        if (next) item3.show(next);
        else item3.clear();
        const Value property = worn ? worn->property : Value();
        attributes.setGrowth(property, item["property"], job(), isTop ? "Max" : "");

        bool isMade = next && !isExchanged(worn.get()), isPaid = isMade && Needed(row).isThere();
        int32_t level = row.i("hecheng_lvl");
        showIf(isMade, item2, lab_name2, item_num);
        showIf(isMade && level, lab_hcdengji);
        showIf(next != 0, btn_peiyan);
        showIf(isTop, shangxian);
        if (isMade) showCost(Needed(row));
        lab_hcdengji.text("需要" + zhuanHuan(level));
        lab_hcdengji.color(reachLvl(level, Silently) ? Color::GREEN : Color::RED);
        btn_peiyan.label(!isPaid ? language(howToGet) : worn ? "升阶" : "合成");
        ObjFilterUtil::showEffect(btn_peiyan, isPaid && control.canMake(next));
    }
    // The first divine pieces come from the shop.
    bool isExchanged(const EquipVO* worn) const { return kind == Kind::Divine && !worn; }
    void showCost(const Needed& cost) {
        item2.show(cost.cid);
        lab_name2.text(cost.name());
        cost.show(item_num);
    }
    // What the part adds to the piece now, and a level further; or, when the piece can't hold that, what one adds that
    // can.
    void showAwakening() {
        int32_t part = user_zb.partAt(chosen->index), level = spirits.getQlingPartLvl(part);
        auto worn = control.wornAt(part);
        int32_t most = worn ? table("item")[worn->cid].i("qilinglvl_max") : 0;
        bool isHeld = !worn || level <= most, isTop = worn && isHeld && spirits.getLevelObJ(level + 1).isNull();
        bool canGrow = worn && isHeld && !isTop, isFull = canGrow && level == most;
        int32_t now = std::min(level, most), next = level + isHeld;
        auto better = isHeld && !isFull ? worn : std::make_shared<const EquipVO>(spirits.pieceFor(part, next));
        item1.data(worn);
        item3.data(better);
        lab_name1.text("启灵+" + std::to_string(now));
        lab_name3.text(isTop ? "已达上限" : "启灵+" + std::to_string(next));
        Value gain = worn ? spirits.gainOf(*worn, now) : Value(), more = worn ? spirits.gainOf(*better, next) : Value();
        attributes.setGrowth(gain, isTop ? Value() : more, myself().faction, isTop ? "Max" : "");
        showIf(canGrow, item2, item_num, btn_peiyan);
        showIf(isTop, shangxian);
        showIf(!isTop, lab_name2);
        showIf(isFull, lab_hcdengji);
        lab_hcdengji.text("需更高阶神装");
        lab_hcdengji.color(Color::RED);
        lab_name2.text(worn ? "换上" + better->name + "后生效" : "先兑换神装");
        if (!canGrow) return;
        showCost(Needed(spirits.getLevelObJ(level + 1)));
        btn_peiyan.label(isFull || spirits.canRise(part) ? "启灵" : language(howToGet));
        ObjFilterUtil::showEffect(btn_peiyan, spirits.canRise(part));
    }
    void awaken(int32_t part) {
        constexpr int32_t pieceTooLowText = 215227, neverCan = 215225;
        auto worn = control.wornAt(part);
        if (!QiLingData::canQlingBoo(worn.get())) return alertLanguage(neverCan);
        if (spirits.getQlingPartLvl(part) >= table("item")[worn->cid].i("qilinglvl_max"))
            return alertLanguage(pieceTooLowText);
        if (spirits.canRise(part)) SendEvent(Events::s_qilinginfo, part);
        else Prompts::showKuaiJie("qiling");
    }
    void make() {
        if (awakens) return awaken(user_zb.partAt(chosen->index));
        constexpr const char* sources[] = {"szdh", "hunzhuang", "juexing", "lunhui"};
        int32_t part = user_zb.partAt(chosen->index), next = control.nextOf(part, kind);
        const Value& row = control.rowOf(next);
        auto worn = control.wornAt(part, kind);
        if (isExchanged(worn.get()) || !Needed(row).isThere()) return Prompts::showKuaiJie(sources[kind]);
        if (!reachLvl(row.i("hecheng_lvl"), Aloud)) return;
        MyAlert({making, next, worn ? OwnSlot(*worn) : OwnSlot()});
    }
    // What it was awakened to goes over to the new piece, and all other work on the one before is lost.
    static Asking making(int32_t next, const OwnSlot& slot) {
        constexpr int32_t askToLoseLuck = 215228, askToLoseLuckAndInsurance = 215229, usesUp = 215203;
        auto worn = slot.told ? asEquip(slot.find()) : nullptr;
        if (slot.told && !worn) return {};
        EquipVO before = worn ? *worn : EquipVO();
        before.qlvl = 0;
        Needed cost(ShenZhuangControl::rowOf(next));
        std::string work = ItemUtil::workOn(before);
        int32_t text = before.lucky <= 0 ? usesUp : before.jianding > 0 ? askToLoseLuckAndInsurance : askToLoseLuck;
        return Deal{.costs = {{cost.cid, cost.count}},
                    .note = work.empty() ? "" : before.name + "的" + work + "、",
                    .isEveryday = true}
            .asking(language(text),
                    {[](int32_t next, const OwnSlot& worn) { session<ShenZhuangControl>().s_hecheng(next, worn); },
                     next, slot});
    }
};

struct ShenZhuanghcView : shenzhuang_hcUI {
    ShenZhuangView& outfit = part("view_sz");
    TabPane& tabs = add<TabPane>(then(&ShenZhuanghcView::showTab));

    ShenZhuanghcView() {
        name = "rongzhuang";
        tabs.setPosition(20, 114);
        tabs.addBtnArr({&btn_shenzhuang, &btn_hunzhuang, &btn_juexing});
        tabs.additem(btn_duihuan, "ShengZhuangShop");
        tabs.additem(btn_qita, "SzHeChengView");
    }
    void startOver() override { outfit.startOver(); }
    void opened() override { tabs.setindex(index, true); }
    void showTab(int tab) {
        UIBase3D* other = tabs.getSelectComponent();
        showIf(!other, outfit);
        other ? other->dataSource({}) : outfit.dataSource(tab);
    }
};

const Registered<ShenZhuanghcView> rongzhuang("rongzhuang");
const Registered<ShenZhuangView> outfitView;
const Offer<&ShenZhuangView::showeff> awakened;  // for scripts
const OfferMember slotsOfOutfit("getPartByIndex",
                                [](ShenZhuangView& view, int slot) { return view.user_zb.partAt(slot); });

}  // namespace
