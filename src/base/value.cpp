#include "base/value.h"

#include "base/missing.h"
#include "base/number.h"

#include <algorithm>
#include <charconv>
#include <functional>

// The base of all data that several values share. `uses` is the number of these values.
struct Value::Shared {
    std::atomic<uint32_t> uses{1};
};

// A long text or binary data. The characters follow directly behind the struct, in the same memory block.
struct Value::TextData : Shared {
    static TextData* make(std::string_view text) {
        auto* made = new (::operator new(sizeof(TextData) + text.size())) TextData;
        made->size = text.size();
        std::ranges::copy(text, made->characters());
        return made;
    }
    char* characters() { return reinterpret_cast<char*>(this + 1); }

    size_t size = 0;
};

struct Value::ListData : Shared {
    ListData() = default;
    explicit ListData(std::vector<Value> items) : items(std::move(items)) {}
    ListData(const ListData& other) : Shared(), items(other.items) {}
    std::vector<Value> items;
};

struct Value::ObjectData : Shared {
    ObjectData() = default;
    explicit ObjectData(std::vector<Field> fields) : fields(std::move(fields)) { index(); }
    ObjectData(const ObjectData& other) : Shared(), fields(other.fields), slots(other.slots) {}

    Field* find(std::string_view key);
    void add(Value key, Value value);
    void index();             // fills `slots`
    void enter(uint32_t at);  // enters the field with this index into `slots`

    std::vector<Field> fields;
    // A hash table from names to fields. An entry is the index of a field plus 1, or 0 if it is free. It is empty for
    // small objects, in which a search through `fields` is as fast.
    std::vector<uint32_t> slots;
};

namespace {

constexpr size_t smallObject = 12;  // objects with up to so many fields have no hash table
const Value nothing;

}  // namespace

Value::Field* Value::ObjectData::find(std::string_view key) {
    if (slots.empty()) {
        auto at = std::ranges::find(fields, key, &Field::name);
        return at == fields.end() ? nullptr : &*at;
    }
    for (size_t slot = std::hash<std::string_view>()(key);; ++slot) {
        uint32_t place = slots[slot & (slots.size() - 1)];
        if (!place) return nullptr;
        if (fields[place - 1].name() == key) return &fields[place - 1];
    }
}

void Value::ObjectData::enter(uint32_t at) {
    size_t slot = std::hash<std::string_view>()(fields[at].name());
    while (slots[slot & (slots.size() - 1)]) ++slot;
    slots[slot & (slots.size() - 1)] = at + 1;
}

void Value::ObjectData::index() {
    slots.clear();
    if (fields.size() <= smallObject) return;
    size_t size = 32;
    while (size < fields.size() * 2) size *= 2;
    slots.resize(size);
    for (uint32_t at = 0; at < fields.size(); ++at) enter(at);
}

void Value::ObjectData::add(Value key, Value value) {
    fields.emplace_back(std::move(key), std::move(value));
    if (fields.size() * 2 > slots.size()) index();
    else enter(static_cast<uint32_t>(fields.size() - 1));
}

Value::Value(std::string_view text) {
    if (text.size() > sizeof held_.bytes) {
        *this = Value(Text, TextData::make(text));
    } else {
        held_.kind = Text;
        held_.size = static_cast<uint8_t>(text.size());
        std::ranges::copy(text, held_.bytes);
    }
}
Value::Value(std::vector<Value> items) : Value(List, new ListData(std::move(items))) {}
Value::Value(std::vector<Field> fields) : Value(Object, new ObjectData(std::move(fields))) {}

Value Value::bytes(std::string_view data) { return {Bytes, TextData::make(data)}; }
Value Value::object(std::initializer_list<Field> fields) { return std::vector<Field>(fields); }

void Value::share() const { data<Shared>().uses.fetch_add(1, std::memory_order_relaxed); }

void Value::release() {
    auto& uses = data<Shared>().uses;
    bool isLast = uses.load(std::memory_order_acquire) == 1;  // checked first, because fetch_sub is slower
    if (!isLast) isLast = uses.fetch_sub(1, std::memory_order_acq_rel) == 1;
    if (!isLast) return;
    if (kind() == List) delete &data<ListData>();
    else if (kind() == Object) delete &data<ObjectData>();
    else ::operator delete(&data<TextData>());
}

bool Value::truthy() const {
    if (kind() == Bool || kind() == Number) return number() != 0;
    return kind() == Text ? !view().empty() : kind() != Null;
}

int32_t Value::i(int32_t otherwise) const { return toInt(d(otherwise)); }

double Value::d(double otherwise) const {
    if (kind() == Bool || kind() == Number) return number();
    // Some tables contain a list with one number where others contain the number itself.
    if (kind() == List && size() == 1) return items()[0].d(otherwise);
    return kind() == Text ? toNumber(view(), otherwise) : otherwise;
}

bool Value::b(bool otherwise) const {
    if (kind() == Null) return otherwise;
    return kind() == Text ? toFlag(view()) : truthy();
}

std::string Value::s() const {
    if (kind() == Number) return numberText(number());
    if (kind() == Bool) return number() != 0 ? "true" : "false";
    return std::string(view());
}

std::string_view Value::sharedText() const {
    if (kind() != Text && kind() != Bytes) return {};
    auto& text = data<TextData>();
    return {text.characters(), text.size};
}

const Value& Value::operator[](std::string_view key) const {
    if (kind() != Object) return nothing;
    if (const Field* field = data<ObjectData>().find(key)) return field->value;
#ifndef NDEBUG
    if (tellMissing) tellMissing(*this, key);
#endif
    return nothing;
}

const Value& Value::operator[](int64_t index) const {
    if (kind() == Object) {
        char text[24];
        return (*this)[std::string_view(text, std::to_chars(text, text + sizeof text, index).ptr)];
    }
    auto all = items();
    return index >= 0 && static_cast<size_t>(index) < all.size() ? all[static_cast<size_t>(index)] : nothing;
}

std::span<const Value> Value::items() const {
    if (kind() != List) return {};
    return data<ListData>().items;
}

std::span<const Value::Field> Value::fields() const {
    if (kind() != Object) return {};
    return data<ObjectData>().fields;
}

template <class Data> Data& Value::own(Kind kind) {
    if (this->kind() != kind) *this = kind == List ? list() : object();
    if (data<Data>().uses.load(std::memory_order_acquire) != 1) *this = Value(kind, new Data(data<Data>()));
    return data<Data>();
}

void Value::set(std::string_view key, Value value) {
    auto& object = own<ObjectData>(Object);
    if (Field* field = object.find(key)) field->value = std::move(value);
    else object.add(key, std::move(value));
}

void Value::erase(std::string_view key) {
    if (kind() != Object) return;
    auto& object = own<ObjectData>(Object);
    std::erase_if(object.fields, [&](const Field& field) { return field.name() == key; });
    object.index();
}

void Value::push(Value value) { own<ListData>(List).items.push_back(std::move(value)); }

bool Value::operator==(const Value& other) const {
    if (kind() != other.kind()) return false;
    if (kind() == Null) return true;
    if (kind() == Bool || kind() == Number) return number() == other.number();
    bool isSameData = isShared() && other.isShared() && &data<Shared>() == &other.data<Shared>();
    if (isSameData) return true;
    return view() == other.view() && std::ranges::equal(items(), other.items()) &&
           std::ranges::equal(fields(), other.fields());
}
