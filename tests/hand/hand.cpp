// The game by hand, a line at a time: tools/hand says how. Time passes only while a line is carried out.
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
    static inline std::string name;  // of the friend who plays in this process
    std::string account = name.empty() ? "test1" : name;
    std::istringstream line;
    std::map<std::string, Friend> friends;  // by their accounts
    std::string who;                        // of them, for whom the line is
    Purse::Held had;                        // when he was last asked
    bool isTurn = false;                    // of one who only goes along while another plays

    Hand() {  // else all friends would be given the same name
        if (!name.empty()) randomRow.seed(static_cast<uint32_t>(std::hash<std::string>()(name)));
    }

    // All live in the same frame: whoever plays waits until the others begin it as well.
    void turn() override {
        if (!name.empty()) {
            std::string begun;
            if (!isTurn) std::cout << Friend::frame << std::endl, std::getline(std::cin, begun);
            return;
        }
        for (auto& [account, other] : friends) other.goOn();
        Play::turn();
    }
    void letFriend() {
        Friend& his = friends.try_emplace(who, who).first->second;
        auto does = [&](const std::string& what) { his.play(what, [&] { frames(); }); };
        std::string what = rest();
        line = std::istringstream(what);
        auto word = next<std::string>();
        constexpr std::string_view begins[] = {"enter", "login", "sold", "grown"},
                                   ofServer[] = {"go", "task", "kill", "did", "hurt", "tell", "lost", "holds", "guild"};
        if (has(begins, word)) {  // the server may have begun anew
            std::string web = "=http://127.0.0.1:" + server->ports().s("web") + "/";
            for (const char* setting : {"mc_res", "mc_server", "res"}) does(setting + web);
            does("port=" + std::to_string(server->port(demo::Door::Login)));
            does("chatport=" + std::to_string(server->port(demo::Door::Chat)));
        }
        if (word == "grown") {
            does("enter");
            does("leave");
            server->step();
            grow(*server->accounts[who].roles[0], next(60));
            does("enter");
        } else if (has(ofServer, word) || demo::OnOrder::find(word)) follow(word);
        else does(what);
    }

    template <class T = int32_t> T next(T otherwise = {}) {
        T value;
        return line >> value ? value : otherwise;
    }
    std::string rest() {
        std::string text;
        std::getline(line >> std::ws, text);
        return text;
    }

    demo::Role& role() {
        demo::Account& his = server->accounts[who.empty() ? account : who];
        if (!his.gate || !his.gate->role) throw std::runtime_error("he isn't in the game");
        return *his.gate->role;
    }
    void order(const std::string& word) {
        auto run = demo::OnOrder::find(word);
        if (!run) throw std::runtime_error("no such order: " + word);
        int32_t first = next(), second = next(), third = next();
        (*run)(role(), {first, second, third});
        seconds(1);
    }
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
    // What he has gained and lost since he was last asked.
    void tellGains() {
        Purse::Held now = Purse::held(), change = now;
        for (auto [cid, count] : had) change[cid] -= count;
        for (auto [cid, count] : change)
            if (count) std::cout << std::showpos << count << std::noshowpos << " of " << cid << "\n";
        had = now;
    }
    // Every text, and with a star what a finger reaches; of the topmost window, or of all that there is.
    void see(const std::string& what) {
        auto all = windows();
        for (const Dialog* window : all) std::cout << "window " << nameOf(*window) << "\n";
        const Node3D& from = !what.empty() && what != "all" ? the(what)
                             : all.empty() || what == "all" ? *UI3D::main().parent()
                                                            : *all.back();
        Parts parts = inReach(from);
        read(from, parts);
    }
    static void tellBlemishes() {
        for (const Dialog* window : windows())
            for (const std::string& blemish : blemishes(*window, true))
                std::cout << nameOf(*window) << ": " << blemish << "\n";
    }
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
    void tapAt() {
        std::string path = rest();
        double x, y;
        if (std::sscanf(path.c_str(), "%lf %lf", &x, &y) != 2) return void(tapAtOnce(path));
        DevicePoint place{x * StageObj::scaleX, y * StageObj::scaleY};
        touch(Input::Press, place);
        touch(Input::Release, place);
    }
    // A finger that comes down at one place, and rests at another for some seconds.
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
    void hold(Key key, double time) {
        for (Input::Kind kind : {Input::KeyDown, Input::KeyUp}) {
            Input input{kind};
            input.key = key;
            game->window.happen(input);
            seconds(time);
            time = 0;
        }
    }
    // By what the server has of him.
    void tellHeld() {
        const demo::Bag& bag = role().get<demo::Bag>();
        std::cout << role().record.yb << " ingots, " << bag.boundIngots << " bound ones, " << role().record.gift
                  << " coins\n";
        for (int32_t container : {SequenceUtil::sBag, SequenceUtil::sCangKu})
            for (const ItemRecord& item : bag.list(container).items)
                std::cout << "  " << item.seq << ": " << item.counts << " " << table("item")[item.cid].s("name") << " "
                          << item.cid << (item.bind ? ", bound" : "") << "\n";
    }
    // His way through the story goes on there.
    void setTask() {
        endStory(role());
        role().get<demo::Tasks>().take(next());
    }
    static int64_t nearestMonster() {
        auto all = ThingUtil::getThingsByKind(AnKind::MONSTER);
        auto distance = [](const Thing* monster) {
            return MapUtil::getPathDistance(avatar().pathPosition, monster->pathPosition);
        };
        auto nearest = std::ranges::min_element(all, {}, distance);
        return nearest == all.end() ? 0 : (*nearest)->key.id;
    }
    // Numbers, of other sizes with "b", "s" or "l" behind them; texts; and "me", "him", "it" and "guild" for the ids of
    // who stands at the screen, of the second player, of the nearest monster, and of the guild of the first.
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
    void restart(const std::string& copy) {
        startServer();
        if (!copy.empty()) writeFile(copy, *readFile(folder + "/accounts"));
    }
    void setClock() {
        constexpr int64_t day = 86'400'000, zone = 8 * 3'600'000;
        int hours = next(), minutes = next();
        int64_t wanted = (hours * 60ll + minutes) * 60'000, now = (server->now() + zone) % day;
        server->advance((wanted - now + day) % day);
        GlobalConfig::serverTime(server->now());
        for (auto& [account, other] : friends) other.play("clock " + line.str().substr(6), [&] { frames(); });
    }

    void follow(const std::string& word) {
        if (word.ends_with(':')) {
            who = word.substr(0, word.size() - 1);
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
            if (!take(role(), scene, {next(), next()})) throw std::runtime_error("he may not be there");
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

TEST_F(Hand, Plays) {
    for (std::string said; std::getline(std::cin, said);) {
        line = std::istringstream(said);
        who.clear();
        try {
            auto word = next<std::string>();
            isTurn = word == Friend::frame;
            if (isTurn) frames();
            else follow(word);
        } catch (const testing::AssertionException&) {  // Play has said why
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
