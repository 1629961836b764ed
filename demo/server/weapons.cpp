// Divine weapons (神器), which accompany the player. He wakes one after the other, and raises their stars and their
// tiers.
#include "Bag.h"
#include "Deeds.h"
#include "features/companions/weapons/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "Scene.h"
#include "screens/texts.h"
#include "world/replication/messages.h"

namespace demo {

namespace weapons {

constexpr int32_t ingots = 1;
constexpr int32_t weaponChanged = 11;  // the message appearanceChanged reports this kind of change
// Places in a list of attributes: the first attribute of attack, which is followed by the others, the first of defence,
// and the length of the list.
enum Attribute : size_t { Attack = 2, Defence = 8, Count = 12 };

// The rows of the table for a star and for a tier of a weapon. Null if it has no such star or tier. A DivineWeapon
// stores its stars in `xlvl` and its tier in `jlvl`.
const Value& starOf(int32_t id, int32_t star) { return table("shenqi")["start"][id][star]; }
const Value& tierOf(int32_t id, int32_t tier) { return table("shenqi")["class"][id][tier]; }

struct Weapons {
    static constexpr const char* saved = "weapons";
    explicit Weapons(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(owned, bosses, wornWeapon); }

    // The weapon with this id. The command is refused if the player hasn't woken it.
    DivineWeapon& ownedWeapon(int32_t id) {
        for (DivineWeapon& weapon : owned)
            if (weapon.id == id) return weapon;
        throw Refused{Texts::conditionsNotMet};
    }
    bool hasAllStars(int32_t id) {
        auto weapon = std::ranges::find(owned, id, &DivineWeapon::id);
        return weapon != owned.end() && starOf(id, weapon->xlvl + 1).isNull();
    }
    // Shows the worn weapon to the players around.
    void show() {
        Player& player = role.get<Player>();
        player.look.vmqlvl = wornWeapon;
        player.tell(appearanceChanged, player.id, weaponChanged, wornWeapon);
    }

    Role& role;
    std::vector<DivineWeapon> owned;
    std::map<int32_t, int32_t> bosses;  // by weapon: how many of the bosses that it asks for were killed
    int32_t wornWeapon = 0;             // 0 for none
};

const OnCommand record(listWeapons, [](Role& role) {
    const Weapons& weapons = role.get<Weapons>();
    WeaponRecord record{weapons.owned, {}, weapons.wornWeapon};
    for (const auto& [id, count] : weapons.bosses) record.list2.push_back({id, count});
    return record;
});

// Wakes a weapon, after which the player owns it. He must own the previous weapon with all its stars. The weapon also
// has one further condition: he pays ingots, or has killed enough bosses, or has reached a level.
const OnCommand wake(wakeWeapon, [](Role& role, int32_t id) {
    Weapons& weapons = role.get<Weapons>();
    const Value& row = tierOf(id, 1);
    bool isOwned = std::ranges::count(weapons.owned, id, &DivineWeapon::id) > 0;
    int32_t previous = row.i("shangji_shenqi");
    bool isNext = !previous || weapons.hasAllStars(previous);
    if (row.isNull() || isOwned || !isNext) throw Refused{Texts::conditionsNotMet};
    int32_t price = row.i("jihuo_gold"), neededLevel = row.i("jihuo_level");
    const Value& neededBosses = row["jihuo_boss"];
    if (price) role.get<Bag>().spend(ingots, price);
    else if (neededBosses.size()) {
        if (weapons.bosses[id] < neededBosses[1].i()) throw Refused{Texts::conditionsNotMet};
    } else if (role.record.lvl < neededLevel) throw Refused{Texts::conditionsNotMet};
    weapons.owned.push_back({id, 1, 1});  // with one star and the first tier
});

// Adds a star to a weapon. The number of stars that it can have depends on its tier.
const OnCommand raiseStar(raiseWeaponStar, [](Role& role, int32_t id) {
    DivineWeapon& weapon = role.get<Weapons>().ownedWeapon(id);
    const Value& next = starOf(id, weapon.xlvl + 1);
    int32_t neededTier = next.i("class_level");
    if (next.isNull() || weapon.jlvl < neededTier) throw Refused{Texts::conditionsNotMet};
    role.get<Bag>().spend(next.i("sub_item"), next.i("sub_num"));
    ++weapon.xlvl;
});
const OnCommand raiseTier(raiseWeaponTier, [](Role& role, int32_t id) {
    DivineWeapon& weapon = role.get<Weapons>().ownedWeapon(id);
    const Value& next = tierOf(id, weapon.jlvl + 1);
    if (next.isNull()) throw Refused{Texts::conditionsNotMet};
    role.get<Bag>().spend(next.i("sub_item"), next.i("sub_num"));
    ++weapon.jlvl;
});
const OnCommand wear(wearWeapon, [](Role& role, int32_t id) {
    Weapons& weapons = role.get<Weapons>();
    weapons.wornWeapon = weapons.ownedWeapon(id).id;
    role.record.shenbingId = id;
    weapons.show();
    return id;
});

// All woken weapons add their attributes. The worn one also adds the value of its skill to the attributes of attack.
const OnProperty strong([](Role& role) {
    std::vector<double> sum(Count);
    const Weapons& weapons = role.get<Weapons>();
    for (const DivineWeapon& weapon : weapons.owned) {
        addTo(sum, starOf(weapon.id, weapon.xlvl)["property"]);
        if (weapon.id != weapons.wornWeapon) continue;
        const Value& tier = tierOf(weapon.id, weapon.jlvl);
        int32_t attack = table("skill_prop")[tier.i("skill_id")][tier.i("skill_level") - 1].i("value");
        for (size_t i = Attack; i < Defence; ++i) sum[i] += attack;
    }
    return Value(std::vector<Value>(sum.begin(), sum.end()));
});

// Counts a killed boss for all weapons that the player wakes by killing bosses. Each weapon only counts bosses from a
// certain level on.
void countBoss(Weapons& weapons, int32_t level) {
    for (const Value::Field& field : table("shenqi")["class"].fields()) {
        const Value& neededBosses = field.value[1]["jihuo_boss"];
        if (neededBosses.size() && level >= neededBosses[0].i()) ++weapons.bosses[field.key.i()];
    }
}
// Counts killed bosses, and shows the player's weapon when he enters the game.
const OnDeed countsBosses([](Role& role, Deed deed, int32_t what, int32_t) {
    Weapons& weapons = role.get<Weapons>();
    if (deed == Deed::Returned && weapons.wornWeapon) weapons.show();
    const Value& monster = table("robot")[what];
    if (deed == Deed::Killed && monster.i("boss")) countBoss(weapons, monster.i("lvl"));
});

}  // namespace weapons

}  // namespace demo
