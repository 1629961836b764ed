// Functions for scripts that write attributes and the bonuses for sets of equipment as texts. The game's own windows
// don't use them. Scripts call the functions by these names, so they can't be renamed.
#include "base/HtmlUtil.h"
#include "base/lists.h"
#include "base/number.h"
#include "base/text.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemSuits.h"
#include "gamedata/LevelSuits.h"
#include "gamedata/UserData.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/attributes.h"
#include "screens/widgets/Color.h"
#include "script/Offer.h"
#include "velm/UILabel.h"

namespace {

using Text = std::string;
using Texts = std::vector<Text>;
using Vectors = std::vector<Value>;

constexpr int firstAlone = 12;  // attributes before this one come in pairs, except life and mana
constexpr int lastListed = 33;
constexpr int32_t allNames = 1012481, enhancement = 10149, infusion = 18040;
constexpr const char *nameYellow = "#f9f5e0", *valueGreen = "#00ff00", *titleOrange = "#f8b551", *wornGreen = "#29d61c",
                     *missingGrey = "#888787", *notReachedGrey = "#b1b1b2", *labelWhite = "#dce0cb";

Text run(const Text& text, const Text& color = {}) {
    return color.empty() ? Html(text).markup : colored(color, text).markup;
}
Text nameOf(int place) { return languageList(allNames, static_cast<size_t>(std::max(place, 0))); }
Text whole(const Value& number) { return std::to_string(toInt(number.d())); }
Text padded(const Text& text, int width, bool left = false) {
    Text blanks(static_cast<size_t>(std::max(width - static_cast<int>(text.size()), 0)), ' ');
    return left ? text + blanks : blanks + text;
}
bool isThere(const Value& vector, int place) { return vector[place].d() != 0; }
bool isPairThere(const Value& vector, int place) { return isThere(vector, place) || isThere(vector, place + 1); }
Text pairOf(const Value& vector, int place, const char* between = " - ") {
    return whole(vector[place]) + between + whole(vector[place + 1]);
}
// Some functions write only the shares up to attribute 30 as percentages, and the last two as plain numbers.
constexpr int allShares = 33, fewerShares = 30;
Text valueAt(const Value& vector, int place, int lastShare = allShares) {
    constexpr int shares[] = {16, 18, 24, 25, 26, 27, 29, 30, 32, 33};
    return place <= lastShare && has(shares, place) ? percent(vector[place].d()) : whole(vector[place]);
}
int32_t ownClass(int32_t job) { return job ? job : myself().faction; }

// Replaces each 0 in a list of attributes by null.
Value getChangePro2(Value vector) {
    Vectors changed;
    for (const Value& number : vector.items()) {
        bool isZero = !number.size() && number.d() == 0;
        changed.push_back(isZero ? Value() : number);
    }
    return changed;
}
Value getChangePro(Value vector, int32_t job) { return getChangePro2(getproperArrByFac(vector, job)); }
// Adds two lists of attributes.
Value changeArrProry(Value vector, Value more) {
    Vectors sum;
    for (int place = 0; place < static_cast<int>(vector.size()); ++place)
        sum.push_back(toInt(vector[place].d() + more[place].d()));
    return sum;
}
// The attributes that aren't 0. With a `type` other than 0, the two numbers of a pair become two attributes.
std::vector<Attribute> listed(Value vector, int32_t job, bool ranges, bool filter, int32_t type, double factor) {
    std::vector<Attribute> all;
    for (const Attribute& attribute : getNeedProArr(vector, job, ranges, filter, factor)) {
        bool isPair = attribute.part >= 2 && attribute.part < firstAlone;
        if (!type || !isPair) all.push_back(attribute);
        else
            for (int place : {attribute.part, attribute.part + 1})
                all.push_back({place, whole(vector[place].d() * factor)});
    }
    return all;
}
// An attribute for scripts. The value is a number if possible, because scripts add it to others, and else a text.
struct Numbered {
    int32_t part = 0;
    Value value;
};
std::vector<Numbered> numbered(Value vector, int32_t job, bool ranges, bool filter, int32_t type, double factor) {
    std::vector<Numbered> all;
    for (const Attribute& one : listed(vector, job, ranges, filter, type, factor)) {
        bool isText = one.value.find_first_of(" %") != Text::npos;
        all.push_back({one.part, isText ? Value(one.value) : Value(toNumber(one.value))});
    }
    return all;
}
struct Named {
    Text name, value;
};
std::vector<Named> getNeedProArrStr(Value vector, int32_t job, bool ranges, bool filter, int32_t type) {
    std::vector<Named> all;
    for (const Attribute& one : listed(vector, job, ranges, filter, type, 1))
        all.push_back({attributeName(one.part) + ":", one.value});
    return all;
}
// Adds a list of attributes to the script's array `totals`, which is changed and returned.
ScriptValue getAllrry(ScriptValue vector, ScriptValue totals) {
    const Value more = toValue(vector);
    ScriptList* sum = shapes::listOf(totals);
    if (!sum) shapes::wrong(totals, "a list");
    sum->items.resize(std::max(sum->items.size(), more.size()));
    for (size_t i = 0; i < more.size(); ++i)
        if (double number = more.items()[i].d(); number != 0) sum->items[i] = toValue(sum->items[i]).d() + number;
    return totals;
}
ScriptValue zongArrPro(ScriptValue vectors, std::vector<ScriptValue> more) {
    for (size_t i = 0; i < more.size(); ++i) getAllrry(more[i], vectors.get(std::to_string(i)));
    return vectors;
}

// Writes each attribute in a line of its own. `value` and `name` are the colours for these two columns, here and in the
// functions below.
Text getNeedProText(std::vector<Attribute> all, Text value, Text name) {
    Text text;
    for (const Attribute& attribute : all)
        text += run(attributeName(attribute.part) + ":", name) + run(attribute.value, value) + "\n";
    return text;
}
Text getXinchenArr(Value vector, int32_t job, Text value, Text name) {
    return getNeedProText(getNeedProArr(vector, job, true, false), value, name);
}
Text getChenghaoProView(Value vector, Text heading) {
    Text lines = getXinchenArr(vector, myself().faction, valueGreen, nameYellow);
    if (lines.empty())
        for (int place : {0, 2, 4, 6, 8, 10}) lines += getNeedProText({{place, "0"}}, valueGreen, nameYellow);
    return run(heading, "#34bffe") + "\n" + lines;
}
// Calls `line` for each attribute that isn't 0, beginning with the index `from`, and writes the results in lines.
template <class F> Text eachOf(const Value& vector, int from, F line) {
    Text text;
    for (int place = from; place < static_cast<int>(vector.size()); ++place)
        if (isThere(vector, place)) text += line(place) + "\n";
    return text;
}
Text getAllPro(Value vector, Text between, Text color) {
    return eachOf(vector, 0, [&](int place) { return run(nameOf(place) + between + whole(vector[place]), color); });
}
Text getAllProColor(Value vector, Text between, Text name, Text value) {
    return eachOf(vector, 0,
                  [&](int place) { return run(nameOf(place) + between, name) + run(whole(vector[place]), value); });
}
// The blanks behind a short name of an attribute, so that the values in a column are aligned.
Text gapAfter(const Text& name) {
    constexpr int32_t shortestNames[] = {10109, 10111, 10099, 10103, 10106}, shortNames[] = {10104, 10107};
    auto isName = [&](int32_t id) { return language(id) == name; };
    if (any(shortestNames, isName)) return "    ";
    return any(shortNames, isName) ? "  " : "";
}
// Writes each attribute that isn't 0 as a text of its own: "life:    100". `name` and `value` are the colours.
Texts getProDescArr(Value vector, Text between, Text name, Text value) {
    Texts lines;
    for (int place = 0; place < static_cast<int>(vector.size()); ++place) {
        if (!isThere(vector, place)) continue;
        Text title = nameOf(place), number = padded(whole(vector[place]), 8);
        lines.push_back(run(title + between, name) + gapAfter(title) + run(number, value));
    }
    return lines;
}
Text getGaojitip(Value vector, Text name) {
    std::span<const Value> listed = vector.items();
    return eachOf(Vectors(listed.begin(), listed.begin() + std::min<ptrdiff_t>(std::ssize(listed), lastListed + 1)),
                  firstAlone, [&](int place) { return run(nameOf(place), name) + ":  " + valueAt(vector, place); });
}
Text getChongzhu(std::vector<Washed> washed, Text name) {
    Text text;
    for (const Washed& one : washed) text += run(nameOf(one.part - 1), name) + ": " + std::to_string(one.value) + "\n";
    return text;
}
// Calls `shown` for each attribute that isn't 0, except for the attacks of other classes. The two results for the
// attack are joined by "_".
template <class F> Texts needed(const Value& vector, int32_t job, F shown) {
    Texts all;
    for (int place = 0; place < static_cast<int>(vector.size()); ++place) {
        bool isAttack = place >= 2 && place < 8;
        if (isAttack && place == 2 * job && isPairThere(vector, place))
            all.push_back(shown(place) + "_" + shown(place + 1));
        if (!isAttack && isThere(vector, place)) all.push_back(shown(place));
    }
    return all;
}
Texts getFunNeedValue(Value vector, int32_t job) {
    return needed(vector, job, [&](int place) { return whole(vector[place]); });
}
Texts getFunNeedKey(Value vector, int32_t job) { return needed(vector, job, nameOf); }

// An attribute of equipment with a fixed place in the tip.
struct Line {
    int place;     // the index in a list of attributes
    int32_t name;  // the id of the text with its name
    bool isPair() const { return place > 1 && place < firstAlone; }
    bool isIn(const Value& vector) const { return isPair() ? isPairThere(vector, place) : isThere(vector, place); }
};
constexpr Line lines[] = {{0, 10109},  {1, 10111},  {2, 10079},  {4, 10100},  {6, 10101},  {8, 10075},  {10, 10076},
                          {12, 10099}, {13, 10103}, {14, 10105}, {15, 10104}, {16, 10107}, {17, 10106}, {18, 101041}};
constexpr std::span fixed(lines, 7);

// Writes what a refinement level adds to a piece of equipment. Each entry of `vector` is a list for each class of
// players, which has a list with a number for each level.
Text get_PartProper(Value vector, int32_t level) {
    Text text;
    for (int pair = 0; pair < 5; ++pair) {
        auto at = [&](int place) -> const Value& { return vector[place][myself().faction - 1][level]; };
        if (at(2 * pair).d() == 0 && at(2 * pair + 1).d() == 0) continue;
        text += language(lines[pair + 2].name) + "," + whole(at(2 * pair)) + " - " + whole(at(2 * pair + 1)) + "\n";
    }
    return text;
}

Text isShuwei(int32_t width, int32_t number, int32_t left) {
    constexpr int most = 7;
    Text text = std::to_string(number);
    return width - static_cast<int>(text.size()) > most ? text : padded(text, width, left > 0);
}
Text added(const Value& vector, const Line& line, int32_t name, const char* color) {
    if (vector.size() == 0 || !line.isIn(vector)) return "";
    Text text = " " + language(name) + padded(whole(vector[line.place]), 3);
    if (line.isPair()) text += " - " + padded(whole(vector[line.place + 1]), 3, true);
    return run(text, color);
}
// The value of an attribute, padded with blanks so that the lines of a tip are aligned.
Text alignedValue(const Value& vector, const Line& line) {
    int32_t first = toInt(vector[line.place].d()), second = toInt(vector[line.place + 1].d());
    if (!line.isPair()) return isShuwei(4, first, 0);
    return isShuwei(6, first, 0) + " - " + isShuwei(4, second, 1);
}
// Writes the attributes of a piece of equipment (`vector`), each with what enhancing and infusing add to it. If `other`
// is given, "@" marks attributes in which this piece is better than the other one, and "*" the rest. `name` and `value`
// are the colours.
Text getEqRegarr(Value vector, Value enhanced, Value infused, Text name, Text value, Value other) {
    if (vector.isNull()) return "";
    Text text;
    for (const Line& line : fixed) {
        bool isOwn = line.isIn(vector), isAdded = line.isIn(enhanced) || line.isIn(infused);
        if (!isOwn && !isAdded) continue;
        text += run(language(line.name) + ": ", name);
        if (isOwn) text += run(alignedValue(vector, line), value);
        text += added(enhanced, line, enhancement, "#ffcc00");
        int greatest = line.isPair() ? line.place + 1 : line.place;  // a pair is compared by its greater number
        if (other.size()) text += vector[greatest].d() > other[greatest].d() ? " @" : " *";
        text += added(infused, line, infusion, "#00ccff") + "\n";
    }
    return text;
}
// Further lists of attributes for the function below.
struct More {
    Value enhanced, infused, other;
};
// The value of an attribute, which may be padded with blanks so that the lines are aligned.
Text ownValue(const Value& vector, const Line& line, bool isPadded) {
    Text least = whole(vector[line.place]), most = whole(vector[line.place + 1]);
    if (!line.isPair()) return least;
    return isPadded ? padded(least, 4) + " - " + padded(most, 4, true) : least + " - " + most;
}
// Returns the values that enhancing and infusing add to an attribute. Between the two values stands a mark that says
// whether the attribute is higher than that of the piece of equipment with which this one is compared.
Text addedValues(const Value& vector, const Line& line, const More& more) {
    int last = line.place + line.isPair();
    Text mark;
    if (more.other.size()) mark = vector[last].d() > more.other[last].d() ? " @" : " *";
    return added(more.enhanced, line, enhancement, "#ffcc00") + mark + added(more.infused, line, infusion, "#00ccff");
}
// Whether this is the attack of a class of players to which the player doesn't belong. The attacks of the three classes
// are at the places 2, 4 and 6 of a list of attributes.
bool isAttackOfOthers(int place) { return place > 1 && place < 8 && place != 2 * myself().faction; }
// The list of attributes for the player's class, with 0 in place of negative numbers.
Value ownPositive(const Value& given) {
    Value own = getproperArrByFac(given);
    Vectors numbers;
    for (const Value& number : own.items()) numbers.push_back(std::max(number.d(), 0.));
    return numbers;
}
// Writes the attributes of a piece of equipment like getEqRegarr(), but with names that the script passes: `names` has
// one for each place in the list. `name` and `value` are the colours. Null as `more` writes nothing but the attributes
// of the piece itself.
Text named(const Value& given, const Texts& names, const Text& name, const Text& value, const More* more = nullptr) {
    const Value vector = ownPositive(given);
    auto title = [&](int place) {
        auto at = static_cast<size_t>(place);
        return run((at < names.size() ? names[at] : "") + ":", name);
    };
    Text text;
    for (const Line& line : fixed) {
        bool isAdded = more && (line.isIn(more->enhanced) || line.isIn(more->infused));
        if (more && isAttackOfOthers(line.place)) continue;
        if (!line.isIn(vector) && !isAdded) continue;
        text += title(line.place);
        if (line.isIn(vector)) text += run(ownValue(vector, line, more), value);
        if (more) text += addedValues(vector, line, *more);
        text += "\n";
    }
    for (int place = firstAlone; place < static_cast<int>(vector.size()); ++place)
        if (isThere(vector, place)) text += title(place) + run(valueAt(vector, place, fewerShares), value) + "\n";
    return text;
}
Text getEqRegarr1(Value vector, Texts names, Value enhanced, Value infused, Text name, Text value, Value other) {
    More more{enhanced, infused, other};
    return named(vector, names, name, value, &more);
}
Text getXinAllPro(Value vector, Texts names, Text name, Text value) { return named(vector, names, name, value); }
Text getEqShu(Value vector, Text name, Text value) {
    Text text;
    for (const Line& line : lines)
        if (line.isIn(vector))
            text += run(language(line.name) + ": ", name) +
                    run(line.isPair() ? pairOf(vector, line.place) : whole(vector[line.place]), value) + "\n";
    return text;
}
// The value of an attribute of a soul stone. Two of them are stored in hundredths: a percentage, and a number whose
// fraction is written only if the values are coloured.
Text ofStone(const Value& vector, const Line& line, bool isColored) {
    constexpr int share = 16, number = 18;
    if (line.isPair()) return pairOf(vector, line.place);
    if (line.place != share && (line.place != number || !isColored)) return whole(vector[line.place]);
    char text[32];
    std::snprintf(text, sizeof text, "%.*f", isColored ? 2 : 1, vector[line.place].d() / 100);
    return line.place == share ? Text(text) + "%" : text;
}
Text getGemShuXing(Value force, Value vector, Text value) {
    constexpr int32_t inner = 102871;
    const Value& own = force[myself().faction - 1];
    Text text;
    if (own.d() > 0) text = language(inner) + "：" + run(whole(own), value);
    for (const Line& line : lines)
        if (line.isIn(vector)) text += language(line.name) + "：" + run(ofStone(vector, line, !value.empty()), value);
    return text;
}
Text get_MobileEqRegarr(Value vector) {
    Text text;
    for (const Line& line : fixed)
        if (isThere(vector, line.place))
            text += run(language(line.name) + ": ", labelWhite) + "0 - 0" + (line.place < 10 ? "\n" : "");
    return text;
}
Texts bare(const Value& vector) {
    Texts all;
    for (const Line& line : fixed)
        if (line.isIn(vector)) all.push_back(line.isPair() ? pairOf(vector, line.place) : whole(vector[line.place]));
    return all;
}
Text getMobileEqReg(Value vector) {
    Text text;
    for (const Text& line : bare(vector)) text += line + "\n";
    return text;
}
int32_t getMobileEqReg1(Value vector) { return static_cast<int32_t>(bare(vector).size()); }
Texts getEqRegArr(Value vector) {
    Texts all;
    for (const Line& line : std::span(lines, 12))
        all.push_back(line.isPair() ? pairOf(vector, line.place) : whole(vector[line.place]));
    return all;
}
std::vector<bool> getMobilezhu(Value vector) {
    std::vector<bool> all(std::max<size_t>(vector.size(), 18));
    for (size_t place = 0; place < all.size(); ++place) all[place] = isThere(vector, static_cast<int>(place));
    return all;
}

// The following functions write attributes into labels, one into each. The attributes for which there are no labels
// left are omitted.
using Labels = std::vector<UILabel*>;
// The indices of the attributes that get a label. Without `ofTips` the attacks of other classes are left out.
template <bool ofTips> std::vector<int> rowsOf(const Value& vector) {
    std::vector<int> all;
    for (const Line& line : fixed) {
        bool isOther = !ofTips && isAttackOfOthers(line.place);
        bool isSecond = !ofTips && line.place == 10 && isPairThere(vector, 8);  // both defences share a row
        if (!isOther && !isSecond && line.isIn(vector)) all.push_back(line.place);
    }
    for (int place = firstAlone; place < static_cast<int>(vector.size()); ++place)
        if (isThere(vector, place)) all.push_back(place);
    return all;
}
template <bool ofTips, class F> void fill(const Value& vector, const Labels& labels, F shown) {
    std::vector<int> rows = rowsOf<ofTips>(vector);
    for (size_t i = 0; i < std::min(rows.size(), labels.size()); ++i)
        if (labels[i]) labels[i]->text(shown(rows[i]));
}
auto nameIn(const Texts& names) {
    return [&](int place) { return (place < std::ssize(names) ? names[static_cast<size_t>(place)] : "") + "："; };
}
auto valueIn(const Value& vector, int lastShare = fewerShares) {
    return [&vector, lastShare](int place) {
        return place > 1 && place < firstAlone ? pairOf(vector, place) : valueAt(vector, place, lastShare);
    };
}
void TipsgetwenziHeArr(Value vector, Labels labels, Texts names) { fill<true>(vector, labels, nameIn(names)); }
void TipsgetshuxingHeArr(Value vector, Labels labels) { fill<true>(vector, labels, valueIn(vector, allShares)); }
void getwenziHeArr(Value vector, Labels labels, Texts names) { fill<false>(vector, labels, nameIn(names)); }
void getshuxingHeArr(Value vector, Labels labels) { fill<false>(vector, labels, valueIn(vector)); }
void getzongHeArr(Value vector, Labels labels, Texts names) {
    fill<false>(vector, labels, [&](int place) { return nameIn(names)(place) + valueIn(vector)(place); });
}

// The attributes for the player's class, minus those in `less`.
Vectors sumOf(const Value& vector, const Value& less = {}) {
    Vectors sum(std::max<size_t>(vector.size(), firstAlone), Value(0));
    auto own = [](const Value& entry) { return entry.kind() == Value::List ? entry[myself().faction - 1].i() : 0; };
    for (size_t i = 0; i < vector.size(); ++i) sum[i] = own(vector.items()[i]) - own(less[static_cast<int64_t>(i)]);
    return sum;
}
Vectors getBossJiFenTips(Value vector) { return sumOf(vector); }
Vectors getAllProperty(Value rows, int32_t level) { return sumOf(rows[level - 1]["property"]); }
Vectors getAllPropertys(Value rows, int32_t level, int32_t before) {
    const Value &now = rows[level - 1]["property"], &then = rows[before - 1]["property"];
    return now.isNull() || then.isNull() ? sumOf({}) : sumOf(now, then);
}
Vectors getYuanPro(Value vector, Value more, int32_t job) {
    Vectors sum(vector.items().begin(), vector.items().end());
    for (size_t i = 0; i < sum.size(); ++i)
        if (const Value& one = more[static_cast<int64_t>(i)][job - 1]; one.d() != 0) sum[i] = sum[i].d() + one.d();
    return sum;
}

// The functions from here on describe the bonuses for wearing several pieces of a set.
using Worn = ItemSuits::AsTold;
constexpr int32_t wornParts[] = {1, 2, 3, 4, 5, 6, 7, 8, 9, 11};

Value propertyOf(const Value& row, int32_t job) {
    return row.isNull() ? Value() : getproperArrByFac(row["property"], ownClass(job));
}
Value getTaoZhuangProArr(int32_t level, int32_t job) { return propertyOf(table("level_suit")[level], job); }
Value getQhArr(int32_t level, int32_t job) { return propertyOf(table("equiplvl_suit")[level], job); }
Text getEqallTips(Value vector) {
    return getEqRegarr(vector, {}, {}, labelWhite, {}, {}) + getGaojitip(vector, labelWhite);
}
Text getEqRegbyfun(Value vector, int32_t job) {
    return getEqRegarr(getproperArrByFac(vector, job), {}, {}, labelWhite, {}, {});
}
Text getEqlvl(int32_t level, int32_t job) { return getEqallTips(getTaoZhuangProArr(level, job)); }
Text enhancedLines(const Value& row, int32_t job, const Text& color) {
    return getNeedProText(getNeedProArr(propertyOf(row, job), ownClass(job)), color, nameYellow);
}
Text getEqlvlsuit(int32_t level, int32_t job, Text color, Value rows) {
    return enhancedLines((rows.isNull() ? table("equiplvl_suit") : rows)[level], job, color);
}

// A bonus that the player gets when he wears `needed` pieces of at least this level.
struct Step {
    int32_t level = 0, needed = 0;
    std::vector<int32_t> parts;  // the parts of the body with such a piece
    Text name, lines[2];         // the attributes, in the colours for a reached bonus and for the next one
    std::span<const int32_t> places = wornParts;  // the parts that count
    bool isReached() const { return std::ssize(parts) >= needed; }
};
Text shown(const Step& step, bool isNext) {
    Text text = run(step.name, titleOrange) +
                run("  (" + std::to_string(step.parts.size()) + "/" + std::to_string(step.needed) + ")", titleOrange) +
                "\n";
    for (int32_t part : step.places)
        text += colored(has(step.parts, part) ? wornGreen : missingGrey, languageList(10116, part)).markup +
                "&nbsp;&nbsp;" + (part == 5 ? "\n" : "");
    return text + (step.places.empty() ? "" : "\n") + step.lines[isNext] + "\n";
}
// Returns two texts. The first describes the best bonus that the player has reached, and is "0" if there is none. The
// second describes the next one. With `fromFirst` the first bonus is treated as reached.
Texts progress(std::vector<Step> steps, bool fromFirst = false) {
    constexpr int32_t highestLevel = -2220;
    sortBy(steps, [](const Step& step) { return step.level; });
    size_t after = steps.size();
    while (after && !steps[after - 1].isReached()) --after;
    if (fromFirst && !after) after = std::min<size_t>(1, steps.size());
    return {after ? shown(steps[after - 1], false) : "0",
            after < steps.size() ? shown(steps[after], true) : run(language(highestLevel), valueGreen)};
}
std::vector<int32_t> partsOf(const Worn& worn, int32_t level) {
    std::vector<int32_t> parts;
    for (const auto& piece : worn)
        if (piece && has(wornParts, piece->part) && piece->uselvl >= level) parts.push_back(piece->part);
    return parts;
}
Texts eqTaoZhuang(Worn worn, int32_t type) {
    constexpr int32_t stepName = 101240;
    std::vector<Step> steps;
    for (const LevelSuits::Step& step : LevelSuits::steps(static_cast<LevelSuits::Kind>(std::clamp(type, 1, 3))))
        steps.push_back({step.level,
                         step.needed,
                         partsOf(worn, step.level),
                         language(stepName, zhuanHuan(step.level)),
                         {getXinchenArr(step.property, myself().faction, valueGreen, nameYellow),
                          getXinchenArr(step.property, myself().faction, notReachedGrey, nameYellow)}});
    return progress(std::move(steps));
}
// The parts of the body that count for a bonus, each with its level.
using Levels = std::vector<std::pair<int32_t, int32_t>>;
template <class F>
std::vector<Step> stepsOf(LevelSuits::Kind kind, const Levels& have, std::span<const int32_t> places, F lineOf) {
    std::vector<Step> steps;
    for (const LevelSuits::Step& row : LevelSuits::steps(kind)) {
        Step step{row.level, row.needed, {}, row.name, {lineOf(*row.row, valueGreen), lineOf(*row.row, notReachedGrey)},
                  places};
        for (auto [part, level] : have)
            if (level >= row.level) step.parts.push_back(part);
        steps.push_back(std::move(step));
    }
    return steps;
}
Texts baoShiTaoZhuang(bool fromFirst, std::optional<std::vector<std::shared_ptr<GemVO>>> stones) {
    Levels have;
    for (const auto& stone : stones ? *stones : myself().baoshiPart)
        if (stone) have.push_back({0, stone->equip_lvl});
    auto lineOf = [](const Value& row, const Text& color) { return enhancedLines(row, 0, color); };
    return progress(stepsOf(LevelSuits::Stones, have, {}, lineOf), fromFirst);
}
constexpr int32_t lessDamage = 102809;
Texts xingChenTaoZhuang(Worn worn) {
    static constexpr int32_t stars[] = {15, 17, 18, 16, 12};
    Levels have;
    for (const auto& piece : worn)
        if (piece && has(stars, piece->part)) have.push_back({piece->part, piece->jielvl});
    return progress(stepsOf(LevelSuits::Stars, have, stars, [](const Value& row, const Text& color) {
        return run(language(lessDamage), nameYellow) + run(shortPercent(row.d("sub_damage")), color);
    }));
}
// Describes all bonuses of a set, one below the other: its name, how many pieces the player wears and needs, and the
// attributes. Bonuses that he hasn't reached are grey. `type` is the kind of the set, from 1 to 3.
Text eqTaoZhuangNew(Worn worn, int32_t type, int32_t job) {
    constexpr int32_t heading = 21490, explanations[] = {21491, 21506, 215430};
    constexpr int32_t highestQuality = 5;
    if (job <= 0) job = myself().faction;
    auto kind = static_cast<LevelSuits::Kind>(std::clamp(type, 1, 3));
    auto levels = LevelSuits::levelsOf(kind, worn);
    Text text;
    int32_t quality = 0;
    for (const LevelSuits::Step& bonus : LevelSuits::steps(kind)) {
        int32_t wornPieces = LevelSuits::counted(kind, bonus, levels);
        bool isReached = wornPieces >= bonus.needed;
        Text valueColor = isReached ? valueGreen : notReachedGrey, nameColor = isReached ? nameYellow : notReachedGrey;
        quality = std::min(quality + 1, highestQuality);  // each name has the colour of the next quality of items
        Text name = run(bonus.name, ColorUtil::getColorStr(ColorUtil::getStrByColor(quality)));
        Text count = "(" + std::to_string(wornPieces) + "/" + std::to_string(bonus.needed) + ")";
        text += language(heading, name) + run(count, valueColor) + "\n" +
                getXinchenArr(bonus.property, job, valueColor, nameColor) + "\n";
    }
    return text + language(explanations[kind - 1]);
}
// Describes the bonuses for enhancing several parts of the body to the same level, for the player or for his heroes.
// The tables have a row for each level. Returns two texts: for the best bonus that is reached, and for the next one.
Texts partRegTaoZuang(std::vector<EquptPart> enhancedParts, int32_t job, bool ofPlayer) {
    constexpr int32_t nameForPlayer = 10061, nameForHeroes = 100161;
    std::vector<Step> bonuses;
    for (const auto& [levelKey, row] : (ofPlayer ? table("equiplvl_suit") : table("herolvl_suit")).fields()) {
        int32_t level = levelKey.i();
        Step bonus{.level = level,
                   .needed = row.i("count"),
                   .parts = {},
                   .name = language(ofPlayer ? nameForPlayer : nameForHeroes, level),
                   .lines = {enhancedLines(row, job, valueGreen), enhancedLines(row, job, notReachedGrey)}};
        for (const EquptPart& place : enhancedParts)
            if (has(wornParts, place.part) && place.reglvl >= level) bonus.parts.push_back(place.part);
        bonuses.push_back(std::move(bonus));
    }
    return progress(std::move(bonuses));
}
Value getAllEqMianDengji(Worn worn) {
    Value all = Value::object();
    for (const Value::Field& row : table("level_suit").fields()) {
        Vectors parts;
        for (int32_t part : partsOf(worn, row.key.i())) parts.push_back(part);
        all.set(row.name(), Value::object({{"num", parts}, {"lvl", row.value.i("count")}}));
    }
    return all;
}
// The player wears two rings and two gloves. Both pieces have the number of the first part, 4 or 6, so the places 5 and
// 7 count only if there are two. Returns 1 in this case, and else -1.
int32_t isDouble(int32_t place, std::vector<int32_t> parts) {
    return std::ranges::count(parts, place - 1) == 2 ? 1 : -1;
}
bool isCounted(const std::vector<int32_t>& parts, int32_t place) {
    return place == 5 || place == 7 ? isDouble(place, parts) > 0 : has(parts, place);
}
// The best bonus that the player has reached, and the next one.
struct Reached {
    std::optional<Step> now, next;
};
Reached reachedBy(const Worn& worn) {
    Reached found;
    for (const LevelSuits::Step& row : LevelSuits::steps(LevelSuits::Worn)) {
        Step step{row.level, row.needed, partsOf(worn, row.level), zhuanHuan(row.level)};
        if (step.isReached()) found.now = step;
        else if (!found.next) found.next = step;
    }
    return found;
}
Text countOf(const Step& step) {
    return language(101240, step.name) + "  (" + std::to_string(step.parts.size()) + "/" + std::to_string(step.needed) +
           ")";
}
constexpr int32_t partNames = 10116;  // a list with the names of the parts of the body
// Describes a bonus: the number of pieces, the parts of the body with a piece that counts, and the attributes.
Text bonusText(const Step& bonus, int32_t job, const Text& color) {
    constexpr int32_t lastInLine = 5;
    Text parts;
    for (int32_t place : wornParts)
        parts += run(languageList(partNames, place) + "  ", isCounted(bonus.parts, place) ? wornGreen : missingGrey) +
                 (place == lastInLine ? "\n" : "");
    return run(countOf(bonus), titleOrange) + "\n" + parts + "\n" +
           colored(color, Html::of(getEqlvl(bonus.level, job))).markup + "\n";
}
// Describes the best bonus that the player has reached by the levels of his equipment, and the next one.
Text getJiejiArr(Worn worn, int32_t job) {
    constexpr int32_t heading = 101239, nextOne = 101247;
    Reached found = reachedBy(worn);
    Text text = run(language(heading), "#f40afd") + "\n";
    if (found.now) text += bonusText(*found.now, job, valueGreen);
    if (found.now && found.next) text += run(language(nextOne), titleOrange) + "\n";
    if (found.next) text += bonusText(*found.next, job, notReachedGrey);
    return MakeLeading(Html::of(text), 6);
}
// Describes a bonus for the levels of the player's equipment in a record, from which a script writes its own tip. This
// is the best bonus that the player has reached, or else the first one.
Value newTaoZhuangTips(Worn worn, int32_t job) {
    constexpr int32_t heading = 101239;
    Reached found = reachedBy(worn);
    Value tips = Value::object({{"str1", language(heading)}});
    const auto& step = found.now ? found.now : found.next;
    if (!step) return tips;
    Vectors places, attributes;
    for (int32_t place : wornParts)
        places.push_back(
            Value::object({{"name", languageList(partNames, place)}, {"ishave", isCounted(step->parts, place)}}));
    for (const Attribute& attribute : getNeedProArr(getTaoZhuangProArr(step->level, job), ownClass(job)))
        attributes.push_back(Value::object({{"part", attribute.part}, {"value", attribute.value}}));
    tips.set("num", static_cast<int64_t>(step->parts.size()));
    tips.set("maxnum", step->needed);
    tips.set("str2", countOf(*step));
    tips.set("tabArr", places);
    tips.set("proArr", attributes);
    return tips;
}
// Describes the bonus for wearing the five treasures of the stars (星辰) with at least this level: which of them the
// player wears, and by how much the bonus reduces damage. `isActive` means that he has the bonus.
Text isTipTools(Worn worn, int32_t level, bool isActive) {
    constexpr int32_t heading = 102800, stepName = 102801, treasureNames = 102802, active = 200142, notActive = 20030;
    constexpr int32_t treasureParts[] = {15, 16, 17, 18, 12};
    Text treasures;
    int32_t count = 0;
    for (size_t i = 0; i < std::size(treasureParts); ++i) {
        bool counts = any(worn, [&](const auto& piece) {
            return piece && piece->part == treasureParts[i] && piece->equip_lvl >= level;
        });
        if (counts) ++count;
        treasures += run(languageList(treasureNames, i) + " ", counts ? wornGreen : missingGrey);
    }
    Text text = run(language(heading), "#f40afd") + "\n" + run(language(stepName, level, count), titleOrange) +
                run(language(isActive ? active : notActive), labelWhite) + "\n" + treasures + "\n";
    if (int32_t damage = table("shenlu_ex")[level].i("sub_damage"); damage > 0)
        text += run(language(lessDamage), labelWhite) + run(percent(damage), wornGreen) + "\n";
    return MakeLeading(Html::of(text), 6);
}
Text getVipTips(int32_t level) {
    constexpr int32_t top = 10;
    auto lineOf = [](int32_t of, const char* color) {
        Vectors vector(2, Value(0));  // the table leaves out life and mana
        for (const Value& number : table("VIP")["vip_item"][of]["property"].items()) vector.push_back(number);
        return getEqRegarr(vector, {}, {}, color, {}, {});
    };
    return (level ? lineOf(level, valueGreen) + "\n" : "") + (level < top ? lineOf(level + 1, "#ff0000") : "");
}

// The remaining functions write levels and other numbers as words.
constexpr int32_t rebirth = 14004;
Text tranLvlToStr(int32_t level) {
    constexpr const char* stages[] = {"一", "二", "三", "四", "五", "六", "七", "八"};
    constexpr int32_t step = 1016250, steps = 6, none = 1000;
    int32_t passed = std::clamp(level - none - 1, 0, steps * 8 - 1);
    return stages[passed / steps] + language(rebirth) + std::to_string(passed % steps + 1) + language(step);
}
Text getlvlStr(int32_t level) { return std::to_string(level % 1000) + (level < 1000 ? "级" : language(rebirth)); }
template <int32_t list> Text wordOf(int32_t place) { return languageList(list, static_cast<size_t>(place)); }
Text numberToZh(int32_t number) {
    Text word = wordOf<190014>(number);
    return word.empty() ? "null" : word;
}
Text oneOf(const char* const (&words)[3], int32_t place) { return place >= 0 && place < 3 ? words[place] : ""; }
Text getPkStateStr(int32_t result) { return oneOf({"胜", "平", "负"}, result); }
Text getZhenyingName(int32_t camp) { return oneOf({"无", "朱雀", "青龙"}, camp); }
Text getuserhpmp() {
    const PlayerData& me = myself();
    auto line = [](int32_t name, int64_t now, int64_t most) {
        return run(language(name) + ": ", valueGreen) + run(std::to_string(now) + "/" + std::to_string(most));
    };
    return line(lines[0].name, me.hp, me.maxhp) + "\n" + line(lines[1].name, me.mp, me.maxmp);
}
Text getImgLab(Text id, int32_t width, int32_t height) {
    return "<img src = '" + Html(id).markup + "' width = '" + std::to_string(width) + "' height = '" +
           std::to_string(height) + "'></img>";
}

int32_t RechColor(bool isReached) { return isReached ? Color::GREEN : Color::RED; }
// The names of all fields of a record as sorted numbers.
std::vector<int32_t> sortKey(Value record) {
    std::vector<int32_t> keys;
    for (const Value::Field& field : record.fields()) keys.push_back(field.key.i());
    std::ranges::sort(keys);
    return keys;
}

const Offer<getChenghaoProView, get_PartProper, TipsgetwenziHeArr, TipsgetshuxingHeArr, getwenziHeArr, getshuxingHeArr,
            getzongHeArr, getBossJiFenTips, getAllProperty, getAllPropertys, getYuanPro, getEqallTips, getEqRegbyfun,
            getVipTips, getAllEqMianDengji, isDouble, getJiejiArr, newTaoZhuangTips, isTipTools, isShuwei,
            get_MobileEqRegarr, getMobileEqReg, getMobileEqReg1, getEqRegArr, getMobilezhu, getGemShuXing, getXinAllPro,
            getGaojitip, getChongzhu, getAllrry, zongArrPro, xingChenTaoZhuang, tranLvlToStr, getlvlStr, numberToZh,
            getPkStateStr, getZhenyingName, getuserhpmp, RechColor, sortKey>
    texts("TooTipsUtil");
const OfferAs words[] = {
    {"TooTipsUtil.getZhuanShengName", zhuanHuan},
    {"TooTipsUtil.getAllEqlvl", zhuanHuan},
    {"TooTipsUtil.getZhuanShengStr", wordOf<21492>},
    {"TooTipsUtil.getzhuanColorStr", wordOf<215507>},
    {"TooTipsUtil.getLCzyName", [](int32_t camp) { return language(215486 + camp); }},
    {"TooTipsUtil.getTequanStr", [](int32_t level) { return wordOf<215405>(level - 1); }},
    {"TooTipsUtil.get_TejieRefineProper", [](Value, int32_t) { return ""; }},  // refining rings adds no attributes
    {"TooTipsUtil.getStringNum", [](int32_t number) { return std::to_string(number); }},
};
const OfferAs withDefaults[] = {
    {"TooTipsUtil.getproperArrByFac", getproperArrByFac, 0},
    {"TooTipsUtil.getChangePro", getChangePro, 0},
    {"TooTipsUtil.getChangePro2", getChangePro2},
    {"TooTipsUtil.getNeedProArr", numbered, 1, true, true, 0, 1},
    {"TooTipsUtil.getNeedProArrStr", getNeedProArrStr, 1, true, true, 0},
    {"TooTipsUtil.getProNameValue", getProNameValue},
    {"TooTipsUtil.changeArrProry", changeArrProry, nullptr},
    {"TooTipsUtil.baoShiTaoZhuang", baoShiTaoZhuang, false, nullptr},
    {"TooTipsUtil.eqTaoZhuangNew", eqTaoZhuangNew, 1, -1},
    {"TooTipsUtil.getNeedProText", getNeedProText, valueGreen, nameYellow},
    {"TooTipsUtil.getXinchenArr", getXinchenArr, valueGreen, nameYellow},
    {"TooTipsUtil.getAllPro", getAllPro, ": ", ""},
    {"TooTipsUtil.getAllProColor", getAllProColor, ": ", "#d3a861", "#e5e1c3"},
    {"TooTipsUtil.getProDescArr", getProDescArr, ": ", "#d3a861", "#e5e1c3"},
    {"TooTipsUtil.getFunNeedValue", getFunNeedValue, 1},
    {"TooTipsUtil.getFunNeedKey", getFunNeedKey, 1},
    {"TooTipsUtil.getEqRegarr", getEqRegarr, nullptr, nullptr, labelWhite, "", nullptr},
    {"TooTipsUtil.getEqRegarr1", getEqRegarr1, nullptr, nullptr, "#c8a771", "", nullptr},
    {"TooTipsUtil.getEqShu", getEqShu, labelWhite, ""},
    {"TooTipsUtil.eqTaoZhuang", eqTaoZhuang, 1},
    {"TooTipsUtil.partRegTaoZuang", partRegTaoZuang, 0, true},
    {"TooTipsUtil.getTaoZhuangProArr", getTaoZhuangProArr, 1},
    {"TooTipsUtil.getQhArr", getQhArr, 1},
    {"TooTipsUtil.getEqlvl", getEqlvl, 1},
    {"TooTipsUtil.getEqlvlsuit", getEqlvlsuit, 1, valueGreen, nullptr},
    {"TooTipsUtil.getImgLab", getImgLab, 10},
};

}  // namespace
