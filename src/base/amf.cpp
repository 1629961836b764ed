#include "base/amf.h"

#include "base/bytes.h"
#include "base/number.h"

#include <bit>
#include <deque>
#include <stdexcept>
#include <unordered_map>

namespace {

enum Marker : uint8_t {
    Undefined,
    Nothing,
    False,
    True,
    Integer,
    Double,
    String,
    XmlDocument,
    Date,
    Array,
    Object,
    Xml,
    ByteArray,
    VectorInt,
    VectorUint,
    VectorDouble,
    VectorObject,
    Dictionary
};
constexpr int mostNested = 100;  // deeper nested values are rejected, because they could overflow the stack
constexpr int32_t smallestInteger = -(1 << 28), largestInteger = (1 << 28) - 1;  // a written integer has 29 bits

// The description of an object's fields in the file. Objects with the same fields share it.
struct Traits {
    std::vector<Value> names;
    bool dynamic = false;  // further fields with their names follow in each object
};

class AmfReader {
public:
    explicit AmfReader(std::string_view bytes) : bytes_(bytes) {}

    Value value() {
        ++depth_;
        if (depth_ > mostNested) fail("nested too deeply");
        Value read = byMarker(byte());
        --depth_;
        return read;
    }

private:
    [[noreturn]] static void fail(const char* what) { throw std::runtime_error(what); }

    uint8_t byte() {
        if (bytes_.empty()) fail("ends too early");
        auto first = static_cast<uint8_t>(bytes_.front());
        bytes_.remove_prefix(1);
        return first;
    }
    // Reads an integer of up to 29 bits in one to four bytes. The highest bit of the first three bytes says whether
    // another one follows.
    uint32_t u29() {
        uint32_t value = 0;
        for (int i = 0; i < 3; ++i) {
            uint8_t next = byte();
            value = value << 7 | (next & 0x7F);
            if (next < 0x80) return value;
        }
        return value << 8 | byte();
    }
    std::string_view take(size_t size) {
        if (size > bytes_.size()) fail("is longer than its file");
        std::string_view taken = bytes_.substr(0, size);
        bytes_.remove_prefix(size);
        return taken;
    }
    uint32_t whole() { return static_cast<uint32_t>(fromBigEndian(take(4))); }
    double real() { return std::bit_cast<double>(fromBigEndian(take(8))); }

    // Texts, lists and objects begin with a number, their head. If its lowest bit is 0, the other bits are the index of
    // an earlier text or object, which stands here again. If it is 1, a new one follows, and the other bits are its
    // length.

    // The length in `head`. Each entry takes at least `entrySize` bytes, so a length for which the file is too short is
    // rejected before memory is allocated for it.
    size_t count(uint32_t head, size_t entrySize) {
        size_t count = head >> 1;
        if (count * entrySize > bytes_.size()) fail("counts more entries than it has");
        return count;
    }
    template <class List> static auto& earlier(const List& list, uint32_t index) {
        if (index >= list.size()) fail("refers to what isn't there");
        return list[index];
    }

    const Value& text() {
        uint32_t head = u29();
        bool isNew = head & 1;
        if (!isNew) return earlier(texts_, head >> 1);
        size_t size = head >> 1;
        if (!size) return noText_;  // empty texts have no index
        return texts_.emplace_back(take(size));
    }

    // Reads a value, such as a list or an object, that the file may contain only once although it is used at several
    // places. At the first place stands the value itself, which `read` reads, and at all others its index in
    // `objects_`. While `read` runs there is a null value at this index, so an object that contains itself gets null
    // there.
    template <class F> Value shared(F read) {
        uint32_t head = u29();
        bool isNew = head & 1;
        if (!isNew) return earlier(objects_, head >> 1);
        size_t index = objects_.size();
        objects_.emplace_back();
        Value made = read(head);
        objects_[index] = made;
        return made;
    }

    Value byMarker(uint8_t marker) {
        switch (marker) {
            case Undefined:
            case Nothing: return {};
            case False: return false;
            case True: return true;
            case Integer: return static_cast<int32_t>(u29() << 3) >> 3;  // makes a number with 29 bits negative again
            case Double: return real();
            case String: return text();
            case XmlDocument:
            case Xml: return shared([&](uint32_t head) { return Value(take(head >> 1)); });
            case ByteArray: return shared([&](uint32_t head) { return Value::bytes(take(head >> 1)); });
            case Date: return shared([&](uint32_t) { return Value(real()); });
            case Array: return shared([&](uint32_t head) { return array(head); });
            case Object: return shared([&](uint32_t head) { return object(head); });
            case VectorInt: return vector(4, [&] { return Value(static_cast<int32_t>(whole())); });
            case VectorUint: return vector(4, [&] { return Value(whole()); });
            case VectorDouble: return vector(8, [&] { return Value(real()); });
            case VectorObject: return vector(1, [&] { return value(); });
            case Dictionary: return shared([&](uint32_t head) { return dictionary(head); });
            default: fail("holds an unknown kind of value");
        }
    }

    // A list. One that also has named fields becomes an object, whose other fields are named "0", "1" and so on.
    Value array(uint32_t head) {
        size_t size = count(head, 1);
        std::vector<Value::Field> named = fields({});
        std::vector<Value> items;
        items.reserve(size);
        for (size_t i = 0; i < size; ++i) items.push_back(value());
        if (named.empty()) return items;
        for (size_t i = 0; i < size; ++i) named.emplace_back(std::to_string(i), std::move(items[i]));
        return named;
    }

    // Reads the fields of an object: first those in `names`, whose names aren't repeated in the file, and then, if
    // `dynamic`, further fields with a name in front of each, until an empty name comes. The fields are first appended
    // to `openFields_`, which all unfinished objects share, and then moved to a list of their own. So each list is
    // allocated only once, with its final size.
    std::vector<Value::Field> fields(const std::vector<Value>& names, bool dynamic = true) {
        size_t start = openFields_.size();
        auto add = [&](Value name) {
            Value read = value();
            openFields_.emplace_back(std::move(name), std::move(read));
        };
        for (const Value& name : names) add(name);
        if (dynamic)
            for (Value name = text(); !name.view().empty(); name = text()) add(std::move(name));
        if (openFields_.size() == start) return {};
        auto first = openFields_.begin() + static_cast<ptrdiff_t>(start);
        std::vector<Value::Field> own(std::make_move_iterator(first), std::make_move_iterator(openFields_.end()));
        openFields_.erase(first, openFields_.end());
        return own;
    }

    Value object(uint32_t head) {
        bool hasNewTraits = head & 2;
        const Traits& traits = hasNewTraits ? newTraits(head) : earlier(traits_, head >> 2);
        return fields(traits.names, traits.dynamic);
    }

    const Traits& newTraits(uint32_t head) {
        bool hasOwnFormat = head & 4;  // only the object's class could read it
        if (hasOwnFormat) fail("holds an object that writes itself");
        Traits traits;
        traits.dynamic = head & 8;
        text();  // the name of the class, which isn't needed
        for (size_t i = count(head >> 3, 1); i > 0; --i) traits.names.push_back(text());
        traits_.push_back(std::move(traits));
        return traits_.back();
    }

    // A list whose items have the same type. `read` reads one item of at least `itemSize` bytes.
    template <class F> Value vector(size_t itemSize, F read) {
        return shared([&](uint32_t head) {
            size_t size = count(head, itemSize);
            byte();  // whether the length is fixed
            bool hasObjects = itemSize == 1;
            if (hasObjects) text();  // the name of their class
            std::vector<Value> items;
            for (size_t i = 0; i < size; ++i) items.push_back(read());
            return Value(std::move(items));
        });
    }

    Value dictionary(uint32_t head) {
        size_t size = count(head, 2);
        byte();  // whether the keys are weak references
        std::vector<Value::Field> entries;
        for (size_t i = 0; i < size; ++i) {
            Value key = value();
            entries.emplace_back(key.s(), value());
        }
        return entries;
    }

    std::string_view bytes_;
    const Value noText_ = "";
    std::vector<Value> texts_, objects_;
    std::vector<Value::Field> openFields_;
    std::deque<Traits> traits_;  // a deque, because fields() refers to an element while others are added
    int depth_ = 0;
};

class AmfWriter {
public:
    void value(const Value& value) {
        switch (value.kind()) {
            case Value::Null: return put(Nothing);
            case Value::Bool: return put(value.b() ? True : False);
            case Value::Number: return number(value.d());
            case Value::Text: put(String); return text(value.view());
            case Value::Bytes: put(ByteArray); return sized(value.view());
            case Value::List:
                put(Array);
                u29(static_cast<uint32_t>(value.size()) << 1 | 1);  // 1: the items follow
                text("");                                           // it has no named fields
                for (const Value& item : value.items()) this->value(item);
                return;
            case Value::Object:
                put(Object);
                traits();
                for (const auto& field : value.fields()) {
                    text(field.name());
                    this->value(field.value);
                }
                return text("");  // the end of the fields
        }
    }
    std::string bytes;

private:
    // All objects have the same traits: no class, and no fields but dynamic ones. They are written out with the first
    // object, and later objects refer to them.
    void traits() {
        if (hasTraits_) return put(0x01);
        hasTraits_ = true;
        put(0x0B);
        text("");
    }
    void put(int byte) { bytes += static_cast<char>(byte); }
    void u29(uint32_t value) {
        if (value >= 1u << 21) {
            put(static_cast<int>(value >> 22 | 0x80));
            put(static_cast<int>(value >> 15 | 0x80));
            put(static_cast<int>(value >> 8 | 0x80));
            return put(static_cast<int>(value));
        }
        if (value >= 1u << 14) put(static_cast<int>(value >> 14 | 0x80));
        if (value >= 1u << 7) put(static_cast<int>(value >> 7 | 0x80));
        put(static_cast<int>(value & 0x7F));
    }
    void sized(std::string_view data) {
        u29(static_cast<uint32_t>(data.size()) << 1 | 1);
        bytes += data;
    }
    void text(std::string_view text) {
        if (text.empty()) return put(1);
        auto [known, isNew] = texts_.try_emplace(std::string(text), texts_.size());
        if (isNew) sized(text);
        else u29(static_cast<uint32_t>(known->second) << 1);
    }
    void number(double value) {
        bool isInteger = value == toInt(value) && value >= smallestInteger && value <= largestInteger;
        if (isInteger) {
            put(Integer);
            return u29(static_cast<uint32_t>(toInt(value)) & 0x1FFFFFFF);
        }
        put(Double);
        bytes += bigEndian(std::bit_cast<uint64_t>(value), 8);
    }

    std::unordered_map<std::string, size_t> texts_;
    bool hasTraits_ = false;
};

}  // namespace

std::optional<Value> readAmf(std::string_view bytes) {
    try {
        return AmfReader(bytes).value();
    } catch (const std::runtime_error&) { return {}; }
}

std::string writeAmf(const Value& value) {
    AmfWriter writer;
    writer.value(value);
    return std::move(writer.bytes);
}
