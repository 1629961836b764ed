/*
 * Implements the lists of scripts: reading and writing places by name, and the functions that a
 * script calls on a list. A read goes through ScriptList::get, which tries an index first, then
 * the length, then the table of list functions. A function found there is wrapped together with
 * the list, so the script can call it later. The functions work directly on `items`. Those that
 * return the list itself or pass it to a script's function need a list that is owned by a
 * shared_ptr.
 */
#include "base/lists.h"
#include "base/text.h"
#include "script/arguments.h"
#include "script/SortOptions.h"

#include <list>

namespace {

// The index that a member's name stands for, as in list[3]. Null if the name isn't a whole number.
std::optional<size_t> indexOf(const std::string& name) {
    // Nine digits are at most 999999999, so std::stoul can't overflow. Signs and points are
    // refused: "-1" and "1.5" are no indexes, but "007" is index 7.
    constexpr size_t maxDigits = 9;
    bool isIndex = !name.empty() && name.size() <= maxDigits && name.find_first_not_of("0123456789") == name.npos;
    return isIndex ? std::optional<size_t>(std::stoul(name)) : std::nullopt;
}

// Removes the items from `from` up to, but without `to`, and returns them as a list.
ScriptValue takeOut(ScriptList& list, std::ptrdiff_t from, std::ptrdiff_t to) {
    // Both positions must lie within the list. If `to` is before `from`, the range is empty: 3 and
    // 1 become 3 and 3, so nothing is removed.
    auto begin = list.items.begin() + from, end = list.items.begin() + std::max(from, to);
    auto taken = std::make_shared<ScriptList>(ScriptArgs(begin, end));
    list.items.erase(begin, end);
    return ScriptValue(std::move(taken));
}

// Calls the script's function, which is the first argument, for each item with the item, its index and the list.
// `handle(item, result)` gets the results, and ends the loop by returning false.
template <class F> void callForEach(ScriptList& list, const ScriptArgs& args, F handle) {
    ScriptObject* function = argument(args, 0).object();
    if (!function) throw ScriptError("a function is needed here");
    const ScriptArgs items = list.items;  // a copy, because the function may change the list
    for (size_t i = 0; i < items.size(); ++i) {
        // The arguments are built anew for each call, so a function that changes them doesn't
        // affect the next call.
        ScriptArgs given{items[i], static_cast<double>(i), ScriptValue(list.shared_from_this())};
        if (!handle(items[i], function->call({}, given))) return;
    }
}

// Compares two values by the SortOptions. The result is negative if the first one belongs before the second.
double order(const ScriptValue& one, const ScriptValue& other, int32_t options) {
    auto asText = [&](const ScriptValue& value) {
        return options & CaseInsensitive ? toLower(value.text()) : value.text();
    };
    // As texts, "10" comes before "9", because only the first characters decide. With Numeric the
    // result is 10 - 9 = 1, so 10 comes after 9. If a number is NaN, the result is NaN, which the
    // sort treats as equal.
    double order = options & Numeric ? one.number() - other.number() : asText(one).compare(asText(other));
    return options & Descending ? -order : order;
}

// Sorts the list and returns it. `order` may call a function of a script, which can return contradictory results.
// std::sort would crash on these, but std::list::sort doesn't.
template <class F> ScriptValue sort(ScriptList& list, F order) {
    // The sort works on a copy, so a script's function can't disturb it by changing the list. If
    // that function throws, the list keeps its old order. Items that compare as equal stay in
    // their order. Changes that the function makes to the list's items are overwritten at the end.
    std::list<ScriptValue> sorted(list.items.begin(), list.items.end());
    sorted.sort([&](const ScriptValue& one, const ScriptValue& other) { return order(one, other) < 0; });
    list.items.assign(sorted.begin(), sorted.end());
    return ScriptValue(list.shared_from_this());
}

using ListFunction = ScriptValue (*)(ScriptList&, ScriptArgs&);
// The lambdas become plain function pointers, so they can't capture anything and get the list and
// the arguments as parameters. An entry added here is available to scripts through
// ScriptList::get.
const std::map<std::string, ListFunction> listFunctions = {
    {"push",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue {
         list.items.insert(list.items.end(), args.begin(), args.end());
         return static_cast<double>(list.items.size());
     }},
    {"unshift",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue {
         // The new items keep their order: unshift(1, 2) on [3] gives [1, 2, 3].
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
         std::ptrdiff_t from = indexArgument(list.items.size(), args, 0, 0), left = std::ssize(list.items) - from;
         // Without a second argument everything from `from` on is removed. A count is limited to
         // what is left: with 5 items, splice(3, 9) removes 2. A negative count removes nothing.
         std::ptrdiff_t count = args.size() > 1 ? std::clamp<std::ptrdiff_t>(args[1].whole(), 0, left) : left;
         ScriptValue taken = takeOut(list, from, from + count);
         // The position is calculated again, because removing items has invalidated the earlier
         // iterators.
         if (args.size() > 2) list.items.insert(list.items.begin() + from, args.begin() + 2, args.end());
         return taken;
     }},
    {"slice",
     [](ScriptList& list, ScriptArgs& args) {
         // takeOut removes items from this local copy, so the script's list stays as it is.
         ScriptList copy(list.items);
         return takeOut(copy, indexArgument(list.items.size(), args, 0, 0),
                        indexArgument(list.items.size(), args, 1, list.items.size()));
     }},
    {"indexOf",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue {
         for (auto i = static_cast<size_t>(indexArgument(list.items.size(), args, 1, 0)); i < list.items.size(); ++i)
             if (list.items[i].looselyEquals(argument(args, 0))) return static_cast<double>(i);
         return -1;
     }},
    {"lastIndexOf",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue {
         // The condition compares before it decrements, so the loop reaches index 0 and an empty
         // list ends it at once.
         for (size_t i = list.items.size(); i-- > 0;)
             if (list.items[i].looselyEquals(argument(args, 0))) return static_cast<double>(i);
         return -1;
     }},
    {"forEach",
     [](ScriptList& list, ScriptArgs& args) {
         callForEach(list, args, [](const ScriptValue&, const ScriptValue&) { return true; });
         return ScriptValue();
     }},
    {"map",
     [](ScriptList& list, ScriptArgs& args) {
         auto made = std::make_shared<ScriptList>();
         callForEach(list, args, [&](const ScriptValue&, const ScriptValue& result) {
             made->items.push_back(result);
             return true;
         });
         return ScriptValue(std::move(made));
     }},
    {"filter",
     [](ScriptList& list, ScriptArgs& args) {
         auto kept = std::make_shared<ScriptList>();
         callForEach(list, args, [&](const ScriptValue& item, const ScriptValue& result) {
             if (result.truthy()) kept->items.push_back(item);
             return true;
         });
         return ScriptValue(std::move(kept));
     }},
    {"some",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue {
         // An empty list gives false. The first true result ends the loop.
         bool isFound = false;
         callForEach(list, args, [&](const ScriptValue&, const ScriptValue& result) {
             isFound = result.truthy();
             return !isFound;
         });
         return isFound;
     }},
    {"every",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue {
         // An empty list gives true. The first false result ends the loop.
         bool isTrueForAll = true;
         callForEach(list, args, [&](const ScriptValue&, const ScriptValue& result) {
             isTrueForAll = result.truthy();
             return isTrueForAll;
         });
         return isTrueForAll;
     }},
    {"reverse",
     [](ScriptList& list, ScriptArgs&) {
         std::ranges::reverse(list.items);
         return ScriptValue(list.shared_from_this());
     }},
    {"concat",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue {
         // Only the arguments themselves are unpacked, not lists inside them: [1].concat([2, [3]],
         // 4) gives [1, 2, [3], 4].
         auto all = std::make_shared<ScriptList>(list.items);
         for (const ScriptValue& more : args) {
             auto* others = dynamic_cast<ScriptList*>(more.object());
             if (others) all->items.insert(all->items.end(), others->items.begin(), others->items.end());
             else all->items.push_back(more);
         }
         return ScriptValue(std::move(all));
     }},
    {"sort",  // compares the items as texts, by the SortOptions, or with a function of the script
     [](ScriptList& list, ScriptArgs& args) {
         ScriptObject* function = argument(args, 0).object();
         // The options are the second argument after a function, but the first one without it.
         int32_t options = argument(args, function ? 1 : 0).whole();
         return sort(list, [&](const ScriptValue& one, const ScriptValue& other) {
             if (!function) return order(one, other, options);
             ScriptArgs both{one, other};
             // Comparing the function's result with 0 as a number lets Descending turn it round:
             // -1 becomes 1.
             return order(function->call({}, both), 0, options | Numeric);
         });
     }},
    {"sortOn",  // sorts records by one field or by several fields, with SortOptions for all fields or for each
     [](ScriptList& list, ScriptArgs& args) {
         auto itemsOf = [](const ScriptValue& given) {
             auto* several = dynamic_cast<ScriptList*>(given.object());
             return several ? several->items : ScriptArgs{given};
         };
         ScriptArgs fields = itemsOf(argument(args, 0)), options = itemsOf(argument(args, 1));
         return sort(list, [&](const ScriptValue& one, const ScriptValue& other) {
             double result = 0;
             // A later field counts only while all earlier ones are equal.
             for (size_t i = 0; i < fields.size() && result == 0; ++i) {
                 std::string field = fields[i].text();
                 // A single option applies to every field. Several options belong to the fields at
                 // the same places.
                 int32_t ofField = argument(options, options.size() > 1 ? i : 0).whole();
                 result = order(one.get(field), other.get(field), ofField);
             }
             return result;
         });
     }},
    {"join",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue { return list.join(args.empty() ? "," : args[0].text()); }},
};

}  // namespace

ScriptValue ScriptList::get(const std::string& name) {
    // A number past the end gives undefined and is never looked up as a function.
    if (auto index = indexOf(name)) return *index < items.size() ? items[*index] : ScriptValue();
    if (name == "length") return static_cast<double>(items.size());
    auto known = listFunctions.find(name);
    if (known == listFunctions.end()) return {};
    // The function holds a shared_ptr to the list, so the list lives as long as a script keeps the
    // function.
    return scriptFunction([self = std::static_pointer_cast<ScriptList>(shared_from_this()), f = known->second](
                              const ScriptValue&, ScriptArgs& args) {
        countMemory(args.size() * sizeof(ScriptValue));
        return countedList(f(*self, args));
    });
}

void ScriptList::set(const std::string& name, const ScriptValue& value) {
    constexpr size_t maxGap = 10000;  // so many empty items can be added at once
    bool isLength = name == "length";
    // A negative length counts as 0, which empties the list.
    auto index = isLength ? static_cast<size_t>(std::max(value.whole(), 0)) : indexOf(name);
    // With 5 items, index 10005 is still accepted and 10006 is refused. Names that are neither a
    // number nor "length" are refused too.
    if (!index || *index > items.size() + maxGap) throw ScriptError("a list has no place " + name);
    if (*index > items.size()) countMemory((*index - items.size()) * sizeof(ScriptValue));
    if (isLength) return items.resize(*index);
    // Places in between are filled with empty values: writing index 4 of a list with 2 items makes
    // 5 items, of which 2 and 3 are empty.
    if (*index >= items.size()) items.resize(*index + 1);
    items[*index] = value;
}

bool ScriptList::has(const std::string& name) {
    // The names of list functions give false here, although get() finds them.
    auto index = indexOf(name);
    return index ? *index < items.size() : name == "length";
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
        // Items that are nothing, or the list itself, add no text but keep their separator: 1,
        // undefined and 3 become "1,,3".
        if (items[i].object() != this && !items[i].isNothing()) items[i].addTo(all);
        // Checking after each item notices a text that grows too long before the rest is added.
        checkLength(all.size());
    }
    return all;
}
