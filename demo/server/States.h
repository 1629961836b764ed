#pragma once
#include "base/Rows.h"
#include "saved.h"

#include <memory>

namespace demo {

// What features know of somebody, or of the whole server, each in a class of its own that is made on first use. It says
// how long that lasts:
//   static constexpr const char* saved = "mailbox";  // it is there again tomorrow, with all its fields. Where some of
//                                                    // them pass, its body() names the others.
//   static constexpr bool passes = true;             // as long as the server runs
// Nobody keeps a reference: while a character isn't played, only what was asked for again is saved again.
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
        Kept& kept = kept_[&key];
        if (!kept.state) {
            auto made = make<T>(whose);
            if constexpr (!passes<T>()) {
                static_cast<void>(&entered<T>);
                if (const Value& row = rows_[T::saved]; !row.isNull()) fromRow(row, *made);
                kept.save = [](const void* state, Value& rows) {
                    rows.set(T::saved, toRow(*static_cast<const T*>(state)));
                };
            }
            kept.state = std::move(made);
        }
        kept.isNew = true;
        return *static_cast<T*>(kept.state.get());
    }

    // All that is kept, by its names. While nobody plays him, only what was asked for since the last time is new.
    Value rows(bool isPlayed = true) {
        for (auto& [key, kept] : kept_)
            if (kept.save && std::exchange(kept.isNew, kept.isNew && isPlayed)) kept.save(kept.state.get(), rows_);
        return rows_;
    }
    void rows(const Value& all) {
        for (const Value::Field& row : all.fields()) rows_.set(row.name(), row.value);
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

    struct Kept {
        std::shared_ptr<void> state;
        void (*save)(const void* state, Value& rows) = nullptr;
        bool isNew = false;  // since it was saved
    };
    std::map<const void*, Kept> kept_;
    Value rows_ = Value::object();  // as they were saved last
};

}  // namespace demo
