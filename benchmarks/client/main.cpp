// The game, which ends by itself: on the login screen, or, with account=NAME, when that one's character stands in the
// scene. Then it says how many seconds that took from the tap that logs in.
#include "app/MobileMain.h"
#include "config/Config.h"
#include "velm/StageObj.h"
#include "velm/UI3D.h"
#include "velm/UILabel.h"
#include "velm/View.h"
#include "world/map/MapData.h"
#include "world/player/Player.h"

#include <chrono>
#include <cstdio>
#include <thread>

namespace {

using Clock = std::chrono::steady_clock;

View* find(const Node3D& from, std::string_view layout) {
    for (const auto& child : from.children()) {
        if (!child->visible()) continue;
        auto* view = dynamic_cast<View*>(child.get());
        if (view && view->layout() == layout) return view;
        if (View* found = find(*child, layout)) return found;
    }
    return nullptr;
}

struct Visit {
    MobileMain game;
    const Clock::time_point began = Clock::now();
    Clock::time_point next = began;

    double now() const { return std::chrono::duration<double, std::milli>(Clock::now() - began).count(); }
    void frame() {
        game.frame(now());
        std::this_thread::sleep_until(
            next = std::max(next + std::chrono::microseconds(1000000 / Config::GAME_FPS), Clock::now()));
    }
    View& waitFor(std::string_view layout) {
        for (;; frame())
            if (View* view = find(*UI3D::main().parent(), layout)) return frame(), *view;
    }
    void tap(UIBase3D& part) {
        DevicePoint place = part.devicePlace(part.width() / 2, part.height() / 2);
        for (Input::Kind kind : {Input::Press, Input::Release}) {
            game.window.happen({kind, 1, float(place.x), float(place.y)});
            frame();
        }
    }
    double enter(const std::string& account) {
        View& login = waitFor("denglu1");
        dynamic_cast<UILabel&>(*login.getComp("zhanghao")).text(account);
        double asked = now();
        tap(*login.getComp("btn_denglu"));
        tap(*waitFor("chuangjue").getComp("btn_jr"));
        while (!hasSession() || !session<MapData>().sceneReady) frame();
        return (now() - asked) / 1000;
    }
};

}  // namespace

int main(int count, char** arguments) {
    Value parameters = readLaunchParameters(count, arguments);
    Visit visit{MobileMain(parameters)};
    if (parameters["account"].isNull()) visit.waitFor("denglu1");
    else std::printf("%f\n", visit.enter(parameters.s("account")));
}
