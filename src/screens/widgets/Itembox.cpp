#include "screens/widgets/Itembox.h"

#include "animations/GameClip2D.h"
#include "gamedata/DragVO.h"
#include "screens/widgets/BigitemBox.h"
#include "script/registry.h"
#include "velm/DragManager.h"
#include "velm/Label.h"
#include "velm/UIMouseMgr.h"

namespace {

constexpr int holdTime = 200;  // milliseconds until a press becomes a drag

}  // namespace

void Itembox::data(std::shared_ptr<const DragVO> value) {
    Basebox::data(std::move(value));
    if (isShowJianTou && this->data()) showJianTou(Hooks::isBetter(*this->data()));
}

void Itembox::showJianTou(Better better) {
    if (better == Better::None) return;
    bool isNow = better == Better::Now;
    auto& arrow = mark<GameClip2D>("jiantou", itemW - (isNow ? 14 : 30), 20);
    arrow.setSourcedata("effect", isNow ? "lvjiantou" : "huangjiantou", true);
}

void Itembox::textStr(std::string_view text) {
    auto& label = mark<Label>("text", 0, height() / 2 - 8);
    label.size(18);
    label.align("center");
    label.color(0xFFFFFF);
    label.width(width());
    label.text(text);
}

void Itembox::receive(const UIMouseEvent& event) {
    if (event.type == UIEvent::mouseDown) press(event.touchPointID);
    if (event.type == UIEvent::click) {
        isCtrl = event.control;
        isShift = event.shift;
    }
    Basebox::receive(event);
}

void Itembox::press(int finger) {
    drawBackCallStart();
    finger_ = finger;
    UIMouseMgr::stage.add(UIEvent::mouseUp, then(&Itembox::release));
    if (!data() || !canDrag || lock()) return;
    pressedItem_ = data()->id;
    doOnce(holdTime, &Itembox::startDrag);
}

void Itembox::release(const UIMouseEvent& event) {
    if (event.touchPointID != finger_) return;
    UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&Itembox::release));
    clearTimer(&Itembox::startDrag);
    drawBackCallEnd();
}

void Itembox::startDrag() {
    bool isSameItem = data() && data()->id == pressedItem_;  // the server may have moved the items meanwhile
    if (!isSameItem) return;
    auto image = make<Image>(icon());
    DragManager::doDrag(finger_, *this, image, data());
}

static const Registered<Basebox, BigitemBox, Itembox> names;  // layouts use these classes by their names
