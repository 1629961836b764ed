/*
 * Carries out the script's operators on two values. scriptOperator() finds the function for the
 * word in a table, whose ordering entries share two functions by swapping the operands. Both
 * operands have their values before the call, so no operator here can skip its right side.
 */
#include "script/arguments.h"

#include <cmath>

namespace {

ScriptValue add(const ScriptValue& left, const ScriptValue& right) {
    // Adds only if neither side is a text or an object. Otherwise both are joined as text, so 1 +
    // 2 is 3 and "1" + 2 is "12".
    if (!left.isText() && !right.isText() && !left.object() && !right.object()) return left.number() + right.number();
    std::string text;
    left.addTo(text);
    right.addTo(text);
    return text;
}

bool isLess(const ScriptValue& left, const ScriptValue& right) {
    return left.isText() && right.isText() ? *left.letters() < *right.letters() : left.number() < right.number();
}
// Not written as !isLess(right, left), because that would be true for NaN, for which both
// comparisons have to be false.
bool isLessOrEqual(const ScriptValue& left, const ScriptValue& right) {
    return left.isText() && right.isText() ? *left.letters() <= *right.letters() : left.number() <= right.number();
}

bool isOfType(const ScriptValue& value, const ScriptValue& type) {
    return type.object() && type.object()->isInstance(value);
}

uint32_t bits(const ScriptValue& value) { return static_cast<uint32_t>(value.whole()); }
// Scripts see the result as signed: 1 << 31 gives -2147483648.
ScriptValue fromBits(uint32_t value) { return static_cast<double>(static_cast<int32_t>(value)); }

using ValueOperator = ScriptValue (*)(const ScriptValue&, const ScriptValue&);
// Shift counts are masked with 31, since C++ leaves a shift by 32 or more undefined: a count of 33
// shifts by 1. `>>` keeps the sign and `>>>` doesn't, so -1 >> 28 is -1 and -1 >>> 28 is 15.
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
    // An unknown operator gives undefined, not an error.
    return known == valueOperators.end() ? ScriptValue() : known->second(left, right);
}
