#include "features/tooltips/suits.h"
#include "features/tooltips/TipPanel.h"
#include "features/tooltips/TipsButView.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "screens/widgets/attributes.h"

namespace {

constexpr int firstSpecial = 13;  // attributes from here on stand by themselves

// Equipment: what it gives, by its kinds, and what it brings when the player parts with it.
struct TipsEquipNewView : TipPanel {
    const EquipVO& equip() const { return static_cast<const EquipVO&>(*item_); }

    void fill() override {
        const EquipVO& shown = equip();
        head(shown);
        showIf(true, lab_zhiye, lab_xingbei);
        lab_zhiye.text(language(shown.job ? 10071 + shown.job : 10110));
        lab_zhiye.color(shown.job && shown.job != myself().faction ? 0xFF4F4F : 0xFAEB96);
        lab_xingbei.text(shown.sex ? language(10003 + shown.sex) : "");
        yzb.visible(SequenceUtil::isBodySeq(shown.id));
        showPower(shown);
        showAttributes(shown);
        showEnhanced(shown);
        showWashed(shown);
        if (auto suit = getVosuitInfo(shown)) showSuit(*suit);
        showYield(shown);
        if (!shown.des.empty()) addText(colored("#B8A085", shown.des));
    }
    std::vector<std::string> actions() const override {
        return isOthers() ? std::vector<std::string>() : TipsButView::actions(item_, "装备");
    }
    bool isOthers() const {
        return from_ == "paihangbang" || from_ == "otherinfo" || from_ == "dazao" || from_ == "chat";
    }

    void showPower(const EquipVO& shown) {
        int32_t power = ZhanDouLi::eqZhanli(shown.property, shown.job);
        if (power > 0) addText(colored("#FFC617", "战力 " + std::to_string(power)));
    }
    void showAttributes(const EquipVO& shown) {
        auto all = getNeedProArr(getproperArrByFac(shown.property, shown.job), 0, true, false);
        auto show = [&](const std::string& title, bool special) {
            bool isFirst = true;
            for (const Attribute& attribute : all) {
                if ((attribute.part >= firstSpecial) != special) continue;
                if (std::exchange(isFirst, false)) addTitle(title);
                addLine({attributeName(attribute.part) + ":", attribute.value});
            }
        };
        show("基础属性", false), show(language(10098), true);
        if (shown.lucky) addLine({attributeName(21) + ":", std::to_string(shown.lucky)});
    }
    // The player's own place for it gives more.
    void showEnhanced(const EquipVO& shown) {
        if (!TipsButView::isWorn(shown) || isOthers()) return;
        for (const EquptPart& place : session<ItemDataManager>().EquptPartArr) {
            if (place.part != shown.id % 100 || place.reglvl <= 0) continue;
            addTitle("强化 +" + std::to_string(place.reglvl));
            addProperty(ItemUtil::enhancedProperty(place.part, place.reglvl), 0, true);
        }
    }
    void showWashed(const EquipVO& shown) {
        if (shown.chongzhu.empty() || shown.chongzhu[0].value <= 0) return;
        addTitle(language(215268));
        for (const Washed& washed : shown.chongzhu)
            addLine({languageList(1012483, washed.part) + ":", std::to_string(washed.value)});
    }
    void showSuit(const Suit& suit) {
        addTitle(language(10086) + " " + suit.name);
        for (const Suit::Member& member : suit.members)
            addText(colored(member.worn ? "#00ff00" : "#808080", member.name));
        addProperty(suit.property, equip().job, suit.over);
        for (const Suit::Skill& skill : suit.skills) addSkill(skill.id, skill.level);
    }
    void showYield(const EquipVO& shown) {
        const Value& row = table("item")[shown.cid];
        auto amount = [](double number) { return MoneyUtil::getMoneyShowStr(number); };
        std::vector<std::string> lines;
        if (shown.item_copper) lines.push_back("回收：" + amount(shown.item_copper) + "金币");
        if (double more = shown.huishouNum[0].d()) lines.push_back("回收：" + amount(more) + "材料");
        if (shown.juanxian) lines.push_back("捐献：" + amount(shown.juanxian) + "贡献");
        if (const Value& part = row["fj_item"][0]; !part.isNull())
            lines.push_back("分解：" + table("item")[part.s()].s("name") + "x" + amount(row["fj_num"][0].d()));
        for (const std::string& line : lines) addText(colored("#C9B48C", line));
    }
};

const Registered<TipsEquipNewView> entered;

}  // namespace
