#include "config/GlobalConfig.h"
#include "features/companions/hero/XinheroMange.h"
#include "features/companions/wardrobe/events.h"
#include "features/companions/wardrobe/YiChuControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "juese_shizhuang_xiao_listUI.h"
#include "screens/hooks.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/PageUIControl.h"
#include "screens/widgets/ProPanlView.h"
#include "screens/widgets/Regxing.h"
#include "velm/OfferRow.h"
#include "yichu_shizhuangUI.h"

namespace {

using Wardrobe = YiChuControl;

const Value& levelRow(const EquipVO& fashion) { return Wardrobe::levelsOf(fashion.cid)[fashion.reglvl]; }
const Value& nextLevelRow(const EquipVO& fashion) { return Wardrobe::levelsOf(fashion.cid)[fashion.reglvl + 1]; }
// The attributes that an outfit gives at a level. Each level increases them by a percentage.
Value attributesAt(const EquipVO& fashion, const Value& level) {
    return MoreUtil::times(getproperArrByFac(fashion.property), 1 + level.d("shuxing_rate") / 100);
}

// A row in the list of outfits. It shows the level as stars, who wears the outfit, and the time that is left.
class JueseShizhuangListItemView : public juese_shizhuang_xiao_listUI {
public:
    JueseShizhuangListItemView() {
        itemBox.showTips = false;
        itemBox.mouseEnabled = false;
    }
    void dataSource(const Wardrobe::Fashion& fashion) {
        visible(fashion.data != nullptr);  // the list of a script can have empty rows
        if (!fashion.data) return;
        fashion_ = fashion;
        const EquipVO& outfit = *fashion.data;
        itemBox.data(fashion.data);
        nameLabel.text(outfit.name);
        stars_.show(outfit.reglvl, outfit.reglvl);
        int who = session<Wardrobe>().wearerOf(outfit);
        wearerLabel.visible(fashion.have && who >= 0);
        wearerLabel.text(languageList(wearerNames, std::max(who, 0)));
        followTishi(*this, 60, 6, [this] { return Wardrobe::canUpOrJIhuo(fashion_.data->cid); });
        clearTimer(&JueseShizhuangListItemView::countDown);
        countDown();
        if (isTimed()) doLoop(1000, &JueseShizhuangListItemView::countDown);
    }
    // The names of the player and his heroes: 主角, 战士英雄, 法师英雄, 道士英雄.
    static constexpr int32_t wearerNames = 215531;

private:
    // Whether the player can only use the outfit for some time.
    bool isTimed() const { return fashion_.have && fashion_.data->never; }
    void countDown() {
        const EquipVO& outfit = *fashion_.data;
        int32_t secondsLeft = GlobalConfig::daojishi(int64_t{outfit.exp_qiu} + outfit.never);
        bool isOver = isTimed() && secondsLeft <= 0;
        timeLabel.visible(isTimed() && !isOver);
        timeLabel.text(DateUtil::getPeriodTimes_b(std::max(secondsLeft, 0)));
        bool hasSecondLine = outfit.reglvl || timeLabel.visible();
        nameLabel.y(hasSecondLine ? 10 : 27);
        itemBox.gray(!fashion_.have || isOver);
        if (isOver) clearTimer(&JueseShizhuangListItemView::countDown);
    }

    Wardrobe::Fashion fashion_;
    Regxing& stars_ = addOver<Regxing>(starsBox, "png.comp.tipsxing", "png.comp.tipsxinghui", 20);
};

// The page of the wardrobe for the outfits of the player and his heroes. The pages for mounts, wings and footprints are
// objects of this class, too. The player selects an outfit in a list, and can then get it, raise its level and put it
// on.
class Yichu_ShizhuangView : public yichu_shizhuangUI {
public:
    Yichu_ShizhuangView() {
        outfitList.selectHandler(then(&Yichu_ShizhuangView::showSelected));
        outfitList.clickRest = true;
        click(activateButton, &Yichu_ShizhuangView::activate);
        click(upgradeButton, &Yichu_ShizhuangView::upgrade);
        click(wearButton, &Yichu_ShizhuangView::wear);
        click(firstTypeButton, [this] { showType(types()[0]); });
        click(secondTypeButton, [this] { showType(types()[1]); });
        wearerMenu.choose(then(&Yichu_ShizhuangView::dress));
        addChild(wearerMenu);
        addEvent(Events::r_shizhuang, [this] { doOnce(50, &Yichu_ShizhuangView::fillList); });
        // The materials in the bag may have changed.
        addEvent(Events::upDateYiChuTishi, [this] {
            outfitList.refresh();
            const auto* fashion = selected();
            if (fashion) showCost(*fashion);
        });
    }
    void startOver() override {
        type_ = 0;
        outfitList.selectedIndex(-1);
    }
    void dataSource(const Value& tab) override {
        tab_ = static_cast<int>(tab.i());
        showIf(types().size() > 1, firstTypeButton, secondTypeButton);
        showIf(types().size() == 1, captionLabel);
        bool hasFirstType = !session<Wardrobe>().getListData(types()[0]).empty();
        if (type_) showType(type_);
        else showType(hasFirstType ? types().front() : types().back());
    }

private:
    enum Tab { MountsTab = 3, WingsTab, StepsTab };

    // The types of outfits on this page. For mounts and wings there are two. The first type is only listed if the
    // player owns such an outfit.
    std::vector<int32_t> types() const {
        switch (tab_) {
            case MountsTab: return {Wardrobe::RareMount, Wardrobe::Mount};
            case WingsTab: return {Wardrobe::Wings, Wardrobe::RareWings};
            case StepsTab: return {Wardrobe::Steps};
            default: return {Wardrobe::Clothes};
        }
    }
    void showType(int32_t type) {
        type_ = type;
        firstTypeButton.selected(type == types().front());
        secondTypeButton.selected(type == types().back());
        fillList();
    }
    // The tool tip of a button lists the sum of the attributes of all outfits that the player owns on this page.
    void showSum() {
        constexpr int32_t title = 215294;
        Value sum;
        for (const auto& item : session<ItemDataManager>().getContainer(SequenceUtil::shizhuang)) {
            auto owned = asEquip(item);
            if (owned && has(types(), owned->type)) MoreUtil::addPro(sum, attributesAt(*owned, levelRow(*owned)));
        }
        std::string text;
        for (const auto& [part, value] : getNeedProArr(sum, myself().faction))
            text += "\n" + attributeName(part) + ": " + value;
        sumButton.toolTip(language(title) + (text.empty() ? "\n无" : text));
    }
    // Fills the list again. The selected outfit stays selected, even if it is in another row now.
    void fillList() {
        if (!parent()) return;
        showSum();
        const auto* selectedFashion = outfitList.selectedItem<Wardrobe::Fashion>();
        RowKey key = selectedFashion ? keyOf(*selectedFashion) : RowKey();
        fashions_ = session<Wardrobe>().getListData(type_);
        pages_.setData(static_cast<int>(fashions_.size()));
        int row = placeOf(key, fashions_);
        bool keepsMenu = wearerMenu.visible() && row >= 0;  // showSelected() closes the menu with the wearers
        pages_.setIndex(std::max(row, 0) / rowsPerPage + 1);
        wearerMenu.visible(keepsMenu);
        emptyListLabel.visible(fashions_.empty());
    }
    void showRows(int) {
        outfitList.array<JueseShizhuangListItemView>(pages_.getcurrArr(fashions_));
        outfitList.keep();
    }

    // The selected outfit. Null if the list is empty.
    const Wardrobe::Fashion* selected() const {
        return outfitList.getItem<Wardrobe::Fashion>(std::max(outfitList.selectedIndex(), 0));
    }
    // Shows the details of the selected outfit.
    void showSelected(int) {
        wearerMenu.visible(false);
        const Wardrobe::Fashion* fashion = selected();
        detailsBox.visible(fashion);
        modelPodium.visible(fashion);
        materialBox.visible(fashion);
        powerClip.visible(fashion);
        attributes_.visible(fashion);
        showIf(fashion, activateButton, upgradeButton, wearButton, materialLabel, highestLevelImage, fixedLevelLabel);
        if (!fashion) return;
        const EquipVO& outfit = *fashion->data;
        nameLabel.text(outfit.name);
        descriptionLabel.text(outfit.des);
        showIf(!fashion->have, activateButton);
        showIf(fashion->have, wearButton);
        bool isWorn = session<Wardrobe>().wearerOf(outfit) >= 0;
        wearButton.label(isWorn ? "卸下" : "穿戴");
        showCost(*fashion);
        showAttributes(*fashion);
        modelPodium.showOutfit(outfit.cid);
    }
    void showAttributes(const Wardrobe::Fashion& fashion) {
        const EquipVO& outfit = *fashion.data;
        const Value& nextLevel = nextLevelRow(outfit);
        int32_t job = myself().faction;
        Value sum = attributesAt(outfit, levelRow(outfit));
        std::vector<Attribute> nextAttributes;
        if (fashion.have && !nextLevel.isNull()) nextAttributes = getNeedProArr(attributesAt(outfit, nextLevel), job);
        attributes_.setData(getNeedProArr(sum, job), nextAttributes, fashion.have);
        powerClip.text(std::to_string(ZhanDouLi::eqZhanli(sum, job)));
    }
    // Shows the material for the next level, or why there is none: some outfits have a fixed level.
    void showCost(const Wardrobe::Fashion& fashion) {
        const EquipVO& outfit = *fashion.data;
        const Value& levels = Wardrobe::levelsOf(outfit.cid);
        bool hasFixedLevel = levels[0].i("show") == 1;
        bool isHighest = outfit.reglvl + 1 >= static_cast<int32_t>(levels.size());
        bool canUpgrade = !hasFixedLevel && !isHighest;
        showIf(hasFixedLevel, fixedLevelLabel);
        showIf(!hasFixedLevel && isHighest, highestLevelImage);
        showIf(canUpgrade, materialBox, materialLabel);
        showIf(canUpgrade && fashion.have, upgradeButton);
        if (!canUpgrade) return;
        Needed material(levelRow(outfit));
        materialBox.show(material.cid);
        bool hasEnough = material.show(materialLabel);
        upgradeButton.disabled(!hasEnough);
    }

    // Uses the item that brings the outfit, or leads the player to where he can get it.
    void activate() {
        const EquipVO& outfit = *selected()->data;
        auto itemInBag = session<ItemDataManager>().getBagItemVoByCid(outfit.cid);
        if (itemInBag) Hooks::usePros(itemInBag);
        else Prompts::exeStr(levelRow(outfit).s("path"));
    }
    void upgrade() { session<Wardrobe>().s_lvlUp(selected()->data->id); }
    // Puts the outfit on or takes it off. Outfits for figures open a menu, in which the player chooses himself or a
    // hero.
    void wear() {
        constexpr int32_t mountNeeded = 215239;
        constexpr size_t wearerCount = 4;
        const EquipVO& outfit = *selected()->data;
        if (tab_ == MountsTab && !session<GameStatic>().mcid) return AlertCode(mountNeeded);
        bool isWorn = session<Wardrobe>().wearerOf(outfit) >= 0, isForFigure = tab_ == 0;
        if (!isForFigure || isWorn) return session<Wardrobe>().shizhuangchuan(outfit.id, 0);
        std::vector<std::string> wearers;
        for (size_t i = 0; i < wearerCount; ++i)
            wearers.push_back(languageList(JueseShizhuangListItemView::wearerNames, i));
        wearerMenu.fill(wearers);
        wearerMenu.turn();
    }
    // `who` is 0 for the player, and otherwise the class of the hero.
    void dress(int who) {
        constexpr int32_t heroIsNotHere = 215532;
        if (who < 0 || !wearerMenu.visible()) return;
        if (who && !XinheroMange::isState(who)) return AlertCode(heroIsNotHere);
        session<Wardrobe>().shizhuangchuan(selected()->data->id, who);
        wearerMenu.visible(false);
    }

    static constexpr int rowsPerPage = 5;
    int tab_ = 0;                              // of the wardrobe
    int32_t type_ = 0;                         // the selected one of types(); 0 until the player has opened the page
    std::vector<Wardrobe::Fashion> fashions_;  // all outfits of this type
    ProPanlView& attributes_ = add<ProPanlView>(attributesBox);
    PageUIControl pages_{previousButton, nextButton, pageLabel, rowsPerPage, then(&Yichu_ShizhuangView::showRows)};
};

const Registered<Yichu_ShizhuangView> yichu_ShizhuangView;
const OfferRow<JueseShizhuangListItemView> fashionRow;

}  // namespace
