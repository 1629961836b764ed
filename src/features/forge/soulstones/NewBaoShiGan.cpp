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
    const auto& all = session<ItemDataManager>().getContainer(SequenceUtil::hunshi);
    auto place = static_cast<size_t>(index(row, slot));
    return place < all.size() ? std::dynamic_pointer_cast<GemVO>(all[place]) : nullptr;
}

bool NewBaoShiGan::isOpens(int slot, Tell tell) {
    return openLevels().size() > 0 && reachLvl(openLevels()[slot].i(), tell);
}

std::string NewBaoShiGan::requirement(int slot, int32_t level, int32_t rebirths) {
    if (!openLevels().size()) return {};
    int32_t needed = openLevels()[slot].i();
    return needed > 1000 ? language(rebirths, needed % 1000) : language(level, needed);
}

ItemDataManager::Items NewBaoShiGan::setPartBag(int slot) {
    if (!bagItemArr_) upbagItemData();
    ItemDataManager::Items fitting = *bagItemArr_;
    drop(fitting, [&](const auto& stone) { return slot + 1 < slots && stone->part != slot + 1; });
    return fitting;
}

bool NewBaoShiGan::isHaveUpLvlItem(const GemVO& stone) { return levelsOf(stone)[stone.equip_lvl - 1].i("next_id") > 0; }

// Each level is worth as many of the first one as it takes to make it. The highest are used up first.
std::optional<NewBaoShiGan::Needs> NewBaoShiGan::canShenJidata(const GemVO& stone) {
    const Value &levels = levelsOf(stone), &own = levels[stone.equip_lvl - 1];
    if (own.isNull()) return {};
    double times = own.d("sub_num");
    double needed = (times - static_cast<double>(stone.counts)) * std::pow(times, stone.equip_lvl);
    auto some = [](const Value& row, double count) {
        int32_t item = row.i("item_id");
        return Material{table("item")[item].s("name"), std::llround(std::ceil(count)), item};
    };
    std::vector<Material> spent;
    for (int32_t level = stone.equip_lvl; level > 0; --level) {
        const Value& row = levels[level - 1];
        double each = std::pow(row.d("sub_num"), level);
        auto held = static_cast<double>(heldOf(row.i("item_id")));
        bool isEnough = held * each >= needed && each > 0;
        if (isEnough || held) spent.push_back(some(row, isEnough ? needed / each : held));
        if (isEnough) return Needs{true, spent};
        needed -= held * each;
    }
    return Needs{false, {some(levels[0], needed / times)}};
}

bool NewBaoShiGan::isUpLevel(const GemVO& stone) {
    auto needs = canShenJidata(stone);
    return needs && needs->isPaid;
}

bool NewBaoShiGan::singleXianQ(int row, int slot) {
    Stone now = inlaid(row, slot);
    return any(setPartBag(slot), [&](const auto& stone) {
        auto* gem = dynamic_cast<const GemVO*>(stone.get());
        return gem && gem->equip_lvl > (now ? now->equip_lvl : 0) && reachLvl(gem->uselvl, Silently);
    });
}

bool NewBaoShiGan::dankongBoo(int row, int slot) {
    if (!isOpens(slot, Silently)) return false;
    Stone now = inlaid(row, slot);
    return !now ? singleXianQ(row, slot) : isHaveUpLvlItem(*now) && (singleXianQ(row, slot) || isUpLevel(*now));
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
    for (const auto& stone : session<ItemDataManager>().getContainer(SequenceUtil::hunshi))
        if (stone) MoreUtil::addPro(sum, getproperArrByFac(stone->property));
    return sum;
}

namespace {

using Rules = NewBaoShiGan;
const Offer<&Rules::isOpens, &Rules::getOpenLvl, &Rules::kongWeiLvl, &Rules::upbagItemData, &Rules::singleXianQ,
            &Rules::dankongBoo, &Rules::SingAward, &Rules::isAwardBaoBoo, &Rules::getAllPro, &Rules::getBaoShiOb,
            &Rules::AllPart>
    stoneRules;
bool canRise(std::optional<Rules::Stone> stone) { return stone && *stone && Rules::isUpLevel(**stone); }
// What an upgrade takes, or what is missing for it.
template <bool isPaid> std::vector<Rules::Material> needed(int row, int slot) {
    Rules::Stone stone = Rules::inlaid(row, slot);
    auto needs = stone ? Rules::canShenJidata(*stone) : std::nullopt;
    return needs && needs->isPaid == isPaid ? needs->things : std::vector<Rules::Material>();
}
const OfferAs moreStoneRules[] = {
    {"NewBaoShiGan.IsAllShow",
     [] {
         SendEvent(Events::r_hunshigantan);
         return session<Rules>().isAwardBaoBoo();
     }},
    {"NewBaoShiGan.IsXianQ", [](int row, int slot) { return Rules::inlaid(row, slot) != nullptr; }},
    {"NewBaoShiGan.isHaveUpLvlItem", [](Rules::Stone stone) { return stone && Rules::isHaveUpLvlItem(*stone); }},
    {"NewBaoShiGan.isUpLevel", canRise},
    {"NewBaoShiGan.singleUPlvl", [](int row, int slot) { return canRise(Rules::inlaid(row, slot)); }},
    {"NewBaoShiGan.singUpLvleNum", needed<true>},
    {"NewBaoShiGan.needItemNumb", needed<false>},
    {"NewBaoShiGan.isMaxLvl",
     [](int row, int slot) {
         Rules::Stone stone = Rules::inlaid(row, slot);
         return !stone || Rules::isHaveUpLvlItem(*stone);
     }},
    {"NewBaoShiGan.getBaoBag", [] { return session<ItemDataManager>().getBagitemBytype(ItemConst::GEM); }},
    {"NewBaoShiGan.bagItemArr", Told{[] { return session<Rules>().setPartBag(Rules::slots); }}},
    {"GlobalVar.arrhunpart=", [](int32_t place) { session<Rules>().arrhunpart = place; }},
    {"GlobalVar.hunItemPart=", [](int32_t slot) { session<Rules>().hunItemPart = slot; }},
};
const Offer<&Rules::arrhunpart, &Rules::hunItemPart> onBlackboard("GlobalVar");

const PowerSource gems(ZhanDouLi::Gems, [] { return ZhanDouLi::eqZhanli(NewBaoShiGan::getAllPro()); });
const RedDot stonesWait("zb_zhuzao", 2, [] { return session<NewBaoShiGan>().isAwardBaoBoo(); });

}  // namespace
