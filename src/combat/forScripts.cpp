// The functions and fields about fighting that downloaded scripts can use.
#include "base/number.h"
#include "base/Tell.h"
#include "combat/attackRules.h"
#include "combat/ComState.h"
#include "combat/FightConfig.h"
#include "combat/FightControl.h"
#include "combat/Gathering.h"
#include "combat/HookDataControl.h"
#include "combat/SkillStore.h"
#include "combat/SkillUtil.h"
#include "combat/StateMap.h"
#include "gamedata/Definitions.h"
#include "gamedata/SkillConst.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "script/Offer.h"
#include "world/entities/FightPlay.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/Player.h"

namespace {

using Fuzhu = FuzhuDatacontrol;

// Scripts can change some of these fields as well. For mountsCid, lastAttackID and lastUserID the
// matching writers stand in `choices`, under the same name with "=" at its end.
const Offer<&HookDataControl::startHook, &HookDataControl::stophook, &HookDataControl::startPick,
            &HookDataControl::hooking, &HookDataControl::mountsCid, &HookDataControl::clickStop,
            &HookDataControl::clearAutoPick, &HookDataControl::attover, &HookDataControl::selectAnimers,
            &HookDataControl::attranmomAnim, &FightConfig::clearSelectID, &FightConfig::getLinePoint,
            &FightConfig::lastAttackID, &FightConfig::lastUserID, &StateMap::hasState, &StateMap::getStates>
    fighting;
// useSkill and canuseSkill are absent here because scripts reach them through the wrappers in
// `fightCalls`, which translate flags or check first whether the skill is known. The writers for
// BaseID and stateId are there too.
const Offer<&FightControl::BaseID, &FightControl::stateId, &FightControl::setBaseID, &FightControl::restBaseSkill,
            &FightControl::setCurrSkill, &FightControl::funChange, &FightControl::setAttSpd, &FightControl::canAttTime,
            &FightControl::autoSkill, &FightControl::produce, &FightControl::isFighting, &FightControl::cancelAttack,
            &FightControl::restSkill, &FightControl::restState, &FightControl::getDistance,
            &FightControl::exeSkillPoint, &FightControl::clearSkillpoint, &FightControl::attover,
            &FightControl::exeNext, &FightControl::sendAttack>
    ownFight;
const Offer<&Fuzhu::isAutoFindBoss, &Fuzhu::getPickbyType, &Fuzhu::setPickValue, &Fuzhu::autoSkillIndex,
            &Fuzhu::addAutoSkill, &Fuzhu::setSound>
    wishes;
// These are positions in Fuzhu::arr and not the settings themselves: the value of autoUseSkill,
// for example, is `Fuzhu::arr[Fuzhu::autoUseSkill]`. Scripts can use them as indexes into the list
// below, so a position and the order of the list have to change together.
const Offer<Fuzhu::autoYao, Fuzhu::HpValue, Fuzhu::autoHeroYao, Fuzhu::heroHpValue, Fuzhu::autoBuyBack,
            Fuzhu::autoBackHp, Fuzhu::autoBuyChuan, Fuzhu::autoChuanHp, Fuzhu::autoUseSkill, Fuzhu::autoZhaoHuan,
            Fuzhu::musicOpen, Fuzhu::PingMuZhenDong, Fuzhu::autoZhenBaoSkill, Fuzhu::autoFindBoss, Fuzhu::soundOpen,
            Fuzhu::autoPickOther, Fuzhu::IsUserItem, Fuzhu::RecordTeam, Fuzhu::RecordWorld, Fuzhu::RecordNearby,
            Fuzhu::RecordFAMILY, Fuzhu::autoZuoJi, Fuzhu::xianDuixiang, Fuzhu::HuiShouIndex, Fuzhu::pickShenZhuang,
            Fuzhu::picjHunZhuang, Fuzhu::pickYuMao, Fuzhu::pickJueXing, Fuzhu::pickZuoqi>
    placesOfWishes;
// The list of the player's settings, as scripts see it. A value that a script writes or adds counts at once. The script
// then sends "s_savefuzhudata", and the server saves the settings.
struct SettingsList : ScriptList {
    // The base class gets a copy of the settings. The methods below keep this copy and Fuzhu::arr
    // equal.
    SettingsList() : ScriptList(ScriptArgs(Fuzhu::arr.begin(), Fuzhu::arr.end())) {}
    // Methods such as push() change the list, so the settings are taken over after each call.
    ScriptValue get(const std::string& name) override {
        // A script may hold on to the list while the game or another list object changes the
        // settings, so the copy is renewed before each read. This also drops whatever a rejected
        // change left in the copy.
        items.assign(Fuzhu::arr.begin(), Fuzhu::arr.end());
        ScriptValue member = ScriptList::get(name);
        // A plain value such as a setting's number goes straight back. A member that is an object
        // is taken for a method and gets the wrapper below.
        if (!member.object()) return member;
        // The wrapper holds the list through shared_from_this(), so a script can keep the method
        // longer than the list itself. This needs a list that a shared_ptr owns, as the entry
        // "FuzhuDatacontrol.arr" creates it.
        return scriptFunction([list = shared_from_this(), member](const ScriptValue& self, ScriptArgs& args) {
            // The method has to run first, because it changes the list's own items and not
            // Fuzhu::arr. Its result is kept and returned after the settings are taken over.
            ScriptValue result = member.object()->call(self, args);
            // The items go into a separate vector, so Fuzhu::arr stays as it was until the length
            // has been checked.
            auto changed = fromScript<std::vector<int32_t>>(list);
            // Other code indexes Fuzhu::arr at fixed positions without checking its length, so a
            // call that leaves fewer than firstSkill entries is refused. A list of exactly
            // firstSkill entries is accepted.
            if (changed.size() < Fuzhu::firstSkill) throw ScriptError("FuzhuDatacontrol.arr needs all its settings");
            Fuzhu::arr = std::move(changed);
            return result;
        });
    }
    void set(const std::string& index, const ScriptValue& value) override {
        // at() throws for an index beyond the end, so an assignment can replace a setting but not
        // append one; a method such as push() does that. Because this line comes first, a bad
        // index or value leaves the script's copy unchanged too.
        Fuzhu::arr.at(fromScript<size_t>(index)) = fromScript<int32_t>(value);
        ScriptList::set(index, value);
    }
};
// Entries wrapped in Told are read like fields, the others are called. Each read of
// "FuzhuDatacontrol.arr" creates a new list object, but all of them work on the same Fuzhu::arr.
// The `+ 1` in getPickData makes pickLevel the last setting included. The dispose entry puts the
// usual settings back without sending an event.
const OfferAs allSettings[] = {
    {"FuzhuDatacontrol.arr", Told{[]() -> ScriptValue { return std::make_shared<SettingsList>(); }}},
    {"FuzhuDatacontrol.getPickData",
     [] { return std::vector(Fuzhu::arr.begin() + Fuzhu::pickMoney, Fuzhu::arr.begin() + Fuzhu::pickLevel + 1); }},
    {"FuzhuDatacontrol.autoSkill", Told{[] { return Fuzhu::arr[Fuzhu::autoUseSkill]; }}},
    {"FuzhuDatacontrol.dispose", [] { Fuzhu::arr = Fuzhu::usual; }},
    {"FuZhuPingBi.pingbi", Told{[] { return Fuzhu::xianDuixiang; }}},
    {"FuZhuPingBi.getPingbi", &Fuzhu::isShown},
    {"FuZhuPingBi.setPingbi",
     [](Fuzhu::Sight what, bool on) {
         // The setting must change before the event goes out, so that whoever saves on the event
         // finds the new value. Unlike a write through the list, this call needs no further event
         // from the script.
         Fuzhu::show(what, on);
         SendEvent(Events::s_savefuzhudata);
     }},
};

// isHeJi and isHejiSkill belong to SkillConst in C++, but are offered together with the functions
// of SkillUtil.
const Offer<&SkillConst::isHeJi, &SkillConst::isHejiSkill, &SkillUtil::getYingZhi, &SkillUtil::getType,
            &SkillUtil::isBaseSFunkill, &SkillUtil::isCisha, &SkillUtil::getSkillList, &SkillUtil::isAtuoSkill>
    skills("SkillUtil");
const Offer<SkillConst::PRODUCE_SKILL, SkillConst::BASIC_SKILL, SkillConst::BANYUE, SkillConst::GONGSHA,
            SkillConst::CISHA, SkillConst::LIEHUO, SkillConst::ChongZhuang, SkillConst::ZHURI, SkillConst::QinNaShou,
            SkillConst::KAITIAN, SkillConst::LEIDIAN, SkillConst::MOFADUN, SkillConst::HUOQIANG, SkillConst::JGDY,
            SkillConst::BINGPAOXIAO, SkillConst::LIUXING, SkillConst::SHUNYI, SkillConst::HUOFU, SkillConst::SHIDU,
            SkillConst::ZHAOHUANXIAO, SkillConst::FANGYU, SkillConst::QUNTISHIDU, SkillConst::WUJI,
            SkillConst::ZhenBaoSkill, SkillConst::HERO_SOUL_FIRE_SPELL, &SkillConst::ProduceTime,
            &SkillConst::Attacktimer, &SkillConst::AttackoverTimer, &SkillConst::SkillMaxlvl>
    skillNumbers;
// For scripts: whether a skill can be used on somebody. `type` is the answer of SkillUtil::getType().
template <int32_t bits> bool hits(int32_t type) { return type & bits; }
// Compares the whole value where hits() tests for shared bits. With bits = 128 and type = 129,
// hits() is true because 129 & 128 is 128, but this is false because 129 isn't 128.
template <int32_t bits> bool hitsOnly(int32_t type) { return type == bits; }
using Ids = std::vector<int32_t>;
// The basic attacks of the warrior, the mage and the Taoist, the best one first.
const std::vector<Ids> HookSkill = {
    {SkillConst::BANYUE, SkillConst::CISHA, SkillConst::BASIC_SKILL}, {SkillConst::LEIDIAN}, {SkillConst::HUOFU}};
// HookSkill must be defined above this table. Objects in one source file are initialised in the
// order of their definitions, and `&HookSkill[1]` needs the filled vector. A value after a
// function, such as the 30 for startCool, stands in for an argument that the script leaves out.
const OfferAs skillRules[] = {
    {"SkillConst.HookSkill", &HookSkill},
    {"SkillConst.fashiarr", &HookSkill[1]},
    {"SkillConst.daoshiarr", &HookSkill[2]},
    {"SkillUtil.tMonseter", hits<SkillUtil::tMonseter>},
    {"SkillUtil.tSelf", hits<SkillUtil::tSelf>},
    {"SkillUtil.tSelfPet", hits<SkillUtil::tSelfPet>},
    {"SkillUtil.tUser", hits<SkillUtil::tUser>},
    {"SkillUtil.tUserPet", hits<SkillUtil::tUserPet>},
    {"SkillUtil.tUserPk", hits<SkillUtil::tUserPk>},
    {"SkillUtil.tUserPetPk", hits<SkillUtil::tUserPetPk>},
    {"SkillUtil.tNpc", hits<128>},
    {"SkillUtil.aSelf", hitsOnly<SkillUtil::aSelf>},
    {"SkillUtil.aSelfPet", hitsOnly<SkillUtil::aSelfPet>},
    {"SkillUtil.aGain", hitsOnly<SkillUtil::aGain>},
    {"SkillUtil.isZhenbaoSkill", &SkillConst::isHeJi},
    {"SkillUtil.startCool", &SkillUtil::startCool, 30},
    {"SkillDataControl.SomeChosse", &SkillStore::SomeChosse},
    {"SkillDataControl.cheakAutoSkillid",
     [](int32_t id) {
         // The order follows the factions 1 to 3. The clamp keeps the index inside the array:
         // faction 3 gives index 2 and so HUOFU, and a faction of 0 is treated as 1 and gives
         // CISHA.
         constexpr int32_t bases[] = {SkillConst::CISHA, SkillConst::LEIDIAN, SkillConst::HUOFU};
         int32_t base = bases[std::clamp(myself().faction, 1, 3) - 1];
         // Both conditions must hold: the id belongs to the basic attack of the player's class,
         // and haveSkillMax() answers with the same id. A form for which it names another one
         // gives false.
         return SkillConst::isSecretOrPlain(id, base) && session<SkillStore>().haveSkillMax(id) == id;
     }},
    {"SkillUtil.getCanAttkindArr",
     [](int32_t) {
         // The argument is accepted but ignored, so the answer is the same for every skill.
         return std::vector{AnKind::MONSTER, AnKind::USER, AnKind::PLAYER, AnKind::PET, AnKind::DART};
     }},
    {"SkillUtil.getAutoSkill",
     [] {
         // Joins the lists of all three classes, in the order 1, 2, 3, whatever class the player
         // has. An id that stands in two lists appears twice.
         Value all = Value::list();
         for (int32_t faction : {1, 2, 3})
             for (const Value& id : table("init")[faction]["hook_skill"].items()) all.push(id);
         return all;
     }},
};

const Offer<&StateVO::isVip, &UserStateUtil::isRightState, &UserStateUtil::longBufId> marks("StateUtil");
// addSelf serves three names, so for scripts updating a state is the same call as adding it. The
// two ways to remove one differ in their argument: StateMap.removeSelf takes the whole state and
// uses its id, while StateControler.DelState passes its argument straight to StateMap::removeSelf,
// which takes the id.
const OfferAs states[] = {
    {"StateMap.hasStates",
     [](int64_t thing, std::vector<int32_t> any) {
         // One matching state is enough. An empty list gives false.
         return std::ranges::any_of(any, [thing](int32_t id) { return session<StateMap>().hasState(thing, id); });
     }},
    {"StateMap.addSelf", &StateMap::addSelf},
    {"StateMap.updateSelf", &StateMap::addSelf},
    {"StateMap.removeSelf", [](StateVO state) { session<StateMap>().removeSelf(state.id); }},
    {"StateControler.AddState", &StateMap::addSelf},
    {"StateControler.BUFFnum", Told{[] { return session<StateMap>().own().size(); }}},
    {"StateControler.DelState", &StateMap::removeSelf},
    {"StateUtil.getEffectId", [](int64_t thing, int32_t id) { return idText(thing) + "_" + std::to_string(id); }},
    {"StateUtil.getSource", [](int32_t id) { return table("state")[id].s("src"); }},
    {"UserStateUtil.getSName", [](int32_t id) { return table("state")[id].s("des"); }},
    {"UserStateUtil.getSUrl", [](int32_t id) { return UrlManager::getStateImg(std::to_string(id)); }},
    {"UserStateUtil.getCancel", [](int32_t id) { return table("state")[id].i("cancel") == 1; }},
};

const OfferMember coloursRole("updateBuffColor", showStates);

// Looks the object up in the session on each call, so the tables below don't hold a reference to
// it.
FightControl& ownFighter() { return session<FightControl>(); }
// Scripts say with two flags who orders the skill: the automatic fight, or the player against his present target.
void useSkill(int32_t id, bool, bool byItself, bool onTarget) {
    // The unnamed second flag is accepted, because scripts pass it, but has no effect.
    FightControl::How how = byItself ? FightControl::ByItself : FightControl::ByHand;
    // This flag outweighs the other one: if a script sets both, the skill is used as OnTarget and
    // not as ByItself.
    if (onTarget) how = FightControl::OnTarget;
    ownFighter().useSkill(id, how);
}
const OfferRecord<FightControl::Nextattobj> comesNext("Nextattobj");
// Names that end in "=" take the value that a script assigns. For nextAttobj an empty value is
// allowed and cancels the waiting action. The three `false` after useSkill fill in its flags, so a
// script can pass the id alone, which means ByHand.
const OfferAs fightCalls[] = {
    {"FightControl.nextAttobj", Told{[] { return ownFighter().next; }}},
    {"FightControl.nextAttobj=", [](std::optional<FightControl::Nextattobj> next) { ownFighter().next = next; }},
    {"FightControl.cleartWait",
     [] {
         // Clears the blow held by the role itself as well as the skill selected in FightControl,
         // since the two are kept in different objects.
         avatar().attack.clear();
         ownFighter().restBaseSkill();
     }},
    {"FightControl.BaseID=", [](int32_t id) { ownFighter().BaseID = id; }},
    {"FightControl.stateId=", [](int32_t id) { ownFighter().stateId = id; }},
    {"FightControl.useSkill", useSkill, false, false, false},
    {"FightControl.canuseSkill",
     [](int32_t id) {
         // Combined skills pass without the check in the store of learned skills. For any other
         // skill that isn't learned the answer is 0, and FightControl isn't asked at all.
         bool isKnown = SkillConst::isHeJi(id) || session<SkillStore>().isLearned(id);
         return isKnown ? ownFighter().canuseSkill(id) : 0;
     }},
    {"FightControl.userbaset", [](std::optional<bool>) { ownFighter().useSkill(ownFighter().BaseID); }},
    {"FightControl.setAttackSkill", [](SkillStore::Skill skill) { ownFighter().setAttackSkill(*skill); }},
    {"FightControl.currSkill", Told{[] { return ownFighter().currSkill(); }}},
    {"FightControl.target", Told{[] { return ownFighter().targetAnimal(); }}},
    {"FightControl.ATTACK_INTERVAL", Told{[] { return ownFighter().interval(); }}},
    {"FightControl.isLihuo", [] { return ownFighter().stateId == SkillConst::OfLIEHUO; }},
    {"FightControl.canAttack",
     [](const Thing* target, int32_t skill, bool safety) { return canAttack(target, skill, safety); }},
    {"FightControl.getDPK", [](const Thing* other) { return other && getDPK(*other); }},
    {"FightControl.pointSkillid", Told{[] { return ownFighter().pointSkillid(); }}},
    {"FightControl.pointSkillid=",
     [](int32_t id) {
         // Assigning 0 means that no skill waits for a place on the ground any more.
         if (!id) return ownFighter().clearSkillpoint();
         auto skill = session<SkillStore>().getSkillvo(id);
         // The assignment is ignored without an error if the skill isn't found, isn't one that
         // needs a tap, or is waiting already. So a script that assigns the same id twice doesn't
         // select the skill again.
         if (skill && skill->isclick() && id != ownFighter().pointSkillid()) ownFighter().setAttackSkill(*skill);
     }},
    {"FightControl.produceid", Told{[] { return session<Gathering>().id; }}},
    {"FightControl.produceBeastSoul", [](int64_t corpse) { ownFighter().produce(corpse); }},
    {"FightControl.addNotPro",
     [] {
         // An id of 0 means that nothing is being gathered, and then nothing is noted.
         if (int64_t id = session<Gathering>().id) ThingUtil::addNotPro(id);
     }},
    {"FightPlay.PlaySelfEffect",
     [](Animal* who, int32_t skill, int32_t mark) {
         // A script may still refer to somebody who is gone, so a null `who` is ignored here and
         // in the two entries below. The mark is 0 if the script gives none.
         if (who) session<FightPlay>().PlaySelfEffect(*who, skill, mark);
     },
     0},
    {"FightPlay.PlayEffect",
     [](Animal* who, std::vector<int64_t> targets, int32_t skill, std::optional<MapPoint> place) {
         if (who) session<FightPlay>().PlayEffect(*who, targets, skill, place);
     }},
    {"FightPlay.Addanimaleff",
     [](Animal* who, std::string effect, int direction, bool lower) {
         // Without these arguments the direction is -1 and `lower` is false.
         if (who) FightPlay::Addanimaleff(*who, effect, direction, lower);
     },
     -1, false},
    {"FightPlay.playAttack",
     [](ThingAttackVO blow) { session<FightPlay>().playAttack(std::make_shared<ThingAttackVO>(blow)); }},
};

// `blow` is taken by value, so setting the attacker below doesn't alter the caller's object.
constexpr auto strike = [](Animal& who, ThingAttackVO blow) {
    // The attacker is the one on whom the script called the method, whatever id it had written
    // into the blow.
    blow.attackId = who.key.id;
    session<FightPlay>().playAttack(std::make_shared<ThingAttackVO>(blow));
};
// Both names lead to the same function, so a blow and a fire attack differ only in the data that
// the script passes.
const OfferMember strikes[] = {{"attack", strike}, {"attackFire", strike}};
// Scripts that show a blow themselves use these to tell the server about it.
const OfferMember ownBlows[] = {
    {"startAttack", [](Player&, ThingAttackVO blow) { ownFighter().send(FightControl::Begins, blow); }},
    {"userBuffSkill", [](Player&, int32_t id) { ownFighter().userBuffSkill(id); }},
    {"clearAtt", [](Player&) { ownFighter().clearAtt(); }},
};
// playerAttack does the same as startAttack above; playerAttacking reports the later stage, Hits
// instead of Begins. All of them act for the own role through ownFighter(), so no player has to be
// named.
const OfferAs blowsToServer[] = {
    {"PlayerControl.playerAttack", [](ThingAttackVO blow) { ownFighter().send(FightControl::Begins, blow); }},
    {"PlayerControl.playerAttacking", [](ThingAttackVO blow) { ownFighter().send(FightControl::Hits, blow); }},
    {"PlayerControl.userBuffSkill", &FightControl::userBuffSkill},
};

// True if the target can't be attacked because its guild is an ally of the player's guild. With `tell` the player is
// told.
bool isTongMengAtt(const Thing* target, int32_t, bool, Tell tell) {
    // Must equal the id that whyNot() returns for an allied guild, since the reason is recognised
    // by its text alone.
    constexpr int32_t isAllyText = 101851;
    // The null check comes first because whyNot() takes a reference. Without a target the answer
    // is false and no message appears.
    bool isAlly = target && whyNot(*target) == isAllyText;
    if (isAlly && tell) alertLanguage(isAllyText);
    return isAlly;
}
const Offer<isTongMengAtt> allies("AnimalScript");

// Passes a missing user on as null, so that the entries below can hand over the results of their
// searches unchecked.
const AnData* recordOf(const User* user) { return user ? &user->usData() : nullptr; }
// The target is stored as an id, with 0 for none, and is looked up again on each read. Assigning
// null therefore does the same as clearTarget and cleartTarget.
const OfferAs choices[] = {
    {"HookDataControl.haveSkillMax", &SkillStore::haveSkillMax},
    {"HookDataControl.ishaveMaxSkill",
     [](int32_t id) {
         // haveSkillMax() alone doesn't prove that the player has the skill, so the id it returns
         // is checked again with isLearned().
         auto& store = session<SkillStore>();
         return store.isLearned(store.haveSkillMax(id));
     }},
    {"HookDataControl.target", Told{[] { return ThingUtil::getAnimalById(session<HookDataControl>().target); }}},
    {"HookDataControl.clearTarget", [] { session<HookDataControl>().target = 0; }},
    {"HookDataControl.cleartTarget", [] { session<HookDataControl>().target = 0; }},
    {"HookDataControl.packArrThing", &HookDataControl::pickAll},
    {"HookDataControl.target=",
     [](const Animal* goal) { session<HookDataControl>().target = goal ? goal->key.id : 0; }},
    {"HookDataControl.dispose", &HookDataControl::stophook},
    {"HookDataControl.stopAndauto", Told{&HookDataControl::isEnding}},
    {"HookDataControl.stopAndauto=", &HookDataControl::stopAndauto},
    {"HookDataControl.setMuitskill",
     [](const Animal* goal) {
         if (goal) session<HookDataControl>().setMuitskill(*goal);
     }},
    {"HookDataControl.mountsCid=", [](int32_t cid) { session<HookDataControl>().mountsCid = cid; }},
    {"FightConfig.selectedId", Told{[] { return session<FightConfig>().selectID(); }}},
    {"FightConfig.selectID", Told{[] { return session<FightConfig>().selectID(); }}},
    {"FightConfig.selectID=", [](int64_t thing) { session<FightConfig>().selectID(thing); }},
    {"FightConfig.dispose", &FightConfig::clearSelectID},
    {"FightConfig.autoSelectThing", [](int32_t kind) { session<FightConfig>().autoSelectThing(kind == 1); }},
    {"FightControl.lastAttmyID", Told{[] {
         // Answers with the id of the user whom getCanAttackUser() finds, or 0 if there is none.
         const User* by = session<FightConfig>().getCanAttackUser();
         return by ? by->key.id : 0;
     }}},
    {"FightConfig.getLockUser", [] { return recordOf(session<FightConfig>().getLockUser()); }},
    {"FightConfig.getCanAttackUser", [] { return recordOf(session<FightConfig>().getCanAttackUser()); }},
    {"FightConfig.lastAttackID=", [](int64_t monster) { session<FightConfig>().lastAttackID = monster; }},
    {"FightConfig.lastUserID=", [](int64_t user) { session<FightConfig>().lastUserID = user; }},
    {"FightConfig.isLIne", &FightConfig::isLIne, 2},
    // Adds the ids of the targets to the script's own list.
    {"FightConfig.getCanattanimal",
     [](Cell centre, SkillStore::Skill skill, ScriptValue ids, int32_t most) {
         // The script's own list object is needed here besides the converted copy, because the
         // results must appear in the list that the script holds.
         ScriptList* list = shapes::listOf(ids);
         // This call must not return, because `list` is dereferenced below.
         if (!list) shapes::wrong(ids, "a list");
         // The copy starts with the ids that the list already holds, so the search gets them too.
         auto targets = fromScript<std::vector<int64_t>>(ids);
         session<FightConfig>().getCanattanimal(centre, *skill, targets, most);
         // Copies back just the part that was added. If the list had 2 ids and `targets` now has
         // 5, the entries 2, 3 and 4 are appended. This relies on the search adding at the end and
         // leaving the earlier ids in place.
         for (size_t i = list->items.size(); i < targets.size(); ++i) list->items.push_back(toScript(targets[i]));
     },
     1},
    {"FightConfig.getSelectUser", [] { return recordOf(session<FightConfig>().getSelectUser()); }},
};

}  // namespace
