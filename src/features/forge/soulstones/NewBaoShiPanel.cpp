#include "baoshi_sxUI.h"
#include "baoshi_zongUI.h"
#include "features/forge/soulstones/BaoShiItem.h"
#include "features/forge/soulstones/events.h"
#include "features/forge/soulstones/messages.h"
#include "features/forge/soulstones/NewBaoShiGan.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/Prompts.h"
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

// The medal has no stones: behind the belt come the shoes.
int partOf(int row) { return row == NewBaoShiGan::AllPart - 1 ? 11 : row + 1; }

void put(const WornStone& worn) {
    auto place = static_cast<size_t>(worn.seq - SequenceUtil::hunshi - 1);
    if (place >= 1000) return;
    auto& store = session<ItemDataManager>();
    auto all = store.getContainer(SequenceUtil::hunshi);
    all.resize(std::max(all.size(), place + 1));
    all[place] = std::make_shared<GemVO>(worn.cid, worn.seq);
    all[place]->bind = true;
    store.setContainer(SequenceUtil::hunshi, all);
}

// A stone may also be set in from elsewhere, as from its tip.
struct NewBaoShiCotrol : BaseControl {
    NewBaoShiCotrol() {
        addEvent(Events::s_hunshiadd,
                 [this](int32_t position, const OwnSlot& stone, int32_t, std::optional<int32_t> slot) {
                     con.Send(inlaySoulStone, position, stone, slot.value_or(0));
                 });
        reply(inlaySoulStone, [](const WornStone& worn) {
            put(worn);
            SendEvent(Events::updata_hunshuishuzu);
            SendEvent(Events::r_hunshigantan);
            SendEvent(Events::r_baoshishanguan, worn.seq);
        });
        reply(Events::s_hunshiup, [](const WornStone& worn) {
            put(worn);
            AlertCode(215288);
            NewSoundControl::getInstance().playAudio("bsup");
            SendEvent(Events::SHOW_UP_EFF_FOR_HUNSHI, worn.seq);
            SendEvent(Events::r_hunshigantan);
        });
    }
};
const Controller<NewBaoShiCotrol> stones;

struct BaoShiZuoList : zb_qianghua_zuoUI {
    void dataSource(int row) {
        showPart(but_0, partOf(row));
        lab_name.text(languageList(10116, partOf(row)));
        followTishi(*this, width() - 40, 5, [row] { return session<NewBaoShiGan>().SingAward(row); });
    }
};

struct BaoShiBeiBaoList : zb_hunshi_beibaolistUI {
    ProTextShow attributes;

    BaoShiBeiBaoList() {
        item1.showTips = false;
        attributes.setArr(std::array{&lab_1, &lab_3}, std::array{&lab_2, &lab_4});
    }
    void dataSource(const BaoShiItem::Stone& stone) {
        item1.data(stone);
        lab_dj.text(BaoShiItem::levelOf(*stone));
        attributes.setRegText(stone->property, myself().faction);
    }
};

// What a slot has, and the stones of the bag that fit in.
struct NewBaoShiBagView : baoshi_sxUI {
    ProTextShow attributes;

    NewBaoShiBagView() {
        view_6.gezi.showTips = true;  // a tap on the others chooses them
        attributes.setArr(std::array{&lab_1, &lab_3}, std::array{&lab_2, &lab_4});
        list_bb.selectHandler(then([this](int) {
            if (auto* stone = chosen()) SendEvent(Events::s_baoshichange, *stone);
        }));
        click(btn_guanbi, [] { SendEvent(Events::s_qianghuang, false); });
        click(but_tj, [] { Prompts::showKuaiJie("baoshi"); });
    }
    void setData(const BaoShiItem& slot) {
        int place = slot.part() - 1;
        const BaoShiItem::Stone& stone = slot.stone();
        view_6.part(slot.part());
        view_6.stone(stone);
        showIf(!stone, lab_wxq);
        showIf(stone != nullptr, lab_1, lab_2, lab_3, lab_4);
        lab_wxq.text(NewBaoShiGan::isOpens(place, Silently) ? "尚未镶嵌" : NewBaoShiGan::getOpenLvl(place));
        if (stone) attributes.setRegText(stone->property, myself().faction);
        auto fitting = session<NewBaoShiGan>().setPartBag(place);
        std::ranges::stable_sort(fitting, std::greater(), [](const auto& item) { return item->cid; });
        showIf(fitting.empty(), img_di, but_tj);
        list_bb.array<BaoShiBeiBaoList>(fitting);
    }
    const ItemDataManager::Item* chosen() const { return list_bb.selectedItem<ItemDataManager::Item>(); }
};

// What all stones give together.
struct NewBaoShiShuXingView : baoshi_zongUI {
    VBox& lines = shuxing.add<VBox>();

    NewBaoShiShuXingView() {
        click(but_tj, [] { Prompts::showKuaiJie("baoshi"); });
    }
    void showAllPro(const std::vector<ProView::Line>& all) {
        lines.removeAllChild();
        for (const ProView::Line& line : all) lines.add<ProView>().dataSource(line);
    }
};

struct NewBaoShiPanel : zb_baoshiUI {
    NewBaoShiBagView& side = part("kengweishuxing");
    NewBaoShiShuXingView& total = part("zongshuxing");
    NewBaoShiGan& rules = session<NewBaoShiGan>();
    BaseControl server_;
    int zuoSelectInd = 0, flyindex = -1;
    int chosenSlot = -1;

    NewBaoShiPanel() {
        list_zuo.scrollBar()->setTishiClip(clip_la);
        list_zuo.selectHandler(then(&NewBaoShiPanel::choosePosition));
        addEvent(Events::s_baoshichange, &NewBaoShiPanel::showButtons);
        for (int i = 0; i < NewBaoShiGan::slots; ++i) {
            BaoShiItem* slot = view_[i];
            slot->part(i + 1);
            click(*slot, [this, slot] { chooseSlot(slot->part() - 1); });
        }
        click(but_xq, [this] { inlay(true); });
        click(but_tx, [this] { inlay(false); });
        click(but_xiexia, &NewBaoShiPanel::remove);
        click(but_sj, &NewBaoShiPanel::upgrade);
        click(btn_shuxing, [] { User_eq::showSet(myself(), LevelSuits::Stones); });
        addEvent(Events::s_qianghuang, &NewBaoShiPanel::showSide);
        addEvent({Events::updata_hunshuishuzu, Events::s_baoshi_listgan, Events::eqdata_update},
                 &NewBaoShiPanel::UpZuoListData);
        addEvent({Events::r_baoshishanguan, Events::SHOW_UP_EFF_FOR_HUNSHI}, [this](std::optional<int32_t> seq) {
            int slot = seq ? slotOf(*seq) : chosenSlot;
            flash(slot);
            leave(slot);
            UpZuoListData();
        });
        server_.reply(removeSoulStone, [this](const Asked<OwnSlot>& slot) {
            leave(slotOf(slot->told));
            UpZuoListData();
        });
    }
    using Owner::addEvent;
    void dataSource(const Value&) override { UpZuoListData(); }
    void startOver() override { chosenSlot = -1; }
    // With the whole window, and not for another tab.
    void removedFromStage() override {
        if (parent()) zuoSelectInd = 0;
    }

    void UpZuoListData() {
        rules.upbagItemData();
        std::vector<int> rows(NewBaoShiGan::AllPart);
        std::iota(rows.begin(), rows.end(), 0);
        list_zuo.array<BaoShiZuoList>(rows);
        list_zuo.choose(zuoSelectInd);
        showTotal();
    }
    void choosePosition(int row) {
        if (row < 0) return;
        int slot = zuoSelectInd == row ? chosenSlot : -1;
        zuoSelectInd = row;
        rules.arrhunpart = row + 1;
        int32_t levels = 0;
        for (int i = 0; i < NewBaoShiGan::slots; ++i) {
            Stone stone = NewBaoShiGan::inlaid(row, i);
            levels += stone ? stone->equip_lvl : 0;
            view_[i]->stone(stone);
            followTishi(*view_[i], 54, -4, [row, i] { return session<NewBaoShiGan>().dankongBoo(row, i); });
        }
        showPart(but_0, partOf(row));
        lab_1.text(languageList(10116, partOf(row)) + "镶嵌");
        lab_zdj.text("总等级 " + std::to_string(levels));
        slot < 0 ? showSide(false) : chooseSlot(slot);
        if (flyindex == row) return;
        flyindex = row;
        if (UIBase3D* from = list_zuo.getCell(row)) ToolFlyUtlis::flyPart(partOf(row), *from, but_0);
    }
    void showTotal() {
        auto all = getNeedProArr(NewBaoShiGan::getAllPro(), 0, true, false);
        std::vector<ProView::Line> lines;
        for (int part : {0, 31, 2, 4, 6, 8, 10, 15, 16})
            lines.push_back({attributeName(part) + ":", getProNameValue(part, all)});
        total.showAllPro(lines);
    }

    void chooseSlot(int slot) {
        if (chosenSlot != slot) {
            chosenSlot = slot;
            side.list_bb.selectedIndex(-1);
        }
        rules.hunItemPart = slot + 1;
        for (auto* view : view_) view->xuanzhong.visible(view == view_[slot]);
        showIf(true, side);
        showIf(false, total);
        side.setData(*view_[slot]);
        showButtons();
    }
    void showSide(bool on) {
        chosenSlot = -1;
        rules.hunItemPart = 0;
        for (auto* view : view_) view->xuanzhong.visible(false);
        showIf(on, side);
        showIf(!on, total);
        showIf(false, but_sj, but_xq, but_tx, but_xiexia);
    }
    void showButtons() {
        if (chosenSlot < 0) return;
        bool isFull = chosenStone() != nullptr, isReplaced = isFull && side.chosen();
        showIf(true, but_sj);
        showIf(!isFull, but_xq);
        showIf(isReplaced, but_tx);
        showIf(isFull && !isReplaced, but_xiexia);
    }
    Stone chosenStone() const { return chosenSlot < 0 ? nullptr : NewBaoShiGan::inlaid(zuoSelectInd, chosenSlot); }

    // Replaces the one that is there, or puts the first one in.
    void inlay(bool isFirst) {
        if (!NewBaoShiGan::isOpens(chosenSlot, Aloud)) return;
        if (isFirst && !rules.singleXianQ(zuoSelectInd, chosenSlot)) return AlertCode(215286);
        auto* stone = side.chosen();
        if (!stone) return AlertCode(215287);
        int32_t universal = chosenSlot + 1 == NewBaoShiGan::slots ? NewBaoShiGan::slots : 0;
        SendEvent(Events::s_hunshiadd, zuoSelectInd + 1, **stone, (*stone)->cid, universal);
        if (isFirst) NewSoundControl::getInstance().playAudio("bsxq");
    }
    void remove() {
        if (Stone stone = chosenStone()) server_.con.Send(removeSoulStone, OwnSlot(stone->id));
    }
    void upgrade() {
        if (!NewBaoShiGan::isOpens(chosenSlot, Aloud)) return;
        Stone stone = chosenStone();
        if (!stone) return AlertCode(210097);
        if (!NewBaoShiGan::isHaveUpLvlItem(*stone)) return AlertCode(210098);
        MessageAlert({upgrading, OwnSlot(*stone)}, {.id = Again::SoulStone});
    }
    static Asking upgrading(const OwnSlot& asked) {
        auto stone = std::dynamic_pointer_cast<GemVO>(asked.find());
        auto needs = stone ? NewBaoShiGan::canShenJidata(*stone) : std::nullopt;
        if (!needs) return {};
        std::string lines;
        for (const auto& thing : needs->things)
            lines += (lines.empty() ? "" : "<br>") + thing.name + "x" + std::to_string(thing.cun);
        const Value& row = NewBaoShiGan::getBaoShiOb()["comp"][stone->part][stone->equip_lvl - 1];
        Order upgrade{Events::s_hunshiup, asked}, buy = [] { Prompts::showKuaiJie("baoshi"); };
        return {
            language(needs->isPaid ? 215303 : 215327, stone->name, table("item")[row.s("next_id")].s("name"), lines),
            needs->isPaid ? upgrade : buy};
    }
    // -1 when it isn't seen.
    int slotOf(int32_t seq) const {
        int slot = seq - SequenceUtil::hunshi - 1 - NewBaoShiGan::index(zuoSelectInd, 0);
        return slot >= 0 && slot < NewBaoShiGan::slots ? slot : -1;
    }
    void flash(int slot) {
        if (slot >= 0) view_[slot]->upshenjiErrfert();
    }
    // He is through with that slot, and may have chosen another one by now.
    void leave(int slot) {
        if (slot == chosenSlot) startOver();
    }
};

const Registered<NewBaoShiPanel, NewBaoShiBagView, NewBaoShiShuXingView> newBaoShiPanel;

// For scripts.
const Offer<&NewBaoShiPanel::UpZuoListData> stonesAnew;
const OfferRow<BaoShiBeiBaoList> stoneRow;
const OfferRow<BaoShiZuoList> partRow([](const Value& told) {
    return std::min(told.i("index"), NewBaoShiGan::AllPart - 1);  // theirs leave out the medal
});
struct GivenLine {
    std::string name, value;
};
const OfferMember sides[] = {
    {"showAllPro",
     [](NewBaoShiShuXingView& side, const std::vector<GivenLine>& given) {
         std::vector<ProView::Line> all;
         for (const auto& [name, value] : given) all.push_back({name, value});
         side.showAllPro(all);
     }},
    {"setData",
     [](NewBaoShiBagView& side, int, BaoShiItem* slot) {
         if (slot) side.setData(*slot);
     }},
};
const ScriptCommand takeOffEvent("s_hunshixiexia", removeSoulStone);
const ScriptNews<> stoneChanged("r_hunshishuzu", {inlaySoulStone, Events::s_hunshiup});

}  // namespace
