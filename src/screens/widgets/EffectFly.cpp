#include "screens/widgets/EffectFly.h"

#include "animations/GameClip2D.h"
#include "base/random.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"

namespace {

// Somewhere about a place.
UIPoint about(UIPoint place, double spread) {
    auto near = [&](double middle) { return std::trunc(middle + chance() * spread - spread / 2); };
    return {near(place.x), near(place.y)};
}

double expoOut(double t) { return t >= 1 ? 1 : 1 - std::pow(2, -10 * t); }

struct Diamond : GameClip2D {
    UIPoint from, to;
    int place, milliseconds;

    Diamond(UIPoint start, UIPoint end, int place, int spread, int milliseconds)
        : from(about(start, 50)), to(end), place(place), milliseconds(milliseconds) {
        UIPoint first = about(start, spread);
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
    // A bow through two points a third of the way from either end.
    void follow(double t) {
        double wide = std::trunc((from.x - to.x) / 3), high = std::trunc((from.y - to.y) / 5), u = 1 - t;
        auto bow = [&](double a, double b, double c, double d) {
            return u * u * u * a + 3 * u * u * t * b + 3 * u * t * t * c + t * t * t * d;
        };
        setPosition(bow(from.x, from.x - wide, to.x + wide, to.x), bow(from.y, from.y - high, to.y + high, to.y));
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
