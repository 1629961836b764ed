#pragma once
#include "script/shapes.h"

#include <functional>

// A list of fields that can be given a name: using OfMail = Of<&Mail::id, &Mail::title>;
template <auto... fields> struct Of {};

// Builds the record that scripts get for an object of a class, because only plain structs are converted automatically.
// The results of member functions become fields too. If `only` isn't empty, the record gets just this field, which is
// faster when a script reads a single one.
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

// Copies these fields from a script's record into an object. Fields that the record hasn't got stay unchanged.
//   takeBack<&ForgedVO::reglvl, &ForgedVO::lucky>(*forged, record);
template <auto... fields, class T> void takeBack(T& to, const ScriptValue& record) {
    auto take = [&](auto& field, std::string_view name) {
        ScriptValue given = record.get(std::string(name));
        if (!given.isNothing()) field = fromScript<std::remove_cvref_t<decltype(field)>>(given);
    };
    (take(to.*fields, nameOf<fields>()), ...);
}
