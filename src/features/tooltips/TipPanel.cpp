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

// The tip shows for which class and from which level on the item can be used. These are the colours of both texts.
// `refusedColor` means that the player has another class, or that his level is too low.
constexpr uint32_t equipmentColor = 0xFAEB96, gemColor = 0x82E895, reachedColor = 0x00FF00, refusedColor = 0xFF0000;

// Whether the item is for the player's class. Equipment can also be for one of his heroes.
bool isForClass(const PropsVO& item) {
    if (!item.job || item.job == myself().faction) return true;
    bool isEquipment = dynamic_cast<const EquipVO*>(&item) != nullptr;
    return isEquipment && any(myself().heroId, [&](const auto& hero) { return hero && hero->faction == item.job; });
}

// The colour of the level: red if the player hasn't reached it.
uint32_t levelColor(const DragVO& shown) {
    auto* item = dynamic_cast<const PropsVO*>(&shown);
    if (item && !hasReached(item->uselvl)) return refusedColor;
    return dynamic_cast<const EquipVO*>(item) ? equipmentColor : reachedColor;
}

}  // namespace

TipPanel::TipPanel() : rows_(textPanel.addChild<TipRows>()) {
    closeOther = false;
    itemSlot.showTips = false;
    count_.emptied = 0;  // the number if the player leaves the input empty
    uirect = Rectangle{0, 0, width(), height()};
    click(actionButton1, [this] { act(0); });
    click(actionButton2, [this] { act(1); });
    click(actionButton3, [this] { act(2); });
    click(insureButton, [this] {
        bool canBeInsured = Hooks::insure(item_);
        if (canBeInsured) close();
    });
    // The level is red until the player has reached it.
    ::follow(*this, [this] { return item_ ? levelColor(*item_) : reachedColor; }).tell([this](uint32_t color) {
        levelLabel.color(color);
    });
}

// Removes the texts and pictures of the previous item, and fills the tip for the new one. The class for this kind of
// item decides about the texts, in fill(), and about the buttons, in actions().
void TipPanel::setData(const Hooks::Item& item, bool buttons, const std::string& from,
                       std::shared_ptr<const EquipVO> compared) {
    item_ = item;
    from_ = from;
    compared_ = std::move(compared);
    rows_.removeAllChild();
    for (TipsTeXiao* side : sides_) side->removeSelf();
    sides_.clear();
    itemSlot.isSkill = dynamic_cast<const SkillVO*>(item.get()) != nullptr;
    itemSlot.data(item);
    showIf(false, boundImage, classLabel, sexLabel, levelCaption, levelLabel, wornLabel, divineGearLabel,
           divineFeatherLabel, featherLabel);
    fill();
    actions_.clear();
    if (buttons) actions_ = actions();
    showIf(buttons && canInsure(), insureButton, insuranceLabel);
    showActions();
    arrange();
    if (!isBeside) guide();
}

// Shows an arrow that points at the first button, if the player has to use this item for his task. Otherwise an earlier
// arrow is removed.
void TipPanel::guide() {
    constexpr const char* step = "shiyongdengjidan";  // the key of the arrow in the table of hints for beginners
    bool isUsable = !actions_.empty() && (actions_[0] == TipsButView::Use || actions_[0] == TipsButView::Wear);
    bool isWanted = isUsable && TipsButView::isInBag(*item_) && NewbieControl::isWanted(*item_);
    bool isShown = isWanted && session<NewbieControl>().show(step, actionButton1);
    if (!isShown) session<NewbieControl>().removeFormlast(step);
}

void TipPanel::title(const PropsVO& item, const std::string& name) {
    nameLabel.text(colored(ColorUtil::getColorStr(ColorUtil::getStrByColor(item.color)), name));
    typeLabel.text(table("item")[item.cid].s("type_name"));
}

// Shows the name of the item, and for which class, sex and level it is. The class is red if the item isn't for the
// player. The colour of the level is set by the constructor, because it changes when he reaches the level.
void TipPanel::head(const PropsVO& item, const std::string& name) {
    constexpr int32_t classNames = 10071, sexNames = 10003;  // followed by the texts for each class and sex
    title(item, name);
    boundImage.visible(item.bind || table("item")[item.cid].b("bind"));
    bool isEquipment = dynamic_cast<const EquipVO*>(&item);
    showIf(isEquipment || dynamic_cast<const GemVO*>(&item), classLabel, sexLabel);
    classLabel.text(item.job ? language(classNames + item.job) : "全职业");
    uint32_t usualColor = isEquipment ? equipmentColor : gemColor;
    classLabel.color(isForClass(item) ? usualColor : refusedColor);
    sexLabel.text(item.sex ? language(sexNames + item.sex) : "男女");
    showIf(item.uselvl > 0, levelCaption, levelLabel);
    levelCaption.text("等级");
    levelLabel.text(zhuanHuan(item.uselvl));
}

void TipPanel::showLooks(const PropsVO& item) {
    const Value& looks = table("item")[item.cid]["tips_waiguan"];
    if (looks.size()) addSide().showOtherClip(looks[0].s(), true, looks[1].d(1), item.type);
}

void TipPanel::showTimeLeft(const PropsVO& item) {
    int64_t begin = item.exp_qiu;  // when the player has got the item; 0 if its time hasn't begun
    if (item.lastTime <= 0 || begin <= 0) return;
    int32_t secondsLeft = GlobalConfig::daojishi(begin + item.lastTime);
    std::string time = timeLeft(std::max(secondsLeft, 0), DateUtil::getPeriodTimes5);
    rows_.addText(language(Texts::timeLeft) + " " + colored("#ffd200", time));
}

// Puts the pictures on the left or on the right of the tip, one above the other. The first one stands at the bottom.
void TipPanel::putSides(bool isLeft) {
    double bottom = height();
    for (TipsTeXiao* side : sides_) {
        side->setPosition(isLeft ? -side->width() : width(), bottom - side->height());
        bottom -= side->height();
    }
}

// Shows a button for each action, in the middle of the tip.
void TipPanel::showActions() {
    constexpr double margin = 14, buttonWidth = 127;
    asksCount_ = item_->counts > 1 && any(actions_, TipsButView::asksCount);
    showIf(asksCount_, countCaption, lessButton, moreButton, countBackgroundImage, countInput);
    count_.MaxNum = static_cast<int>(item_->counts);
    count_.setNum(count_.MaxNum);
    double freePlaces = 3 - static_cast<double>(actions_.size());
    for (size_t i = 0; i < actionButton.size(); ++i) {
        actionButton[i]->visible(i < actions_.size());
        if (i < actions_.size()) actionButton[i]->label(TipsButView::label(actions_[i]));
        actionButton[i]->x(margin + buttonWidth * (static_cast<double>(i) + freePlaces / 2));
    }
}

bool TipPanel::follow() {
    bool hasButtonsForBag = !actions_.empty() && TipsButView::isInBag(*item_);
    if (!hasButtonsForBag) return true;
    auto present = session<ItemDataManager>().getVobyseq(item_->id);
    if (!present || present->cid != item_->cid) return false;
    item_ = present;
    itemSlot.data(present);
    count_.MaxNum = static_cast<int>(present->counts);
    count_.setNum(std::min(count_.getNum(), count_.MaxNum));
    return true;
}

// Makes the tip as high as its text, but not higher than the screen. Below the text there can be a line for the count
// or for the insurance, and then the buttons.
void TipPanel::arrange() {
    constexpr double lowestText = 60, margin = 10, lineHeight = 52, buttonHeight = 56;
    bool hasLine = asksCount_ || insureButton.visible();
    double footer = margin + (hasLine ? lineHeight : 0) + (actionButton1.visible() ? buttonHeight : 0);
    rows_.changeItems();
    double highestText = StageObj::startHeight - textPanel.y() - footer - 2 * margin;
    double textHeight = std::clamp(rows_.measureHeight(), lowestText, highestText);
    textPanel.height(textHeight);
    textPanel.scrollTo();
    textPanel.refresh();
    double endOfText = textPanel.y() + textHeight, bottom = endOfText + footer;
    footerBox.y(endOfText + margin - (hasLine ? 0 : lineHeight));
    backgroundImage.height(bottom);
    height(bottom);
    uirect = Rectangle{0, 0, width(), bottom};
    putSides(false);
}

// Called when the player taps a button. Carries out its action with the whole stack, or with the number that he has
// chosen.
void TipPanel::act(size_t button) {
    TipsButView::Action action = actions_[button];
    Hooks::Item item = item_;
    int32_t count = asksCount_ ? count_.getNum() : static_cast<int32_t>(item->counts);
    if (TipsButView::refuses(action, item, count)) return;
    close();
    Asker asker(self());  // marks the action as caused by a tap in this tip, although the tip is closed by now
    TipsButView::act(action, item, count);
}
