#pragma once
#include <atomic>
#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A value whose shape comes from data: tables, object files, JSON, scripts. Copies are cheap and independent: what is
// shared is copied when one of them is changed. Reading never fails: row.i("lvl") is 0 when there is no such field.
class Value {
public:
    enum Kind : uint8_t { Null, Bool, Number, Text, Bytes, List, Object };
    struct Field;

    Value() = default;
    Value(std::nullptr_t) {}
    Value(bool on) : Value(Bool, on) {}
    template <class N>
    requires std::is_arithmetic_v<N> Value(N number) : Value(Number, static_cast<double>(number)) {}
    Value(std::string_view text);
    Value(const std::string& text) : Value(std::string_view(text)) {}
    Value(const char* text) : Value(std::string_view(text)) {}
    Value(std::vector<Value> items);
    Value(std::vector<Field> fields);
    static Value bytes(std::string_view data);
    static Value list() { return std::vector<Value>(); }
    static Value object();
    static Value object(std::initializer_list<Field> fields);

    Value(const Value& other) noexcept : held_(other.held_) {
        if (isShared()) share();
    }
    Value(Value&& other) noexcept : held_(other.held_) {
        other.held_.size = 0;
        other.held_.kind = Null;
    }
    Value& operator=(Value other) noexcept {
        std::swap(held_, other.held_);
        return *this;
    }
    ~Value() {
        if (isShared()) release();
    }

    Kind kind() const { return held_.kind; }
    bool isNull() const { return kind() == Null; }
    // What a condition in the data means: not null, false, 0 or "".
    bool truthy() const;

    // As what is asked for: texts convert to numbers and numbers to texts.
    int32_t i(int32_t otherwise = 0) const;
    double d(double otherwise = 0) const;
    bool b(bool otherwise = false) const;
    std::string s() const;
    // The characters or bytes where they stand, as long as this value does; empty for all that isn't a text or bytes.
    std::string_view view() const {
        if (isShared()) return sharedText();
        return {held_.bytes, held_.size};  // the size of what is no text is 0
    }

    // A field of an object, by its name or by an id in decimal. Null when there is none.
    const Value& operator[](std::string_view key) const;
    const Value& operator[](const char* key) const { return (*this)[std::string_view(key)]; }
    // An item of a list, or a field of an object whose names are ids.
    const Value& operator[](int64_t index) const;
    const Value& operator[](int index) const { return (*this)[static_cast<int64_t>(index)]; }

    int32_t i(std::string_view key, int32_t otherwise = 0) const { return (*this)[key].i(otherwise); }
    double d(std::string_view key, double otherwise = 0) const { return (*this)[key].d(otherwise); }
    bool b(std::string_view key, bool otherwise = false) const { return (*this)[key].b(otherwise); }
    bool b(const char* key, bool otherwise = false) const { return (*this)[key].b(otherwise); }  // a pointer is no bool
    std::string s(std::string_view key, std::string_view otherwise = {}) const {
        return (*this)[key].isNull() ? std::string(otherwise) : (*this)[key].s();
    }

    // Items of a list, fields of an object in their order; none for all else.
    std::span<const Value> items() const;
    std::span<const Field> fields() const;
    size_t size() const { return kind() == Object ? fields().size() : items().size(); }

    // Change an object or list. Null becomes one.
    void set(std::string_view key, Value value);
    void erase(std::string_view key);
    void push(Value value);

    bool operator==(const Value& other) const;

private:
    struct Shared;
    struct TextData;
    struct ListData;
    struct ObjectData;

    // Sixteen bytes hold a number, the address of what is shared, or a short text: most names, ids and words fit, so
    // that reading them follows no address.
    struct Held {
        alignas(8) char bytes[14] = {};
        uint8_t size = 0;  // of a short text
        Kind kind = Null;
    };
    static constexpr uint8_t shared = 255;  // in place of the size

    Value(Kind kind, double number) {
        held_.kind = kind;
        std::memcpy(held_.bytes, &number, sizeof number);
    }
    Value(Kind kind, Shared* data) {
        held_.kind = kind;
        held_.size = shared;
        std::memcpy(held_.bytes, &data, sizeof data);
    }
    bool isShared() const { return held_.size == shared; }
    template <class T> T held() const {
        T part;
        std::memcpy(&part, held_.bytes, sizeof part);
        return part;
    }
    double number() const { return held<double>(); }
    template <class Data> Data& data() const { return *static_cast<Data*>(held<Shared*>()); }

    template <class Data> Data& own(Kind kind);  // this value's own copy of its list or object
    void share() const;
    void release();
    std::string_view sharedText() const;

    Held held_;
};

// The key is a text value: copying a short one takes no memory, and a long one is shared.
struct Value::Field {
    template <class Key, class Content> Field(Key&& key, Content&& value)
        : key(std::forward<Key>(key)), value(std::forward<Content>(value)) {}
    std::string_view name() const { return key.view(); }
    bool operator==(const Field&) const = default;

    Value key;
    Value value;
};

inline Value Value::object() { return std::vector<Field>(); }

std::optional<Value> parseJson(std::string_view text);
std::string toJson(const Value& value);
