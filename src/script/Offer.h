#pragma once
#include "script/session.h"
#include "script/shapes.h"

// Makes functions, members and records of the game available to scripts. The constants below are declared in the file
// of the class that has them. script/shapes.h converts the values in both directions.
//
// `Offer` keeps the names. Scripts call static functions and read static members by the name of their class, as in
// `UrlManager.getIcon(3)` and `GlobalConfig.isMobile`:
//   const Offer<&UrlManager::getIcon, &UrlManager::getUIaesst, &GlobalConfig::isMobile> forScripts;
// Scripts call other members on an object, as in `view.Show(1, row)`. `LvlUpView.Show(1, row)` calls the member of the
// session's one object of the class:
//   const Offer<&LvlUpView::Show, &LvlUpView::rows> forScripts;
//
// `OfferAs` gives a static function another name, or default values for its last parameters:
//   const OfferAs pays("MoneyUtil.haveMoenyByType", &MoneyUtil::haveMoenyByType, 0, true, true, true);
//   const OfferAs alert("ErrAlert.Alert", [](std::string text) { Alert(text); });
// A function with ScriptArgs as its only parameter gets all arguments of the script, however many there are.
//
// `OfferAs` also makes properties, which scripts read and write instead of calling them. `Told` calculates the value
// when a script reads the property. A name that ends with "=" is called when a script writes it:
//   const OfferAs time("GlobalConfig.serverTime", Told{[] { return GlobalConfig::serverTime(); }});
//   const OfferAs selected("FightConfig.selectID=", [](int64_t id) { ... });
// The name "new" is called when a script creates an object of the class, as in `new Handler(f)`:
//   const OfferAs handlers("Handler.new", [](ScriptValue method) { ... });
//
// `OfferMember` does the same as `OfferAs` for a member function, which scripts call on an object:
//   const OfferMember show("showView", &TeamFuBenCreat::show);
//
// `OfferProperty` makes a property of an object, as in `slot.data = item`. Properties that can be written as a text in
// layouts are `Properties` instead, see velm/Properties.h.
//   const OfferProperty thing("data", [](Basebox& slot) { ... }, [](Basebox& slot, Item item) { ... });
//   const OfferProperty held("isCtrl", &Itembox::isCtrl);
// With only a getter, setting the property has no effect. With only a setter, scripts read the value that they set:
//   const OfferProperty place("CurrPoint", &Thing::CurrPoint);
//   const OfferProperty handler("clickHandler", nullptr, [](UIBase3D& part, ScriptValue f) { ... });
//
// `OfferRecord` lets scripts create a struct, as in `new MenuParams("youjian", 1)`. Fields that the script leaves out
// have the default values of the struct:
//   const OfferRecord<MenuParams> params;

// Calls a C++ function with the result R and the parameters A from a script, and converts the values.
template <class R, class... A> struct Takes {
    static constexpr size_t count = sizeof...(A);
    // The type in which an argument is stored during the call.
    template <class T> using Kept = std::conditional_t<std::is_same_v<std::remove_cvref_t<T>, std::string_view>,
                                                       std::string, std::remove_cvref_t<T>>;

    // Missing arguments are 0, "" or empty if the function has a result. If it has none, it changes something, and a
    // missing argument is an error.
    template <class F> static ScriptValue run(const ScriptArgs& args, F f) {
        auto taken = takenFrom<!std::is_void_v<R>, Kept<A>...>(args);
        if constexpr (std::is_void_v<R>) {
            std::apply(f, taken);
            return ScriptValue();
        } else return toScript<std::remove_cvref_t<R>>(std::apply(f, taken));
    }
};
// Does the same as Takes for a function that is called on an object of the class C.
template <class C, class R, class... A> struct TakesOn : Takes<R, A...> {
    using Object = C;
    static bool fits(const Owner& object) { return dynamic_cast<const C*>(&object); }
};

// Declarations from which the compiler finds out the parameters of a function `f`: decltype(takes(f)) is its Takes, and
// decltype(takesOn(f)) its TakesOn. The declared functions are never called.
template <class R, class... A> Takes<R, A...> takes(R (*)(A...));
template <class F, class R, class... A> Takes<R, A...> takes(R (F::*)(A...) const);
template <class F> auto takes(F) -> decltype(takes(&F::operator()));
template <class C, class R, class... A> TakesOn<C, R, A...> takesOn(R (C::*)(A...));
template <class C, class R, class... A> TakesOn<C, R, A...> takesOn(R (C::*)(A...) const);
template <class C, class R, class... A> TakesOn<C, R, A...> takesOn(R (*)(C&, A...));
template <class F, class C, class R, class... A> TakesOn<C, R, A...> takesOnFirst(R (F::*)(C&, A...) const);
template <class F> auto takesOn(F) -> decltype(takesOnFirst(&F::operator()));

// Converts a lambda without captures into a function pointer. So the templates here are compiled once for each
// signature, and not for each lambda.
template <class F> auto plain(F f) {
    if constexpr (std::is_class_v<F> && requires { +f; }) return +f;
    else return f;
}

// A property whose value is calculated by the function `f` each time a script reads it.
template <class F> struct Told { F f; };
template <class F> Told(F) -> Told<F>;

// Whether scripts can use the member `Thing` of a class by the class's name, which means the session's one object of
// the class. The session can only create objects whose constructor takes no arguments, which excludes the rows of
// lists.
template <class Thing> inline constexpr bool isOfSession = true;
template <class C, class T>
inline constexpr bool isOfSession<T C::*> = std::is_default_constructible_v<C>&& requires(Owner& object) {
    static_cast<C&>(object);
};

// Keeps all that the constants above offer to scripts.
struct ScriptOffers {
    // A function or property that scripts use by the name of its class.
    struct Static {
        bool isValue;  // a property, which is read and not called
        std::function<ScriptValue(const ScriptArgs& args)> call;
    };
    // A function or property that scripts use on an object.
    struct Member {
        const std::type_info* of;           // the class that has it
        bool (*fits)(const Owner& object);  // whether `object` is of this class or of a derived one
        std::function<ScriptValue(Owner& object, const ScriptArgs& args)> call;
    };

    // Replaces missing arguments by default values, so that there are `count` arguments. `defaults` belong to the last
    // parameters.
    static ScriptArgs fillUp(ScriptArgs args, size_t count, const ScriptArgs& defaults);

    static void enter(std::string_view className, std::string_view name, Static entered);
    enum Use : uint8_t { Called, Read, Written };
    static void enter(std::string_view name, Member entered, Use use = Called);

    // Defines a class for scripts for each class that has a Static.
    static void define();
    // Finds a member of the object's class, or else of one of its base classes. Returns null if there is none.
    static const Member* find(const Owner& object, std::string_view name, Use use = Called);
    // All statics, by the name of their class and their own name.
    static const std::map<std::string, std::map<std::string, Static>>& statics();
    // All members that can be used in this way, by their names. Several classes can have members of the same name.
    static std::unordered_multimap<std::string_view, Member>& members(Use use);

    // Converts a function, a pointer to a member, a pointer to a variable, an enum constant or a Told. A member is used
    // on the session's one object of its class.
    template <class F> static Static of(F offered) {
        auto thing = plain(offered);
        if constexpr (std::is_member_function_pointer_v<decltype(thing)>) {
            using On = decltype(takesOn(thing));
            return {false, [thing](const ScriptArgs& args) {
                        return On::run(args, [thing](auto&... a) -> decltype(auto) {
                            return (session<typename On::Object>().*thing)(a...);
                        });
                    }};
        } else if constexpr (std::is_member_object_pointer_v<F>) {
            return {true, [thing](const ScriptArgs&) { return toScript(objectOf(thing).*thing); }};
        } else if constexpr (std::is_same_v<decltype(thing), ScriptValue (*)(const ScriptArgs&)>) {
            return {false, thing};
        } else if constexpr (requires { takes(thing); }) {
            return {false, [thing](const ScriptArgs& args) { return decltype(takes(thing))::run(args, thing); }};
        } else if constexpr (requires { thing.f; }) {
            return {true, of(thing.f).call};
        } else if constexpr (std::is_enum_v<F>) {
            return {true, [thing](const ScriptArgs&) { return toScript(thing); }};
        } else {
            return {true, [thing](const ScriptArgs&) { return toScript(*thing); }};
        }
    }
    template <class C, class T> static C& objectOf(T C::*) { return session<C>(); }
    template <class C, class T> static void enterOnEach(std::string_view name, T C::*thing) {
        if constexpr (std::is_function_v<T>) enter(name, onEach(thing));
        else enter(name, onEach([thing](C& object) { return object.*thing; }), Read);
    }
    template <class F> static Member onEach(F offered) {
        auto f = plain(offered);
        using On = decltype(takesOn(f));
        return {&typeid(typename On::Object), On::fits, [f](Owner& object, const ScriptArgs& args) {
                    return On::run(args, [&](auto&... a) -> decltype(auto) {
                        return std::invoke(f, dynamic_cast<typename On::Object&>(object), a...);
                    });
                }};
    }
};

template <auto... things> struct Offer {
    explicit Offer(std::string_view className = {}) { (enter<things>(className), ...); }

private:
    template <auto thing> static void enter(std::string_view className) {
        constexpr std::string_view whole = wholeNameOf<thing>(), name = nameOf<thing>();
        if (className.empty()) {
            className = whole.substr(0, whole.rfind("::"));
            className.remove_prefix(className.find_last_of(":& ") + 1);
        }
        if constexpr (std::is_member_pointer_v<decltype(thing)>) ScriptOffers::enterOnEach(name, thing);
        if constexpr (isOfSession<decltype(thing)>) ScriptOffers::enter(className, name, ScriptOffers::of(thing));
    }
};

struct OfferAs {
    template <class F, class... Default> OfferAs(std::string_view name, F thing, Default... defaults) {
        size_t dot = name.find('.');
        ScriptOffers::Static offered = ScriptOffers::of(thing);
        if constexpr (sizeof...(Default) > 0)
            offered.call = [call = offered.call, last = ScriptArgs{toScript(defaults)...}](const ScriptArgs& args) {
                return call(ScriptOffers::fillUp(args, decltype(takes(plain(thing)))::count, last));
            };
        ScriptOffers::enter(name.substr(0, dot), name.substr(dot + 1), std::move(offered));
    }
};

struct OfferMember {
    template <class F, class... Default> OfferMember(std::string_view name, F f, Default... defaults) {
        ScriptOffers::Member offered = ScriptOffers::onEach(f);
        if constexpr (sizeof...(Default) > 0)
            offered.call = [call = offered.call, last = ScriptArgs{toScript(defaults)...}](Owner& object,
                                                                                           const ScriptArgs& args) {
                return call(object, ScriptOffers::fillUp(args, decltype(takesOn(plain(f)))::count, last));
            };
        ScriptOffers::enter(name, std::move(offered));
    }
};

struct OfferProperty {
    template <class Get, class Set> OfferProperty(std::string_view name, Get get, Set set) {
        ScriptOffers::enter(name, ScriptOffers::onEach(get), ScriptOffers::Read);
        ScriptOffers::enter(name, ScriptOffers::onEach(set), ScriptOffers::Written);
    }
    template <class Set> OfferProperty(std::string_view name, std::nullptr_t, Set set) {
        ScriptOffers::enter(name, ScriptOffers::onEach(set), ScriptOffers::Written);
    }
    template <class Get> OfferProperty(std::string_view name, Get get) {
        ScriptOffers::enter(name, ScriptOffers::onEach(get), ScriptOffers::Read);
    }
    template <class C, class T>
    requires std::is_object_v<T> OfferProperty(std::string_view name, T C::*member)
        : OfferProperty(
              name, [member](C& object) { return object.*member; },
              [member](C& object, T value) { object.*member = value; }) {}
};

template <class T> struct OfferRecord {
    explicit OfferRecord(std::string_view name = className<T>()) { ScriptOffers::enter(name, "new", {false, make}); }
    static ScriptValue make(const ScriptArgs& args) {
        ScriptValue made = toScript(T());
        const auto& names = shapes::fieldNames<T>();
        for (size_t i = 0; i < std::min(args.size(), names.size()); ++i) made.object()->set(names[i], args[i]);
        return made;
    }
};
