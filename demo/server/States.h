#pragma once
#include "base/Rows.h"
#include "saved.h"

#include <functional>
#include <memory>

namespace demo {

// What features know of somebody, or of the whole server, each in a class of its own that is made on first use. It says
// how long that lasts:
//   static constexpr const char* saved = "mailbox";  // it is there again tomorrow, with all its fields. Where some of
//                                                    // them pass, its body() names the others.
//   static constexpr bool passes = true;             // as long as the server runs
template <class Whose> class States {
public:
    // Two may not share a name: one of them would be lost in the file.
    struct Saved {
        Saved(const std::string& name, std::string_view state) {
            static std::map<std::string, std::string> states;
            auto [first, isNew] = states.try_emplace(name, state);
            if (!isNew) failAsSecond("state \"" + name + "\"", first->second, std::string(state));
        }
    };
    template <class T> T& get(Whose& whose) {
        static const char key = 0;
        auto& kept = kept_[&key];
        if (!kept) {
            auto made = make<T>(whose);
            if constexpr (!passes<T>()) {
                static_cast<void>(&entered<T>);
                if (auto row = rows_.find(T::saved); row != rows_.end()) fromRow(row->second, *made);
                save_[T::saved] = [state = made.get()] { return toRow(*state); };
            }
            kept = std::move(made);
        }
        return *static_cast<T*>(kept.get());
    }

    // All that is kept, by its names.
    Value rows() {
        for (const auto& [name, save] : save_) rows_[name] = save();
        Value all = Value::object();
        for (const auto& [name, row] : rows_) all.set(name, row);
        return all;
    }
    void rows(const Value& all) {
        for (const Value::Field& row : all.fields()) rows_[std::string(row.name())] = row.value;
    }

private:
    template <class T> static inline const Saved entered{T::saved, className<T>()};
    template <class T> static constexpr bool passes() {
        if constexpr (requires { T::passes; }) return T::passes;
        else return false;
    }
    template <class T> static std::shared_ptr<T> make(Whose& whose) {
        if constexpr (std::is_constructible_v<T, Whose&>) return std::make_shared<T>(whose);
        else return std::make_shared<T>();
    }

    std::map<const void*, std::shared_ptr<void>> kept_;
    std::map<std::string, Value> rows_;  // from the file, until somebody asks for them
    std::map<std::string, std::function<Value()>> save_;
};

}  // namespace demo
