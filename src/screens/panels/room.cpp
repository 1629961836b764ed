#include "screens/panels/room.h"

#include "base/clock.h"
#include "base/lists.h"
#include "base/report.h"
#include "screens/alerts/alerts.h"
#include "screens/Column.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "script/registry.h"
#include "velm/covers.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/Offering.h"
#include "velm/StageObj.h"
#include "velm/TipManager.h"
#include "velm/UIMouseMgr.h"

#include <ranges>

namespace {

void addWindows(const Node3D& sheet, std::vector<std::shared_ptr<View>>& all) {
    for (const auto& child : sheet.children())
        if (auto window = std::dynamic_pointer_cast<View>(child)) all.push_back(window);
        else if (dynamic_cast<const Box*>(child.get())) addWindows(*child, all);
}

// Where it will stand: most windows do in the middle.
Rectangle placeOf(const UIBase3D& part) {
    auto* window = dynamic_cast<const Dialog*>(&part);
    if (!window || !window->popupCenter()) return areaOf(part);
    return {(StageObj::stageWidth() - part.width()) / 2, (StageObj::stageHeight() - part.height()) / 2, part.width(),
            part.height()};
}

// What was offered beside the middle, see standsAside().
bool givesWay(const UIBase3D& window) {
    auto* dialog = dynamic_cast<const Dialog*>(&window);
    return dialog && dialog->isOffered && !dialog->popupCenter();
}

// That keeps nobody waiting but others of its kind, and neither does what an open panel hides: he can neither read it
// nor put it away.
bool isTaken(const Rectangle& place, const UIBase3D* by = nullptr, bool isOffer = false) {
    std::vector<Rectangle> panels;
    for (const auto& window : openWindows() | std::views::reverse) {
        Rectangle area = areaOf(*window);
        auto hides = [&](const Rectangle& panel) { return panel.intersection(area) == area; };
        auto* dialog = dynamic_cast<const Dialog*>(window.get());
        if (window.get() == by || !window->visible() || (dialog && dialog->closing)) continue;
        if (givesWay(*window) && !isOffer) continue;
        if (isModule(*window)) panels.push_back(area);
        else if (covers(area, place) && !any(panels, hides)) return true;
    }
    return false;
}

// Where he looks.
bool isMiddleFree() {
    constexpr double side = 120;
    return !isTaken({(StageObj::stageWidth() - side) / 2, (StageObj::stageHeight() - side) / 2, side, side});
}

bool isFree(const UIBase3D& part, bool isOffer) {
    Rectangle place = placeOf(part);
    return !isTaken(place, &part, isOffer) && isFreeInColumn(part, place);
}

bool isAtLeisure() { return !isTimed() && !isInFight() && !isOnHisWay() && seesWorld(); }

// What keeps something waiting, and from which kind on.
struct Obstacle {
    Turn from;
    bool (*isThere)(Turn turn, const UIBase3D* part);
};
constexpr Obstacle obstacles[] = {
    {Turn::Result, [](Turn, auto*) { return TipManager::isShowTips; }},  // the tap that ends it would press what comes
    {Turn::Result, [](Turn turn, auto* part) { return part ? !isFree(*part, turn >= Turn::News) : !isMiddleFree(); }},
    {Turn::Story, [](Turn, auto*) { return UIopenManager::isOpenModule(); }},
    {Turn::News, [](Turn, auto*) { return UIMouseMgr::isTouched(); }},  // it would take the stick out of his hand
    {Turn::Offer, [](Turn, auto*) { return !isAtLeisure(); }},
};
bool mayCome(Turn turn, const UIBase3D* part) {
    if (turn == Turn::Question) return !shownMyAlert() && !shownMessageAlert();
    return !any(obstacles, [=](const Obstacle& one) { return turn >= one.from && one.isThere(turn, part); });
}

struct Turns : Owner {
    struct Waiting {
        Turn turn;
        Callback come;
        bool isQuiet;  // nothing but room is missing
    };
    std::vector<Waiting> waiting;      // the most important first
    double busyAt = CacheTimer::time;  // when he wasn't at leisure last
    double nextAsked = 0;              // others may ask him something from then on
    bool isCalling = false;

    Turns() {
        constexpr int pause = 300;
        doLoop(pause, &Turns::call);
    }
    // Nobody comes before who is more important, and between two steps of the story he is at leisure only for a moment.
    // What is offered comes from call(), which says so.
    bool isNext(Turn turn) const {
        constexpr double moment = 1500, toFind = 4000;  // what he taps next, among all those buttons
        if (turn == Turn::Question) return CacheTimer::time >= nextAsked;
        if (turn >= Turn::News && !isCalling) return false;
        auto isDue = [](const Waiting& one) { return one.turn == Turn::Story && one.isQuiet; };
        if (turn == Turn::Offer)
            return CacheTimer::time - busyAt >= moment && UIMouseMgr::untouchedFor() >= toFind && !any(waiting, isDue);
        return isCalling || waiting.empty() || turn <= waiting.front().turn;
    }
    void call() {
        if (!isAtLeisure()) busyAt = CacheTimer::time;
        isCalling = true;
        for (const Waiting& next : std::vector(waiting)) {
            std::optional<Offering> offering;
            if (next.turn >= Turn::News) offering.emplace();
            if (leaveTurn(next.come)) guarded("turn", [&] { next.come(); });
        }
        isCalling = false;
    }
};

}  // namespace

std::vector<std::shared_ptr<View>> openWindows() {
    std::vector<std::shared_ptr<View>> all;
    addWindows(DialogManager::current(), all);
    return all;
}

bool isModule(const View& window) {
    const PanelKey* known = findPanel(window.name);
    return known && known->place == BeforeTheWorld && UIopenManager::getDiaog(window.name) == &window;
}

bool hasRoom(const UIBase3D& part) {
    bool isOffer = givesWay(part);
    return !(isOffer && UIopenManager::isOpenModule()) && isFree(part, isOffer);
}

void standsAside(Dialog& window) {
    follow(window, [own = &window] { return hasRoom(*own); }).tell([own = &window](bool on) { own->visible(on); });
}

bool seesWorld() { return !UIopenManager::isOpenModule() && isMiddleFree(); }

void closeUncalled() {
    for (const auto& window : openWindows() | std::views::reverse) {
        auto* dialog = dynamic_cast<Dialog*>(window.get());
        if (seesWorld()) return;
        if (dialog && dialog->isOffered) dialog->close("unseen");
    }
}

bool takeTurn(Turn turn, const Callback& come, const UIBase3D* part, bool isQuiet) {
    auto& turns = session<Turns>();
    leaveTurn(come);
    if (isQuiet && turns.isNext(turn) && mayCome(turn, part)) {
        constexpr double toPlay = 5000;  // though somebody asks without end
        if (turn == Turn::Question) turns.nextAsked = CacheTimer::time + toPlay;
        return true;
    }
    turns.waiting.insert(std::ranges::upper_bound(turns.waiting, turn, {}, &Turns::Waiting::turn),
                         {turn, come, isQuiet});
    return false;
}

bool leaveTurn(const Callback& come) {
    return std::erase_if(session<Turns>().waiting, [&](const auto& one) { return one.come == come; });
}

Listeners& sceneLeft() {
    static Listeners all;
    return all;
}
