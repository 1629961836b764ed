#include "gamedata/UserData.h"
#include "log.h"
#include "net/ConnectionManager.h"
#include "Play.h"
#include "script/registry.h"
#include "velm/Dialog.h"
#include "world/map/MapData.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"

#include <unistd.h>

#include <csignal>
#include <random>

namespace {

// A server that is broken, or isn't the game's own: each message can be read, and nothing in it can be trusted.
struct Hostile : Play {
    // What was said last stands here when the client dies of it.
    static inline char last[256];

    Hostile() {
        for (int deadly : {SIGSEGV, SIGABRT, SIGFPE, SIGBUS})
            std::signal(deadly, [](int signal) {
                [[maybe_unused]] auto written = write(STDERR_FILENO, last, strlen(last));
                std::signal(signal, SIG_DFL);
                std::raise(signal);
            });
        if (const char* seed = std::getenv("SEED")) random.seed(static_cast<unsigned>(std::atoi(seed)));
    }
    ~Hostile() override {
        for (int deadly : {SIGSEGV, SIGABRT, SIGFPE, SIGBUS}) std::signal(deadly, SIG_DFL);
    }

    int32_t below(int32_t end) { return static_cast<int32_t>(random() % static_cast<unsigned>(end)); }
    int32_t number() {
        constexpr int32_t odd[] = {0,         0,     1,     1,     2,      3,         -1,        INT32_MAX,
                                   INT32_MIN, 65535, 20001, 10001, 100000, 410000001, 210200001, 1800000000};
        return below(4) ? odd[below(std::size(odd))] : below(40);
    }
    std::string body() {
        Writer writer;
        for (int left = below(40); left > 0; --left) switch (below(12)) {
                case 0: writer.put(static_cast<int8_t>(number())); break;
                case 1: writer.put(static_cast<int16_t>(number())); break;
                case 2: writer.put(std::string(static_cast<size_t>(below(9)), '7')); break;
                case 3: writer.put(myself().id); break;
                default: writer.put(number());
            }
        return writer.bytes;
    }
    void say(int32_t id) {
        std::string said = body();
        size_t at = static_cast<size_t>(std::snprintf(last, sizeof last, "\nkilled by %d ", id));
        for (size_t i = 0; i < said.size() && at + 4 < sizeof last; ++i)
            at += static_cast<size_t>(std::snprintf(last + at, sizeof last - at, "%02x", said[i] & 255));
        last[at] = '\n';
        last[at + 1] = 0;
        ConnectionManager::getConnection().dispatch({{id}, said});
    }
    // All that the client may be told, besides what ends the game. Who is sent away comes back.
    void storm() {
        int32_t home = MapUtil::here();
        constexpr std::pair<int32_t, int32_t> ranges[] = {{500100, 503400}, {800000, 802300}};
        for (auto [first, end] : ranges)
            for (int32_t id = first; id < end; ++id) {
                say(id);
                if (id % 20) continue;
                if (MapUtil::here() != home || !session<MapData>().sceneReady) session<MapSprite>().sceneChange(home);
                frames(2);
            }
    }
    // Nobody hears of most numbers, and that needn't be told each time.
    void hearAll() {
        for (int32_t id = 500000; id < 802300; ++id)
            if (id < 504000 || id >= 800000)
                ConnectionManager::getConnection().addEventListener(id, MessageListener::to(*owner, [] {}));
    }

    std::minstd_rand random;
    std::shared_ptr<Owner> owner = make<Owner>();
};

// With all windows open, since each hears of what it shows. SEED=n tries others: what it finds is worth a case.
TEST_F(Hostile, WhateverAServerSaysTheClientPlaysOn) {
    expectLog("");
    enterGrown(60);
    std::vector<std::shared_ptr<Dialog>> windows;
    for (const PanelKey& panel : panels())
        if (auto window = std::dynamic_pointer_cast<Dialog>(hold(panel.view.make()))) {
            window->closeOther = false;
            window->show();
            windows.push_back(window);
        }
    frames(5);
    hearAll();
    for (int round = 0; round < 2; ++round) storm();
    windows.clear();
    enterGame();
    EXPECT_TRUE(isShown("zhukong"));
}

}  // namespace
