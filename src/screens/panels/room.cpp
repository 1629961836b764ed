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

void addWindows(const Node3D& layer, std::vector<std::shared_ptr<View>>& all) {
    for (const auto& child : layer.children())
        if (auto window = std::dynamic_pointer_cast<View>(child)) all.push_back(window);
        else if (dynamic_cast<const Box*>(child.get())) addWindows(*child, all);
}

// The area that a part will cover. Most windows are moved to the middle of the canvas when they are shown.
Rectangle placeOf(const UIBase3D& part) {
    auto* window = dynamic_cast<const Dialog*>(&part);
    if (!window || !window->popupCenter()) return areaOf(part);
    return {(StageObj::stageWidth() - part.width()) / 2, (StageObj::stageHeight() - part.height()) / 2, part.width(),
            part.height()};
}

// Whether this is a small window at the edge that the game has opened by itself. It is hidden when something else needs
// its place, see standsAside().
bool givesWay(const UIBase3D& window) {
    auto* dialog = dynamic_cast<const Dialog*>(&window);
    return dialog && dialog->isOffered && !dialog->popupCenter();
}

// Whether an open window covers a part of this area, where a new window wants to appear. These open windows don't
// count:
// - `newWindow` itself;
// - panels, and windows that are wholly hidden by a panel, because the player can't close those now;
// - small windows that give way, unless the new window is of the same kind (`isOffer`).
bool isTaken(const Rectangle& place, const UIBase3D* newWindow = nullptr, bool isOffer = false) {
    std::vector<Rectangle> panels;  // those above the present window of the loop, which begins with the topmost one
    for (const auto& window : openWindows() | std::views::reverse) {
        auto* dialog = dynamic_cast<const Dialog*>(window.get());
        bool isClosed = !window->visible() || (dialog && dialog->closing);
        if (isClosed || window.get() == newWindow) continue;
        if (givesWay(*window) && !isOffer) continue;
        Rectangle area = areaOf(*window);
        auto hidesWindow = [&](const Rectangle& panel) { return panel.intersection(area) == area; };
        bool isHidden = any(panels, hidesWindow);
        if (isModule(*window)) panels.push_back(area);
        else if (!isHidden && covers(area, place)) return true;
    }
    return false;
}

bool isMiddleFree() {
    constexpr double side = 120;
    return !isTaken({(StageObj::stageWidth() - side) / 2, (StageObj::stageHeight() - side) / 2, side, side});
}

bool isFree(const UIBase3D& part, bool isOffer) {
    Rectangle place = placeOf(part);
    return !isTaken(place, &part, isOffer) && isFreeInColumn(part, place);
}

bool isIdle() { return !isTimed() && !isInFight() && !isOnHisWay() && seesWorld(); }

// A reason why something can't be shown now. It holds for the kind `from` and for all less important ones.
struct Obstacle {
    Turn from;
    bool (*isThere)(Turn turn, const UIBase3D* part);
};
constexpr Obstacle obstacles[] = {
    // The player closes a tip by a tap anywhere, and would hit the new window.
    {Turn::Result, [](Turn, auto*) { return TipManager::isShowTips; }},
    {Turn::Result, [](Turn turn, auto* part) { return part ? !isFree(*part, turn >= Turn::News) : !isMiddleFree(); }},
    {Turn::Story, [](Turn, auto*) { return UIopenManager::isOpenModule(); }},
    // The player may be steering with the joystick, and the new window would interrupt him.
    {Turn::News, [](Turn, auto*) { return UIMouseMgr::isTouched(); }},
    {Turn::Offer, [](Turn, auto*) { return !isIdle(); }},
};
bool hasNoObstacle(Turn turn, const UIBase3D* part) {
    if (turn == Turn::Question) return !shownMyAlert() && !shownMessageAlert();
    return !any(obstacles,
                [=](const Obstacle& obstacle) { return turn >= obstacle.from && obstacle.isThere(turn, part); });
}

// The queue of windows, questions and news that wait until takeTurn() allows them.
struct Turns : Owner {
    struct Waiting {
        Turn turn;
        Callback come;
        bool isQuiet;  // the caller's own condition is fulfilled
    };
    std::vector<Waiting> waiting;      // the most important first
    double busyAt = CacheTimer::time;  // when the player was last busy
    double nextQuestionAt = 0;         // other players' questions aren't shown before
    bool isCalling = false;

    Turns() {
        constexpr int pause = 300;
        doLoop(pause, &Turns::call);
    }
    // Whether nothing more important is waiting.
    bool isNext(Turn turn) const {
        if (turn == Turn::Question) return CacheTimer::time >= nextQuestionAt;
        // News and offers are shown only by call(), because it marks their windows as opened by the game itself.
        if (turn >= Turn::News && !isCalling) return false;
        if (turn == Turn::Offer) return isTimeForOffer();
        return isCalling || waiting.empty() || turn <= waiting.front().turn;
    }
    // Offers wait a moment longer, because the player is idle for a short time between two steps of the story, and
    // because he may be looking for the button that he wants to tap next.
    bool isTimeForOffer() const {
        constexpr double betweenSteps = 1500, toFindButton = 4000;
        bool isStoryDue = any(waiting, [](const Waiting& entry) { return entry.turn == Turn::Story && entry.isQuiet; });
        return !isStoryDue && CacheTimer::time - busyAt >= betweenSteps && UIMouseMgr::untouchedFor() >= toFindButton;
    }
    // Calls all that wait. Each callback asks takeTurn() again, and is put back into the queue if it still has to wait.
    void call() {
        if (!isIdle()) busyAt = CacheTimer::time;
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
        if (seesWorld()) return;
        auto* dialog = dynamic_cast<Dialog*>(window.get());
        if (dialog && dialog->isOffered) dialog->close("unseen");
    }
}

bool takeTurn(Turn turn, const Callback& come, const UIBase3D* part, bool isQuiet) {
    auto& turns = session<Turns>();
    leaveTurn(come);
    if (isQuiet && turns.isNext(turn) && hasNoObstacle(turn, part)) {
        constexpr double timeToPlay = 5000;  // between two questions, even if another player asks again and again
        if (turn == Turn::Question) turns.nextQuestionAt = CacheTimer::time + timeToPlay;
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
