#pragma once
#include "script/session.h"
#include "script/shapes.h"

// What scripts may call, as rows in the files of those who have it. Values travel as script/shapes.h says.
//
// Functions, and what stands in static members, under their own names: UrlManager.getIcon(3), GlobalConfig.isMobile.
//   const Offer<&UrlManager::getIcon, &UrlManager::getUIaesst, &GlobalConfig::isMobile> forScripts;
// What each object of a class has, such as a window, is called, or read, there: view.Show(1, row). LvlUpView.Show(1,
// row) is the same of the session's one object.
//   const Offer<&LvlUpView::Show, &LvlUpView::rows> forScripts;
// Under another name, or with what the last parameters are when a script leaves them out:
//   const OfferAs pays("MoneyUtil.haveMoenyByType", &MoneyUtil::haveMoenyByType, 0, true, true, true);
//   const OfferAs alert("ErrAlert.Alert", [](std::string text) { Alert(text); });
// A function of ScriptArgs gets all that a script gives, however much it is.
// What is read and not called is `Told`: OfferAs("GlobalConfig.serverTime", Told{[] { return ...; }}).
// What a script writes there is taken by a row of that name with a "=": OfferAs("FightConfig.selectID=", ...).
// What stands behind "new" is called so: OfferAs("Handler.new", ...).
// A member of each object under another name, or with defaults:
//   const OfferMember show("showView", &TeamFuBenCreat::show);
// What they read and write there, where it is more than a text, which Properties take: slot.data = item.
//   const OfferProperty thing("data", [](Basebox& slot) { ... }, [](Basebox& slot, Item item) { ... });
//   const OfferProperty held("isCtrl", &Itembox::isCtrl);
// What they only read:
//   const OfferProperty place("CurrPoint", &Thing::CurrPoint);
// What they only write, and read as they have written it:
//   const OfferProperty handler("clickHandler", nullptr, [](UIBase3D& part, ScriptValue f) { ... });
// A record that scripts make by its name, `new MenuParams("youjian", 1)`; what they leave out is as in the struct.
//   const OfferRecord<MenuParams> params;

// What a function takes and gives.
template <class R, class... A> struct Takes {
    static constexpr size_t count = sizeof...(A);
    template <class T> using Kept = std::conditional_t<std::is_same_v<std::remove_cvref_t<T>, std::string_view>,
                                                       std::string, std::remove_cvref_t<T>>;

    // What only answers takes 0, "" or nothing for what is missing.
    template <class F> static ScriptValue run(const ScriptArgs& args, F f) {
        auto taken = takenFrom<!std::is_void_v<R>, Kept<A>...>(args);
        if constexpr (std::is_void_v<R>) {
            std::apply(f, taken);
            return ScriptValue();
        } else return toScript<std::remove_cvref_t<R>>(std::apply(f, taken));
    }
};
// The same on an object of the game.
template <class C, class R, class... A> struct TakesOn : Takes<R, A...> {
    using Object = C;
    static bool fits(const Owner& object) { return dynamic_cast<const C*>(&object); }
};

template <class R, class... A> Takes<R, A...> takes(R (*)(A...));
template <class F, class R, class... A> Takes<R, A...> takes(R (F::*)(A...) const);
template <class F> auto takes(F) -> decltype(takes(&F::operator()));
template <class C, class R, class... A> TakesOn<C, R, A...> takesOn(R (C::*)(A...));
template <class C, class R, class... A> TakesOn<C, R, A...> takesOn(R (C::*)(A...) const);
template <class C, class R, class... A> TakesOn<C, R, A...> takesOn(R (*)(C&, A...));
template <class F, class C, class R, class... A> TakesOn<C, R, A...> takesOnFirst(R (F::*)(C&, A...) const);
template <class F> auto takesOn(F) -> decltype(takesOnFirst(&F::operator()));

// A lambda as a plain function: all of one signature are compiled once.
template <class F> auto plain(F f) {
    if constexpr (std::is_class_v<F> && requires { +f; }) return +f;
    else return f;
}

// A value that a function tells whenever a script reads it.
template <class F> struct Told { F f; };
template <class F> Told(F) -> Told<F>;

// What is made with arguments, as a row of a list is, can't be the session's one.
template <class Thing> inline constexpr bool isOfSession = true;
template <class C, class T>
inline constexpr bool isOfSession<T C::*> = std::is_default_constructible_v<C>&& requires(Owner& object) {
    static_cast<C&>(object);
};

struct ScriptOffers {
    struct Static {
        bool isValue;
        std::function<ScriptValue(const ScriptArgs& args)> call;
    };
    struct Member {
        const std::type_info* of;
        bool (*fits)(const Owner& object);
        std::function<ScriptValue(Owner& object, const ScriptArgs& args)> call;
    };

    // What a script leaves out, from the last one backwards.
    static ScriptArgs fillUp(ScriptArgs args, size_t count, const ScriptArgs& defaults);

    static void enter(std::string_view className, std::string_view name, Static entered);
    enum Use : uint8_t { Called, Read, Written };
    static void enter(std::string_view name, Member entered, Use use = Called);

    // Shows them to scripts, under the names of their classes.
    static void define();
    // The member of this name that an object has: its own class's goes before those of its bases.
    static const Member* find(const Owner& object, std::string_view name, Use use = Called);
    // All that needs no object, by class and name. What stands behind "new" is called that.
    static const std::map<std::string, std::map<std::string, Static>>& statics();
    // All that objects have, by its name.
    static std::unordered_multimap<std::string_view, Member>& members(Use use);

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
