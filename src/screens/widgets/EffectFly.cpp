#include "screens/widgets/EffectFly.h"

#include "animations/GameClip2D.h"
#include "base/random.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"

namespace {

// A random point in a square around `place`, whose sides are `spread` long.
UIPoint randomNear(UIPoint place, double spread) {
    auto randomize = [&](double middle) { return std::trunc(middle + chance() * spread - spread / 2); };
    return {randomize(place.x), randomize(place.y)};
}

double expoOut(double t) { return t >= 1 ? 1 : 1 - std::pow(2, -10 * t); }

struct Diamond : GameClip2D {
    UIPoint from, to;
    int place, milliseconds;

    Diamond(UIPoint start, UIPoint end, int place, int spread, int milliseconds)
        : from(randomNear(start, 50)), to(end), place(place), milliseconds(milliseconds) {
        UIPoint first = randomNear(start, spread);
        setPosition(first.x, first.y);
        scale(0.3 + chance());
        setSourcedata("effect", "zuanshi", true);
        doOnce(300, &Diamond::gather);
    }
    void gather() { Tween::to(*this, 0.5, {.x = from.x, .y = from.y}, then(&Diamond::wait)); }
    void wait() { doOnce(place * 50, &Diamond::fly); }
    void fly() {
        double seconds = (milliseconds + chance() * 200 - 100) / 2500;
        Tween::count(0, 1, seconds, then(&Diamond::follow), {}, expoOut);
    }
    // Moves the diamond along a cubic Bézier curve. `t` grows from 0 to 1.
    void follow(double t) {
        double controlX = std::trunc((from.x - to.x) / 3), controlY = std::trunc((from.y - to.y) / 5), u = 1 - t;
        auto bezier = [&](double start, double control1, double control2, double end) {
            return u * u * u * start + 3 * u * u * t * control1 + 3 * u * t * t * control2 + t * t * t * end;
        };
        setPosition(bezier(from.x, from.x - controlX, to.x + controlX, to.x),
                    bezier(from.y, from.y - controlY, to.y + controlY, to.y));
    }
};

struct Diamonds : UIBase3D {
    void leave() { removeSelf(); }
};

}  // namespace

void EffectFly(UIPoint from, UIPoint to, int count, int spread, int milliseconds) {
    auto& all = DialogManager::current().getTopBox().add<Diamonds>();
    all.mouseChildren = false;
    constexpr int most = 100;
    for (int i = 0; i < std::min(count, most); ++i) all.add<Diamond>(from, to, i, spread, milliseconds);
    all.doOnce(milliseconds, &Diamonds::leave);
}

void TweenFlyControl::FlyTweenVie(UIBase3D& view, const Tween::Goal& goal, Callback done) {
    Tween::to(view, 0.4, goal, std::move(done));
}

void TweenFlyControl::tweenDialogCenter(UIBase3D& window, Tween::Goal goal, Callback done) {
    goal.x = std::trunc((StageObj::stageWidth() - window.width()) / 2);
    goal.y = std::trunc((StageObj::stageHeight() - window.height()) / 2);
    FlyTweenVie(window, goal, std::move(done));
}
