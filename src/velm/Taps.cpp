#include "velm/Taps.h"

#include "base/clock.h"
#include "base/lists.h"
#include "velm/Asker.h"
#include "velm/covers.h"
#include "velm/UIButton.h"
#include "velm/UIMouseMgr.h"

#include <deque>

namespace {

struct Tap {
    int part = 0;  // the id of the tapped component; 0: the game world
    DevicePoint place = {};
    double time = -1e9;     // when the finger was lifted
    double began = -1e9;    // when the first tap of the run was made
    std::string said = {};  // what saidOn() returned for the component
    bool quick = false;
    bool turned = false;  // the tap has changed what the component does, and appeared() was called for it
} lastTap;

struct Click {
    std::weak_ptr<UIBase3D> hit;
    double time = 0;
} lastClick;

// A component for which appeared() was called.
struct Newcomer {
    int part;             // its id
    double since, toSee;  // when it has appeared, and how long the player needs to see it
    bool isUnasked;       // it has appeared by itself, and not because of a tap
    bool isNew() const { return CacheTimer::time - since < toSee; }
};
std::deque<Newcomer> newcomers;

// A window that closes.
struct Leaver {
    Rectangle area;  // in units of the canvas
    double since;
};
std::vector<Leaver> leavers;

// A button that waits for the server's answer.
struct Held {
    std::weak_ptr<UIBase3D> button;
    int64_t early = 0;  // the quick taps that were made in the meantime
};
std::vector<Held> held;

bool isFresh(double since) { return CacheTimer::time - since < momentToSee; }

bool isAtLastTap(DevicePoint place) {
    constexpr double fingertip = 40;
    return UIMouseMgr::distance(lastTap.place, place) < fingertip;
}

// Whether `node` is the component with this id, or stands in it.
bool isIn(const Node3D* node, int componentId) {
    while (node && node->id != componentId) node = node->parent();
    return node != nullptr;
}

// Whether the component, or one that contains it, is made for quick taps.
bool isQuick(const Node3D* node) {
    for (; node; node = node->parent())
        if (auto* component = dynamic_cast<const UIBase3D*>(node); component && component->quick()) return true;
    return false;
}

// Whether another component, or a button with another label, lies at the place of the last tap by now. A button that
// has called appeared() after the tap isn't another one: there the time of its Newcomer counts, after which the player
// can stop with the same button what he has started.
bool isOtherThere() {
    const UIBase3D* current = UIMouseMgr::hitAt(lastTap.place);
    int currentId = current ? current->id : 0;
    bool hasNewLabel = !lastTap.turned && Taps::saidOn(current) != lastTap.said;
    return currentId != lastTap.part || hasNewLabel;
}

// Whether a newcomer that contains `hit` is still too new for a press at this place. After a tap of the player that is
// so only where he taps on. A newcomer with a price also waits for a slow second tap.
bool isTooNew(const Newcomer& newcomer, const UIBase3D* hit, DevicePoint place) {
    if (!isIn(hit, newcomer.part)) return false;
    if (newcomer.isUnasked && isFresh(newcomer.since)) return true;
    bool hasPrice = newcomer.toSee > momentToSee;
    bool tapsOn = Taps::isInRun(place) || (hasPrice && isAtLastTap(place));
    bool cameDuringRun = newcomer.since >= lastTap.began;
    return tapsOn && cameDuringRun && newcomer.isNew();
}

void addVisible(const Node3D& node, std::vector<int>& ids) {
    if (!node.visible()) return;
    ids.push_back(node.id);
    for (const auto& child : node.children()) addVisible(*child, ids);
}

// The ids of all visible components.
std::vector<int> visibleIds() {
    std::vector<int> ids;
    if (auto root = UIMouseMgr::wrapper.lock()) addVisible(*root, ids);
    return ids;
}

// The entry of the held button to which `part` belongs, or null.
Held* holdOf(const UIBase3D& part) {
    for (Held& entry : held)
        if (auto button = entry.button.lock(); button && isIn(&part, button->id)) return &entry;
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
    std::erase_if(newcomers, [](const Newcomer& newcomer) { return !newcomer.isNew(); });
    bool isUnasked = Asker::current.expired();
    newcomers.push_back({.part = part.id, .since = CacheTimer::time, .toSee = toSee, .isUnasked = isUnasked});
    bool isTapped = part.id == lastTap.part;
    if (isTapped && !isUnasked) lastTap.turned = true;
}

void Taps::leaves(const UIBase3D& window) {
    std::erase_if(leavers, [](const Leaver& leaver) { return !isFresh(leaver.since); });
    leavers.push_back({areaOf(window), CacheTimer::time});
}

bool Taps::wasForLeaver(const UIPoint& place) {
    return any(leavers,
               [&](const Leaver& leaver) { return isFresh(leaver.since) && leaver.area.contains(place.x, place.y); });
}

// Whether the player means the component `hit`, on which he presses a finger. If he taps quickly several times at the
// same place, he means the component that lay there at the first tap.
static bool isIntended(const UIBase3D* hit, DevicePoint place) {
    bool isOther = Taps::isInRun(place) && isOtherThere();
    // Quick taps may go from one quick button to the next, such as the close buttons of several windows. After a tap on
    // another button they may not: it may have opened the window whose close button lies there now.
    if (isQuick(hit)) return !isOther || lastTap.quick;
    bool isNew = any(newcomers, [&](const Newcomer& newcomer) { return isTooNew(newcomer, hit, place); });
    return !isOther && !isNew;
}

// An ignored tap counts as a part of the current run: the run goes on until the player pauses.
bool Taps::beginTap(const UIBase3D* hit, DevicePoint place) {
    bool isAccepted = isIntended(hit, place);
    if (!isAccepted && isInRun(place)) lastTap.time = CacheTimer::time;
    return isAccepted;
}

void Taps::note(const UIBase3D* hit, DevicePoint place) {
    double now = CacheTimer::time;
    lastTap = {
        .part = hit ? hit->id : 0,
        .place = place,
        .time = now,
        .began = isInRun(place) ? lastTap.began : now,
        .said = saidOn(hit),
        .quick = isQuick(hit),
    };
}

bool Taps::noteClick(const std::shared_ptr<UIBase3D>& hit) {
    constexpr double longestPause = 300;
    bool isSameButton = hit && lastClick.hit.lock() == hit;
    bool isSecond = isSameButton && CacheTimer::time - lastClick.time <= longestPause;
    lastClick = {.hit = hit, .time = CacheTimer::time};
    if (isSecond) lastClick.hit.reset();  // a third click begins a new double click
    return isSecond;
}

bool Taps::isInRun(DevicePoint place) { return isFresh(lastTap.time) && isAtLastTap(place); }

void Taps::waited() { lastTap.time = CacheTimer::time; }

void Taps::carryOut(const UIBase3D& button, const Callback& action) {
    bool hasDoubleClick = button.hasEventListener(UIEvent::doubleClick);
    if (hasDoubleClick) return action();  // the second tap must not be ignored
    std::vector<int> visibleBefore = visibleIds();
    action();
    bool showsOrHides = button.toggle() || visibleIds() != visibleBefore;
    if (showsOrHides) appeared(button);  // now the button ignores the next quick tap
}

void Taps::hold(UIBase3D& button) {
    if (!isHeld(button)) held.push_back({std::static_pointer_cast<UIBase3D>(button.self())});
}

// The counted taps are carried out in the next frame. By then the messages that the server sends right after its answer
// have arrived, such as the new content of the bag.
void Taps::free(const UIBase3D& button) {
    Held* entry = holdOf(button);
    if (!entry) return;
    auto heldButton = entry->button.lock();
    auto tapAgain = [heldButton = heldButton.get(), taps = entry->early] {
        for (int64_t i = 0; i < taps; ++i) UIMouseMgr::tap(*heldButton);
    };
    if (entry->early > 0) heldButton->doFrameOnce(1, tapAgain);
    forget(button);
}

bool Taps::takes(const UIBase3D& hit) {
    Held* entry = holdOf(hit);
    if (entry && hit.quick()) ++entry->early;
    return !entry;
}

bool Taps::isHeld(const UIBase3D& button) { return holdOf(button); }

void Taps::forget(const Node3D& row) {
    std::erase_if(held, [&](const Held& entry) {
        auto button = entry.button.lock();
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
