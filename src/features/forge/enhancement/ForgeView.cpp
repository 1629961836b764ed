#include "features/forge/enhancement/events.h"
#include "features/forge/enhancement/messages.h"
#include "features/forge/washing/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/rules.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/ByItself.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/ProPanlView.h"
#include "screens/widgets/showPart.h"
#include "screens/widgets/Steps.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/ToolFlyUtlis.h"
#include "screens/widgets/UIeffadd.h"
#include "screens/widgets/User_eq.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "velm/ScrollBar.h"
#include "velm/Taps.h"
#include "zb_qiangh_1UI.h"
#include "zb_qianghdiUI.h"
#include "zb_qianghua_listUI.h"
#include "zb_qianghUI.h"

namespace {

constexpr int32_t notEnhanced = 10;  // the medal
constexpr int autoPause = 300;       // milliseconds
constexpr int longestWait = 10;      // of such pauses

const Value& costOf(int32_t level) { return table("part_refine")["rafine"][level]; }

bool canUp(int32_t level, Tell tell) {
    const Value& cost = costOf(level + 1);
    if (cost.isNull()) return false;
    bool hasThings = Needed(cost).isThere();
    if (!hasThings && tell) {
        Alert("物品数量不足");
        Prompts::showKuaiJie("qianghua");
    }
    return hasThings && MoneyUtil::haveAllMoney(cost.i("copper"), tell, tell);
}

// A place has its new level, whoever has asked for it.
struct EnhancementControl : BaseControl {
    EnhancementControl() {
        reply(501125, [](const Enhanced& result) {
            auto& store = session<ItemDataManager>();
            for (EquptPart& part : result.type ? store.heroPartArr : store.EquptPartArr)
                if (result.ok && part.part == result.part) part.reglvl = result.lvl;
        });
    }
};

struct Place {
    int32_t part = 0, lvl = 0;
};

struct PartForgeItem : zb_qianghua_listUI {
    void dataSource(const Place& shown) {
        showPart(but_0, shown.part);
        lab_name.text(languageList(10116, shown.part));
        text_0.text("+" + std::to_string(shown.lvl));
        followTishi(*this, 270, 4, [level = shown.lvl] { return canUp(level, Silently); });
    }
};

// What the next level of a place gives and takes, and the buttons that make it stronger, once or on and on.
struct PartForgeProView : zb_qiangh_1UI {
    Place shown{}, sent{};  // `sent` is what was last tried by itself
    ProPanlView& attributes = add<ProPanlView>(shuxing);
    bool isAuto = false;
    Steps goesOn{but_zdqianghua, then(&PartForgeProView::sendForge), then([this] { setAutoForget(false); })};
    int waits = 0;  // pauses in which the answer may still come

    PartForgeProView() {
        click(but_qianghua, &PartForgeProView::sendForge);
        click(but_zdqianghua, [this] { setAutoForget(!isAuto); });
        addEvent(Events::eqdata_update, &PartForgeProView::showCost);
        server_.reply(501125, *this, [this] { waits = 0; });
        server_.refused(501125, [this] { setAutoForget(false); });
        // The order may not have arrived.
        server_.unknown(501125, [this] {
            sent = {};
            waits = 0;
        });
    }
    void removedFromStage() override { setAutoForget(false); }
    void setData(int32_t part, int32_t level) {
        shown = {part, level};
        if (part) showPart(zhuangbei, part);
        showProperty();
        showCost();
    }

    void sendForge() {
        if (isAuto) goesOn.in(autoPause);
        if (isAuto && waits) return void(--waits);
        // By itself nothing is tried twice: it has failed.
        bool isTried = isAuto && sent.part == shown.part && sent.lvl == shown.lvl;
        if (!shown.part || isTried || !canUp(shown.lvl, Aloud)) return setAutoForget(false);
        sent = shown;
        waits = longestWait;
        server_.con.Send(101125, shown.part, 0, 0);
    }
    void setAutoForget(bool on) {
        if (isAuto != on) {
            isAuto = on;
            Taps::appeared(but_zdqianghua);
        }
        sent = {};
        waits = 0;
        but_zdqianghua.label(on ? "取消" : "自动强化");
        but_qianghua.disabled(on);
        on ? goesOn.in(autoPause) : goesOn.stop();
    }

private:
    void showProperty() {
        bool isTop = costOf(shown.lvl + 1).isNull();
        auto at = [this](int32_t level) {
            return getNeedProArr(ItemUtil::enhancedProperty(shown.part, level, myself().faction), 0, true, false);
        };
        auto now = at(shown.lvl), next = isTop ? now : at(shown.lvl + 1), rows = next;
        for (size_t i = 0; i < next.size(); ++i) {
            rows[i].value = shown.lvl ? getProNameValue(next[i].part, now) : "0";
            if (isTop) next[i].value = "max";
        }
        attributes.setData(rows, next);
    }
    void showCost() {
        const Value& cost = costOf(shown.lvl + 1);
        bool canGrow = shown.part && !cost.isNull();
        showIf(cost.isNull(), lab_dingji);
        showIf(canGrow, yb, lab_xiaohao, but_qianghua, but_zdqianghua);
        int32_t material = cost.i("item_id");
        showIf(canGrow && material, htk, lab_cgl);
        if (!canGrow) return;
        auto amount = [](int64_t held, int64_t needed) {
            return colored(held >= needed ? Color::GREEN_S : Color::RED_S, std::to_string(held)) + "/" +
                   std::to_string(needed);
        };
        if (material) htk.show(material);
        lab_cgl.text(amount(Needed(cost).held(), cost.i("item_num")));
        lab_xiaohao.text(amount(myself().gift, cost.i("copper")));
    }

    BaseControl server_;
};

// Makes the places where equipment is worn stronger: whatever is worn there gains by it.
struct PartRegView : zb_qianghUI {
    std::vector<Place> parts;
    PartForgeProView& chosen = part("vie_zhanshi");
    bool wasGuided = false;
    ByItself enhances{then(&PartRegView::enhanceOnce), true};
    int flown = -1;  // the row whose icon has come over

    PartRegView() {
        list_zuo.scrollBar()->setTishiClip(clip_la);
        list_zuo.clickRest = true;
        list_zuo.selectHandler(then(&PartRegView::select));
        click(btn_shuxing, [] { User_eq::showSet(myself(), LevelSuits::Enhanced); });
        redrawOn(Events::up_equipt_partdate, &PartRegView::setPartRegData);
        addEvent(Events::eqdata_update, [this] { list_zuo.refresh(); });
        server_.reply(501125, *this, &PartRegView::forgereturn);
    }
    void dataSource(const Value&) override {
        setPartRegData();
        guide();
    }
    // Who is guided here may watch it happen, once.
    void guide() {
        constexpr int patience = 8000;
        if (wasGuided || !session<NewbieControl>().show("qianghua", chosen.but_qianghua)) return;
        wasGuided = true;
        enhances.in(patience);
    }
    // With too little iron or money nothing happens: the player hasn't asked for it, so he is offered none.
    void enhanceOnce() {
        if (canUp(chosen.shown.lvl, Silently)) chosen.sendForge();
    }
    void removedFromStage() override { enhances.stop(); }

    void startOver() override { list_zuo.selectedIndex(-1); }
    // The weakest part is chosen, until he takes another one.
    void setPartRegData() {
        parts.clear();
        for (const EquptPart& part : session<ItemDataManager>().EquptPartArr)
            if (part.part != notEnhanced) parts.push_back({part.part, part.reglvl});
        list_zuo.array<PartForgeItem>(parts);
        auto weakest = std::ranges::min_element(parts, {}, &Place::lvl);
        if (weakest != parts.end()) list_zuo.keep(static_cast<int>(weakest - parts.begin()));
        else chosen.setData(0, 0);
    }
    void select(int place) {
        if (place < 0 || place >= static_cast<int>(parts.size())) return;
        auto [part, level] = parts[place];
        chosen.setData(part, level);
        text_11.text("+" + std::to_string(level));
        if (flown == place) return;
        flown = place;
        if (UIBase3D* row = list_zuo.getCell(place)) ToolFlyUtlis::flyPart(part, *row, chosen.zhuangbei);
    }
    void forgereturn(const Enhanced& result) {
        session<NewbieControl>().removeFormlast("qianghua");
        if (!scene()) return;
        if (result.part == chosen.shown.part)
            UIeffadd::playOnceEff(result.ok ? "qianghuachenggong" : "qianghuashibai", *this, 607, 100);
        NewSoundControl::getInstance().playAudio(result.ok ? "qhcg" : "qhsb");
        if (!result.ok) return;
        if (chosen.isAuto || !list_zuo.isTapped()) startOver();
        setPartRegData();
    }

private:
    BaseControl server_;
};

// The pages by their tabs.
constexpr int enhancing = 0, beasts = 1, soulStones = 2, crafting = 3;

struct ForgeView : zb_qianghdiUI {
    TabPane& tab = add<TabPane>();

    ForgeView() {
        tab.setPosition(20, 114);
        tab.additem<PartRegView>(but_bb);
        tab.additem(but_hs, "ShouHunView");
        tab.additem(btn_hc, "NewBaoShiPanel");
        tab.additem(btn_dazao, "DaZaoView");
        tab.additem(btn_xilian, "XiLianView");
    }
    void opened() override {
        tab.refreashButton();
        tab.setindex(tab.getBut(index) ? index : enhancing, true);
        SendEvent(Events::send_xilianinfos);
    }
};

const RedDot canEnhance("zb_zhuzao", enhancing, [] {
    return any(session<ItemDataManager>().EquptPartArr,
               [](const EquptPart& part) { return part.part != notEnhanced && canUp(part.reglvl, Silently); });
});
const Controller<EnhancementControl> enhancements;
const Registered<ForgeView> zb_zhuzao("zb_zhuzao");
const Registered<PartForgeProView> details;

// For scripts.
const OfferRow<PartForgeItem> placeRow;
const Offer<&PartForgeProView::setData, &PartForgeProView::sendForge, &PartForgeProView::setAutoForget> onePlace;
const OfferAs canPay(
    "ItemDataManager.canUp", [](int32_t, int32_t level, Tell tell) { return canUp(level, tell); }, false);
using Hero = std::optional<int32_t>;
const OnScript<int32_t, int32_t, Hero> enhanceEvent("s_regeq_2", [](int32_t part, int32_t type, Hero hero) {
    Send(101125, part, type, hero.value_or(0));
});

}  // namespace
