// Compares how the windows look in two situations. What the game shows follows from the data that the server has saved.
// So a window must look the same before and after a new login, after midnight and for a player who logs in then, and
// when it has stayed open and when it is opened anew. The tests need no list of what a window should show.
#include "base/text.h"
#include "child/Child.h"
#include "combat/HookDataControl.h"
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

// The visible contents of a window, by the names of its components: the texts with their colours, whether a button is
// grey, and red dots.
using Sight = std::map<std::string, std::string>;
constexpr const char* mailbox = "youjian";  // the window of the mailbox, which reads a letter each time it is opened
constexpr const char* moving = "moves by itself";  // the look of a component that changes all the time

// Components that may look different: they depend on what the player has chosen or closed, or are shown only once.
constexpr std::string_view mayDiffer[] = {
    "zhukong/but_buff",          "npc_huifu/but_wcrw", "liaotian",      "zhanlitisheng",
    "renwuyindao/xinshouzhiyin", "zhukong/anniu_",     "jineng_jineng", "fuli_anniu/clip_tishi of row 3",
    "jineng/btn_yx/clip_tishi",  "gaiming/juesename",  "bianqiang_2",   "hongbao"};

// Replaces all times in a text, because the remaining time differs between two looks.
std::string withoutTime(const std::string& text) {
    static const std::regex time(R"(\d+(:\d+)+|(\d+ ?(天|小时|时|分钟|分|秒))+)");
    return std::regex_replace(text, time, "~");
}

// The colour of the label's text. Empty without a text.
std::string colourOf(const UILabel& label) {
    char colour[16];
    std::snprintf(colour, sizeof colour, " #%06x", label.nativeText.color() & 0xFFFFFF);
    return label.nativeText.text().empty() ? "" : colour;
}

// Adds the visible components. `row` is the text " of row 2" inside of a list's second row.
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

// Adds the models that the player's figure consists of.
void lookAtFigure(const Node3D& part, Sight& sight) {
    if (!part.visible()) return;
    if (auto* clip = dynamic_cast<const GameClip3D*>(&part); clip && !clip->cid().empty())
        sight["the player's figure: " + clip->cid()] = "worn";
    for (const auto& child : part.children()) lookAtFigure(*child, sight);
}

constexpr const char* mainScreen = "the main screen";

// Looks at windows and compares what they show.
struct Twice : Child {
    // Turns off the automatic skills, which would use up magic at any time.
    void growUp() {
        Child::growUp();
        FuzhuDatacontrol::arr.resize(FuzhuDatacontrol::firstSkill);
        FuzhuDatacontrol::addAutoSkill(SkillConst::BASIC_SKILL, true);
    }
    // Waits until life and magic are full again, at most 90 seconds.
    void rest() {
        constexpr int longest = 90;
        auto isTired = [this] {
            if (!isPlaying() || MapUtil::here() != home) return false;
            const PlayerRecord& record = role().record;
            return record.hp < record.maxhp || record.mp < record.maxmp;
        };
        for (int left = longest; left && isTired(); --left) seconds(1);
    }
    // Looks twice within some seconds. What has changed by itself is marked as `moving`, and isn't compared later.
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
    // Opens a window and returns what it shows. Empty if it can't be opened.
    Sight sight(const std::string& panel) {
        if (panel == mainScreen) return sight(*UI3D::main().parent());
        if (panel == mailbox) readLetters();
        open(panel);
        Sight seen = windows().empty() ? Sight{} : sight(DialogManager::current());
        closePanels();
        return seen;
    }
    // Each time the mailbox is opened, it reads the next new letter and sorts it below the others. So it is opened
    // until all letters are read.
    void readLetters() {
        constexpr int most = 20;
        auto isNew = [](const auto& letter) { return letter.state == MailSummary::Unread; };
        for (int i = 0; i < most && any(role().get<demo::Mailbox>().letters, isNew); ++i) {
            open(mailbox);
            closePanels();
        }
    }
    // Returns the visible contents of the main screen and of all windows, by their keys.
    std::map<std::string, Sight> allSights() {
        std::map<std::string, Sight> sights;
        sights[mainScreen] = sight(mainScreen);
        for (const Way& way : allWays())
            if (!way.scene) sights[way.name] = sight(way.name);
        return sights;
    }
    // Plays for a while, and then brings the game into a state that can be compared: the role stands still, the menus
    // of the main screen are closed, and each window was opened once, because some things count as new only until then.
    void live() {
        growUp();
        explore(30);
        leave();
        avatar().halt();
        SendEvent(Events::MobileJingJianMoShi, false);
        seconds(1);
        for (const auto& [open, button] :
             {std::pair("zhukong/mob_btn", "zhukong/btn_zhukongyou"),
              std::pair("xiaoditu/but_yincang", "xiaoditu/but_yincang"),
              std::pair("renwuyindao/but_1", "renwuyindao/but_1"), std::pair("renwuyindao/renwu", "renwuyindao/renwu")})
            if (isShown(open)) {
                Play::tap(button);
                seconds(1);
            }
        for (const Way& way : allWays())
            if (!way.scene) {
                open(way.name);
                closePanels();
            }
    }
    // The changes that may happen while a window is open: items and money are added or taken, the role rises by one
    // level or by ten, the player pays, changes his class or learns a skill, or a battle begins.
    static constexpr const char* changes[] = {"come", "go", "rise", "leap", "pay", "change", "learn", "battle"};
    // Carries out one of the `changes`.
    void happen(std::string_view what) {
        auto order = [this](const char* word, int32_t number) { demo::OnOrder::all().at(word)(role(), {number}); };
        if (what == "come" || what == "go") giveOrTake(what == "come");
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
    // Adds random money and items, or takes the same ones away again.
    void giveOrTake(bool isGiven) {
        std::mt19937 sameRandom(seed);
        auto& bag = role().get<demo::Bag>();
        const auto& items = table("item").fields();
        auto change = [&](int32_t cid, int64_t count) {
            if (isGiven) bag.give(cid, count);
            else bag.spend(cid, std::min(count, bag.count(cid)));
        };
        for (int32_t money : {1, 2, 3}) change(money, 5'000'000);
        for (int i = 0; i < 20; ++i)
            if (const auto& item = items[sameRandom() % items.size()]; item.value.i("color")) change(item.key.i(), 50);
    }
    void changeClass() {
        role().record.time = 0;
        ConnectionManager::getConnection().Send(switchClass, role().record.faction % 3 + 1);
    }
    // Teaches the role the first skill of its class that it doesn't know yet.
    void learn() {
        auto& skills = role().get<demo::Skills>();
        for (const auto& row : table("skill").fields())
            if (row.value.i("type") == role().record.faction && !skills.level(row.key.i()))
                return skills.learn(row.key.i());
    }
    // Selects the same row in each list of the window. Lists remember what the player has selected and how far he has
    // scrolled: from the first row the way to this one is always the same.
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
    // Opens a tab of a window and selects rows with chooseRows(). Null if the game refuses it or opens another window.
    Dialog* openTab(const std::string& panel, int tab) {
        last = "opening " + panel + " " + std::to_string(tab);
        UIopenManager::Open({panel, tab, MenuParams::OPEN});
        seconds(1);
        Dialog* window = UIopenManager::getDiaog(panel);
        bool isRefused = !window || !window->isPopup() || window->index != tab;
        if (isRefused) return nullptr;
        turnTo(*window, tab);
        chooseRows(*window);
        seconds(.5);
        return window;
    }
    // Whether to try a case: always in a long run (./child), and in a short run one of `chances` cases at random.
    bool isLongRunOrOneIn(size_t chances) { return minutes > 0 || oneIn(chances); }
    // Returns to the village if the role has left it.
    void goBack() {
        if (MapUtil::here() == home) return;
        role().get<demo::Player>().travel(home, Cell{});
        waitForScene(home);
    }
    // Checks for each tab and each change that a window that was open meanwhile shows the same as if it is opened
    // afterwards.
    void compareOpen(const std::string& panel) {
        Dialog* window = openTab(panel, 0);
        int tabs = window ? tabsOf(*window) : 0;
        closePanels();
        for (int tab = 0; tab < tabs; ++tab)
            for (const char* change : changes) {
                if (!isLongRunOrOneIn(3 + static_cast<size_t>(tabs))) continue;
                if (int32_t levelsGained = role().record.lvl - GetParam(); levelsGained > 0) {
                    demo::sink(role(), levelsGained);
                    seconds(1);
                }
                window = openTab(panel, tab);
                happen(change);
                Sight whileOpen = window && window->isPopup() ? sight(*window) : Sight();
                closePanels();
                window = whileOpen.empty() ? nullptr : openTab(panel, tab);
                Sight openedNow = window ? sight(*window) : Sight();
                closePanels();
                if (!openedNow.empty())
                    for (const std::string& difference : differences(whileOpen, openedNow))
                        found(last + " opened now, after " + change + ": " + difference);
                goBack();
            }
    }
    // Pages have no name, so a page is known by its first button. Empty if it has none.
    static std::string pageOf(const Node3D& window) {
        for (const auto& part : inReach(window))
            if (isButton(part) && !isCross(*part)) return nameOf(*part);
        return "";
    }
    // Opens a window at a row of its menu. The number of the row isn't always that of the tab.
    Dialog* openPage(const std::string& panel, int row) {
        Dialog* window = openTab(panel, 0);
        if (window) {
            turnTo(*window, row);
            chooseRows(*window);
            seconds(.5);
        }
        return window;
    }
    // The rows `other` and `tab` of the menu share a page. Taps something on the page of `other` and then goes to
    // `tab`: the page must look as if the window had just been opened at `tab`.
    void compareAfter(const std::string& panel, int other, int tab) {
        Dialog* window = openPage(panel, other);
        const List* menu = window ? menuOf(*window) : nullptr;
        Parts parts = window ? inReach(*window) : Parts();
        std::erase_if(parts, [](const auto& part) { return !isButton(part) || isCross(*part); });
        if (!parts.empty()) pay(*parts[below(parts.size())]);
        window = UIopenManager::getDiaog(panel);
        bool isThere = menu && window && window->isPopup() && menuOf(*window) == menu;
        if (!isThere || MapUtil::here() != home) return goBack();
        turnTo(*window, tab);
        chooseRows(*window);
        seconds(.5);
        Sight after = sight(*window);
        closePanels();
        window = openPage(panel, tab);
        // The menu may be scrolled differently.
        for (const std::string& difference : differences(after, window ? sight(*window) : after))
            if (difference.find("btnbox") == difference.npos)
                found(panel + " " + std::to_string(tab) + " after " + std::to_string(other) + ": " + difference);
    }
    // Taps some components, and then lets the game show the open windows anew. They must not change: what the player
    // has selected stays selected.
    void compareAnew(const std::string& panel, int tab) {
        // These buttons aren't tapped, because they start something repeated, choose the next row or send a message to
        // other players.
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
            tapMiddle(*part);
            seconds(1);
            if (!hasSession()) return settle();
        }
        if (TextInput* field = TextInput::focused()) field->blur();
        bool isThere = window && window->isPopup() && MapUtil::here() == home;
        Sight before = isThere ? sight(*window) : Sight();
        UIopenManager::showAnew();
        seconds(1);
        Sight after = isThere ? sight(*window) : Sight();
        // If the result of a battle has replaced the window, there is nothing to compare.
        bool hasGivenWay = isThere && !window->isPopup() && !windows().empty();
        if (hasGivenWay) after = before;
        for (const std::string& difference : differences(before, after))
            found("shown anew, " + last + ": " + difference);
        closePanels();
        goBack();
    }
    // Everything that the server saves of a role.
    struct Life {
        Value states;
        PlayerRecord record;
    };
    static Life lifeOf(demo::Role& role) { return {role.states.rows(), role.record}; }
    // Logs out and in again.
    void comeBack() {
        stop();
        enter();
        UIopenManager::Open(
            // While this window is open, the game doesn't lead the role to its next task.
            {"shiqu", 0, MenuParams::OPEN});
        seconds(10);
        closePanels();
    }
    // Compares all windows with what they have shown before. Some things count as new until the window was opened once
    // since the login, so a window that differs is opened a second time.
    void compare(const std::map<std::string, Sight>& before, const std::string& when) {
        for (const auto& [panel, sightNow] : allSights()) {
            const Sight& sightBefore = before.at(panel);
            std::set<std::string> firstDifferences = differences(sightBefore, sightNow);
            if (firstDifferences.empty()) continue;
            picture("twice_" + panel);
            for (const std::string& difference : differences(sightBefore, sight(panel)))
                if (firstDifferences.contains(difference)) found(panel + ", " + when + ": " + difference);
        }
    }
    // Whether this is the text of an accepted loop task. It says how many of them are done only after a new login.
    static bool isLoop(const std::string& text) { return text.find("[进行中]") != text.npos; }
    // Describes each component that is missing, new or has another text.
    static std::set<std::string> differences(const Sight& before, const Sight& after) {
        std::set<std::string> texts;
        for (const auto& [part, seen] : before)
            if (seen == moving) continue;
            else if (auto same = after.find(part); same == after.end()) texts.insert(part + " (" + seen + ") is gone");
            else if (same->second != seen && same->second != moving && !isLoop(seen))
                texts.insert(part + " says " + same->second + ", and said " + seen);
        for (const auto& [part, seen] : after)
            if (seen != moving && !before.contains(part)) texts.insert(part + " (" + seen + ") is new");
        return texts;
    }
};

TEST_P(Twice, LooksTheSameAfterANewStart) {
    live();
    auto before = allSights();
    comeBack();
    compare(before, "after a new start");
}

TEST_P(Twice, LooksTheSameOnTheNextDay) {
    live();
    goToMidnight(5);
    seconds(20);
    auto stayed = allSights();
    comeBack();
    compare(stayed, "for a player who logs in on that day");
}

// The mailbox is left out, because it reads another letter each time that it is opened.
TEST_P(Twice, AnOpenWindowFollowsWhatHappens) {
    growUp();
    for (const Way& way : allWays())
        if (!way.scene && way.name != mailbox && isLongRunOrOneIn(8)) compareOpen(way.name);
}

// Activities can share a page. When the player goes from one to the other, the page must show nothing of the first one.
TEST_P(Twice, APageKeepsNothingOfTheOneBefore) {
    growUp();
    becomeRich();
    for (const Way& way : allWays()) {
        Dialog* window = way.scene || way.name == mailbox ? nullptr : openTab(way.name, 0);
        int tabs = window && !tabPaneOf(*window) ? tabsOf(*window) : 0;
        std::map<std::string, int> lastTab;  // the last tab with each page
        for (int tab = 0; tab < tabs; ++tab) {
            window = UIopenManager::getDiaog(way.name);
            if (!window || !window->isPopup()) break;
            turnTo(*window, tab);
            seconds(.3);
            auto [before, isFirst] = lastTab.try_emplace(pageOf(*window), tab);
            if (isFirst || !isLongRunOrOneIn(2)) continue;
            compareAfter(way.name, before->second, tab);
            before->second = tab;
        }
        closePanels();
        goBack();
    }
}

// The game shows an open window anew when the role reaches a new level, the player pays, or a lost connection is back.
// If nothing has changed, the window must stay as it is, with everything that is selected.
TEST_P(Twice, ShownAnewAWindowStaysAsItIs) {
    growUp();
    becomeRich();
    for (const Way& way : allWays()) {
        if (way.scene || way.name == mailbox || !isLongRunOrOneIn(8)) continue;
        Dialog* window = openTab(way.name, 0);
        int tabs = window ? tabsOf(*window) : 0;
        closePanels();
        for (int tab = 0; tab < tabs; ++tab)
            for (int i = 0; i < 4; ++i)
                if (tabs < 6 || isLongRunOrOneIn(8)) compareAnew(way.name, tab);
    }
}

// The player's next tap refers to the selected row. So whatever happens meanwhile, the same row must stay selected, or
// none.
struct Chosen : WithOthers<Twice> {
    using Choices = std::map<std::string, std::string>;  // the selected row of each list, by the name of the list

    // Rows have no name, so a row is known by its item or its first text. Numbers in the text are left out, because
    // they may change.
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
    // Adds the selected rows of all lists, and the ticked items.
    static void lookAtChoices(Node3D& part, Choices& choices) {
        if (!part.visible()) return;
        if (auto* panel = dynamic_cast<ListItemPanel*>(&part)) {
            std::string& ticked = choices[nameOf(part) + " ticks"];
            for (const ListItem& item : panel->getDataArr())
                if (item.select && item.data) ticked += " " + std::to_string(item.data->id);
            return;
        }
        auto* list = dynamic_cast<List*>(&part);
        if (const Node3D* row = list && list->selectEnable ? list->selection() : nullptr)
            choices[nameOf(part)] = nameOfRow(*row);
        for (const auto& child : part.children()) lookAtChoices(*child, choices);
    }
    // Removes the ticks that the window has set itself.
    void untick(Node3D& part) {
        auto* panel = dynamic_cast<ListItemPanel*>(&part);
        auto ticked = panel ? std::ranges::find(panel->getDataArr(), true, &ListItem::select)
                            : decltype(panel->getDataArr().begin())();
        if (panel && ticked != panel->getDataArr().end())
            if (UIBase3D* cell = panel->getCell(ticked->index); cell && isInReach(*cell)) { tapMiddle(*cell); }
        auto children = part.children();
        for (const auto& child : children) untick(*child);
    }
    // Whether the list with this name shows this row.
    static bool hasRow(const Node3D& part, const std::string& list, const std::string& row) {
        if (!part.visible()) return false;
        if (auto* rows = dynamic_cast<const List*>(&part); rows && nameOf(part) == list)
            return any(const_cast<List*>(rows)->cells(), [&](const auto& cell) { return nameOfRow(*cell) == row; });
        return any(part.children(), [&](const auto& child) { return hasRow(*child, list, row); });
    }
    // Taps a button and compares the selected rows before and after. The command is either refused, or carried out:
    // then a selected row may have disappeared.
    void ask(const std::string& panel, int tab, const std::string& button, bool isRefused) {
        Dialog* window = openTab(panel, tab);
        if (!window) return;
        untick(*window);
        auto part = find(button);
        if (!part || part->toggle()) return;
        Choices before, after;
        lookAtChoices(*window, before);
        last = panel + " " + std::to_string(tab) + ": " + button + (isRefused ? ", refused" : "");
        auto askedBefore = std::exchange(demo::OnCommand::asked, {});
        isInTrouble = isRefused;
        if (isRefused) refuseAll();
        pay(*part);
        endTrouble(*server);
        isInTrouble = false;
        settle();  // that button may have led out of the game
        bool hasAsked = !demo::OnCommand::asked.empty();
        demo::OnCommand::asked.merge(askedBefore);
        window = UIopenManager::getDiaog(panel);
        if (!hasAsked || !window || !window->isPopup() || MapUtil::here() != home) return;
        lookAtChoices(*window, after);
        for (const auto& [list, chosen] : before) {
            auto same = after.find(list);
            bool hasChanged = same != after.end() && same->second != chosen && !same->second.empty();
            bool isInRow = button.starts_with(list);  // the tap itself has selected another row
            if (hasChanged && !isInRow && (isRefused || hasRow(*window, list, chosen)))
                found(last + ": " + list + " has " + same->second + " chosen, and had " + chosen);
        }
    }
    // Opens all windows one above the other, so that a change affects all of them at once. Returns their selected rows.
    std::map<std::string, Choices> openAll(int tab) {
        std::map<std::string, Choices> choicesOf;
        closePanels();
        for (const Way& way : allWays()) {
            if (way.scene || way.name == mailbox) continue;
            last = "opening " + way.name + " " + std::to_string(tab);
            UIopenManager::Open({.type = way.name, .index = tab, .action = MenuParams::OPEN, ._isCloseOther = false});
            seconds(.5);
            Dialog* window = UIopenManager::getDiaog(way.name);
            if (!window || !window->isPopup() || window->index != tab) continue;
            turnTo(*window, tab);
            chooseRows(*window);
            untick(*window);
            choicesOf[way.name];
        }
        seconds(1);
        for (auto& [name, choices] : choicesOf) lookAtChoices(*UIopenManager::getDiaog(name), choices);
        return choicesOf;
    }
    // Another player logs in, the connection is lost, or a new day begins.
    void causeChange(std::string_view what) {
        if (what == "somebody has come") {
            auto other = make<Client>();
            bring(*other, "other");
            other->gate->close();  // the messages that follow go nowhere
        } else if (what == "a lost link") {
            isInTrouble = true;
            server->drop(demo::Door::Gate);
            waitForLostConnection();
            waitForReturn();
            isInTrouble = false;
        } else {
            goToMidnight(2);
        }
        seconds(6);
    }
    // Reports a fault if another row of a list is selected than before. A list without a selected row is no fault.
    void compareChoices(const std::map<std::string, Choices>& before, std::string_view what) {
        for (const auto& [name, choices] : before) {
            Dialog* window = UIopenManager::getDiaog(name);
            if (!window->isPopup()) continue;
            Choices after;
            lookAtChoices(*window, after);
            for (const auto& [list, chosen] : choices)
                if (auto same = after.find(list); same != after.end() && same->second != chosen)
                    found(list + " has " + same->second + " chosen after " + std::string(what) + ", and had " + chosen);
        }
    }
};

TEST_P(Chosen, ItIsWhatItWasWhateverHappens) {
    constexpr int mostTabs = 6;
    growUp();
    becomeRich();
    for (int tab = 0; tab < mostTabs; ++tab)
        for (const char* what : {"somebody has come", "a lost link", "another day"}) {
            if (!isLongRunOrOneIn(6)) continue;
            auto before = openAll(tab);
            causeChange(what);
            compareChoices(before, what);
        }
}

// Taps the buttons of all windows, each once while the server refuses everything and once normally.
TEST_P(Chosen, ItIsWhatItWasWhateverTheServerSays) {
    growUp();
    becomeRich();
    drinkNothing();
    for (const Way& way : allWays()) {
        if (way.scene || way.name == mailbox || !isLongRunOrOneIn(10)) continue;
        Dialog* window = openTab(way.name, 0);
        int tabs = window ? tabsOf(*window) : 0;
        for (int tab = 0; tab < tabs; ++tab) {
            auto names = openTab(way.name, tab) ? buttons() : std::set<std::string>();
            for (const std::string& name : names)
                for (bool isRefused : {true, false})
                    if (isLongRunOrOneIn(4)) {
                        ask(way.name, tab, name, isRefused);
                        closePanels();
                        goBack();
                    }
            closePanels();
        }
    }
}

// While the connection is lost, the role changes completely on the server, as if somebody else had played it. When the
// connection is back, the client must show only the new state.
struct Away : Twice {};

// There are two cases: first the role loses everything that it got while playing, then it gets everything back.
TEST_P(Away, WhateverHasHappenedItLooksTheSameToWhoComesBackAndWhoBeginsAnew) {
    growUp();
    Life young = lifeOf(role());
    live();
    Life old = lifeOf(role());
    for (const auto& [life, when] :
         {std::pair(&young, "what was taken from the player"), std::pair(&old, "what the player got")}) {
        isInTrouble = true;
        server->drop(demo::Door::Gate);
        auto playedRole = server->accounts["test1"].roles[0];
        until("the line is lost", [&] { return !playedRole->gate; });
        Value states = life->states;
        states.set("skills", playedRole->states.rows()["skills"]);  // learned skills are never lost
        playedRole->states = {};
        playedRole->states.rows(states);
        playedRole->record = life->record;
        waitForLostConnection();
        waitForReturn();
        isInTrouble = false;
        seconds(10);
        leave();
        auto stayed = allSights();
        comeBack();
        compare(stayed, std::string("after a new login, of ") + when + " while the connection was lost");
    }
}

// The client asks for much data when it starts. If those commands are refused or their answers are lost, it must ask
// again later.
struct Anew : Twice {};

TEST_P(Anew, WhatWasRefusedOrLostIsThereInTheEnd) {
    if (!minutes) GTEST_SKIP() << "only a long run (./child) has time for this";
    growUp();
    allSights();
    stop();
    demo::OnCommand::asked.clear();
    enter();
    seconds(10);
    constexpr int32_t lastOfPlay = 199998;
    std::set<int32_t> asked = demo::OnCommand::asked;
    std::erase_if(asked, [](int32_t command) { return command > lastOfPlay; });
    closePanels();
    auto before = allSights();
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
            waitForLostConnection();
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

// A command was carried out, but its answer was lost with the connection. When the connection is back, the open window
// must show the same as if it was opened now, and as after a new login.
struct Lost : Twice {
    // Taps a button, and then buttons in the windows that it opens, until a command is sent. The server doesn't answer
    // it.
    void ask(const std::string& button) {
        constexpr size_t deepest = 3;
        std::string next = button;
        for (size_t step = 0; step < deepest && demo::OnCommand::asked.empty(); ++step) {
            auto part = find(next);
            if (!part) return;
            const Dialog* from = windows().back();
            tapMiddle(*part);
            seconds(.5);
            if (windows().empty() || windows().back() == from) return;
            auto names = buttons();
            if (names.empty()) return;
            next = *std::next(names.begin(), static_cast<ptrdiff_t>(below(names.size())));
            last += ", " + next;
        }
    }
    // Cuts the connection and waits until the player is back in the game.
    void loseConnection() {
        server->drop(demo::Door::Gate);
        waitForLostConnection();
        endTrouble(*server);
        waitForReturn();
    }
    bool hasChosen = false;  // whether a tap has changed what the client remembers until the next login

    // Taps a button, loses the answer and the connection, and returns what the window shows afterwards. Empty if no
    // command was sent or the tap has changed the page, because that can't be compared.
    Sight afterLost(const std::string& button, Dialog& window) {
        constexpr int32_t never = 60000;
        Sight before, after;
        lookAt(window, before);
        auto askedBefore = std::exchange(demo::OnCommand::asked, {});
        isInTrouble = true;
        server->line.delay = never;
        ask(button);
        bool isLost = !demo::OnCommand::asked.empty() && hasSession();
        if (hasSession()) {
            lookAt(window, after);
            loseConnection();
        }
        endTrouble(*server);
        demo::OnCommand::asked.merge(askedBefore);
        seconds(2);
        isInTrouble = false;
        settle();
        bool isTurned = isLost && !differences(before, after).empty();
        hasChosen |= isTurned;
        if (!isLost || isTurned || !window.isPopup() || MapUtil::here() != home) return {};
        if (oneIn(3)) {
            if (auto again = find(button)) pay(*again);  // checks that the price on the button is right again
            return {};
        }
        chooseRows(window);
        seconds(.3);
        return sight(window);
    }
    // Compares the window after the lost answer with the same window opened again.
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
    // Returns the visible contents of each tab of the window.
    std::vector<Sight> sights(const std::string& panel, int tabs) {
        std::vector<Sight> sightOfTab;
        for (int tab = 0; tab < tabs; ++tab) {
            Dialog* window = openTab(panel, tab);
            sightOfTab.push_back(window ? sight(*window) : Sight());
            closePanels();
        }
        return sightOfTab;
    }
    // Tries each button of a window. Then all tabs must show the same as after a new login.
    void compareLost(const std::string& panel) {
        Dialog* window = openTab(panel, 0);
        int tabs = window ? tabsOf(*window) : 0;
        closePanels();
        std::set<std::string> tried;
        hasChosen = false;
        for (int tab = 0; tab < tabs; ++tab) {
            auto names = openTab(panel, tab) ? buttons() : std::set<std::string>();
            std::erase_if(names, [](const std::string& name) { return find(name)->toggle(); });
            closePanels();
            for (const std::string& name : names)
                if (tried.insert(name).second && isLongRunOrOneIn(8)) tryIt(panel, tab, name);
        }
        if (hasChosen) return;
        std::vector<Sight> stayed = sights(panel, tabs);
        comeBack();
        std::vector<Sight> anew = sights(panel, tabs);
        for (int tab = 0; tab < tabs; ++tab)
            for (const std::string& difference : differences(stayed[tab], anew[tab]))
                found(panel + " " + std::to_string(tab) + ", after a new login: " + difference);
    }
};

TEST_P(Lost, WhatWasCarriedOutCounts) {
    growUp();
    becomeRich();
    // The mailbox reads the next letter each time, and a player who joins the battle "sangshi" is called away later.
    constexpr std::string_view goOn[] = {mailbox, "sangshi"};
    for (const Way& way : allWays())
        if (!way.scene && !has(goOn, way.name) && isLongRunOrOneIn(8)) compareLost(way.name);
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Chosen, testing::Values(70), testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(OfLevel, Lost, testing::Values(70), testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(OfLevel, Anew, testing::Values(45), testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(OfLevel, Twice, testing::Values(1, 20, 45, 70), testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(OfLevel, Away, testing::Values(45), testing::PrintToStringParamName());

}  // namespace
