#include "features/forge/crafting/DaZaoDatas.h"
#include "features/tooltips/EqTipsProView.h"
#include "features/tooltips/suits.h"
#include "features/tooltips/TipPanel.h"
#include "features/tooltips/TipsButView.h"
#include "features/tooltips/WornPlace.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/LevelSuits.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/SequenceUtil.h"
#include "gamedata/ZhanDouLi.h"
#include "screens/widgets/attributes.h"
#include "screens/widgets/Color.h"
#include "script/Offer.h"
#include "tips_zhanliUI.h"

namespace {

constexpr int32_t medal = 10;

// The picture with the effect of a set of awakened pieces. setJieLvl() gets the sum of levels that the set needs, and
// shows its number: 1 for the set that needs the lowest sum.
struct TipQiLingTeXiao : TipsTeXiao {
    TipQiLingTeXiao() { setType(0); }
    void setType(int32_t) { kindLabel.text("启灵"); }
    void setJieLvl(int32_t needed) {
        auto sets = LevelSuits::steps(LevelSuits::Awakened);
        TipsTeXiao::setJieLvl(indexOf(sets, needed, &LevelSuits::Step::needed) + 1);
    }
};

// The tip of a piece of equipment.
struct TipsEquipNewView : TipPanel {
    const EquipVO& equip() const { return static_cast<const EquipVO&>(*item_); }

    // Fills the tip from top to bottom.
    void fill() override {
        const EquipVO& shown = equip();
        WornPlace place = placeOf(shown);
        head(shown, nameOf(shown, place));
        wornLabel.visible(SequenceUtil::isBodySeq(shown.id));
        // The tip shows the tier of the piece in place of the needed level, if no level is needed. For medals and
        // pieces with stars it always does that, unless they need a rebirth.
        bool hasTier = shown.part == medal || LevelSuits::counts(LevelSuits::Stars, shown.part);
        bool needsNoLevel = shown.uselvl <= 0, needsRebirth = shown.tranLvl() != 0;
        if (needsNoLevel || (hasTier && !needsRebirth)) showTier(shown);
        showKind(shown);
        insuranceLabel.text("已投保" + std::to_string(shown.jianding) + "次");
        showPower(shown, place);
        EqTipsProView::setData(rows_, shown, place, compared_.get());
        bool needsInsurance = canInsure() && ItemUtil::mayFall(shown) && !shown.jianding;
        if (needsInsurance) rows_.addText(colored(Color::RED_S, "穿戴时被其他玩家击杀，可能会掉落"));
        showYield(shown);
        if (!shown.des.empty()) rows_.addText(colored("#B8A085", shown.des));
        showTimeLeft(shown);
        if (!isBeside) showSides(shown);
    }
    std::vector<TipsButView::Action> actions() const override {
        if (isOthers()) return {};
        return TipsButView::actions(item_, TipsButView::Wear);
    }
    bool canInsure() const override {
        bool isOwn = (from_ == "beibao" || from_ == "juese") && !isBeside;
        bool isStored = session<ItemDataManager>().cangku && !TipsButView::isInBag(equip());
        return isOwn && !isStored && !equip().bind && !table("equip_baohu")[equip().cid].isNull();
    }
    bool isOthers() const {
        return from_ == "paihangbang" || from_ == "otherinfo" || from_ == "dazao" || from_ == "chat";
    }

    // The name with the levels of the part on which the equipment is worn: "圣灵3屠龙刀 +5 启灵+2".
    static std::string nameOf(const EquipVO& shown, const WornPlace& place) {
        auto mark = [](const char* text, int32_t level) { return level > 0 ? text + std::to_string(level) : ""; };
        return mark("圣灵", place.spirit) + shown.name + mark(" +", place.reglvl) + mark(" 启灵+", place.awakened);
    }
    // Shows what kind of gear for the mount or for the wings it is.
    void showKind(const EquipVO& shown) {
        constexpr int32_t plainFeather = 24;  // a type without a label
        showIf(shown.part >= 67 && shown.part <= 70, divineGearLabel);
        showIf(shown.part >= 58 && shown.part <= 61, divineFeatherLabel);
        showIf(shown.part >= 54 && shown.part <= 57 && shown.type != plainFeather, featherLabel);
    }
    // Shows the tier in place of the level.
    void showTier(const EquipVO& shown) {
        constexpr int32_t tier = 100712;
        showIf(shown.equip_lvl > 0, levelCaption, levelLabel);
        levelCaption.text("等阶");
        levelLabel.text(language(tier, shown.equip_lvl));
    }
    void showPower(const EquipVO& shown, const WornPlace& place) {
        constexpr int32_t pearl = 53;  // its value depends on the other equipment
        if (shown.part == pearl || EqTipsProView::artifact(shown.cid) >= 0) return;
        Value property = getproperArrByFac(shown.property, shown.job);
        if (place.awakened > 0) MoreUtil::addPro(property, ItemUtil::awakened(property, shown.part, place.awakened));
        int32_t power = ZhanDouLi::eqZhanli(property, shown.job, 1 + DaZaoDatas::getDaZaoNum(shown.cid, shown.reglvl));
        if (power > 0) rows_.add<tips_zhanliUI>().powerClip.text(std::to_string(power));
    }
    // Adds pictures beside the tip. A piece of the divine outfit has the effect of its tier. If somebody wears it,
    // there is also the effect of his set of awakened pieces.
    void showSides(const EquipVO& shown) {
        constexpr int32_t effectsOfTiers = 14;
        if (!EqConst::isShenZhuang(shown.part)) return showLooks(shown);
        const Value& row = table("fight_sundry")[effectsOfTiers];
        const Value &tiers = row["lvl"], &effects = row["effect"];
        for (int i = 0; i < static_cast<int>(effects.size()); ++i)
            if (tiers[i].i() == shown.jielvl) showEffect(addSide(), effects[i].s(), shown.jielvl);
        bool isWorn = from_ == "juese" || from_ == "paihangbang" || from_ == "otherinfo";
        auto set = isWorn ? awakenedSuit(shown) : std::nullopt;
        if (set && !set->effect.empty()) showEffect(addSide<TipQiLingTeXiao>(), set->effect, set->needed);
    }
    static void showEffect(auto& side, const std::string& effect, int32_t tier) {
        side.setType(0);
        side.setJieLvl(tier);
        side.ShowClip(effect, true);
    }
    // Lists what the player gets when he recycles, donates or dismantles the equipment.
    void showYield(const EquipVO& shown) {
        const Value& row = table("item")[shown.cid];
        auto amount = [](double number) { return MoneyUtil::getMoneyShowStr(number); };
        auto nameOf = [](int32_t cid) { return table("item")[cid].s("name"); };
        std::vector<std::string> lines;
        if (shown.item_copper) lines.push_back("回收：" + amount(shown.item_copper) + "金币");
        double materials = shown.huishouNum[0].d();
        if (materials) lines.push_back("回收：" + amount(materials) + "材料");
        for (int i = 1; i < static_cast<int>(shown.huishou.size()); ++i)
            lines.push_back("回收：" + amount(shown.huishouNum[i].d()) + nameOf(shown.huishou[i].i()));
        if (shown.juanxian) lines.push_back("捐献：" + amount(shown.juanxian) + "贡献");
        const Value& dismantled = row["fj_item"][0];
        if (!dismantled.isNull())
            lines.push_back("分解：" + nameOf(dismantled.i()) + "x" + amount(row["fj_num"][0].d()));
        for (const std::string& line : lines) rows_.addText(colored("#C9B48C", line));
    }
};

const Registered<TipsEquipNewView, TipQiLingTeXiao> tipsEquipNewView;
const Offer<&TipQiLingTeXiao::setType, &TipQiLingTeXiao::setJieLvl> setOfTheirs;

}  // namespace
