#include "features/companions/tiers/TierView.h"

#include "features/goals/bar/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "gamedata/ShopVo.h"
#include "screens/alerts/fillUp.h"
#include "screens/hooks.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/Needed.h"
#include "velm/Taps.h"
#include "velm/Tween.h"
#include "velm/ViewBuilder.h"

namespace {

constexpr int stepPause = 500;   // between two steps that follow by themselves
constexpr int gearPause = 1000;  // after a new tier, which is to be seen first

const LayoutInstead documents[] = {{"chibang", "peiyang"}, {"juese_zuoqi", "peiyang"}};

}  // namespace

TierView::TierView(const Tiers& tiers, const Words& words) : peiyangUI(words.document), tiers_(tiers), words_(words) {
    lab_title.text(words.title);
    lab_youdi.text(words.begins);
    gains_.setPosition(jinengtiao.x() + 340, jinengtiao.y() - 150);  // beside the values
    attributes_.setArr(std::array{&lab_5, &lab_6, &lab_7, &lab_8, &lab_9, &lab_10, &lab_11},
                       std::array{&lab_gj, &lab_mf, &lab_ds, &lab_wf, &lab_mfang, &lab_3, &lab_12},
                       std::array{&lab_gj1, &lab_mf1, &lab_ds1, &lab_wf1, &lab_mfang1, &lab_4, &lab_13});
    attributes_.setJianArr(xiajie);
    attributes_.setImglabArr(test_bar);
    click(btn_zuo, [this] { showPage(page_ - 1); });
    click(btn_you, [this] { showPage(page_ + 1); });
    click(btn_peiyan, &TierView::step);
    click(btn_zidong, [this] {
        setAuto(!isAuto_);
        if (isAuto_) goesOn_.in(1);  // he may stop it before the server has answered
        else check_gm.selected(false);
    });
    click(btn_chibang, [this] { showGear(0); });
    click(btn_chibang1, [this] { showGear(1); });
    click(but_jihuo, [this] { SendEvent(Events::sendzuoshangdata, tiers_.goal); });
    addEvent(Events::updateproconts, [this](int32_t) { doOnce(50, &TierView::showCost); });
    redrawOn(Events::eqdata_update, &TierView::redraw);
}

void TierView::opened() {
    ask();
    guide();
    tier_ = tiers_.tier();
    redraw();
    showGear(gearSet_);
}

// Some blessing doesn't last until the next time. Another window may take the place of this one without a question. Who
// wants to leave has stopped training, whatever he answers.
void TierView::close(const std::string& type) {
    trains_.stop();
    setAuto(false);
    bool isLost = lucky_ > 0 && tiers_.levelOf(tiers_.own()).i("clear");
    if (isLost && isPopup() && type != "ok" && type != "other")
        return MyAlert(215364, {[](const std::string& panel) { UIopenManager::getDiaog(panel)->close("ok"); }, name});
    peiyangUI::close(type);
}

// What has fallen at midnight begins anew only when he says so.
void TierView::luckyIs(int32_t now) {
    if (now < lucky_) setAuto(false);
    lucky_ = now;
    if (isPopup()) showTraining();
}

void TierView::trained(int32_t now, bool isMore) {
    int32_t before = std::exchange(lucky_, now);
    if (before >= 0 && now > before) {
        std::string gain = std::to_string(now - before);
        isMore ? Alert(language(102061) + gain + language(10207)) : gains_.push(gain);
    }
    if (isPopup()) now < before ? redraw() : showTraining();  // a new tier is told while he still trains by itself
    if (now < before) setAuto(false);
    if (isAuto_) goesOn_.in(stepPause);
}

void TierView::lost() {
    if (isAuto_) goesOn_.in(stepPause);
}

void TierView::redraw() {
    int now = tiers_.tier();
    bool has = now > 0;
    showIf(!has, youdi, lab_youdi, but_jihuo);
    showIf(has, btn_zuo, btn_you, btn_chibang, btn_chibang1, view_maju, fenge);
    if (int before = std::exchange(tier_, now); before < now) celebrate(before);
    showPage(page_ ? page_ : has ? lastPage() : 1);
    showAttributes();
    showTraining();
    view_maju.showOwn(tiers_, gearSet_);
}

void TierView::celebrate(int before) {
    page_ = 0;
    doOnce(gearPause, &TierView::offerGear);
    bool isTold = !before || isAuto_ || words_.tellsEach;
    const char* effect = before ? words_.effect : UIeffadd::JIHUO;
    if (isTold) view_model.celebrate(effect);
    if (!before) {
        Taps::appeared(check_gm, momentToRead);  // a second tap would let it buy
        return guide();
    }
    if (isTold) alertLanguage(words_.risen);
    setAuto(false);
}

void TierView::showPage(int tier) {
    const auto& ids = tiers_.ids();
    if (ids.empty()) return;
    page_ = std::clamp(tier, 1, std::max(lastPage(), 1));
    int32_t id = ids[static_cast<size_t>(page_) - 1];
    view_model.show(std::to_string(id));
    clip_name.text(table("item")[id].s("name"));
    clip_jj.text(std::to_string(page_) + "阶");
    bool isOwned = page_ <= tiers_.tier();
    showIf(isOwned, yihuode);
    showIf(!isOwned && tiers_.tier(), daijihuo);
    btn_zuo.visible(tiers_.tier() && page_ > 1);
    btn_you.visible(tiers_.tier() && page_ < lastPage());
    showMore();
}

void TierView::showAttributes() {
    const auto& ids = tiers_.ids();
    int now = tiers_.tier();
    Value next = now < static_cast<int>(ids.size()) ? tiers_.property(ids[now]) : Value();
    attributes_.setGrowth(now ? tiers_.property(tiers_.own()) : Value(), next, 0, "max");
}

void TierView::showTraining() {
    bool canGo = tiers_.tier() && !tiers_.isTop();
    showIf(canGo, jinengtiao, lab_jindu, lab1, lab_xiaohao, lab_shenyu, check_gm, btn_peiyan, btn_zidong, tiao);
    showIf(tiers_.tier() && !canGo, lab_top);
    if (!canGo) return;
    const Value& row = tiers_.levelOf(tiers_.own());
    int32_t full = std::max(row.i(tiers_.lucky), 1), now = std::max(lucky_, 0);
    lab_jindu.text(std::to_string(now) + "/" + std::to_string(full));
    Tween::to(jinengtiao, .3, {.value = std::min(1., double(now) / full)});
    lab1.text(row.i("clear") ? language(102071) : "祝福值满后进阶");
    showCost();
}

void TierView::showCost() {
    if (!tiers_.tier()) return;
    Needed cost(tiers_.levelOf(tiers_.own()));
    lab_xiaohao.text(cost.name());
    cost.show(lab_shenyu);
    auto sold = Hooks::getShopVo(cost.cid);
    check_gm.label(sold ? fillIn(buysMissing_ + "，每个{0}", {Price(sold->MoneyType, sold->money).text()})
                        : buysMissing_);
}

void TierView::step() {
    if (!tiers_.tier() || tiers_.isTop()) return setAuto(false);
    Needed cost(tiers_.levelOf(tiers_.own()));
    if (cost.isThere() || (check_gm.selected() && canFillUp(cost.cid, cost.count))) {
        fillUp(cost.cid, cost.count, training());
        if (shownMessageAlert()) setAuto(false);  // he reads first what that costs
        return;
    }
    setAuto(false);
    if (!check_gm.selected()) Alert(language(words_.tooFew, cost.name()));  // else he has heard what he can't pay
    Prompts::showKuaiJie(words_.more);
}

// A new tier may have opened a place for what waits in the bag.
void TierView::offerGear() {
    for (const auto& item : session<ItemDataManager>().bagEquip()) {
        bool isGear = item->part >= tiers_.firstGear && item->part < tiers_.firstGear + Tiers::gearParts;
        auto gear = asEquip(item);
        if (gear && isGear && Tiers::tierFor(gear->part) <= tiers_.tier()) ItemDataManager::offerToWear(gear);
    }
}

void TierView::setAuto(bool on) {
    if (isAuto_ != on) {
        isAuto_ = on;
        Taps::appeared(btn_zidong);
    }
    btn_peiyan.disabled(on);
    btn_zidong.label(on ? "取消培养" : "自动培养");
    if (!on) goesOn_.stop();
}

void TierView::showGear(int set) {
    if (set && !SystemOpen::PageOpen(name, set, Aloud)) return;
    gearSet_ = set;
    btn_chibang.selected(set == 0);
    btn_chibang1.selected(set == 1);
    view_maju.showOwn(tiers_, set);
}
