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

constexpr int32_t plainFeather = 24, medal = 10;

// The light of a set of awakened pieces, which is named by the level that it begins with.
struct TipQiLingTeXiao : TipsTeXiao {
    TipQiLingTeXiao() { setType(0); }
    void setType(int32_t) { st.text("启灵"); }
    void setJieLvl(int32_t needed) {
        auto sets = LevelSuits::steps(LevelSuits::Awakened);
        TipsTeXiao::setJieLvl(indexOf(sets, needed, &LevelSuits::Step::needed) + 1);
    }
};

// Equipment: what it gives, by its kinds, and what it brings when the player parts with it.
struct TipsEquipNewView : TipPanel {
    const EquipVO& equip() const { return static_cast<const EquipVO&>(*item_); }

    void fill() override {
        const EquipVO& shown = equip();
        WornPlace place = placeOf(shown);
        head(shown, nameOf(shown, place));
        yzb.visible(SequenceUtil::isBodySeq(shown.id));
        bool hasTier = shown.part == medal || LevelSuits::counts(LevelSuits::Stars, shown.part);
        if (shown.uselvl <= 0 || (hasTier && !shown.tranLvl())) showTier(shown);
        showIf(shown.part >= 67 && shown.part <= 70, shenmaju);
        showIf(shown.part >= 58 && shown.part <= 61, shenyuzhuang);
        showIf(shown.part >= 54 && shown.part <= 57 && shown.type != plainFeather, yuzhuang);
        lab_bao.text("已投保" + std::to_string(shown.jianding) + "次");
        showPower(shown, place);
        EqTipsProView::setData(rows_, shown, place, compared_.get());
        if (canInsure() && ItemUtil::mayFall(shown) && !shown.jianding)
            rows_.addText(colored(Color::RED_S, "穿戴时被其他玩家击杀，可能会掉落"));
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

    static std::string nameOf(const EquipVO& shown, const WornPlace& place) {
        auto mark = [](const char* text, int32_t level) { return level > 0 ? text + std::to_string(level) : ""; };
        return mark("圣灵", place.spirit) + shown.name + mark(" +", place.reglvl) + mark(" 启灵+", place.awakened);
    }
    // What takes no level has a tier instead.
    void showTier(const EquipVO& shown) {
        showIf(shown.equip_lvl > 0, lab_dj, lab_dengji);
        lab_dj.text("等阶");
        lab_dengji.text(language(100712, shown.equip_lvl));
    }
    void showPower(const EquipVO& shown, const WornPlace& place) {
        constexpr int32_t pearl = 53;  // it is worth what is worn with it
        if (shown.part == pearl || EqTipsProView::artifact(shown.cid) >= 0) return;
        Value property = getproperArrByFac(shown.property, shown.job);
        if (place.awakened > 0) MoreUtil::addPro(property, ItemUtil::awakened(property, shown.part, place.awakened));
        int32_t power = ZhanDouLi::eqZhanli(property, shown.job, 1 + DaZaoDatas::getDaZaoNum(shown.cid, shown.reglvl));
        if (power > 0) rows_.add<tips_zhanliUI>().clip_zhanli.text(std::to_string(power));
    }
    // Pieces of the divine outfit have the light of their tier, and when they are worn that of the set that they are
    // awakened to.
    void showSides(const EquipVO& shown) {
        if (!EqConst::isShenZhuang(shown.part)) return showLooks(shown);
        const Value& tiers = table("fight_sundry")[14];
        for (int place = 0; place < static_cast<int>(tiers["effect"].size()); ++place)
            if (tiers["lvl"][place].i() == shown.jielvl)
                showLight(addTexiao(), tiers["effect"][place].s(), shown.jielvl);
        bool isWorn = from_ == "juese" || from_ == "paihangbang" || from_ == "otherinfo";
        auto set = isWorn ? qilingTaoZhuan(shown) : std::nullopt;
        if (set && !set->effect.empty()) showLight(addTexiao<TipQiLingTeXiao>(), set->effect, set->needed);
    }
    static void showLight(auto& side, const std::string& effect, int32_t tier) {
        side.setType(0);
        side.setJieLvl(tier);
        side.ShowClip(effect, true);
    }
    void showYield(const EquipVO& shown) {
        const Value& row = table("item")[shown.cid];
        auto amount = [](double number) { return MoneyUtil::getMoneyShowStr(number); };
        std::vector<std::string> lines;
        if (shown.item_copper) lines.push_back("回收：" + amount(shown.item_copper) + "金币");
        if (double more = shown.huishouNum[0].d()) lines.push_back("回收：" + amount(more) + "材料");
        for (int i = 1; i < static_cast<int>(shown.huishou.size()); ++i)
            lines.push_back("回收：" + amount(shown.huishouNum[i].d()) + table("item")[shown.huishou[i].i()].s("name"));
        if (shown.juanxian) lines.push_back("捐献：" + amount(shown.juanxian) + "贡献");
        if (const Value& part = row["fj_item"][0]; !part.isNull())
            lines.push_back("分解：" + table("item")[part.s()].s("name") + "x" + amount(row["fj_num"][0].d()));
        for (const std::string& line : lines) rows_.addText(colored("#C9B48C", line));
    }
};

const Registered<TipsEquipNewView, TipQiLingTeXiao> tipsEquipNewView;
const Offer<&TipQiLingTeXiao::setType, &TipQiLingTeXiao::setJieLvl> setOfTheirs;

}  // namespace
