#include "features/tooltips/TipPanel.h"

#include "config/GlobalConfig.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/timeLeft.h"
#include "gamedata/UserData.h"
#include "screens/panels/SystemOpen.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/NewbieControl.h"
#include "velm/Asker.h"
#include "velm/StageObj.h"

namespace {

constexpr uint32_t fits = 0xFAEB96, gemFits = 0x82E895, reached = 0x00FF00, tooMuch = 0xFF0000;

// Equipment may be for one of his heroes as well.
bool isOfHisClass(const PropsVO& item) {
    return !item.job || item.job == myself().faction ||
           (dynamic_cast<const EquipVO*>(&item) &&
            any(myself().heroId, [&](const auto& hero) { return hero && hero->faction == item.job; }));
}

uint32_t levelColor(const DragVO& shown) {
    auto* item = dynamic_cast<const PropsVO*>(&shown);
    if (item && !hasReached(item->uselvl)) return tooMuch;
    return dynamic_cast<const EquipVO*>(item) ? fits : reached;
}

}  // namespace

TipPanel::TipPanel() : rows_(pan_sx.addChild<TipRows>()) {
    closeOther = false;
    img_wp.showTips = false;
    count_.emptied = 0;
    uirect = Rectangle{0, 0, width(), height()};
    click(but_1, [this] { act(0); });
    click(but_2, [this] { act(1); });
    click(but_3, [this] { act(2); });
    click(but_toubao, [this] {
        if (Hooks::insure(item_)) close();
    });
    ::follow(*this, [this] { return item_ ? levelColor(*item_) : reached; }).tell([this](uint32_t color) {
        lab_dengji.color(color);
    });
}

void TipPanel::setData(const Hooks::Item& item, bool buttons, const std::string& from,
                       std::shared_ptr<const EquipVO> compared) {
    item_ = item;
    from_ = from;
    compared_ = std::move(compared);
    rows_.removeAllChild();
    for (TipsTeXiao* side : std::exchange(sides_, {})) side->removeSelf();
    img_wp.isSkill = dynamic_cast<const SkillVO*>(item.get()) != nullptr;
    img_wp.data(item);
    showIf(false, bangding, lab_zhiye, lab_xingbei, lab_dj, lab_dengji, yzb, shenmaju, shenyuzhuang, yuzhuang);
    fill();
    actions_.clear();
    if (buttons) actions_ = actions();
    showIf(buttons && canInsure(), but_toubao, lab_bao);
    showActions();
    arrange();
    bool isUsed = !actions_.empty() && (actions_[0] == TipsButView::Use || actions_[0] == TipsButView::Wear);
    bool isGuided = isUsed && TipsButView::isInBag(*item) && NewbieControl::isWanted(*item) &&
                    session<NewbieControl>().show("shiyongdengjidan", but_1);
    if (!isGuided && !isBeside) session<NewbieControl>().removeFormlast("shiyongdengjidan");
}

void TipPanel::title(const PropsVO& item, const std::string& name) {
    lab_name.text(colored(ColorUtil::getColorStr(ColorUtil::getStrByColor(item.color)), name));
    lab_leixing.text(table("item")[item.cid].s("type_name"));
}

void TipPanel::head(const PropsVO& item, const std::string& name) {
    title(item, name);
    bangding.visible(item.bind || table("item")[item.cid].b("bind"));
    bool isEquipment = dynamic_cast<const EquipVO*>(&item);
    showIf(isEquipment || dynamic_cast<const GemVO*>(&item), lab_zhiye, lab_xingbei);
    lab_zhiye.text(item.job ? language(10071 + item.job) : "全职业");
    lab_zhiye.color(!isOfHisClass(item) ? tooMuch : isEquipment ? fits : gemFits);
    lab_xingbei.text(item.sex ? language(10003 + item.sex) : "男女");
    showIf(item.uselvl > 0, lab_dj, lab_dengji);
    lab_dj.text("等级");
    lab_dengji.text(zhuanHuan(item.uselvl));
}

void TipPanel::showLooks(const PropsVO& item) {
    const Value& looks = table("item")[item.cid]["tips_waiguan"];
    if (looks.size()) addTexiao().showOtherClip(looks[0].s(), true, looks[1].d(1), item.type);
}

void TipPanel::showTimeLeft(const PropsVO& item) {
    if (item.lastTime <= 0 || item.exp_qiu <= 0) return;
    int32_t left = GlobalConfig::daojishi(int64_t{item.exp_qiu} + item.lastTime);
    std::string time = timeLeft(std::max(left, 0), DateUtil::getPeriodTimes5);
    rows_.addText(language(Texts::timeLeft) + " " + colored("#ffd200", time));
}

// One above the other, from the foot of the tip.
void TipPanel::setTexiaoLeft(bool left) {
    double bottom = height();
    for (TipsTeXiao* side : sides_) {
        side->setPosition(left ? -side->width() : width(), bottom - side->height());
        bottom -= side->height();
    }
}

void TipPanel::showActions() {
    asksCount_ = item_->counts > 1 && any(actions_, TipsButView::asksCount);
    showIf(asksCount_, lab_2, but_jiang, but_jia, ditu1, text_num);
    count_.MaxNum = static_cast<int>(item_->counts);
    count_.setNum(count_.MaxNum);
    for (size_t i = 0; i < but_.size(); ++i) {
        but_[i]->visible(i < actions_.size());
        if (i < actions_.size()) but_[i]->label(TipsButView::label(actions_[i]));
        but_[i]->x(14 + 127 * (static_cast<double>(i) + (3 - static_cast<double>(actions_.size())) / 2));
    }
}

bool TipPanel::follow() {
    if (actions_.empty() || !TipsButView::isInBag(*item_)) return true;
    auto now = session<ItemDataManager>().getVobyseq(item_->id);
    if (!now || now->cid != item_->cid) return false;
    item_ = now;
    img_wp.data(now);
    count_.MaxNum = static_cast<int>(now->counts);
    count_.setNum(std::min(count_.getNum(), count_.MaxNum));
    return true;
}

// As high as what there is to say, and as the screen. Above the buttons is a line for how many, or for insurance.
void TipPanel::arrange() {
    constexpr double shortest = 60, margin = 10;
    bool hasLine = asksCount_ || but_toubao.visible();
    double below = margin + (hasLine ? 52 : 0) + (but_1.visible() ? 56 : 0);
    rows_.changeItems();
    double rows = std::clamp(rows_.measureHeight(), shortest, StageObj::startHeight - pan_sx.y() - below - 2 * margin);
    pan_sx.height(rows);
    pan_sx.scrollTo();
    pan_sx.refresh();
    double foot = pan_sx.y() + rows + margin, bottom = pan_sx.y() + rows + below;
    xia.y(hasLine ? foot : foot - 52);
    di.height(bottom);
    height(bottom);
    uirect = Rectangle{0, 0, width(), bottom};
    setTexiaoLeft(false);
}

void TipPanel::act(size_t button) {
    TipsButView::Action action = actions_[button];
    Hooks::Item item = item_;
    int32_t count = asksCount_ ? count_.getNum() : static_cast<int32_t>(item->counts);
    if (TipsButView::refuses(action, item, count)) return;
    close();
    Asker asker(self());  // it was he who tapped, though the tip is gone
    TipsButView::act(action, item, count);
}
