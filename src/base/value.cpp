#include "base/value.h"

#include "base/number.h"

#include <algorithm>
#include <charconv>
#include <functional>

struct Value::Shared {
    std::atomic<uint32_t> uses{1};
};

struct Value::TextData : Shared {
    explicit TextData(std::string text) : text(std::move(text)) {}
    std::string text;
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
    void index();
    void enter(uint32_t at);

    std::vector<Field> fields;
    // Places of the fields by the hash of their names, 0 for none. Small objects go without: looking is as quick.
    std::vector<uint32_t> slots;
};

namespace {

constexpr size_t smallObject = 12;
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

Value::Value(std::string_view text) : kind_(Text), shared_(new TextData(std::string(text))) {}
Value::Value(std::vector<Value> items) : kind_(List), shared_(new ListData(std::move(items))) {}
Value::Value(std::vector<Field> fields) : kind_(Object), shared_(new ObjectData(std::move(fields))) {}

Value Value::bytes(std::string data) {
    Value value;
    value.kind_ = Bytes;
    value.shared_ = new TextData(std::move(data));
    return value;
}

Value Value::object(std::initializer_list<Field> fields) { return std::vector<Field>(fields); }

Value::Value(const Value& other) noexcept : kind_(other.kind_), number_(other.number_) {
    if (kind_ < Text) return;
    shared_ = other.shared_;
    shared_->uses.fetch_add(1, std::memory_order_relaxed);
}

Value& Value::operator=(Value other) noexcept {
    std::swap(kind_, other.kind_);
    std::swap(shared_, other.shared_);
    return *this;
}

void Value::release() {
    if (shared_->uses.fetch_sub(1, std::memory_order_acq_rel) != 1) return;
    if (kind_ == List) delete static_cast<ListData*>(shared_);
    else if (kind_ == Object) delete static_cast<ObjectData*>(shared_);
    else delete static_cast<TextData*>(shared_);
}

bool Value::truthy() const {
    if (kind_ == Bool || kind_ == Number) return number_ != 0;
    return kind_ == Text ? !view().empty() : kind_ != Null;
}

int32_t Value::i(int32_t otherwise) const { return toInt(d(otherwise)); }

double Value::d(double otherwise) const {
    if (kind_ == Bool || kind_ == Number) return number_;
    return kind_ == Text ? toNumber(view(), otherwise) : otherwise;
}

bool Value::b(bool otherwise) const {
    if (kind_ == Null) return otherwise;
    return kind_ == Text ? toFlag(view()) : truthy();
}

std::string Value::s() const {
    if (kind_ == Number) return numberText(number_);
    if (kind_ == Bool) return number_ != 0 ? "true" : "false";
    return std::string(view());
}

std::string_view Value::view() const {
    return kind_ == Text || kind_ == Bytes ? std::string_view(static_cast<TextData*>(shared_)->text)
                                           : std::string_view();
}

const Value& Value::operator[](std::string_view key) const {
    if (kind_ != Object) return nothing;
    const Field* field = static_cast<ObjectData*>(shared_)->find(key);
    return field ? field->value : nothing;
}

const Value& Value::operator[](int64_t index) const {
    if (kind_ == Object) {
        char text[24];
        return (*this)[std::string_view(text, std::to_chars(text, text + sizeof text, index).ptr)];
    }
    auto all = items();
    return index >= 0 && static_cast<size_t>(index) < all.size() ? all[static_cast<size_t>(index)] : nothing;
}

std::span<const Value> Value::items() const {
    if (kind_ != List) return {};
    return static_cast<ListData*>(shared_)->items;
}

std::span<const Value::Field> Value::fields() const {
    if (kind_ != Object) return {};
    return static_cast<ObjectData*>(shared_)->fields;
}

template <class Data> Data& Value::own(Kind kind) {
    if (kind_ != kind) *this = kind == List ? list() : object();
    if (shared_->uses.load(std::memory_order_acquire) != 1) {
        Data* copy = new Data(*static_cast<Data*>(shared_));
        release();
        shared_ = copy;
    }
    return *static_cast<Data*>(shared_);
}

void Value::set(std::string_view key, Value value) {
    auto& object = own<ObjectData>(Object);
    if (Field* field = object.find(key)) field->value = std::move(value);
    else object.add(key, std::move(value));
}

void Value::erase(std::string_view key) {
    if (kind_ != Object) return;
    auto& object = own<ObjectData>(Object);
    std::erase_if(object.fields, [&](const Field& field) { return field.name() == key; });
    object.index();
}

void Value::push(Value value) { own<ListData>(List).items.push_back(std::move(value)); }

bool Value::operator==(const Value& other) const {
    if (kind_ != other.kind_) return false;
    if (kind_ < Text) return kind_ == Null || number_ == other.number_;
    if (shared_ == other.shared_) return true;
    return view() == other.view() && std::ranges::equal(items(), other.items()) &&
           std::ranges::equal(fields(), other.fields());
}
