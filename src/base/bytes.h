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

// A list whose count travels as one byte; nearly all others have an int32_t.
template <class T> struct ShortList : std::vector<T> { using std::vector<T>::vector; };

// Each field has an initial value: who holds a message that hasn't come yet must not show random numbers.
template <class T> constexpr bool beginsAtZero = !std::is_default_constructible_v<T> || requires { new const T; };

// Reads numbers (little-endian), texts, lists and structs of them: field by field, or as their body() says, which
// serves reader and writer alike and is needed only where a field may be absent. Past the end everything is 0 or empty,
// and ranOut() tells.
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
    // For a body() to which what follows doesn't matter.
    void skipRest() { at_ = end_; }
    // For a list whose count stands apart from it: `item` reads one. The list ends with the bytes at the latest, as a
    // count may say anything.
    template <class List, class F> void items(List& list, int32_t count, F item) {
        list.clear();
        if (count > 0) list.reserve(std::min({static_cast<size_t>(count), left(), size_t{1024}}));
        for (int32_t i = 0; i < count && left(); ++i) item(list.emplace_back());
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

// Writes what Reader reads.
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
    template <class List, class F> void items(List& list, int32_t, F item) { std::ranges::for_each(list, item); }
    std::string bytes;

private:
    template <class List> void each(const List& list) {
        for (const auto& item : list) put(item);
    }
    void append(const void* from, size_t size) { bytes.append(static_cast<const char*>(from), size); }
    void text(const std::string& value);
};

// Numbers in files that begin with the highest byte.
uint64_t fromBigEndian(std::string_view bytes);
std::string bigEndian(uint64_t number, size_t size = 4);
