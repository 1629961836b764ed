#include "features/forge/soulstones/NewBaoShiGan.h"

#include "features/forge/soulstones/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/ZhanDouLi.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/attributes.h"
#include "script/Offer.h"

#include <cmath>

namespace {

const Value& openLevels() { return table("system_open")["zb_baoshi"]["open_realm"]; }
const Value& levelsOf(const GemVO& stone) { return NewBaoShiGan::getBaoShiOb()["comp"][stone.part]; }

}  // namespace

const Value& NewBaoShiGan::getBaoShiOb() { return table("xinshi"); }

NewBaoShiGan::Stone NewBaoShiGan::inlaid(int row, int slot) {
    const auto& gems = session<ItemDataManager>().getContainer(SequenceUtil::hunshi);
    auto i = static_cast<size_t>(index(row, slot));
    return i < gems.size() ? std::dynamic_pointer_cast<GemVO>(gems[i]) : nullptr;
}

bool NewBaoShiGan::isOpens(int slot, Tell tell) {
    return openLevels().size() > 0 && reachLvl(openLevels()[slot].i(), tell);
}

// A text with the level or the number of rebirths that a gem slot needs. In the table, numbers above 1000 stand for
// rebirths: 1002 means two rebirths.
std::string NewBaoShiGan::requirement(int slot, int32_t levelText, int32_t rebirthsText) {
    constexpr int32_t rebirthsFrom = 1000;
    if (!openLevels().size()) return {};
    int32_t needed = openLevels()[slot].i();
    return needed > rebirthsFrom ? language(rebirthsText, needed % rebirthsFrom) : language(levelText, needed);
}

ItemDataManager::Items NewBaoShiGan::gemsFor(int slot) {
    if (!gemsInBag_) upbagItemData();
    ItemDataManager::Items fitting = *gemsInBag_;
    bool takesAllKinds = slot + 1 >= slots;
    if (!takesAllKinds) drop(fitting, [slot](const auto& gem) { return gem->part != slot + 1; });
    return fitting;
}

bool NewBaoShiGan::hasNextLevel(const GemVO& stone) { return levelsOf(stone)[stone.equip_lvl - 1].i("next_id") > 0; }

static NewBaoShiGan::Material materialOf(const Value& row, double count) {
    int32_t item = row.i("item_id");
    return {table("item")[item].s("name"), std::llround(std::ceil(count)), item};
}

// The gems that the upgrade of this gem uses up. An upgrade takes `sub_num` gems of the same level, and the inlaid gem
// is one of them. In place of the others the player can use gems of lower levels with the same total value. The value
// of a gem is `sub_num` times that of the level below, because it is made from so many. The gems of the highest levels
// are used up first.
std::optional<NewBaoShiGan::Needs> NewBaoShiGan::needsForUpgrade(const GemVO& stone) {
    const Value &levels = levelsOf(stone), &ownRow = levels[stone.equip_lvl - 1];
    if (ownRow.isNull()) return {};
    double gemsPerUpgrade = ownRow.d("sub_num");
    double missingGems = gemsPerUpgrade - static_cast<double>(stone.counts);
    double missingValue = missingGems * std::pow(gemsPerUpgrade, stone.equip_lvl);
    std::vector<Material> usedUp;
    for (int32_t level = stone.equip_lvl; level > 0; --level) {
        const Value& row = levels[level - 1];
        double valueOfGem = std::pow(row.d("sub_num"), level);
        auto held = static_cast<double>(heldOf(row.i("item_id")));
        if (valueOfGem > 0 && held * valueOfGem >= missingValue) {
            usedUp.push_back(materialOf(row, missingValue / valueOfGem));
            return Needs{true, usedUp};
        }
        if (held) usedUp.push_back(materialOf(row, held));
        missingValue -= held * valueOfGem;
    }
    return Needs{false, {materialOf(levels[0], missingValue / gemsPerUpgrade)}};
}

bool NewBaoShiGan::canPayUpgrade(const GemVO& stone) {
    auto needs = needsForUpgrade(stone);
    return needs && needs->isPaid;
}

bool NewBaoShiGan::singleXianQ(int row, int slot) {
    Stone inlaidGem = inlaid(row, slot);
    int32_t inlaidLevel = inlaidGem ? inlaidGem->equip_lvl : 0;
    return any(gemsFor(slot), [&](const auto& item) {
        auto* gem = dynamic_cast<const GemVO*>(item.get());
        return gem && gem->equip_lvl > inlaidLevel && reachLvl(gem->uselvl, Silently);
    });
}

bool NewBaoShiGan::dankongBoo(int row, int slot) {
    if (!isOpens(slot, Silently)) return false;
    Stone gem = inlaid(row, slot);
    if (!gem) return singleXianQ(row, slot);
    if (!hasNextLevel(*gem)) return false;
    return singleXianQ(row, slot) || canPayUpgrade(*gem);
}

bool NewBaoShiGan::SingAward(int row) {
    for (int slot = 0; slot < slots; ++slot)
        if (dankongBoo(row, slot)) return true;
    return false;
}

bool NewBaoShiGan::isAwardBaoBoo() {
    upbagItemData();
    for (int row = 0; row < AllPart; ++row)
        if (SingAward(row)) return true;
    return false;
}

Value NewBaoShiGan::getAllPro() {
    Value sum = Value::list();
    for (const auto& gem : session<ItemDataManager>().getContainer(SequenceUtil::hunshi))
        if (gem) MoreUtil::addPro(sum, getproperArrByFac(gem->property));
    return sum;
}

namespace {

// For scripts.
using Rules = NewBaoShiGan;
const Offer<&Rules::isOpens, &Rules::getOpenLvl, &Rules::kongWeiLvl, &Rules::upbagItemData, &Rules::singleXianQ,
            &Rules::dankongBoo, &Rules::SingAward, &Rules::isAwardBaoBoo, &Rules::getAllPro, &Rules::getBaoShiOb,
            &Rules::AllPart>
    stoneRules;
bool canUpgrade(std::optional<Rules::Stone> gem) { return gem && *gem && Rules::canPayUpgrade(**gem); }
// With `isPaid` the gems that the upgrade uses up, or an empty list if the player has too few. Without `isPaid` the
// missing gems, or an empty list if he has enough.
template <bool isPaid> std::vector<Rules::Material> needed(int row, int slot) {
    Rules::Stone gem = Rules::inlaid(row, slot);
    auto needs = gem ? Rules::needsForUpgrade(*gem) : std::nullopt;
    bool isWanted = needs && needs->isPaid == isPaid;
    return isWanted ? needs->things : std::vector<Rules::Material>();
}
const OfferAs moreStoneRules[] = {
    {"NewBaoShiGan.IsAllShow",
     [] {
         SendEvent(Events::r_hunshigantan);
         return session<Rules>().isAwardBaoBoo();
     }},
    {"NewBaoShiGan.IsXianQ", [](int row, int slot) { return Rules::inlaid(row, slot) != nullptr; }},
    {"NewBaoShiGan.isHaveUpLvlItem", [](Rules::Stone stone) { return stone && Rules::hasNextLevel(*stone); }},
    {"NewBaoShiGan.isUpLevel", canUpgrade},
    {"NewBaoShiGan.singleUPlvl", [](int row, int slot) { return canUpgrade(Rules::inlaid(row, slot)); }},
    {"NewBaoShiGan.singUpLvleNum", needed<true>},
    {"NewBaoShiGan.needItemNumb", needed<false>},
    {"NewBaoShiGan.isMaxLvl",
     [](int row, int slot) {
         Rules::Stone stone = Rules::inlaid(row, slot);
         return !stone || Rules::hasNextLevel(*stone);
     }},
    {"NewBaoShiGan.getBaoBag", [] { return session<ItemDataManager>().getBagitemBytype(ItemConst::GEM); }},
    {"NewBaoShiGan.bagItemArr", Told{[] { return session<Rules>().gemsFor(Rules::slots); }}},
    {"GlobalVar.arrhunpart=", [](int32_t part) { session<Rules>().arrhunpart = part; }},
    {"GlobalVar.hunItemPart=", [](int32_t slot) { session<Rules>().hunItemPart = slot; }},
};
const Offer<&Rules::arrhunpart, &Rules::hunItemPart> shownSlot("GlobalVar");

const PowerSource gems(ZhanDouLi::Gems, [] { return ZhanDouLi::eqZhanli(NewBaoShiGan::getAllPro()); });
const RedDot stonesWait("zb_zhuzao", 2, [] { return session<NewBaoShiGan>().isAwardBaoBoo(); });

}  // namespace
