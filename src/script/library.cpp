#include "script/library.h"

#include "base/text.h"
#include "platform/Http.h"
#include "platform/HTTPParser.h"
#include "script/arguments.h"
#include "script/RegExp.h"
#include "script/Script.h"
#include "script/SortOptions.h"

#include <charconv>
#include <cmath>

namespace {

// `args` is never empty: if a script gives no argument, the first one is undefined.
using Function = ScriptValue (*)(ScriptArgs& args);

struct LibraryFunction : ScriptObject {
    explicit LibraryFunction(Function f) : f(f) {}
    bool isFunction() const override { return true; }
    ScriptValue call(const ScriptValue&, ScriptArgs& args) override {
        if (args.empty()) args.emplace_back();
        return countedList(f(args));
    }
    std::string text() override { return "function"; }
    Function f;
};

// A type such as Number. Calling it converts the argument, and `new` creates a value of the type.
struct BasicType : LibraryFunction {
    BasicType(Function convert, bool (*is)(const ScriptValue&)) : LibraryFunction(convert), is(is) {}
    ScriptValue construct(ScriptArgs& args) override { return args.empty() ? f(args) : call({}, args); }
    bool isInstance(const ScriptValue& value) override { return is(value); }
    // All types have the constants of all of them. Int64.numbertoInt64(5) means Int64(5), so it returns the type
    // itself.
    ScriptValue get(const std::string& name) override {
        static const std::map<std::string_view, double> numbers = {{"pow232", 4294967296.},
                                                                   {"CASEINSENSITIVE", CaseInsensitive},
                                                                   {"DESCENDING", Descending},
                                                                   {"NUMERIC", Numeric}};
        if (auto known = numbers.find(name); known != numbers.end()) return known->second;
        return name == "numbertoInt64" ? ScriptValue(shared_from_this()) : ScriptValue();
    }
    bool (*is)(const ScriptValue&);
};

bool isWhole(const ScriptValue& value) { return value.isNumber() && value.number() == std::trunc(value.number()); }
bool isList(const ScriptValue& value) { return dynamic_cast<ScriptList*>(value.object()); }

// Reads the decimal number at the start of a text. The result is NaN if there is none, and 0 without an argument.
double toReal(const ScriptArgs& args) {
    if (args.empty()) return 0;
    std::string text = args[0].text();
    std::string_view digits = trim(text);
    bool isNegative = digits.starts_with('-');
    if (isNegative || digits.starts_with('+')) digits.remove_prefix(1);
    double value = NAN;
    if (digits.empty() || std::isalpha(static_cast<unsigned char>(digits[0]))) return value;
    std::from_chars(digits.data(), digits.data() + digits.size(), value);
    return isNegative ? -value : value;
}

ScriptValue parseInt(ScriptArgs& args) {
    std::string text = args[0].text();
    std::string_view digits = trim(text);
    if (digits.starts_with('-') || digits.starts_with('+')) digits.remove_prefix(1);
    bool isHex = digits.starts_with("0x") || digits.starts_with("0X");
    int radix = isHex ? 16 : 10;
    if (args.size() > 1) radix = args[1].whole();
    if (radix < 2 || radix > 36) radix = 10;
    char* end = nullptr;
    long long value = std::strtoll(text.c_str(), &end, radix);
    bool hasDigits = end != text.c_str();
    return hasDigits ? static_cast<double>(value) : NAN;
}

bool isXMLName(std::string_view name) {
    auto isLetter = [](char c) { return std::isalpha(static_cast<unsigned char>(c)) || c == '_' || c < 0; };
    return !name.empty() && isLetter(name[0]) && std::ranges::all_of(name, [&](char c) {
        return isLetter(c) || std::isdigit(static_cast<unsigned char>(c)) || c == '-' || c == '.';
    });
}

// Encodes a text for a URL, except for the characters in `unchanged`.
std::string encode(std::string_view text, std::string_view unchanged) {
    std::string encoded;
    for (char c : text) encoded += unchanged.find(c) == unchanged.npos ? urlEncode({&c, 1}) : std::string(1, c);
    return encoded;
}

// The delimiters separate the parts of a URL. encodeURI() doesn't encode them, but encodeURIComponent() does.
constexpr std::string_view delimiters = ";/?:@&=+$,#", marks = "!*'()", delimitersAndMarks = ";/?:@&=+$,#!*'()";

// Decodes a whole URL. Encoded delimiters stay encoded, because they belong to a part of the URL and don't separate
// parts. For this the "%" of "%2F" is encoded itself first, which gives "%252F".
std::string decodeURI(std::string text) {
    for (char c : delimiters)
        text = replaceAll(std::move(text), urlEncode({&c, 1}), "%25" + urlEncode({&c, 1}).substr(1));
    return urlDecode(text);
}

ScriptValue toList(ScriptArgs& args) {
    if (auto* list = args.empty() ? nullptr : dynamic_cast<ScriptList*>(args[0].object()))
        return std::make_shared<ScriptList>(list->items);
    return std::make_shared<ScriptList>();
}

std::string className(const ScriptValue& value) {
    if (auto* instance = dynamic_cast<DY*>(value.object())) return instance->_classname();
    if (isList(value)) return "Array";
    if (value.isNumber()) return isWhole(value) ? "int" : "Number";
    if (value.isText()) return "String";
    if (value.isFlag()) return "Boolean";
    return value.isNothing() ? "null" : "Object";
}

// Converts into an Int64, which scripts use for the ids of the game. Here it is an ordinary whole number. Two arguments
// are its lower and its upper 32 bits.
ScriptValue toInt64(ScriptArgs& args) {
    if (args.empty()) return 0;
    if (args.size() > 1) {
        constexpr double twoToThe32 = 4294967296.0;
        return static_cast<double>(args[1].whole()) * twoToThe32 + static_cast<uint32_t>(args[0].whole());
    }
    if (args[0].isNothing() || isWhole(args[0])) return args[0];
    throw ScriptError(args[0].text() + " is no Int64");
}

// Converts the items of a list into numbers of the type Number.
template <class Number> ScriptValue listOf(ScriptArgs& args) {
    auto numbers = std::make_shared<ScriptList>();
    if (auto* list = dynamic_cast<ScriptList*>(args[0].object())) {
        for (const ScriptValue& item : list->items)
            if constexpr (std::is_integral_v<Number>) numbers->items.emplace_back(double(Number(item.whole())));
            else numbers->items.emplace_back(item.number());
    }
    return ScriptValue(std::move(numbers));
}

// Creates a list that contains `value` so many times.
ScriptValue repeated(const ScriptValue& value, int32_t count) {
    constexpr int32_t maxCount = 1 << 20;
    auto list = std::make_shared<ScriptList>();
    list->items.resize(std::clamp(count, 0, maxCount), value);
    return ScriptValue(std::move(list));
}

// Creates a list of numbers: so many zeros if the argument is a number, or else the converted items of a list.
template <class Number> ScriptValue vectorOf(ScriptArgs& args) {
    if (!args.empty() && !args[0].isNumber()) return listOf<Number>(args);
    return repeated(0, args.empty() ? 0 : args[0].whole());
}

// Creates a list of the arguments. If the only argument is a number, creates so many undefined items instead.
ScriptValue arrayOf(ScriptArgs& args) {
    if (args.size() == 1 && args[0].isNumber()) return repeated({}, args[0].whole());
    return std::make_shared<ScriptList>(args);
}

ScriptValue getObjectKeys(ScriptArgs& args) {
    auto keys = std::make_shared<ScriptList>();
    if (args[0].object())
        for (const std::string& key : args[0].object()->keys()) keys->items.emplace_back(key);
    return ScriptValue(std::move(keys));
}

ScriptValue makeRegExp(ScriptArgs& args) {
    return std::make_shared<RegExp>(args.empty() ? "" : args[0].text(), args.size() > 1 ? args[1].text() : "");
}

const std::pair<const char*, Function> functions[] = {
    {"parseInt", parseInt},
    {"parseFloat", [](ScriptArgs& args) -> ScriptValue { return toReal(args); }},
    {"isNaN", [](ScriptArgs& args) -> ScriptValue { return std::isnan(args[0].number()); }},
    {"isXMLName", [](ScriptArgs& args) -> ScriptValue { return isXMLName(args[0].text()); }},
    {"trace", [](ScriptArgs&) { return ScriptValue(); }},
    {"encodeURI", [](ScriptArgs& args) -> ScriptValue { return encode(args[0].text(), delimitersAndMarks); }},
    {"decodeURI", [](ScriptArgs& args) -> ScriptValue { return decodeURI(args[0].text()); }},
    {"encodeURIComponent", [](ScriptArgs& args) -> ScriptValue { return encode(args[0].text(), marks); }},
    {"decodeURIComponent", [](ScriptArgs& args) -> ScriptValue { return urlDecode(args[0].text()); }},
    {"getQualifiedClassName", [](ScriptArgs& args) -> ScriptValue { return className(args[0]); }},
    {"getVecNumber", listOf<double>},
    {"getVecUInt", listOf<uint32_t>},
    {"getObjectKeys", getObjectKeys},
    {"typeof", [](ScriptArgs& args) -> ScriptValue { return args[0].kind(); }},
};

struct Type {
    const char* name;
    Function convert;
    bool (*is)(const ScriptValue&);
};
const Type types[] = {
    {"Number", [](ScriptArgs& args) -> ScriptValue { return toReal(args); },
     [](const ScriptValue& value) { return value.isNumber(); }},
    {"int", [](ScriptArgs& args) -> ScriptValue { return args.empty() ? 0 : args[0].whole(); }, isWhole},
    {"uint", [](ScriptArgs& args) -> ScriptValue { return args.empty() ? 0. : static_cast<uint32_t>(args[0].whole()); },
     [](const ScriptValue& value) { return isWhole(value) && value.number() >= 0; }},
    {"Int64", toInt64, isWhole},
    {"Boolean", [](ScriptArgs& args) -> ScriptValue { return !args.empty() && args[0].truthy(); },
     [](const ScriptValue& value) { return value.isFlag(); }},
    {"String", [](ScriptArgs& args) -> ScriptValue { return args.empty() ? "" : args[0].text(); },
     [](const ScriptValue& value) { return value.isText(); }},
    {"Array", arrayOf, isList},
    {"Object", [](ScriptArgs&) -> ScriptValue { return std::make_shared<ScriptMap>(); },
     [](const ScriptValue& value) { return !value.isNothing(); }},
    {"RegExp", makeRegExp, [](const ScriptValue& value) { return dynamic_cast<RegExp*>(value.object()) != nullptr; }},
    {"Vector.<int>", vectorOf<int32_t>, isList},
    {"Vector.<uint>", vectorOf<uint32_t>, isList},
    {"Vector.<Number>", vectorOf<double>, isList},
    {"Vector.<Object>", toList, isList},
};

}  // namespace

void addLibrary() {
    for (const auto& [name, f] : functions) Script::addAPI(name, std::make_shared<LibraryFunction>(f));
    for (const Type& type : types) {
        auto made = std::make_shared<BasicType>(type.convert, type.is);
        Script::addAPI(type.name, made);
        Script::define(type.name, made);
    }
}
