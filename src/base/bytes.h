#pragma once
#include "base/fields.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

template <class T> struct IsList : std::false_type {};
template <class T> struct IsList<std::vector<T>> : std::true_type {};

template <class T> constexpr bool isArray = std::is_array_v<T> || requires(T& all) { all.fill(all[0]); };

// A list whose length is sent as one byte. The length of a std::vector is sent as an int32_t.
template <class T> struct ShortList : std::vector<T> { using std::vector<T>::vector; };

// True if each field of T has an initial value. Messages must have them, because a window may show a message that
// hasn't arrived yet, and uninitialized fields would be random numbers.
template <class T> constexpr bool beginsAtZero = !std::is_default_constructible_v<T> || requires { new const T; };

// Reads values from the bytes of a message: little-endian numbers, texts, lists, and structs of these.
// A struct is read field by field. A struct whose fields aren't always sent has a function `body` instead, which is
// called with a Reader or a Writer and lists the fields:
//   template <class Stream> void body(Stream& s) {
//       s(id);
//       if (id) s(name);
//   }
// Behind the end of the bytes all values are 0 or empty, and ranOut() returns true.
class Reader {
public:
    explicit Reader(std::string_view bytes) : at_(bytes.data()), end_(at_ + bytes.size()) {}

    template <class... T> void operator()(T&... values) { (read(values), ...); }
    template <class T> T get() {
        T value{};
        read(value);
        return value;
    }
    // The next bytes, or as many as are left.
    std::string_view take(size_t size) {
        std::string_view bytes(at_, std::min(size, left()));
        at_ += bytes.size();
        return bytes;
    }
    // Skips the rest of the message. The function `body` of a struct calls this when it doesn't need the fields that
    // follow.
    void skipRest() { at_ = end_; }
    // Reads a list of `count` items, for messages in which the length doesn't stand directly in front of the list.
    // `readItem` reads one item. A damaged message may contain any length, so the list ends at the end of the bytes.
    template <class List, class F> void items(List& list, int32_t count, F readItem) {
        list.clear();
        if (count > 0) list.reserve(std::min({static_cast<size_t>(count), left(), size_t{1024}}));
        for (int32_t i = 0; i < count && left(); ++i) readItem(list.emplace_back());
        if (count < 0 || list.size() < static_cast<size_t>(count)) ranOut_ = true;
    }
    bool ranOut() const { return ranOut_; }
    size_t left() const { return static_cast<size_t>(end_ - at_); }

private:
    void stop() {
        at_ = end_;
        ranOut_ = true;
    }
    template <class T> void read(T& value) {
        if constexpr (std::is_same_v<T, bool>) value = get<uint8_t>() != 0;
        else if constexpr (std::is_enum_v<T> || std::is_arithmetic_v<T>) copy(&value, sizeof value);
        else if constexpr (std::is_same_v<T, std::string>) text(value);
        else if constexpr (isArray<T>) each(value);
        else if constexpr (IsList<T>::value) list(value, get<int32_t>());
        else if constexpr (requires {
                               typename T::value_type;
                               value.resize(0);
                           }) {
            list(value, get<uint8_t>());
        } else {
            static_assert(beginsAtZero<T>, "give each field an initial value");
            if constexpr (requires { value.body(*this); }) value.body(*this);
            else eachField(value, [this](auto&... field) { (this->read(field), ...); });
        }
    }
    template <class List> void each(List& list) {
        for (auto& item : list) read(item);
    }
    template <class List> void list(List& list, int32_t count) {
        items(list, count, [this](auto& item) { read(item); });
    }
    void copy(void* to, size_t size) {
        if (left() < size) return stop();
        std::memcpy(to, at_, size);
        at_ += size;
    }
    void text(std::string& to) {
        size_t size = get<uint16_t>();
        if (size > left()) {
            to.clear();
            return stop();
        }
        to.assign(at_, size);
        at_ += size;
    }

    const char* at_;
    const char* end_;
    bool ranOut_ = false;
};

// Writes values in the format that Reader reads. It has skipRest() and items() as well, so that one body() serves both.
class Writer {
public:
    template <class... T> void operator()(const T&... values) { (put(values), ...); }
    template <class T> Writer& put(const T& value) {
        if constexpr (std::is_enum_v<T> || std::is_arithmetic_v<T>) append(&value, sizeof value);
        else if constexpr (std::is_same_v<T, std::string>) text(value);
        else if constexpr (isArray<T>) each(value);
        else if constexpr (IsList<T>::value) {
            put(static_cast<int32_t>(value.size()));
            each(value);
        } else if constexpr (requires(T & list) {
                                 typename T::value_type;
                                 list.resize(0);
                             }) {
            put(static_cast<uint8_t>(value.size()));
            each(value);
        } else {
            static_assert(beginsAtZero<T>, "give each field an initial value");
            if constexpr (requires { const_cast<T&>(value).body(*this); }) const_cast<T&>(value).body(*this);
            else eachField(value, [this](const auto&... field) { (this->put(field), ...); });
        }
        return *this;
    }
    void skipRest() {}
    template <class List, class F> void items(List& list, int32_t, F writeItem) {
        std::ranges::for_each(list, writeItem);
    }
    std::string bytes;

private:
    template <class List> void each(const List& list) {
        for (const auto& item : list) put(item);
    }
    void append(const void* from, size_t size) { bytes.append(static_cast<const char*>(from), size); }
    void text(const std::string& value);
};

// Some files contain big-endian numbers, whose highest byte comes first. fromBigEndian() reads such a number, and
// bigEndian() returns the number as `size` bytes.
uint64_t fromBigEndian(std::string_view bytes);
std::string bigEndian(uint64_t number, size_t size = 4);
