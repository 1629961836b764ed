// Plays at high speed until the time is over: walks, changes scenes, opens windows, loses the connection, logs out and
// in again with three accounts. After the first minutes the number of objects and the used memory may no longer grow.
#include "log.h"
#include "login/events.h"
#include "platform/DeviceUtils.h"
#include "scenes/Play.h"
#include "screens/panels/UIopenManager.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"

#include <chrono>
#include <random>

namespace {

double minutes = 30;
constexpr double warmUp = 5;  // minutes; in this time the numbers may grow

int countNodes(const Node3D& from) {
    int count = 1;
    for (const auto& child : from.children()) count += countNodes(*child);
    return count;
}

// The objects and the memory that are left after a logout. The numbers should be the same each time.
struct Leftover {
    double minute;
    int64_t objects, nodes, textures, memory;
};

struct Soak : Play {
    using Clock = std::chrono::steady_clock;
    const Clock::time_point began = Clock::now();
    std::mt19937 random{1};
    std::vector<Leftover> leftovers;
    int lives = 0;  // the number of logins

    double minute() const { return std::chrono::duration<double>(Clock::now() - began).count() / 60; }
    // A random number from 0 to `end` - 1.
    int below(int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); }

    static bool isReady() { return hasSession() && session<MapData>().sceneReady; }
    void waitForScene() {
        until("the scene is ready", [&] { return isReady() && !isShown("ScenceLoading"); });
    }
    // Logs in with the next of three accounts, and enters the game with the account's role.
    void comeBack() {
        waitFor("denglu1");  // the window of the login
        std::string account = "soak" + std::to_string(lives++ % 3);
        tap("denglu1/zhanghao");
        press(Key::End);
        for (int i = 0; i < 8; ++i) press(Key::Backspace);
        type("denglu1/zhanghao", account);
        tap("denglu1/btn_denglu");
        waitFor("chuangjue");  // the choice of the role
        seconds(.5);
        tap("chuangjue/btn_jr");
        waitForScene();
    }
    void walk() {
        Cell from = avatar().pathPosition;
        avatar().moveTo({from.x + below(21) - 10, from.y + below(21) - 10});
        seconds(3);
        waitForScene();  // the role may have walked into an exit
    }
    void changeScene() {
        auto exits = MapUtil::getScene()["exits"].items();
        if (exits.empty()) return;
        int32_t scene = MapUtil::here();
        const Value& exit = exits[static_cast<size_t>(below(static_cast<int>(exits.size())))];
        avatar().moveTo({exit.i("posX"), exit.i("posY")});
        for (int i = 0; i < 60 && MapUtil::here() == scene; ++i) seconds(1);
        waitForScene();
    }
    void openWindow() {
        const PanelKey& panel = panels()[static_cast<size_t>(below(static_cast<int>(panels().size())))];
        UIopenManager::Open({std::string(panel.key)});
        seconds(1);
        UIopenManager::closeDialog(panel.key);
        seconds(.5);
    }
    void loseLink() {
        server->drop(demo::Door::Gate);
        seconds(3);
        waitForScene();
    }
    // Logs in, does 30 random things, and logs out.
    void live() {
        comeBack();
        for (int i = 0; i < 30; ++i) {
            int what = below(20);
            if (what < 10) walk();
            else if (what < 12) changeScene();
            else if (what < 19) openWindow();
            else loseLink();
        }
        SendEvent(Events::restGame);
        waitFor("denglu1");
        seconds(1);
    }
    // Records and prints what is left after the logout.
    void recordLeftover() {
        const Instance3D& engine = game->engine.instance;
        leftovers.push_back({minute(), Owner::living, countNodes(*engine.root), int64_t(engine.textures.size()),
                             DeviceUtils::getMemUsed()});
        const Leftover& latest = leftovers.back();
        std::printf("%7.1f min %5d lives %8ld objects %6ld nodes %5ld textures %8.2f MB\n", latest.minute, lives,
                    latest.objects, latest.nodes, latest.textures, double(latest.memory) / 1e6);
        std::fflush(stdout);
    }
    // The median of several measurements, because single ones vary.
    int64_t median(int64_t Leftover::*what, size_t from, size_t to) const {
        std::vector<int64_t> values;
        for (size_t i = from; i < to; ++i) values.push_back(leftovers[i].*what);
        std::ranges::nth_element(values, values.begin() + static_cast<std::ptrdiff_t>(values.size() / 2));
        return values[values.size() / 2];
    }
    // Compares the last third of the measurements with the first third after the warm-up.
    void expectNoGrowth(const char* name, int64_t Leftover::*what, size_t first, int64_t allowance) const {
        size_t third = (leftovers.size() - first) / 3;
        int64_t early = median(what, first, first + third),
                late = median(what, leftovers.size() - third, leftovers.size());
        EXPECT_LE(late, early + allowance) << name << " grow, from " << early << " to " << late;
    }
};

// Measures after each logout, and compares the measurements when the time is over.
TEST_F(Soak, NothingGrows) {
    start();
    for (const char* end : {"closed by the other side", "Connection reset by peer", "Broken pipe"}) mayLog(end);
    while (minute() < minutes && isLogClean()) {
        live();
        recordLeftover();
    }
    auto warm = std::ranges::find_if(leftovers,
                                     [](const Leftover& rest) { return rest.minute > std::min(warmUp, minutes / 4); });
    auto first = static_cast<size_t>(warm - leftovers.begin());
    ASSERT_GE(leftovers.size(), first + 6) << "too few measurements: play longer";
    expectNoGrowth("objects", &Leftover::objects, first, 0);
    expectNoGrowth("scene nodes", &Leftover::nodes, first, 0);
    expectNoGrowth("textures", &Leftover::textures, first, 0);
    expectNoGrowth("bytes", &Leftover::memory, first, 16 << 20);
}

}  // namespace

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    if (count > 1) minutes = std::atof(arguments[1]);
    return RUN_ALL_TESTS();
}
