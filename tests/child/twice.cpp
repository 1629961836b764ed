// Comparisons that need no list of what should happen, because the right answer is known without writing it down: what
// the game shows follows from what the server keeps, so somebody who logs in anew sees the same as before, and on the
// next day the same as who stayed.
#include "base/text.h"
#include "child/Child.h"
#include "combat/HookDataControl.h"
#include "config/ServerConfig.h"
#include "gamedata/DragVO.h"
#include "gamedata/Scenes.h"
#include "gamedata/SkillConst.h"
#include "login/messages.h"
#include "Mailbox.h"
#include "net/ConnectionManager.h"
#include "net/messages.h"
#include "scenes/Meeting.h"
#include "screens/alerts/Toasts.h"
#include "screens/widgets/Basebox.h"
#include "screens/widgets/ListItemPanel.h"
#include "session/hud/events.h"
#include "session/messages.h"
#include "Skills.h"
#include "velm/List.h"
#include "velm/UILabel.h"
#include "world/player/Player.h"
#include "world/replication/messages.h"

#include <regex>

namespace {

// Each part by its name, with what stands on it, whether it is grey, and its red dot.
using Sight = std::map<std::string, std::string>;
constexpr const char* moving = "moves by itself";

// What may differ: what was chosen or put away, and what is told once.
constexpr std::string_view mayDiffer[] = {
    "zhukong/but_buff",          "npc_huifu/but_wcrw", "liaotian",      "zhanlitisheng",
    "renwuyindao/xinshouzhiyin", "zhukong/anniu_",     "jineng_jineng", "fuli_anniu/clip_tishi of row 3",
    "jineng/btn_yx/clip_tishi",  "gaiming/juesename",  "bianqiang_2",   "hongbao"};

// Time that is left: it has gone on.
std::string withoutTime(const std::string& text) {
    static const std::regex time(R"(\d+(:\d+)+|(\d+ ?(天|小时|时|分钟|分|秒))+)");
    return std::regex_replace(text, time, "~");
}

std::string colourOf(const UILabel& label) {
    char colour[16];
    std::snprintf(colour, sizeof colour, " #%06x", label.nativeText.color() & 0xFFFFFF);
    return label.nativeText.text().empty() ? "" : colour;
}

void lookAt(const Node3D& node, Sight& sight, const std::string& row = "") {
    if (!node.visible() || dynamic_cast<const Toasts*>(&node)) return;
    auto* label = dynamic_cast<const UILabel*>(&node);
    auto* button = dynamic_cast<const UIButton*>(&node);
    std::string seen;
    if (label) seen = withoutTime(label->nativeText.text()) + colourOf(*label);
    if (button) seen = "button" + std::string(button->disabled() || button->gray() ? ", grey" : "");
    if (node.name == "clip_tishi") seen = "dot";
    if (!seen.empty()) {
        std::string name = nameOf(node) + row, place = name;
        for (int i = 2; sight.contains(place); ++i) place = name + " " + std::to_string(i);
        sight[place] = seen;
    }
    bool hasRows = dynamic_cast<const List*>(node.parent());
    int at = 0;
    for (const auto& child : node.children()) lookAt(*child, sight, hasRows ? " of row " + std::to_string(++at) : row);
}

// What he wears, and what lies around him.
void lookAtFigure(const Node3D& part, Sight& sight) {
    if (!part.visible()) return;
    if (auto* clip = dynamic_cast<const GameClip3D*>(&part); clip && !clip->cid().empty())
        sight["his figure: " + clip->cid()] = "worn";
    for (const auto& child : part.children()) lookAtFigure(*child, sight);
}

constexpr const char* mainScreen = "the main screen";

struct Twice : Child {
    // He casts nothing by himself, which would take magic at any time.
    void growUp() {
        Child::growUp();
        FuzhuDatacontrol::arr.resize(FuzhuDatacontrol::firstSkill);
        FuzhuDatacontrol::addAutoSkill(SkillConst::BASIC_SKILL, true);
    }
    // What he lacks comes back by itself.
    void rest() {
        constexpr int longest = 90;
        auto isTired = [this] {
            if (!isPlaying() || MapUtil::here() != home) return false;
            const PlayerRecord& record = role().record;
            return record.hp < record.maxhp || record.mp < record.maxmp;
        };
        for (int left = longest; left && isTired(); --left) seconds(1);
    }
    // Looks twice: what is another thing by then can't be compared, neither with what was there before nor later.
    Sight sight(const Node3D& from) {
        rest();
        auto lookAtAll = [&](Sight& sight) {
            lookAt(from, sight);
            if (&from == UI3D::main().parent()) lookAtFigure(*avatar().body, sight);
        };
        Sight first, second;
        lookAtAll(first);
        seconds(1.2);
        lookAtAll(second);
        for (auto& [part, seen] : second)
            if (auto before = first.find(part); before == first.end() || before->second != seen) seen = moving;
        for (const auto& [part, seen] : first) second.try_emplace(part, moving);
        std::erase_if(second, [](const auto& part) {
            return any(mayDiffer, [&](std::string_view name) { return part.first.find(name) != part.first.npos; });
        });
        return second;
    }
    void open(const std::string& panel) {
        last = "opening " + panel;
        UIopenManager::Open({panel, 0, MenuParams::OPEN});
        seconds(1);
    }
    Sight sight(const std::string& panel) {
        if (panel == mainScreen) return sight(*UI3D::main().parent());
        if (panel == "youjian") readLetters();
        open(panel);
        Sight seen = windows().empty() ? Sight{} : sight(DialogManager::current());
        closePanels();
        return seen;
    }
    // He reads one each time that he opens the mailbox, and what is read lies further down.
    void readLetters() {
        constexpr int most = 20;
        auto isNew = [](const auto& letter) { return letter.state == MailSummary::Unread; };
        for (int i = 0; i < most && any(role().get<demo::Mailbox>().letters, isNew); ++i) {
            open("youjian");
            closePanels();
        }
    }
    std::map<std::string, Sight> all() {
        std::map<std::string, Sight> sights;
        sights[mainScreen] = sight(mainScreen);
        for (const Way& way : allWays())
            if (!way.scene) sights[way.name] = sight(way.name);
        return sights;
    }
    // At the end he stands still, has put away what he had chosen on the main screen, and has seen everything: that
    // alone changes some.
    void live() {
        growUp();
        explore(30);
        leave();
        avatar().halt();
        SendEvent(Events::MobileJingJianMoShi, false);
        seconds(1);
        for (const auto& [shown, button] :
             {std::pair("zhukong/mob_btn", "zhukong/btn_zhukongyou"),
              std::pair("xiaoditu/but_yincang", "xiaoditu/but_yincang"),
              std::pair("renwuyindao/but_1", "renwuyindao/but_1"), std::pair("renwuyindao/renwu", "renwuyindao/renwu")})
            if (isShown(shown)) {
                Play::tap(button);
                seconds(1);
            }
        for (const Way& way : allWays())
            if (!way.scene) {
                open(way.name);
                closePanels();
            }
    }
    // What may happen while a window is open: things and money come, and are gone again; he rises, pays, learns,
    // becomes somebody else, and is called away.
    static constexpr const char* events[] = {"come", "go", "rise", "leap", "pay", "change", "learn", "battle"};
    void happen(std::string_view what) {
        auto order = [this](const char* word, int32_t number) { demo::OnOrder::all().at(word)(role(), {number}); };
        if (what == "come" || what == "go") turnThings(what == "come");
        else if (what == "rise") order("level", role().record.lvl + 1);
        else if (what == "leap") order("level", role().record.lvl + 10);
        else if (what == "pay") order("recharge", 1000);
        else if (what == "change") changeClass();
        else if (what == "learn") learn();
        else if (demo::hasReached(role(), table("scene")[MAP_SHALU_MIN].i("lvl")))
            role().get<demo::Player>().travel(MAP_SHALU_MIN, Cell{});
        seconds(3);
        settle();
    }
    void turnThings(bool come) {
        std::mt19937 same(seed);
        auto& bag = role().get<demo::Bag>();
        const auto& items = table("item").fields();
        auto turn = [&](int32_t cid, int64_t count) {
            come ? bag.give(cid, count) : bag.spend(cid, std::min(count, bag.count(cid)));
        };
        for (int32_t money : {1, 2, 3}) turn(money, 5'000'000);
        for (int i = 0; i < 20; ++i)
            if (const auto& item = items[same() % items.size()]; item.value.i("color")) turn(item.key.i(), 50);
    }
    void changeClass() {
        role().record.time = 0;
        ConnectionManager::getConnection().Send(switchClass, role().record.faction % 3 + 1);
    }
    void learn() {
        auto& skills = role().get<demo::Skills>();
        for (const auto& row : table("skill").fields())
            if (row.value.i("type") == role().record.faction && !skills.level(row.key.i()))
                return skills.learn(row.key.i());
    }
    // He isn't always at the first row. From there a list is dragged as far, wherever it began. What he taps stays
    // chosen where a window goes on by itself.
    void chooseRows(const Node3D& part) {
        constexpr std::string_view menu = "btnbox";
        auto* list = const_cast<List*>(dynamic_cast<const List*>(&part));
        if (!part.visible() || (list && nameOf(part).ends_with(menu))) return;
        if (list && list->selectEnable && list->selectedIndex() >= 0 && list->length() > 1) {
            for (int row : {0, std::min(static_cast<int>(seed % 8), list->length() - 1)})  // also when it has grown
                list->choose(row);
            frames();  // until it has moved there
            if (UIBase3D* chosen = list->selection()) UIMouseMgr::tap(*chosen);
        }
        auto children = part.children();
        for (const auto& child : children) chooseRows(*child);
    }
    Dialog* openTab(const std::string& panel, int tab) {
        last = "opening " + panel + " " + std::to_string(tab);
        UIopenManager::Open({panel, tab, MenuParams::OPEN});
        seconds(1);
        Dialog* window = UIopenManager::getDiaog(panel);
        bool isRefused = !window || !window->isPopup() || window->index != tab;  // or the game has opened another one
        if (isRefused) return nullptr;
        turnTo(*window, tab);
        chooseRows(*window);
        seconds(.5);
        return window;
    }
    // ./child looks at everything, and a short life at one in so many.
    bool hasTime(size_t chances) { return minutes > 0 || oneIn(chances); }
    void goBack() {
        if (MapUtil::here() == home) return;
        role().get<demo::Player>().travel(home, Cell{});
        waitForScene(home);
    }
    // A window that stays open while something happens shows the same as if it was opened now.
    void compareOpen(const std::string& panel) {
        Dialog* window = openTab(panel, 0);
        int tabs = window ? tabsOf(*window) : 0;
        closePanels();
        for (int tab = 0; tab < tabs; ++tab)
            for (const char* what : events) {
                if (!hasTime(3 + static_cast<size_t>(tabs))) continue;
                if (int32_t more = role().record.lvl - GetParam(); more > 0) {
                    demo::sink(role(), more);
                    seconds(1);
                }
                window = openTab(panel, tab);
                happen(what);
                Sight stayed = window && window->isPopup() ? sight(*window) : Sight();
                closePanels();
                window = stayed.empty() ? nullptr : openTab(panel, tab);
                Sight anew = window ? sight(*window) : Sight();
                closePanels();
                if (!anew.empty())
                    for (const std::string& difference : differences(stayed, anew))
                        found(last + " anew after " + what + ": " + difference);
                goBack();
            }
    }
    // By the first of its buttons.
    static std::string pageOf(const Node3D& window) {
        for (const auto& part : inReach(window))
            if (isButton(part) && !isCross(*part)) return nameOf(*part);
        return "";
    }
    // A row of the menu isn't always the tab with that number.
    Dialog* openPage(const std::string& panel, int row) {
        Dialog* window = openTab(panel, 0);
        if (window) {
            turnTo(*window, row);
            chooseRows(*window);
            seconds(.5);
        }
        return window;
    }
    void compareAfter(const std::string& panel, int other, int tab) {
        Dialog* window = openPage(panel, other);
        const List* menu = window ? menuOf(*window) : nullptr;
        Parts parts = window ? inReach(*window) : Parts();
        std::erase_if(parts, [](const auto& part) { return !isButton(part) || isCross(*part); });
        if (!parts.empty()) pay(*parts[below(parts.size())]);
        window = UIopenManager::getDiaog(panel);
        bool isThere =
            menu && window && window->isPopup() && menuOf(*window) == menu;  // or that button has led elsewhere
        if (!isThere || MapUtil::here() != home) return goBack();
        turnTo(*window, tab);
        chooseRows(*window);
        seconds(.5);
        Sight after = sight(*window);
        closePanels();
        window = openPage(panel, tab);
        for (const std::string& difference : differences(after, window ? sight(*window) : after))
            if (difference.find("btnbox") == difference.npos)  // which goes as far as it has to
                found(panel + " " + std::to_string(tab) + " after " + std::to_string(other) + ": " + difference);
    }
    // After a few taps, which may have chosen something.
    void compareAnew(const std::string& panel, int tab) {
        // These go on by themselves, choose what comes next, or tell others.
        constexpr std::string_view goOn[] = {"btn_zidong",   "btn_chuangjian",       "btn_bm",
                                             "btn_qianwang", "meiriguaji_kg/btn_pq", "zhong/btn_cj"};
        Dialog* window = openTab(panel, tab);
        for (int taps = 3; taps && window && window->isPopup(); --taps) {
            Parts parts = inReach(*window);
            std::erase_if(parts, [&](const auto& part) {
                return isCross(*part) || goesOn(*part) ||
                       any(goOn, [&](std::string_view name) { return nameOf(*part).ends_with(name); });
            });
            if (parts.empty()) break;
            auto part = parts[below(parts.size())];
            last += ", " + nameOf(*part);
            DevicePoint place = UIMouseMgr::middleOf(*part);
            touch(Input::Press, place);
            touch(Input::Release, place);
            seconds(1);
            if (!hasSession()) return settle();
        }
        if (TextInput* field = TextInput::focused()) field->blur();
        bool isThere = window && window->isPopup() && MapUtil::here() == home;
        Sight before = isThere ? sight(*window) : Sight();
        UIopenManager::showAnew();
        seconds(1);
        Sight after = isThere ? sight(*window) : Sight();
        bool hasGivenWay = isThere && !window->isPopup() && !windows().empty();  // to the result of a battle
        if (hasGivenWay) after = before;
        for (const std::string& difference : differences(before, after))
            found("shown anew, " + last + ": " + difference);
        closePanels();
        goBack();
    }
    // All that the server keeps of him.
    struct Life {
        Value states;
        PlayerRecord record;
    };
    static Life lifeOf(demo::Role& role) { return {role.states.rows(), role.record}; }
    void comeBack() {
        stop();
        enter();
        UIopenManager::Open({"shiqu", 0, MenuParams::OPEN});  // who looks at his settings isn't led on to his next task
        seconds(10);
        closePanels();
    }
    // Some things count as new until he has looked at them since he came: so what differs is looked at once more.
    void compare(const std::map<std::string, Sight>& before, const std::string& when) {
        for (const auto& [panel, now] : all()) {
            const Sight& was = before.at(panel);
            std::set<std::string> first = differences(was, now);
            if (first.empty()) continue;
            picture("twice_" + panel);
            for (const std::string& again : differences(was, sight(panel)))
                if (first.contains(again)) found(panel + ", " + when + ": " + again);
        }
    }
    // A loop task that he takes tells how many he has done only after a new start.
    static bool isLoop(const std::string& text) { return text.find("[进行中]") != text.npos; }
    static std::set<std::string> differences(const Sight& was, const Sight& now) {
        std::set<std::string> all;
        for (const auto& [part, seen] : was)
            if (seen == moving) continue;
            else if (auto again = now.find(part); again == now.end()) all.insert(part + " (" + seen + ") is gone");
            else if (again->second != seen && again->second != moving && !isLoop(seen))
                all.insert(part + " says " + again->second + ", and said " + seen);
        for (const auto& [part, seen] : now)
            if (seen != moving && !was.contains(part)) all.insert(part + " (" + seen + ") is new");
        return all;
    }
};

TEST_P(Twice, LooksTheSameAfterANewStart) {
    live();
    auto before = all();
    comeBack();
    compare(before, "after a new start");
}

TEST_P(Twice, LooksTheSameOnTheNextDay) {
    live();
    server->advance(86'400'000 - (server->now() / 1000 + 8 * 3600) % 86400 * 1000 - 5000);
    seconds(20);
    auto stayed = all();
    comeBack();
    compare(stayed, "for who comes on that day");
}

TEST_P(Twice, AnOpenWindowFollowsWhatHappens) {
    growUp();
    for (const Way& way : allWays())
        if (!way.scene && way.name != "youjian" && hasTime(8)) compareOpen(way.name);  // there he reads on each time
}

// Two activities may have the same page: it shows each as if that was the first.
TEST_P(Twice, APageKeepsNothingOfTheOneBefore) {
    growUp();
    becomeRich();
    for (const Way& way : allWays()) {
        Dialog* window = way.scene || way.name == "youjian" ? nullptr : openTab(way.name, 0);
        int tabs = window && !tabPaneOf(*window) ? tabsOf(*window) : 0;
        std::map<std::string, int> last;  // tab, by its page
        for (int tab = 0; tab < tabs; ++tab) {
            window = UIopenManager::getDiaog(way.name);
            if (!window || !window->isPopup()) break;
            turnTo(*window, tab);
            seconds(.3);
            auto [before, isFirst] = last.try_emplace(pageOf(*window), tab);
            if (!isFirst && hasTime(2)) compareAfter(way.name, std::exchange(before->second, tab), tab);
        }
        closePanels();
        goBack();
    }
}

// An open window is shown anew when he rises, pays, or comes back from a lost link. When nothing has changed nothing
// changes in it: what he has chosen stays chosen.
TEST_P(Twice, ShownAnewAWindowStaysAsItIs) {
    growUp();
    becomeRich();
    for (const Way& way : allWays()) {
        if (way.scene || way.name == "youjian" || !hasTime(8)) continue;
        Dialog* window = openTab(way.name, 0);
        int tabs = window ? tabsOf(*window) : 0;
        closePanels();
        for (int tab = 0; tab < tabs; ++tab)
            for (int i = 0; i < 4; ++i)
                if (tabs < 6 || hasTime(8)) compareAnew(way.name, tab);
    }
}

// His next tap means what he has chosen. So whatever happens meanwhile, that stays chosen, or nothing is.
struct Chosen : WithOthers<Twice> {
    using Choices = std::map<std::string, std::string>;

    // By what stands on it, without numbers: they may change.
    static std::string nameOfRow(const Node3D& row) {
        if (!row.visible()) return "";
        if (auto* slot = dynamic_cast<const Basebox*>(&row); slot && slot->data())
            return std::to_string(slot->data()->cid);
        std::string name;
        if (auto* label = dynamic_cast<const UILabel*>(&row)) name = label->nativeText.text();
        std::erase_if(name, [](char c) { return c >= '0' && c <= '9'; });
        for (const auto& part : row.children())
            if (name.empty()) name = nameOfRow(*part);
        return name;
    }
    static void lookAtChoices(Node3D& part, Choices& all) {
        if (!part.visible()) return;
        if (auto* panel = dynamic_cast<ListItemPanel*>(&part)) {
            std::string& ticked = all[nameOf(part) + " ticks"];
            for (const ListItem& item : panel->getDataArr())
                if (item.select && item.data) ticked += " " + std::to_string(item.data->id);
            return;
        }
        auto* list = dynamic_cast<List*>(&part);
        if (const Node3D* row = list && list->selectEnable ? list->selection() : nullptr)
            all[nameOf(part)] = nameOfRow(*row);
        for (const auto& child : part.children()) lookAtChoices(*child, all);
    }
    // What is ticked by itself he may want to keep.
    void untick(Node3D& part) {
        auto* panel = dynamic_cast<ListItemPanel*>(&part);
        auto ticked = panel ? std::ranges::find(panel->getDataArr(), true, &ListItem::select)
                            : decltype(panel->getDataArr().begin())();
        if (panel && ticked != panel->getDataArr().end())
            if (UIBase3D* cell = panel->getCell(ticked->index); cell && isInReach(*cell)) {
                DevicePoint place = UIMouseMgr::middleOf(*cell);
                touch(Input::Press, place);
                touch(Input::Release, place);
            }
        auto children = part.children();
        for (const auto& child : children) untick(*child);
    }
    // Of the rows that one sees.
    static bool hasRow(const Node3D& part, const std::string& list, const std::string& row) {
        if (!part.visible()) return false;
        if (auto* rows = dynamic_cast<const List*>(&part); rows && nameOf(part) == list)
            return any(const_cast<List*>(rows)->cells(), [&](const auto& cell) { return nameOfRow(*cell) == row; });
        return any(part.children(), [&](const auto& child) { return hasRow(*child, list, row); });
    }
    // He is refused, or gets what he asks for. Then what he had chosen may be gone.
    void ask(const std::string& panel, int tab, const std::string& button, bool isRefused) {
        Dialog* window = openTab(panel, tab);
        if (!window) return;
        untick(*window);
        auto part = find(button);
        if (!part || part->toggle()) return;
        Choices before, now;
        lookAtChoices(*window, before);
        last = panel + " " + std::to_string(tab) + ": " + button + (isRefused ? ", refused" : "");
        auto asked = std::exchange(demo::OnCommand::asked, {});
        isInTrouble = isRefused;
        if (isRefused) refuseAll();
        pay(*part);
        endTrouble(*server);
        isInTrouble = false;
        settle();  // that button may have led out of the game
        bool hasAsked = !demo::OnCommand::asked.empty();
        demo::OnCommand::asked.merge(asked);
        window = UIopenManager::getDiaog(panel);
        if (!hasAsked || !window || !window->isPopup() || MapUtil::here() != home) return;
        lookAtChoices(*window, now);
        for (const auto& [list, chosen] : before) {
            auto again = now.find(list);
            bool isOther = again != now.end() && again->second != chosen && !again->second.empty();
            bool isInRow = button.starts_with(list);  // which his tap has chosen
            if (isOther && !isInRow && (isRefused || hasRow(*window, list, chosen)))
                found(last + ": " + list + " has " + again->second + " chosen, and had " + chosen);
        }
    }
    // They lie on each other: what happens then happens to all of them.
    std::map<std::string, Choices> openAll(int tab) {
        std::map<std::string, Choices> all;
        closePanels();
        for (const Way& way : allWays()) {
            if (way.scene || way.name == "youjian") continue;  // there he reads on
            last = "opening " + way.name + " " + std::to_string(tab);
            UIopenManager::Open({.type = way.name, .index = tab, .action = MenuParams::OPEN, ._isCloseOther = false});
            seconds(.5);
            Dialog* window = UIopenManager::getDiaog(way.name);
            if (!window || !window->isPopup() || window->index != tab) continue;
            turnTo(*window, tab);
            chooseRows(*window);
            untick(*window);
            all[way.name];
        }
        seconds(1);
        for (auto& [name, choices] : all) lookAtChoices(*UIopenManager::getDiaog(name), choices);
        return all;
    }
    void befall(std::string_view what) {
        if (what == "somebody has come") {
            auto other = make<Client>();
            bring(*other, "other");
            other->gate->close();  // what he is told behind that nobody hears
        } else if (what == "a lost link") {
            isInTrouble = true;
            server->drop(demo::Door::Gate);
            until("he has noticed", [] { return ServerConfig::serverErr; });
            until("he is back", [] { return !ServerConfig::serverErr && session<MapData>().sceneReady; });
            isInTrouble = false;
        } else {
            server->advance(86'400'000 - (server->now() / 1000 + 8 * 3600) % 86400 * 1000 - 2000);
        }
        seconds(6);
    }
    void compareChoices(const std::map<std::string, Choices>& before, std::string_view what) {
        for (const auto& [name, choices] : before) {
            Dialog* window = UIopenManager::getDiaog(name);
            if (!window->isPopup()) continue;
            Choices now;
            lookAtChoices(*window, now);
            for (const auto& [list, chosen] : choices)
                if (auto again = now.find(list); again != now.end() && again->second != chosen)
                    found(list + " has " + again->second + " chosen after " + std::string(what) + ", and had " +
                          chosen);
        }
    }
};

TEST_P(Chosen, ItIsWhatItWasWhateverHappens) {
    constexpr int mostTabs = 6;
    growUp();
    becomeRich();
    for (int tab = 0; tab < mostTabs; ++tab)
        for (const char* what : {"somebody has come", "a lost link", "another day"}) {
            if (!hasTime(6)) continue;
            auto before = openAll(tab);
            befall(what);
            compareChoices(before, what);
        }
}

TEST_P(Chosen, ItIsWhatItWasWhateverTheServerSays) {
    growUp();
    becomeRich();
    drinkNothing();
    for (const Way& way : allWays()) {
        if (way.scene || way.name == "youjian" || !hasTime(10)) continue;
        Dialog* window = openTab(way.name, 0);
        int tabs = window ? tabsOf(*window) : 0;
        for (int tab = 0; tab < tabs; ++tab) {
            auto names = openTab(way.name, tab) ? buttons() : std::set<std::string>();
            for (const std::string& name : names)
                for (bool isRefused : {true, false})
                    if (hasTime(4)) {
                        ask(way.name, tab, name, isRefused);
                        closePanels();
                        goBack();
                    }
            closePanels();
        }
    }
}

// Somebody else plays him while his line is lost, or what he had is over when it is back: his client must not mix the
// two.
struct Away : Twice {};

TEST_P(Away, WhateverHasHappenedItLooksTheSameToWhoComesBackAndWhoBeginsAnew) {
    growUp();
    Life young = lifeOf(role());
    live();
    Life old = lifeOf(role());
    for (const auto& [life, when] : {std::pair(&young, "what was taken from him"), std::pair(&old, "what he got")}) {
        isInTrouble = true;
        server->drop(demo::Door::Gate);
        auto him = server->accounts["test1"].roles[0];
        until("the line is lost", [&] { return !him->gate; });
        Value states = life->states;
        states.set("skills", him->states.rows()["skills"]);  // nobody takes what he has learned
        him->states = {};
        him->states.rows(states);
        him->record = life->record;
        until("he has noticed", [] { return ServerConfig::serverErr; });
        until("he is back", [] { return !ServerConfig::serverErr && session<MapData>().sceneReady; });
        isInTrouble = false;
        seconds(10);
        leave();
        auto stayed = all();
        comeBack();
        compare(stayed, std::string("for who begins anew, of ") + when + " while his line was lost");
    }
}

// Nothing counts as asked before its answer has come: what the game asks when it starts is refused, or lost with the
// line.
struct Anew : Twice {};

TEST_P(Anew, WhatWasRefusedOrLostIsThereInTheEnd) {
    if (!minutes) GTEST_SKIP() << "./child has the time";
    growUp();
    all();
    stop();
    demo::OnCommand::asked.clear();
    enter();
    seconds(10);
    constexpr int32_t lastOfPlay = 199998;
    std::set<int32_t> asked = demo::OnCommand::asked;
    std::erase_if(asked, [](int32_t command) { return command > lastOfPlay; });
    closePanels();
    auto before = all();
    for (bool isLost : {false, true}) {
        stop();
        isInTrouble = true;
        for (int32_t command : asked)
            if (isLost) server->held.insert(Incoming(wire::answerTo(command)));
            else server->refused[Incoming(wire::answerTo(command))] = -1;
        for (Incoming entry : std::initializer_list<Incoming>{askForGate, enterGate, ownRecordCame, beReady, chooseRole,
                                                              chooseLine, listSceneServers, enterSceneServer}) {
            server->held.erase(entry);
            server->refused.erase(entry);
        }
        enter();
        seconds(10);
        if (isLost) {
            server->drop(demo::Door::Gate);
            until("he has noticed", [] { return ServerConfig::serverErr; });
        }
        endTrouble(*server);
        isInTrouble = false;
        settle();
        seconds(10);
        closePanels();
        sight("shiqu");  // any window asks again
        compare(before, isLost ? "after lost answers" : "after refusals");
    }
}

// What the server has carried out counts, although its answer was lost with the line: the window that is still open
// when the game is back shows the same as if it was opened now, and as for who begins anew.
struct Lost : Twice {
    // Until something was asked that is never answered. What comes up behind the button may ask first.
    void ask(const std::string& button) {
        constexpr size_t deepest = 3;
        std::string next = button;
        for (size_t step = 0; step < deepest && demo::OnCommand::asked.empty(); ++step) {
            auto part = find(next);
            if (!part) return;
            const Dialog* from = windows().back();
            DevicePoint place = UIMouseMgr::middleOf(*part);
            touch(Input::Press, place);
            touch(Input::Release, place);
            seconds(.5);
            if (windows().empty() || windows().back() == from) return;
            auto names = buttons();
            if (names.empty()) return;
            next = *std::next(names.begin(), static_cast<ptrdiff_t>(below(names.size())));
            last += ", " + next;
        }
    }
    void loseLine() {
        server->drop(demo::Door::Gate);
        until("he has noticed", [] { return ServerConfig::serverErr; });
        endTrouble(*server);
        until("he is back", [] { return !ServerConfig::serverErr && session<MapData>().sceneReady; });
    }
    bool hasChosen = false;  // something that stays as long as he plays

    // What only turns a page, or leads elsewhere, isn't compared.
    Sight afterLost(const std::string& button, Dialog& window) {
        constexpr int32_t never = 60000;
        Sight before, now;
        lookAt(window, before);
        auto asked = std::exchange(demo::OnCommand::asked, {});
        isInTrouble = true;
        server->line.delay = never;
        ask(button);
        bool isLost = !demo::OnCommand::asked.empty() && hasSession();
        if (hasSession()) {
            lookAt(window, now);
            loseLine();
        }
        endTrouble(*server);
        demo::OnCommand::asked.merge(asked);
        seconds(2);
        isInTrouble = false;
        settle();
        bool isTurned = isLost && !differences(before, now).empty();
        hasChosen |= isTurned;
        if (!isLost || isTurned || !window.isPopup() || MapUtil::here() != home) return {};
        if (oneIn(3)) {
            if (auto again = find(button)) pay(*again);  // his next tap costs what he reads now
            return {};
        }
        chooseRows(window);
        seconds(.3);
        return sight(window);
    }
    void tryIt(const std::string& panel, int tab, const std::string& button) {
        Dialog* window = openTab(panel, tab);
        if (!window || !find(button)) return closePanels();
        last = panel + " " + std::to_string(tab) + ": " + button;
        say(last);
        Sight stayed = afterLost(button, *window);
        std::string what = last;
        closePanels();
        goBack();
        window = stayed.empty() ? nullptr : openTab(panel, tab);
        Sight anew = window ? sight(*window) : Sight();
        closePanels();
        if (!anew.empty())
            for (const std::string& difference : differences(stayed, anew)) found(what + ", anew: " + difference);
    }
    std::vector<Sight> sights(const std::string& panel, int tabs) {
        std::vector<Sight> all;
        for (int tab = 0; tab < tabs; ++tab) {
            Dialog* window = openTab(panel, tab);
            all.push_back(window ? sight(*window) : Sight());
            closePanels();
        }
        return all;
    }
    void compareLost(const std::string& panel) {
        Dialog* window = openTab(panel, 0);
        int tabs = window ? tabsOf(*window) : 0;
        closePanels();
        std::set<std::string> tried;
        hasChosen = false;
        for (int tab = 0; tab < tabs; ++tab) {
            auto names = openTab(panel, tab) ? buttons() : std::set<std::string>();
            std::erase_if(names, [](const std::string& name) { return find(name)->toggle(); });  // he has chosen it
            closePanels();
            for (const std::string& name : names)
                if (tried.insert(name).second && hasTime(8)) tryIt(panel, tab, name);
        }
        if (hasChosen) return;
        std::vector<Sight> stayed = sights(panel, tabs);
        comeBack();
        std::vector<Sight> anew = sights(panel, tabs);
        for (int tab = 0; tab < tabs; ++tab)
            for (const std::string& difference : differences(stayed[tab], anew[tab]))
                found(panel + " " + std::to_string(tab) + ", for who begins anew: " + difference);
    }
};

TEST_P(Lost, WhatWasCarriedOutCounts) {
    growUp();
    becomeRich();
    // There he reads on each time, and whoever has signed up here is called away later.
    constexpr std::string_view goOn[] = {"youjian", "sangshi"};
    for (const Way& way : allWays())
        if (!way.scene && !has(goOn, way.name) && hasTime(8)) compareLost(way.name);
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Chosen, testing::Values(70), testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(OfLevel, Lost, testing::Values(70), testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(OfLevel, Anew, testing::Values(45), testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(OfLevel, Twice, testing::Values(1, 20, 45, 70), testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(OfLevel, Away, testing::Values(45), testing::PrintToStringParamName());

}  // namespace
