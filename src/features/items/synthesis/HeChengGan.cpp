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

namespace {

constexpr int32_t lastKind = 10000;  // behind it gems are exchanged

// "3|戒指": a number and a name.
std::pair<int32_t, std::string> labelOf(const std::string& text) {
    auto parts = split(text, '|');
    return {Value(parts[0]).i(), std::string(parts.back())};
}

int64_t held(const Value& cid) { return heldOf(cid.i()) + session<ItemDataManager>().getRoleEquptNum(cid.i()); }

bool reachHeroLvl(int32_t level, Tell tell) {
    constexpr int32_t heroTooLow = 215352, rebornTooSeldom = 215351, rebirths = 1000;  // levels above it count them
    bool isReached = any(myself().heroId, [&](const auto& hero) {
        return hero && (level > rebirths ? hero->trangeLvl >= level % rebirths : hero->lvl >= level);
    });
    if (!isReached && tell)
        Alert(level > rebirths ? language(rebornTooSeldom, level % rebirths) : language(heroTooLow, level));
    return isReached;
}
bool HeroOrPlayerLvl(int32_t level, int32_t whose, Tell tell) {
    constexpr int32_t ofHero = 1;
    return whose == ofHero ? reachHeroLvl(level, tell) : reachLvl(level, tell);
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

static std::vector<HeChengGan::Category> read(HeChengGan::Screen screen) {
    using Category = HeChengGan::Category;
    std::vector<Category> all;
    for (const Value::Field& kind : table("foundry").fields())
        for (const Value::Field& field : kind.value.fields()) {
            const Value& recipe = field.value;
            auto [id, name] = labelOf(recipe.s("dalei"));
            if (!id || recipe.i("suozaiweizhi") != screen) continue;
            auto known = std::ranges::find(all, id, &Category::id);
            if (known == all.end())
                known = all.insert(known, {id, name, {}, recipe.i("level"), recipe.i("extra_type"), screen});
            if (!has(known->kinds, kind.key.i())) known->kinds.push_back(kind.key.i());
        }
    sortBy(all, [](const Category& category) { return category.id; });
    for (Category& category : all) sortBy(category.kinds, [](int32_t kind) { return kind; });
    return all;
}

const std::vector<HeChengGan::Category>& HeChengGan::getCHdalei(Screen screen) {
    struct Catalogue : Owner {
        std::vector<Category> bag = read(Bag), outfits = read(Outfits);
    };
    auto& catalogue = session<Catalogue>();
    return screen == Bag ? catalogue.bag : catalogue.outfits;
}

bool HeChengGan::hasLevel(const Value& recipe, Tell tell) {
    return HeroOrPlayerLvl(recipe.i("level"), recipe.i("extra_type"), tell);
}

Price HeChengGan::second(const Value& recipe) {
    if (int32_t cid = recipe["item_id"][1].i()) return {cid, recipe["amount"][1].i(1)};
    int32_t ingots = recipe.i("gold");
    return ingots > 0 ? Price(MoneyUtil::Yuanbao, ingots) : Price(MoneyUtil::Money, recipe.i("copper"));
}
std::vector<Price> HeChengGan::costs(const Value& recipe, int32_t count) {
    std::vector<Price> all{{recipe["item_id"][0].i(), recipe["amount"][0].i(1)}, second(recipe)};
    for (Price& one : all) one.amount *= count;
    return all;
}

int32_t HeChengGan::most(const Value& recipe) {
    const Value &needs = recipe["item_id"], &amounts = recipe["amount"];
    int32_t more = needs[1].i() == needs[0].i() ? amounts[1].i(1) : 0;  // some take the same thing twice
    int64_t times = held(needs[0]) / std::max(amounts[0].i() + more, 1);
    Price other = second(recipe);  // nothing that he wears
    int64_t own = other.isThing() ? heldOf(other.currency) : MoneyUtil::haveMoenyNum(other.currency);
    if (other.amount > 0) times = std::min(times, own / static_cast<int64_t>(other.amount));
    return static_cast<int32_t>(std::min<int64_t>(times, 999));
}

bool HeChengGan::HeButtonXiao(int32_t id) {
    return id <= lastKind && any(kind(id).fields(), [](const Value::Field& recipe) {
               return !ItemUtil::isItemJopOrSex(recipe.key.i()) && hasLevel(recipe.value, Silently) &&
                      isHeChenBool(recipe.value);
           });
}

bool HeChengGan::showGan(Screen screen) {
    return any(getCHdalei(screen), [](const Category& category) { return any(category.kinds, HeButtonXiao); });
}
