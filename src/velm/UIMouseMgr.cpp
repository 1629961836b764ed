#include "velm/UIMouseMgr.h"

#include "base/clock.h"
#include "base/lists.h"
#include "base/report.h"
#include "platform/Window.h"
#include "velm/Asker.h"
#include "velm/Taps.h"
#include "velm/UIBase3D.h"

#include <map>
#include <set>

Signals UIMouseMgr::stage;
std::weak_ptr<Node3D> UIMouseMgr::wrapper;

namespace {

using Chain = std::vector<std::shared_ptr<UIBase3D>>;  // a component, followed by its ancestors

struct Finger {
    DevicePoint place, pressedAt;
    bool down = false;
    bool taken = false;  // the interface has taken the press, and not the game world
    bool isTap = false;  // lifting the finger sends a click
    std::weak_ptr<Node3D> pressed = {}, hovered = {};
    std::string said = {};  // the label of the pressed button at the time of the press, see Taps::saidOn()
};
std::map<int, Finger> fingers;
std::set<Key> keys;    // the held keys
double touchedAt = 0;  // when a finger, a mouse button or a key was used last

// Whether the input comes from a finger or the mouse.
bool isPointer(Input::Kind kind) {
    switch (kind) {
        case Input::Press:
        case Input::Move:
        case Input::Release:
        case Input::RightClick:
        case Input::Wheel: return true;
        default: return false;
    }
}

// Keeps `keys` and `touchedAt` up to date.
void noteKeysAndTime(const Input& input) {
    bool isKey = input.kind == Input::KeyDown || input.kind == Input::KeyUp;
    bool isTouch = isPointer(input.kind) && input.kind != Input::Move;
    if (isKey || isTouch) touchedAt = CacheTimer::time;
    if (input.kind == Input::KeyDown) keys.insert(input.key);
    if (input.kind == Input::KeyUp) keys.erase(input.key);
    if (input.kind == Input::Deactivate) keys.clear();  // an inactive window doesn't get KeyUp
}

Vector3D localPlace(const Node3D& node, EnginePoint at) {
    return node.inv() * Vector3D{static_cast<float>(at.x), static_cast<float>(at.y), 0, 1};
}

// Whether the component's hit area contains this place.
bool isAt(const UIBase3D& component, EnginePoint at) {
    if (!component.uirect) return false;
    Vector3D local = localPlace(component, at);
    const Rectangle& area = *component.uirect;
    return local[0] >= area.x && local[0] <= area.right() && local[1] >= area.y && local[1] <= area.bottom();
}

// False when the node is hidden, or when it is clipped and this place is outside of the clipped area.
bool isSeenAt(Node3D& node, EnginePoint at) {
    if (!node.visible()) return false;
    const Rectangle* clip = node.scrollRect();
    if (!clip) return true;
    Vector3D local = localPlace(node, at);
    return clip->contains(local[0], local[1]);
}

// Calls `found` with the components that take touches at this place, the topmost first, until it returns true. Returns
// whether it has returned true.
template <class F> bool search(Node3D& node, EnginePoint at, F found) {
    if (!isSeenAt(node, at)) return false;
    if (node.mouseChildren)
        for (size_t i = node.children().size(); i-- > 0;)  // the last child is drawn above the others
            if (search(*node.children()[i], at, found)) return true;
    auto* component = dynamic_cast<UIBase3D*>(&node);
    return component && component->mouseEnabled && isAt(*component, at) && found(*component);
}

// Whether a disabled component, or a part of one, lies at this place. Its touches go to the component behind it. If
// there is none they are ignored, and don't reach the game world.
bool isDisabledAt(Node3D& node, EnginePoint at, bool isInDisabled = false) {
    if (!isSeenAt(node, at)) return false;
    auto* component = dynamic_cast<const UIBase3D*>(&node);
    if (component && component->disabled()) isInDisabled = true;
    if (isInDisabled && component && isAt(*component, at)) return true;
    return any(node.children(), [&](const auto& child) { return isDisabledAt(*child, at, isInDisabled); });
}
bool isDisabledAt(DevicePoint at) {
    auto root = UIMouseMgr::wrapper.lock();
    return root && isDisabledAt(*root, StageObj::toEngine(at));
}

// The component and its ancestors. Empty for null, and when one of them is about to be deleted at the end of the frame.
Chain chainOf(Node3D* node) {
    Chain chain;
    for (; node; node = node->parent()) {
        auto shared = node->weak_from_this().lock();
        if (!shared) return {};
        if (auto component = std::dynamic_pointer_cast<UIBase3D>(shared)) chain.push_back(std::move(component));
    }
    return chain;
}

bool contains(const Chain& chain, const UIBase3D& component) {
    return any(chain, [&](const auto& member) { return member.get() == &component; });
}

// Sends the event to all components of the chain.
void tell(const Chain& chain, UIMouseEvent event) {
    for (const auto& component : chain) {
        event.target = component.get();
        guarded("input", [&] { component->receive(event); });
    }
}

// Sends rollOut to the components that the finger has left, and rollOver to those in `over`, on which it is now.
void hover(Finger& finger, const Chain& over, UIMouseEvent event) {
    Chain left = chainOf(finger.hovered.lock().get());
    std::erase_if(left, [&](const auto& component) { return contains(over, *component); });
    event.type = UIEvent::rollOut;
    tell(left, event);
    event.type = UIEvent::rollOver;
    tell(over, event);
    if (over.empty()) finger.hovered.reset();
    else finger.hovered = over.front();
}

// Sends the event to the components of the chain, and then to the listeners for all events.
void raise(UIMouseEvent event, const Chain& chain) {
    tell(chain, event);
    UIMouseMgr::stage.send(event.type, event);
}

// Sends a click, and a doubleClick if it is the second one, to the components on which the finger was both pressed and
// lifted. If it was pressed on one button and lifted on another, neither of them gets the click, but the window that
// contains both does.
void click(const Finger& finger, Chain over, UIMouseEvent event) {
    Chain pressed = chainOf(finger.pressed.lock().get());
    std::erase_if(over, [&](const auto& component) { return !contains(pressed, *component); });
    std::shared_ptr<UIBase3D> hit = over.empty() ? nullptr : over.front();
    if (hit && !Taps::takes(*hit)) return;
    Asker asker(hit);
    event.hit = hit.get();
    event.type = UIEvent::click;
    raise(event, over);
    event.type = UIEvent::doubleClick;
    if (Taps::noteClick(hit)) raise(event, over);
}

// Remembers where the finger was pressed, and decides who gets its further events: the interface or the game world. The
// game world gets no press that the player doesn't mean, and none on a disabled component.
void press(Finger& finger, const Chain& over) {
    std::shared_ptr<UIBase3D> hit = over.empty() ? nullptr : over.front();
    finger.pressedAt = finger.place;
    finger.down = true;
    finger.isTap = Taps::beginTap(hit.get(), finger.place);
    finger.taken = hit || !finger.isTap || isDisabledAt(finger.place);
    finger.pressed = hit;
    finger.hovered = hit;
    finger.said = Taps::saidOn(hit.get());
}

// The finger was lifted. If that was a tap, sends a click, unless the button has got another label since the press.
void release(Finger& finger, const Chain& over, const UIMouseEvent& event) {
    bool wasDown = std::exchange(finger.down, false);
    bool hasSameLabel = Taps::saidOn(finger.pressed.lock().get()) == finger.said;
    if (wasDown && finger.isTap && hasSameLabel) {
        Taps::note(event.hit, finger.place);
        click(finger, over, event);
    }
    bool isMouse = event.touchPointID == 0;
    if (!isMouse) hover(finger, {}, event);  // unlike the mouse, a lifted finger isn't over any component
}

UIEvent eventOf(Input::Kind kind) {
    switch (kind) {
        case Input::Press: return UIEvent::mouseDown;
        case Input::Release: return UIEvent::mouseUp;
        case Input::Wheel: return UIEvent::mouseWheel;
        default: return UIEvent::mouseMove;
    }
}

}  // namespace

UIBase3D* UIMouseMgr::hitAt(DevicePoint at) {
    UIBase3D* hit = nullptr;
    auto takeTopmost = [&](UIBase3D& component) {
        hit = &component;
        return true;
    };
    if (auto root = wrapper.lock()) search(*root, StageObj::toEngine(at), takeTopmost);
    return hit;
}

// Forgets the fingers that were lifted, but not the mouse, which has the number 0.
static void forgetLifted() {
    std::erase_if(fingers, [](const auto& entry) {
        const auto& [id, finger] = entry;
        return id != 0 && !finger.down;
    });
}

// Sends an event to `hit`, the component under the finger, and to its ancestors. `hit` is null beside the interface.
static void sendInput(const Input& input, Finger& finger, UIBase3D* hit) {
    Chain over = chainOf(hit);
    UIMouseEvent event{
        .type = eventOf(input.kind),
        .touchPointID = input.finger,
        .place = finger.place,
        .delta = input.kind == Input::Wheel ? input.y : 0,
        .shift = input.shift,
        .control = input.control,
        .hit = hit,
    };
    if (input.kind == Input::Press) press(finger, over);
    if (input.kind == Input::Move) hover(finger, over, event);
    raise(event, over);
    if (input.kind == Input::Release) release(finger, over, event);
}

// Returns whether the interface has used the input, so that the game world must ignore it.
bool UIMouseMgr::handle(const Input& input) {
    noteKeysAndTime(input);
    if (!isPointer(input.kind)) return false;
    if (input.kind == Input::Press) forgetLifted();
    last = input.finger;
    Finger& finger = fingers[last];
    if (input.kind != Input::Wheel) finger.place = {input.x, input.y};

    UIBase3D* hit = hitAt(finger.place);
    bool isOverInterface = hit != nullptr;
    if (input.kind == Input::RightClick)  // components ignore it
        return isOverInterface || isDisabledAt(finger.place);
    sendInput(input, finger, hit);
    // From the press to the release a finger belongs to the side that has taken the press, wherever it moves.
    bool belongsToPress = finger.down || input.kind == Input::Release;
    return belongsToPress ? finger.taken : isOverInterface;
}

bool UIMouseEvent::isOver(const UIBase3D& part) const { return isOver(part, {0, 0, part.width(), part.height()}); }

bool UIMouseEvent::isOver(const UIBase3D& part, const Rectangle& area) const {
    auto covers = [&](DevicePoint point) {
        Vector3D at = localPlace(part, StageObj::toEngine(point));
        return area.contains(at[0], at[1]);
    };
    return covers(place) || covers(fingers[touchPointID].pressedAt);
}

// Finds the nearest common ancestor of `hit` and `part`. The one in the later child of this ancestor is drawn above.
bool UIMouseEvent::isAbove(const UIBase3D& part) const {
    for (const Node3D* lower = &part; const Node3D* ancestor = lower->parent(); lower = ancestor)
        for (const Node3D* upper = hit; upper; upper = upper->parent()) {
            bool haveSameParent = upper->parent() == ancestor;
            if (haveSameParent) return ancestor->getChildIndex(*upper) > ancestor->getChildIndex(*lower);
        }
    return false;
}

DevicePoint UIMouseMgr::middleOf(const UIBase3D& part) {
    Rectangle area = part.uirect.value_or(Rectangle{0, 0, part.width() / part.scaleX(), part.height() / part.scaleY()});
    return part.devicePlace(area.x + area.width / 2, area.y + area.height / 2);
}

bool UIMouseMgr::isInReach(const UIBase3D& part) { return isInReach(part, middleOf(part)); }

bool UIMouseMgr::isInReach(const UIBase3D& part, DevicePoint at) {
    UIBase3D* hit = hitAt(at);
    return hit && contains(chainOf(hit), part);
}

void UIMouseMgr::tap(UIBase3D& part) {
    if (!isInReach(part)) return;
    Finger finger{.place = middleOf(part), .pressed = part.self()};  // as if a finger had pressed the component
    click(finger, chainOf(&part), {.type = UIEvent::click, .place = finger.place});
}

void UIMouseMgr::cancelClick(int touchPointID) { fingers[touchPointID].isTap = false; }

// The press counts as a tap on the component that it has uncovered. So if the player taps on at this place, that
// component reacts, after the moment that it takes him to see it. If the cover still lies there, because it belongs to
// the next window as well, it reacts at once. If only the game world lies there, further quick taps are ignored.
void UIMouseMgr::dragBelow(UIMouseEvent press) {
    UIBase3D* cover = press.hit;
    press.hit = hitAt(press.place);
    bool hasUncovered = press.hit && press.hit != cover;
    if (hasUncovered) {
        Asker asker(cover->self());  // the player has uncovered it himself: it doesn't count as appeared by itself
        Taps::appeared(*press.hit);
    }
    Taps::note(hasUncovered ? press.hit : cover, press.place);
    cancelClick(press.touchPointID);
    tell(chainOf(press.hit), press);
}

double UIMouseMgr::distance(DevicePoint from, DevicePoint to) {
    return std::hypot(to.x - from.x, to.y - from.y) / StageObj::scaleX;
}

bool UIMouseMgr::isTap(int touchPointID) { return fingers[touchPointID].isTap; }

bool UIMouseMgr::isStill(int touchPointID) {
    constexpr double longestTap = 10;  // in units of the canvas
    const Finger& finger = fingers[touchPointID];
    return distance(finger.pressedAt, finger.place) <= longestTap;
}

bool UIMouseMgr::isDown(int touchPointID) { return fingers[touchPointID].down; }

bool UIMouseMgr::isTouched() {
    return !keys.empty() || any(fingers, [](const auto& at) { return at.second.down; });
}

double UIMouseMgr::untouchedFor() { return isTouched() ? 0 : CacheTimer::time - touchedAt; }

DevicePoint UIMouseMgr::place(int touchPointID) { return fingers[touchPointID].place; }

std::vector<UIBase3D*> UIMouseMgr::getObjectsUnderPoint() {
    std::vector<UIBase3D*> all;
    auto collect = [&](UIBase3D& component) {
        for (const auto& member : chainOf(&component)) all.push_back(member.get());
        return false;  // the search goes on with the components below
    };
    if (auto root = wrapper.lock()) search(*root, StageObj::toEngine(place(last)), collect);
    return all;
}

void UIMouseMgr::forget() {
    for (auto& [id, finger] : fingers) finger = {finger.place};
    keys.clear();
    Taps::forget();
}
