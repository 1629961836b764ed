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

// A value of any type from a table, a data file, JSON or a script. Reading never fails: row.i("lvl") is 0 when there is
// no such field. Copying is cheap, because copies share their content until one of them is changed.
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
    // The value as a condition: false for null, false, 0 and "", true for everything else.
    bool truthy() const;

    // The value as an integer, a floating-point number, a boolean or a string. Texts are converted to numbers and
    // numbers to texts. i() and d() return `otherwise` if there is no number, and b() if the value is null.
    int32_t i(int32_t otherwise = 0) const;
    double d(double otherwise = 0) const;
    bool b(bool otherwise = false) const;
    std::string s() const;
    // The characters of a text, or the bytes of binary data, without copying them. Valid as long as this value exists.
    // Empty for all other kinds.
    std::string_view view() const {
        if (isShared()) return sharedText();
        return {held_.bytes, held_.size};  // for numbers, booleans and null `size` is 0
    }

    // The field of an object with this name. A null value when there is none.
    const Value& operator[](std::string_view key) const;
    const Value& operator[](const char* key) const { return (*this)[std::string_view(key)]; }
    // The item of a list with this index, or the field of an object whose name is this number. A null value when there
    // is none.
    const Value& operator[](int64_t index) const;
    const Value& operator[](int index) const { return (*this)[static_cast<int64_t>(index)]; }

    int32_t i(std::string_view key, int32_t otherwise = 0) const { return (*this)[key].i(otherwise); }
    double d(std::string_view key, double otherwise = 0) const { return (*this)[key].d(otherwise); }
    bool b(std::string_view key, bool otherwise = false) const { return (*this)[key].b(otherwise); }
    // This overload is for names that are string literals. Without it b("name") would call b(bool), because a pointer
    // converts to bool.
    bool b(const char* key, bool otherwise = false) const { return (*this)[key].b(otherwise); }
    std::string s(std::string_view key, std::string_view otherwise = {}) const {
        return (*this)[key].isNull() ? std::string(otherwise) : (*this)[key].s();
    }

    // The items of a list and the fields of an object, in their order. Empty for all other kinds.
    std::span<const Value> items() const;
    std::span<const Field> fields() const;
    size_t size() const { return kind() == Object ? fields().size() : items().size(); }

    // set() and erase() change a field of an object, and push() appends an item to a list. A value of another kind
    // first becomes an empty object in set(), and an empty list in push().
    void set(std::string_view key, Value value);
    void erase(std::string_view key);
    void push(Value value);

    bool operator==(const Value& other) const;

private:
    struct Shared;
    struct TextData;
    struct ListData;
    struct ObjectData;

    // The 16 bytes of a value. `bytes` contains a number, a text of up to 14 bytes, or a pointer to data that several
    // values share. Most texts are so short that they need no memory of their own.
    struct Held {
        alignas(8) char bytes[14] = {};
        uint8_t size = 0;  // the length of a short text, or `shared`
        Kind kind = Null;
    };
    static constexpr uint8_t shared = 255;  // `bytes` contains a pointer to a Shared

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

    // Returns the list or object in this value, so that it can be changed. If other values share it, this value gets a
    // copy of its own first. If this value is of another kind, it becomes an empty list or object.
    template <class Data> Data& own(Kind kind);
    void share() const;
    void release();
    std::string_view sharedText() const;

    Held held_;
};

// A field of an object. The key is a Value and not a std::string, because copying a Value allocates no memory.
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
