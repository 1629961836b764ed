#include "base/maps.h"
#include "features/items/bag/messages.h"
#include "features/items/recycling/events.h"
#include "features/items/recycling/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "huishou_zidongUI.h"
#include "huishouUI.h"
#include "net/ScriptRows.h"
#include "screens/Deal.h"
#include "screens/hooks.h"
#include "screens/NewSoundControl.h"
#include "screens/whyDear.h"
#include "screens/widgets/ListItemPanel.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/Sheet.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "world/player/events.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

using Equips = std::vector<std::shared_ptr<EquipVO>>;

// The player's setting for automatic recycling: 0 if it is off, or else the row of the level up to which new equipment
// is recycled, see ItemUtil::huishouRows().
int32_t& automaticLevel() { return FuzhuDatacontrol::arr[FuzhuDatacontrol::HuiShouIndex]; }
// Whether the player's privilege includes automatic recycling.
bool mayBeAutomatic() { return table("VIP")["vip_month"][myself().tequanLvl - 1].b("zidonghuishou"); }
bool isAutomatic() { return automaticLevel() > 0 && mayBeAutomatic(); }

const ScriptEvent<> recover_equ2("recover_equ2");
// Recycles equipment: the server takes it away and pays for it. Equipment that the player has picked up and doesn't
// need is recycled automatically if he has chosen that.
struct RecoverControl : BaseControl {
    Equips picked;             // equipment that will be recycled automatically
    bool isRecycling = false;  // the client waits for the server's answer

    RecoverControl() {
        reply(gotItems, [this](const ItemsCame& push) { itemsCame(push); });
        addEvent(Events::recover_equ, [this](const Equips& equips, int32_t) { recycle(equips); });
        // The server has recycled the equipment, or has refused to do it. The events tell the open page and scripts.
        reply(recycleItems, [this] {
            isRecycling = false;
            NewSoundControl::getInstance().playAudio("huishou");
            SendEvent(Events::mobileReceiveCG);
        });
        failed(recycleItems, [this](int32_t) {
            isRecycling = false;
            SendEvent(recover_equ2);
        });
    }
    // Recycles equipment that the player has just picked up and doesn't need, if he has switched on automatic
    // recycling.
    void itemsCame(const ItemsCame& push) {
        if (push.reason != Came::Picked || !isAutomatic()) return;
        // Until the server has sent the player's settings, the client doesn't know whether he has switched it off.
        if (!session<FuzhuDatacontrol>().isLoaded()) return;
        for (const CameItem& came : push.items) {
            int32_t slot = came.item.seq;
            auto equip = asEquip(session<ItemDataManager>().getVobyseq(slot));
            bool isInBag = SequenceUtil::Check(slot, SequenceUtil::sBag);
            if (!equip || !isInBag) continue;
            bool isLowEnough = equip->uselvl < ItemUtil::huishouLvl(automaticLevel());
            if (isLowEnough && isUseless(*equip)) picked.push_back(equip);
        }
        if (picked.empty()) return;
        // The short delay collects the equipment of several messages for one command.
        doFrameOnce(5, [this] { SendEvent(Events::recover_equ, std::exchange(picked, {}), 0); });
    }
    // Sends the command to recycle equipment. Scripts can also pass an empty list: the server expects three zeros then.
    void recycle(const Equips& equips) {
        isRecycling = true;
        std::vector<SlotCount> slots;
        for (const auto& equip : equips) slots.push_back({*equip, static_cast<int32_t>(equip->counts)});
        constexpr Command<void(int32_t, int32_t, int32_t)> recycleNothing{recycleItems.id};
        if (slots.empty()) con.Send(recycleNothing, 0, 0, 0);
        else con.Send(recycleItems, slots);
    }
};

// The small sheet on which the player chooses up to which level equipment is recycled automatically.
struct HuiShouSelectView : huishou_zidongUI {
    HuiShouSelectView() {
        click(closeButton, [this] { removeSelf(); });
        click(okButton, [this] {
            automaticLevel() = automaticLevelComboBox.selectedIndex();
            SendEvent(Events::s_savefuzhudata);
            removeSelf();
        });
    }
    void updateLab() {
        constexpr int32_t levelNames = 215427;  // the first name is "off"
        automaticLevelComboBox.labels(ItemUtil::huishouLabels(languageList(levelNames, 0), levelNames));
        automaticLevelComboBox.selectedIndex(std::min(automaticLevel(), ItemUtil::huishouRows()));
    }
};

// The page on which the player recycles equipment (回收). It shows the equipment in his bag for which he gets
// something. The pieces that he doesn't need are ticked from the start.
struct HuiShouView : huishouUI {
    ListItemPanel& panel =
        gridBox.add<ListItemPanel>("huishou", ListItemPanel::Look{.row = 11, .col = 5, .offx = 10, .offy = 10});
    BaseControl server_;
    static constexpr int effectTime = 250;  // how long recycled equipment stays visible with its effect, milliseconds
    int levelRow = 0;                       // the chosen row of `levelComboBox`, see ItemUtil::huishouLvl()
    Sheet<HuiShouSelectView>& automaticSheet = add<Sheet<HuiShouSelectView>>();
    const std::string usualLabel = automaticButton.label();
    // The pieces that the player has ticked or unticked himself since he opened the page.
    std::map<RowKey, bool> ticks;

    HuiShouView() {
        panel.showTips = panel.isFramed = false;
        panel.showNeeds = true;  // marks equipment that the player needs for the collection or for the forge
        panel.setClickhander(then(&HuiShouView::itemClick));
        addEvent(Events::recycleAgreed, &HuiShouView::toggle);  // the player agrees to recycle a valuable piece
        click(recycleButton, &HuiShouView::recycleTicked);
        click(automaticButton, &HuiShouView::openAutomatic);
        // The settings were saved, which include those for automatic recycling.
        addEvent(Events::s_savefuzhudata, [this] { doFrameOnce(1, &HuiShouView::showAutomatic); });
        levelComboBox.selectHandler(then([this](int row) {
            levelRow = row;
            ticks.clear();
            fillList();
        }));
        // The list is filled again after an answer of the server, and after any other change of the items. The
        // delay lets the player see the effect on the recycled equipment first.
        addEvent(Events::mobileReceiveCG, [this] { doOnce(effectTime, &HuiShouView::fillList); });
        server_.failed(recycleItems, *this, [this](int32_t) { doOnce(effectTime, &HuiShouView::fillList); });
        server_.reply(recyclingListCame, *this, &HuiShouView::fillList);
        server_.reply(recycleItems, *this, &HuiShouView::recycled);
        addEvent(Events::eqdata_update, [this] { doOnce(effectTime, &HuiShouView::fillList); });
    }
    void startOver() override {
        levelComboBox.labels(ItemUtil::huishouLabels());
        levelRow = 0;
        levelComboBox.selectedIndex(levelRow);
        ticks.clear();
    }
    void dataSource(const Value&) override {
        showAutomatic();
        fillList();
        session<NewbieControl>().show("huishou", recycleButton);
    }

    // Plays the effect for recycled equipment, and forgets the player's ticks for it.
    void recycled(const Asked<std::vector<SlotCount>>& slots) {
        for (ListItem& cell : panel.getDataArr()) {
            if (!cell.data) continue;
            auto isThisCell = [&](const SlotCount& item) { return usualSlot(item.id.told) == cell.data->id; };
            if (!any(slots.value, isThisCell)) continue;
            cell.select = false;
            panel.showEff(cell.index);
            ticks.erase(keyOf(cell.data));
        }
    }

    // Opens or closes the sheet for automatic recycling.
    void openAutomatic() {
        constexpr int32_t privilegeNeeded = 215426;
        if (!mayBeAutomatic()) return alertLanguage(privilegeNeeded);
        if (HuiShouSelectView* sheet = automaticSheet.turn()) sheet->updateLab();
    }
    void showAutomatic() {
        constexpr int32_t isRunning = 215428;
        automaticButton.label(isAutomatic() ? language(isRunning) : usualLabel);
        ObjFilterUtil::showEffect(automaticButton, isAutomatic());
    }

    // Lists all equipment in the bag that can be recycled. A piece that the player has ticked or unticked himself stays
    // ticked or unticked. For all others isTickedAtFirst() decides.
    void fillList() {
        std::vector<Hooks::Item> equips;
        for (const auto& item : session<ItemDataManager>().bagEquip()) {
            auto equip = asEquip(item);
            if (equip && ItemUtil::isRecycled(*equip)) equips.push_back(equip);
        }
        panel.setData(equips);
        for (ListItem& cell : panel.getDataArr())
            cell.select = cell.data && valueIn(ticks, keyOf(cell.data), isTickedAtFirst(equipOf(cell)));
        panel.refresh();
        showYield();
    }
    bool isTickedAtFirst(const EquipVO& equip) const {
        return equip.uselvl <= ItemUtil::huishouLvl(levelRow) && isUseless(equip);
    }
    static const EquipVO& equipOf(const ListItem& cell) { return static_cast<const EquipVO&>(*cell.data); }

    // Ticks or unticks the tapped piece. Before a valuable piece is ticked, the player is asked.
    void itemClick(ListItem* cell) {
        constexpr int32_t askToRecycle = 215198;
        if (!cell->data) return;
        int32_t slot = cell->data->id;
        if (cell->select) toggle(slot);
        else giveAway(equipOf(*cell), askToRecycle, {Events::recycleAgreed, slot});
    }
    // Ticks the piece in this slot of the bag, or unticks it if it is ticked.
    void toggle(int32_t slot) {
        for (ListItem& cell : panel.getDataArr()) {
            if (!cell.data || cell.data->id != slot) continue;
            cell.select = !cell.select;
            ticks[keyOf(cell.data)] = cell.select;
            panel.itemrefresh(cell.index);
        }
        showYield();
    }
    Equips tickedEquips() {
        Equips equips;
        for (const ListItem& cell : panel.getDataArr())
            if (cell.select && cell.data)
                equips.push_back(std::const_pointer_cast<EquipVO>(std::static_pointer_cast<const EquipVO>(cell.data)));
        return equips;
    }
    // Shows the money and the materials that the player would get for the ticked equipment.
    void showYield() {
        double money = 0, materials = 0;
        for (const auto& equip : tickedEquips()) {
            money += equip->item_copper;
            materials += equip->huishouNum[0].d();
        }
        moneyLabel.text(MoneyUtil::getMoneyShowStr(money));
        materialLabel.text(MoneyUtil::getMoneyShowStr(materials));
    }
    void recycleTicked() {
        constexpr int32_t nothingTicked = 215400;
        session<NewbieControl>().removeFormlast("huishou");
        Equips equips = tickedEquips();
        if (equips.empty()) return AlertCode(nothingTicked);
        SendEvent(Events::recover_equ, equips, 0);
    }
};

const Controller<RecoverControl> control;
const Registered<HuiShouView> huiShouView;

// For scripts.
const Offer<&HuiShouSelectView::updateLab> levels;
const OfferAs underWay[] = {
    {"GlobalVar.isHuishou", &RecoverControl::isRecycling},
    {"GlobalVar.isHuishou=", [](bool isWaiting) { session<RecoverControl>().isRecycling = isWaiting; }},
};
constexpr auto recycled = [](const Asked<std::vector<SlotCount>>& slots) { return std::optional(slots.value); };
const ScriptNews<std::vector<SlotCount>> done("recover_equ1", recycleItems, recycled),
    shown("s_baghuite", recycleItems, recycled);
const ScriptNews<> over("recover_equ2", {recycleItems});

}  // namespace
