#include "script/ScriptValue.h"

#include "base/number.h"
#include "base/text.h"
#include "script/arguments.h"
#include "script/members.h"

#include <cmath>
#include <unordered_set>

namespace {

const auto* const stackStart = static_cast<const char*>(__builtin_frame_address(0));  // main() begins nearby

std::unordered_set<ScriptObject*>& living() {
    static std::unordered_set<ScriptObject*> all;
    return all;
}

size_t inTexts = 0;  // bytes
size_t roomOf(const ScriptText& text) { return sizeof text + text.letters.capacity(); }

}  // namespace

// To look at all that lives takes a while: it is done when as much was made anew as there is room for.
void countRoom(size_t bytes) {
    constexpr size_t most = 200'000'000;
    static size_t made = 0, allowed = most;
    made += bytes;
    if (made < most) return;
    made = 0;
    size_t held = inTexts;
    for (const ScriptObject* object : living()) held += object->room();
    if (held <= most) allowed = most;
    if (held <= allowed) return;
    allowed = held + most / 4;  // others may go on beside what is still there
    stopRun("scripts hold more than there is room for");
}

ScriptValue counted(ScriptValue given) {
    if (auto* list = dynamic_cast<ScriptList*>(given.object())) countRoom(list->items.size() * sizeof(ScriptValue));
    return given;
}

void countCopied(size_t bytes) {
    if (bytes > copiesLeft) throw ScriptStopped("a script copies without end");
    copiesLeft -= bytes;
}

void checkLength(size_t size) {
    if (size > longestText) throw ScriptStopped("a text grew beyond all measure");
}

ScriptText::ScriptText(std::string given) : letters(std::move(given)) {
    checkLength(letters.size());
    countCopied(letters.size());
    countRoom(roomOf(*this));
    inTexts += roomOf(*this);
}
ScriptText::~ScriptText() { inTexts -= roomOf(*this); }

// A place among so many, counted from the end when it is negative.
std::ptrdiff_t place(size_t count, const ScriptArgs& args, size_t which, size_t otherwise) {
    auto size = static_cast<std::ptrdiff_t>(count);
    if (which >= args.size()) return static_cast<std::ptrdiff_t>(otherwise);
    std::ptrdiff_t at = args[which].whole();
    return std::clamp<std::ptrdiff_t>(at < 0 ? at + size : at, 0, size);
}

bool isTooDeep() {
    constexpr ptrdiff_t most = 4 << 20;  // half of what there is
    return stackStart - static_cast<const char*>(__builtin_frame_address(0)) > most;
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
    bool spelt = digits.starts_with("0x") ? digits.find_first_not_of("0123456789abcdefABCDEF", 2) == digits.npos
                                          : digits.find_first_not_of("0123456789+-.eE") == digits.npos;
    char* end = nullptr;
    double value = std::strtod(digits.c_str(), &end);
    return spelt && !*end ? value : NAN;
}

int32_t ScriptValue::whole() const {
    double value = std::trunc(number());
    if (!std::isfinite(value)) return 0;
    return static_cast<int32_t>(static_cast<uint32_t>(static_cast<int64_t>(std::fmod(value, 4294967296.0))));
}

const std::string* ScriptValue::letters() const {
    auto* text = std::get_if<Text>(&value_);
    return text ? &(*text)->letters : nullptr;
}

void ScriptValue::addTo(std::string& text) const {
    if (auto* known = letters()) text += *known;
    else text += this->text();
}

std::string ScriptValue::text() const {
    if (auto* text = letters()) {
        countCopied(text->size());
        return *text;
    }
    if (auto* flag = std::get_if<bool>(&value_)) return *flag ? "true" : "false";
    if (auto* number = std::get_if<double>(&value_))
        return std::isnan(*number)   ? "NaN"
               : std::isinf(*number) ? (*number > 0 ? "Infinity" : "-Infinity")
                                     : numberText(*number);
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

ScriptObject::ScriptObject() : room_(120) {
    countRoom(room_);
    living().insert(this);
}
ScriptObject::~ScriptObject() { living().erase(this); }

void ScriptObject::takeRoom(size_t bytes) {
    countRoom(bytes);
    room_ += bytes;
}

void ScriptObject::letGo(ScriptArgs& values) {
    static auto& waiting = *new ScriptArgs;  // some are freed when the program has ended already
    static bool isFreeing = false;
    for (ScriptValue& value : values)
        if (value.object()) waiting.push_back(std::move(value));
    values.clear();
    if (std::exchange(isFreeing, true)) return;
    while (!waiting.empty()) {
        ScriptValue last = std::move(waiting.back());
        waiting.pop_back();
    }
    isFreeing = false;
}

void ScriptObject::releaseAll() {
    std::vector<std::weak_ptr<ScriptObject>> all;
    for (ScriptObject* object : living()) all.push_back(object->weak_from_this());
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
    constexpr size_t perName = 160;
    if (ScriptValue* known = find(name)) {
        *known = value;
        return;
    }
    takeRoom(perName + 2 * name.size());
    places_[name] = members_.size();
    names_.push_back(name);
    members_.push_back(value);
}
