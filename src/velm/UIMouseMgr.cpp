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

using Chain = std::vector<std::shared_ptr<UIBase3D>>;  // a component and those that it stands in, the inmost first

struct Finger {
    DevicePoint place, pressedAt;
    bool down = false, taken = false, isTap = false;
    std::weak_ptr<Node3D> pressed = {}, hovered = {};
    std::string said = {};  // on what is pressed, when the finger came down
};
std::map<int, Finger> fingers;
std::set<Key> keys;  // that are held
double touchedAt = 0;

Vector3D localPlace(const Node3D& node, EnginePoint at) {
    return node.inv() * Vector3D{static_cast<float>(at.x), static_cast<float>(at.y), 0, 1};
}

bool isAt(const UIBase3D& component, EnginePoint at) {
    if (!component.uirect) return false;
    Vector3D local = localPlace(component, at);
    const Rectangle& area = *component.uirect;
    return local[0] >= area.x && local[0] <= area.right() && local[1] >= area.y && local[1] <= area.bottom();
}

bool isSeenAt(Node3D& node, EnginePoint at) {
    const Rectangle* clip = node.scrollRect();
    if (!node.visible() || !clip) return node.visible();
    Vector3D local = localPlace(node, at);
    return clip->contains(local[0], local[1]);
}

// From the top of the picture down; `found` says whether to go on after a component that takes the place.
template <class F> bool search(Node3D& node, EnginePoint at, F found) {
    if (!isSeenAt(node, at)) return false;
    if (node.mouseChildren)
        for (size_t i = node.children().size(); i-- > 0;)
            if (search(*node.children()[i], at, found)) return true;
    auto* component = dynamic_cast<UIBase3D*>(&node);
    return component && component->mouseEnabled && isAt(*component, at) && found(*component);
}

// Whoever is disabled lets a finger through to the screen that he stands in, but not to the ground.
bool isDisabledAt(Node3D& node, EnginePoint at, bool isIn = false) {
    if (!isSeenAt(node, at)) return false;
    auto* component = dynamic_cast<const UIBase3D*>(&node);
    isIn |= component && component->disabled();
    if (isIn && component && isAt(*component, at)) return true;
    return any(node.children(), [&](const auto& child) { return isDisabledAt(*child, at, isIn); });
}
bool isDisabledAt(DevicePoint at) {
    auto root = UIMouseMgr::wrapper.lock();
    return root && isDisabledAt(*root, StageObj::toEngine(at));
}

// Nothing when it stands in a window that ends with this frame.
Chain chainOf(Node3D* node) {
    Chain chain;
    for (; node; node = node->parent()) {
        auto kept = node->weak_from_this().lock();
        if (!kept) return {};
        if (auto component = std::dynamic_pointer_cast<UIBase3D>(kept)) chain.push_back(std::move(component));
    }
    return chain;
}

bool holds(const Chain& chain, const UIBase3D& component) {
    return std::ranges::any_of(chain, [&](const auto& one) { return one.get() == &component; });
}

void tell(const Chain& chain, UIMouseEvent event) {
    for (const auto& component : chain) {
        event.target = component.get();
        guarded("input", [&] { component->receive(event); });
    }
}

void hover(Finger& finger, const Chain& over, UIMouseEvent event) {
    Chain left = chainOf(finger.hovered.lock().get());
    std::erase_if(left, [&](const auto& component) { return holds(over, *component); });
    event.type = UIEvent::rollOut;
    tell(left, event);
    event.type = UIEvent::rollOver;
    tell(over, event);
    if (over.empty()) finger.hovered.reset();
    else finger.hovered = over.front();
}

void raise(UIMouseEvent event, const Chain& chain) {
    tell(chain, event);
    UIMouseMgr::stage.send(event.type, event);
}

// A tap reaches what both the press and the release were on: pressing one button and releasing over another taps
// neither.
void click(const Finger& finger, Chain over, UIMouseEvent event) {
    Chain pressed = chainOf(finger.pressed.lock().get());
    std::erase_if(over, [&](const auto& component) { return !holds(pressed, *component); });
    std::shared_ptr<UIBase3D> hit = over.empty() ? nullptr : over.front();
    if (hit && !Taps::takes(*hit)) return;
    Asker asker(hit);
    event.hit = hit.get();
    event.type = UIEvent::click;
    raise(event, over);
    event.type = UIEvent::doubleClick;
    if (Taps::isDouble(hit)) raise(event, over);
}

void press(Finger& finger, const Chain& over) {
    finger.pressedAt = finger.place;
    finger.down = true;
    finger.isTap = Taps::isMeant(over.empty() ? nullptr : over.front().get(), finger.place);
    finger.taken = !over.empty() || !finger.isTap || isDisabledAt(finger.place);
    finger.pressed = finger.hovered = over.empty() ? nullptr : over.front();
    finger.said = Taps::saidOn(finger.pressed.lock().get());
}

bool release(Finger& finger, const Chain& over, const UIMouseEvent& event) {
    bool isSame = Taps::saidOn(finger.pressed.lock().get()) == finger.said;
    if (std::exchange(finger.down, false) && finger.isTap && isSame) {
        Taps::note(event.hit, finger.place);
        click(finger, over, event);
    }
    if (event.touchPointID) hover(finger, {}, event);  // a lifted finger is nowhere
    return finger.taken;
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
    auto found = [&](UIBase3D& component) {
        hit = &component;
        return true;
    };
    if (auto root = wrapper.lock()) search(*root, StageObj::toEngine(at), found);
    return hit;
}

bool UIMouseMgr::handle(const Input& input) {
    if (input.kind <= Input::KeyUp && input.kind != Input::Move) touchedAt = CacheTimer::time;
    if (input.kind == Input::KeyDown) keys.insert(input.key);
    if (input.kind == Input::KeyUp) keys.erase(input.key);
    if (input.kind == Input::Deactivate) keys.clear();  // nobody will tell when they are let go
    if (input.kind > Input::Wheel) return false;
    if (input.kind == Input::Press) std::erase_if(fingers, [](const auto& at) { return at.first && !at.second.down; });
    last = input.finger;
    Finger& finger = fingers[last];
    if (input.kind != Input::Wheel) finger.place = {input.x, input.y};

    UIBase3D* hit = hitAt(finger.place);
    if (input.kind == Input::RightClick) return hit || isDisabledAt(finger.place);  // no part has a use for it
    Chain over = chainOf(hit);
    UIMouseEvent event{eventOf(input.kind), input.finger, finger.place, 0, input.shift, input.control, hit};
    if (input.kind == Input::Wheel) event.delta = input.y;
    if (input.kind == Input::Press) press(finger, over);
    if (input.kind == Input::Move) hover(finger, over, event);
    raise(event, over);
    if (input.kind == Input::Release) return release(finger, over, event);
    return finger.down ? finger.taken : hit != nullptr;
}

bool UIMouseEvent::isOver(const UIBase3D& part) const { return isOver(part, {0, 0, part.width(), part.height()}); }

bool UIMouseEvent::isOver(const UIBase3D& part, const Rectangle& area) const {
    auto covers = [&](DevicePoint point) {
        Vector3D at = localPlace(part, StageObj::toEngine(point));
        return area.contains(at[0], at[1]);
    };
    return covers(place) || covers(fingers[touchPointID].pressedAt);
}

bool UIMouseEvent::isAbove(const UIBase3D& part) const {
    for (const Node3D* lower = &part; const Node3D* common = lower->parent(); lower = common)
        for (const Node3D* upper = hit; upper; upper = upper->parent())
            if (upper->parent() == common) return common->getChildIndex(*upper) > common->getChildIndex(*lower);
    return false;
}

DevicePoint UIMouseMgr::middleOf(const UIBase3D& part) {
    Rectangle area = part.uirect.value_or(Rectangle{0, 0, part.width() / part.scaleX(), part.height() / part.scaleY()});
    return part.devicePlace(area.x + area.width / 2, area.y + area.height / 2);
}

bool UIMouseMgr::isInReach(const UIBase3D& part) { return isInReach(part, middleOf(part)); }

bool UIMouseMgr::isInReach(const UIBase3D& part, DevicePoint at) {
    UIBase3D* hit = hitAt(at);
    return hit && holds(chainOf(hit), part);
}

void UIMouseMgr::tap(UIBase3D& part) {
    if (!isInReach(part)) return;
    Finger finger{.place = middleOf(part), .pressed = part.self()};
    click(finger, chainOf(&part), {.type = UIEvent::click, .place = finger.place});
}

void UIMouseMgr::cancelClick(int touchPointID) { fingers[touchPointID].isTap = false; }

void UIMouseMgr::dragBelow(UIMouseEvent press) {
    UIBase3D* cover = std::exchange(press.hit, hitAt(press.place));
    // Who goes on means the button that he has seen there all the time; but no ground, and the next window at once. All
    // that stands beside his finger takes taps: it was he who has uncovered it.
    bool wasSeen = press.hit && press.hit != cover;
    if (Asker asker(cover->self()); wasSeen) Taps::appeared(*press.hit);
    Taps::note(wasSeen ? press.hit : cover, press.place);
    cancelClick(press.touchPointID);
    tell(chainOf(press.hit), press);
}

double UIMouseMgr::distance(DevicePoint from, DevicePoint to) {
    return std::hypot(to.x - from.x, to.y - from.y) / StageObj::scaleX;
}

bool UIMouseMgr::isTap(int touchPointID) { return fingers[touchPointID].isTap; }

bool UIMouseMgr::isStill(int touchPointID) {
    constexpr double tapLength = 10;
    const Finger& finger = fingers[touchPointID];
    return distance(finger.pressedAt, finger.place) <= tapLength;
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
        for (const auto& one : chainOf(&component)) all.push_back(one.get());
        return false;
    };
    if (auto root = wrapper.lock()) search(*root, StageObj::toEngine(place(last)), collect);
    return all;
}

void UIMouseMgr::forget() {
    for (auto& [id, finger] : fingers) finger = {finger.place};
    keys.clear();
    Taps::forget();
}
