#include "features/items/synthesis/HeChengGan.h"

#include "base/lists.h"
#include "base/text.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/SystemOpen.h"
#include "script/Offer.h"

#include <map>

namespace {

constexpr int32_t lastKind = 10000;  // kinds with higher numbers are exchanges of gems

// Splits a text such as "3|戒指" into its number and its name.
std::pair<int32_t, std::string> labelOf(const std::string& text) {
    auto parts = split(text, '|');
    return {Value(parts[0]).i(), std::string(parts.back())};
}

// How many items of a kind the player has in his bag and wears.
int64_t heldOrWorn(const Value& cid) { return heldOf(cid.i()) + session<ItemDataManager>().getRoleEquptNum(cid.i()); }

// Whether any of the player's heroes has reached a level. Numbers above 1000 stand for rebirths: 1002 is the second.
bool reachHeroLvl(int32_t level, Tell tell) {
    constexpr int32_t heroLevelNeeded = 215352, heroRebirthNeeded = 215351, firstRebirth = 1000;
    bool isRebirth = level > firstRebirth;
    int32_t rebirths = level % firstRebirth;
    bool isReached = any(myself().heroId, [&](const auto& hero) {
        return hero && (isRebirth ? hero->trangeLvl >= rebirths : hero->lvl >= level);
    });
    if (!isReached && tell) Alert(isRebirth ? language(heroRebirthNeeded, rebirths) : language(heroLevelNeeded, level));
    return isReached;
}
bool HeroOrPlayerLvl(int32_t level, int32_t owner, Tell tell) {
    constexpr int32_t hero = 1;
    return owner == hero ? reachHeroLvl(level, tell) : reachLvl(level, tell);
}
const OfferAs gates[] = {{"MapUtil.reachHeroLvl", reachHeroLvl, false},
                         {"MapUtil.HeroOrPlayerLvl", HeroOrPlayerLvl, 0, false}};

}  // namespace

const Value& HeChengGan::kind(int32_t id) { return table("foundry")[id]; }

std::string HeChengGan::nameOf(int32_t id) {
    if (id > lastKind) return "宝石兑换";
    const auto& recipes = kind(id).fields();
    return recipes.empty() ? "" : labelOf(recipes.begin()->value.s("xiaolei")).second;
}

// Collects the categories of a page, each with its kinds of recipes. The table has no list of categories: each recipe
// names the one to which it belongs.
static std::vector<HeChengGan::Category> readCategories(HeChengGan::Screen screen) {
    std::map<int32_t, HeChengGan::Category> categoriesById;
    for (const Value::Field& kind : table("foundry").fields())
        for (const Value::Field& field : kind.value.fields()) {
            const Value& recipe = field.value;
            auto [id, name] = labelOf(recipe.s("dalei"));        // the category (大类)
            bool isOnPage = recipe.i("suozaiweizhi") == screen;  // the page (所在位置)
            if (!id || !isOnPage) continue;
            HeChengGan::Category& category = categoriesById[id];
            bool isNew = category.kinds.empty();
            if (isNew) category = {id, name, {}, recipe.i("level"), recipe.i("extra_type"), screen};
            if (!has(category.kinds, kind.key.i())) category.kinds.push_back(kind.key.i());
        }
    std::vector<HeChengGan::Category> categories;
    for (auto& [id, category] : categoriesById) {
        sortBy(category.kinds, [](int32_t kind) { return kind; });
        categories.push_back(category);
    }
    return categories;
}

const std::vector<HeChengGan::Category>& HeChengGan::categoriesOf(Screen screen) {
    struct Catalogue : Owner {
        std::vector<Category> bag = readCategories(Bag), outfits = readCategories(Outfits);
    };
    auto& catalogue = session<Catalogue>();
    return screen == Bag ? catalogue.bag : catalogue.outfits;
}

bool HeChengGan::hasLevel(const Value& recipe, Tell tell) {
    return HeroOrPlayerLvl(recipe.i("level"), recipe.i("extra_type"), tell);
}

Price HeChengGan::second(const Value& recipe) {
    int32_t cid = recipe["item_id"][1].i();
    if (cid) return {cid, recipe["amount"][1].i(1)};
    int32_t ingots = recipe.i("gold");
    return ingots > 0 ? Price(MoneyUtil::Yuanbao, ingots) : Price(MoneyUtil::Money, recipe.i("copper"));
}
std::vector<Price> HeChengGan::costs(const Value& recipe, int32_t count) {
    std::vector<Price> prices{{recipe["item_id"][0].i(), recipe["amount"][0].i(1)}, second(recipe)};
    for (Price& price : prices) price.amount *= count;
    return prices;
}

// How many items the player can produce with what he has of the first material, of the second material and of money.
// Equipment that he wears only counts as the first material.
int32_t HeChengGan::most(const Value& recipe) {
    constexpr int64_t mostAtOnce = 999;
    const Value &materials = recipe["item_id"], &amounts = recipe["amount"];
    int32_t neededOfFirst = amounts[0].i();
    bool isSameItem = materials[1].i() == materials[0].i();
    if (isSameItem) neededOfFirst += amounts[1].i(1);
    int64_t count = heldOrWorn(materials[0]) / std::max(neededOfFirst, 1);

    Price other = second(recipe);
    int64_t heldOfOther = other.isThing() ? heldOf(other.currency) : MoneyUtil::haveMoenyNum(other.currency);
    if (other.amount > 0) count = std::min(count, heldOfOther / static_cast<int64_t>(other.amount));
    return static_cast<int32_t>(std::min(count, mostAtOnce));
}

bool HeChengGan::canMakeKind(int32_t id) {
    if (id > lastKind) return false;
    return any(kind(id).fields(), [](const Value::Field& recipe) {
        bool isForPlayer = !ItemUtil::isItemJopOrSex(recipe.key.i()) && hasLevel(recipe.value, Silently);
        return isForPlayer && canMake(recipe.value);
    });
}

bool HeChengGan::canMakeAny(Screen screen) {
    return any(categoriesOf(screen), [](const Category& category) { return any(category.kinds, canMakeKind); });
}
