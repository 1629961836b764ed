#include "hand/Life.h"

#include "base/lists.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "screens/alerts/Toasts.h"
#include "screens/TaskDataManager.h"
#include "screens/whyDear.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/NewbieControl.h"
#include "session/hud/barButtons.h"
#include "session/hud/menuButtons.h"
#include "velm/Clip.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/UI3D.h"
#include "velm/UIButton.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"

namespace {

constexpr const char* tracker = "MobileTaskView/main";
// The keys of windows that close by themselves, or need no answer from the player.
constexpr std::string_view passing[] = {"", "duibai", "xinjineng", "shengji", "shiyongwuping", "jipindiaoluo"};

// Calls `see` for each visible node. If it returns false, the node's children are skipped.
template <class F> void walk(const Node3D& node, F see) {
    if (!node.visible() || !see(node)) return;
    for (const auto& child : node.children()) walk(*child, see);
}

std::vector<std::string> textsOf(const Node3D& node) {
    std::vector<std::string> texts;
    walk(node, [&](const Node3D& part) {
        auto* label = dynamic_cast<const UILabel*>(&part);
        if (label && !label->text().empty()) texts.push_back(label->text());
        return true;
    });
    return texts;
}

std::shared_ptr<UIBase3D> shared(const UIBase3D& part) {
    return std::dynamic_pointer_cast<UIBase3D>(const_cast<UIBase3D&>(part).self());
}

// The open windows that wait for the player.
std::vector<Dialog*> asking() {
    std::vector<Dialog*> waiting = windows();
    std::erase_if(waiting, [](const Dialog* window) { return std::ranges::count(passing, nameOf(*window)) > 0; });
    return waiting;
}

// The components with a red dot that the player can tap. What lies inside of a tab or a row comes before the tab or the
// row.
Parts dotted(const Node3D& from) {
    Parts parts;
    walk(from, [&](const Node3D& node) {
        auto* part = dynamic_cast<const UIBase3D*>(&node);
        if (part && hasTarget(*part) && isInReach(*part)) parts.push_back(shared(*part));
        return true;
    });
    std::ranges::reverse(parts);
    return parts;
}

// Whether this is the button for which the page was made. Such buttons have certain colours.
bool isMain(const std::shared_ptr<UIBase3D>& part) {
    if (auto* clip = dynamic_cast<const Clip*>(part.get())) return clip->skin() == "png.hero.jihuo";
    auto* button = dynamic_cast<const UIButton*>(part.get());
    return button && !part->disabled() && !part->gray() &&
           any(std::array{"btn_tongyong2", "btn_tongyong6", "btn_tongyong7"},
               [&](const char* skin) { return button->skin().ends_with(skin); });
}

std::string firstText(const Node3D& node) {
    auto texts = textsOf(node);
    return texts.empty() ? "" : " " + texts.front();
}

// The name of a component with its text, and in a list also with the text of its row, because all rows have the same
// name.
std::string called(const UIBase3D& part) {
    const Node3D* row = &part;
    while (row->parent() && row->parent()->name != "content") row = row->parent();
    bool isInRow = row->parent() && row != &part;
    return nameOf(part) + firstText(part) + (isInRow ? " of" + firstText(*row) : "");
}

// Whether the text of a button says that it buys something.
bool isBuying(const std::string& button) { return button.find("购买") != button.npos; }

}  // namespace

double Life::minute() const { return (static_cast<double>(server->now()) - began_) / 60000; }

void Life::say(const std::string& text) const {
    std::printf("%5.1f  %s\n", minute(), text.c_str());
    std::fflush(stdout);
}

// Prints the player's level, his task and how full his bag is.
void Life::tell() const {
    auto& bag = session<ItemDataManager>();
    const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
    say("level " + std::to_string(myself().lvl) + ", " + (task ? task->taskname() : "no task") + ", bag " +
        std::to_string(bag.userItemNum()) + "/" + std::to_string(bag.bagMaxLen()));
}

// Prints the short messages that are new on the screen. Green ones only say what the player has got, and are left out.
void Life::listen() {
    std::set<std::string> shownNow;
    walk(*UI3D::main().parent(), [&](const Node3D& node) {
        if (!dynamic_cast<const Toasts*>(&node)) return true;
        for (const std::string& text : textsOf(node)) shownNow.insert(text);
        return false;
    });
    for (const std::string& text : shownNow)
        if (!heard_.contains(text) && text.find("#8FD14F") == text.npos) say("      reads: " + text);
    heard_ = shownNow;
}

// Taps a component and prints the messages that follow. Always returns true, so that callers can return its result.
bool Life::tapPart(const Part& part) {
    DevicePoint place = UIMouseMgr::middleOf(*part);
    touch(Input::Press, place);
    touch(Input::Release, place);
    for (int i = 0; i < 4; ++i) {
        frames(10);
        listen();
    }
    return true;
}

// Taps the component with this path. Returns false if it isn't shown or is covered.
bool Life::reach(const std::string& path) {
    if (!isShown(path)) return false;
    Part part = shared(the(path));
    return isInReach(*part) && tapPart(part);
}

// Taps the button with this label. Returns false if there is none.
bool Life::pressLabel(const std::string& label) {
    Parts parts = inReach(*UI3D::main().parent());
    auto wanted = std::ranges::find_if(parts, [&](const Part& part) {
        auto* button = dynamic_cast<const UIButton*>(part.get());
        return button && button->label() == label;
    });
    return wanted != parts.end() && tapPart(*wanted);
}

// Taps the main button of a notice that lies above all windows. Returns false if there is none.
bool Life::acceptNotice() {
    Parts parts = inReach(DialogManager::current().getTopBox());
    auto main = std::ranges::find_if(parts, isMain);
    return main != parts.end() && tapPart(*main);
}

// Taps where the arrow for beginners points. Returns false without an arrow.
bool Life::obey() {
    Part target;
    const Node3D& screen = asking().empty() ? *UI3D::main().parent() : *asking().back();
    walk(screen, [&](const Node3D& node) {
        if (auto* arrow = dynamic_cast<const NewbieView*>(&node); arrow && arrow->disTarget())
            target = shared(*arrow->disTarget());
        return !target;
    });
    return target && tapPart(target);
}

// Reacts to the topmost window: accepts a notice, follows the arrow or taps the main button. After three times it
// leaves the window instead.
void Life::answer() {
    if (reach("fuhuo/but_1")) return;  // a dead role comes back to life in the way that costs nothing
    Dialog& top = *asking().back();
    std::string name = nameOf(top);
    if (told_.insert(name).second) {
        say("  meets " + name);
        picture("meets_" + name);
    }
    constexpr int patience = 3;
    if (answered_[name] < patience) {
        if (acceptNotice() || obey()) return void(++answered_[name]);
        Parts parts = inReach(top);
        if (auto main = std::ranges::find_if(parts, isMain); main != parts.end()) {
            ++answered_[name];
            return void(tapPart(*main));
        }
    }
    leave();
}

// Closes the topmost window by its cross, by its main button or by a tap beside it. After 12 tries it reports the
// window and closes it directly.
void Life::leave() {
    if (acceptNotice()) return;
    Dialog& top = *asking().back();
    std::string name = nameOf(top);
    constexpr int most = 12;
    if (++answered_[name] > most) {
        say("  can't leave " + name);
        picture("stuck_" + name);
        return DialogManager::current().closeAll();
    }
    Parts parts = inReach(top);
    auto way = std::ranges::find_if(parts, [](const Part& part) { return isCross(*part); });
    if (way == parts.end()) way = std::ranges::find_if(parts, isMain);
    if (way != parts.end()) tapPart(*way);
    else {
        touchBeside();
        frames(20);
    }
}

// Taps the main task when the role has nothing to do, or when the task has made no progress for a minute.
void Life::follow() {
    constexpr int rest = 4, patience = 120;  // half seconds
    const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
    if (!task) return;  // all main tasks are done
    bool isBusy = avatar().isMoving() || fight().isHook() || fight().isFighting();
    idle_ = isBusy ? 0 : idle_ + 1;
    still_ = task->value == progress_ ? still_ + 1 : 0;
    progress_ = task->value;
    if (idle_ < rest && still_ < patience) return;
    if (still_ >= patience && told_.insert("slow " + std::to_string(task_)).second) {
        say("  gets on slowly");
        picture("slow_" + std::to_string(task_));
    }
    idle_ = still_ = 0;
    if (obey()) return;
    if (MapUtil::isDuplicate() && !fight().isHook()) return void(reach("mobile_shang/btn_guaji"));
    if (!isShown(tracker) && (pressLabel("离开") || pressLabel("离开副本"))) return;
    if (!reach(tracker) && told_.insert("no task").second) {
        say("  can't reach the task");
        picture("no_task");
    }
}

// Visits the windows behind all buttons of the main screen.
void Life::explore() {
    for (const char* button :
         {"mobile_shang/but_bb", "zuoshang/btn_bianqiang", "zuoshang/btn_tq", "zuoshang/but_vip", "kaiqi_you/btn_di",
          "mobileSkill/btn_tisheng", "zuoshang_tishi", "zhukong/but_she", "zhukong/anniu_li", "zhukong/anniu_xs"})
        visit(button);
    for (const BarButton& button : barButtons)
        if (*button.key) visit(std::string("youshang/") + button.name);
    for (const MenuButton& button : menuButtons) {
        if (std::string_view(button.key) == "shiqu") continue;  // the settings need no visit
        visit(openRow(
            button, [this](const std::string& path) { return isShown(path); },
            [this](const std::string& path) {
                reach(path);
                frames(30);
            }));
    }
}

// Makes room in a full bag as the game advises: uses what can be used and recycles what isn't needed.
void Life::tidy() {
    auto& bag = session<ItemDataManager>();
    constexpr int fewSlots = 5;
    constexpr double pause = 3;  // minutes
    if (!bag.IsBagfall(fewSlots) || minute() < tidied_ + pause || MapUtil::isDuplicate()) return;
    if (!reach("mobile_shang/but_bb")) return;
    tidied_ = minute();
    int32_t before = bag.userItemNum();
    for (const char* step : {"beibao/but_yjsy", "yijianshiyong/but_goumai", "beibaodi/but_hs"}) reach(step);
    if (reach("xinxitishi/but_1"))  // without VIP the role must walk to the NPC who recycles
        for (int i = 0; i < 120 && !isShown("huishou"); ++i) frames(30);
    reach("huishou/but_1");
    say("  tidies the bag: " + std::to_string(before) + " to " + std::to_string(bag.userItemNum()));
    if (!bag.IsBagfall(fewSlots) || !told_.insert("bag " + std::to_string(level_ / 10)).second) return;
    picture("bag_" + std::to_string(level_));
    std::string remaining;
    for (const auto& item : bag.itemarr())
        if (item) remaining += withReason(*item, item->counts) + ", ";
    say("    keeps " + remaining);
}

// Opens the window behind a button of the main screen, uses it and closes it. Buttons that were visited before are
// visited again only with a red dot, and at most every five minutes.
void Life::visit(const std::string& path) {
    constexpr double pause = 5;  // minutes
    if (!hasSession() || !isShown(path) || !asking().empty()) return;
    Part part = shared(the(path));
    auto lastVisit = visited_.find(path);
    if (!isInReach(*part) ||
        (lastVisit != visited_.end() && (!hasTarget(*part) || minute() < lastVisit->second + pause)))
        return;
    say("  " + path + (hasTarget(*part) ? " (dot)" : ""));
    visited_[path] = minute();
    tapPart(part);
    frames(20);
    if (asking().empty()) return say("    opens nothing");
    useWindow();
    while (!asking().empty()) leave();
    answered_.clear();
}

// Taps the main buttons of the page, each once, and then whatever has a red dot. Behind the dot the page may show
// something else, so the main buttons are tapped again. If a dot stays after two taps it is reported.
void Life::useWindow() {
    picture("window_" + nameOf(*asking().back()) + std::to_string(level_));
    std::map<std::string, int> mains, dots;  // how often each button was tapped
    for (int i = 0; i < 100 && !asking().empty(); ++i) {
        if (acceptNotice()) continue;
        Dialog& top = *asking().back();
        Parts parts = inReach(top), withDot = dotted(top);
        auto main =
            std::ranges::find_if(parts, [&](const Part& part) { return isMain(part) && !mains[called(*part)]; });
        if (main != parts.end()) {
            ++mains[called(*main->get())];
            spend(*main, top);
            continue;
        }
        constexpr int mostTaps = 2;
        auto times = [&](const Part& part) { return dots[called(*part)]; };
        auto next = std::ranges::min_element(withDot, {}, times);
        if (next == withDot.end()) return;
        if (times(*next) == mostTaps) {
            for (const Part& part : withDot) say("    the dot stays on " + called(*part));
            return picture("dot_" + nameOf(top) + std::to_string(level_));
        }
        ++dots[called(**next)];
        tapPart(*next);
        std::erase_if(mains, [](const auto& pressed) { return !isBuying(pressed.first); });
    }
}

// Taps a button again and again as long as the texts of the page change, at most ten times. A purchase is made once.
void Life::spend(const Part& part, const Dialog& page) {
    constexpr int most = 10;
    std::string what = called(*part);
    say("    presses " + what);
    for (int times = 0; times < most; ++times) {
        Picture before = look();
        auto heardBefore = heard_;
        auto textsBefore = textsOf(page);
        tapPart(part);
        if (!times && heardBefore == heard_ && changes(before, look()).empty()) say("      nothing happens");
        bool isStillThere = !asking().empty() && asking().back() == &page && part->scene() && isInReach(*part);
        if (isBuying(what) || !isStillThere || !isMain(part) || textsBefore == textsOf(page)) return;
    }
    say("      and could go on");  // its red dot may stay
}

// Runs half a second of the game, and lets the player react to what has happened.
void Life::step() {
    frames(30);
    listen();
    if (!hasSession() || !session<MapData>().sceneReady || !session<ThingSprite>().player()) return;
    if (!asking().empty()) return answer();
    answered_.clear();
    if (acceptNotice()) return;
    int32_t task = session<TaskDataManager>().getTaskid();
    if (myself().lvl / 10 != level_ / 10) picture("level_" + std::to_string(myself().lvl));
    if (myself().lvl != level_ || task != task_) {
        level_ = myself().lvl;
        task_ = task;
        tell();
        explore();
        reach(tracker);
    } else {
        tidy();
        follow();
    }
}

// Plays for so many minutes of the game.
void Life::live(double minutes) {
    if (!began_) began_ = static_cast<double>(server->now());
    for (double end = minute() + minutes; minute() < end;) step();
}
