#pragma once
#include "Bag.h"
#include "base/lists.h"
#include "base/Log.h"
#include "base/number.h"
#include "base/random.h"
#include "child/screen.h"
#include "child/trouble.h"
#include "combat/events.h"
#include "engine/text/TextField.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "OnCommand.h"
#include "OnOrder.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/TabPane.h"
#include "session/hud/barButtons.h"
#include "session/hud/menuButtons.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/List.h"
#include "velm/StageObj.h"
#include "velm/TextInput.h"
#include "velm/UI3D.h"
#include "velm/UIButton.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/replication/messages.h"

#include <chrono>
#include <random>

// Plays the game at random, like a child at the screen: opens all windows, taps and drags whatever lies in them,
// sometimes with a double tap, while the contents of the bag change. In a long run connections are lost, commands are
// refused and the role dies, too. All errors that the game logs fail the test. Each tap is printed, and the same seed
// leads to the same taps.

inline double minutes = 0;  // how long to play; with 0 each window is opened once
inline unsigned seed = 1;
inline Value display = Value::object({{"phone", 1}});  // on a phone the role is moved by a virtual stick
constexpr int32_t home = 10100;
// The game opens these windows itself, or an NPC or another player does. They need to be told what they are about, so
// the test doesn't open them.
constexpr std::string_view gameOpens[] = {
    "TongTianTaChengGuan", "offline",         "lchuwei",       "npc",
    "kuafutongchenggong",  "kuafutongshibai", "daojishi",      "wakuang",
    "xuanzejiangli",       "saijitishi",      "renwu",         "jiaoyi",
    "otherinfo",           "chaojijingyan",   "chaojineigong", "zhishengping",
    "xiuluochest",
};

// Something to open: a window by its key, or the talk with an NPC by the NPC's number. `scene` is 0 for a window.
struct Way {
    std::string name;
    int32_t scene = 0;
    Cell cell{};
};

// All windows and all NPCs. With the launch parameter "panel" only that window.
inline std::vector<Way> allWays() {
    std::vector<Way> all;
    for (const PanelKey& panel : panels())
        if (!std::ranges::count(gameOpens, panel.key)) all.push_back({std::string(panel.key)});
    if (std::string only = display.s("panel"); !only.empty()) return {{only}};
    std::ranges::sort(all, {}, &Way::name);
    for (const auto& scene : table("scene").fields())
        for (const auto& npc : scene.value["npc"].fields())
            all.push_back({std::string(npc.name()),
                           toInt(toNumber(scene.name())),
                           {npc.value.i("posX"), npc.value.i("posY") + 1}});
    return all;
}

// `GetParam()` is the level of the role.
struct Child : Play, testing::WithParamInterface<int> {
    struct Tapped {
        int all = 0, idle = 0;  // the number of taps, and after how many of them nothing has changed
    };
    static inline std::map<std::string, Tapped> taps;  // by the name of the button
    static inline std::set<std::string> known;         // the faults that were reported already
    static inline Child* playing = nullptr;

    const std::chrono::steady_clock::time_point began = std::chrono::steady_clock::now();
    std::mt19937 random{seed * 100 + static_cast<unsigned>(GetParam())};
    std::string last = "the start";    // what the player has done last, for the report of a fault
    std::set<const Node3D*> restless;  // components that move or change by themselves
    std::map<std::string, int> tried;  // how often each component was tapped
    bool isInTrouble = false;          // the test disturbs the game on purpose, so some errors are expected

    Child() {
        playing = this;
        device = display;
        drawnOnceIn = 2;
        randomRow.seed(random());
        demo::lots().seed(seed);  // the role's class and name are random, too
        Log::send = [](Log::Severity severity, const std::string& line) {
            if (severity != Log::Info && !playing->isMeant(line)) playing->found(line.substr(line.find(']') + 1));
        };
    }
    ~Child() override { Log::send = nullptr; }

    // Reports a fault, each only once.
    void found(const std::string& what) {
        if (known.insert(what).second)
            ADD_FAILURE() << what << "\n  after " << last << ", level " << GetParam() << ", seed " << seed;
    }
    // Whether the logged error is expected: while the test disturbs the game, lost connections, refused commands and
    // buttons that wait for an answer in vain are logged.
    bool isMeant(const std::string& line) const {
        constexpr const char* told[] = {"连接错误", "没有被处理", "never answered"};
        return isInTrouble && any(told, [&](const char* word) { return line.find(word) != line.npos; });
    }
    static void say(const std::string& text) {
        std::printf("  %s\n", text.c_str());
        std::fflush(stdout);
    }
    // A random number from 0 to `end` - 1.
    size_t below(size_t end) { return random() % end; }
    // Returns true at random, in one of `chances` cases.
    bool oneIn(size_t chances) { return !below(chances); }

    // The tabs of a window. Null if it has none: some windows have a menu beside the page instead.
    static TabPane* tabPaneOf(const Node3D& window) {
        for (const auto& child : window.children())
            if (auto* tabs = dynamic_cast<TabPane*>(child.get())) return tabs;
        return nullptr;
    }
    static List* menuOf(const Node3D& node) {
        auto* list = dynamic_cast<const List*>(&node);
        if (!node.visible() || list)
            return list && nameOf(node).ends_with("btnbox") ? const_cast<List*>(list) : nullptr;
        for (const auto& child : node.children())
            if (List* menu = menuOf(*child)) return menu;
        return nullptr;
    }
    // The number of tabs or rows of the menu, at least 1.
    static int tabsOf(const Node3D& window) {
        int count = 0;
        if (const TabPane* tabs = tabPaneOf(window))
            while (tabs->getBut(count)) ++count;
        else if (const List* menu = menuOf(window)) count = menu->length();
        return std::max(count, 1);
    }
    static void turnTo(const Node3D& window, int tab) {
        if (List* menu = tabPaneOf(window) ? nullptr : menuOf(window); menu && tab < menu->length()) menu->choose(tab);
    }

    void enter() { enterGame("test1"); }
    // Enters the game and gives the role the level, some money and, from level 45 on, a guild.
    void grow() {
        enter();
        demo::OnOrder::all().at("level")(role(), {GetParam()});
        for (int32_t money : {1, 2, 3}) role().get<demo::Bag>().give(money, 100000);
        if (GetParam() >= 45) makeGuild(role());
        seconds(2);
    }
    // Like grow(), but the role also has everything that players of this level usually have, and the main task no
    // longer leads it through the world.
    void growUp() {
        enterGrown(GetParam());
        grow();
        endStory(role());
        leave();
    }
    // Fills the bag with money and random items, but leaves some slots empty.
    void becomeRich() {
        auto& bag = role().get<demo::Bag>();
        for (int32_t money : {1, 2, 3}) bag.give(money, 5'000'000);
        const auto& items = table("item").fields();
        while (bag.hasRoom(30))
            if (const auto& item = items[below(items.size())]; item.value.i("color")) bag.give(item.key.i(), 50);
        seconds(2);
        closePanels();
    }
    // The items and the money that a player has: the count, by the number of the kind.
    using Held = std::map<int32_t, int64_t>;
    static constexpr int32_t firstItem = 100;  // money has lower numbers
    static Held heldBy(demo::Role& role) {
        auto& bag = role.get<demo::Bag>();
        Held held;
        for (int32_t money = 1; money < 100; ++money) held[money] = bag.count(money);
        const Value savedBag = demo::toRow(bag);
        for (const Value& item : savedBag[0].items()) held[item[1].i()] += item[2].i();
        return held;
    }
    // Turns off the automatic use and purchase of potions and scrolls, so that only taps cost something.
    static void drinkNothing() {
        for (auto buys : {FuzhuDatacontrol::autoYao, FuzhuDatacontrol::autoHeroYao, FuzhuDatacontrol::autoBuyBack,
                          FuzhuDatacontrol::autoBuyChuan})
            FuzhuDatacontrol::arr[buys] = 0;
        SendEvent(Events::s_savefuzhudata);  // so that it is still off after a lost connection
    }
    // A short tap on the middle of a component, without waiting for the reaction.
    void tapMiddle(const UIBase3D& part) {
        DevicePoint place = UIMouseMgr::middleOf(part);
        touch(Input::Press, place);
        touch(Input::Release, place);
    }
    // Taps a button, confirms the question that follows, and returns what the player has got and, as negative counts,
    // what he has paid. It is a fault if the window and the question didn't say the amount of money that was taken.
    Held pay(const UIBase3D& part) {
        // The price of these buttons isn't checked, because they give some of the money back at once, or take it in
        // several steps.
        constexpr std::string_view withoutPrice[] = {"kaifu_yueka/but_jl", "zb_qiangh_1/but_zdqianghua"};
        Held before = heldBy(role()), change;
        std::string shownTexts = textsOn(DialogManager::current());
        bool mustBeSaid = !any(withoutPrice, [&](std::string_view name) { return nameOf(part).ends_with(name); });
        tapMiddle(part);
        seconds(.5);
        if (isShown(yes) && isInReach(the(yes))) {
            shownTexts += textsOn(DialogManager::current());
            Play::tap(yes);
        }
        seconds(1);
        settle();
        if (!isPlaying()) return change;
        for (auto [cid, count] : heldBy(role())) change[cid] = count;
        for (auto [cid, count] : before) change[cid] -= count;
        std::erase_if(change, [](const auto& item) { return !item.second; });
        for (auto [cid, more] : change)
            if (cid < firstItem && more < -1 && mustBeSaid && !names(shownTexts, -more))
                found(last + " takes " + std::to_string(-more) + " of " + std::to_string(cid) +
                      ", which the window didn't say");
        return change;
    }
    // Adds a random item to the bag or takes one out of it, as other players or the game may do at any time.
    void changeBag() {
        purse.noteTap();
        auto& bag = role().get<demo::Bag>();
        std::vector<Value::Field> obtainable;  // items without a colour are for heroes only
        for (const auto& item : table("item").fields())
            if (item.value.i("color")) obtainable.push_back(item);
        if (oneIn(2))
            bag.give(toInt(toNumber(obtainable[below(obtainable.size())].name())), 1 + static_cast<int64_t>(below(5)));
        else if (auto owned = bag.list(SequenceUtil::sBag).items; !owned.empty())
            bag.take(owned[below(owned.size())].seq, 1, Went::Spent);
    }
    bool isPlaying() {
        demo::Peer* gate = server->accounts["test1"].gate;
        return hasSession() && gate && gate->role && gate->role->gate;
    }
    // Brings the server's clock to so many seconds before midnight.
    void goToMidnight(int32_t secondsBefore) {
        constexpr int64_t day = 86'400, timeZone = 8 * 3600;
        int64_t secondOfDay = (server->now() / 1000 + timeZone) % day;
        server->advance((day - secondOfDay - secondsBefore) * 1000);
    }
    // Waits until the role is in a scene again. If a tap has led out of the game, the player logs in again.
    void settle() {
        if (isInTrouble) return;
        if (!hasSession()) {
            say("comes back");
            enter();
        }
        until("the scene is ready", [&] {
            return isPlaying() && session<MapData>().sceneReady && MapUtil::here() == role().record.sceneId &&
                   !isShown("ScenceLoading");
        });
    }

    // Taps a component, sometimes twice. Returns whether anything on the screen has changed.
    bool tap(const std::shared_ptr<UIBase3D>& part) {
        std::string name = nameOf(*part);
        say(name);
        last = name;
        Picture calm = look();
        frames(4);
        Picture before = look();
        restless.merge(changes(calm, before));
        if (!part->scene()) return true;
        DevicePoint place = UIMouseMgr::middleOf(*part);
        bool isButton = part->hasClickHandler() || dynamic_cast<const UIButton*>(part.get());
        int times = oneIn(6) ? 2 : 1;
        for (int i = 0; i < times; ++i) {
            touch(Input::Press, place);
            touch(Input::Release, place);
        }
        if (TextInput::focused()) write();
        bool changed = times > 1;  // the second tap may undo the first one, so this isn't checked
        for (int i = 0; i < 5 && !changed; ++i) {
            frames(10);
            Picture after = look();
            changed = std::ranges::any_of(changes(before, after),
                                          [&](const Node3D* node) { return !restless.contains(node); });
        }
        for (char& digit : name)
            if (digit >= '0' && digit <= '9') digit = '#';
        if (isButton && !isInTrouble) {
            ++taps[name].all;
            taps[name].idle += !changed;
        }
        read(*UI3D::main().parent());
        settle();
        return changed;
    }
    // Types something into the focused text field.
    void write() {
        constexpr const char* words[] = {"1", "999999999999", "你好", "-5", "<b>"};
        Input input{Input::Text};
        input.text = words[below(std::size(words))];
        game->window.happen(input);
        frames(2);
        press(Key::Back);
    }
    // Drags a random component, or the world, to a random place.
    void drag() {
        auto part = oneIn(3) ? nullptr : choose();
        DevicePoint from = part ? UIMouseMgr::middleOf(*part) : somewhere(), to = somewhere();
        last = "dragging " + (part ? nameOf(*part) : "the world");
        say(last);
        touch(Input::Press, from);
        size_t steps = 1 + below(30);
        for (size_t i = 1; i <= steps; ++i) {
            double way = static_cast<double>(i) / static_cast<double>(steps);
            touch(Input::Move, {from.x + (to.x - from.x) * way, from.y + (to.y - from.y) * way});
        }
        touch(Input::Release, to);
        frames(20);
        settle();
    }
    DevicePoint somewhere() {
        return {StageObj::screenResolutionX * static_cast<double>(below(100)) / 100,
                StageObj::screenResolutionY * static_cast<double>(below(100)) / 100};
    }

    // Plays on while connections fail or commands are refused, often on the way to another scene. Afterwards the game
    // must work as before.
    void suffer() {
        isInTrouble = true;
        if (oneIn(2)) wander();
        befall();
        for (int i = 0; i < 8 && hasSession(); ++i) {
            if (oneIn(8) && isPlaying()) wander();
            if (oneIn(8) && isPlaying()) befall();
            if (auto part = choose()) tap(part);
        }
        endTrouble(*server);
        seconds(2);
        isInTrouble = false;
        settle();
    }
    void wander() {
        const auto& scenes = table("scene").fields();
        try {
            role().get<demo::Player>().travel(scenes[below(scenes.size())].key.i(), Cell{});
        } catch (const demo::Refused&) {}  // some scenes can't be entered without a ticket
        frames(static_cast<int>(below(30)));
    }
    // Disturbs the game: late answers, refused commands, the role's death, the app in the background or a lost
    // connection.
    void befall() {
        switch (below(5)) {
            case 0: server->line.delay = static_cast<int32_t>(below(1000)); return say("answers are late");
            case 1: refuse(); return say("the server refuses");
            case 2: hurt(role(), 100); return say("he dies");
            case 3: return lookAway();
        }
        size_t door = below(demo::doors);
        server->drop(static_cast<demo::Door>(door));
        say("link " + std::to_string(door) + " is cut");
    }
    // The app is in the background for up to 40 seconds. After half a minute the game closes its connections.
    void lookAway() {
        say("he looks away");
        game->window.happen({Input::Background});
        seconds(static_cast<double>(below(40)));
        game->window.happen({Input::Foreground});
    }
    // Lets the server refuse about half of all commands.
    void refuse() {
        constexpr int32_t notEnough = -1405, firstOfPlay = 100100, lastOfPlay = 199998;
        for (const auto& [command, answer] : demo::OnCommand::all())
            if (firstOfPlay <= command && command <= lastOfPlay && oneIn(2))
                server->refused[Incoming(wire::answerTo(command))] = notEnough;
        // The answers to these two commands also tell the client in which scene the role is, so they aren't refused.
        server->refused.erase(goToScene);
        server->refused.erase(Events::player_fuhuo);
    }

    // Looks for texts with a missing value, such as "{0}" or "NaN".
    void read(const Node3D& node) {
        if (!node.visible()) return;
        if (auto* label = dynamic_cast<const UILabel*>(&node); label && !dynamic_cast<const TextInput*>(label)) {
            const std::string& text = label->nativeText.text();
            for (const char* sign : {"{0}", "{1}", "{2}", "undefined", "NaN", "nan", "null", "inf"})
                if (text.find(sign) != text.npos) found(nameOf(*label) + " reads " + text);
        }
        for (const auto& child : node.children()) read(*child);
    }

    // Chooses what to tap next, mostly the component that was tapped least often: one of the top window, or without a
    // window one of the main screen.
    std::shared_ptr<UIBase3D> choose() {
        auto tappable = [] { return inReach(windows().empty() ? *UI3D::main().parent() : DialogManager::current()); };
        Parts parts = tappable();
        bool isOnlyRead = !windows().empty() && !any(parts, isButton);  // such as a tip
        if (isOnlyRead && oneIn(2)) {
            touchBeside();
            parts = tappable();
        }
        if (!oneIn(10)) std::erase_if(parts, [](const auto& part) { return isCross(*part); });
        if (parts.empty()) return nullptr;
        std::ranges::shuffle(parts, random);
        if (oneIn(5)) return parts.front();
        return *std::ranges::min_element(parts, {}, [&](const auto& part) { return tried[nameOf(*part)]; });
    }

    // Taps `count` components. Components that move by themselves are noted first, so that their movement doesn't count
    // as a reaction.
    void explore(int count) {
        restless.clear();
        Picture calm = look();
        for (int i = 0; i < 5; ++i) {
            frames(13);
            Picture next = look();
            restless.merge(changes(calm, next));
            calm = std::move(next);
        }
        for (int i = 0; i < count; ++i) {
            if (oneIn(8)) changeBag();
            if (oneIn(8)) drag();
            if (minutes > 0 && oneIn(30)) suffer();
            auto part = choose();
            if (!part) return;
            ++tried[nameOf(*part)];
            tap(part);
        }
    }

    // The button that confirms a question, and the one that chooses the first of the role's two classes. This choice
    // must be made, and is asked twice.
    static constexpr const char *yes = "xinxitishi/but_1", *firstClass = "xuanzezhiye/but_xz1";
    // Windows with these buttons have no other way to close them.
    static constexpr const char* answers[] = {"huodongqianwang/btn_quxiao", "fuhuo/but_1", "xingyundabao1/btn_zidong",
                                              "lixianjingyan/btn_chongzhi"};
    static bool isButton(const std::shared_ptr<UIBase3D>& part) { return dynamic_cast<UIButton*>(part.get()); }
    // Whether this button starts something that is repeated until it is stopped, such as automatic training.
    static bool goesOn(const UIBase3D& part) {
        auto* button = dynamic_cast<const UIButton*>(&part);
        return button && button->label().starts_with("自动");
    }
    // The names of the buttons in the open windows, except those that close a window.
    static std::set<std::string> buttons() {
        std::set<std::string> names;
        for (const auto& part : inReach(DialogManager::current()))
            if (isButton(part) && !isCross(*part)) names.insert(nameOf(*part));
        return names;
    }
    // The component with this name in the open windows. Null if it can't be tapped.
    static std::shared_ptr<UIBase3D> find(const std::string& name) {
        Parts parts = inReach(DialogManager::current());
        auto found = std::ranges::find_if(parts, [&](const auto& part) { return nameOf(*part) == name; });
        return found == parts.end() ? nullptr : *found;
    }
    // Closes all windows as a player would: by the cross, by a tap beside the window, or by any other button. It is a
    // fault if a window stays. Then the role returns to the village.
    void leave() {
        auto isWithinReach = [this](const char* path) { return isShown(path) && isInReach(the(path)); };
        const Dialog* stays = nullptr;  // the window that a tap beside it hasn't closed
        for (int i = 0; i < 30 && !windows().empty(); ++i) {
            Dialog& top = *windows().back();
            Parts parts = inReach(top);
            if (any(parts, isButton)) drop(parts, [](const auto& part) { return !isButton(part); });
            auto way = std::ranges::find_if(parts, [](const auto& part) { return isCross(*part); });
            last = "leaving " + nameOf(top);
            if ((i > 9 || isShown(firstClass)) && isWithinReach(yes)) Play::tap(yes);
            else if (isWithinReach(firstClass)) Play::tap(firstClass);
            else if (way != parts.end()) tap(*way);
            else if (!parts.empty() && stays == &top) {
                stays = nullptr;
                tap(parts[below(parts.size())]);
            } else {
                stays = &top;
                touchBeside();
            }
            seconds(.5);
        }
        for (const Dialog* window : windows()) found(nameOf(*window) + " can't be left");
        DialogManager::current().closeAll();
        DialogManager::current().getTopBox().removeAllChild();
        frames(10);
        if (MapUtil::here() != home) goHome();
    }
    // Closes all windows directly, again and again, because closing one may open another that has waited for it.
    void closePanels() {
        for (int i = 0; i < 20 && !windows().empty(); ++i) {
            if (isShown(firstClass))
                for (const char* button : {firstClass, yes, yes}) {
                    Play::tap(button);
                    seconds(.5);
                }
            for (const char* button : answers)
                if (isShown(button) && isInReach(the(button))) Play::tap(button);
            // Gives the same reason as the cross of the window does, because some windows react to it.
            for (Dialog* window : windows()) window->close("close");
            DialogManager::current().closeAll();
            DialogManager::current().getTopBox().removeAllChild();
            for (int left = 20; left && !windows().empty(); --left) frames(5);  // some have a closing animation
        }
        for (const Dialog* window : windows()) found(nameOf(*window) + " stays");
    }
    // Brings the role to the village, in a long run sometimes while the game is disturbed.
    void goHome() {
        isInTrouble = minutes > 0 && oneIn(4);
        if (isInTrouble) befall();
        until("he plays", [&] { return isPlaying(); });
        auto go = [this] { demo::OnOrder::all().at("go")(role(), {home, 0, 0}); };
        go();
        until("he is at home", [&] {
            if (!isPlaying() || !session<MapData>().sceneReady) return false;
            // A battle that the player has joined may have called the role away.
            if (role().record.sceneId != home) go();
            return MapUtil::here() == home && !isShown("ScenceLoading");
        });
        endTrouble(*server);
        if (isInTrouble) seconds(2);  // until the client has noticed the lost connections
        isInTrouble = false;
    }

    // Lets the server refuse all commands of the game, but not those of the login.
    void refuseAll() {
        constexpr int32_t notEnough = -1405, firstOfPlay = 100100, lastOfPlay = 199998;
        for (const auto& [command, answer] : demo::OnCommand::all())
            if (firstOfPlay <= command && command <= lastOfPlay)
                server->refused[Incoming(wire::answerTo(command))] = notEnough;
    }
    void openTab(const std::string& panel, int tab) {
        closePanels();
        if (MapUtil::here() != home) goHome();
        open(panel, tab);
        if (Dialog* window = UIopenManager::getDiaog(panel); window && window->isPopup()) turnTo(*window, tab);
        seconds(.5);
    }
    // Calls `use` once for each button of each tab of each window. In a short run only for one button in four.
    template <class F> void eachButton(F use) {
        auto isChosen = [this] { return minutes > 0 || oneIn(4); };
        for (const Way& way : allWays()) {
            if (way.scene) continue;
            std::set<std::string> tried;
            drinkNothing();  // the last window may have turned it on
            openTab(way.name, 0);
            int tabs = windows().empty() ? 0 : tabsOf(*windows().back());
            for (int tab = 0; tab < tabs; ++tab) {
                if (tabs > 10 && !isChosen()) continue;
                openTab(way.name, tab);
                // Two activities of a menu may have the same page.
                const Dialog* window = UIopenManager::getDiaog(way.name);
                std::string page = window && !tabPaneOf(*window) ? " of " + std::to_string(tab) : "";
                for (const std::string& name : buttons())
                    if (tried.insert(name + page).second && isChosen()) use(way.name, tab, name);
            }
        }
    }
    // Opens a window by its button on the main screen, or directly if there is none, or talks to an NPC.
    void follow(const Way& way) {
        std::puts(way.name.c_str());
        last = "opening " + way.name;
        if (way.scene) talk(way);
        else if (!pressFor(way.name)) UIopenManager::Open({way.name, 0, MenuParams::OPEN});
    }
    void talk(const Way& npc) {
        if (!take(role(), npc.scene, npc.cell)) return;
        until("he is beside " + npc.name,
              [&] { return MapUtil::here() == role().record.sceneId && session<MapData>().sceneReady; });
        if (MapUtil::here() != npc.scene) return;  // a dungeon that the player has joined has begun
        seconds(.5);
        Hooks::checkNpc(toInt(toNumber(npc.name)));
        seconds(.5);
    }
    // Taps a button of the main screen. Returns false if it isn't shown or is covered. It is a fault if nothing
    // happens, also at a second try.
    bool tapIfShown(const std::string& path) {
        if (!isShown(path)) return false;
        auto part = std::dynamic_pointer_cast<UIBase3D>(the(path).self());
        if (!part->uirect || !isInReach(*part)) return false;
        if (tap(part)) return true;
        seconds(4);
        restless.clear();  // a short message may have covered the reaction
        if (!tap(part)) found(path + " does nothing");
        return true;
    }
    // Taps the button of the main screen that opens this window. Returns false if there is none.
    bool pressFor(std::string_view key) {
        for (const BarButton& button : barButtons)
            if (button.key == key && tapIfShown(std::string("youshang/") + button.name)) return true;
        for (const MenuButton& button : menuButtons) {
            if (button.key != key) continue;
            std::string path = openRow(
                button, [this](const std::string& part) { return isShown(part); },
                [this](const std::string& part) {
                    tapIfShown(part);
                    seconds(.5);
                });
            if (tapIfShown(path)) return true;
        }
        return false;
    }
};
