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

constexpr int32_t medal = 10;  // this part can't be enhanced

const Value& costOf(int32_t level) { return table("part_refine")["rafine"][level]; }

// Whether the player can pay for the next level of a part that has this level. With Aloud he is told what is missing.
bool canUp(int32_t level, Tell tell) {
    const Value& cost = costOf(level + 1);
    if (cost.isNull()) return false;
    bool hasMaterial = Needed(cost).isThere();
    if (!hasMaterial && tell) {
        Alert("物品数量不足");
        Prompts::showKuaiJie("qianghua");
    }
    return hasMaterial && MoneyUtil::haveAllMoney(cost.i("copper"), tell, tell);
}

// Stores the new level of a part, also when a script has enhanced it.
struct EnhancementControl : BaseControl {
    EnhancementControl() {
        reply(enhancePart, [](const Enhanced& result) {
            auto& store = session<ItemDataManager>();
            for (EquptPart& part : result.type ? store.heroPartArr : store.EquptPartArr)
                if (result.ok && part.part == result.part) part.reglvl = result.lvl;
        });
    }
};

// A part of the body and its level. Part 0 stands for none.
struct PartLevel {
    int32_t part = 0, lvl = 0;
    bool operator==(const PartLevel&) const = default;
};

// A row in the list of body parts.
struct PartForgeItem : zb_qianghua_listUI {
    void dataSource(const PartLevel& row) {
        constexpr int32_t partNames = 10116;
        showPart(partClip, row.part);
        nameLabel.text(languageList(partNames, row.part));
        levelLabel.text("+" + std::to_string(row.lvl));
        followTishi(*this, 270, 4, [level = row.lvl] { return canUp(level, Silently); });
    }
};

// Shows what the next level of a part gives and what it costs. One button enhances the part once. The other one
// switches on the automatic mode, which enhances it again and again.
struct PartForgeProView : zb_qiangh_1UI {
    static constexpr int autoPause = 300;  // milliseconds between two steps of the automatic mode
    static constexpr int maxPauses = 10;   // for how many pauses it waits for an answer

    PartLevel shown{};
    PartLevel lastTried{};  // the part and the level for which the last command was sent
    ProPanlView& attributes = add<ProPanlView>(attributesBox);
    bool isAuto = false;
    Steps autoSteps{automaticButton, then(&PartForgeProView::sendForge), then([this] { setAutoForget(false); })};
    int pausesLeft = 0;  // 0 when the answer to the last command has come

    PartForgeProView() {
        click(enhanceButton, &PartForgeProView::sendForge);
        click(automaticButton, [this] { setAutoForget(!isAuto); });
        addEvent(Events::eqdata_update, &PartForgeProView::showCost);
        server_.reply(enhancePart, *this, [this] { pausesLeft = 0; });
        server_.refused(enhancePart, [this] { setAutoForget(false); });
        // The connection was lost, and the server may not have received the command. So it can be sent again.
        server_.unknown(enhancePart, [this] {
            lastTried = {};
            pausesLeft = 0;
        });
    }
    void removedFromStage() override { setAutoForget(false); }
    void setData(int32_t part, int32_t level) {
        shown = {part, level};
        if (part) showPart(partClip, part);
        showProperty();
        showCost();
    }

    // Asks the server to enhance the part by a level. In the automatic mode a timer calls this function again and
    // again.
    void sendForge() {
        if (isAuto) {
            autoSteps.in(autoPause);
            if (pausesLeft) {
                --pausesLeft;
                return;
            }
        }
        // If the part still has the same level after the answer, the try has failed. This ends the automatic mode.
        bool hasFailed = isAuto && lastTried == shown;
        if (!shown.part || hasFailed || !canUp(shown.lvl, Aloud)) return setAutoForget(false);
        lastTried = shown;
        pausesLeft = maxPauses;
        server_.con.Send(enhancePart, shown.part, 0, 0);
    }
    // Switches the automatic mode on or off.
    void setAutoForget(bool on) {
        if (isAuto != on) {
            isAuto = on;
            Taps::appeared(automaticButton);
        }
        lastTried = {};
        pausesLeft = 0;
        automaticButton.label(on ? "取消" : "自动强化");
        enhanceButton.disabled(on);
        if (on) autoSteps.in(autoPause);
        else autoSteps.stop();
    }

private:
    std::vector<Attribute> attributesAt(int32_t level) const {
        return getNeedProArr(ItemUtil::enhancedProperty(shown.part, level, myself().faction), 0, true, false);
    }
    void showProperty() {
        bool isHighest = costOf(shown.lvl + 1).isNull();
        auto now = attributesAt(shown.lvl), next = isHighest ? now : attributesAt(shown.lvl + 1);
        auto rows = next;  // the next level may have attributes that the present one hasn't
        for (size_t i = 0; i < next.size(); ++i) {
            rows[i].value = shown.lvl ? getProNameValue(next[i].part, now) : "0";
            if (isHighest) next[i].value = "max";
        }
        attributes.setData(rows, next);
    }
    void showCost() {
        const Value& cost = costOf(shown.lvl + 1);
        int32_t material = cost.i("item_id");
        bool canEnhance = shown.part && !cost.isNull();
        showIf(cost.isNull(), highestLevelLabel);
        showIf(canEnhance, coinsIcon, coinsLabel, enhanceButton, automaticButton);
        showIf(canEnhance && material, materialBox, materialLabel);
        if (!canEnhance) return;
        if (material) materialBox.show(material);
        materialLabel.text(shareText(Needed(cost).held(), cost.i("item_num")));
        coinsLabel.text(shareText(myself().gift, cost.i("copper")));
    }
    // "3/5", where the first number is green if the player has enough, and red if not.
    static Html shareText(int64_t held, int64_t needed) {
        const auto& color = held >= needed ? Color::GREEN_S : Color::RED_S;
        return colored(color, std::to_string(held)) + "/" + std::to_string(needed);
    }

    BaseControl server_;
};

// The page in which the player enhances parts of the body. The level of a part strengthens every piece of equipment
// that he wears there.
struct PartRegView : zb_qianghUI {
    std::vector<PartLevel> parts;
    PartForgeProView& details = part("vie_zhanshi");
    bool wasGuided = false;
    ByItself enhances{then(&PartRegView::enhanceOnce), true};
    int flownRow = -1;  // the row whose icon has flown to the details

    PartRegView() {
        partList.scrollBar()->setTishiClip(arrowClip);
        partList.clickRest = true;
        partList.selectHandler(then(&PartRegView::select));
        click(setButton, [] { User_eq::showSet(myself(), LevelSuits::Enhanced); });
        redrawOn(Events::up_equipt_partdate, &PartRegView::fillParts);
        addEvent(Events::eqdata_update, [this] { partList.refresh(); });
        server_.reply(enhancePart, *this, &PartRegView::showResult);
    }
    void dataSource(const Value&) override {
        fillParts();
        guide();
    }
    // The tutorial points at the button. If a new player doesn't tap it, the game enhances a part for him once.
    void guide() {
        constexpr int untilEnhanced = 8000;  // milliseconds
        if (wasGuided || !session<NewbieControl>().show("qianghua", details.enhanceButton)) return;
        wasGuided = true;
        enhances.in(untilEnhanced);
    }
    // The player hasn't asked for this, so he isn't told when he has too little material or money.
    void enhanceOnce() {
        if (canUp(details.shown.lvl, Silently)) details.sendForge();
    }
    void removedFromStage() override { enhances.stop(); }

    void startOver() override { partList.selectedIndex(-1); }
    // Fills the list. The part with the lowest level is selected until the player selects another one.
    void fillParts() {
        parts.clear();
        for (const EquptPart& part : session<ItemDataManager>().EquptPartArr)
            if (part.part != medal) parts.push_back({part.part, part.reglvl});
        partList.array<PartForgeItem>(parts);
        auto lowest = std::ranges::min_element(parts, {}, &PartLevel::lvl);
        if (lowest != parts.end()) partList.keep(static_cast<int>(lowest - parts.begin()));
        else details.setData(0, 0);
    }
    void select(int row) {
        if (row < 0 || row >= static_cast<int>(parts.size())) return;
        auto [part, level] = parts[row];
        details.setData(part, level);
        levelLabel.text("+" + std::to_string(level));
        if (flownRow == row) return;
        flownRow = row;
        UIBase3D* cell = partList.getCell(row);
        if (cell) ToolFlyUtlis::flyPart(part, *cell, details.partClip);
    }
    void showResult(const Enhanced& result) {
        session<NewbieControl>().removeFormlast("qianghua");
        if (!scene()) return;
        if (result.part == details.shown.part)
            UIeffadd::playOnceEff(result.ok ? "qianghuachenggong" : "qianghuashibai", *this, 607, 100);
        NewSoundControl::getInstance().playAudio(result.ok ? "qhcg" : "qhsb");
        if (!result.ok) return;
        // The automatic mode goes on with the part that now has the lowest level.
        if (details.isAuto || !partList.isTapped()) startOver();
        fillParts();
    }

private:
    BaseControl server_;
};

constexpr int enhancementTab = 0;

// The forge: the window in which the player improves his equipment.
struct ForgeView : zb_qianghdiUI {
    TabPane& tabs = add<TabPane>();

    ForgeView() {
        tabs.setPosition(20, 114);
        tabs.additem<PartRegView>(enhancementButton);
        tabs.additem(beastSoulButton, "ShouHunView");
        tabs.additem(gemsButton, "NewBaoShiPanel");
        tabs.additem(refiningButton, "DaZaoView");
        tabs.additem(washingButton, "XiLianView");
    }
    void opened() override {
        tabs.refreashButton();
        tabs.setindex(tabs.getBut(index) ? index : enhancementTab, true);
        SendEvent(Events::send_xilianinfos);
    }
};

const RedDot canEnhance("zb_zhuzao", enhancementTab, [] {
    return any(session<ItemDataManager>().EquptPartArr,
               [](const EquptPart& part) { return part.part != medal && canUp(part.reglvl, Silently); });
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
    Send(enhancePart, part, type, hero.value_or(0));
});

}  // namespace
