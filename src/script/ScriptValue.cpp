#include "script/ScriptValue.h"

#include "base/lists.h"
#include "base/number.h"
#include "base/text.h"
#include "base/value.h"
#include "script/RegExp.h"
#include "script/SharedTable.h"
#include "script/SortOptions.h"

#include <charconv>
#include <cmath>
#include <list>
#include <unordered_set>

namespace {

constexpr size_t longestText = 16u << 20, mostText = 512u << 20;
const auto* const stackStart = static_cast<const char*>(__builtin_frame_address(0));  // main() begins nearby

void countText(size_t size) {
    if (size > longestText || (ScriptText::made += size) > mostText)
        throw ScriptStopped("a text grew beyond all measure");
}

std::unordered_set<ScriptObject*>& living() {
    static std::unordered_set<ScriptObject*> all;
    return all;
}

std::optional<size_t> position(const std::string& name) {
    bool whole = !name.empty() && name.size() < 10 && name.find_first_not_of("0123456789") == name.npos;
    return whole ? std::optional<size_t>(std::stoul(name)) : std::nullopt;
}

const ScriptValue& argument(const ScriptArgs& args, size_t i) {
    static const ScriptValue nothing;
    return i < args.size() ? args[i] : nothing;
}

RegExp& pattern(const ScriptArgs& args) {
    if (auto* given = dynamic_cast<RegExp*>(argument(args, 0).object())) return *given;
    throw ScriptError("a regular expression is needed here");
}

// A place among so many, counted from the end when it is negative.
std::ptrdiff_t place(size_t count, const ScriptArgs& args, size_t which, size_t otherwise) {
    auto size = static_cast<std::ptrdiff_t>(count);
    if (which >= args.size()) return static_cast<std::ptrdiff_t>(otherwise);
    std::ptrdiff_t at = args[which].whole();
    return std::clamp<std::ptrdiff_t>(at < 0 ? at + size : at, 0, size);
}

std::string joined(std::u32string_view characters) {
    std::string text;
    for (char32_t c : characters) appendCharacter(text, c);
    return text;
}

ScriptValue textMember(const std::string& text, const std::string& name) {
    using Function = ScriptValue (*)(const std::string&, ScriptArgs&);
    static const std::map<std::string, Function> functions = {
        {"charAt",
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             std::u32string all = characters(text);
             auto at = static_cast<size_t>(argument(args, 0).whole());
             return at < all.size() ? joined({&all[at], 1}) : "";
         }},
        {"indexOf",
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             auto from = static_cast<size_t>(std::max(0, argument(args, 1).whole()));
             size_t at = characters(text).find(characters(argument(args, 0).text()), from);
             return at == text.npos ? -1 : static_cast<int>(at);
         }},
        {"lastIndexOf",
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             size_t from = args.size() > 1 ? static_cast<size_t>(std::max(0, args[1].whole())) : text.npos;
             size_t at = characters(text).rfind(characters(argument(args, 0).text()), from);
             return at == text.npos ? -1 : static_cast<int>(at);
         }},
        {"substring",  // between two places
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             std::u32string all = characters(text);
             auto place = [&](size_t which) { return std::clamp<int>(args[which].whole(), 0, std::ssize(all)); };
             int from = args.empty() ? 0 : place(0), to = args.size() > 1 ? place(1) : static_cast<int>(all.size());
             return joined(std::u32string_view(all).substr(std::min(from, to), std::abs(to - from)));
         }},
        {"slice",
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             std::u32string all = characters(text);
             std::ptrdiff_t from = place(all.size(), args, 0, 0), to = place(all.size(), args, 1, all.size());
             return joined(std::u32string_view(all).substr(from, std::max<std::ptrdiff_t>(to - from, 0)));
         }},
        {"concat",
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             std::string all = text;
             for (const ScriptValue& more : args) all += more.text();
             countText(all.size());
             return all;
         }},
        {"substr",
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             std::u32string all = characters(text);
             auto from = std::min(all.size(), static_cast<size_t>(std::max(0, argument(args, 0).whole())));
             size_t count = args.size() > 1 ? static_cast<size_t>(std::max(0, args[1].whole())) : all.size();
             return joined(std::u32string_view(all).substr(from, count));
         }},
        {"split",
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             auto list = std::make_shared<ScriptList>();
             std::string between = argument(args, 0).text();
             if (args.empty()) list->items.emplace_back(text);
             else if (between.empty())  // each character
                 for (char32_t c : characters(text)) list->items.emplace_back(joined({&c, 1}));
             else
                 for (size_t from = 0, to = 0; to != text.npos; from = to + between.size())
                     to = text.find(between, from), list->items.emplace_back(text.substr(from, to - from));
             if (args.size() > 1)
                 list->items.resize(std::min<size_t>(list->items.size(), std::max(0, args[1].whole())));
             return ScriptValue(std::move(list));
         }},
        {"charCodeAt",
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             std::u32string all = characters(text);
             auto at = static_cast<size_t>(argument(args, 0).whole());
             return at < all.size() ? static_cast<double>(all[at]) : NAN;
         }},
        {"match",
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             auto found = std::make_shared<ScriptList>();
             RegExp& wanted = pattern(args);
             wanted.pattern.replace(
                 text, [&](std::string_view part) { return found->items.emplace_back(std::string(part)), ""; },
                 wanted.global);
             return found->items.empty() ? ScriptValue(nullptr) : ScriptValue(std::move(found));
         }},
        {"search",
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             auto place = pattern(args).pattern.find(text, 0);
             return place.to == Pattern::nowhere ? -1 : static_cast<int>(characters(text.substr(0, place.from)).size());
         }},
        {"replace",  // of a text the first one
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             if (auto* wanted = dynamic_cast<RegExp*>(argument(args, 0).object()))
                 return wanted->pattern.replace(
                     text, [&](std::string_view) { return argument(args, 1).text(); }, wanted->global);
             std::string from = argument(args, 0).text();
             size_t at = text.find(from);
             return at == text.npos ? text : std::string(text).replace(at, from.size(), argument(args, 1).text());
         }},
        {"toLowerCase", [](const std::string& text, ScriptArgs&) -> ScriptValue { return toLower(text); }},
        {"toUpperCase",
         [](const std::string& text, ScriptArgs&) -> ScriptValue {
             std::string upper = text;
             for (char& c : upper)
                 if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
             return upper;
         }},
    };
    if (name == "length") return static_cast<double>(unitLength(text));
    auto known = functions.find(name);
    if (known == functions.end()) return {};
    return scriptFunction([text, f = known->second](const ScriptValue&, ScriptArgs& args) { return f(text, args); });
}

// Scripts know ids and large amounts as Int64, which has members.
ScriptValue numberMember(double number, const std::string& name) {
    using Function = ScriptValue (*)(double number, ScriptArgs& args);
    static const std::map<std::string_view, Function> functions = {
        {"toNumber", [](double number, ScriptArgs&) -> ScriptValue { return number; }},
        {"clone", [](double number, ScriptArgs&) -> ScriptValue { return number; }},
        {"isZero", [](double number, ScriptArgs&) -> ScriptValue { return number == 0; }},
        {"toFixed",
         [](double number, ScriptArgs& args) -> ScriptValue {
             char digits[400];
             std::snprintf(digits, sizeof digits, "%.*f", std::clamp(argument(args, 0).whole(), 0, 20), number);
             return digits;
         }},
        {"toString",  // to another base, in whole numbers
         [](double number, ScriptArgs& args) -> ScriptValue {
             int base = args.empty() ? 10 : args[0].whole();
             char digits[70];
             if (base == 10 || base < 2 || base > 36 || !(std::abs(number) < 9e18)) return ScriptValue(number).text();
             return std::string(digits,
                                std::to_chars(digits, std::end(digits), static_cast<int64_t>(number), base).ptr);
         }},
        {"equal",
         [](double number, ScriptArgs& args) -> ScriptValue {
             return !args.empty() && !args[0].isNothing() && args[0].number() == number;
         }},
    };
    constexpr double word = 4294967296.0;
    if (name == "high") return std::floor(number / word);
    if (name == "low") return number - std::floor(number / word) * word;
    auto known = functions.find(name);
    if (known == functions.end()) return {};
    return scriptFunction(
        [number, f = known->second](const ScriptValue&, ScriptArgs& args) { return f(number, args); });
}

}  // namespace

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
    if (auto* text = std::get_if<std::string>(&value_)) return !text->empty();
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

std::string ScriptValue::text() const {
    if (auto* text = std::get_if<std::string>(&value_)) return *text;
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
    else if (isText()) member = textMember(std::get<std::string>(value_), name);
    else if (isNumber()) member = numberMember(std::get<double>(value_), name);
    if (isNothing() || !member.isUndefined()) return member;
    if (name == "toString")
        return scriptFunction([text = text()](const ScriptValue&, ScriptArgs&) -> ScriptValue { return text; });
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
    if (isText() && other.isText()) return text() == other.text();
    if (object() || other.object()) return text() == other.text();
    return number() == other.number();
}

namespace {

ScriptValue takeOut(ScriptList& list, std::ptrdiff_t from, std::ptrdiff_t to) {
    auto begin = list.items.begin() + from, end = list.items.begin() + std::max(from, to);
    auto taken = std::make_shared<ScriptList>(ScriptArgs(begin, end));
    list.items.erase(begin, end);
    return ScriptValue(std::move(taken));
}

// Calls the function that is given with each item, its place and the list, as long as `goesOn` with what it answers.
template <class F> void ask(ScriptList& list, const ScriptArgs& args, F goesOn) {
    ScriptObject* function = argument(args, 0).object();
    if (!function) throw ScriptError("a function is needed here");
    ScriptArgs items = list.items;  // it may change the list
    for (size_t i = 0; i < items.size(); ++i) {
        ScriptArgs given{items[i], static_cast<double>(i), ScriptValue(list.shared_from_this())};
        if (!goesOn(items[i], function->call({}, given))) return;
    }
}

// Below 0 when the first one belongs before the second.
double order(const ScriptValue& one, const ScriptValue& other, int32_t options) {
    auto asText = [&](const ScriptValue& value) {
        return options & CaseInsensitive ? toLower(value.text()) : value.text();
    };
    double order = options & Numeric ? one.number() - other.number() : asText(one).compare(asText(other));
    return options & Descending ? -order : order;
}

template <class F> ScriptValue sort(ScriptList& list, F order) {
    std::list<ScriptValue> sorted(list.items.begin(), list.items.end());  // takes any order without harm
    sorted.sort([&](const ScriptValue& one, const ScriptValue& other) { return order(one, other) < 0; });
    list.items.assign(sorted.begin(), sorted.end());
    return ScriptValue(list.shared_from_this());
}

using ListFunction = ScriptValue (*)(ScriptList&, ScriptArgs&);
const std::map<std::string, ListFunction> listFunctions = {
    {"push",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue {
         list.items.insert(list.items.end(), args.begin(), args.end());
         return static_cast<double>(list.items.size());
     }},
    {"unshift",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue {
         list.items.insert(list.items.begin(), args.begin(), args.end());
         return static_cast<double>(list.items.size());
     }},
    {"pop",
     [](ScriptList& list, ScriptArgs&) {
         auto size = static_cast<std::ptrdiff_t>(list.items.size());
         return size ? takeOut(list, size - 1, size).get("0") : ScriptValue();
     }},
    {"shift",
     [](ScriptList& list, ScriptArgs&) { return list.items.empty() ? ScriptValue() : takeOut(list, 0, 1).get("0"); }},
    {"splice",
     [](ScriptList& list, ScriptArgs& args) {
         std::ptrdiff_t from = place(list.items.size(), args, 0, 0), left = std::ssize(list.items) - from;
         std::ptrdiff_t count = args.size() > 1 ? std::clamp<std::ptrdiff_t>(args[1].whole(), 0, left) : left;
         ScriptValue taken = takeOut(list, from, from + count);
         if (args.size() > 2) list.items.insert(list.items.begin() + from, args.begin() + 2, args.end());
         return taken;
     }},
    {"slice",
     [](ScriptList& list, ScriptArgs& args) {
         ScriptList copy(list.items);
         return takeOut(copy, place(list.items.size(), args, 0, 0),
                        place(list.items.size(), args, 1, list.items.size()));
     }},
    {"indexOf",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue {
         for (auto i = static_cast<size_t>(place(list.items.size(), args, 1, 0)); i < list.items.size(); ++i)
             if (list.items[i].looselyEquals(argument(args, 0))) return static_cast<double>(i);
         return -1;
     }},
    {"lastIndexOf",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue {
         for (size_t i = list.items.size(); i-- > 0;)
             if (list.items[i].looselyEquals(argument(args, 0))) return static_cast<double>(i);
         return -1;
     }},
    {"forEach",
     [](ScriptList& list, ScriptArgs& args) {
         ask(list, args, [](const ScriptValue&, const ScriptValue&) { return true; });
         return ScriptValue();
     }},
    {"map",
     [](ScriptList& list, ScriptArgs& args) {
         auto made = std::make_shared<ScriptList>();
         ask(list, args, [&](const ScriptValue&, const ScriptValue& answer) {
             made->items.push_back(answer);
             return true;
         });
         return ScriptValue(std::move(made));
     }},
    {"filter",
     [](ScriptList& list, ScriptArgs& args) {
         auto kept = std::make_shared<ScriptList>();
         ask(list, args, [&](const ScriptValue& item, const ScriptValue& answer) {
             if (answer.truthy()) kept->items.push_back(item);
             return true;
         });
         return ScriptValue(std::move(kept));
     }},
    {"some",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue {
         bool isThere = false;
         ask(list, args, [&](const ScriptValue&, const ScriptValue& answer) { return !(isThere = answer.truthy()); });
         return isThere;
     }},
    {"every",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue {
         bool isSo = true;
         ask(list, args, [&](const ScriptValue&, const ScriptValue& answer) { return isSo = answer.truthy(); });
         return isSo;
     }},
    {"reverse",
     [](ScriptList& list, ScriptArgs&) {
         std::ranges::reverse(list.items);
         return ScriptValue(list.shared_from_this());
     }},
    {"concat",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue {
         auto all = std::make_shared<ScriptList>(list.items);
         for (const ScriptValue& more : args) {
             auto* others = dynamic_cast<ScriptList*>(more.object());
             if (others) all->items.insert(all->items.end(), others->items.begin(), others->items.end());
             else all->items.push_back(more);
         }
         return ScriptValue(std::move(all));
     }},
    {"sort",  // as texts, as the options say, or as a function does
     [](ScriptList& list, ScriptArgs& args) {
         ScriptObject* function = argument(args, 0).object();
         int32_t options = argument(args, function ? 1 : 0).whole();
         return sort(list, [&](const ScriptValue& one, const ScriptValue& other) {
             if (!function) return order(one, other, options);
             ScriptArgs both{one, other};
             return order(function->call({}, both), 0, options | Numeric);
         });
     }},
    {"sortOn",  // by a field, or by several of which each may have options of its own
     [](ScriptList& list, ScriptArgs& args) {
         auto all = [&](size_t which) {
             auto* several = dynamic_cast<ScriptList*>(argument(args, which).object());
             return several ? several->items : ScriptArgs{argument(args, which)};
         };
         ScriptArgs fields = all(0), options = all(1);
         return sort(list, [&](const ScriptValue& one, const ScriptValue& other) {
             double first = 0;
             for (size_t i = 0; i < fields.size() && first == 0; ++i)
                 first = order(one.get(fields[i].text()), other.get(fields[i].text()),
                               argument(options, options.size() > 1 ? i : 0).whole());
             return first;
         });
     }},
    {"join",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue { return list.join(args.empty() ? "," : args[0].text()); }},
};

}  // namespace

ScriptObject::ScriptObject() { living().insert(this); }
ScriptObject::~ScriptObject() { living().erase(this); }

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

ScriptValue ScriptList::get(const std::string& name) {
    if (auto at = position(name)) return *at < items.size() ? items[*at] : ScriptValue();
    if (name == "length") return static_cast<double>(items.size());
    auto known = listFunctions.find(name);
    if (known == listFunctions.end()) return {};
    return scriptFunction([self = std::static_pointer_cast<ScriptList>(shared_from_this()), f = known->second](
                              const ScriptValue&, ScriptArgs& args) { return f(*self, args); });
}

void ScriptList::set(const std::string& name, const ScriptValue& value) {
    bool isLength = name == "length";
    auto at = isLength ? static_cast<size_t>(std::max(value.whole(), 0)) : position(name);
    if (!at || *at > items.size() + 10000) throw ScriptError("a list has no place " + name);
    if (isLength) return items.resize(*at);
    if (*at >= items.size()) items.resize(*at + 1);
    items[*at] = value;
}

bool ScriptList::has(const std::string& name) {
    auto at = position(name);
    return at ? *at < items.size() : name == "length";
}

std::vector<std::string> ScriptList::keys() {
    std::vector<std::string> names;
    for (size_t i = 0; i < items.size(); ++i) names.push_back(std::to_string(i));
    return names;
}

std::string ScriptList::join(const std::string& between) {
    if (isTooDeep()) throw ScriptStopped("a list holds itself");
    std::string all;
    for (size_t i = 0; i < items.size(); ++i) {
        if (i) all += between;
        if (items[i].object() != this && !items[i].isNothing()) all += items[i].text();
        if (all.size() > longestText) throw ScriptStopped("a text grew beyond all measure");
    }
    countText(all.size());
    return all;
}

ScriptValue* ScriptMap::find(const std::string& name) {
    auto place = places_.find(name);
    return place == places_.end() ? nullptr : &members_[place->second];
}

ScriptValue ScriptMap::get(const std::string& name) {
    ScriptValue* value = find(name);
    return value ? *value : ScriptValue();
}

void ScriptMap::set(const std::string& name, const ScriptValue& value) {
    if (ScriptValue* known = find(name)) *known = value;
    else places_[name] = members_.size(), names_.push_back(name), members_.push_back(value);
}

namespace {

using Changed = std::function<void()>;  // empty for what is a script's own
ScriptValue shown(const Value& value, const Changed& changed);

struct SharedList : ScriptList {
    explicit SharedList(Changed changed) : changed(std::move(changed)) {}
    ScriptValue get(const std::string& name) override {
        constexpr std::string_view changing[] = {"push",   "unshift", "pop",  "shift",
                                                 "splice", "reverse", "sort", "sortOn"};
        ScriptValue member = ScriptList::get(name);
        if (std::ranges::find(changing, name) == std::end(changing)) return member;
        return scriptFunction([member, changed = changed](const ScriptValue& receiver, ScriptArgs& args) {
            ScriptValue result = member.object()->call(receiver, args);
            changed();
            return result;
        });
    }
    void set(const std::string& name, const ScriptValue& value) override { ScriptList::set(name, value), changed(); }

    const Changed changed;
};

// A table of the game or a row of one, read where it stands. What a script writes there stays its own, unless it is
// shared.
struct ScriptTable : ScriptObject {
    explicit ScriptTable(Value fields, Changed changed = {}) : fields(std::move(fields)), changed(std::move(changed)) {}
    ScriptValue get(const std::string& name) override {
        if (ScriptValue* known = own.find(name)) return *known;
        const Value& field = fields[name];
        ScriptValue value = field.isNull() ? ScriptValue() : shown(field, changed);
        if (value.object()) own.set(name, value);
        return value;
    }
    void set(const std::string& name, const ScriptValue& value) override {
        if (changed) settle(name, value);
        own.set(name, value);
    }
    bool has(const std::string& name) override {  // it may hold null
        return own.has(name) || std::ranges::find(fields.fields(), name, &Value::Field::name) != fields.fields().end();
    }
    std::vector<std::string> keys() override {
        std::vector<std::string> all;
        for (const Value::Field& field : fields.fields()) all.emplace_back(field.name());
        for (const std::string& name : own.keys())
            if (fields[name].isNull() && std::ranges::find(all, name) == all.end()) all.push_back(name);
        return all;
    }
    void release() override { own.release(); }

    // What stood there already, the game has at once; for the rest it asks settled().
    void settle(const std::string& name, const ScriptValue& value) {
        if (value.object() && value.object()->isFunction()) return;
        Value now = toValue(value);
        const Value& there = fields[name];
        if (there == now && !now.isNull()) return;
        if (holds(now, fields)) throw ScriptError("a value holds itself");
        if (!there.isNull()) return overwrite(there, std::move(now));
        fields.set(name, std::move(now));  // copies them only when the game has them as well
        changed();
    }
    static bool holds(const Value& value, const Value& object) {
        if (value.fields().size() && value.fields().data() == object.fields().data()) return true;
        return any(value.items(), [&](const Value& item) { return holds(item, object); }) ||
               any(value.fields(), [&](const Value::Field& field) { return holds(field.value, object); });
    }
    // As the game is to have it, with all that has changed in its parts.
    const Value& settled() {
        if (std::exchange(isSettling, true)) return fields;  // one of its parts holds it
        for (const std::string& name : own.keys()) {
            ScriptValue part = own.get(name);
            try {
                if (part.object()) settle(name, part);
            } catch (const std::runtime_error&) {  // by now it holds itself: the game keeps what it had
            }
        }
        isSettling = false;
        return fields;
    }
    // In place, so that all who hold the table have it. Whoever is at what stood there may go on reading that.
    static void overwrite(const Value& there, Value now) {
        static std::vector<Value> earlier;
        if (there.kind() > Value::Number) earlier.push_back(there);
        const_cast<Value&>(there) = std::move(now);
    }

    Value fields;
    const Changed changed;
    bool isSettling = false;
    ScriptMap own;
};

ScriptValue shown(const Value& value, const Changed& changed) {
    switch (value.kind()) {
        case Value::Text: return value.s();
        case Value::Number: return value.d();
        case Value::Bool: return value.b();
        case Value::List: {
            auto list = changed ? std::make_shared<SharedList>(changed) : std::make_shared<ScriptList>();
            for (const Value& item : value.items()) list->items.push_back(shown(item, changed));
            return ScriptValue(std::move(list));
        }
        case Value::Object: return std::make_shared<ScriptTable>(value, changed);
        default: return nullptr;
    }
}

}  // namespace

Value toValue(const ScriptValue& value) {
    static int depth = 0;
    struct Deeper {
        Deeper() { ++depth; }
        ~Deeper() { --depth; }
    } deeper;
    if (depth > 100) throw ScriptError("a value holds itself");
    if (value.isText()) return value.text();
    if (value.isNumber()) return value.number();
    if (value.isFlag()) return value.truthy();
    ScriptObject* object = value.object();
    if (!object) return {};
    if (auto* table = dynamic_cast<ScriptTable*>(object); table && table->changed) return table->settled();
    bool isList = dynamic_cast<ScriptList*>(object);
    Value made = isList ? Value::list() : Value::object();
    for (const std::string& key : object->keys()) {
        if (isList) made.push(toValue(object->get(key)));
        else made.set(key, toValue(object->get(key)));
    }
    return made;
}

ScriptValue fromValue(const Value& value) { return shown(value, nullptr); }
ScriptValue sharedTable(const Value& table, std::function<void()> changed) { return shown(table, changed); }

namespace {

ScriptValue add(const ScriptValue& left, const ScriptValue& right) {
    if (!left.isText() && !right.isText() && !left.object() && !right.object()) return left.number() + right.number();
    std::string text = left.text() + right.text();
    countText(text.size());
    return text;
}

bool isLess(const ScriptValue& left, const ScriptValue& right) {
    return left.isText() && right.isText() ? left.text() < right.text() : left.number() < right.number();
}
bool isLessOrEqual(const ScriptValue& left, const ScriptValue& right) {
    return left.isText() && right.isText() ? left.text() <= right.text() : left.number() <= right.number();
}

bool isOfType(const ScriptValue& value, const ScriptValue& type) {
    return type.object() && type.object()->isInstance(value);
}

uint32_t bits(const ScriptValue& value) { return static_cast<uint32_t>(value.whole()); }
ScriptValue fromBits(uint32_t value) { return static_cast<double>(static_cast<int32_t>(value)); }

using ValueOperator = ScriptValue (*)(const ScriptValue&, const ScriptValue&);
const std::map<std::string_view, ValueOperator> valueOperators = {
    {"+", add},
    {"-", [](auto& a, auto& b) -> ScriptValue { return a.number() - b.number(); }},
    {"*", [](auto& a, auto& b) -> ScriptValue { return a.number() * b.number(); }},
    {"/", [](auto& a, auto& b) -> ScriptValue { return a.number() / b.number(); }},
    {"%", [](auto& a, auto& b) -> ScriptValue { return std::fmod(a.number(), b.number()); }},
    {"&", [](auto& a, auto& b) { return fromBits(bits(a) & bits(b)); }},
    {"|", [](auto& a, auto& b) { return fromBits(bits(a) | bits(b)); }},
    {"^", [](auto& a, auto& b) { return fromBits(bits(a) ^ bits(b)); }},
    {"<<", [](auto& a, auto& b) { return fromBits(bits(a) << (bits(b) & 31)); }},
    {">>", [](auto& a, auto& b) -> ScriptValue { return static_cast<double>(a.whole() >> (bits(b) & 31)); }},
    {">>>", [](auto& a, auto& b) -> ScriptValue { return static_cast<double>(bits(a) >> (bits(b) & 31)); }},
    {"==", [](auto& a, auto& b) -> ScriptValue { return a.looselyEquals(b); }},
    {"!=", [](auto& a, auto& b) -> ScriptValue { return !a.looselyEquals(b); }},
    {"<", [](auto& a, auto& b) -> ScriptValue { return isLess(a, b); }},
    {">", [](auto& a, auto& b) -> ScriptValue { return isLess(b, a); }},
    {"<=", [](auto& a, auto& b) -> ScriptValue { return isLessOrEqual(a, b); }},
    {">=", [](auto& a, auto& b) -> ScriptValue { return isLessOrEqual(b, a); }},
    {"is", [](auto& a, auto& b) -> ScriptValue { return isOfType(a, b); }},
    {"instanceof", [](auto& a, auto& b) -> ScriptValue { return isOfType(a, b); }},
    {"as", [](auto& a, auto& b) -> ScriptValue { return isOfType(a, b) ? a : ScriptValue(nullptr); }},
    {"in", [](auto& a, auto& b) -> ScriptValue { return b.object() && b.object()->has(a.text()); }},
};

}  // namespace

ScriptValue scriptOperator(std::string_view word, const ScriptValue& left, const ScriptValue& right) {
    auto known = valueOperators.find(word);
    return known == valueOperators.end() ? ScriptValue() : known->second(left, right);
}
