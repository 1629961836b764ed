#include "velm/Taps.h"

#include "base/clock.h"
#include "base/lists.h"
#include "velm/Asker.h"
#include "velm/covers.h"
#include "velm/UIButton.h"
#include "velm/UIMouseMgr.h"

#include <deque>

namespace {

// What lay under the last tap, by its number; 0 is the ground. Who taps on and on began some time before.
struct Tap {
    int part = 0;
    DevicePoint place = {};
    double time = -1e9, began = -1e9;
    std::string said = {};
    bool quick = false;
    bool turned = false;  // he has made it do something else, and it has told so itself
} lastTap;

struct Click {
    std::weak_ptr<UIBase3D> hit;
    double time = 0;
} lastClick;

struct Newcomer {
    int part;
    double since, toSee;
    bool isUnasked;  // no tap of his has brought it
    bool isNew() const { return CacheTimer::time - since < toSee; }
};
std::deque<Newcomer> newcomers;

struct Leaver {
    Rectangle area;  // on the canvas
    double since;
};
std::vector<Leaver> leavers;

struct Held {
    std::weak_ptr<UIBase3D> button;
    int64_t early = 0;  // quick taps that it couldn't take yet
};
std::vector<Held> held;

bool isFresh(double since) { return CacheTimer::time - since < momentToSee; }

bool isAtLastTap(DevicePoint place) {
    constexpr double fingertip = 40;
    return UIMouseMgr::distance(lastTap.place, place) < fingertip;
}

bool isIn(const Node3D* node, int whole) {
    while (node && node->id != whole) node = node->parent();
    return node;
}

bool isQuick(const Node3D* node) {
    for (; node; node = node->parent())
        if (auto* component = dynamic_cast<const UIBase3D*>(node); component && component->quick()) return true;
    return false;
}

// Where he has tapped last. What has told that it does something else by now has told as well how long it takes to see
// that: whoever taps on and on may stop what he has begun.
bool isOtherThere() {
    const UIBase3D* now = UIMouseMgr::hitAt(lastTap.place);
    return (now ? now->id : 0) != lastTap.part || (!lastTap.turned && Taps::saidOn(now) != lastTap.said);
}

void addShown(const Node3D& node, std::vector<int>& all) {
    if (!node.visible()) return;
    all.push_back(node.id);
    for (const auto& child : node.children()) addShown(*child, all);
}
std::vector<int> allShown() {
    std::vector<int> all;
    if (auto root = UIMouseMgr::wrapper.lock()) addShown(*root, all);
    return all;
}

Held* holdOf(const UIBase3D& part) {
    for (Held& one : held)
        if (auto button = one.button.lock(); button && isIn(&part, button->id)) return &one;
    return nullptr;
}

}  // namespace

std::string Taps::saidOn(const Node3D* part) {
    auto* button = dynamic_cast<const UIButton*>(part);
    std::string words = button ? button->label() : "";
    std::erase_if(words, [](char letter) { return letter >= 0 && letter < 'A'; });
    return words;
}

void Taps::appeared(const Node3D& part, double toSee) {
    std::erase_if(newcomers, [](const Newcomer& one) { return !one.isNew(); });
    bool isUnasked = Asker::current.expired();
    newcomers.push_back({part.id, CacheTimer::time, toSee, isUnasked});
    lastTap.turned |= part.id == lastTap.part && !isUnasked;
}

void Taps::leaves(const UIBase3D& window) {
    std::erase_if(leavers, [](const Leaver& one) { return !isFresh(one.since); });
    leavers.push_back({areaOf(window), CacheTimer::time});
}

bool Taps::wasForLeaver(const UIPoint& place) {
    return any(leavers, [&](const Leaver& one) { return isFresh(one.since) && one.area.contains(place.x, place.y); });
}

// Whoever taps on and on means what lay there when he began.
bool Taps::isMeant(const UIBase3D* hit, DevicePoint place) {
    bool isAgain = isInRun(place), isOther = isAgain && isOtherThere();
    if (isQuick(hit)) isOther = isOther && !lastTap.quick;  // such as the cross of what he has only just opened
    else
        isOther = isOther || any(newcomers, [&](const Newcomer& one) {
                      bool isHurried = isAgain || (one.toSee > momentToSee && isAtLastTap(place));  // to read a price
                      bool isStill = isHurried && one.since >= lastTap.began && one.isNew();
                      return isIn(hit, one.part) && (isStill || (one.isUnasked && isFresh(one.since)));
                  });
    if (isAgain && isOther) lastTap.time = CacheTimer::time;
    return !isOther;
}

void Taps::note(const UIBase3D* hit, DevicePoint place) {
    double now = CacheTimer::time, began = isInRun(place) ? lastTap.began : now;
    lastTap = {hit ? hit->id : 0, place, now, began, saidOn(hit), isQuick(hit)};
}

bool Taps::isDouble(const std::shared_ptr<UIBase3D>& hit) {
    constexpr double longest = 300;
    bool isIt = hit && lastClick.hit.lock() == hit && CacheTimer::time - lastClick.time <= longest;
    lastClick = {isIt ? nullptr : hit, CacheTimer::time};
    return isIt;
}

bool Taps::isInRun(DevicePoint place) { return isFresh(lastTap.time) && isAtLastTap(place); }

void Taps::waited() { lastTap.time = CacheTimer::time; }

void Taps::carryOut(const UIBase3D& button, const Callback& action) {
    if (button.hasEventListener(UIEvent::doubleClick)) return action();  // a second tap does something of its own
    std::vector<int> before = allShown();
    action();
    if (button.toggle() || allShown() != before) appeared(button);
}

void Taps::hold(UIBase3D& button) {
    if (!isHeld(button)) held.push_back({std::static_pointer_cast<UIBase3D>(button.self())});
}

// What the server says behind its answer is there in the next frame.
void Taps::free(const UIBase3D& button) {
    Held* one = holdOf(button);
    if (!one) return;
    if (auto part = one->button.lock(); one->early)
        part->doFrameOnce(1, [part = part.get(), taps = one->early] {
            for (int64_t i = 0; i < taps; ++i) UIMouseMgr::tap(*part);
        });
    forget(button);
}

bool Taps::takes(const UIBase3D& hit) {
    Held* one = holdOf(hit);
    if (one && hit.quick()) ++one->early;
    return !one;
}

bool Taps::isHeld(const UIBase3D& button) { return holdOf(button); }

void Taps::forget(const Node3D& row) {
    std::erase_if(held, [&](const Held& one) {
        auto button = one.button.lock();
        return !button || isIn(button.get(), row.id);
    });
}

void Taps::forget() {
    lastTap = {};
    lastClick = {};
    newcomers.clear();
    leavers.clear();
    held.clear();
}
