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
constexpr int deepest = 100;  // what follows more references than that is an attack on the stack
constexpr int32_t smallest = -(1 << 28), largest = (1 << 28) - 1;  // of a whole number of 29 bits

struct Traits {
    std::vector<Value> names;
    bool dynamic = false;
};

class AmfReader {
public:
    explicit AmfReader(std::string_view bytes) : bytes_(bytes) {}

    Value value() {
        if (++depth_ > deepest) fail("nested too deeply");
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

    // Each entry takes `least` bytes or more, so a larger count is a lie.
    size_t count(uint32_t head, size_t least) {
        size_t count = head >> 1;
        if (count * least > bytes_.size()) fail("counts more entries than it has");
        return count;
    }
    template <class List> static auto& known(const List& all, uint32_t index) {
        if (index >= all.size()) fail("refers to what isn't there");
        return all[index];
    }

    const Value& text() {
        uint32_t head = u29();
        if (!(head & 1)) return known(texts_, head >> 1);
        return head == 1 ? noText_ : texts_.emplace_back(take(head >> 1));
    }

    // Reads what can be referred to later. It isn't there for its own parts: values have no circles.
    template <class F> Value shared(F read) {
        uint32_t head = u29();
        if (!(head & 1)) return known(objects_, head >> 1);
        size_t place = objects_.size();
        objects_.emplace_back();
        Value made = read(head);
        objects_[place] = made;
        return made;
    }

    Value byMarker(uint8_t marker) {
        switch (marker) {
            case Undefined:
            case Nothing: return {};
            case False: return false;
            case True: return true;
            case Integer: return static_cast<int32_t>(u29() << 3) >> 3;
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

    // Those that the traits name, and then dynamic ones up to an empty name. They are gathered on one stack, so that
    // each list is made once and in its final size.
    std::vector<Value::Field> fields(const std::vector<Value>& names, bool dynamic = true) {
        size_t start = open_.size();
        auto add = [&](Value name) {
            Value read = value();
            open_.emplace_back(std::move(name), std::move(read));
        };
        for (const Value& name : names) add(name);
        if (dynamic)
            for (Value name = text(); !name.view().empty(); name = text()) add(std::move(name));
        if (open_.size() == start) return {};
        auto first = open_.begin() + static_cast<ptrdiff_t>(start);
        std::vector<Value::Field> all(std::make_move_iterator(first), std::make_move_iterator(open_.end()));
        open_.erase(first, open_.end());
        return all;
    }

    Value object(uint32_t head) {
        const Traits& traits = head & 2 ? newTraits(head) : known(traits_, head >> 2);
        return fields(traits.names, traits.dynamic);
    }

    const Traits& newTraits(uint32_t head) {
        if (head & 4) fail("holds an object that writes itself");
        Traits traits;
        traits.dynamic = head & 8;
        text();  // the class; all are plain objects here
        for (size_t i = count(head >> 3, 1); i > 0; --i) traits.names.push_back(text());
        traits_.push_back(std::move(traits));
        return traits_.back();
    }

    template <class F> Value vector(size_t least, F read) {
        return shared([&](uint32_t head) {
            size_t size = count(head, least);
            byte();                  // whether its length is fixed
            if (least == 1) text();  // the class of its items
            std::vector<Value> items;
            for (size_t i = 0; i < size; ++i) items.push_back(read());
            return Value(std::move(items));
        });
    }

    Value dictionary(uint32_t head) {
        size_t size = count(head, 2);
        byte();  // whether its keys are weak
        std::vector<Value::Field> all;
        for (size_t i = 0; i < size; ++i) {
            Value key = value();
            all.emplace_back(key.s(), value());
        }
        return all;
    }

    std::string_view bytes_;
    const Value noText_ = "";
    std::vector<Value> texts_, objects_;
    std::vector<Value::Field> open_;
    std::deque<Traits> traits_;  // they stay where they are while objects are read by them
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
                u29(static_cast<uint32_t>(value.size()) << 1 | 1);
                text("");
                for (const Value& item : value.items()) this->value(item);
                return;
            case Value::Object:
                put(Object);
                if (std::exchange(knowsObjects_, true)) put(0x01);  // as the first one
                else {
                    put(0x0B);  // a plain object without fixed fields
                    text("");
                }
                for (const auto& field : value.fields()) {
                    text(field.name());
                    this->value(field.value);
                }
                return text("");
        }
    }
    std::string bytes;

private:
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
        if (value == toInt(value) && value >= smallest && value <= largest) {
            put(Integer);
            return u29(static_cast<uint32_t>(toInt(value)) & 0x1FFFFFFF);
        }
        put(Double);
        bytes += bigEndian(std::bit_cast<uint64_t>(value), 8);
    }

    std::unordered_map<std::string, size_t> texts_;
    bool knowsObjects_ = false;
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
