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
#include "screens/widgets/ToolFlyUtlis.h"
#include "screens/widgets/UIeffadd.h"
#include "screens/widgets/User_eq.h"
#include "velm/ScrollBar.h"
#include "velm/VBox.h"
#include "zb_baoshiUI.h"
#include "zb_hunshi_beibaolistUI.h"
#include "zb_qianghua_zuoUI.h"

#include <numeric>

namespace {

using Stone = NewBaoShiGan::Stone;
constexpr const char* kinds[] = {"内功", "生命", "攻击", "魔防", "物防", "暴击", "通用"};

// The medal has no stones: behind the belt come the shoes.
int partOf(int row) { return row == NewBaoShiGan::AllPart - 1 ? 11 : row + 1; }
std::string iconOf(int row) { return "png.juese.gezi_" + std::to_string(partOf(row)); }

// "3级" of "3级攻击魂石".
std::string levelText(const std::string& name) {
    const std::string_view end = "级";
    size_t at = name.find(end);
    return at == std::string::npos ? "" : name.substr(0, at + end.size());
}

void showStone(zb_baoshi_listUI& view, int slot, const Stone& stone) {
    view.gezi.isKuan = view.gezi.isShowColor = view.gezi.isShowTipsBut = false;
    view.gezi.data(stone);
    bool isOpen = NewBaoShiGan::isOpens(slot);
    showIf(!stone, view.lab_kong);
    view.lab_kong.text(kinds[slot]);
    view.lab_1.text(stone ? levelText(stone->name) : isOpen ? "" : NewBaoShiGan::kongWeiLvl(slot));
}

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
                     con.Send(100311, position, stone, slot.value_or(0));
                 });
        request(Events::s_hunshiup, 100312);
        reply(500311, [](const WornStone& worn) {
            put(worn);
            SendEvent(Events::updata_hunshuishuzu);
            SendEvent(Events::r_hunshigantan);
            SendEvent(Events::r_baoshishanguan, worn.seq);
        });
        reply(500312, [](const WornStone& worn) {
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
        but_0.skin(iconOf(row));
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
    void dataSource(const ItemDataManager::Item& stone) {
        item1.data(stone);
        lab_dj.text(levelText(stone->name));
        attributes.setRegText(stone->property, myself().faction);
    }
};

struct NewBaoShiPanel : zb_baoshiUI {
    NewBaoShiGan& rules = session<NewBaoShiGan>();
    BaseControl server_;
    VBox& total = zongshuxing.shuxing.add<VBox>();
    ProTextShow inlaidShow;
    int zuoSelectInd = 0, flyindex = -1;
    int chosenSlot = -1;

    NewBaoShiPanel() {
        auto& side = kengweishuxing;
        inlaidShow.setArr(std::array{&side.lab_1, &side.lab_3}, std::array{&side.lab_2, &side.lab_4});
        list_zuo.scrollBar()->setTishiClip(clip_la);
        list_zuo.selectHandler(then(&NewBaoShiPanel::choosePosition));
        side.list_bb.selectHandler(then([this](int) {
            if (auto* stone = chosenInBag()) SendEvent(Events::s_baoshichange, *stone);
        }));
        addEvent(Events::s_baoshichange, &NewBaoShiPanel::showButtons);
        for (auto* view : view_) view->gezi.showTips = false;  // the side has it, out of the way
        for (size_t slot = 0; slot < view_.size(); ++slot)
            click(*view_[slot], [this, slot] { chooseSlot(static_cast<int>(slot)); });
        click(side.btn_guanbi, [] { SendEvent(Events::s_qianghuang, false); });
        for (Button* more : {&side.but_tj, &zongshuxing.but_tj}) click(*more, [] { Prompts::showKuaiJie("baoshi"); });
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
            leave(slot), UpZuoListData();
        });
        server_.reply(500313, [this](Asked<int32_t> seq) { leave(slotOf(seq)), UpZuoListData(); });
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
        int slot = std::exchange(zuoSelectInd, row) == row ? chosenSlot : -1;
        rules.arrhunpart = row + 1;
        int32_t levels = 0;
        for (int i = 0; i < NewBaoShiGan::slots; ++i) {
            Stone stone = NewBaoShiGan::inlaid(row, i);
            levels += stone ? stone->equip_lvl : 0;
            showStone(*view_[i], i, stone);
            followTishi(*view_[i], 54, -4, [row, i] { return session<NewBaoShiGan>().dankongBoo(row, i); });
        }
        but_0.skin(iconOf(row));
        lab_1.text(languageList(10116, partOf(row)) + "镶嵌");
        lab_zdj.text("总等级 " + std::to_string(levels));
        slot < 0 ? showSide(false) : chooseSlot(slot);
        if (UIBase3D* from = std::exchange(flyindex, row) == row ? nullptr : list_zuo.getCell(row))
            ToolFlyUtlis::flyFrame(iconOf(row), 6, *from, but_0);
    }
    void showTotal() {
        total.removeAllChild();
        auto all = getNeedProArr(NewBaoShiGan::getAllPro(), 0, true, false);
        for (int part : {0, 31, 2, 4, 6, 8, 10, 15, 16})
            total.add<ProView>().dataSource(ProView::Line{attributeName(part) + ":", getProNameValue(part, all)});
    }

    void chooseSlot(int slot) {
        if (std::exchange(chosenSlot, slot) != slot) kengweishuxing.list_bb.selectedIndex(-1);
        rules.hunItemPart = slot + 1;
        for (auto* view : view_) view->xuanzhong.visible(view == view_[slot]);
        showIf(true, kengweishuxing), showIf(false, zongshuxing);
        showInlaid();
        showButtons();
    }
    void showInlaid() {
        auto& side = kengweishuxing;
        Stone stone = chosenStone();
        showStone(side.view_6, chosenSlot, stone);
        showIf(!stone, side.lab_wxq), showIf(stone != nullptr, side.lab_1, side.lab_2, side.lab_3, side.lab_4);
        side.lab_wxq.text(NewBaoShiGan::isOpens(chosenSlot) ? "尚未镶嵌" : NewBaoShiGan::getOpenLvl(chosenSlot));
        if (stone) inlaidShow.setRegText(stone->property, myself().faction);
        auto fitting = rules.setPartBag(chosenSlot);
        std::ranges::stable_sort(fitting, std::greater(), [](const auto& item) { return item->cid; });
        showIf(fitting.empty(), side.img_di, side.but_tj);
        side.list_bb.array<BaoShiBeiBaoList>(fitting);
    }
    void showSide(bool on) {
        chosenSlot = -1, rules.hunItemPart = 0;
        for (auto* view : view_) view->xuanzhong.visible(false);
        showIf(on, kengweishuxing), showIf(!on, zongshuxing);
        showIf(false, but_sj, but_xq, but_tx, but_xiexia);
    }
    void showButtons() {
        if (chosenSlot < 0) return;
        bool isFull = chosenStone() != nullptr, isReplaced = isFull && chosenInBag();
        showIf(true, but_sj), showIf(!isFull, but_xq);
        showIf(isReplaced, but_tx), showIf(isFull && !isReplaced, but_xiexia);
    }
    const ItemDataManager::Item* chosenInBag() const {
        return kengweishuxing.list_bb.selectedItem<ItemDataManager::Item>();
    }
    Stone chosenStone() const { return chosenSlot < 0 ? nullptr : NewBaoShiGan::inlaid(zuoSelectInd, chosenSlot); }

    // Replaces the one that is there, or puts the first one in.
    void inlay(bool isFirst) {
        if (!NewBaoShiGan::isOpens(chosenSlot, true)) return;
        if (isFirst && !rules.singleXianQ(zuoSelectInd, chosenSlot)) return AlertCode(215286);
        auto* stone = chosenInBag();
        if (!stone) return AlertCode(215287);
        int32_t universal = chosenSlot + 1 == NewBaoShiGan::slots ? NewBaoShiGan::slots : 0;
        SendEvent(Events::s_hunshiadd, zuoSelectInd + 1, **stone, (*stone)->cid, universal);
        if (isFirst) NewSoundControl::getInstance().playAudio("bsxq");
    }
    void remove() {
        if (Stone stone = chosenStone()) server_.con.Send(100313, stone->id);
    }
    void upgrade() {
        if (!NewBaoShiGan::isOpens(chosenSlot, true)) return;
        Stone stone = chosenStone();
        if (!stone) return AlertCode(210097);
        if (!NewBaoShiGan::isHaveUpLvlItem(*stone)) return AlertCode(210098);
        MessageAlert({upgrading, OwnSlot(*stone)});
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
        if (slot >= 0) UIeffadd::playOnceEff("baoshisj", *view_[slot], 39, 35);
    }
    // He is through with that slot, and may have chosen another one by now.
    void leave(int slot) {
        if (slot == chosenSlot) startOver();
    }
};

const Registered<NewBaoShiPanel> newBaoShiPanel;

// For scripts.
const ScriptCommand<OwnSlot> takeOffEvent("s_hunshixiexia", 100313);
const ScriptNews<> stoneChanged("r_hunshishuzu", {500311, 500312});

}  // namespace
