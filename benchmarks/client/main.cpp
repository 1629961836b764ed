// The game, which ends by itself: on the login screen, or, with account=NAME, when that one's character stands in the
// scene. Then it says how many seconds he has waited from the tap that logs in. With tour=1 he also goes to another
// scene and looks at all windows, and the longest frame's work is told in its place. With watch=1 it is what the
// watcher does in a frame. Who stands before another screen than he needs doesn't wait for ever.
#include "app/MobileMain.h"
#include "config/Config.h"
#include "net/ConnectionManager.h"
#include "screens/messages.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "script/registry.h"
#include "velm/StageObj.h"
#include "velm/UI3D.h"
#include "velm/UILabel.h"
#include "velm/View.h"
#include "world/map/MapData.h"
#include "world/player/Player.h"

#include <chrono>
#include <cstdio>
#include <ctime>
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

// The windows that stand there, and texts beside them.
std::string shownIn(const Node3D& from) {
    std::string all;
    for (const auto& child : from.children()) {
        if (!child->visible()) continue;
        auto* view = dynamic_cast<View*>(child.get());
        auto* label = dynamic_cast<UILabel*>(child.get());
        std::string said = view ? view->layout() : label ? label->text() : "";
        all += said.empty() ? shownIn(*child) : " " + said;
    }
    return all;
}

// Seconds that this thread has worked: others may have been busy meanwhile.
double worked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

struct Visit {
    MobileMain game;
    double longest = 0;
    std::string during;  // what was going on in the longest frame
    const Clock::time_point began = Clock::now();
    Clock::time_point next = began;

    double now() const { return std::chrono::duration<double, std::milli>(Clock::now() - began).count(); }
    void frame(std::string_view doing = "entering") {
        double start = worked();
        game.frame(now());
        if (double work = worked() - start; work > longest) {
            longest = work;
            during = doing;
        }
        next = std::max(next + std::chrono::microseconds(1000000 / Config::GAME_FPS), Clock::now());
        std::this_thread::sleep_until(next);
    }
    void pass(std::string_view doing, int frames) {
        while (frames--) frame(doing);
    }
    template <class F> void until(std::string_view what, F holds) {
        constexpr double patience = 30'000;
        for (double end = now() + patience; !holds(); frame())
            if (now() > end)
                throw std::runtime_error("Half a minute without " + std::string(what) + "; there is" +
                                         shownIn(*UI3D::main().parent()));
    }
    View& waitFor(std::string_view layout) {
        View* view = nullptr;
        until(layout, [&] { return view = find(*UI3D::main().parent(), layout); });
        frame();
        return *view;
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
        longest = 0;
        tap(*login.getComp("btn_denglu"));
        View& roles = waitFor("chuangjue");
        double came = now();
        pass("looking at his characters", Config::GAME_FPS);  // no tap means what has only just come
        double looked = now() - came;
        tap(*roles.getComp("btn_jr"));
        until("the scene", [] { return hasSession() && session<MapData>().sceneReady; });
        return (now() - asked - looked) / 1000;
    }
    void order(const std::string& words) { ConnectionManager::getConnection().Send(orderAsTester, words); }
    double tour() {
        constexpr int aMoment = 10;
        pass("after coming", 120);
        order("level 61 0 0");
        order("day 9 0 0");
        pass("rising", 60);
        order("go 10110 20 20");
        pass("changing the scene", 300);
        for (const PanelKey& panel : panels()) {
            UIopenManager::Open({.type = std::string(panel.key), .action = MenuParams::OPEN});
            pass(panel.key, aMoment);
            UIopenManager::closeDialog(panel.key);
        }
        std::printf("The longest frame: %s\n", during.c_str());
        return longest;
    }
    double watch() {
        constexpr int frames = 1500;
        order("level 61 0 0");
        order("day 9 0 0");
        pass("rising", 120);
        double start = worked();
        for (int i = 0; i < frames; ++i) session<Watcher>().look();
        return (worked() - start) / frames;
    }
};

}  // namespace

int main(int count, char** arguments) try {
    Value parameters = readLaunchParameters(count, arguments);
    Visit visit{MobileMain(parameters)};
    if (parameters["account"].isNull()) visit.waitFor("denglu1");
    else {
        double seconds = visit.enter(parameters.s("account"));
        std::printf("%f\n", parameters.b("tour") ? visit.tour() : parameters.b("watch") ? visit.watch() : seconds);
    }
} catch (const std::runtime_error& error) {
    std::puts(error.what());
    return 1;
}
