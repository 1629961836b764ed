#include "features/companions/weapons/events.h"
#include "features/companions/weapons/ShenBingControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/ProPanlView.h"
#include "screens/widgets/Regxing.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "shenbing_sjUI.h"
#include "shenbing_sxUI.h"
#include "shenbinglu_listUI.h"
#include "shenbingUI.h"
#include "velm/OfferRow.h"

namespace {

using Weapons = ShenBingControl;
// The first tier of a weapon. This row also has its name, its pictures, and what activating it needs.
const Value& mainRow(int32_t id) { return Weapons::tierRow(id, 1); }

// A row in the list of weapons. Weapons that the player hasn't activated are grey.
class ShenBingIconItem : public shenbinglu_listUI {
public:
    ShenBingIconItem() {
        iconBox.showTips = false;
        iconBox.mouseEnabled = false;
    }
    void dataSource(int32_t id) {
        const auto& weapons = session<Weapons>();
        bool isOwned = weapons.haveShen(id);
        iconBox.show(mainRow(id).i("name_inage"));
        iconBox.gray(!isOwned);
        nameImage.skin("png.shenbinglu." + mainRow(id).s("name"));
        nameImage.gray(!isOwned);
        carriedLabel.visible(weapons.shenbingId == id);
        followTishi(*this, width() - 26, 2, [id] { return session<Weapons>().isCanShow(id); });
    }
};

// Shows the skill that a weapon has at a tier. Does nothing if there is no such tier.
void showSkill(int32_t id, int32_t tier, Image& icon, Label& description, Label* name = nullptr) {
    const Value& row = Weapons::tierRow(id, tier);
    if (row.isNull()) return;
    std::string skill = row.s("skill_id");
    icon.skin("png.skill." + skill);
    description.text(table("skill_prop")[skill][row.i("skill_level") - 1].s("desc"));
    if (name) name->text(std::to_string(tier) + "阶：" + table("skill")[skill].s("name"));
}

// Shows the material for the next star or tier, on either of the two pages. With null for `nextRow` it is hidden.
void showCost(auto& page, const Value& nextRow) {
    bool canImprove = !nextRow.isNull();
    showIf(!canImprove, page.highestLevelImage);
    showIf(canImprove, page.materialCaption, page.materialLabel, page.materialBackgroundImage, page.upgradeButton,
           page.materialBox);
    if (!canImprove) return;
    Needed material(nextRow);
    page.materialBox.show(material.cid);
    page.materialCaption.text(material.name());
    material.show(page.materialLabel);
}

// The page in which the player gives a weapon the next star.
struct ShenBingXing : shenbing_sxUI {
    ProPanlView& attributes = add<ProPanlView>(attributesBox);
    int32_t shownId = 0;

    ShenBingXing() { click(upgradeButton, &ShenBingXing::upgrade); }
    // `weapon` is null if the player hasn't activated it. Then the page shows the attributes of the first star.
    void setData(const DivineWeapon* weapon, int32_t id) {
        shownId = id;
        int32_t star = weapon ? weapon->xlvl : 0;
        const Value &row = Weapons::starRow(id, star), &nextRow = Weapons::starRow(id, star + 1);
        auto attributesOf = [](const Value& row) { return getNeedProArr(row["property"], myself().faction); };
        if (row.isNull()) attributes.setData(attributesOf(nextRow), {}, false);
        else attributes.setData(attributesOf(row), attributesOf(nextRow));

        showCost(*this, weapon ? nextRow : Value());
        bool isTierTooLow = weapon && weapon->jlvl < nextRow.i("class_level");
        showIf(isTierTooLow, tierTooLowLabel);
        showIf(weapon && nextRow.isNull(), highestLevelImage);
        upgradeButton.disabled(isTierTooLow);
    }
    void upgrade() {
        auto& weapons = session<Weapons>();
        const DivineWeapon* weapon = weapons.haveShen(shownId);
        if (!weapon) return;
        if (weapons.canAddStar(*weapon)) weapons.sendShengX(shownId);
        else Prompts::showKuaiJie("shenbing1");
    }
};

// The page in which the player gives a weapon the next tier. It shows the skill at both tiers.
struct ShenBingJie : shenbing_sjUI {
    int32_t shownId = 0;

    ShenBingJie() { click(upgradeButton, &ShenBingJie::upgrade); }
    // Shows the skill at the present and at the next tier. A weapon with the highest tier only has the present one.
    void setData(const DivineWeapon& weapon) {
        shownId = weapon.id;
        const Value& nextRow = Weapons::tierRow(weapon.id, weapon.jlvl + 1);
        bool isHighest = nextRow.isNull();
        showIf(!isHighest && weapon.jlvl > 0, currentBackgroundImage, currentFrameImage, currentIcon, currentNameLabel,
               currentTextLabel);
        showIf(!isHighest, nextBackgroundImage, nextFrameImage, nextIcon, nextNameLabel, nextTextLabel);
        showIf(isHighest, highestIcon, highestNameLabel, highestTextLabel);
        showSkill(weapon.id, weapon.jlvl, currentIcon, currentTextLabel, &currentNameLabel);
        showSkill(weapon.id, weapon.jlvl + 1, nextIcon, nextTextLabel, &nextNameLabel);
        showSkill(weapon.id, weapon.jlvl, highestIcon, highestTextLabel, &highestNameLabel);
        showCost(*this, nextRow);
    }
    void upgrade() {
        auto& weapons = session<Weapons>();
        const DivineWeapon* weapon = weapons.haveShen(shownId);
        if (!weapon) return;
        if (weapons.canRaiseTier(*weapon)) weapons.sendShengJ(shownId);
        else Prompts::showKuaiJie("shenbing2");
    }
};

// The window of the divine weapons. The player selects a weapon in a list. If he hasn't activated it yet, the window
// shows what that needs, and otherwise a page for its stars and one for its tiers.
class ShenBingLuView : public shenbingUI {
public:
    ShenBingLuView() {
        weaponClip.mouseEnabled = false;
        weaponList.selectHandler(then(&ShenBingLuView::redraw));
        tabs_.addBtnArr({&starsButton, &tierButton});
        click(activateButton, &ShenBingLuView::activate);
        click(carryButton, [this] { control_.sendChuanDai(selected()); });
        redrawOn({Events::shenbing_info, Events::eqdata_update}, &ShenBingLuView::refresh);
        followTishi(starsButton, starsButton.width() - 24, 0, [this] {
            const DivineWeapon* weapon = control_.haveShen(selected());
            return weapon && control_.canAddStar(*weapon);
        });
        followTishi(tierButton, tierButton.width() - 24, 0, [this] {
            const DivineWeapon* weapon = control_.haveShen(selected());
            return weapon && control_.canRaiseTier(*weapon);
        });
        addEvent(Events::shenbing_showeffect, [this](const std::string& name, std::optional<int32_t> id) {
            if (!id || id == selected()) UIeffadd::playOnceEff(name, *this, weaponClip.x(), weaponClip.y());
        });
        tabs_.setindex(0);
    }
    void opened() override {
        control_.sendInfo();
        refresh();
    }

private:
    // The id of the selected weapon.
    int32_t selected() const {
        const int32_t* id = weaponList.getItem<int32_t>(std::max(weaponList.selectedIndex(), 0));
        return id ? *id : 0;
    }
    void refresh() {
        weaponList.array<ShenBingIconItem>(session<Weapons>().dataIdrr);
        weaponList.keep();
    }
    // Shows the selected weapon, and the page for its stars or for its tier.
    void redraw(int) {
        int32_t id = selected();
        if (!id) return;
        const DivineWeapon* weapon = control_.haveShen(id);  // null if the player hasn't activated it
        weaponClip.setSourcedata("effect", Weapons::getEfferName(id), true);
        weaponClip.gray(!weapon);
        descriptionView.nameImage.skin("png.shenbinglu." + mainRow(id).s("shenqi_1"));
        descriptionView.textLabel.text(mainRow(id).s("mioashu"));

        showIf(!weapon, activateButton, conditionLabel, previousWeaponLabel, descriptionView.skillIcon,
               descriptionView.skillImage, descriptionView.skillLabel);
        showIf(weapon, starsButton, tierButton, starsBox, tierBox);
        showIf(weapon && control_.shenbingId != id, carryButton);
        bool showsTierPage = weapon && tabs_.index();
        showIf(showsTierPage, tierPage_);
        showIf(!showsTierPage, starPage_);
        if (showsTierPage) tierPage_.setData(*weapon);
        else starPage_.setData(weapon, id);
        if (weapon) showProgress(*weapon);
        else showRequirements(id);
    }
    // Shows the stars and the tier of a weapon. There are at most ten pictures of stars. After ten stars the next
    // picture is used, and a weapon with all stars has ten of the last one.
    void showProgress(const DivineWeapon& weapon) {
        constexpr int starsPerPicture = 10, pictureCount = 5;
        constexpr const char* pictures[pictureCount] = {"png.shenbinglu.xing1", "png.shenbinglu.xing2",
                                                        "png.shenbinglu.xing3", "png.shenbinglu.yue2",
                                                        "png.shenbinglu.yue1"};
        int32_t star = std::max(weapon.xlvl, 1), tier = std::max(weapon.jlvl, 1);
        bool hasAllStars = control_.hasAllStars(weapon.id);
        int shownStars = hasAllStars ? starsPerPicture : (star - 1) % starsPerPicture + 1;
        int picture = hasAllStars ? pictureCount - 1 : (star - 1) / starsPerPicture % pictureCount;
        stars_.skin(pictures[picture]);
        stars_.show(shownStars, shownStars);
        tiers_.show(tier, tier);
        starsLabel.text(std::to_string(star) + "星");
        tierLabel.text(std::to_string(tier) + "阶");
    }

    // Shows what activating a weapon needs, and the skill that it will have.
    void showRequirements(int32_t id) {
        constexpr int32_t allStarsNeeded = 180312;
        const Value& row = mainRow(id);
        int32_t previousId = row.i("shangji_shenqi");
        previousWeaponLabel.text(previousId > 0 ? language(allStarsNeeded, mainRow(previousId).s("gonggaoming")) : "");
        conditionLabel.text(conditionText(row));
        markMet(previousWeaponLabel, control_.isPreviousReady(id));
        markMet(conditionLabel, control_.isConditionMet(id));
        descriptionView.skillImage.skin("png.shenbinglu." + row.s("skill"));
        showSkill(id, 1, descriptionView.skillIcon, descriptionView.skillLabel);
    }
    // The ingots, the bosses or the level that activating the weapon needs. Levels above 1000 stand for rebirths, and
    // those above 10000 for reincarnations.
    static std::string conditionText(const Value& row) {
        constexpr int32_t levelNeeded = 180308, rebirthsNeeded = 180309, reincarnationsNeeded = 180310,
                          bossesNeeded = 180311;
        int32_t ingots = row.i("jihuo_gold");
        if (ingots) return "花费" + std::to_string(ingots) + "元宝激活";
        const Value& bosses = row["jihuo_boss"];  // their level, and how many of them
        if (bosses.size()) return language(bossesNeeded, bosses[0].s()) + bosses[1].s();
        int32_t level = row.i("jihuo_level"), text = levelNeeded;
        if (level > 10000) text = reincarnationsNeeded;
        else if (level > 1000) text = rebirthsNeeded;
        return language(text) + zhuanHuan(level);
    }
    static void markMet(Label& condition, bool isMet) {
        constexpr uint32_t orange = 0xFF9A5A;
        condition.color(isMet ? Color::PALE_GREEN : orange);
    }

    void activate() {
        constexpr int32_t requirementsNotMet = 180313;
        int32_t id = selected();
        if (!control_.isPreviousReady(id) || !control_.isConditionMet(id)) return AlertCode(requirementsNotMet);
        MessageAlert({askToActivate, id}, {.cancel = true});
    }
    static Asking askToActivate(int32_t id) {
        Price price{MoneyUtil::Yuanbao, mainRow(id).i("jihuo_gold")};
        std::string question = "确定花费{0}激活" + mainRow(id).s("gonggaoming") + "吗？";
        return paying(price, question, {[](int32_t id) { session<Weapons>().sendJihuo(id); }, id});
    }

    ShenBingControl& control_ = session<ShenBingControl>();
    ShenBingXing& starPage_ = part("shengxing");
    ShenBingJie& tierPage_ = part("shengjie");
    Regxing &stars_ = starsBox.addOver<Regxing>(starsPlaceBox),
            &tiers_ = tierBox.addOver<Regxing>(tierPlaceBox, "png.shenbinglu.jie1");
    TabPane& tabs_ = add<TabPane>(then(&ShenBingLuView::redraw), false);
};

const Registered<ShenBingLuView, ShenBingXing, ShenBingJie> shenbinglu("shenbinglu");
const OfferRow<ShenBingIconItem, int32_t> weaponRow;
const OfferMember pagesOfScripts[] = {
    {"setData", [](ShenBingXing& page, const DivineWeapon& weapon, int32_t id) { page.setData(&weapon, id); }},
    {"setData", [](ShenBingJie& page, const DivineWeapon& weapon, int32_t) { page.setData(weapon); }},
};

}  // namespace
