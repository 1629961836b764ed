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

// Sends the client random messages, as a broken or hostile server might. The client must not crash.
struct Hostile : Play {
    // A description of the last message. If the client crashes, the handler of the signal prints it.
    static inline char lastMessage[256];

    Hostile() {
        for (int deadly : {SIGSEGV, SIGABRT, SIGFPE, SIGBUS})
            std::signal(deadly, [](int signal) {
                [[maybe_unused]] auto written = write(STDERR_FILENO, lastMessage, strlen(lastMessage));
                std::signal(signal, SIG_DFL);
                std::raise(signal);
            });
        if (const char* seed = std::getenv("SEED")) random.seed(static_cast<unsigned>(std::atoi(seed)));
    }
    ~Hostile() override {
        for (int deadly : {SIGSEGV, SIGABRT, SIGFPE, SIGBUS}) std::signal(deadly, SIG_DFL);
    }

    // A random number from 0 to `end` - 1.
    int32_t below(int32_t end) { return static_cast<int32_t>(random() % static_cast<unsigned>(end)); }
    // A random number: mostly one with which clients have had trouble, such as a large one or the id of an item.
    int32_t number() {
        constexpr int32_t troublesome[] = {0,         0,     1,     1,     2,      3,         -1,        INT32_MAX,
                                           INT32_MIN, 65535, 20001, 10001, 100000, 410000001, 210200001, 1800000000};
        return below(4) ? troublesome[below(std::size(troublesome))] : below(40);
    }
    // Up to 39 random fields of several types.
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
    // Writes the message into `lastMessage`, as hexadecimal digits.
    static void note(int32_t id, const std::string& bytes) {
        constexpr size_t size = sizeof lastMessage;
        size_t length = static_cast<size_t>(std::snprintf(lastMessage, size, "\nkilled by %d ", id));
        for (size_t i = 0; i < bytes.size() && length + 4 < size; ++i)
            length += static_cast<size_t>(std::snprintf(lastMessage + length, size - length, "%02x", bytes[i] & 255));
        lastMessage[length] = '\n';
        lastMessage[length + 1] = 0;
    }
    // Gives the client a random message with this id, as if the server had sent it.
    void say(int32_t id) {
        std::string bytes = body();
        note(id, bytes);
        ConnectionManager::getConnection().dispatch({{id}, bytes});
    }
    // Gives the client a message of each id, except those that end the game. If a message moves the player into another
    // scene, he is moved back.
    void sayAll() {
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
    // Adds a listener without effect for each id. Otherwise the client would log a warning for each unknown message.
    void hearAll() {
        for (int32_t id = 500000; id < 802300; ++id)
            if (id < 504000 || id >= 800000)
                ConnectionManager::getConnection().addEventListener(id, MessageListener::to(*owner, [] {}));
    }

    std::minstd_rand random;
    std::shared_ptr<Owner> owner = make<Owner>();
};

// All windows are open, because each one listens to the messages that it shows. The environment variable SEED chooses
// other random messages. If a message crashes the client, write a test of its own for this message.
TEST_F(Hostile, TheClientSurvivesRandomMessages) {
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
    for (int round = 0; round < 2; ++round) sayAll();
    windows.clear();
    enterGame();
    constexpr auto mainScreen = "zhukong";
    EXPECT_TRUE(isShown(mainScreen));
}

}  // namespace
