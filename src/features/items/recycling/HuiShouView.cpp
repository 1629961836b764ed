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

// Only with a privilege.
int32_t& automatic() { return FuzhuDatacontrol::arr[FuzhuDatacontrol::HuiShouIndex]; }
bool mayBeAutomatic() { return table("VIP")["vip_month"][myself().tequanLvl - 1].b("zidonghuishou"); }

const ScriptEvent<> recover_equ2("recover_equ2");
// Sends away what nobody needs, for money; what is picked up goes by itself, if the player wants that.
struct RecoverControl : BaseControl {
    Equips picked;
    bool isHuishou = false;  // the server is to answer

    RecoverControl() {
        reply(gotItems, [this](const ItemsCame& push) {
            if (push.reason != Came::Picked || automatic() <= 0 || !mayBeAutomatic()) return;
            if (!session<FuzhuDatacontrol>().isLoaded()) return;  // he may have switched it off
            for (const CameItem& came : push.items) {
                auto equip = asEquip(session<ItemDataManager>().getVobyseq(came.item.seq));
                bool isOld = equip && SequenceUtil::Check(came.item.seq, SequenceUtil::sBag) &&
                             equip->uselvl < ItemUtil::huishouLvl(automatic());
                if (isOld && isUseless(*equip)) picked.push_back(equip);
            }
            if (!picked.empty())
                doFrameOnce(5, [this] { SendEvent(Events::recover_equ, std::exchange(picked, {}), 0); });
        });
        addEvent(Events::recover_equ, [this](const Equips& chosen, int32_t) {
            isHuishou = true;
            std::vector<SlotCount> slots;
            for (const auto& equip : chosen) slots.push_back({*equip, static_cast<int32_t>(equip->counts)});
            constexpr Command<void(int32_t, int32_t, int32_t)> recycleNothing{recycleItems.id};
            if (slots.empty()) con.Send(recycleNothing, 0, 0, 0);
            else con.Send(recycleItems, slots);
        });
        reply(recycleItems, [this] {
            isHuishou = false;
            NewSoundControl::getInstance().playAudio("huishou");
            SendEvent(Events::mobileReceiveCG);
        });
        failed(recycleItems, [this](int32_t) {
            isHuishou = false;
            SendEvent(recover_equ2);
        });
    }
};

// What of the things that he picks up goes by itself. It counts once he has said so.
struct HuiShouSelectView : huishou_zidongUI {
    HuiShouSelectView() {
        click(but_close, [this] { removeSelf(); });
        click(but_queding, [this] {
            automatic() = btn_liebiao.selectedIndex();
            SendEvent(Events::s_savefuzhudata);
            removeSelf();
        });
    }
    void updateLab() {
        constexpr int32_t names = 215427;  // the first one is "off"
        btn_liebiao.labels(ItemUtil::huishouLabels(languageList(names, 0), names));
        btn_liebiao.selectedIndex(std::min(automatic(), ItemUtil::huishouRows()));
    }
};

// The equipment of the bag that brings something, with what is surely not needed chosen already.
struct HuiShouView : huishouUI {
    ListItemPanel& panel =
        grid.add<ListItemPanel>("huishou", ListItemPanel::Look{.row = 11, .col = 5, .offx = 10, .offy = 10});
    BaseControl server_;
    static constexpr int toBeSeen = 250;  // milliseconds in which what goes still lies there
    int indexType = 0;                    // the row of levels; 0 takes all that is recycled by now
    Sheet<HuiShouSelectView>& automatic_ = add<Sheet<HuiShouSelectView>>();
    const std::string off = but_zidonghuishou.label();
    // What the player has ticked by hand, or left out, since he came to this page.
    std::map<RowKey, bool> turned;

    HuiShouView() {
        panel.showTips = panel.isFramed = false;
        panel.showNeeds = true;
        panel.setClickhander(then(&HuiShouView::itemClick));
        addEvent(Events::recycleAgreed, &HuiShouView::turn);
        click(but_1, &HuiShouView::sendHuishou);
        click(but_zidonghuishou, &HuiShouView::turnAutomatic);
        addEvent(Events::s_savefuzhudata, [this] { doFrameOnce(1, &HuiShouView::showAutomatic); });
        combo_dj.selectHandler(then([this](int row) {
            indexType = row;
            turned.clear();
            list();
        }));
        addEvent(Events::mobileReceiveCG, [this] { doOnce(toBeSeen, &HuiShouView::list); });
        server_.failed(recycleItems, *this, [this](int32_t) { doOnce(toBeSeen, &HuiShouView::list); });
        server_.reply(recyclingListCame, *this, &HuiShouView::list);
        server_.reply(recycleItems, *this, [this](const Asked<std::vector<SlotCount>>& gone) {
            for (ListItem& cell : panel.getDataArr()) {
                auto isIt = [&](const SlotCount& one) { return usualSlot(one.id.told) == cell.data->id; };
                if (!cell.data || !any(gone.value, isIt)) continue;
                cell.select = false;
                panel.showEff(cell.index);
                turned.erase(keyOf(cell.data));  // another thing that comes there is asked about again
            }
        });
        addEvent(Events::eqdata_update, [this] { doOnce(toBeSeen, &HuiShouView::list); });
    }
    void startOver() override {
        combo_dj.labels(ItemUtil::huishouLabels());
        indexType = 0;
        combo_dj.selectedIndex(indexType);
        turned.clear();
    }
    void dataSource(const Value&) override {
        showAutomatic();
        list();
        session<NewbieControl>().show("huishou", but_1);
    }

    void turnAutomatic() {
        if (!mayBeAutomatic()) return alertLanguage(215426);
        if (HuiShouSelectView* levels = automatic_.turn()) levels->updateLab();
    }
    void showAutomatic() {
        bool on = automatic() > 0 && mayBeAutomatic();
        but_zidonghuishou.label(on ? language(215428) : off);
        ObjFilterUtil::showEffect(but_zidonghuishou, on);
    }

    void list() {
        Equips all;
        for (const auto& item : session<ItemDataManager>().bagEquip())
            if (auto equip = asEquip(item); equip && ItemUtil::isRecycled(*equip)) all.push_back(equip);
        panel.setData({all.begin(), all.end()});
        int32_t cap = ItemUtil::huishouLvl(indexType);
        for (ListItem& cell : panel.getDataArr())
            cell.select = cell.data && valueIn(turned, keyOf(cell.data), isSurely(equipOf(cell), cap));
        panel.refresh();
        showExp();
    }
    static bool isSurely(const EquipVO& equip, int32_t cap) { return equip.uselvl <= cap && isUseless(equip); }
    static const EquipVO& equipOf(const ListItem& cell) { return static_cast<const EquipVO&>(*cell.data); }

    void itemClick(ListItem* cell) {
        if (!cell->data) return;
        int32_t slot = cell->data->id;
        if (cell->select) turn(slot);
        else giveAway(equipOf(*cell), 215198, {Events::recycleAgreed, slot});
    }
    void turn(int32_t slot) {
        for (ListItem& cell : panel.getDataArr()) {
            if (!cell.data || cell.data->id != slot) continue;
            turned[keyOf(cell.data)] = cell.select = !cell.select;
            panel.itemrefresh(cell.index);
        }
        showExp();
    }
    Equips chosen() {
        Equips all;
        for (const ListItem& cell : panel.getDataArr())
            if (cell.select && cell.data)
                all.push_back(std::const_pointer_cast<EquipVO>(std::static_pointer_cast<const EquipVO>(cell.data)));
        return all;
    }
    void showExp() {
        double money = 0, things = 0;
        for (const auto& equip : chosen()) {
            money += equip->item_copper;
            things += equip->huishouNum[0].d();
        }
        lab_qb.text(MoneyUtil::getMoneyShowStr(money));
        lab_htk.text(MoneyUtil::getMoneyShowStr(things));
    }
    void sendHuishou() {
        session<NewbieControl>().removeFormlast("huishou");
        Equips all = chosen();
        if (all.empty()) return AlertCode(215400);
        SendEvent(Events::recover_equ, all, 0);
    }
};

const Controller<RecoverControl> control;
const Registered<HuiShouView> huiShouView;

// For scripts.
const Offer<&HuiShouSelectView::updateLab> levels;
const OfferAs underWay[] = {
    {"GlobalVar.isHuishou", &RecoverControl::isHuishou},
    {"GlobalVar.isHuishou=", [](bool on) { session<RecoverControl>().isHuishou = on; }},
};
constexpr auto recycled = [](const Asked<std::vector<SlotCount>>& gone) { return std::optional(gone.value); };
const ScriptNews<std::vector<SlotCount>> done("recover_equ1", recycleItems, recycled),
    shown("s_baghuite", recycleItems, recycled);
const ScriptNews<> over("recover_equ2", {recycleItems});

}  // namespace
