#pragma once
#include "base/Rows.h"
#include "saved.h"

#include <memory>

namespace demo {

// The data of all features about a character, or about the whole server. Each feature has a class of its own for them.
// Its object is created when get() is first called. The class has one of these constants, which tells how long the data
// last:
//   static constexpr const char* saved = "mailbox";
//   static constexpr bool passes = true;
// With `saved` the data are saved in the file of accounts under this name. These are all fields, or those that the
// function body() lists. With `passes` they last until the server ends.
// Don't store the reference that get() returns. After the player has left the game, changes are only saved if get() was
// called again.
template <class Holder> class States {
public:
    // Registers the name of a class. If two classes have the same name, the program ends at its start, because the data
    // of one of them would be lost in the file.
    struct Saved {
        Saved(const std::string& name, std::string_view state) {
            static std::map<std::string, std::string> states;
            auto [first, isNew] = states.try_emplace(name, state);
            if (!isNew) failAsSecond("state \"" + name + "\"", first->second, std::string(state));
        }
    };
    // The object of the class `T`. If it is new, it is filled with the saved data.
    template <class T> T& get(Holder& holder) {
        static const char key = 0;
        Kept& kept = kept_[&key];
        if (!kept.state) {
            auto created = make<T>(holder);
            if constexpr (!passes<T>()) {
                static_cast<void>(&entered<T>);
                if (const Value& row = rows_[T::saved]; !row.isNull()) fromRow(row, *created);
                kept.save = [](const void* state, Value& rows) {
                    rows.set(T::saved, toRow(*static_cast<const T*>(state)));
                };
            }
            kept.state = std::move(created);
        }
        kept.mayHaveChanged = true;
        return *static_cast<T*>(kept.state.get());
    }

    // Returns all saved data, by the names of the classes. While the player is in the game, all of them may have
    // changed. Otherwise only those are written again for which get() was called since the last time.
    Value rows(bool isPlayed = true) {
        for (auto& [key, kept] : kept_) {
            if (!kept.save || !kept.mayHaveChanged) continue;
            kept.mayHaveChanged = isPlayed;
            kept.save(kept.state.get(), rows_);
        }
        return rows_;
    }
    // Sets the saved data, as the file contains them.
    void rows(const Value& savedRows) {
        for (const Value::Field& row : savedRows.fields()) rows_.set(row.name(), row.value);
    }

private:
    template <class T> static inline const Saved entered{T::saved, className<T>()};
    template <class T> static constexpr bool passes() {
        if constexpr (requires { T::passes; }) return T::passes;
        else return false;
    }
    template <class T> static std::shared_ptr<T> make(Holder& holder) {
        if constexpr (std::is_constructible_v<T, Holder&>) return std::make_shared<T>(holder);
        else return std::make_shared<T>();
    }

    struct Kept {
        std::shared_ptr<void> state;
        void (*save)(const void* state, Value& rows) = nullptr;
        bool mayHaveChanged = false;  // since the last call of rows()
    };
    std::map<const void*, Kept> kept_;
    Value rows_ = Value::object();  // the data as they were saved last
};

}  // namespace demo
