/*
 * Finds the built-in members of texts and numbers for scripts. textMember() and numberMember()
 * look the name up in a static table and wrap the function in a script function that holds its own
 * copy of the value. A few members, such as `length` and `high`, are plain values and are answered
 * before the table is asked. Positions in a text count characters, not bytes: characters() splits
 * the text up and joined() puts a part together again.
 */
#include "script/members.h"

#include "base/text.h"
#include "script/arguments.h"
#include "script/RegExp.h"

#include <charconv>
#include <cmath>

namespace {

// The first argument as a regular expression. Anything else is an error.
RegExp& pattern(const ScriptArgs& args) {
    // A dynamic_cast of null gives null, so an argument without an object also ends in the error.
    // The reference must not outlive the argument's object.
    if (auto* given = dynamic_cast<RegExp*>(argument(args, 0).object())) return *given;
    throw ScriptError("a regular expression is needed here");
}

std::string joined(std::u32string_view characters) {
    std::string text;
    for (char32_t c : characters) appendCharacter(text, c);
    return text;
}

}  // namespace

ScriptValue textMember(const ScriptValue& text, const std::string& name) {
    using Function = ScriptValue (*)(const std::string&, ScriptArgs&);
    static const std::map<std::string, Function> functions = {
        {"charAt",
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             std::u32string all = characters(text);
             // A negative position turns into a huge size_t, so the one comparison with the size
             // below rejects positions on both sides of the text.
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
        {"substring",  // takes the start and the end in any order
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             std::u32string all = characters(text);
             // Both ends are clamped to 0 up to the size, so the substr() below can't throw.
             // "hello" with 4 and 1 becomes substr(1, 3), which is "ell".
             auto index = [&](size_t which) { return std::clamp<int>(args[which].whole(), 0, std::ssize(all)); };
             int from = args.empty() ? 0 : index(0);
             int to = args.size() > 1 ? index(1) : static_cast<int>(all.size());
             return joined(std::u32string_view(all).substr(std::min(from, to), std::abs(to - from)));
         }},
        {"slice",
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             std::u32string all = characters(text);
             std::ptrdiff_t from = indexArgument(all.size(), args, 0, 0),
                            to = indexArgument(all.size(), args, 1, all.size());
             return joined(std::u32string_view(all).substr(from, std::max<std::ptrdiff_t>(to - from, 0)));
         }},
        {"concat",
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             std::string all = text;
             for (const ScriptValue& more : args) {
                 more.addTo(all);
                 checkLength(all.size());
             }
             return all;
         }},
        {"substr",
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             std::u32string all = characters(text);
             // substr() throws for a start beyond the end, hence the limit. It cuts a count that
             // is too large by itself: "hello" with 3 and 10 gives "lo".
             auto from = std::min(all.size(), static_cast<size_t>(std::max(0, argument(args, 0).whole())));
             size_t count = args.size() > 1 ? static_cast<size_t>(std::max(0, args[1].whole())) : all.size();
             return joined(std::u32string_view(all).substr(from, count));
         }},
        {"split",
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             auto list = std::make_shared<ScriptList>();
             std::string between = argument(args, 0).text();
             if (args.empty()) list->items.emplace_back(text);
             else if (between.empty())  // splits the text into its characters
                 for (char32_t c : characters(text)) list->items.emplace_back(joined({&c, 1}));
             else
                 for (size_t from = 0, to = 0; to != text.npos; from = to + between.size()) {
                     // The last find() gives npos, and the length npos - from then takes all that
                     // is left. "a,b," split at "," gives "a", "b" and "", because the rest counts
                     // even when it is empty.
                     to = text.find(between, from);
                     list->items.emplace_back(text.substr(from, to - from));
                 }
             // The limit only shortens the list, since min() keeps resize() from adding items. A
             // negative limit leaves an empty list.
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
             // replace() serves only to visit the matches: its result is dropped, and the function
             // collects a copy of each part.
             wanted.pattern.replace(
                 text,
                 [&](std::string_view part) {
                     found->items.emplace_back(std::string(part));
                     return "";
                 },
                 wanted.global);
             return found->items.empty() ? ScriptValue(nullptr) : ScriptValue(std::move(found));
         }},
        {"search",
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             auto place = pattern(args).pattern.find(text, 0);
             // find() gives an offset in bytes. Counting the characters before it turns it into a
             // position for `charAt`: two characters of three bytes in all before the match give
             // 2, not 3.
             return place.to == Pattern::nowhere ? -1 : static_cast<int>(characters(text.substr(0, place.from)).size());
         }},
        {"replace",  // replaces all matches of a global regular expression, otherwise only the first match
         [](const std::string& text, ScriptArgs& args) -> ScriptValue {
             std::string from = argument(args, 0).text(), to = argument(args, 1).text();
             if (auto* wanted = dynamic_cast<RegExp*>(argument(args, 0).object())) {
                 size_t size = text.size();
                 auto change = [&](std::string_view part) -> const std::string& {
                     // Follows the length of the result before it is built. The difference may
                     // wrap around below zero, but the unsigned sum is right: 10 bytes with 3
                     // replaced by 1 give 8.
                     size += to.size() - part.size();
                     checkLength(size);
                     return to;
                 };
                 return wanted->pattern.replace(text, change, wanted->global);
             }
             size_t at = text.find(from);
             return at == text.npos ? text : std::string(text).replace(at, from.size(), to);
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
    if (name == "length") return static_cast<double>(unitLength(*text.letters()));
    auto known = functions.find(name);
    if (known == functions.end()) return {};
    // The copy of `text` keeps the letters available for as long as the script holds the function.
    return scriptFunction([text, f = known->second](const ScriptValue&, ScriptArgs& args) {
        return countedList(f(*text.letters(), args));
    });
}

// Ids and large amounts are of the type Int64 for scripts, which expect some of these members.
ScriptValue numberMember(double number, const std::string& name) {
    using Function = ScriptValue (*)(double number, ScriptArgs& args);
    static const std::map<std::string_view, Function> functions = {
        {"toNumber", [](double number, ScriptArgs&) -> ScriptValue { return number; }},
        {"clone", [](double number, ScriptArgs&) -> ScriptValue { return number; }},
        {"isZero", [](double number, ScriptArgs&) -> ScriptValue { return number == 0; }},
        {"toFixed",
         [](double number, ScriptArgs& args) -> ScriptValue {
             // Room for the longest result: 309 digits of the largest double, a sign, the point,
             // 20 decimals and the final zero make 332.
             char digits[400];
             std::snprintf(digits, sizeof digits, "%.*f", std::clamp(argument(args, 0).whole(), 0, 20), number);
             return digits;
         }},
        {"toString",  // takes the base of the digits, and with another base than 10 drops the fraction
         [](double number, ScriptArgs& args) -> ScriptValue {
             int base = args.empty() ? 10 : args[0].whole();
             // int64_t ends at about 9.22e18, and converting a double beyond it is undefined in
             // C++. NaN fails this comparison too, so both become plain text below.
             bool fitsInteger = std::abs(number) < 9e18;
             if (base == 10 || base < 2 || base > 36 || !fitsInteger) return ScriptValue(number).text();
             char digits[70];
             char* end = std::to_chars(digits, std::end(digits), static_cast<int64_t>(number), base).ptr;
             return std::string(digits, end);
         }},
        {"equal",
         [](double number, ScriptArgs& args) -> ScriptValue {
             return !args.empty() && !args[0].isNothing() && args[0].number() == number;
         }},
    };
    constexpr double twoToThe32 = 4294967296.0;
    // floor() keeps `low` from 0 up to below 2^32 for negative numbers too: -1 gives high -1 and
    // low 4294967295, while 4294967301 gives 1 and 5.
    if (name == "high") return std::floor(number / twoToThe32);
    if (name == "low") return number - std::floor(number / twoToThe32) * twoToThe32;
    auto known = functions.find(name);
    if (known == functions.end()) return {};
    return scriptFunction(
        [number, f = known->second](const ScriptValue&, ScriptArgs& args) { return f(number, args); });
}
