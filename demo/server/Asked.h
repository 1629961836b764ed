#pragma once
#include "base/value.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"

#include <algorithm>
#include <concepts>
#include <span>

// What a client names is anything at all. Whoever reads a count, a page, a place or a name through these needs no check
// of his own.
namespace demo {

// How many of something: at least one, and never so many that a price for all of them leaves its bounds. An answer
// takes it in place of the number.
class Count {
public:
    static constexpr int32_t most = 9999;

    Count() = default;
    Count(int32_t wanted) : value_(wanted) {  // NOLINT: numbers of messages become one where they are used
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

// A number under which a table has a row. An answer takes it in place of the number, Known<"goal"> id, so that nothing
// is looked up or kept under any other.
template <size_t length> struct TableName {
    constexpr TableName(const char (&name)[length]) { std::copy_n(name, length, text); }  // NOLINT
    char text[length];
};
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

// The rows of a page; pages begin with 1. Behind the last one it is empty, and it always fits into a message.
template <class T> std::span<const T> pageOf(const std::vector<T>& all, int32_t page, int32_t length) {
    constexpr int32_t longest = 100;
    auto rows = static_cast<size_t>(std::clamp(length, 1, longest));
    size_t first = std::min(static_cast<size_t>(std::max(page, 1) - 1) * rows, all.size());
    return std::span(all).subspan(first, std::min(rows, all.size() - first));
}

// The same for "from the 11th to the 20th".
template <class T> std::span<const T> rowsOf(const std::vector<T>& all, int32_t from, int32_t to) {
    constexpr int64_t longest = 100;
    size_t first = std::min(static_cast<size_t>(std::max(from, 1) - 1), all.size());
    auto rows = static_cast<size_t>(std::clamp<int64_t>(int64_t{to} - std::max(from, 1) + 1, 0, longest));
    return std::span(all).subspan(first, std::min(rows, all.size() - first));
}

// Of what others add to without an end: as much as fits into a message. Older rows come when these go.
template <class T> std::span<const T> newest(const std::vector<T>& all) {
    constexpr size_t most = 200;
    return std::span(all).last(std::min(all.size(), most));
}

// Of what there is one for each player: the first ones, as many as fit into a message.
constexpr size_t mostNames = 500, mostCamps = 5000;
template <class T> void shorten(std::vector<T>& all) { all.resize(std::min(all.size(), mostNames)); }
// And his own, where he looks for it there.
template <class T, class K>
std::vector<T> shortened(const std::vector<T>& all, K key, const Role& role, size_t most = mostNames) {
    auto end = all.begin() + static_cast<std::ptrdiff_t>(std::min(all.size(), most));
    std::vector<T> shown(all.begin(), end);
    if (auto own = std::find_if(end, all.end(), [&](const T& one) { return one.*key == role.record.id; });
        own != all.end())
        shown.back() = *own;
    return shown;
}

// The one at a place, from 0. Refused{} is thrown when there is none.
template <class List> auto& placeIn(List& all, int64_t place, int32_t refusal = -1) {
    if (place < 0 || place >= std::ssize(all)) throw Refused{refusal};
    return all[static_cast<size_t>(place)];
}

// Whether the file of accounts can hold it: bytes that are no text would come back as other ones, and two names as one.
inline bool isText(const std::string& text) { return parseJson(toJson(Value(text))).value_or("").s() == text; }

// What may stand above a head and in every list: short, on one line, without marks of its own, and not to be taken for
// another one or for the system, which sends letters.
bool isName(const std::string& name);

}  // namespace demo
