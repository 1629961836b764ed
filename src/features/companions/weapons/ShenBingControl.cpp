/*
 * Holds the player's divine weapons as last listed by the server, and derives from that record
 * which of them can be activated or improved. An answer to an activation, star or tier request
 * doesn't edit the record: it starts an effect and asks for the whole list again, and the answer
 * to that replaces the record. Until then the rules still judge the old state. The red dot and the
 * scripts use these same rules through the session's object.
 */
#include "features/companions/weapons/ShenBingControl.h"

#include "base/lists.h"
#include "features/companions/weapons/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "screens/panels/rules.h"
#include "screens/widgets/Needed.h"
#include "script/Offer.h"
#include "world/entities/User.h"
#include "world/player/Player.h"

ShenBingControl::ShenBingControl() {
    reply(listWeapons, *this, &ShenBingControl::received);
    reply(wakeWeapon, [this](Asked<int32_t> id) { changed(id, "jihuochenggong"); });
    reply(raiseWeaponStar, [this](Asked<int32_t> id) { changed(id, "shenbing_shengxing"); });
    reply(raiseWeaponTier, [this](Asked<int32_t> id) { changed(id, "shenbing_shengjie"); });
    failed({raiseWeaponStar, raiseWeaponTier}, [](int32_t) { SendEvent(Events::shenbing_info); });
    // This answer brings no new list, so record_.worn keeps its old value until the next one.
    // shenbingId is the current one.
    reply(wearWeapon, [this](int32_t id) {
        wear(id);
        SendEvent(Events::shenbing_info);
    });
}

const Value& ShenBingControl::table() { return ::table("shenqi"); }

void ShenBingControl::received(const WeaponRecord& record) {
    // Replaces the whole list, so pointers that haveShen() returned earlier must not be kept
    // across this. The event comes last because its listeners may read the new state.
    record_ = record;
    wear(record.worn);
    SendEvent(Events::shenbing_info);
}
void ShenBingControl::changed(int32_t id, const char* effect) {
    SendEvent(Events::shenbing_showeffect, effect, id);
    sendInfo();
}
void ShenBingControl::wear(int32_t id) {
    shenbingId = id;
    // A list often names the weapon that is already carried. The beams are only shown anew if the
    // id differs.
    if (myself().vmqlvl != id) {
        myself().vmqlvl = id;
        avatar().showBeams();
    }
}

const DivineWeapon* ShenBingControl::haveShen(int32_t id) const { return findIn(record_.list, id, &DivineWeapon::id); }
bool ShenBingControl::hasAllStars(int32_t id) const {
    const DivineWeapon* weapon = haveShen(id);
    // The last star is the one with no row after it: if the rows end at star 10, a weapon with
    // xlvl 10 finds null for 11. A weapon that isn't activated gives false.
    return weapon && starRow(id, weapon->xlvl + 1).isNull();
}
bool ShenBingControl::canAddStar(const DivineWeapon& weapon) const {
    const Value& nextStar = starRow(weapon.id, weapon.xlvl + 1);
    // Material alone isn't enough: if class_level is 3, a weapon of tier 2 must first rise a tier.
    return Needed(nextStar).isThere() && weapon.jlvl >= nextStar.i("class_level");
}
bool ShenBingControl::canRaiseTier(const DivineWeapon& weapon) const {
    return Needed(tierRow(weapon.id, weapon.jlvl + 1)).isThere();
}

bool ShenBingControl::isPreviousReady(int32_t id) const {
    int32_t previousId = tierRow(id, 1).i("shangji_shenqi");
    // Without a positive id there is no weapon before this one, and so nothing to wait for.
    return previousId <= 0 || hasAllStars(previousId);
}
bool ShenBingControl::isConditionMet(int32_t id) const {
    const Value& row = tierRow(id, 1);
    int32_t ingots = row.i("jihuo_gold");
    // Just one requirement counts, in this order: ingots, then bosses, then the level. A row with
    // a price never gets to the other two.
    if (ingots) return MoneyUtil::haveyb(ingots, Silently);
    const Value& bosses = row["jihuo_boss"];  // their level, and how many of them
    if (!bosses.size()) return hasReached(row.i("jihuo_level"));
    auto* progress = findIn(record_.list2, id, &WeaponProgress::id);
    // With 5 in bosses[1], a bsnum of 4 is too few and 5 is enough. No progress entry counts as
    // not met.
    return progress && progress->bsnum >= bosses[1].i();
}
bool ShenBingControl::isCanShow(int32_t id) const {
    const DivineWeapon* weapon = haveShen(id);
    if (!weapon) return isPreviousReady(id) && isConditionMet(id);
    return canAddStar(*weapon) || canRaiseTier(*weapon);
}
bool ShenBingControl::ShenXingGan() const {
    return any(dataIdrr, [this](int32_t id) { return isCanShow(id); });
}

namespace {

const Answer beams(User::beamOf, ShenBingControl::getEfferName);
const RedDot weaponsWait("shenbinglu", [] { return session<ShenBingControl>().ShenXingGan(); });
const Controller<ShenBingControl> shenBingControl;

// For scripts.
const Offer<&ShenBingControl::getEfferName, &ShenBingControl::isCanShow, &ShenBingControl::ShenXingGan,
            &ShenBingControl::sendInfo, &ShenBingControl::sendJihuo, &ShenBingControl::sendShengX,
            &ShenBingControl::sendShengJ, &ShenBingControl::sendChuanDai, &ShenBingControl::dataIdrr,
            &ShenBingControl::shenbingId>
    forScripts;
// Scripts call these two rules with the id of the weapon as a second argument, which isn't needed.
template <bool (ShenBingControl::*rule)(const DivineWeapon&) const>
bool canImprove(const DivineWeapon& weapon, std::optional<int32_t>) {
    return (session<ShenBingControl>().*rule)(weapon);
}
const OfferAs moreForScripts[] = {
    {"ShenBingControl.SigleShenBing", canImprove<&ShenBingControl::canAddStar>},
    {"ShenBingControl.SigleShenBingJie", canImprove<&ShenBingControl::canRaiseTier>},
    {"ShenBingControl.getShenData", []() -> Value { return table("shenqi"); }},
    {"ShenBingControl.dataDic", Told{[] { return session<ShenBingControl>().record(); }}},
    {"ShenBingControl.haveShen",
     [](int32_t id) {
         const DivineWeapon* weapon = session<ShenBingControl>().haveShen(id);
         // Scripts get a copy, which stays valid when the next list replaces the record.
         return weapon ? std::optional(*weapon) : std::nullopt;
     }},
    {"ShenBingControl.getJihuo",
     [](int32_t id) {
         const WeaponProgress* progress = findIn(session<ShenBingControl>().record().list2, id, &WeaponProgress::id);
         return progress ? std::optional(*progress) : std::nullopt;
     }},
    {"ShenBingControl.isMaxXingBoo",
     [](std::optional<ScriptValue>, int32_t id) { return session<ShenBingControl>().hasAllStars(id); }},
    {"ShenBingControl.isCanjihuo",
     [] {
         auto& weapons = session<ShenBingControl>();
         // Narrower than ShenXingGan(): weapons that the player has are left out, so only a
         // possible activation counts, not a star or tier.
         return any(weapons.dataIdrr, [&](int32_t id) { return !weapons.haveShen(id) && weapons.isCanShow(id); });
     }},
};

}  // namespace
