#include "velm/scripts/listeners.h"

#include "base/lists.h"
#include "engine/text/TextField.h"
#include "script/Extension.h"
#include "script/Offer.h"
#include "script/ScriptListener.h"
#include "velm/ComboBox.h"
#include "velm/Dialog.h"
#include "velm/DragManager.h"
#include "velm/Group.h"
#include "velm/LayoutBox.h"
#include "velm/RenderManager.h"
#include "velm/scripts/scripted.h"
#include "velm/ScrollBar.h"
#include "velm/Slider.h"
#include "velm/TipManager.h"
#include "velm/UIMouseMgr.h"

namespace {

struct NamedEvent {
    std::string_view name;  // as scripts give it
    UIEvent event;
};
constexpr NamedEvent events[] = {
    {"click", UIEvent::click},
    {"doubleClick", UIEvent::doubleClick},
    {"mouseDown", UIEvent::mouseDown},
    {"mouseUp", UIEvent::mouseUp},
    {"mouseMove", UIEvent::mouseMove},
    {"mouseWheel", UIEvent::mouseWheel},
    {"rollOver", UIEvent::rollOver},
    {"rollOut", UIEvent::rollOut},
    {"change", UIEvent::change},
    {"select", UIEvent::select},
    {"resize", UIEvent::resize},
    {"focusIn", UIEvent::focusIn},
    {"focusOut", UIEvent::focusOut},
    {"showTip", UIEvent::showTip},
    {"hideTip", UIEvent::hideTip},
    {"dragDrop", UIEvent::dragDrop},
    {"dragComplete", UIEvent::dragComplete},
    {"DialogClose", UIEvent::DialogClose},
    {"touchTap", UIEvent::click},
    {"touchBegin", UIEvent::mouseDown},
    {"touchEnd", UIEvent::mouseUp},
    {"touchMove", UIEvent::mouseMove},
    {"mouseOver", UIEvent::rollOver},
    {"mouseOut", UIEvent::rollOut},
};
// Null when components have no event with this name. Scripts can also send events with names of their own.
const NamedEvent* findEvent(std::string_view name) {
    auto found = std::ranges::find(events, name, &NamedEvent::name);
    return found == std::end(events) ? nullptr : found;
}
// The key of a listener in Extension::listeners. It identifies the event and the function.
std::string listenerKey(const std::string& event, const ScriptValue& function) {
    return event + "@" + std::to_string(reinterpret_cast<uintptr_t>(function.object()));
}
// The event that a script's listener gets.
ScriptValue eventOf(UIBase3D& part, const std::string& type, const ScriptValue& data) {
    auto record = std::make_shared<ScriptMap>();
    record->set("type", type);
    record->set("data", data);
    record->set("target", scripted(part));
    return record;
}
// Sends an event from a script: part.sendEvent("sold", cid). Only the scripts that listen to it get it. There are two
// exceptions: "click" works like a tap of the player, and after "resize" a layout box arranges its children again.
constexpr auto sendEvent = [](UIBase3D& part, std::string event, ScriptValue data) {
    if (event == "click") return part.receive({.type = UIEvent::click, .hit = &part, .target = &part});
    auto* box = dynamic_cast<LayoutBox*>(part.parent());
    if (box && event == "resize") box->refresh();
    const auto listeners = Extension::of(part).listeners;  // a copy, because listeners may remove themselves
    for (const auto& [key, listener] : listeners) {
        bool isForEvent = key.starts_with(event + "@");  // see listenerKey()
        if (isForEvent) static_cast<ScriptListener&>(*listener).run({eventOf(part, event, data)});
    }
};
// Calls a script's listener with each event of a component. Touch and drop events become records by touchOf() and
// dropOf(). For other events a record is made here, with the text that some carry, such as the name of a closed window.
void listen(UIBase3D& part, const NamedEvent& event, ScriptListener& listener) {
    auto callListener = [hears = &listener, sender = &part, name = &event.name](Args args) {
        bool isText = !args.empty() && args[0].type == &Arg::of<std::string>;
        bool isRecord = !args.empty() && !isText;
        if (isRecord) return hears->called(args);
        ScriptValue data = isText ? ScriptValue(*static_cast<const std::string*>(args[0].value)) : nullptr;
        hears->run({eventOf(*sender, std::string(*name), data)});
    };
    part.addEventListener(event.event, listener.then(callListener));
}
// Creates an event for dispatchEvent(): part.dispatchEvent(new UIEvent("sold", cid)).
const OfferAs eventOfTheirOwn(
    "UIEvent.new",
    [](std::string type, ScriptValue data) -> ScriptValue {
        auto record = std::make_shared<ScriptMap>();
        record->set("type", type);
        record->set("data", data);
        return ScriptValue(std::move(record));
    },
    nullptr);
// The record of a touch or mouse event that scripts get.
ScriptValue touchOf(const void* value) {
    const auto& event = *static_cast<const UIMouseEvent*>(value);
    auto known = std::ranges::find(events, event.type, &NamedEvent::event);
    auto record = std::make_shared<ScriptMap>();
    record->set("type", std::string(known->name));
    record->set("target", toScript(event.hit));
    record->set("currentTarget", toScript(event.target));
    record->set("ctrlKey", event.control);
    record->set("shiftKey", event.shift);
    record->set("stageX", event.place.x);
    record->set("stageY", event.place.y);
    record->set("touchPointID", event.touchPointID);
    return record;
}
// The record of a drag and drop event.
ScriptValue dropOf(const void* value) {
    const auto& event = *static_cast<const DragEvent*>(value);
    auto record = std::make_shared<ScriptMap>();
    record->set("dragInitiator", toScript(event.dragInitiator));
    record->set("data", toScript(event.data));
    record->set("dropTarget", toScript(event.dropTarget));
    return ScriptValue(std::move(record));
}
const bool touchesAreShown = [] {
    ScriptListener::shapes[&Arg::of<UIMouseEvent>] = touchOf;
    ScriptListener::shapes[&Arg::of<DragEvent>] = dropOf;
    return true;
}();

// Scripts show and hide a tip by events: UIMouseMgr.stage.dispatchEvent(new UIEvent("showTip", "text")). If the event
// has a function instead of a text, the function is called and shows the tip itself.
void sendTip(const ScriptValue& event) {
    std::string type = event.get("type").text();
    ScriptValue tip = event.get("data");
    ScriptArgs none;
    if (type == "hideTip") UIMouseMgr::stage.send(UIEvent::hideTip);
    else if (type != "showTip") throw ScriptError("nobody sends " + type + " there");
    else if (tip.object()) tip.object()->call({}, none);
    else if (tip.isText()) UIMouseMgr::stage.send(UIEvent::showTip, tip.text());
}

// A function for scripts that takes an event's name and a listener, and adds or removes the listener for the whole
// screen. `change` is the method of Signals that does it.
template <class Change> ScriptValue changeListeners(Change change) {
    return scriptFunction([change](const ScriptValue&, ScriptArgs& args) -> ScriptValue {
        auto [name, listener] = takenFrom<false, std::string, Callback>(args);
        const NamedEvent* known = findEvent(name);
        if (!known) throw ScriptError("no touch is called " + name);
        (UIMouseMgr::stage.*change)(known->event, listener);
        return {};
    });
}

// Creates the object UIMouseMgr.stage, with which scripts listen to touches on the whole screen:
//   UIMouseMgr.stage.addEventListener("mouseUp", dropped)
ScriptValue touches() {
    auto dispatch = [](const ScriptValue&, ScriptArgs& args) -> ScriptValue {
        if (!args.empty()) sendTip(args[0]);
        return {};
    };
    auto stage = std::make_shared<ScriptMap>();
    stage->set("addEventListener", changeListeners(&Signals::add));
    stage->set("removeEventListener", changeListeners(&Signals::remove));
    stage->set("dispatchEvent", scriptFunction(dispatch));
    return stage;
}
const OfferAs everywhere("UIMouseMgr.stage", Told{touches});

// Calls a script's function once before the next frame is drawn. If the function is waiting already, it keeps its first
// arguments, unless `replacesArgs` is set.
void callLater(ScriptValue function, std::optional<std::vector<ScriptValue>> args, std::optional<bool> replacesArgs) {
    auto listener = ScriptListener::kept(function);
    bool isWaiting = listener->frameArguments.has_value();
    if (!isWaiting || replacesArgs.value_or(false)) listener->frameArguments = args.value_or(ScriptArgs());
    RenderManager::callLater(listener->then(&ScriptListener::runBeforeFrame));
}
void exeCallLater(ScriptValue function) {
    RenderManager::exeCallLater(ScriptListener::kept(function)->then(&ScriptListener::runBeforeFrame));
}
const OfferAs pictures[] = {{"RenderManager.callLater", callLater},
                            {"RenderManager.exeCallLater", exeCallLater},
                            {"RenderManager.renderAll", &RenderManager::renderAll}};

const OfferProperty hearing[] = {
    {"click", nullptr, [](UIBase3D& part, ScriptValue f) { part.clickHandler(hear(part, "click", f)); }},
    {"clickHandler", nullptr, [](UIBase3D& part, ScriptValue f) { part.clickHandler(hear(part, "click", f)); }},
    {"closeHandler", nullptr, [](Dialog& window, ScriptValue f) { window.closeHandler(hear(window, "close", f)); }},
    {"selectHandler", nullptr, [](Group& group, ScriptValue f) { group.selectHandler(hear(group, "select", f)); }},
    {"selectHandler", nullptr, [](ComboBox& box, ScriptValue f) { box.selectHandler(hear(box, "select", f)); }},
    {"changeHandler", nullptr, [](Slider& slider, ScriptValue f) { slider.changeHandler(hear(slider, "changes", f)); }},
    {"changeHandler", nullptr, [](ScrollBar& bar, ScriptValue f) { bar.changeHandler(hear(bar, "changes", f)); }},
    {"defaultTipHandler", nullptr,
     [](TipManager& tip, ScriptValue f) { tip.defaultTipHandler = hear(tip, "defaultTipHandler", f); }},
};
const OfferMember listening[] = {
    {"addEventListener",
     [](UIBase3D& part, std::string event, ScriptValue f) {
         if (!f.object() || !f.object()->isFunction()) throw ScriptError("a function is needed here");
         auto listener = make<ScriptListener>(f);
         Extension::of(part).listeners[listenerKey(event, f)] = listener;
         const NamedEvent* known = findEvent(event);
         if (known) listen(part, *known, *listener);
     }},
    {"addEventListener",
     [](TextField& text, std::string event, ScriptValue f) {
         auto listener = ScriptListener::kept(f);
         auto callListener = [hears = listener.get()](const std::string& link) {
             auto tapped = std::make_shared<ScriptMap>();
             tapped->set("type", "link");
             tapped->set("text", link);
             hears->run({tapped});
         };
         if (event == "link") text.onLink(listener->then(callListener));
     }},
    {"sendEvent", sendEvent, nullptr},
    {"removeEventListener", [](UIBase3D& part, std::string event,
                               ScriptValue f) { Extension::of(part).listeners.erase(listenerKey(event, f)); }},
    {"callLater",
     [](UIBase3D&, ScriptValue f, std::optional<std::vector<ScriptValue>> args) { callLater(f, args, {}); }},
    {"exeCallLater", [](UIBase3D&, ScriptValue f) { exeCallLater(f); }},
    {"hasEventListener",
     [](UIBase3D& part, std::string event) {
         const NamedEvent* known = findEvent(event);
         bool isHeardByGame = known && part.hasEventListener(known->event);
         return isHeardByGame || any(Extension::of(part).listeners,
                                     [&](const auto& entry) { return entry.first.starts_with(event + "@"); });
     }},
    {"dispatchEvent",
     [](UIBase3D& part, ScriptValue event) { sendEvent(part, event.get("type").text(), event.get("data")); }},
};

}  // namespace

Callback hear(Owner& part, const char* event, const ScriptValue& function) {
    std::shared_ptr<Owner>& kept = Extension::of(part).listeners[event];
    if (function.isNothing()) {
        kept.reset();
        return Callback();
    }
    auto listener = ScriptListener::of(function);
    kept = listener;
    return listener->then(&ScriptListener::called);
}

void tipBy(UIBase3D& part, const ScriptValue& function) {
    part.addEventListener(UIEvent::showTip, hear(part, "toolTip", function));
}

void tellScripts(UIBase3D& part, const std::string& event) {
    if (Extension::known(part)) sendEvent(part, event, nullptr);
}
