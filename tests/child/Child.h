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

// Opens all windows, taps whatever can be tapped, sometimes twice in a row, and drags what lies there, in an order
// drawn from a seed, while the bag changes behind it. Who plays for long also loses his links, is refused, and dies.
// Each tap is written down, and the same seed leads there again.
inline double minutes = 0;  // 0: each level has a short life, in which it sees everything once
inline unsigned seed = 1;
inline Value display = Value::object({{"phone", 1}});  // a phone has the stick
constexpr int32_t home = 10100;
// These come by themselves or from somebody in the world, with what they are about.
constexpr std::string_view gameOpens[] = {
    "TongTianTaChengGuan", "offline",         "lchuwei",       "npc",
    "kuafutongchenggong",  "kuafutongshibai", "daojishi",      "wakuang",
    "xuanzejiangli",       "saijitishi",      "renwu",         "jiaoyi",
    "otherinfo",           "chaojijingyan",   "chaojineigong", "zhishengping",
    "xiuluochest",
};

// A panel by its key, or an NPC by his number.
struct Way {
    std::string name;
    int32_t scene = 0;
    Cell cell{};
};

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

struct Child : Play, testing::WithParamInterface<int> {
    struct Tapped {
        int all = 0, idle = 0;  // how many, and after how many of them nothing changed
    };
    static inline std::map<std::string, Tapped> taps;
    static inline std::set<std::string> known;  // what was found
    static inline Child* playing = nullptr;

    const std::chrono::steady_clock::time_point began = std::chrono::steady_clock::now();
    std::mt19937 random{seed * 100 + static_cast<unsigned>(GetParam())};
    std::string last = "the start";
    std::set<const Node3D*> restless;  // what moves without being touched
    std::map<std::string, int> tried;
    bool isInTrouble = false;

    Child() {
        playing = this;
        device = display;
        drawnOnceIn = 2;
        randomRow.seed(random());
        demo::lots().seed(seed);  // his class and name are drawn as well
        Log::send = [](Log::Severity severity, const std::string& line) {
            if (severity != Log::Info && !playing->isMeant(line)) playing->found(line.substr(line.find(']') + 1));
        };
    }
    ~Child() override { Log::send = nullptr; }

    void found(const std::string& what) {
        if (known.insert(what).second)
            ADD_FAILURE() << what << "\n  after " << last << ", level " << GetParam() << ", seed " << seed;
    }
    // A lost link is told, and so are a refusal where the server has none to give, and a button that waits in vain.
    bool isMeant(const std::string& line) const {
        constexpr const char* told[] = {"连接错误", "没有被处理", "never answered"};
        return isInTrouble && any(told, [&](const char* word) { return line.find(word) != line.npos; });
    }
    static void say(const std::string& text) {
        std::printf("  %s\n", text.c_str());
        std::fflush(stdout);
    }
    size_t below(size_t end) { return random() % end; }
    bool oneIn(size_t chances) { return !below(chances); }

    // Where a window has no tabs, the menu beside its page has them.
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
    void grow() {
        enter();
        demo::OnOrder::all().at("level")(role(), {GetParam()});
        for (int32_t money : {1, 2, 3}) role().get<demo::Bag>().give(money, 100000);
        if (GetParam() >= 45) makeGuild(role());
        seconds(2);
    }
    // He has taken what his levels have brought, and no story leads him on.
    void growUp() {
        enterGrown(GetParam());
        grow();
        endStory(role());
        leave();
    }
    // He has some of everything, and room for more.
    void becomeRich() {
        auto& bag = role().get<demo::Bag>();
        for (int32_t money : {1, 2, 3}) bag.give(money, 5'000'000);
        const auto& items = table("item").fields();
        while (bag.hasRoom(30))
            if (const auto& item = items[below(items.size())]; item.value.i("color")) bag.give(item.key.i(), 50);
        seconds(2);
        closePanels();
    }
    // By kind, with his money.
    using Held = std::map<int32_t, int64_t>;
    static constexpr int32_t firstItem = 100;  // money has lower numbers
    static Held heldBy(demo::Role& role) {
        auto& bag = role.get<demo::Bag>();
        Held all;
        for (int32_t money = 1; money < 100; ++money) all[money] = bag.count(money);
        const Value kept = demo::toRow(bag);
        for (const Value& item : kept[0].items()) all[item[1].i()] += item[2].i();
        return all;
    }
    // No tap pays for what he drinks by himself, or for the scrolls that he flees with.
    static void drinkNothing() {
        for (auto buys : {FuzhuDatacontrol::autoYao, FuzhuDatacontrol::autoHeroYao, FuzhuDatacontrol::autoBuyBack,
                          FuzhuDatacontrol::autoBuyChuan})
            FuzhuDatacontrol::arr[buys] = 0;
        SendEvent(Events::s_savefuzhudata);  // also after a lost link
    }
    // What a tap brings and takes, when he agrees to what he is asked. No money goes that nobody has named.
    Held pay(const UIBase3D& part) {
        // Some of it comes back at once, or it is paid step by step.
        constexpr std::string_view others[] = {"kaifu_yueka/but_jl", "zb_qiangh_1/but_zdqianghua"};
        Held before = heldBy(role()), change;
        std::string said = textsOn(DialogManager::current());
        bool mustBeSaid = !any(others, [&](std::string_view name) { return nameOf(part).ends_with(name); });
        DevicePoint place = UIMouseMgr::middleOf(part);
        touch(Input::Press, place);
        touch(Input::Release, place);
        seconds(.5);
        if (isShown(yes) && isInReach(the(yes))) {
            said += textsOn(DialogManager::current());
            Play::tap(yes);
        }
        seconds(1);
        settle();
        if (!isPlaying()) return change;
        for (auto [cid, count] : heldBy(role())) change[cid] = count;
        for (auto [cid, count] : before) change[cid] -= count;
        std::erase_if(change, [](const auto& one) { return !one.second; });
        for (auto [cid, more] : change)
            if (cid < firstItem && more < -1 && mustBeSaid && !names(said, -more))
                found(last + " takes " + std::to_string(-more) + " of " + std::to_string(cid) + ", which nobody said");
        return change;
    }
    // Somebody takes something away, or sends something.
    void changeBag() {
        purse.noteTap();
        auto& bag = role().get<demo::Bag>();
        std::vector<Value::Field> all;  // what heroes wear has no colour, and nobody else gets it
        for (const auto& item : table("item").fields())
            if (item.value.i("color")) all.push_back(item);
        if (oneIn(2)) bag.give(toInt(toNumber(all[below(all.size())].name())), 1 + static_cast<int64_t>(below(5)));
        else if (auto things = bag.list(SequenceUtil::sBag).items; !things.empty())
            bag.take(things[below(things.size())].seq, 1, Went::Spent);
    }
    bool isPlaying() {
        demo::Peer* gate = server->accounts["test1"].gate;
        return hasSession() && gate && gate->role && gate->role->gate;
    }
    // He may have left the game, or the scene. From a lost link the game finds back by itself.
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

    // Whether anything changed.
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
        bool changed = times > 1;  // the second tap may have taken back what the first did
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
    void write() {
        constexpr const char* words[] = {"1", "999999999999", "你好", "-5", "<b>"};
        Input input{Input::Text};
        input.text = words[below(std::size(words))];
        game->window.happen(input);
        frames(2);
        press(Key::Back);
    }
    // Lists, sliders, items, the stick: whatever lies there.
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

    // Plays on while something is wrong, often on his way to another scene. When it is over, all must be well again.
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
        } catch (const demo::Refused&) {}  // some let in only who has a pass
        frames(static_cast<int>(below(30)));
    }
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
    // After half a minute the game closes its links.
    void lookAway() {
        say("he looks away");
        game->window.happen({Input::Background});
        seconds(static_cast<double>(below(40)));
        game->window.happen({Input::Foreground});
    }
    void refuse() {
        constexpr int32_t notEnough = -1405, firstOfPlay = 100100, lastOfPlay = 199998;
        for (const auto& [command, answer] : demo::OnCommand::all())
            if (firstOfPlay <= command && command <= lastOfPlay && oneIn(2))
                server->refused[Incoming(wire::answerTo(command))] = notEnough;
        // These two also tell where he is now.
        server->refused.erase(goToScene);
        server->refused.erase(Events::player_fuhuo);
    }

    // Texts that wait for a value, or that nobody has written.
    void read(const Node3D& node) {
        if (!node.visible()) return;
        if (auto* label = dynamic_cast<const UILabel*>(&node); label && !dynamic_cast<const TextInput*>(label)) {
            const std::string& text = label->nativeText.text();
            for (const char* sign : {"{0}", "{1}", "{2}", "undefined", "NaN", "nan", "null", "inf"})
                if (text.find(sign) != text.npos) found(nameOf(*label) + " reads " + text);
        }
        for (const auto& child : node.children()) read(*child);
    }

    // As long as there is a window, what lies in it, else the main screen; what was tapped least comes first.
    std::shared_ptr<UIBase3D> choose() {
        auto now = [] { return inReach(windows().empty() ? *UI3D::main().parent() : DialogManager::current()); };
        Parts parts = now();
        bool isOnlyRead = !windows().empty() && !any(parts, isButton);  // such as a tip
        if (isOnlyRead && oneIn(2)) {
            touchBeside();
            parts = now();
        }
        if (!oneIn(10)) std::erase_if(parts, [](const auto& part) { return isCross(*part); });
        if (parts.empty()) return nullptr;
        std::ranges::shuffle(parts, random);
        if (oneIn(5)) return parts.front();
        return *std::ranges::min_element(parts, {}, [&](const auto& part) { return tried[nameOf(*part)]; });
    }

    void explore(int count) {
        restless.clear();
        Picture calm = look();
        for (int i = 0; i < 5; ++i) {
            frames(13);
            Picture now = look();
            restless.merge(changes(calm, now));
            calm = std::move(now);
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

    // Which class is the first has to be said, and is asked twice.
    static constexpr const char *yes = "xinxitishi/but_1", *firstClass = "xuanzezhiye/but_xz1";
    // These close with nothing else.
    static constexpr const char* answers[] = {"huodongqianwang/btn_quxiao", "fuhuo/but_1", "xingyundabao1/btn_zidong",
                                              "lixianjingyan/btn_chongzhi"};
    static bool isButton(const std::shared_ptr<UIBase3D>& part) { return dynamic_cast<UIButton*>(part.get()); }
    // Trains by itself until it is stopped.
    static bool goesOn(const UIBase3D& part) {
        auto* button = dynamic_cast<const UIButton*>(&part);
        return button && button->label().starts_with("自动");
    }
    // Of the windows that are open, without what closes them.
    static std::set<std::string> buttons() {
        std::set<std::string> names;
        for (const auto& part : inReach(DialogManager::current()))
            if (isButton(part) && !isCross(*part)) names.insert(nameOf(*part));
        return names;
    }
    static std::shared_ptr<UIBase3D> find(const std::string& name) {
        Parts parts = inReach(DialogManager::current());
        auto found = std::ranges::find_if(parts, [&](const auto& part) { return nameOf(*part) == name; });
        return found == parts.end() ? nullptr : *found;
    }
    // By the cross, by a touch beside it, or by whatever button leads out.
    void leave() {
        auto isWithinReach = [this](const char* path) { return isShown(path) && isInReach(the(path)); };
        const Dialog* stays = nullptr;  // whatever is touched beside it
        for (int i = 0; i < 30 && !windows().empty(); ++i) {
            Dialog& top = *windows().back();
            Parts parts = inReach(top);
            if (any(parts, isButton)) drop(parts, [](const auto& part) { return !isButton(part); });
            auto way = std::ranges::find_if(parts, [](const auto& part) { return isCross(*part); });
            last = "leaving " + nameOf(top);
            if ((i > 9 || isShown(firstClass)) && isWithinReach(yes)) Play::tap(yes);  // whether he really wants to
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
    // What has waited for its turn comes when they have gone.
    void closePanels() {
        for (int i = 0; i < 20 && !windows().empty(); ++i) {
            if (isShown(firstClass))
                for (const char* button : {firstClass, yes, yes}) {
                    Play::tap(button);
                    seconds(.5);
                }
            for (const char* button : answers)
                if (isShown(button) && isInReach(the(button))) Play::tap(button);
            for (Dialog* window : windows()) window->close("close");  // as by the cross, for which some wait
            DialogManager::current().closeAll();
            DialogManager::current().getTopBox().removeAllChild();
            for (int left = 20; left && !windows().empty(); --left) frames(5);  // some fly away
        }
        for (const Dialog* window : windows()) found(nameOf(*window) + " stays");
    }
    void goHome() {
        isInTrouble = minutes > 0 && oneIn(4);
        if (isInTrouble) befall();
        until("he plays", [&] { return isPlaying(); });
        auto go = [this] { demo::OnOrder::all().at("go")(role(), {home, 0, 0}); };
        go();
        until("he is at home", [&] {
            if (!isPlaying() || !session<MapData>().sceneReady) return false;
            if (role().record.sceneId != home) go();  // a battle for which he has signed up has called him on his way
            return MapUtil::here() == home && !isShown("ScenceLoading");
        });
        endTrouble(*server);
        if (isInTrouble) seconds(2);  // until he has heard of the links that it has ended
        isInTrouble = false;
    }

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
    // Each button of each window, once; in a short life one in four.
    template <class F> void eachButton(F use) {
        auto isChosen = [this] { return minutes > 0 || oneIn(4); };
        for (const Way& way : allWays()) {
            if (way.scene) continue;
            std::set<std::string> tried;
            drinkNothing();  // he may have ticked it in the last one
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
        if (MapUtil::here() != npc.scene) return;  // a dungeon for which he had signed up has begun
        seconds(.5);
        Hooks::checkNpc(toInt(toNumber(npc.name)));
        seconds(.5);
    }
    bool tapIfShown(const std::string& path) {
        if (!isShown(path)) return false;
        auto part = std::dynamic_pointer_cast<UIBase3D>(the(path).self());
        if (!part->uirect || !isInReach(*part)) return false;
        if (tap(part)) return true;
        seconds(4);
        restless.clear();  // a toast that was still on its way may have hidden the answer
        if (!tap(part)) found(path + " does nothing");
        return true;
    }
    // The button on the main screen, if there is one.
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
