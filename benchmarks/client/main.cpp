// A client that plays by itself, for benchmarks and tests. It ends on the login screen, or, with account=NAME, when the
// character stands in the scene. Its last line is the number of seconds since the tap that logged in. Other arguments
// change what it measures: with tour=1 it also visits another scene and opens all windows, and prints the processor
// time of the longest frame; with watch=1 it prints how long the Watcher takes in a frame. It fails when an expected
// screen doesn't appear within half a minute.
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

// The visible view with this layout below a node; null if there is none.
View* find(const Node3D& from, std::string_view layout) {
    for (const auto& child : from.children()) {
        if (!child->visible()) continue;
        auto* view = dynamic_cast<View*>(child.get());
        if (view && view->layout() == layout) return view;
        if (View* found = find(*child, layout)) return found;
    }
    return nullptr;
}

// The names of all visible windows, and the texts that aren't in a window.
std::string describe(const Node3D& from) {
    std::string description;
    for (const auto& child : from.children()) {
        if (!child->visible()) continue;
        auto* view = dynamic_cast<View*>(child.get());
        auto* label = dynamic_cast<UILabel*>(child.get());
        std::string name;
        if (view) name = view->layout();
        else if (label) name = label->text();
        description += name.empty() ? describe(*child) : " " + name;
    }
    return description;
}

// The processor time of this thread in seconds. Unlike the real time, it doesn't grow while other programs are busy.
double processorTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// Plays the game in frames of the usual length.
struct Visit {
    MobileMain game;
    double longestWork = 0;      // processor time of the longest frame in seconds
    std::string inLongestFrame;  // what the player did in it
    const Clock::time_point start = Clock::now();
    Clock::time_point nextFrame = start;

    double milliseconds() const { return std::chrono::duration<double, std::milli>(Clock::now() - start).count(); }
    // `activity` describes what the player does, for the report about the longest frame.
    void frame(std::string_view activity = "entering") {
        double before = processorTime();
        game.frame(milliseconds());
        double work = processorTime() - before;
        if (work > longestWork) {
            longestWork = work;
            inLongestFrame = activity;
        }
        nextFrame = std::max(nextFrame + std::chrono::microseconds(1000000 / Config::GAME_FPS), Clock::now());
        std::this_thread::sleep_until(nextFrame);
    }
    void frames(std::string_view activity, int count) {
        for (int i = 0; i < count; ++i) frame(activity);
    }
    // Plays until the condition holds. Throws after half a minute.
    template <class F> void until(std::string_view what, F holds) {
        constexpr double patience = 30'000;
        double end = milliseconds() + patience;
        while (!holds()) {
            if (milliseconds() > end)
                throw std::runtime_error("Half a minute without " + std::string(what) + "; there is" +
                                         describe(*UI3D::main().parent()));
            frame();
        }
    }
    View& waitFor(std::string_view layout) {
        View* view = nullptr;
        until(layout, [&] {
            view = find(*UI3D::main().parent(), layout);
            return view != nullptr;
        });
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
    // Logs in and enters the game with the first character. Returns the seconds that this took, without the time in
    // which a player would look at his characters.
    double enter(const std::string& account) {
        View& login = waitFor("denglu1");
        dynamic_cast<UILabel&>(*login.getComp("zhanghao")).text(account);
        double loginTime = milliseconds();
        longestWork = 0;
        tap(*login.getComp("btn_denglu"));
        View& characters = waitFor("chuangjue");
        double arrivalTime = milliseconds();
        frames("looking at his characters", Config::GAME_FPS);  // a new window ignores taps at first
        double lookingTime = milliseconds() - arrivalTime;
        tap(*characters.getComp("btn_jr"));
        until("the scene", [] { return hasSession() && session<MapData>().sceneReady; });
        return (milliseconds() - loginTime - lookingTime) / 1000;
    }
    // Sends a command that only testers may give, such as "level 61 0 0".
    void order(const std::string& words) { ConnectionManager::getConnection().Send(orderAsTester, words); }
    // Opens all windows. Returns the processor time of the longest frame in seconds.
    double tour() {
        constexpr int framesInWindow = 10;
        frames("after coming", 120);
        order("level 61 0 0");
        order("day 9 0 0");
        frames("rising", 60);
        order("go 10110 20 20");
        frames("changing the scene", 300);
        for (const PanelKey& panel : panels()) {
            UIopenManager::Open({.type = std::string(panel.key), .action = MenuParams::OPEN});
            frames(panel.key, framesInWindow);
            UIopenManager::closeDialog(panel.key);
        }
        std::printf("The longest frame: %s\n", inLongestFrame.c_str());
        return longestWork;
    }
    // Returns the processor time in seconds that the Watcher needs for a frame.
    double watch() {
        constexpr int count = 1500;
        order("level 61 0 0");
        order("day 9 0 0");
        frames("rising", 120);
        double before = processorTime();
        for (int i = 0; i < count; ++i) session<Watcher>().look();
        return (processorTime() - before) / count;
    }
};

}  // namespace

int main(int count, char** arguments) try {
    Value parameters = readLaunchParameters(count, arguments);
    Visit visit{MobileMain(parameters)};
    if (parameters["account"].isNull()) {
        visit.waitFor("denglu1");
    } else {
        double seconds = visit.enter(parameters.s("account"));
        if (parameters.b("tour")) seconds = visit.tour();
        else if (parameters.b("watch")) seconds = visit.watch();
        std::printf("%f\n", seconds);
    }
} catch (const std::runtime_error& error) {
    std::puts(error.what());
    return 1;
}
