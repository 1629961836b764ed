#pragma once
#include "script/shapes.h"

#include <functional>

// Fields that have a name together: using OfMail = Of<&Mail::id, &Mail::title>;
template <auto... fields> struct Of {};

// The record that scripts get of an object that has no plain fields: with all of them, or with the only one that is
// asked for. What a method tells is a field as well.
//   auto record = std::make_shared<Fields>();
//   record->of<&PropsVO::name, &PropsVO::tranLvl>(item);
struct Fields : ScriptMap {
    explicit Fields(std::string_view only = {}) : only(only) {}
    template <auto... fields, class T> void of(const T& from) {
        (add(nameOf<fields>(), [&]() -> decltype(auto) { return std::invoke(fields, from); }), ...);
    }
    template <auto... fields, class T> void of(Of<fields...>, const T& from) { of<fields...>(from); }
    template <class F> void add(std::string_view name, F value) {
        if (only.empty() || only == name) set(std::string(name), toScript(value()));
    }

    const std::string_view only;
};

// The other way round: what the record has of them.
//   takeBack<&ForgedVO::reglvl, &ForgedVO::lucky>(*forged, record);
template <auto... fields, class T> void takeBack(T& to, const ScriptValue& record) {
    auto take = [&](auto& field, std::string_view name) {
        ScriptValue given = record.get(std::string(name));
        if (!given.isNothing()) field = fromScript<std::remove_cvref_t<decltype(field)>>(given);
    };
    (take(to.*fields, nameOf<fields>()), ...);
}
