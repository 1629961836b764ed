#pragma once
#include "base/value.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"

#include <algorithm>
#include <concepts>
#include <span>

// A client may send any value. These types and functions check counts, pages, positions and names that a client sends,
// so that the code of a feature needs no checks of its own.
namespace demo {

// A number of items in a command, from 1 to 9999. Other values are refused. With this limit the price for all of them
// can't overflow. A handler of OnCommand takes a `Count` instead of an int32_t.
class Count {
public:
    static constexpr int32_t most = 9999;

    Count() = default;
    Count(int32_t wanted) : value_(wanted) {  // implicit, because the numbers in messages are plain ones
        if (wanted < 1 || wanted > most) throw Refused{-1};
    }
    template <class Stream> void body(Stream& s) {
        int32_t wanted = value_;
        s(wanted);
        *this = wanted;
    }
    operator int32_t() const { return value_; }  // NOLINT
    template <std::integral T> friend int64_t operator*(T each, Count count) { return int64_t{each} * count.value_; }

private:
    int32_t value_ = 1;
};

// The name of a table as a template argument, for Known<"goal">.
template <size_t length> struct TableName {
    constexpr TableName(const char (&name)[length]) { std::copy_n(name, length, text); }  // NOLINT
    char text[length];
};
// The id of a row in a table. Ids without a row are refused. A handler of OnCommand takes a `Known<"goal">` instead of
// an int32_t, so that it never looks up or stores an id that doesn't exist.
template <TableName name> class Known {
public:
    template <class Stream> void body(Stream& s) {
        s(number_);
        if (row().isNull()) throw Refused{-1};
    }
    const Value& row() const { return table(name.text)[number_]; }
    operator int32_t() const { return number_; }  // NOLINT

private:
    int32_t number_ = 0;
};

// Returns the rows of a page with `length` rows. The first page is 1. A page behind the last one is empty. No page has
// more than 100 rows, so that it fits into a message.
template <class T> std::span<const T> pageOf(const std::vector<T>& list, int32_t page, int32_t length) {
    constexpr int32_t longest = 100;
    auto rows = static_cast<size_t>(std::clamp(length, 1, longest));
    size_t first = std::min(static_cast<size_t>(std::max(page, 1) - 1) * rows, list.size());
    return std::span(list).subspan(first, std::min(rows, list.size() - first));
}

// Returns the rows from number `from` to number `to`, at most 100. The first row has the number 1.
template <class T> std::span<const T> rowsOf(const std::vector<T>& list, int32_t from, int32_t to) {
    constexpr int64_t longest = 100;
    from = std::max(from, 1);
    size_t first = std::min(static_cast<size_t>(from - 1), list.size());
    auto rows = static_cast<size_t>(std::clamp<int64_t>(int64_t{to} - from + 1, 0, longest));
    return std::span(list).subspan(first, std::min(rows, list.size() - first));
}

// Returns the last 200 rows of a list to which players add without a limit, so that they fit into a message. The client
// gets older rows when newer ones are deleted.
template <class T> std::span<const T> newest(const std::vector<T>& list) {
    constexpr size_t most = 200;
    return std::span(list).last(std::min(list.size(), most));
}

// Shortens a list that has a row for each player, so that it fits into a message.
constexpr size_t mostNames = 500, mostCamps = 5000;
template <class T> void shorten(std::vector<T>& list) { list.resize(std::min(list.size(), mostNames)); }
// Returns the first `most` rows of a list that has a row for each player. If the row of `role` is farther behind, it
// takes the last place, because the player looks for himself in the list. `key` is the field with the id of the player.
template <class T, class K>
std::vector<T> shortened(const std::vector<T>& list, K key, const Role& role, size_t most = mostNames) {
    auto end = list.begin() + static_cast<std::ptrdiff_t>(std::min(list.size(), most));
    std::vector<T> shown(list.begin(), end);
    auto ownRow = std::find_if(end, list.end(), [&](const T& row) { return row.*key == role.record.id; });
    if (ownRow != list.end()) shown.back() = *ownRow;
    return shown;
}

// Returns the element at an index that a client has sent. Throws Refused{refusal} if there is none.
template <class List> auto& placeIn(List& list, int64_t index, int32_t refusal = -1) {
    if (index < 0 || index >= std::ssize(list)) throw Refused{refusal};
    return list[static_cast<size_t>(index)];
}

// Whether the text is valid UTF-8, so that the file of accounts can store it unchanged. Invalid bytes would be replaced
// when the file is read, and two different names could become equal.
inline bool isText(const std::string& text) { return parseJson(toJson(Value(text))).value_or("").s() == text; }

// Whether a player may choose this name for a character or a guild. It must be short and without control characters,
// markup or invisible characters, so that it can't be confused with another name. 系统 (system) is the sender of the
// server's letters.
bool isName(const std::string& name);

}  // namespace demo
