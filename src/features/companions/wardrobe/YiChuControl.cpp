/*
 * Keeps which outfits the player and his heroes wear and which combined skill is chosen, and works
 * out what he can unlock, raise or buy. The handlers registered in the constructor hand outfits to
 * setChuanJob, levels to leveled and the chosen skill to chosenSkill; each of these stores its
 * value first and then sends an event, so listeners already read the new state. The lists of
 * outfits and skills are built anew at each call from the tables and the player's belongings. The
 * red dots and the scripts at the end use the same functions.
 */
#include "features/companions/wardrobe/YiChuControl.h"

#include "base/lists.h"
#include "combat/events.h"
#include "combat/SkillStore.h"
#include "features/companions/hero/events.h"
#include "features/companions/hero/messages.h"
#include "features/companions/hero/XinheroMange.h"
#include "features/companions/wardrobe/events.h"
#include "features/companions/wardrobe/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/panels/rules.h"
#include "screens/widgets/Needed.h"
#include "script/Offer.h"
#include "world/entities/events.h"
#include "world/entities/Pet.h"
#include "world/entities/ThingUtil.h"
#include "world/replication/events.h"
#include "world/replication/updates.h"

namespace {

const Refusal raising(ByCode, {raiseOutfit});

// Ordinary and rare mounts are separate types, but they share one body part and one red dot.
bool isMount(int32_t type) { return type == YiChuControl::Mount || type == YiChuControl::RareMount; }

// The combined skills that the player has bought give a bonus to all such skills: they increase the damage and shorten
// the cooldown, in per cent.
int32_t bonusOf(const char* column) {
    // The percentages are added, not multiplied, and come from the first level row of each bought
    // skill: 10 and 15 give 25. Without a bought skill the sum is 0.
    int32_t sum = 0;
    for (const YiChuControl::Combo& skill : YiChuControl::getSkillList())
        if (skill.have) sum += table("skill_prop")[skill.id][0].i(column);
    return sum;
}
int32_t moreDamage() { return bonusOf("other"); }
int32_t shorterCooldown() { return bonusOf("shuxing3"); }

}  // namespace

YiChuControl::YiChuControl() {
    // The player has chosen a combined skill, or has bought one. A skill that he has bought is chosen at once.
    reply(useOutfitSet, [this](int32_t id) { chosenSkill(id); });
    reply(buyOutfitSet, [this](Asked<int32_t> skill) { chuanSkill(skill); });
    reply(raiseOutfit, *this, &YiChuControl::leveled);
    // Asks for the outfits that the heroes wear now.
    reply(wearOutfit, [this] { con.Send(Events::send_dun_win_shenqi); });
    // Place 0 of wears_ belongs to the player, and places 1 to 3 to the heroes by their faction.
    // It is written directly here, so no event is sent during construction.
    wears_[0] = myself().equips[EqConst::SHIZ];
    // The player or one of his heroes wears another outfit.
    addEvent(Events::player_bodycaheng, [this] { setChuanJob(myself().equips[EqConst::SHIZ], 0); });
    // A hero without a figure in the world is skipped and keeps the outfit noted before.
    addEvent(Events::herofuhuo, [this] {
        for (const auto& hero : myself().heroId) {
            auto* figure = hero ? dynamic_cast<Pet*>(ThingUtil::getThingById(hero->id)) : nullptr;
            if (figure) setChuanJob(figure->petData().equips[EqConst::SHIZ], static_cast<size_t>(hero->faction));
        }
    });
    // The summary covers the three heroes and the chosen skill. The player's own place 0 isn't
    // touched.
    reply(Events::send_dun_win_shenqi, [this](const HeroSummary& heroes) {
        setChuanJob(heroes.fashion1, 1);
        setChuanJob(heroes.fashion2, 2);
        setChuanJob(heroes.fashion3, 3);
        chosenSkill(heroes.hejiSkill);
    });
    addEvent({Events::r_shizhuang, Events::eqdata_update},
             [this] { doOnce(100, [] { SendEvent(Events::upDateYiChuTishi); }); });
}

const Value& YiChuControl::rows() { return table("sz_dazao"); }

// Finds the owned outfit by its part, which counts from 1: part 3 is in slot 2 of the container.
// The id itself isn't compared with what lies there.
std::shared_ptr<EquipVO> YiChuControl::getBodyShiZhuang(int32_t cid) {
    int32_t part = table("item")[cid].i("part");
    const auto& owned = session<ItemDataManager>().getContainer(SequenceUtil::shizhuang);
    // The lower bound has to be tested before the cast, because a negative part would become a
    // huge index. Parts outside the container count as not owned.
    if (part < 1 || static_cast<size_t>(part) > owned.size()) return nullptr;
    return asEquip(owned[static_cast<size_t>(part) - 1]);
}

// An item whose sex is 0 suits both genders.
static bool isForGender(const Value& item) { return !item.i("sex") || item.i("sex") == myself().gender; }

// The outfits of a type that the wardrobe lists. Those for the other gender are left out.
std::vector<YiChuControl::Fashion> YiChuControl::getListData(int32_t type) const {
    // `isForFigure` relies on the order of the type constants: those worn on the figure have to be
    // smaller than Mount.
    bool listsOnlyOwned = type == RareMount || type == Wings, isForFigure = type < Mount;
    std::vector<Fashion> fashions;
    for (const Value::Field& row : rows().fields()) {
        int32_t cid = row.key.i();
        const Value& item = table("item")[cid];
        if (item.i("type") != type || !isForGender(item)) continue;
        auto owned = getBodyShiZhuang(cid);
        if (!owned && listsOnlyOwned) continue;
        // An outfit that the player doesn't own is still listed, with a fresh item made from its
        // id, so that `data` is there for both cases.
        auto data = owned ? owned : std::make_shared<EquipVO>(cid);
        fashions.push_back({owned != nullptr, data, row.value[0].i("sort"), isForFigure});
    }
    // Outfits with the same sort number keep the order in which the table was read.
    std::ranges::stable_sort(fashions, {}, &Fashion::sort);
    return fashions;
}

// Where the game stores who wears an outfit depends on the type of the outfit.
int YiChuControl::wearerOf(const EquipVO& fashion) const {
    constexpr int player = 0, nobody = -1;
    int32_t cid = fashion.cid;
    if (fashion.type == Steps) {
        // Some servers don't send the outfit, but the id of its picture, which isn't in the table.
        int32_t steps = myself().tejie1;
        // An id without a row can't be matched to an outfit, so every outfit of the type Steps
        // then counts as worn. An id of 0 means that none is worn.
        bool isWorn = steps && (steps == cid || rows()[steps].isNull());
        return isWorn ? player : nobody;
    }
    if (isMount(fashion.type)) {
        auto worn = wornAt(EqConst::MOUNT_SHIZ);
        return worn && worn->cid == cid ? player : nobody;
    }
    // This has to come after the test for mounts. Mount itself also passes the comparison and
    // would otherwise be looked for among the wings.
    if (fashion.type >= Mount) return myself().equips[EqConst::WING] == cid ? player : nobody;
    // The position in wears_ is also the answer: 0 for the player, 2 for the hero of faction 2,
    // and a negative number for nobody.
    return indexOf(wears_, cid, std::identity());
}

// `who` has to be a valid place in wears_. Repeated news about the same outfit ends at the first
// line, so r_shizhuang is sent only for a real change.
void YiChuControl::setChuanJob(int32_t cid, size_t who) {
    if (wears_[who] == cid) return;
    wears_[who] = cid;
    SendEvent(Events::r_shizhuang);
}

// Tells whether the player can do something with this outfit now. If he doesn't own it, holding
// one such item is enough to unlock it; otherwise the material for the next level counts.
bool YiChuControl::canUpOrJIhuo(int32_t cid) {
    auto owned = getBodyShiZhuang(cid);
    if (!owned) return heldOf(cid) > 0;
    const Value& levels = levelsOf(cid);
    // Row n holds the price for leaving level n. With five rows, level 3 pays by row 3, and level
    // 4 is the highest.
    bool hasFixedLevel = levels[0].i("show") == 1, isHighest = owned->reglvl + 1 >= static_cast<int32_t>(levels.size());
    if (hasFixedLevel || isHighest) return false;
    return Needed(levels[owned->reglvl]).isThere();
}

// Goes through the whole table whether or not the player owns an outfit, so isWaiting also finds
// those that he could unlock.
std::vector<int32_t> YiChuControl::outfits(bool (*isOfKind)(int32_t type)) {
    std::vector<int32_t> cids;
    for (const Value::Field& row : rows().fields()) {
        const Value& item = table("item")[row.key.s()];
        if (isForGender(item) && isOfKind(item.i("type"))) cids.push_back(row.key.i());
    }
    return cids;
}
bool YiChuControl::isWaiting(bool (*isOfKind)(int32_t type)) { return any(outfits(isOfKind), canUpOrJIhuo); }

// `seq` identifies the item that was raised. If it is no longer found, or isn't equipment, the
// answer is dropped without an event.
void YiChuControl::leveled(int32_t level, Asked<int32_t> seq) {
    auto fashion = asEquip(session<ItemDataManager>().getVobyseq(seq));
    if (!fashion) return;
    fashion->reglvl = level;
    SendEvent(Events::r_shizhuang);
}

// Unlike setChuanJob, this sends its event even when the id stays the same.
void YiChuControl::chosenSkill(int32_t id) {
    combo_ = id;
    SendEvent(Events::hejiSkillChange);
}
// Asks the player before he buys a skill. The inner function captures nothing, so the id travels
// beside it and again beside the final action, which is the one that calls buySkill.
void YiChuControl::askToBuy(int32_t id) {
    auto buying = [](int32_t id) -> Asking {
        constexpr int32_t privilegeTooLow = 215534;
        const Value& row = table("hj_skill")[id];
        // With a required privilege of 3 and a level of 2, the player gets a notice, and an empty
        // Asking is returned instead of the question about the price.
        if (myself().tequanLvl < row.i("tequan")) {
            AlertCode(privilegeTooLow);
            return Asking();
        }
        // The entry can be null, and the question then leaves out the name.
        auto skill = session<SkillStore>().getSkillvo(id);
        return paying({MoneyUtil::Yuanbao, row.i("gold")}, "确定花费{0}购买" + (skill ? skill->name : "") + "吗？",
                      {[](int32_t id) { session<YiChuControl>().buySkill(id); }, id});
    };
    MessageAlert({buying, id}, {.cancel = true});
}

// The combined skills that the wardrobe lists. Those that the player has bought come first, and cheap ones before
// expensive ones.
std::vector<YiChuControl::Combo> YiChuControl::getSkillList() {
    std::vector<Combo> skills;
    const auto& store = session<SkillStore>();
    for (const Value::Field& row : table("hj_skill").fields()) {
        int32_t id = row.key.i(), ingots = row.value.i("gold");
        bool isBought = store.isLearned(id);
        skills.push_back({id, ingots, isBought, isBought ? 0 : 1, store.getSkillvo(id)});
    }
    // The pairs are compared by ownership first: a bought skill for 500 has (0, 500) and comes
    // before an unbought one for 100 with (1, 100).
    std::ranges::stable_sort(skills, {}, [](const Combo& skill) { return std::pair(skill.haveIndex, skill.gold); });
    return skills;
}

// True when no skill is left to buy, which includes the case that none is on sale for the player's
// class. Level 0 marks a skill that he can learn but hasn't got yet.
bool YiChuControl::hejiBuyOver() {
    return !any(table("hj_skill").fields(), [](const Value::Field& row) {
        auto skill = session<SkillStore>().getSkillvo(row.key.i());  // null if the player's class can't learn it
        bool isSold = row.value.i("show") && skill;
        return isSold && !skill->lvl;
    });
}

// A factor for the cooldown: a bonus of 25 gives 0.75, which turns 20 seconds into 15. Dividing by
// 100. keeps the fraction that integer division would lose.
double YiChuControl::getSkill_CoolValue() { return 1 - shorterCooldown() / 100.; }

std::string YiChuControl::getAllSkillTip() {
    constexpr int32_t title = 215235, damage = 215236, cooldown = 215237;
    return language(title) + "\n" + language(damage, moreDamage()) + "\n" + language(cooldown, shorterCooldown());
}

namespace {

// The outfit of a hero has changed. This also happens when its time is over.
const OnInfo heroOutfitChanged(24, [](int64_t id, int32_t fashion, int32_t, int32_t) {
    // News about an unknown hero is ignored, since his faction is needed to find his place in
    // wears_.
    auto hero = XinheroMange::herodata(id);
    if (hero) session<YiChuControl>().setChuanJob(fashion, static_cast<size_t>(hero->faction));
});

bool areClothes(int32_t type) { return type == YiChuControl::Clothes; }
const RedDot clothesWait("yichu", 0, [] { return YiChuControl::isWaiting(areClothes); });
const RedDot mountsWait("yichu", 3, [] { return YiChuControl::isWaiting(isMount); });
const Controller<YiChuControl> yiChuControl;

// For scripts.
const Offer<&YiChuControl::getSkill_CoolValue, &YiChuControl::getAllSkillTip, &YiChuControl::hejiBuyOver,
            &YiChuControl::canUpOrJIhuo, &YiChuControl::chuanSkill, &YiChuControl::buySkill, &YiChuControl::s_lvlUp,
            &YiChuControl::shizhuangchuan, &YiChuControl::getListData, &YiChuControl::getBodyShiZhuang,
            &YiChuControl::getSkillList>
    forScripts;
const OfferAs wardrobe[] = {
    {"YiChuControl.ChuanSkill", Told{[] { return session<YiChuControl>().chosenSkill(); }}},
    {"YiChuControl.ChuanSkill=", [](int32_t id) { session<YiChuControl>().chosenSkill(id); }},
    {"YiChuControl.bodyShiZhuang", Told{[] {
         std::vector<int32_t> worn;
         // The order is that of wears_: the player first, then the heroes of factions 1 to 3.
         for (size_t who = 0; who < 4; ++who) worn.push_back(session<YiChuControl>().bodyShiZhuang(who));
         return worn;
     }}},
    {"YiChuControl.getJsonObj", []() -> Value { return table("sz_dazao"); }},
    {"YiChuControl.getShiZhuangArr", [] { return YiChuControl::outfits(areClothes); }},
    {"YiChuControl.getZuoQishiArr", [] { return YiChuControl::outfits(isMount); }},
    {"YiChuControl.getJiaoYin",
     [] { return YiChuControl::outfits([](int32_t type) { return type == YiChuControl::Steps; }); }},
    {"YiChuControl.getChiBangArr",
     [](int32_t type) {
         // `outfits` takes a plain function pointer, which a lambda capturing `type` can't become.
         // So it fetches all ids, and the other types are dropped afterwards.
         std::vector<int32_t> cids = YiChuControl::outfits([](int32_t) { return true; });
         drop(cids, [type](int32_t cid) { return table("item")[cid].i("type") != type; });
         return cids;
     }},
    {"YiChuControl.getChuanJob",
     [](int32_t cid, std::optional<int32_t>) { return session<YiChuControl>().wearerOf(EquipVO(cid)); }},
    {"YiChuControl.shiZhuangTishi", Told{[] { return YiChuControl::isWaiting(areClothes); }}},
    {"YiChuControl.zuoQiTishi", Told{[] { return YiChuControl::isWaiting(isMount); }}},
    {"YiChuControl.getTishi", [] { return RedDot::isOn("yichu"); }},
};

}  // namespace
