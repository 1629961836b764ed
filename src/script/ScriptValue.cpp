#include "script/ScriptValue.h"

#include "base/number.h"
#include "base/text.h"
#include "script/arguments.h"
#include "script/members.h"

#include <cmath>
#include <unordered_set>

namespace {

// The stack's address while the global variables are initialised. main() begins at nearly the same address.
const auto* const stackStart = static_cast<const char*>(__builtin_frame_address(0));

std::unordered_set<ScriptObject*>& livingObjects() {
    static std::unordered_set<ScriptObject*> all;
    return all;
}

size_t textBytes = 0;  // the memory of all living ScriptTexts
size_t memoryOf(const ScriptText& text) { return sizeof text + text.letters.capacity(); }

}  // namespace

// Adding up the memory of all living objects takes a while. So it is only done after scripts have allocated as many
// bytes as they may use in total. Most of these may have been freed again by then.
void countMemory(size_t bytes) {
    constexpr size_t maxMemory = 200'000'000;
    static size_t allocatedSinceCheck = 0, limit = maxMemory;
    allocatedSinceCheck += bytes;
    if (allocatedSinceCheck < maxMemory) return;
    allocatedSinceCheck = 0;
    size_t used = textBytes;
    for (const ScriptObject* object : livingObjects()) used += object->memory();
    if (used <= maxMemory) limit = maxMemory;
    if (used <= limit) return;
    limit = used + maxMemory / 4;  // so that other scripts can still run, even if the used memory isn't freed
    stopScript("scripts hold more than there is room for");
}

ScriptValue countedList(ScriptValue result) {
    if (auto* list = dynamic_cast<ScriptList*>(result.object())) countMemory(list->items.size() * sizeof(ScriptValue));
    return result;
}

void countCopied(size_t bytes) {
    if (bytes > copyBytesLeft) throw ScriptStopped("a script copies without end");
    copyBytesLeft -= bytes;
}

void checkLength(size_t size) {
    if (size > maxTextSize) throw ScriptStopped("a text grew beyond all measure");
}

ScriptText::ScriptText(std::string given) : letters(std::move(given)) {
    checkLength(letters.size());
    countCopied(letters.size());
    countMemory(memoryOf(*this));
    textBytes += memoryOf(*this);
}
ScriptText::~ScriptText() { textBytes -= memoryOf(*this); }

std::ptrdiff_t indexArgument(size_t count, const ScriptArgs& args, size_t which, size_t otherwise) {
    auto size = static_cast<std::ptrdiff_t>(count);
    if (which >= args.size()) return static_cast<std::ptrdiff_t>(otherwise);
    std::ptrdiff_t index = args[which].whole();
    return std::clamp<std::ptrdiff_t>(index < 0 ? index + size : index, 0, size);
}

bool isTooDeep() {
    constexpr ptrdiff_t maxStackBytes = 4 << 20;  // half of the stack
    return stackStart - static_cast<const char*>(__builtin_frame_address(0)) > maxStackBytes;
}

ScriptValue::ScriptValue(std::shared_ptr<ScriptObject> object) {
    if (object) value_ = std::move(object);
    else value_ = nullptr;
}

ScriptObject* ScriptValue::object() const {
    auto* object = std::get_if<std::shared_ptr<ScriptObject>>(&value_);
    return object ? object->get() : nullptr;
}

bool ScriptValue::truthy() const {
    if (auto* flag = std::get_if<bool>(&value_)) return *flag;
    if (auto* number = std::get_if<double>(&value_)) return *number != 0 && !std::isnan(*number);
    if (auto* text = letters()) return !text->empty();
    return object() != nullptr;
}

double ScriptValue::number() const {
    if (auto* number = std::get_if<double>(&value_)) return *number;
    if (auto* flag = std::get_if<bool>(&value_)) return *flag;
    if (isUndefined()) return NAN;
    if (isNothing()) return 0;
    std::string digits(trim(text()));
    if (digits.empty()) return 0;
    // strtod would also accept texts such as "inf" or "0x1p3", which aren't numbers for scripts.
    bool isHex = digits.starts_with("0x");
    std::string_view allowed = isHex ? "0123456789abcdefABCDEF" : "0123456789+-.eE";
    bool hasOnlyAllowed = digits.find_first_not_of(allowed, isHex ? 2 : 0) == digits.npos;
    char* end = nullptr;
    double value = std::strtod(digits.c_str(), &end);
    bool isReadToEnd = *end == '\0';
    return hasOnlyAllowed && isReadToEnd ? value : NAN;
}

// Larger numbers keep their lowest 32 bits.
int32_t ScriptValue::whole() const {
    constexpr double twoToThe32 = 4294967296.0;
    double value = std::trunc(number());
    if (!std::isfinite(value)) return 0;
    return static_cast<int32_t>(static_cast<uint32_t>(static_cast<int64_t>(std::fmod(value, twoToThe32))));
}

const std::string* ScriptValue::letters() const {
    auto* text = std::get_if<Text>(&value_);
    return text ? &(*text)->letters : nullptr;
}

void ScriptValue::addTo(std::string& text) const {
    if (auto* known = letters()) text += *known;
    else text += this->text();
}

static std::string textOf(double number) {
    if (std::isnan(number)) return "NaN";
    if (std::isinf(number)) return number > 0 ? "Infinity" : "-Infinity";
    return numberText(number);
}

std::string ScriptValue::text() const {
    if (auto* text = letters()) {
        countCopied(text->size());
        return *text;
    }
    if (auto* flag = std::get_if<bool>(&value_)) return *flag ? "true" : "false";
    if (auto* number = std::get_if<double>(&value_)) return textOf(*number);
    if (ScriptObject* object = this->object()) return object->text();
    return isUndefined() ? "undefined" : "null";
}

const char* ScriptValue::kind() const {
    if (isUndefined()) return "undefined";
    if (isFlag()) return "boolean";
    if (isNumber()) return "number";
    if (isText()) return "string";
    return object() && object()->isFunction() ? "function" : "object";
}

ScriptValue ScriptValue::get(const std::string& name) const {
    ScriptValue member;
    if (ScriptObject* object = this->object()) member = object->get(name);
    else if (isText()) member = textMember(*this, name);
    else if (isNumber()) member = numberMember(std::get<double>(value_), name);
    if (isNothing() || !member.isUndefined()) return member;
    // Every value has the function toString(), and every object has hasOwnProperty(), even if it doesn't define them
    // itself.
    if (name == "toString")
        return scriptFunction([text = isText() ? *this : text()](const ScriptValue&, ScriptArgs&) { return text; });
    if (name == "hasOwnProperty" && object())
        return scriptFunction(
            [self = object()->shared_from_this()](const ScriptValue&, ScriptArgs& args) -> ScriptValue {
                return self->has(argument(args, 0).text());
            });
    return member;
}

bool ScriptValue::looselyEquals(const ScriptValue& other) const {
    if (isNothing() || other.isNothing()) return isNothing() && other.isNothing();
    if (object() && other.object()) return object() == other.object();
    if (isText() && other.isText()) return *letters() == *other.letters();
    if (object() || other.object()) return text() == other.text();
    return number() == other.number();
}

constexpr size_t objectBytes = 120;  // what an object without members needs
ScriptObject::ScriptObject() : memory_(objectBytes) {
    countMemory(memory_);
    livingObjects().insert(this);
}
ScriptObject::~ScriptObject() { livingObjects().erase(this); }

void ScriptObject::addMemory(size_t bytes) {
    countMemory(bytes);
    memory_ += bytes;
}

// Freeing an object can call this function again for the object's own values. The inner call only adds these values to
// `waiting`, and the loop of the outermost call frees them. `waiting` is never deleted, because static objects free
// their values after the end of main().
void ScriptObject::freeValues(ScriptArgs& values) {
    static auto& waiting = *new ScriptArgs;
    static bool isFreeing = false;
    for (ScriptValue& value : values)
        if (value.object()) waiting.push_back(std::move(value));
    values.clear();
    if (isFreeing) return;
    isFreeing = true;
    while (!waiting.empty()) {
        ScriptValue last = std::move(waiting.back());
        waiting.pop_back();
    }
    isFreeing = false;
}

void ScriptObject::releaseAll() {
    std::vector<std::weak_ptr<ScriptObject>> all;
    for (ScriptObject* object : livingObjects()) all.push_back(object->weak_from_this());
    for (const auto& object : all)
        if (auto held = object.lock()) held->release();
}

void ScriptObject::set(const std::string& name, const ScriptValue&) { throw ScriptError(text() + " takes no " + name); }
ScriptValue ScriptObject::call(const ScriptValue&, ScriptArgs&) { throw ScriptError(text() + " is no function"); }
ScriptValue ScriptObject::construct(ScriptArgs&) { throw ScriptError(text() + " is no class"); }

ScriptValue* ScriptMap::find(const std::string& name) {
    auto place = places_.find(name);
    return place == places_.end() ? nullptr : &members_[place->second];
}

ScriptValue ScriptMap::get(const std::string& name) {
    ScriptValue* value = find(name);
    return value ? *value : ScriptValue();
}

void ScriptMap::set(const std::string& name, const ScriptValue& value) {
    constexpr size_t bytesPerMember = 160;
    if (ScriptValue* known = find(name)) {
        *known = value;
        return;
    }
    addMemory(bytesPerMember + 2 * name.size());  // the name is stored twice
    places_[name] = members_.size();
    names_.push_back(name);
    members_.push_back(value);
}
