#include "config/MobileConfig.h"
#include "screens/Column.h"
#include "screens/panels/events.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "script/Screen.h"
#include "session/hud/HudModes.h"
#include "velm/Image.h"
#include "velm/StageObj.h"
#include "velm/UILayout.h"
#include "velm/UIMouseMgr.h"
#include "world/events.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"

namespace {

constexpr double maxRadius = 70, leastLean = 7, homeX = 210, homeY = 190, atRest = .6;

// They stand above it, some so long that they reach down to it.
const Screen<UIBase3D> panels[] = {"NpcYouDi", "NpcTeShuTaskPanel"};

// A stick for the thumb that walks. It jumps to where the thumb comes down.
class GamePidView : public UIBase3D {
public:
    GamePidView() {
        if (MobileConfig::resize) {
            visible(false);
            return;
        }
        for (Image* picture : {&bg_, &btn_}) {
            picture->offsetX(.5);
            picture->offsetY(.5);
        }
        keepClearOf(*this);
        listen(*this, UIEvent::mouseDown, [this](const UIMouseEvent& event) { begin(event.touchPointID); });
        addEvent(Events::MoblieMouseDown, &GamePidView::begin);
        addEvent(Events::mobiletask_show, &GamePidView::show);
        UIMouseMgr::stage.add(UIEvent::mouseMove, then(&GamePidView::moved));
        UIMouseMgr::stage.add(UIEvent::mouseUp, then(&GamePidView::ended));
        doFrameLoop(1, [this] { cheakMove(); });
        follow(*this, [this] { return restX(); }).tell([this](double) { updateLayout(); });
    }
    void show(bool on) {
        visible(on && !MobileConfig::resize);
        if (!on) letGo();
    }
    void updateLayout() override {
        if (isHeld_) return;
        setPosition(restX(), StageObj::startHeight - homeY);
        btn_.alpha(atRest);
        btn_.setPosition(0, 0);
    }
    // The next step, when the stick leans to a side.
    bool cheakMove() {
        double lean = std::hypot(btn_.x(), btn_.y());
        if (!isHeld_ || lean < leastLean || avatar().isMoving()) return false;
        avatar().moveBydir(MapUtil::getDirByPixel({}, {btn_.x(), btn_.y()}));
        return true;
    }

    bool isHeld() const { return isHeld_; }
    double end() const { return MobileConfig::resize ? 0 : restX() + bg_.width() / 2; }

private:
    double restX() const {
        constexpr double rim = 16;  // of the ring, which may lie below a panel
        double x = homeX + UILayout::getOff(), radius = bg_.width() / 2;
        for (const auto& screen : panels)
            if (const UIBase3D* panel = screen.made(); panel && panel->visible())
                if (panel->y() + panel->height() > StageObj::startHeight - homeY - radius + rim)
                    x = std::max(x, panel->x() + panel->width() + radius);
        return x;
    }
    void begin(int finger) {
        if (!visible()) return;
        isHeld_ = true;
        finger_ = finger;
        UIPoint place = StageObj::toUI(UIMouseMgr::place(finger));
        setPosition(place.x, place.y);
        btn_.alpha(1);
        avatar().cancelAllPath();
        takeOver();
    }
    void moved(const UIMouseEvent& event) {
        if (!isHeld_ || event.touchPointID != finger_) return;
        UIPoint place = StageObj::toUI(event.place);
        if (place.x > StageObj::startWidth / 2) return;
        double x = place.x - this->x(), y = place.y - this->y(), lean = std::hypot(x, y);
        double share = lean > maxRadius ? maxRadius / lean : 1;
        btn_.setPosition(x * share, y * share);
    }
    void ended(const UIMouseEvent& event) {
        if (event.touchPointID == finger_) letGo();
    }
    void letGo() {
        isHeld_ = false;
        updateLayout();
    }

    Image &bg_ = add<Image>("png.comp.btn.pidbg"), &btn_ = add<Image>("png.comp.btn.pidbut");
    int finger_ = 0;
    bool isHeld_ = false;
};

const Registered<GamePidView> stick;
const Offer<&GamePidView::cheakMove> nextStep;
const OfferMember comesAndGoes[] = {{"addToStage", [](GamePidView& stick) { stick.show(true); }},
                                    {"removeFromStage", [](GamePidView& stick) { stick.show(false); }}};
const OfferAs isDragged("Gamepad2.isMovetu", Told{[] { return session<GamePidView>().isHeld(); }});
const Steering held([] { return session<GamePidView>().cheakMove(); });
const WalkGuard thumb([] { return session<GamePidView>().isHeld(); });

}  // namespace

double besideStick() { return session<GamePidView>().end(); }
