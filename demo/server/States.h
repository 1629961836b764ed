#pragma once
#include "saved.h"

#include <functional>
#include <memory>

namespace demo {

// What features know of somebody, or of the whole server, each in a class of its own that is made on first use. One
// that has a name, `static constexpr const char* saved = "mailbox"`, is there again tomorrow, with what its body()
// names.
template <class Whose> class States {
public:
    template <class T> T& get(Whose& whose) {
        static const char key = 0;
        auto& kept = kept_[&key];
        if (!kept) {
            auto made = std::make_shared<T>(whose);
            if constexpr (requires { T::saved; }) {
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
    std::map<const void*, std::shared_ptr<void>> kept_;
    std::map<std::string, Value> rows_;  // from the file, until somebody asks for them
    std::map<std::string, std::function<Value()>> save_;
};

}  // namespace demo
