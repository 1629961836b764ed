#pragma once
#include "base/name.h"

#include <map>
#include <source_location>
#include <string>
#include <vector>

std::string placeOf(const std::source_location& at);  // such as "Bag.cpp:120"
// Throws an error which says that `what` is registered at two places in the code.
[[noreturn]] void failAsSecond(const std::string& what, const std::string& first, const std::string& second);

// A table whose rows are registered by global constants in many files, so that no file has to list them all. `Key` is
// the type of the keys and `Row` that of the values. A second row with the same key ends the game at its start. This
// declares a table and registers a row in it:
//   struct OnGate : Rows<OnGate, int32_t, void (*)(Role& role)> { using Rows::Rows; };
//   const OnGate arena(30600, [](Role& role) { ... });
template <class Self, class Key, class Row> class Rows {
public:
    Rows(Key key, Row row, std::source_location at = std::source_location::current()) {
        enter(std::move(key), std::move(row), at);
    }
    static const std::map<Key, Row, std::less<>>& all() { return rows(); }
    // The row with this key, or null.
    template <class Wanted> static const Row* find(const Wanted& key) {
        auto found = rows().find(key);
        return found == rows().end() ? nullptr : &found->second;
    }

protected:
    Rows() = default;
    static void enter(Key key, Row row, const std::source_location& at) {
        static std::map<Key, std::source_location> places;
        auto [first, isNew] = places.try_emplace(key, at);
        if (!isNew) failAsSecond(std::string(className<Self>()), placeOf(first->second), placeOf(at));
        rows().emplace(std::move(key), std::move(row));
    }

private:
    static auto& rows() {
        static std::map<Key, Row, std::less<>> entered;
        return entered;
    }
};

// A table without keys, whose rows are registered like those of Rows. Their order is that in which the files are
// linked.
template <class Self, class Row> class ManyRows {
public:
    explicit ManyRows(Row row) { rows().push_back(std::move(row)); }
    static const std::vector<Row>& all() { return rows(); }

private:
    static std::vector<Row>& rows() {
        static std::vector<Row> entered;
        return entered;
    }
};
