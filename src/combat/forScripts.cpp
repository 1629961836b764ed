// What scripts ask about a fight, and set going in it.
#include "combat/ComState.h"
#include "combat/FightConfig.h"
#include "combat/HookDataControl.h"
#include "combat/SkillStore.h"
#include "combat/SkillUtil.h"
#include "combat/StateMap.h"
#include "gamedata/Definitions.h"
#include "gamedata/SkillConst.h"
#include "gamedata/UrlManager.h"
#include "script/Offer.h"
#include "world/entities/User.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

using Fuzhu = FuzhuDatacontrol;

const Offer<&HookDataControl::startHook, &HookDataControl::stophook, &HookDataControl::startPick,
            &HookDataControl::hooking, &HookDataControl::mountsCid, &FightConfig::clearSelectID,
            &FightConfig::getLinePoint, &StateMap::hasState, &StateMap::getStates>
    fighting;
const Offer<&Fuzhu::isAutoFindBoss, &Fuzhu::getPickbyType, &Fuzhu::setPickValue, &Fuzhu::autoSkillIndex,
            &Fuzhu::addAutoSkill>
    wishes;
// What a script writes there counts at once, and "s_savefuzhudata" saves it.
struct Wishes : ScriptList {
    Wishes() : ScriptList(ScriptArgs(Fuzhu::arr.begin(), Fuzhu::arr.end())) {}
    void set(const std::string& index, const ScriptValue& value) override {
        Fuzhu::arr.at(fromScript<size_t>(index)) = fromScript<int32_t>(value);
        ScriptList::set(index, value);
    }
};
const OfferAs allWishes[] = {
    {"FuzhuDatacontrol.arr", Told{[]() -> ScriptValue { return std::make_shared<Wishes>(); }}},
    {"FuzhuDatacontrol.getPickData",
     [] { return std::vector(Fuzhu::arr.begin() + Fuzhu::pickMoney, Fuzhu::arr.begin() + Fuzhu::pickLevel + 1); }},
    {"FuZhuPingBi.getPingbi", &Fuzhu::isShown},
    {"FuZhuPingBi.setPingbi",
     [](Fuzhu::Sight what, bool on) {
         Fuzhu::show(what, on);
         SendEvent(Events::s_savefuzhudata);
     }},
};

const Offer<&SkillConst::isHeJi, &SkillConst::isHejiSkill, &SkillUtil::getYingZhi> skills("SkillUtil");
const Offer<&StateVO::isVip, &UserStateUtil::isRightState, &UserStateUtil::longBufId> marks("StateUtil");
const OfferAs states[] = {
    {"StateMap.hasStates",
     [](int64_t thing, std::vector<int32_t> any) {
         return std::ranges::any_of(any, [thing](int32_t id) { return session<StateMap>().hasState(thing, id); });
     }},
    {"StateControler.DelState", &StateMap::removeSelf},
    {"StateUtil.getSource", [](int32_t id) { return table("state")[id].s("src"); }},
    {"UserStateUtil.getSName", [](int32_t id) { return table("state")[id].s("des"); }},
    {"UserStateUtil.getSUrl", [](int32_t id) { return UrlManager::getStateImg(std::to_string(id)); }},
    {"UserStateUtil.getCancel", [](int32_t id) { return table("state")[id].i("cancel") == 1; }},
};

const AnData* recordOf(const User* user) { return user ? &user->usData() : nullptr; }
const OfferAs choices[] = {
    {"HookDataControl.haveSkillMax", &SkillStore::haveSkillMax},
    {"HookDataControl.mountsCid=", [](int32_t cid) { session<HookDataControl>().mountsCid = cid; }},
    {"FightConfig.selectedId", Told{[] { return session<FightConfig>().selectID(); }}},
    {"FightConfig.selectID", Told{[] { return session<FightConfig>().selectID(); }}},
    {"FightConfig.selectID=", [](int64_t thing) { session<FightConfig>().selectID(thing); }},
    {"FightConfig.autoSelectThing", [](int32_t kind) { session<FightConfig>().autoSelectThing(kind == 1); }},
    {"FightConfig.getLockUser", [] { return recordOf(session<FightConfig>().getLockUser()); }},
    {"FightConfig.getSelectUser", [] { return recordOf(session<FightConfig>().getSelectUser()); }},
};

}  // namespace
