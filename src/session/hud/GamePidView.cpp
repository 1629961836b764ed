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

constexpr double maxRadius = 70;    // pixels that the stick can lean away from the middle
constexpr double smallestLean = 7;  // below it the role doesn't walk
constexpr double homeX = 210, homeY = 190, restAlpha = .6;

// Guide panels at the left edge. If one reaches down to the stick, the stick moves to the right.
const Screen<UIBase3D> panels[] = {"NpcYouDi", "NpcTeShuTaskPanel"};

// The on-screen stick with which the player walks. When he presses the left half of the screen, the stick jumps to his
// finger.
class GamePidView : public UIBase3D {
public:
    // The stick follows the finger that presses the left half of the screen, until it is lifted.
    GamePidView() {
        if (MobileConfig::resize) {  // a computer has keys instead
            visible(false);
            return;
        }
        for (Image* picture : {&ring_, &knob_}) {
            picture->offsetX(.5);
            picture->offsetY(.5);
        }
        keepClearOf(*this);
        listen(*this, UIEvent::mouseDown, [this](const UIMouseEvent& event) { begin(event.touchPointID); });
        addEvent(Events::MoblieMouseDown, &GamePidView::begin);  // a finger has pressed the ground
        addEvent(Events::mobiletask_show, &GamePidView::show);   // a window was opened or closed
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
        knob_.alpha(restAlpha);
        knob_.setPosition(0, 0);
    }
    // Lets the role make a step in the direction of the stick. Returns false if the stick isn't held or hardly leans,
    // and while the role is still in the last step.
    bool cheakMove() {
        double lean = std::hypot(knob_.x(), knob_.y());
        if (!isHeld_ || lean < smallestLean || avatar().isMoving()) return false;
        avatar().moveBydir(MapUtil::getDirByPixel({}, {knob_.x(), knob_.y()}));
        return true;
    }

    bool isHeld() const { return isHeld_; }
    // The right edge of the resting stick, 0 if there is no stick.
    double end() const { return MobileConfig::resize ? 0 : restX() + ring_.width() / 2; }

private:
    // Where the stick rests: near the left edge, or right of a panel that reaches down to it.
    double restX() const {
        constexpr double overlap = 16;  // pixels of the ring that a panel may cover
        double x = homeX + UILayout::getOff(), radius = ring_.width() / 2;
        double top = StageObj::startHeight - homeY - radius;
        for (const auto& screen : panels) {
            const UIBase3D* panel = screen.made();
            if (!panel || !panel->visible()) continue;
            bool reachesStick = panel->y() + panel->height() > top + overlap;
            if (reachesStick) x = std::max(x, panel->x() + panel->width() + radius);
        }
        return x;
    }
    void begin(int finger) {
        if (!visible()) return;
        isHeld_ = true;
        finger_ = finger;
        UIPoint place = StageObj::toUI(UIMouseMgr::place(finger));
        setPosition(place.x, place.y);
        knob_.alpha(1);
        avatar().cancelAllPath();
        takeOver();
    }
    void moved(const UIMouseEvent& event) {
        if (!isHeld_ || event.touchPointID != finger_) return;
        UIPoint place = StageObj::toUI(event.place);
        if (place.x > StageObj::startWidth / 2) return;
        double x = place.x - this->x(), y = place.y - this->y(), distance = std::hypot(x, y);
        double scale = distance > maxRadius ? maxRadius / distance : 1;
        knob_.setPosition(x * scale, y * scale);
    }
    void ended(const UIMouseEvent& event) {
        if (event.touchPointID == finger_) letGo();
    }
    void letGo() {
        isHeld_ = false;
        updateLayout();
    }

    Image &ring_ = add<Image>("png.comp.btn.pidbg"), &knob_ = add<Image>("png.comp.btn.pidbut");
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
