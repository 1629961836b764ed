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

constexpr int32_t currencies = 50, lastKind = 10000;  // behind it gems are exchanged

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

int32_t HeChengGan::most(const Value& recipe) {
    const Value &needs = recipe["item_id"], &amounts = recipe["amount"];
    int32_t more = needs[1].i() == needs[0].i() ? amounts[1].i(1) : 0;  // some take the same thing twice
    int64_t times = held(needs[0]) / std::max(amounts[0].i() + more, 1);
    auto limit = [&](int64_t amount, int64_t price) {
        if (price > 0) times = std::min(times, amount / price);
    };
    if (int32_t second = needs[1].i()) {
        // Nothing that he wears.
        limit(second < currencies ? MoneyUtil::haveMoenyNum(second) : heldOf(second), amounts[1].i());
    } else if (recipe.i("gold") > 0) limit(MoneyUtil::haveMoenyNum(MoneyUtil::Yuanbao), recipe.i("gold"));
    else limit(MoneyUtil::haveMoenyNum(MoneyUtil::Money), recipe.i("copper"));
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
