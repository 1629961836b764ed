/*
 * Shows pictures that fly across the top dialog box and remove themselves on arrival. For slots,
 * flyBuyitemArr() turns the filled ones into ToolFlyVo records and flyArr() starts a FlyingIcon
 * for each, one after the other. Single pictures and pieces of equipment use Flying instead, which
 * moves in a straight line. Start points taken from components go through StageObj::toUI(), so
 * that components with different parents share one coordinate system.
 */
#include "screens/widgets/ToolFlyUtlis.h"

#include "gamedata/DragVO.h"
#include "mobile_shangUI.h"
#include "screens/widgets/Basebox.h"
#include "screens/widgets/showPart.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Screen.h"
#include "velm/Button.h"
#include "velm/Clip.h"
#include "velm/DialogManager.h"
#include "velm/Tween.h"

namespace {

const Screen<mobile_shangUI> bagButtons("BagOpenView");  // the part of the main screen with the button of the bag

constexpr int iconPause = 200;  // milliseconds between two icons

Box& topBox() { return DialogManager::current().getTopBox(); }

UIPoint onScreen(const UIBase3D& component) { return StageObj::toUI(component.devicePlace(0, 0)); }

// An icon that first falls a little, and then flies to its end point.
struct FlyingIcon : UIBase3D {
    const UIPoint end;
    Callback landed;

    // The start point is the upper left corner of the slot, but the position of the icon is its
    // middle. With a size of 60, a start at (100, 200) gives the position (130, 230). The end
    // point is used as it stands, so it has to be the middle of the destination.
    explicit FlyingIcon(const ToolFlyVo& flight) : end(flight.EndPoint) {
        double size = flight.big ? 60 : 40;
        auto& image = add<Image>(flight.target);
        image.setSize(size, size);
        image.offsetX(0.5);
        image.offsetY(0.5);
        setPosition(flight.startPoint.x + size / 2, flight.startPoint.y + size / 2);
        visible(false);
        mouseEnabled = mouseChildren = false;
    }
    void fall() {
        visible(true);
        Tween::to(*this, 0.2, {.y = y() + 100}, then(&FlyingIcon::fly));
    }
    void fly() { Tween::to(*this, 0.5, {.x = end.x, .y = end.y}, then(&FlyingIcon::land)); }
    void land() {
        // The effect goes into the top box, because it would vanish together with the icon if it
        // were a child of it.
        UIeffadd::playOnceEff("feirubeibao", topBox(), end.x - 4, end.y - 3);
        removeSelf();
        landed();
    }
};

// A picture that is removed when it has arrived.
template <class Picture> struct Flying : Picture {
    using Picture::Picture;
    Callback done;
    void land() {
        this->removeSelf();
        done();
    }
};

}  // namespace

void ToolFlyUtlis::flyIntoBag(const std::vector<Basebox*>& slots) {
    // Without the main screen there is no button to aim at, so nothing flies.
    const mobile_shangUI* buttons = bagButtons.made();
    if (!buttons) return;
    const Button& bag = buttons->but_bb;
    flyBuyitemArr(slots, StageObj::toUI(bag.devicePlace(bag.width() / 2, bag.height() / 2)));
}

void ToolFlyUtlis::flyBuyitemArr(const std::vector<Basebox*>& slots, UIPoint end, bool big, bool all) {
    constexpr int32_t firstItem = 10;  // smaller catalogue ids are currencies
    std::vector<ToolFlyVo> flights;
    for (const Basebox* slot : slots) {
        // Null and empty slots are skipped. An id of 9 flies only with `all`, an id of 10 in
        // either case.
        bool flies = slot && slot->data() && (all || slot->data()->cid >= firstItem);
        if (flies) flights.push_back({slot->icon(), onScreen(*slot), end, big});
    }
    flyArr(flights);
}

void ToolFlyUtlis::flyArr(const std::vector<ToolFlyVo>& flights, Callback overHandler) {
    int delay = 0;
    for (const ToolFlyVo& flight : flights) {
        // Skipped before the delay grows, so that no gap arises: of three flights with an empty
        // second one, the others start after 0 and 200 milliseconds. The handler isn't called for
        // a skipped flight.
        if (flight.target.empty()) continue;
        auto& icon = topBox().add<FlyingIcon>(flight);
        icon.landed = overHandler;
        icon.doOnce(delay, &FlyingIcon::fall);
        delay += iconPause;
    }
}

void ToolFlyUtlis::flyImgBuySkin(const std::string& skin, UIPoint start, UIPoint end, Callback done, double width,
                                 double height) {
    auto& image = topBox().add<Flying<Image>>();
    image.skin(skin);
    // The height counts only together with a width.
    if (width > 0) image.setSize(width, height);
    image.setPosition(start.x, start.y);
    image.done = std::move(done);
    Tween::to(image, 0.6, {.x = end.x, .y = end.y}, image.then(&Flying<Image>::land));
}

void ToolFlyUtlis::flyPart(int32_t part, const UIBase3D& from, const UIBase3D& to) {
    constexpr int states = 6;
    auto& clip = topBox().add<Flying<Clip>>("", 1, states);
    UIPoint start = onScreen(from), end = onScreen(to);
    // The picture has the size of its destination during the whole flight, whatever the size of
    // `from` is.
    clip.setSize(to.width(), to.height());
    showPart(clip, part);
    clip.setPosition(start.x, start.y);
    clip.mouseEnabled = false;
    Tween::to(clip, 0.3, {.x = end.x, .y = end.y}, clip.then(&Flying<Clip>::land));
}

void ToolFlyUtlis::flyOneImgBut(UIButton& button, UIPoint end) {
    flyImgBuySkin(button.skin(), onScreen(button), end, {}, button.width(), button.height());
}
