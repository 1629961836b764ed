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

// Shows a stone that has just been made, or a preview of a stone with other entries.
struct ZhuLingAlertView : zhuling_cgUI {
    ZhuLingAlertView() {
        closeOther = false;
        click(okButton, [this] { close(); });
    }
    void showStone(const Item& stone, const std::vector<Washed>& entries) {
        stoneView.setObjData(stone, entries);
        appear();
    }
    // The new stone is created from its kind here, because it may not be in the bag yet.
    void dataSource(const Value& newStone) override {
        auto stone = std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(newStone.i("cid")));
        if (!stone) return;
        stone->id = newStone.i("seq");
        stoneView.setData(stone);
        appear();
    }

private:
    void appear() {
        constexpr int lowestQuality = 3;
        titleClip.index(stoneView.stone()->color - lowestQuality);
        popup();
        UIeffadd::playOnceEff("zhulinghecheng2", *this, 210, 180);
    }
};
// A window for scripts, which fill it themselves. It has the same layout as the window ZhuLingAlertView.
struct CiTiaoZhuanYiView : zhuling_cgUI {};

// The controls for the transfer of an entry: the number of charms, the chance of success and the cost. Each charm
// increases the chance.
struct ZhuLingZhuanYi : zhuling_zyUI {
    const Value& cost = ZhuLingCost::rowOf(0);
    int32_t charmCount = 0;  // the number of charms that the player wants to use

    ZhuLingZhuanYi() {
        click(moreButton, [this] { change(1); });
        click(fewerButton, [this] { change(-1); });
        charmBox.showTips = materialBox.showTips = false;
        click(charmBox, [] { Prompts::showKuaiJie("xingyunfu"); });
        click(materialBox, [] { Prompts::showKuaiJie("lingneng"); });
        charmBox.show(cost.i("zy_item"));
        materialBox.show(cost.i("sub_item"));
    }
    int32_t charmsHeld() const { return static_cast<int32_t>(heldOf(cost.i("zy_item"))); }
    int32_t chance() const { return charmCount * cost.i("zy_rate"); }  // the chance of success in percent
    void change(int difference) {
        int32_t charmsForCertainty = 100 / std::max(cost.i("zy_rate"), 1);
        charmCount = std::clamp(charmCount + difference, 0, std::min(charmsForCertainty, charmsHeld()));
        charmsHeldLabel.text("拥有 " + std::to_string(charmsHeld()));
        charmCountLabel.text(std::to_string(charmCount));
        chanceLabel.text(std::to_string(chance()) + "%");
    }
    void reset() {
        charmCount = 0;
        change(0);
        showCost();
    }
    // Returns whether the player has enough material.
    bool showCost() {
        int64_t materialHeld = heldOf(cost.i("sub_item"));
        bool hasEnough = showShare(materialLabel, materialHeld, cost.i("zy_num"));
        // The caption of this label says 消耗/拥有 (cost/held), which is the other way round than showShare() writes.
        materialLabel.text(cost.s("zy_num") + "/" + std::to_string(materialHeld));
        return hasEnough;
    }
};

// The page in which the player merges two infused stones into one, or transfers an entry from the first stone to the
// second. `isTransfer` tells which of the two.
struct ZhuLingHcView : zhuling_hcUI {
    ZhuLingZhuanYi& panel = add<ZhuLingZhuanYi>();
    bool isTransfer = false;
    // The entry of the second stone that the transferred entry has to replace. -1 if the player can choose one.
    int lockIndex = -1;
    Order pending;  // is carried out after the animation
    Steps merging{stoneBag.stoneList, then(&ZhuLingHcView::send),
                  then([this] { showIf(false, firstFlyingBox, secondFlyingBox); })};

    ZhuLingHcView() {
        panel.setPosition(mergeBox.x(), mergeBox.y());
        stoneBag.stoneList.height(418);
        stoneBag.chooseHandler(then(&ZhuLingHcView::put));
        firstStoneView.setItemClick(then(&ZhuLingHcView::lock));
        secondStoneView.setItemClick(then(&ZhuLingHcView::checkLock));
        materialBox.showTips = false;
        click(materialBox, [] { Prompts::showKuaiJie("lingneng"); });
        click(mergeButton, &ZhuLingHcView::compose);
        click(cancelButton, &ZhuLingHcView::reset);
        click(panel.transferButton, &ZhuLingHcView::transfer);
        click(panel.previewButton, &ZhuLingHcView::preview);
        click(panel.cancelButton, &ZhuLingHcView::reset);
        addEvent(Events::transferAgreed, &ZhuLingHcView::merge);
        // The bag has changed, and with it the material and the charms that the player has.
        addEvent(Events::eqdata_update, [this] {
            showCost();
            panel.showCost();
            panel.change(0);
            stoneBag.refresh();
        });
        // Checks the two chosen stones when the player's items have changed. These events come together, so the window
        // handles them only once.
        addEvent({Events::r_zhulinghc, Events::r_bagListdata, Events::eqdata_update},
                 [this] { doOnce(50, &ZhuLingHcView::renew); });
    }
    void startOver() override { reset(); }
    void dataSource(const Value& mode) override {
        constexpr int compose = 2;
        isTransfer = mode.i() != compose;
        firstStoneView.setListClick(isTransfer);
        secondStoneView.setListClick(isTransfer);
        firstStoneView.showLabType = isTransfer ? CiTiaoTips::Source : CiTiaoTips::None;
        secondStoneView.showLabType = isTransfer ? CiTiaoTips::Target : CiTiaoTips::None;
        showIf(isTransfer, panel);
        showIf(!isTransfer, mergeBox);
        showCost();
    }
    // Takes both stones out if one of them has changed or is gone. Its slot in the bag then has another object, or
    // none.
    void renew() {
        auto isOutdated = [](const Item& stone) {
            return stone && session<ItemDataManager>().getVobyseq(stone->id) != stone;
        };
        if (isOutdated(firstStoneView.stone()) || isOutdated(secondStoneView.stone())) reset();
    }
    void reset() {
        firstStoneView.setData(nullptr);
        secondStoneView.setData(nullptr);
        lockIndex = -1;
        materialBox.show(ZhuLingCost::rowOf(0).i("sub_item"));
        showCost();
        panel.reset();
        stoneBag.refresh();
        showChosen();
    }
    // Returns whether the player has enough material to merge two stones.
    bool showCost() {
        const Value& cost = ZhuLingCost::rowOf(0);
        return showShare(materialLabel, heldOf(cost.i("sub_item")), cost.i("hc_num"));
    }
    void showChosen() {
        bool hasBothStones = firstStoneView.stone() && secondStoneView.stone();
        for (Button* button : {&mergeButton, &panel.transferButton, &panel.previewButton})
            button->disabled(!hasBothStones);
        cancelButton.disabled(!firstStoneView.stone());
        stoneBag.tick({firstStoneView.stone(), secondStoneView.stone()});
    }

    // Puts a stone from the bag into the first empty slot.
    void put(const Item& stone) {
        if (!stone || secondStoneView.stone() || stone == firstStoneView.stone()) return;
        if (!firstStoneView.stone()) {
            firstStoneView.setData(stone);
        } else {
            secondStoneView.setData(stone);
            if (isTransfer) lock(firstStoneView.getCiTiaoIndex());
        }
        showChosen();
    }
    // A stone can't have two entries of the same kind. If the second stone already has an entry of the kind that is
    // transferred, only that entry can be replaced, so it is selected.
    void lock(int transferredEntry) {
        lockIndex = -1;
        if (transferredEntry < 0) return;
        int32_t kind = firstStoneView.entries()[transferredEntry].part;
        lockIndex = indexOf(secondStoneView.entries(), kind, &Washed::part);
        if (lockIndex >= 0) secondStoneView.select(lockIndex);
    }
    // Selects the locked entry again when the player taps another one.
    void checkLock(int entry) {
        constexpr int32_t onlySameKindText = 180300;
        if (entry < 0 || lockIndex < 0 || entry == lockIndex) return;
        secondStoneView.select(lockIndex);
        alertLanguage(onlySameKindText);
    }

    void compose() {
        if (!showCost()) return ZhuLingCost::tellOfLack();
        EntryTransfer stones{*firstStoneView.stone(), -1, *secondStoneView.stone(), -1, 0};
        MyAlert({askToMerge, stones}, {.id = Again::Infusion});
    }
    // The question before two stones are merged. If both have the highest quality already, it says that they won't
    // improve.
    static Asking askToMerge(const EntryTransfer& stones) {
        auto first = stones.seq.find(), second = first ? stones.targetSeq.find() : nullptr;
        if (!second) return {};
        auto isHighest = [](const PropsVO& stone) { return ZhuLingCost::rowOf(stone.color + 1).isNull(); };
        bool cantImprove = isHighest(*first) && isHighest(*second);
        const Value& cost = ZhuLingCost::rowOf(0);
        Deal deal{.costs = {{cost.i("sub_item"), cost.i("hc_num")}},
                  .changes = {stones.seq, stones.targetSeq},
                  .note = cantImprove ? "已是最高品质，不会再进阶。" : ""};
        return deal.asking(
            fillIn("花费{0}，把{1}和{2}合成一颗，原有的词条会消失，确定吗？", {Deal::sum, first->name, second->name}),
            {Events::transferAgreed, sending(stones)});
    }
    void transfer() {
        constexpr int32_t addCharmText = 180301;
        if (!panel.charmCount) return alertLanguage(addCharmText);
        if (!panel.showCost() || panel.charmsHeld() < panel.charmCount) return ZhuLingCost::tellOfLack();
        EntryTransfer wanted{*firstStoneView.stone(), firstStoneView.getCiTiaoIndex(), *secondStoneView.stone(),
                             secondStoneView.getCiTiaoIndex(), panel.charmCount};
        MyAlert({askToTransfer, wanted, panel.chance()}, {.id = Again::Transfer});
    }
    static Asking askToTransfer(const EntryTransfer& wanted, int32_t chance) {
        auto source = wanted.seq.find(), target = source ? wanted.targetSeq.find() : nullptr;
        if (!target) return {};
        const Value& cost = ZhuLingCost::rowOf(0);
        Deal deal{.costs = {{cost.i("zy_item"), wanted.charms}, {cost.i("sub_item"), cost.i("zy_num")}},
                  .changes = {wanted.seq, wanted.targetSeq}};
        return deal.asking(fillIn("花费{0}，成功率{1}%。成功后{2}消失，只有{3}转到{4}，取代{5}，确定吗？",
                                  {Deal::sum, std::to_string(chance), source->name, entryText(*source, wanted.entry),
                                   target->name, entryText(*target, wanted.targetEntry)}),
                           {Events::transferAgreed, sending(wanted)});
    }
    // The text of an entry of the stone. Empty if the stone has no entry with this index.
    static std::string entryText(const PropsVO& stone, int32_t index) {
        const auto& entries = session<ZhuLingData>().of(stone.id);
        bool isThere = index >= 0 && index < std::ssize(entries);
        return isThere ? ZhuLingData::textOf(entries[static_cast<size_t>(index)]).markup : "";
    }
    // Shows the second stone as it would be after the transfer.
    void preview() {
        auto entries = secondStoneView.entries();
        int sourceEntry = firstStoneView.getCiTiaoIndex(), replacedEntry = secondStoneView.getCiTiaoIndex();
        if (sourceEntry >= 0 && replacedEntry >= 0) entries[replacedEntry] = firstStoneView.entries()[sourceEntry];
        session<ZhuLingAlertView>().showStone(secondStoneView.stone(), entries);
    }

    // The order that sends the command to the server. Without charms the two stones are merged.
    static Order sending(const EntryTransfer& wanted) {
        auto send = [](const EntryTransfer& wanted) {
            auto& control = session<ShengLingControl>();
            if (wanted.charms) control.transfer(wanted);
            else control.hecheng(wanted.seq, wanted.targetSeq);
        };
        return {send, wanted};
    }
    // Shows the two stones flying together, and then sends the command. If another merge begins during the animation,
    // its order replaces the one that is still waiting.
    void merge(const Order& order) {
        constexpr int untilFlash = 500, untilSent = 2000;  // milliseconds
        pending = order;
        fly(firstFlyingBox, firstStoneView, 1);
        fly(secondFlyingBox, secondStoneView, -1);
        doOnce(untilFlash, [this] { UIeffadd::playOnceEff("zhulinghecheng1", *this, 673, 65, 100); });
        merging.in(untilSent);
        reset();
    }
    // Moves a picture of the stone from its slot to the right, or to the left if `direction` is -1.
    static void fly(Basebox& picture, const CiTiaoTips& slot, int direction) {
        constexpr double distance = 95;  // pixels
        double start = slot.x() + slot.stoneBox.x();
        picture.data(slot.stone());
        picture.visible(true);
        picture.x(start);
        Tween::to(picture, .5, {.x = start + distance * direction});
    }
    void send() {
        showIf(false, firstFlyingBox, secondFlyingBox);
        Asker asker(self());  // the player has asked for this, although the animation has delayed it
        pending();
    }
};

const Registered<ZhuLingHcView, ZhuLingAlertView, CiTiaoZhuanYiView> zhuLingHcView;

// For scripts: shows a stone with its own entries, or with those that the script gives.
const OfferMember showsStone("setData",
                             [](ZhuLingAlertView& view, Item stone, std::optional<std::vector<Washed>> entries) {
                                 view.showStone(stone, entries.value_or(session<ZhuLingData>().of(stone->id)));
                             });

}  // namespace
