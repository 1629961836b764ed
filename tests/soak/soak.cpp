// One player's life at high speed, until the time is over: he walks about, goes from scene to scene, opens windows,
// loses the link, leaves and comes back, as somebody else at times. From the fifth minute on nothing may grow.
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
constexpr double warmUp = 5;

int countNodes(const Node3D& from) {
    int count = 1;
    for (const auto& child : from.children()) count += countNodes(*child);
    return count;
}

// What is there after a logout, when as much should be left as each time before.
struct Rest {
    double minute;
    int64_t objects, nodes, textures, memory;
};

struct Soak : Play {
    using Clock = std::chrono::steady_clock;
    const Clock::time_point began = Clock::now();
    std::mt19937 random{1};
    std::vector<Rest> rests;
    int lives = 0;

    double minute() const { return std::chrono::duration<double>(Clock::now() - began).count() / 60; }
    int below(int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); }

    static bool isReady() { return hasSession() && session<MapData>().sceneReady; }
    void waitForScene() {
        until("the scene is ready", [&] { return isReady() && !isShown("ScenceLoading"); });
    }
    void comeBack() {
        waitFor("denglu1");
        std::string account = "soak" + std::to_string(lives++ % 3);
        tap("denglu1/zhanghao");
        press(Key::End);
        for (int i = 0; i < 8; ++i) press(Key::Backspace);
        type("denglu1/zhanghao", account);
        tap("denglu1/btn_denglu");
        waitFor("chuangjue");
        seconds(.5);
        tap("chuangjue/btn_jr");
        waitForScene();
    }
    void walk() {
        Cell from = avatar().pathPosition;
        avatar().moveTo({from.x + below(21) - 10, from.y + below(21) - 10});
        seconds(3);
        waitForScene();  // there may have been a way out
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
    void rest() {
        const Instance3D& engine = game->engine.instance;
        rests.push_back({minute(), Owner::living, countNodes(*engine.root), int64_t(engine.textures.size()),
                         DeviceUtils::getMemUsed()});
        const Rest& now = rests.back();
        std::printf("%7.1f min %5d lives %8ld objects %6ld nodes %5ld textures %8.2f MB\n", now.minute, lives,
                    now.objects, now.nodes, now.textures, double(now.memory) / 1e6);
        std::fflush(stdout);
    }
    // The middle of several: what is on its way at the moment comes and goes.
    int64_t middle(int64_t Rest::*what, size_t from, size_t to) const {
        std::vector<int64_t> all;
        for (size_t i = from; i < to; ++i) all.push_back(rests[i].*what);
        std::ranges::nth_element(all, all.begin() + static_cast<std::ptrdiff_t>(all.size() / 2));
        return all[all.size() / 2];
    }
    void isFlat(const char* name, int64_t Rest::*what, size_t first, int64_t allowance) const {
        size_t part = (rests.size() - first) / 3;
        int64_t then = middle(what, first, first + part), now = middle(what, rests.size() - part, rests.size());
        EXPECT_LE(now, then + allowance) << name << " grow, from " << then << " to " << now;
    }
};

TEST_F(Soak, NothingGrows) {
    start();
    for (const char* end : {"closed by the other side", "Connection reset by peer", "Broken pipe"}) mayLog(end);
    while (minute() < minutes && isLogClean()) {
        live();
        rest();
    }
    auto warm =
        std::ranges::find_if(rests, [](const Rest& rest) { return rest.minute > std::min(warmUp, minutes / 4); });
    auto first = static_cast<size_t>(warm - rests.begin());
    ASSERT_GE(rests.size(), first + 6) << "too little time to tell";
    isFlat("objects", &Rest::objects, first, 0);
    isFlat("scene nodes", &Rest::nodes, first, 0);
    isFlat("textures", &Rest::textures, first, 0);
    isFlat("bytes", &Rest::memory, first, 16 << 20);
}

}  // namespace

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    if (count > 1) minutes = std::atof(arguments[1]);
    return RUN_ALL_TESTS();
}
