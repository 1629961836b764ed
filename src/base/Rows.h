#pragma once
#include "base/name.h"

#include <map>
#include <source_location>
#include <string>
#include <vector>

std::string placeOf(const std::source_location& at);  // "Bag.cpp:120"
[[noreturn]] void failAsSecond(const std::string& what, const std::string& first, const std::string& second);

// Rows that files enter before the game starts, each in its own place, so that nobody keeps a list. There is one for
// each key; a second one ends the game at its start:
//   struct OnGate : Rows<OnGate, int32_t, void (*)(Role& role)> { using Rows::Rows; };
//   const OnGate arena(30600, [](Role& role) { ... });
template <class Self, class Key, class Row> class Rows {
public:
    Rows(Key key, Row row, std::source_location at = std::source_location::current()) {
        enter(std::move(key), std::move(row), at);
    }
    static const std::map<Key, Row, std::less<>>& all() { return rows(); }
    // Nothing when nobody has entered one.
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

// The same where several are meant; they stand in the order of linking.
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
