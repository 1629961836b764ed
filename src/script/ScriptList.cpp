#include "base/lists.h"
#include "base/text.h"
#include "script/arguments.h"
#include "script/SortOptions.h"

#include <list>

namespace {

std::optional<size_t> position(const std::string& name) {
    bool whole = !name.empty() && name.size() < 10 && name.find_first_not_of("0123456789") == name.npos;
    return whole ? std::optional<size_t>(std::stoul(name)) : std::nullopt;
}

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
         ask(list, args, [&](const ScriptValue&, const ScriptValue& answer) {
             isThere = answer.truthy();
             return !isThere;
         });
         return isThere;
     }},
    {"every",
     [](ScriptList& list, ScriptArgs& args) -> ScriptValue {
         bool isSo = true;
         ask(list, args, [&](const ScriptValue&, const ScriptValue& answer) {
             isSo = answer.truthy();
             return isSo;
         });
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

ScriptValue ScriptList::get(const std::string& name) {
    if (auto at = position(name)) return *at < items.size() ? items[*at] : ScriptValue();
    if (name == "length") return static_cast<double>(items.size());
    auto known = listFunctions.find(name);
    if (known == listFunctions.end()) return {};
    return scriptFunction([self = std::static_pointer_cast<ScriptList>(shared_from_this()), f = known->second](
                              const ScriptValue&, ScriptArgs& args) {
        countRoom(args.size() * sizeof(ScriptValue));
        return counted(f(*self, args));
    });
}

void ScriptList::set(const std::string& name, const ScriptValue& value) {
    bool isLength = name == "length";
    auto at = isLength ? static_cast<size_t>(std::max(value.whole(), 0)) : position(name);
    if (!at || *at > items.size() + 10000) throw ScriptError("a list has no place " + name);
    if (*at > items.size()) countRoom((*at - items.size()) * sizeof(ScriptValue));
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
        if (items[i].object() != this && !items[i].isNothing()) items[i].addTo(all);
        checkLength(all.size());
    }
    return all;
}
