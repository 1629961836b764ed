// Plays the game by lines of text: tools/hand lists them. The game's time passes only while a line is carried out.
#include "Accounts.h"
#include "arrangement.h"
#include "Bag.h"
#include "base/files.h"
#include "base/lists.h"
#include "base/random.h"
#include "child/trouble.h"
#include "config/GlobalConfig.h"
#include "Deeds.h"
#include "engine/core/Engine3D.h"
#include "features/tasks/tracker/Leading.h"
#include "gamedata/UserData.h"
#include "hand/Friend.h"
#include "hand/Life.h"
#include "net/ConnectionManager.h"
#include "OnOrder.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "script/Script.h"
#include "script/WithoutSession.h"
#include "Tasks.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"
#include "velm/UI3D.h"
#include "velm/UIButton.h"
#include "velm/UILabel.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"

#include <iomanip>
#include <iostream>
#include <sstream>

namespace {

struct Hand : Life {
    // The account of the friend who plays in this process. Empty in the first process, which also has the server.
    static inline std::string name;
    std::string account = name.empty() ? "test1" : name;
    std::istringstream line;
    std::map<std::string, Friend> friends;  // by their accounts
    std::string friendAccount;              // the friend for whom the line is; empty for the first player
    Purse::Held had;                        // the player's items at the last "gained"
    bool onlyRunsFrame = false;             // another player carries out a line, and this process only runs a frame

    // Friends need different seeds, because their roles would get the same random name.
    Hand() {
        if (!name.empty()) randomRow.seed(static_cast<uint32_t>(std::hash<std::string>()(name)));
    }

    // All processes run their frames together: the one that carries out a line waits until the others have run theirs.
    void turn() override {
        if (!name.empty()) {
            std::string begun;
            if (onlyRunsFrame) return;
            std::cout << Friend::frame << std::endl;
            std::getline(std::cin, begun);
            return;
        }
        for (auto& [account, other] : friends) other.goOn();
        Play::turn();
    }
    // Carries out a line for a friend: in his process, or here if it is an order for the server.
    void letFriend() {
        Friend& player = friends.try_emplace(friendAccount, friendAccount).first->second;
        auto carryOut = [&](const std::string& command) { player.play(command, [&] { frames(); }); };
        std::string command = rest();
        line = std::istringstream(command);
        auto word = next<std::string>();
        constexpr std::string_view begins[] = {"enter", "login", "sold", "grown"},
                                   ofServer[] = {"go", "task", "kill", "did", "hurt", "tell", "lost", "holds", "guild"};
        if (has(begins, word)) {  // tells the friend's client where the server is, which may have been restarted
            std::string web = "=http://127.0.0.1:" + server->ports().s("web") + "/";
            for (const char* setting : {"mc_res", "mc_server", "res"}) carryOut(setting + web);
            carryOut("port=" + std::to_string(server->port(demo::Door::Login)));
            carryOut("chatport=" + std::to_string(server->port(demo::Door::Chat)));
        }
        if (word == "grown") {
            carryOut("enter");
            carryOut("leave");
            server->step();
            grow(*server->accounts[friendAccount].roles[0], next(60));
            carryOut("enter");
        } else if (has(ofServer, word) || demo::OnOrder::find(word)) follow(word);
        else carryOut(command);
    }

    // The next word of the line as a number or text, or `otherwise` at the end of the line.
    template <class T = int32_t> T next(T otherwise = {}) {
        T value;
        return line >> value ? value : otherwise;
    }
    // The rest of the line.
    std::string rest() {
        std::string text;
        std::getline(line >> std::ws, text);
        return text;
    }

    // The role for which the line is, on the server.
    demo::Role& role() {
        demo::Account& his = server->accounts[friendAccount.empty() ? account : friendAccount];
        if (!his.gate || !his.gate->role) throw std::runtime_error("the player isn't in the game");
        return *his.gate->role;
    }
    // Carries out one of the testers' orders, with up to three numbers.
    void order(const std::string& word) {
        auto run = demo::OnOrder::find(word);
        if (!run) throw std::runtime_error("no such order: " + word);
        int32_t first = next(), second = next(), third = next();
        (*run)(role(), {first, second, third});
        seconds(1);
    }
    // Prints where the role is, and why the game doesn't lead it to its next task.
    void where() {
        Cell at = avatar().pathPosition;
        std::cout << "scene " << MapUtil::here() << " at " << at.x << " " << at.y << ", level " << myself().lvl
                  << ", life " << avatar().anData().hp << "/" << avatar().anData().maxhp << "\n";
        constexpr std::pair<Leading::Way, const char*> ways[] = {{Leading::MainLine, "the main line"},
                                                                 {Leading::OtherTask, "another task"},
                                                                 {Leading::IdleTimer, "the idle timer"}};
        for (auto [way, name] : ways)
            if (const char* why = Leading::whyNot(way)) std::cout << name << " waits: the player " << why << "\n";
    }
    // Prints what the player has gained and lost since the last call.
    void tellGains() {
        Purse::Held held = Purse::held(), change = held;
        for (auto [cid, count] : had) change[cid] -= count;
        for (auto [cid, count] : change)
            if (count) std::cout << std::showpos << count << std::noshowpos << " of " << cid << "\n";
        had = held;
    }
    // Prints all visible texts of the topmost window, or of another part of the screen. A star marks what can be
    // tapped.
    void see(const std::string& path) {
        auto openWindows = windows();
        for (const Dialog* window : openWindows) std::cout << "window " << nameOf(*window) << "\n";
        const Node3D& from = !path.empty() && path != "all"         ? the(path)
                             : openWindows.empty() || path == "all" ? *UI3D::main().parent()
                                                                    : *openWindows.back();
        Parts parts = inReach(from);
        read(from, parts);
    }
    static void tellBlemishes() {
        for (const Dialog* window : windows())
            for (const std::string& blemish : blemishes(*window, true))
                std::cout << nameOf(*window) << ": " << blemish << "\n";
    }

    // Prints the texts of a node and of all nodes in it. A component that can be tapped gets a star and its
    // coordinates.
    static void read(const Node3D& node, const Parts& parts) {
        if (!node.visible()) return;
        bool reached = std::ranges::any_of(parts, [&](const auto& part) { return part.get() == &node; });
        auto* label = dynamic_cast<const UILabel*>(&node);
        auto* button = dynamic_cast<const UIButton*>(&node);
        std::string text = label ? label->text() : button ? button->label() : "";
        if (reached || !text.empty()) {
            std::cout << (reached ? "* " : "  ") << nameOf(node) << (text.empty() ? "" : "  " + text);
            if (reached) {
                UIPoint at = StageObj::toUI(UIMouseMgr::middleOf(dynamic_cast<const UIBase3D&>(node)));
                std::cout << "  @" << std::lround(at.x) << "," << std::lround(at.y);
            }
            std::cout << "\n";
        }
        if (!button)
            for (const auto& child : node.children()) read(*child, parts);
    }
    // Taps a component by its path, or a place by its coordinates.
    void tapAt() {
        std::string path = rest();
        double x, y;
        if (std::sscanf(path.c_str(), "%lf %lf", &x, &y) != 2) return void(tapAtOnce(path));
        DevicePoint place{x * StageObj::scaleX, y * StageObj::scaleY};
        touch(Input::Press, place);
        touch(Input::Release, place);
    }
    // Presses a finger on one place, moves it to another one and holds it there for some seconds.
    void slide() {
        auto place = [this] {
            double x = next<double>(), y = next<double>();
            return DevicePoint{x * StageObj::scaleX, y * StageObj::scaleY};
        };
        touch(Input::Press, place());
        DevicePoint to = place();
        touch(Input::Move, to);
        seconds(next<double>(1));
        touch(Input::Release, to);
    }
    // Holds a key for so many seconds.
    void hold(Key key, double time) {
        for (Input::Kind kind : {Input::KeyDown, Input::KeyUp}) {
            Input input{kind};
            input.key = key;
            game->window.happen(input);
            seconds(time);
            time = 0;
        }
    }
    // Prints the player's money and items as the server has them.
    void tellHeld() {
        const demo::Bag& bag = role().get<demo::Bag>();
        std::cout << role().record.yb << " ingots, " << bag.boundIngots << " bound ones, " << role().record.gift
                  << " coins\n";
        for (int32_t container : {SequenceUtil::sBag, SequenceUtil::sCangKu})
            for (const ItemRecord& item : bag.list(container).items)
                std::cout << "  " << item.seq << ": " << item.counts << " " << table("item")[item.cid].s("name") << " "
                          << item.cid << (item.bind ? ", bound" : "") << "\n";
    }
    // Replaces the main task by another one.
    void setTask() {
        endStory(role());
        role().get<demo::Tasks>().take(next());
    }
    // The id of the nearest monster. 0 if there is none.
    static int64_t nearestMonster() {
        auto monsters = ThingUtil::getThingsByKind(AnKind::MONSTER);
        auto distance = [](const Thing* monster) {
            return MapUtil::getPathDistance(avatar().pathPosition, monster->pathPosition);
        };
        auto nearest = std::ranges::min_element(monsters, {}, distance);
        return nearest == monsters.end() ? 0 : (*nearest)->key.id;
    }
    // Reads the body of a message from the rest of the line: texts, and numbers of 32 bits, or of 8, 16 or 64 bits with
    // "b", "s" or "l" behind them. "me", "him", "it" and "guild" stand for the ids of the player, of the second player,
    // of the nearest monster and of the player's guild.
    std::string restOfBody() {
        Writer body;
        for (std::string word; line >> std::quoted(word);) {
            int64_t number;
            std::istringstream digits(word);
            if (word == "me") body.put(myself().id);
            else if (word == "him") body.put(id);
            else if (word == "it") body.put(nearestMonster());
            else if (word == "guild") body.put(myself().familyId);
            else if (!(digits >> number)) body.put(word);
            else if (char size = static_cast<char>(digits.get()); size == 'l') body.put(number);
            else if (size == 's') body.put(static_cast<int16_t>(number));
            else if (size == 'b') body.put(static_cast<int8_t>(number));
            else body.put(static_cast<int32_t>(number));
        }
        return body.bytes;
    }
    // The second player sends a command. Prints the result of the answer.
    void letSecond() {
        if (!second) throw std::runtime_error("meet first");
        int32_t command = next();
        std::string body = restOfBody();
        Incoming answer(wire::answerTo(command));
        second->hear({answer});
        second->came.erase(answer);
        second->gate->Send(Message{{command}, body});
        seconds(.5);
        if (second->came.contains(answer)) std::cout << "answered " << second->came[answer].first.result() << "\n";
    }
    // Restarts the server. Copies the accounts into the file `copy` if it isn't empty.
    void restart(const std::string& copy) {
        startServer();
        if (!copy.empty()) writeFile(copy, *readFile(folder + "/accounts"));
    }
    // Advances the server's clock to this hour and minute of the day.
    void setClock() {
        constexpr int64_t day = 86'400'000, timeZone = 8 * 3'600'000;
        int hours = next(), minutes = next();
        int64_t wanted = (hours * 60ll + minutes) * 60'000, timeOfDay = (server->now() + timeZone) % day;
        server->advance((wanted - timeOfDay + day) % day);
        GlobalConfig::serverTime(server->now());
        for (auto& [account, other] : friends) other.play("clock " + line.str().substr(6), [&] { frames(); });
    }

    // Carries out a line, whose first word is `word`.
    void follow(const std::string& word) {
        if (word.ends_with(':')) {
            friendAccount = word.substr(0, word.size() - 1);
            return letFriend();
        }
        if (size_t equals = word.find('='); equals != word.npos)
            return device.set(word.substr(0, equals), word.substr(equals + 1));
        constexpr std::string_view withoutGame[] = {"enter", "login",   "sold", "meet",  "grown",
                                                    "days",  "restart", "web",  "clock", "born"};
        if (!game && !has(withoutGame, word)) throw std::runtime_error("enter or login first");
        if (word == "enter") {
            account = next(account);
            enterGame(account);
            if (int32_t level = next()) demo::OnOrder::all().at("level")(role(), {level});
        } else if (word == "login") {
            account = next<std::string>("");
            start(Value::object({{"userid", account}}));
        } else if (word == "sold") {
            account = next<std::string>("anna");
            start(Value::object({{"channel", account}}));
        } else if (word == "grown") {
            account = "test1";
            enterGrown(next(60));
        } else if (word == "leave") return stop();
        else if (word == "restart") return restart(next<std::string>());
        else if (word == "see") see(rest());
        else if (word == "blemishes") tellBlemishes();
        else if (word == "where") where();
        else if (word == "gained") tellGains();
        else if (word == "tap") tapAt();
        else if (word == "twice") tapTwice(rest());
        else if (word == "choose") choose(rest());
        else if (word == "map") tapMap({next(), next()});
        else if (word == "drag") {
            auto path = next<std::string>();
            double dx = next<double>(), dy = next<double>();
            drag(path, dx, dy);
        } else if (word == "type") {
            auto path = next<std::string>();
            type(path, rest());
        } else if (word == "open") {
            auto key = next<std::string>();
            Play::open(key, next());
        } else if (word == "page") {
            int32_t activity = next();
            auto window = next<std::string>("fuli");
            UIopenManager::closeDialog(window);
            UIopenManager::Open({.type = window, .action = MenuParams::OPEN, .tag = ActivityTag{activity}});
        } else if (word == "close") DialogManager::current().closeAll();
        else if (word == "wait") seconds(next<double>());
        else if (word == "live") live(next<double>(120));
        else if (word == "for") {
            auto path = next<std::string>();
            waitFor(path, next<double>(60));
        } else if (word == "picture") {
            auto name = next<std::string>("hand");
            picture(name);
            std::cout << "build/pictures/" << name << ".png\n";
        } else if (word == "meet") {
            account = "test1";
            meet();
        } else if (word == "second") letSecond();
        else if (word == "script") {
            ScriptValue value = Script::eval(rest());
            std::cout << (value.object() ? Script::encode(value) : value.text()) << "\n";
        } else if (word == "execute") Script::execute(rest());
        else if (word == "tell") {
            int32_t message = next();
            std::string body = restOfBody();
            constexpr int32_t firstOfChat = 900000;
            (message < firstOfChat ? role().gate : role().chat)->send(Message{{message}, body});
            seconds(.5);
        } else if (word == "ask") {
            int32_t command = next();
            ConnectionManager::getConnection().Send(Message{{command}, restOfBody()});
            seconds(.5);
        } else if (word == "clock") setClock();
        else if (word == "days") passDays(next());
        else if (word == "go") {
            int32_t scene = next();
            if (!take(role(), scene, {next(), next()})) throw std::runtime_error("the role can't enter this scene");
            seconds(1);
        } else if (word == "holds") tellHeld();
        else if (word == "kill") killAll(role());
        else if (word == "did") {
            auto deed = static_cast<demo::Deed>(next());
            int32_t what = next(), times = next(1);
            demo::did(role(), deed, what, times);
            seconds(.5);
        } else if (word == "born") {
            auto his = next<std::string>();
            server->accounts.createRole(server->accounts[his], {his, 1, next(1)});
        } else if (word == "task") setTask();
        else if (word == "hurt") hurt(role(), next(50));
        else if (word == "guild") makeGuild(role());
        else if (word == "key") {
            auto code = static_cast<Key>(next());
            hold(code, next<double>(.1));
        } else if (word == "slide") slide();
        else if (word == "away") {
            game->window.happen({Input::Background});
            seconds(next<double>());
            game->window.happen({Input::Foreground});
        } else if (word == "size") {
            int width = next(1280), height = next(720);
            game->window.resize(width, height);
        } else if (word == "gpu") Engine3D::isSoftware = false;
        else if (word == "lose") game->window.loseContext();
        else if (word == "web") {
            auto page = next<std::string>();
            server->pages[page] = parseJson(rest()).value_or(Value());
        } else if (word == "cut") server->drop(static_cast<demo::Door>(next(1)));
        else if (word == "lost") role().gate->drop();
        else if (word == "delay") server->line.delay = next();
        else if (word == "hold") server->held.insert(Incoming(next()));
        else if (word == "refuse") {
            Incoming answer(next());
            server->refused[answer] = next(-1);
        } else if (word == "let") endTrouble(*server);
        else order(word);
        if (game) frames(10);
    }
};

// Reads lines until the input ends, and prints a "." after each of them. A line is an order for the player, which
// follow() carries out. In the process of a friend the line can also be Friend::frame: then the game runs one frame.
TEST_F(Hand, Plays) {
    for (std::string said; std::getline(std::cin, said);) {
        line = std::istringstream(said);
        friendAccount.clear();
        try {
            auto word = next<std::string>();
            onlyRunsFrame = word == Friend::frame;
            if (onlyRunsFrame) frames();
            else follow(word);
        } catch (const testing::AssertionException&) {  // Play has printed the reason
            std::cout << "FAILED: " << said << "\n";
        } catch (const std::exception& e) { std::cout << "FAILED: " << e.what() << "\n"; }
        std::cout << "." << std::endl;
    }
}

}  // namespace

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    if (count > 1) Hand::name = arguments[1];
    return RUN_ALL_TESTS();
}
