#include "combat/events.h"
#include "features/character/holyspirit/ShengLingControl.h"
#include "features/character/infusion/CiTiaoTips.h"
#include "features/character/infusion/events.h"
#include "features/character/infusion/messages.h"
#include "features/character/infusion/ZhuLingList.h"
#include "gamedata/events.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Prompts.h"
#include "screens/Deal.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/Steps.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "velm/Asker.h"
#include "velm/Tween.h"
#include "zhuling_cgUI.h"
#include "zhuling_hcUI.h"
#include "zhuling_zyUI.h"

namespace {

using Item = ItemDataManager::Item;

constexpr int32_t otherKind = 180300, noCharm = 180301;

// A stone that was made, or how it would become.
struct ZhuLingAlertView : zhuling_cgUI {
    ZhuLingAlertView() {
        closeOther = false;
        click(btn_tp1, [this] { close(); });
    }
    void showStone(const Item& stone, const std::vector<Washed>& entries) {
        ct_1.setObjData(stone, entries);
        appear();
    }
    // It may not lie in the bag yet.
    void dataSource(const Value& made) override {
        auto stone = std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(made.i("cid")));
        if (!stone) return;
        stone->id = made.i("seq");
        ct_1.setData(stone);
        appear();
    }

private:
    void appear() {
        constexpr int lowest = 3;
        zhuling_cgbt.index(ct_1.stone()->color - lowest);
        popup();
        UIeffadd::playOnceEff("zhulinghecheng2", *this, 210, 180);
    }
};
// The same look for others to fill.
struct CiTiaoZhuanYiView : zhuling_cgUI {};

// Charms make a transfer likelier.
struct ZhuLingZhuanYi : zhuling_zyUI {
    const Value& cost = ZhuLingCost::rowOf(0);
    int32_t currNum = 0;

    ZhuLingZhuanYi() {
        click(btn_jia, [this] { change(1); });
        click(btn_jian, [this] { change(-1); });
        img_wp.showTips = inm_ln.showTips = false;
        click(img_wp, [] { Prompts::showKuaiJie("xingyunfu"); });
        click(inm_ln, [] { Prompts::showKuaiJie("lingneng"); });
        img_wp.show(cost.i("zy_item"));
        inm_ln.show(cost.i("sub_item"));
    }
    int32_t held() const { return static_cast<int32_t>(heldOf(cost.i("zy_item"))); }
    int32_t bainum() const { return currNum * cost.i("zy_rate"); }
    void change(int by) {
        int32_t most = std::min(100 / std::max(cost.i("zy_rate"), 1), held());
        currNum = std::clamp(currNum + by, 0, most);
        lab_time.text("拥有 " + std::to_string(held()));
        lab_bangding.text(std::to_string(currNum));
        lab_time1.text(std::to_string(bainum()) + "%");
    }
    void reset() {
        currNum = 0;
        change(0);
        showCost();
    }
    bool showCost() {
        int64_t held = heldOf(cost.i("sub_item"));
        bool isPaid = showShare(lab_time2, held, cost.i("zy_num"));
        lab_time2.text(cost.s("zy_num") + "/" + std::to_string(held));  // as its caption says
        return isPaid;
    }
};

// Two stones become one, or an entry of the first goes to the second.
struct ZhuLingHcView : zhuling_hcUI {
    ZhuLingZhuanYi& panel = add<ZhuLingZhuanYi>();
    bool isTransfer = false;
    int lockIndex = -1;  // the only entry of the second stone that the chosen one may replace
    Order pending;
    Steps merging{beibao.zhuling_list, then(&ZhuLingHcView::send), then([this] { showIf(false, img_1, img_2); })};

    ZhuLingHcView() {
        panel.setPosition(hecheng.x(), hecheng.y());
        beibao.zhuling_list.height(418);
        beibao.chooseHandler(then(&ZhuLingHcView::put));
        ct_1.setItemClick(then(&ZhuLingHcView::lock));
        ct_2.setItemClick(then(&ZhuLingHcView::checkLock));
        img_ln.showTips = false;
        click(img_ln, [] { Prompts::showKuaiJie("lingneng"); });
        click(btn_tp1, &ZhuLingHcView::compose);
        click(btn_tp7, &ZhuLingHcView::reset);
        click(panel.btn_tp7, &ZhuLingHcView::transfer);
        click(panel.btn_tp8, &ZhuLingHcView::preview);
        click(panel.btn_tp9, &ZhuLingHcView::reset);
        addEvent(Events::transferAgreed, &ZhuLingHcView::merge);
        addEvent(Events::eqdata_update, [this] {
            showCost();
            panel.showCost();
            panel.change(0);
            beibao.refresh();
        });
        addEvent({Events::r_zhulinghc, Events::r_bagListdata, Events::eqdata_update},
                 [this] { doOnce(50, &ZhuLingHcView::renew); });
    }
    void startOver() override { reset(); }
    void dataSource(const Value& mode) override {
        constexpr int compose = 2;
        isTransfer = mode.i() != compose;
        ct_1.setListClick(isTransfer);
        ct_2.setListClick(isTransfer);
        ct_1.showLabType = isTransfer ? CiTiaoTips::Source : CiTiaoTips::None;
        ct_2.showLabType = isTransfer ? CiTiaoTips::Target : CiTiaoTips::None;
        showIf(isTransfer, panel);
        showIf(!isTransfer, hecheng);
        showCost();
    }
    // What he has put in stays, unless it has changed or is gone: then another object lies there, or none.
    void renew() {
        auto isOld = [](const Item& stone) {
            return stone && session<ItemDataManager>().getVobyseq(stone->id) != stone;
        };
        if (isOld(ct_1.stone()) || isOld(ct_2.stone())) reset();
    }
    void reset() {
        ct_1.setData(nullptr);
        ct_2.setData(nullptr);
        lockIndex = -1;
        img_ln.show(ZhuLingCost::rowOf(0).i("sub_item"));
        showCost();
        panel.reset();
        beibao.refresh();
        showChosen();
    }
    bool showCost() {
        const Value& cost = ZhuLingCost::rowOf(0);
        return showShare(lab_time5, heldOf(cost.i("sub_item")), cost.i("hc_num"));
    }
    void showChosen() {
        bool isFull = ct_1.stone() && ct_2.stone();
        for (Button* button : {&btn_tp1, &panel.btn_tp7, &panel.btn_tp8}) button->disabled(!isFull);
        btn_tp7.disabled(!ct_1.stone());
        beibao.tick({ct_1.stone(), ct_2.stone()});
    }

    void put(const Item& stone) {
        if (!stone || ct_2.stone() || stone == ct_1.stone()) return;
        bool isFirst = !ct_1.stone();
        (isFirst ? ct_1 : ct_2).setData(stone);
        if (isTransfer && !isFirst) lock(ct_1.getCiTiaoIndex());
        showChosen();
    }
    // A stone has no two entries of a kind: one that is there already is replaced.
    void lock(int entry) {
        lockIndex = -1;
        if (entry < 0) return;
        int32_t kind = ct_1.ProArr()[entry].part;
        auto same = std::ranges::find(ct_2.ProArr(), kind, &Washed::part);
        if (same == ct_2.ProArr().end()) return;
        lockIndex = static_cast<int>(same - ct_2.ProArr().begin());
        ct_2.select(lockIndex);
    }
    void checkLock(int entry) {
        if (entry < 0 || lockIndex < 0 || entry == lockIndex) return;
        ct_2.select(lockIndex);
        alertLanguage(otherKind);
    }

    void compose() {
        if (!showCost()) return ZhuLingCost::tellOfLack();
        auto composing = [](const EntryTransfer& wanted) -> Asking {
            auto first = wanted.seq.find(), second = first ? wanted.targetSeq.find() : nullptr;
            if (!second) return {};
            auto isHighest = [](const PropsVO& stone) { return ZhuLingCost::rowOf(stone.color + 1).isNull(); };
            const Value& cost = ZhuLingCost::rowOf(0);
            return Deal{.costs = {{cost.i("sub_item"), cost.i("hc_num")}},
                        .changes = {wanted.seq, wanted.targetSeq},
                        .note = isHighest(*first) && isHighest(*second) ? "已是最高品质，不会再进阶。" : ""}
                .asking(fillIn("花费{0}，把{1}和{2}合成一颗，原有的词条会消失，确定吗？",
                               {Deal::sum, first->name, second->name}),
                        {Events::transferAgreed, sending(wanted)});
        };
        MyAlert({composing, EntryTransfer{*ct_1.stone(), -1, *ct_2.stone(), -1, 0}}, {.id = Again::Infusion});
    }
    void transfer() {
        if (!panel.currNum) return alertLanguage(noCharm);
        if (!panel.showCost() || panel.held() < panel.currNum) return ZhuLingCost::tellOfLack();
        EntryTransfer wanted{*ct_1.stone(), ct_1.getCiTiaoIndex(), *ct_2.stone(), ct_2.getCiTiaoIndex(), panel.currNum};
        auto transferring = [](const EntryTransfer& wanted, int32_t chance) -> Asking {
            auto given = wanted.seq.find(), target = given ? wanted.targetSeq.find() : nullptr;
            if (!target) return {};
            auto entryOf = [](const PropsVO& stone, int32_t place) {
                const auto& entries = session<ZhuLingData>().of(stone.id);
                bool isThere = place >= 0 && place < std::ssize(entries);
                return isThere ? ZhuLingData::textOf(entries[static_cast<size_t>(place)]).markup : "";
            };
            const Value& cost = ZhuLingCost::rowOf(0);
            return Deal{.costs = {{cost.i("zy_item"), wanted.charms}, {cost.i("sub_item"), cost.i("zy_num")}},
                        .changes = {wanted.seq, wanted.targetSeq}}
                .asking(fillIn("花费{0}，成功率{1}%。成功后{2}消失，只有{3}转到{4}，取代{5}，确定吗？",
                               {Deal::sum, std::to_string(chance), given->name, entryOf(*given, wanted.entry),
                                target->name, entryOf(*target, wanted.targetEntry)}),
                        {Events::transferAgreed, sending(wanted)});
        };
        MyAlert({transferring, wanted, panel.bainum()}, {.id = Again::Transfer});
    }
    void preview() {
        auto entries = ct_2.ProArr();
        int from = ct_1.getCiTiaoIndex(), to = ct_2.getCiTiaoIndex();
        if (from >= 0 && to >= 0) entries[to] = ct_1.ProArr()[from];
        session<ZhuLingAlertView>().showStone(ct_2.stone(), entries);
    }

    static Order sending(const EntryTransfer& wanted) {
        auto send = [](const EntryTransfer& wanted) {
            auto& control = session<ShengLingControl>();
            wanted.charms ? control.s_zhuanyi(wanted) : control.hecheng(wanted.seq, wanted.targetSeq);
        };
        return {send, wanted};
    }
    // The stones fly together first, and nobody knows yet what becomes of them. One that begins meanwhile takes the
    // place of the one before.
    void merge(const Order& order) {
        pending = order;
        fly(img_1, ct_1, 1);
        fly(img_2, ct_2, -1);
        doOnce(500, [this] { UIeffadd::playOnceEff("zhulinghecheng1", *this, 673, 65, 100); });
        merging.in(2000);
        reset();
    }
    static void fly(Basebox& flying, const CiTiaoTips& slot, int side) {
        constexpr double way = 95;
        double from = slot.x() + slot.img_1.x();
        flying.data(slot.stone());
        flying.visible(true);
        flying.x(from);
        Tween::to(flying, .5, {.x = from + way * side});
    }
    void send() {
        showIf(false, img_1, img_2);
        Asker asker(self());
        pending();
    }
};

const Registered<ZhuLingHcView, ZhuLingAlertView, CiTiaoZhuanYiView> zhuLingHcView;

// For scripts: a stone with what is in it, or with other entries.
const OfferMember showsStone("setData",
                             [](ZhuLingAlertView& view, Item stone, std::optional<std::vector<Washed>> entries) {
                                 view.showStone(stone, entries.value_or(session<ZhuLingData>().of(stone->id)));
                             });

}  // namespace
