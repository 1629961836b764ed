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

bool isMount(int32_t type) { return type == YiChuControl::Mount || type == YiChuControl::RareMount; }

int32_t sumOf(const char* column) {
    int32_t sum = 0;
    for (const YiChuControl::Combo& combo : YiChuControl::getSkillList())
        if (combo.have) sum += table("skill_prop")[combo.id][0].i(column);
    return sum;
}

}  // namespace

YiChuControl::YiChuControl() {
    reply(useOutfitSet, [this](int32_t id) { ChuanSkill(id); });
    reply(buyOutfitSet, [this](Asked<int32_t> skill) { chuanSkill(skill); });
    reply(raiseOutfit, *this, &YiChuControl::leveled);
    reply(wearOutfit, [this] { con.Send(Events::send_dun_win_shenqi); });  // it doesn't say who wears what now
    wears_[0] = myself().equips[EqConst::SHIZ];  // as he came; the server tells of changes only
    // Whom the server tells of: the player, his heroes, his mount.
    addEvent(Events::player_bodycaheng, [this] { setChuanJob(myself().equips[EqConst::SHIZ], 0); });
    addEvent(Events::herofuhuo, [this] {
        for (const auto& hero : myself().heroId)
            if (auto* pet = hero ? dynamic_cast<Pet*>(ThingUtil::getThingById(hero->id)) : nullptr)
                setChuanJob(pet->petData().equips[EqConst::SHIZ], static_cast<size_t>(hero->faction));
    });
    reply(Events::send_dun_win_shenqi, [this](const HeroSummary& heroes) {
        setChuanJob(heroes.fashion1, 1);
        setChuanJob(heroes.fashion2, 2);
        setChuanJob(heroes.fashion3, 3);
        ChuanSkill(heroes.hejiSkill);
    });
    addEvent({Events::r_shizhuang, Events::eqdata_update},
             [this] { doOnce(100, [] { SendEvent(Events::upDateYiChuTishi); }); });
}

const Value& YiChuControl::rows() { return table("sz_dazao"); }

std::shared_ptr<EquipVO> YiChuControl::getBodyShiZhuang(int32_t cid) {
    int32_t part = table("item")[cid].i("part");
    const auto& owned = session<ItemDataManager>().getContainer(SequenceUtil::shizhuang);
    if (part < 1 || static_cast<size_t>(part) > owned.size()) return nullptr;
    return asEquip(owned[static_cast<size_t>(part) - 1]);
}

std::vector<YiChuControl::Fashion> YiChuControl::getListData(int32_t type) const {
    std::vector<Fashion> all;
    for (const Value::Field& field : rows().fields()) {
        int32_t cid = field.key.i();
        const Value& item = table("item")[cid];
        if (item.i("type") != type || (item.i("sex") && item.i("sex") != myself().gender)) continue;
        auto owned = getBodyShiZhuang(cid);
        if (!owned && (type == RareMount || type == Wings)) continue;
        all.push_back(
            {owned != nullptr, owned ? owned : std::make_shared<EquipVO>(cid), field.value[0].i("sort"), type < Mount});
    }
    std::ranges::stable_sort(all, {}, &Fashion::sort);
    return all;
}

int YiChuControl::getChuanJob(const EquipVO& fashion) const {
    int32_t cid = fashion.cid;
    if (fashion.type == Steps) {  // a server may name only the trail that they leave
        int32_t trail = myself().tejie1;
        return trail && (trail == cid || rows()[trail].isNull()) ? 0 : -1;
    }
    if (isMount(fashion.type)) {
        auto worn = wornAt(EqConst::MOUNT_SHIZ);
        return worn && worn->cid == cid ? 0 : -1;
    }
    if (fashion.type >= Mount) return myself().equips[EqConst::WING] == cid ? 0 : -1;
    auto found = std::ranges::find(wears_, cid);
    return found == wears_.end() ? -1 : static_cast<int>(found - wears_.begin());
}

void YiChuControl::setChuanJob(int32_t cid, size_t who) {
    if (wears_[who] != cid) {
        wears_[who] = cid;
        SendEvent(Events::r_shizhuang);
    }
}

bool YiChuControl::canUpOrJIhuo(int32_t cid) {
    auto owned = getBodyShiZhuang(cid);
    if (!owned) return heldOf(cid) > 0;
    const Value& levels = levelsOf(cid);
    bool isTop = owned->reglvl + 1 >= static_cast<int32_t>(levels.size());
    return levels[0].i("show") != 1 && !isTop && Needed(levels[owned->reglvl]).isThere();
}

std::vector<int32_t> YiChuControl::outfits(bool (*isOfKind)(int32_t type)) {
    std::vector<int32_t> all;
    for (const Value::Field& field : rows().fields()) {
        const Value& item = table("item")[field.key.s()];
        bool isFor = !item.i("sex") || item.i("sex") == myself().gender;
        if (isFor && isOfKind(item.i("type"))) all.push_back(field.key.i());
    }
    return all;
}
bool YiChuControl::isWaiting(bool (*isOfKind)(int32_t type)) { return any(outfits(isOfKind), canUpOrJIhuo); }

void YiChuControl::leveled(int32_t level, Asked<int32_t> seq) {
    auto fashion = asEquip(session<ItemDataManager>().getVobyseq(seq));
    if (!fashion) return;
    fashion->reglvl = level;
    SendEvent(Events::r_shizhuang);
}

void YiChuControl::ChuanSkill(int32_t id) {
    combo_ = id;
    SendEvent(Events::hejiSkillChange);
}
void YiChuControl::askToBuy(int32_t id) {
    auto buying = [](int32_t id) -> Asking {
        const Value& row = table("hj_skill")[id];
        if (myself().tequanLvl < row.i("tequan")) {
            AlertCode(215534);
            return Asking();
        }
        auto skill = session<SkillStore>().getSkillvo(id);
        return paying({MoneyUtil::Yuanbao, row.i("gold")}, "确定花费{0}购买" + (skill ? skill->name : "") + "吗？",
                      {[](int32_t id) { session<YiChuControl>().buySkill(id); }, id});
    };
    MessageAlert({buying, id}, {.cancel = true});
}

std::vector<YiChuControl::Combo> YiChuControl::getSkillList() {
    std::vector<Combo> all;
    const auto& store = session<SkillStore>();
    for (const Value::Field& field : table("hj_skill").fields()) {
        int32_t id = field.key.i();
        bool have = store.isLearned(id);
        all.push_back({id, field.value.i("gold"), have, !have, store.getSkillvo(id)});
    }
    std::ranges::stable_sort(all, {}, [](const Combo& combo) { return std::pair(combo.haveIndex, combo.gold); });
    return all;
}

bool YiChuControl::hejiBuyOver() {
    return !any(table("hj_skill").fields(), [](const Value::Field& row) {
        auto skill = session<SkillStore>().getSkillvo(row.key.i());  // other classes may have other ones
        return row.value.i("show") && skill && !skill->lvl;
    });
}

double YiChuControl::getSkill_CoolValue() { return 1 - sumOf("shuxing3") / 100.; }

std::string YiChuControl::getAllSkillTip() {
    return language(215235) + "\n" + language(215236, sumOf("other")) + "\n" + language(215237, sumOf("shuxing3"));
}

namespace {

// An outfit may also run out while a hero wears it.
const OnInfo heroWears(24, [](int64_t id, int32_t fashion, int32_t, int32_t) {
    if (auto hero = XinheroMange::herodata(id))
        session<YiChuControl>().setChuanJob(fashion, static_cast<size_t>(hero->faction));
});

const RedDot clothesWait("yichu", 0, [] {
    return YiChuControl::isWaiting([](int32_t type) { return type == YiChuControl::Clothes; });
});
const RedDot mounts("yichu", 3, [] { return YiChuControl::isWaiting(isMount); });
const Controller<YiChuControl> yiChuControl;

// For scripts.
const Offer<&YiChuControl::getSkill_CoolValue, &YiChuControl::getAllSkillTip, &YiChuControl::hejiBuyOver,
            &YiChuControl::canUpOrJIhuo, &YiChuControl::chuanSkill, &YiChuControl::buySkill, &YiChuControl::s_lvlUp,
            &YiChuControl::shizhuangchuan, &YiChuControl::getListData, &YiChuControl::getBodyShiZhuang,
            &YiChuControl::getSkillList>
    forScripts;
bool areClothes(int32_t type) { return type == YiChuControl::Clothes; }
const OfferAs wardrobe[] = {
    {"YiChuControl.ChuanSkill", Told{[] { return session<YiChuControl>().ChuanSkill(); }}},
    {"YiChuControl.ChuanSkill=", [](int32_t id) { session<YiChuControl>().ChuanSkill(id); }},
    {"YiChuControl.bodyShiZhuang", Told{[] {
         std::vector<int32_t> all;
         for (size_t who = 0; who < 4; ++who) all.push_back(session<YiChuControl>().bodyShiZhuang(who));
         return all;
     }}},
    {"YiChuControl.getJsonObj", []() -> Value { return table("sz_dazao"); }},
    {"YiChuControl.getShiZhuangArr", [] { return YiChuControl::outfits(areClothes); }},
    {"YiChuControl.getZuoQishiArr", [] { return YiChuControl::outfits(isMount); }},
    {"YiChuControl.getJiaoYin",
     [] { return YiChuControl::outfits([](int32_t type) { return type == YiChuControl::Steps; }); }},
    {"YiChuControl.getChiBangArr",
     [](int32_t type) {
         std::vector<int32_t> all = YiChuControl::outfits([](int32_t) { return true; });
         drop(all, [type](int32_t cid) { return table("item")[cid].i("type") != type; });
         return all;
     }},
    {"YiChuControl.getChuanJob",
     [](int32_t cid, std::optional<int32_t>) { return session<YiChuControl>().getChuanJob(EquipVO(cid)); }},
    {"YiChuControl.shiZhuangTishi", Told{[] { return YiChuControl::isWaiting(areClothes); }}},
    {"YiChuControl.zuoQiTishi", Told{[] { return YiChuControl::isWaiting(isMount); }}},
    {"YiChuControl.getTishi", [] { return RedDot::isOn("yichu"); }},
};

}  // namespace
