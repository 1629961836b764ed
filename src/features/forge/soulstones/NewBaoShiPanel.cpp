#include "baoshi_sxUI.h"
#include "baoshi_zongUI.h"
#include "features/forge/soulstones/BaoShiItem.h"
#include "features/forge/soulstones/events.h"
#include "features/forge/soulstones/messages.h"
#include "features/forge/soulstones/NewBaoShiGan.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/Prompts.h"
#include "gamedata/Strength.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "screens/NewSoundControl.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/ProView.h"
#include "screens/widgets/showPart.h"
#include "screens/widgets/ToolFlyUtlis.h"
#include "screens/widgets/User_eq.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "velm/ScrollBar.h"
#include "velm/VBox.h"
#include "zb_baoshiUI.h"
#include "zb_hunshi_beibaolistUI.h"
#include "zb_qianghua_zuoUI.h"

#include <numeric>

namespace {

using Stone = NewBaoShiGan::Stone;

// The number of the part in a row of the list. The medal, which is part 10, has no gems, so the last row is for the
// shoes.
int partOf(int row) {
    constexpr int shoes = 11;
    return row == NewBaoShiGan::AllPart - 1 ? shoes : row + 1;
}

// Puts an inlaid gem into the client's container of such gems.
void put(const WornStone& gem) {
    constexpr size_t containerSize = 1000;
    auto index = static_cast<size_t>(gem.seq - SequenceUtil::hunshi - 1);
    if (index >= containerSize) return;
    auto& store = session<ItemDataManager>();
    auto gems = store.getContainer(SequenceUtil::hunshi);
    gems.resize(std::max(gems.size(), index + 1));
    gems[index] = std::make_shared<GemVO>(gem.cid, gem.seq);
    gems[index]->bind = true;
    store.setContainer(SequenceUtil::hunshi, gems);
}

// Updates the gems when the player has inlaid or upgraded one. He can do this in the forge, or from the tips of a gem
// while the forge is closed.
struct NewBaoShiCotrol : BaseControl {
    NewBaoShiCotrol() {
        addEvent(Events::s_hunshiadd,
                 [this](int32_t position, const OwnSlot& stone, int32_t, std::optional<int32_t> slot) {
                     con.Send(inlaySoulStone, position, stone, slot.value_or(0));
                 });
        reply(inlaySoulStone, [](const WornStone& gem) {
            put(gem);
            SendEvent(Events::updata_hunshuishuzu);
            SendEvent(Events::r_hunshigantan);
            SendEvent(Events::r_baoshishanguan, gem.seq);
        });
        reply(Events::s_hunshiup, [](const WornStone& gem) {
            constexpr int32_t upgradeSucceeded = 215288;
            put(gem);
            AlertCode(upgradeSucceeded);
            NewSoundControl::getInstance().playAudio("bsup");
            SendEvent(Events::SHOW_UP_EFF_FOR_HUNSHI, gem.seq);
            SendEvent(Events::r_hunshigantan);
        });
    }
};
const Controller<NewBaoShiCotrol> gemControl;

constexpr int32_t partNames = 10116;

// A row in the list of body parts.
struct BaoShiZuoList : zb_qianghua_zuoUI {
    void dataSource(int row) {
        showPart(partClip, partOf(row));
        nameLabel.text(languageList(partNames, partOf(row)));
        followTishi(*this, width() - 40, 5, [row] { return session<NewBaoShiGan>().SingAward(row); });
    }
};

// A row in the list of gems.
struct BaoShiBeiBaoList : zb_hunshi_beibaolistUI {
    ProTextShow attributes;

    BaoShiBeiBaoList() {
        gemBox.showTips = false;
        attributes.setArr(attributeLabel, valueLabel);
    }
    void dataSource(const BaoShiItem::Stone& gem) {
        gemBox.data(gem);
        levelLabel.text(BaoShiItem::levelOf(*gem));
        attributes.setRegText(gem->property, myself().faction);
    }
};

// The page beside the gem slots. It shows the selected slot, and the gems in the bag that fit into it.
struct NewBaoShiBagView : baoshi_sxUI {
    ProTextShow attributes;

    NewBaoShiBagView() {
        slotView.gemBox.showTips = true;
        attributes.setArr(attributeLabel, valueLabel);
        gemList.selectHandler(then([this](int) {
            auto* gem = selectedGem();
            if (gem) SendEvent(Events::s_baoshichange, *gem);
        }));
        click(closeButton, [] { SendEvent(Events::s_qianghuang, false); });
        click(sourceButton, [] { Prompts::showKuaiJie("baoshi"); });
    }
    // Shows the gem in a slot with its attributes, and the gems in the bag that fit into this slot.
    void setData(const BaoShiItem& slot) {
        int index = slot.part() - 1;
        const BaoShiItem::Stone& gem = slot.stone();
        slotView.part(slot.part());
        slotView.stone(gem);
        showIf(!gem, emptySlotLabel);
        showIf(gem != nullptr, attributeLabel1, valueLabel1, attributeLabel2, valueLabel2);
        emptySlotLabel.text(NewBaoShiGan::isOpens(index, Silently) ? "尚未镶嵌" : NewBaoShiGan::getOpenLvl(index));
        if (gem) attributes.setRegText(gem->property, myself().faction);

        auto fittingGems = session<NewBaoShiGan>().gemsFor(index);
        std::ranges::stable_sort(fittingGems, std::greater(), [](const auto& gem) { return gem->cid; });
        showIf(fittingGems.empty(), noGemsLabel, sourceButton);
        gemList.array<BaoShiBeiBaoList>(fittingGems);
    }
    const ItemDataManager::Item* selectedGem() const { return gemList.selectedItem<ItemDataManager::Item>(); }
};

// The page beside the gem slots when no slot is selected. It shows the sum of the attributes of all inlaid gems.
struct NewBaoShiShuXingView : baoshi_zongUI {
    VBox& lines = attributesBox.add<VBox>();

    NewBaoShiShuXingView() {
        click(sourceButton, [] { Prompts::showKuaiJie("baoshi"); });
    }
    void showAllPro(const std::vector<ProView::Line>& newLines) {
        lines.removeAllChild();
        for (const ProView::Line& line : newLines) lines.add<ProView>().dataSource(line);
    }
};

// The page of the forge in which the player inlays gems. There is a list of the parts of the body, the seven slots of
// the selected part, and a page beside them. Indexes begin with 0.
struct NewBaoShiPanel : zb_baoshiUI {
    static constexpr int noSlot = -1;

    NewBaoShiBagView& slotPage = part("kengweishuxing");
    NewBaoShiShuXingView& totalPage = part("zongshuxing");
    NewBaoShiGan& rules = session<NewBaoShiGan>();
    BaseControl server_;
    int selectedRow = 0;  // in the list of body parts
    int flownRow = -1;    // the row whose icon has flown to the slots
    int chosenSlot = noSlot;

    NewBaoShiPanel() {
        partList.scrollBar()->setTishiClip(arrowClip);
        partList.selectHandler(then(&NewBaoShiPanel::choosePosition));
        addEvent(Events::s_baoshichange, &NewBaoShiPanel::showButtons);
        for (int i = 0; i < NewBaoShiGan::slots; ++i) {
            BaoShiItem* slot = slotView[i];
            slot->part(i + 1);
            click(*slot, [this, slot] { chooseSlot(slot->part() - 1); });
        }
        click(inlayButton, [this] { inlay(true); });
        click(replaceButton, [this] { inlay(false); });
        click(removeButton, &NewBaoShiPanel::remove);
        click(upgradeButton, &NewBaoShiPanel::upgrade);
        click(setButton, [] { User_eq::showSet(myself(), LevelSuits::Stones); });
        addEvent(Events::s_qianghuang, &NewBaoShiPanel::showSide);
        // The inlaid gems or the bag have changed.
        addEvent({Events::updata_hunshuishuzu, Events::s_baoshi_listgan, Events::eqdata_update},
                 &NewBaoShiPanel::UpZuoListData);
        // A gem has been inlaid or upgraded.
        addEvent({Events::r_baoshishanguan, Events::SHOW_UP_EFF_FOR_HUNSHI}, [this](std::optional<int32_t> seq) {
            int slot = seq ? slotOf(*seq) : chosenSlot;
            if (slot != noSlot) slotView[slot]->upshenjiErrfert();
            deselect(slot);
            UpZuoListData();
        });
        server_.reply(removeSoulStone, [this](const Asked<OwnSlot>& slot) {
            deselect(slotOf(slot->told));
            UpZuoListData();
        });
    }
    using Owner::addEvent;
    void dataSource(const Value&) override { UpZuoListData(); }
    void startOver() override { chosenSlot = noSlot; }
    // Selects the first part when the player closes the window. When he only opens another tab, this page has no parent
    // any more, and the selected part stays.
    void removedFromStage() override {
        if (parent()) selectedRow = 0;
    }

    void UpZuoListData() {
        rules.upbagItemData();
        std::vector<int> rows(NewBaoShiGan::AllPart);
        std::iota(rows.begin(), rows.end(), 0);
        partList.array<BaoShiZuoList>(rows);
        partList.choose(selectedRow);
        showTotal();
    }
    // Shows the gem slots of a part. The selected slot stays selected if the part is the same as before.
    void choosePosition(int row) {
        if (row < 0) return;
        int slot = selectedRow == row ? chosenSlot : noSlot;
        selectedRow = row;
        rules.arrhunpart = row + 1;
        showGems(row);
        showPart(partClip, partOf(row));
        partLabel.text(languageList(partNames, partOf(row)) + "镶嵌");
        if (slot == noSlot) showSide(false);
        else chooseSlot(slot);
        if (flownRow == row) return;
        flownRow = row;
        UIBase3D* cell = partList.getCell(row);
        if (cell) ToolFlyUtlis::flyPart(partOf(row), *cell, partClip);
    }
    // Fills the seven slots, and shows the sum of the levels of their gems.
    void showGems(int row) {
        int32_t levels = 0;
        for (int i = 0; i < NewBaoShiGan::slots; ++i) {
            Stone gem = NewBaoShiGan::inlaid(row, i);
            if (gem) levels += gem->equip_lvl;
            slotView[i]->stone(gem);
            followTishi(*slotView[i], 54, -4, [row, i] { return session<NewBaoShiGan>().dankongBoo(row, i); });
        }
        levelsLabel.text("总等级 " + std::to_string(levels));
    }
    void showTotal() {
        constexpr int shownAttributes[] = {Strength::Life,         Strength::InnerForce, Strength::Attack,
                                           Strength::Attack + 2,   Strength::Attack + 4, Strength::Defence,
                                           Strength::MagicDefence, Strength::Toughness,  Strength::HeavyRate};
        auto sum = getNeedProArr(NewBaoShiGan::getAllPro(), 0, true, false);
        std::vector<ProView::Line> lines;
        for (int attribute : shownAttributes)
            lines.push_back({attributeName(attribute) + ":", getProNameValue(attribute, sum)});
        totalPage.showAllPro(lines);
    }

    void chooseSlot(int slot) {
        if (chosenSlot != slot) {
            chosenSlot = slot;
            slotPage.gemList.selectedIndex(-1);
        }
        rules.hunItemPart = slot + 1;
        for (auto* view : slotView) view->selectionImage.visible(view == slotView[slot]);
        showIf(true, slotPage);
        showIf(false, totalPage);
        slotPage.setData(*slotView[slot]);
        showButtons();
    }
    // Deselects the slot, and shows the page for a slot or the page with the sum of all gems.
    void showSide(bool showsSlotPage) {
        chosenSlot = noSlot;
        rules.hunItemPart = 0;
        for (auto* view : slotView) view->selectionImage.visible(false);
        showIf(showsSlotPage, slotPage);
        showIf(!showsSlotPage, totalPage);
        showIf(false, upgradeButton, inlayButton, replaceButton, removeButton);
    }
    void showButtons() {
        if (chosenSlot == noSlot) return;
        bool hasGem = chosenGem() != nullptr, canReplace = hasGem && slotPage.selectedGem();
        showIf(true, upgradeButton);
        showIf(!hasGem, inlayButton);
        showIf(canReplace, replaceButton);
        showIf(hasGem && !canReplace, removeButton);
    }
    // The gem in the selected slot. Null if the slot is empty or none is selected.
    Stone chosenGem() const { return chosenSlot == noSlot ? nullptr : NewBaoShiGan::inlaid(selectedRow, chosenSlot); }

    // Inlays the gem that is selected in the bag. `isFirst` is false if it replaces another gem.
    void inlay(bool isFirst) {
        constexpr int32_t noBetterGem = 215286, chooseGemFirst = 215287;
        if (!NewBaoShiGan::isOpens(chosenSlot, Aloud)) return;
        if (isFirst && !rules.singleXianQ(selectedRow, chosenSlot)) return AlertCode(noBetterGem);
        auto* gem = slotPage.selectedGem();
        if (!gem) return AlertCode(chooseGemFirst);
        bool takesAllKinds = chosenSlot + 1 == NewBaoShiGan::slots;
        int32_t slotNumber = takesAllKinds ? NewBaoShiGan::slots : 0;
        SendEvent(Events::s_hunshiadd, selectedRow + 1, **gem, (*gem)->cid, slotNumber);
        if (isFirst) NewSoundControl::getInstance().playAudio("bsxq");
    }
    void remove() {
        Stone gem = chosenGem();
        if (gem) server_.con.Send(removeSoulStone, OwnSlot(gem->id));
    }
    void upgrade() {
        constexpr int32_t slotIsEmpty = 210097, isHighestLevel = 210098;
        if (!NewBaoShiGan::isOpens(chosenSlot, Aloud)) return;
        Stone gem = chosenGem();
        if (!gem) return AlertCode(slotIsEmpty);
        if (!NewBaoShiGan::hasNextLevel(*gem)) return AlertCode(isHighestLevel);
        MessageAlert({askToUpgrade, OwnSlot(*gem)}, {.id = Again::SoulStone});
    }
    // The question lists the gems that the upgrade uses up. If the player has too few, it lists the missing ones, and a
    // yes leads to where he can get more.
    static Asking askToUpgrade(const OwnSlot& slot) {
        constexpr int32_t upgradeNeeds = 215303, upgradeLacks = 215327;
        auto gem = std::dynamic_pointer_cast<GemVO>(slot.find());
        auto needs = gem ? NewBaoShiGan::needsForUpgrade(*gem) : std::nullopt;
        if (!needs) return {};
        std::string lines;
        for (const auto& material : needs->things)
            lines += (lines.empty() ? "" : "<br>") + material.name + "x" + std::to_string(material.cun);
        const Value& row = NewBaoShiGan::getBaoShiOb()["comp"][gem->part][gem->equip_lvl - 1];
        std::string nextName = table("item")[row.s("next_id")].s("name");
        if (needs->isPaid) return {language(upgradeNeeds, gem->name, nextName, lines), {Events::s_hunshiup, slot}};
        return {language(upgradeLacks, gem->name, nextName, lines), [] { Prompts::showKuaiJie("baoshi"); }};
    }
    // The gem slot with this number among all items. `noSlot` if it belongs to another part than the selected one.
    int slotOf(int32_t seq) const {
        int slot = seq - SequenceUtil::hunshi - 1 - NewBaoShiGan::index(selectedRow, 0);
        return slot >= 0 && slot < NewBaoShiGan::slots ? slot : noSlot;
    }
    // Does nothing if the player has selected another slot since.
    void deselect(int slot) {
        if (slot == chosenSlot) startOver();
    }
};

const Registered<NewBaoShiPanel, NewBaoShiBagView, NewBaoShiShuXingView> newBaoShiPanel;

// For scripts.
const Offer<&NewBaoShiPanel::UpZuoListData> refreshes;
const OfferRow<BaoShiBeiBaoList> gemRow;
const OfferRow<BaoShiZuoList> partRow([](const Value& row) {
    return std::min(row.i("index"), NewBaoShiGan::AllPart - 1);
});
struct ScriptLine {
    std::string name, value;
};
const OfferMember pages[] = {
    {"showAllPro",
     [](NewBaoShiShuXingView& page, const std::vector<ScriptLine>& scriptLines) {
         std::vector<ProView::Line> lines;
         for (const auto& [name, value] : scriptLines) lines.push_back({name, value});
         page.showAllPro(lines);
     }},
    {"setData",
     [](NewBaoShiBagView& page, int, BaoShiItem* slot) {
         if (slot) page.setData(*slot);
     }},
};
const ScriptCommand takeOffEvent("s_hunshixiexia", removeSoulStone);
const ScriptNews<> stoneChanged("r_hunshishuzu", {inlaySoulStone, Events::s_hunshiup});

}  // namespace
