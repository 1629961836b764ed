// What scripts reach by name besides classes that they make: the game's events, and functions that only they call.
#include "app/allEvents.h"
#include "app/ScriptApp.h"
#include "base/fields.h"
#include "base/report.h"
#include "base/text.h"
#include "combat/FightControl.h"
#include "features/companions/hero/XinheroMange.h"
#include "features/crossserver/castle/GuoZhanControl.h"
#include "features/dungeons/mining/GuajiControl.h"
#include "features/forge/skills/TejieControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Recharges.h"
#include "gamedata/speakWord.h"
#include "gamedata/UrlManager.h"
#include "screens/panels/SystemOpen.h"
#include "screens/TaskDataManager.h"
#include "script/Script.h"
#include "velm/ScriptClass.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"

namespace {

// Numbers, flags, texts, tables and lists are the same on both sides, and a plain struct is the list of its fields.
// What else an event carries is nothing to a script, and no script can make it.
template <class T> inline constexpr bool isKnown = requires { sizeof(T); };
// A vector is a complete type even if its items are only declared, so the general test would pass
// for it. The item's own type decides instead.
template <class T> inline constexpr bool isKnown<std::vector<T>> = isKnown<T>;
// A struct whose fields depend on each other says itself how it travels.
template <class T>
concept Plain = std::is_aggregate_v<T> && !requires(T & t, int& stream) {
    // The `int` only takes the place of a stream in this test. A struct that has such a `body`
    // isn't Plain, so unless another branch takes it, toScript turns it into null and fromScript
    // throws.
    t.body(stream);
};
// This includes bool, which is why both conversions below ask for bool before they ask for Number.
template <class T>
concept Number = std::is_arithmetic_v<T> || std::is_enum_v<T>;
template <class T> inline constexpr bool isVector = false;
template <class T> inline constexpr bool isVector<std::vector<T>> = true;

// The first branch that fits the type is compiled and the others are dropped, so their order
// matters. A pointer to an Owner becomes the object that scripts know it by, an empty optional
// becomes an undefined value, and a type that no branch knows becomes null instead of an error.
// Lists and structs call this again for their parts.
template <class T> ScriptValue toScript(const T& value) {
    // Only the branches for vectors and plain structs fill this list and go on to the `return` at
    // the end. The others have returned by then.
    auto list = std::make_shared<ScriptList>();
    if constexpr (!isKnown<T>) return nullptr;
    else if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, std::string>) return value;
    else if constexpr (Number<T>) return static_cast<double>(value);
    else if constexpr (std::is_convertible_v<T, Owner*>) return value ? scripted(*value) : ScriptValue(nullptr);
    else if constexpr (std::is_same_v<T, Value>) return fromValue(value);
    else if constexpr (std::is_same_v<T, OwnSlot>) return static_cast<double>(value.told);
    else if constexpr (isOptional<T>) return value ? toScript(*value) : ScriptValue();
    else if constexpr (isVector<T>)
        for (const auto& item : value) list->items.push_back(toScript(item));
    else if constexpr (Plain<T>)
        eachField(value, [&](const auto&... field) { (list->items.push_back(toScript(field)), ...); });
    else return nullptr;
    return list;
}

// Writes into a value that the caller has already made, so whatever isn't written keeps its
// default. The type of `to` alone decides how the script's value is read. A type that no branch
// knows throws as soon as a script tries to pass it.
template <class T> void fromScript(const ScriptValue& value, T& to) {
    // Null if the script gave something other than a list. A vector then simply stays empty.
    auto* list = dynamic_cast<ScriptList*>(value.object());
    if constexpr (std::is_same_v<T, bool>) to = value.truthy();
    else if constexpr (std::is_same_v<T, std::string>) to = value.text();
    else if constexpr (std::is_floating_point_v<T>) to = static_cast<T>(value.number());
    else if constexpr (Number<T>)  // what is no number, or none of the game's, is 0
        to = static_cast<T>(std::abs(value.number()) < 1e18 ? static_cast<int64_t>(value.number()) : 0);
    else if constexpr (std::is_same_v<T, Value>) to = toValue(value);
    else if constexpr (std::is_same_v<T, OwnSlot>) to = OwnSlot(static_cast<int32_t>(value.number()));
    else if constexpr (isOptional<T>) {
        // Null and undefined leave the optional empty, so a function can tell a missing value from
        // a 0.
        if (!value.isNothing()) fromScript(value, to.emplace());
    } else if constexpr (isVector<T>) {
        for (const ScriptValue& item : list ? list->items : ScriptArgs()) fromScript(item, to.emplace_back());
    } else if constexpr (Plain<T>) {
        size_t i = 0;
        eachField(to, [&](auto&... field) {
            (fromScript(list && i < list->items.size() ? list->items[i] : ScriptValue(), field), ...);
        });
    } else throw ScriptError("no script can make what this event carries");
}

// What the function takes, out of what the script gives; what is missing is 0, "" or nothing.
template <class... T> std::tuple<T...> taken(const ScriptArgs& args) {
    // The braces set numbers to 0 and pointers to null before anything is read.
    std::tuple<T...> all{};
    size_t i = 0;
    // Takes the next argument, or an undefined value once they have run out. Arguments beyond the
    // last parameter are never asked for and so are ignored.
    auto next = [&] { return i < args.size() ? args[i++] : ScriptValue(); };
    // A fold over the comma runs from left to right, so the first argument goes to the first
    // parameter. As arguments of one call, the `next()` calls would have no fixed order.
    std::apply([&](auto&... each) { (fromScript(next(), each), ...); }, all);
    return all;
}

// Ties one script function to an event. The object is an Owner because addEvent is called on it,
// and it holds the function's value for as long as it exists.
struct ScriptListener : Owner {
    explicit ScriptListener(ScriptValue function) : function(std::move(function)) {}
    void run(ScriptArgs args) {
        // The function is called without an object of its own. AddEvent has checked that the value
        // is a function, so `object()` isn't null here.
        guarded("script", [&] { function.object()->call({}, args); });
    }
    const ScriptValue function;
};

// Each event has its own parameter types. These two functions hide them, so that one map can hold
// all events: `raise` sends the event with values from a script, `tell` connects a listener to it.
struct KnownEvent {
    std::function<void(const ScriptArgs& args)> raise;
    std::function<void(ScriptListener& listener)> tell;
};
// The map is never destroyed, so it can still be used while other static objects are being
// destroyed. Its keys don't own their text. Entries of a std::map don't move, which AddEvent
// needs, since it remembers them by address.
auto& events = *new std::map<std::string_view, KnownEvent>;

// Enters one event under its name. If the event carries a type that is only declared here, scripts
// can still listen and get null in its place, but raising it throws, because such a value can't be
// made.
template <class... T> void enter(EventOf<T...> event) {
    auto raise = [event](const ScriptArgs& args) {
        if constexpr ((isKnown<T> && ...))
            std::apply([event](const T&... values) { SendEvent(event, values...); }, taken<T...>(args));
        else throw ScriptError("no script can make what " + std::string(event.name) + " carries");
    };
    // The handler converts the values anew for each listener, so one script can't change the lists
    // that another one gets. It keeps only a plain pointer to the listener; AddEvent owns it.
    events[event.name] = {raise, [event](ScriptListener& listener) {
                              listener.addEvent(
                                  event, [to = &listener](const T&... values) { to->run({toScript(values)...}); });
                          }};
}
// Finds the event named by the first argument. Without arguments it looks for "", so this case
// ends in the same error as an unknown name.
const KnownEvent& known(const ScriptArgs& args) {
    auto event = events.find(args.empty() ? "" : args[0].text());
    if (event == events.end()) throw ScriptError("there is no such event");
    return event->second;
}

// SendEvent("s_useitem", 3, 1): several values may also come as one list.
ScriptValue sendEvent(const ScriptValue&, ScriptArgs& args) {
    // Only a list that is the sole value is unpacked: SendEvent("s_useitem", [3, 1]) is the same
    // as the call with 3 and 1. An event whose one value is itself a list therefore needs it
    // wrapped once more, as in [[3, 1]].
    auto* list = args.size() == 2 ? dynamic_cast<ScriptList*>(args[1].object()) : nullptr;
    // `known(args)` is evaluated before the arguments of `raise`. With no arguments at all it
    // throws, and `args.begin() + 1` is never reached.
    known(args).raise(list ? list->items : ScriptArgs(args.begin() + 1, args.end()));
    return {};
}
// Holds as long as the scripts do. A function is called once, however often it is added.
struct AddEvent {
    // The key is the event together with the address of the function object, so one function may
    // listen to several events, with a listener for each.
    std::map<std::pair<const KnownEvent*, ScriptObject*>, std::shared_ptr<ScriptListener>> all;
    ScriptValue operator()(const ScriptValue&, ScriptArgs& args) {
        const KnownEvent& event = known(args);
        ScriptObject* function = args.size() > 1 ? args[1].object() : nullptr;
        if (!function || !function->isFunction()) throw ScriptError("addEvent takes a function");
        // The lookup adds an empty entry if the pair is new. If it was there before, the listener
        // is already set and the next line does nothing.
        auto& listener = all[{&event, function}];
        if (!listener) event.tell(*(listener = make<ScriptListener>(args[1])));
        return {};
    }
};

// The type in which an argument is kept until the call is over. A string_view would point into a
// text that is gone by then, so a std::string holds it; a `const std::string&` becomes a
// std::string as well.
template <class T> using Kept =
    std::conditional_t<std::is_same_v<T, std::string_view>, std::string, std::remove_cvref_t<T>>;
// The tuple of arguments lives until the whole expression is done. A function may thus return a
// reference to one of its arguments, since toScript reads it before the tuple goes. Parameters
// that are non-const lvalue references don't compile here, as the arguments are passed as
// temporaries.
template <class R, class... A, class F> ScriptValue answer(const ScriptArgs& args, F f) {
    if constexpr (std::is_void_v<R>) return std::apply(f, taken<Kept<A>...>(args)), ScriptValue();
    else return toScript(std::apply(f, taken<Kept<A>...>(args)));
}
// For free functions and static members, which need no object.
template <class R, class... A> ScriptValue call(R (*f)(A...), const ScriptArgs& args) {
    return answer<R, A...>(args, f);
}
// The session's object is looked up at each call, not when the function is offered. C is the class
// that declares the member: for an inherited one that is the base class, even if the pointer was
// written with the derived class.
template <class C, class R, class... A> ScriptValue call(R (C::*f)(A...), const ScriptArgs& args) {
    return answer<R, A...>(args, [f](A... a) { return (session<C>().*f)(a...); });
}
// A pointer to a const member has a type of its own, which the overload above doesn't match.
template <class C, class R, class... A> ScriptValue call(R (C::*f)(A...) const, const ScriptArgs& args) {
    return answer<R, A...>(args, [f](A... a) { return (session<C>().*f)(a...); });
}

// UrlManager.getFubenImg("3"). What belongs to the session's one object of a class is called in the same way.
template <auto f> void offer(std::string_view name) {  // "&UrlManager::getFubenImg"
    // For "&UrlManager::getFubenImg" this is 11, so the class is the 10 characters after the "&"
    // and the member starts at 13. The text has to have both the "&" and the "::".
    size_t colons = name.find("::");
    std::string of(name.substr(1, colons - 1));
    // Several calls for one class add to the same map. A new map is defined only if the name has
    // none yet.
    auto known =
        std::dynamic_pointer_cast<ScriptMap>(Script::getDef(of).object() ? Script::getDef(of).shared() : nullptr);
    if (!known) Script::define(of, known = std::make_shared<ScriptMap>());
    known->set(std::string(name.substr(colons + 2)),
               scriptFunction([](const ScriptValue&, ScriptArgs& args) { return call(f, args); }));
}
// Pairs functions with names by their position, so no entry may contain a comma of its own, such
// as one between template arguments.
template <auto... f> void offerAll(std::string_view names) {
    auto all = split(names, ',');
    auto name = all.begin();
    (offer<f>(trim(*name++)), ...);
}
// Pointers and names come from the same text, so they can't get out of step. Line breaks between
// the entries turn into single spaces, which `trim` removes.
#define OFFER(...) offerAll<__VA_ARGS__>(#__VA_ARGS__)

}  // namespace

// Scripts can raise or hear an event only after this has run, because `known` searches the map
// that is filled here.
void addForScripts() {
#define EVENT(name) enter(Events::name);
#include "app/events.inc"
    // The functions SendEvent and addEvent outside of EventControl are the same objects as its
    // members. A function added through `addEvent` and again through `pushMeagss` is therefore
    // still called once.
    auto bus = std::make_shared<ScriptMap>();
    bus->set("SendEvent", scriptFunction(sendEvent)), bus->set("pushMeagss", scriptFunction(AddEvent()));
    Script::define("EventControl", bus);
    Script::addAPI("SendEvent", bus->get("SendEvent")), Script::addAPI("addEvent", bus->get("pushMeagss"));

    // Names are case-sensitive for scripts: getZuoShangImg and getZuoshangImg are two different
    // functions, and both are needed.
    OFFER(&UrlManager::getSkillIcon, &UrlManager::getDiyiImg, &UrlManager::getTitleimg, &UrlManager::diedTishi,
          &UrlManager::getTeHui, &UrlManager::getCangBImg, &UrlManager::getActivity, &UrlManager::getGuangHui,
          &UrlManager::getGoJiDiTuImg, &UrlManager::getImgURLpng, &UrlManager::getImgURLCangbaotu,
          &UrlManager::getYongzheImg, &UrlManager::getFuLiImg, &UrlManager::getShiZhuangName, &UrlManager::getShiZhuang,
          &UrlManager::getZuoShangImg, &UrlManager::getZuoshangImg, &UrlManager::getNewBieopneImg,
          &UrlManager::getMinMapImg, &UrlManager::getFubenImg, &UrlManager::getGongChengTiShi,
          &UrlManager::getBianqiangimg);
    OFFER(&GuoZhanControl::s_tolvekBazhu, &GuoZhanControl::send_exitTolVeK, &GuoZhanControl::send_dengjidata,
          &GuoZhanControl::send_GuoZhanRefreshShangCheng, &GuoZhanControl::send_GuoZhanBuyShangCheng,
          &GuoZhanControl::send_GuoZhanJiFen, &GuoZhanControl::send_ShengWangData);
    OFFER(&ItemDataManager::getItemHeItemCid, &ItemDataManager::getItemEQLvl, &ItemDataManager::getItemBaoshiNum,
          &ItemDataManager::getGemCntByCid, &ItemDataManager::getOpenNeedMoney);
    OFFER(&MoneyUtil::getMoneyIcon, &Recharges::dayChongZhi, &MapUtil::isBossScene, &ThingUtil::getThingByName,
          &DateUtil::activityTime, &SystemOpen::isOpenlvl, &GongnengIsOpen::OpenModler, &XinheroMange::isdie,
          &TejieControl::MaxlevelNum, &GuajiControl::sendBuyHZC, &FightControl::isBaseSkill,
          &TaskDataManager::RichangIdChange);
    // This is a free function, so the text is written by hand. It needs the form "&Class::member"
    // for `offer` to cut it apart.
    offer<getSpeakWord>("&Definitions::getSpeakWord");
}
