#include "screens/widgets/Basebox.h"

#include "gamedata/DragVO.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UrlManager.h"
#include "screens/hooks.h"
#include "screens/widgets/slotMarks.h"
#include "script/Offer.h"
#include "velm/Clip.h"
#include "velm/Label.h"
#include "velm/RowKey.h"
#include "velm/Taps.h"
#include "velm/UIMouseMgr.h"

namespace {

constexpr double iconSize = 56;
constexpr int doubleTapTime = 250;  // milliseconds
constexpr std::string_view tick = "xuanzhonggou";

// Each icon is a separate file, not a part of an atlas. Its size is entered here, so that the file isn't loaded before
// the icon becomes visible.
void setIcon(Image& image, const std::string& address) {
    PackMgr::packs.try_emplace(address, PackMgr::Entry{address, 0, 0, iconSize, iconSize});
    PackMgr::wh.try_emplace(address, PackMgr::Size{int(iconSize), int(iconSize)});
    image.skin(address);
}

// Writes how many pieces are in the slot. Long numbers are written in a smaller font, and a single piece has no number.
void showCount(UILabel& label, double count) {
    constexpr size_t longText = 6;
    std::string text = count > 1 ? MoneyUtil::getMoneyShowStr(count) : "";
    label.size(text.size() >= longText ? 15 : 18);
    label.text(text);
}

}  // namespace

Basebox::Basebox(std::string_view skin, double size)
    : Image(skin), itemW(size), counts_(add<Label>()), partCount_(numChildren()) {
    uirect = Rectangle();  // takes taps even if the slot has no background picture
    ground_.mouseEnabled = icon_.mouseEnabled = false;
    icon_.isHideMissImage = true;
    icon_.setSize(iconSize, iconSize);
    icon_.name = "icon";  // for scripts
    counts_.size(18);
    counts_.align("right");
    counts_.setSize(size - 10, 25);
    Basebox::width(size);
    Basebox::height(size);
    listen(*this, UIEvent::doubleClick, &Basebox::tappedTwice);
}

void Basebox::width(double value) {
    Image::width(value);
    arrange();
}

void Basebox::height(double value) {
    Image::height(value);
    arrange();
}

void Basebox::arrange() {
    ground_.setSize(width() - 6, height() - 6);
    for (Image* part : {&ground_, &icon_})
        part->setPosition((width() - part->width()) / 2, (height() - part->height()) / 2);
    counts_.setPosition(width() - itemW, height() - 26);
}

void Basebox::setImageSize(double w, double h) {
    icon_.setSize(w, h);
    arrange();
}

void Basebox::show(int32_t cid, double counts) {
    auto value = MoreUtil::getVobycid(cid);
    if (value) value->counts = counts;
    data(value);
}

// Shows an item or a skill in the slot, or nothing for null.
void Basebox::data(std::shared_ptr<const DragVO> value) {
    bool isOtherItem = data_ && keyOf(data_) != keyOf(value);
    if (isOtherItem) Taps::appeared(*this);  // ignores a quick second tap, which was meant for the previous item
    data_ = std::move(value);
    hideMarks();
    itemSelect_ = false;
    // Some records aren't items, but mean that the player can't use this slot yet. They only get a mark.
    bool isClosed = data_ && markClosedCell(*this, data_->cid);
    if (isClosed) data_ = nullptr;
    showIf(data_ != nullptr, ground_, icon_);
    showIf(data_ && isShowCounts && data_->counts > 1, counts_);
    if (!data_) return;
    showCount(counts_, data_->counts);
    showIcon(*data_);
    showQuality(*data_);
    if (auto* equipment = dynamic_cast<const EquipVO*>(data_.get())) markEquipment(*this, *equipment);
}

void Basebox::showIcon(const DragVO& value) {
    if (value.icon.empty() || value.icon == "None") return icon_.skin("");
    auto* item = dynamic_cast<const PropsVO*>(&value);
    bool hasVariant = item && item->qiu_san > 0;
    if (isSkill && !hasVariant) return icon_.skin("png.skill." + std::to_string(value.id));
    std::string variant;
    if (hasVariant) variant = "_" + std::to_string(item->qiu_san);
    else if (isShowZhenbao) variant = "_2";
    setIcon(icon_, UrlManager::getItemicon(value.icon + variant, value.cid));
}

void Basebox::showQuality(const DragVO& value) {
    auto* item = dynamic_cast<const PropsVO*>(&value);
    bool isEquipment = dynamic_cast<const EquipVO*>(&value);
    constexpr int lastGround = 6, firstFrame = 4;  // of the pictures for each quality
    int color = item ? item->color : 0, ground = std::min(color, lastGround);
    showIf(isKuan && item && (isEquipment || color), ground_);
    if (ground_.visible()) ground_.skin("png.comp.tips_" + std::to_string(ground) + (isEquipment ? "" : "xian"));
    if (color >= firstFrame && isShowColor) showFrame(color);
}

// Shows the animated frame for a high quality.
void Basebox::showFrame(int color) {
    auto& frame = mark<Clip>("color", width() / 2, height() / 2);
    frame.clipX(4);
    frame.clipY(4);
    frame.offsetX(0.5);
    frame.offsetY(0.5);
    frame.scale(width() / itemW);
    frame.skin(ItemUtil::getProColorStr(color));
    frame.mouseEnabled = false;
    frame.autoPlay(true);
}

void Basebox::hideMarks() {
    for (int i = partCount_; i < numChildren(); ++i) getChildAt(i)->visible(false);
}

void Basebox::lock(bool on) {
    lock_ = on;
    mouseEnabled = mouseChildren = !on;
    icon_.gray(on);
}

void Basebox::itemSelect(bool on) {
    itemSelect_ = on;
    if (!on && !getChildByName(tick)) return;
    auto& mark = this->mark<Image>(tick, width() / 2, height() / 2);
    mark.offsetX(0.5);
    mark.offsetY(0.5);
    mark.skin("png.comp.xuanzhonggou");
    mark.visible(on);
}

void Basebox::showbind(bool on) {
    if (on || getChildByName("bind")) mark<Image>("bind", 5, height() - 20).skin(on ? "png.comp.lock" : "");
}

void Basebox::showreglvl(int level) {
    auto& label = mark<Label>("reglvl", 0, 2);
    label.size(18);
    label.align("right");
    label.width(width() - 12);
    label.text(level > 0 ? "+" + std::to_string(level) : "");
}

void Basebox::receive(const UIMouseEvent& event) {
    bool waitsForSecondTap = isUsedByDoubleTap() || double_.alive();
    if (event.type == UIEvent::click) {
        if (waitsForSecondTap) doOnce(doubleTapTime, &Basebox::tapped);
        else tapped();
    }
    Image::receive(event);
}

void Basebox::tapped() {
    bool isStillOpen = scene();  // the window may have been closed while the slot was waiting for a second tap
    if (data_ && showTips && isStillOpen) Hooks::showTips(data_, isShowTipsBut, itemFrom);
}

void Basebox::tappedTwice() {
    clearTimer(&Basebox::tapped);
    if (!data_) return;
    if (isUsedByDoubleTap()) Hooks::usePros(data_);
    else double_(data_);
}

// Lets handlers that are written in a script get the tapped Basebox as a script object.
static const bool canPassSlots = [] {
    ScriptListener::shapes[&Arg::of<Basebox*>] = [](const void* slot) {
        return toScript(*static_cast<Basebox* const*>(slot));
    };
    return true;
}();
