#include "Bag.h"
#include "Deeds.h"
#include "features/companions/weapons/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "Scene.h"
#include "world/replication/messages.h"

namespace demo {

namespace weapons {

enum Refusal { notReady = -2222 };
constexpr int32_t ingots = 1, weaponChanged = 11;
enum Attribute : size_t { Attack = 2, Defence = 8 };

const Value& starOf(int32_t id, int32_t star) { return table("shenqi")["start"][id][star]; }
const Value& tierOf(int32_t id, int32_t tier) { return table("shenqi")["class"][id][tier]; }

struct Weapons {
    static constexpr const char* saved = "weapons";
    explicit Weapons(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(owned, bosses, worn); }

    DivineWeapon& find(int32_t id) {
        for (DivineWeapon& weapon : owned)
            if (weapon.id == id) return weapon;
        throw Refused{notReady};
    }
    bool isFull(int32_t id) {
        return std::ranges::any_of(
            owned, [&](const DivineWeapon& weapon) { return weapon.id == id && starOf(id, weapon.xlvl + 1).isNull(); });
    }
    void show() {
        Player& player = role.get<Player>();
        player.look.vmqlvl = worn;
        player.tell(appearanceChanged, player.id, weaponChanged, worn);
    }

    Role& role;
    std::vector<DivineWeapon> owned;
    std::map<int32_t, int32_t> bosses;
    int32_t worn = 0;
};

const OnCommand record(listWeapons, [](Role& role) {
    const Weapons& weapons = role.get<Weapons>();
    WeaponRecord all{weapons.owned, {}, weapons.worn};
    for (const auto& [id, count] : weapons.bosses) all.list2.push_back({id, count});
    return all;
});

const OnCommand wake(wakeWeapon, [](Role& role, int32_t id) {
    Weapons& weapons = role.get<Weapons>();
    const Value& row = tierOf(id, 1);
    int32_t before = row.i("shangji_shenqi");
    bool isOwned = std::ranges::count(weapons.owned, id, &DivineWeapon::id) > 0;
    if (row.isNull() || isOwned || (before && !weapons.isFull(before))) throw Refused{notReady};
    if (int32_t price = row.i("jihuo_gold")) {
        role.get<Bag>().spend(ingots, price);
    } else if (row["jihuo_boss"].size()) {
        if (weapons.bosses[id] < row["jihuo_boss"][1].i()) throw Refused{notReady};
    } else if (role.record.lvl < row.i("jihuo_level")) throw Refused{notReady};
    weapons.owned.push_back({id, 1, 1});
});

const OnCommand raiseStar(raiseWeaponStar, [](Role& role, int32_t id) {
    DivineWeapon& weapon = role.get<Weapons>().find(id);
    const Value& next = starOf(id, weapon.xlvl + 1);
    if (next.isNull() || weapon.jlvl < next.i("class_level")) throw Refused{notReady};
    role.get<Bag>().spend(next.i("sub_item"), next.i("sub_num"));
    ++weapon.xlvl;
});
const OnCommand raiseTier(raiseWeaponTier, [](Role& role, int32_t id) {
    DivineWeapon& weapon = role.get<Weapons>().find(id);
    const Value& next = tierOf(id, weapon.jlvl + 1);
    if (next.isNull()) throw Refused{notReady};
    role.get<Bag>().spend(next.i("sub_item"), next.i("sub_num"));
    ++weapon.jlvl;
});
const OnCommand wear(wearWeapon, [](Role& role, int32_t id) {
    Weapons& weapons = role.get<Weapons>();
    weapons.worn = weapons.find(id).id;
    role.record.shenbingId = id;
    weapons.show();
    return id;
});

// All that are awake make him stronger; the one that goes with him also by its skill.
const OnProperty strong([](Role& role) {
    std::vector<double> sum(12);
    const Weapons& weapons = role.get<Weapons>();
    for (const DivineWeapon& weapon : weapons.owned) {
        addTo(sum, starOf(weapon.id, weapon.xlvl)["property"]);
        if (weapon.id != weapons.worn) continue;
        const Value& tier = tierOf(weapon.id, weapon.jlvl);
        int32_t more = table("skill_prop")[tier.i("skill_id")][tier.i("skill_level") - 1].i("value");
        for (size_t i = Attack; i < Defence; ++i) sum[i] += more;
    }
    return Value(std::vector<Value>(sum.begin(), sum.end()));
});

const OnDeed counts([](Role& role, Deed deed, int32_t what, int32_t) {
    Weapons& weapons = role.get<Weapons>();
    if (deed == Deed::Returned && weapons.worn) weapons.show();
    const Value& monster = table("robot")[what];
    if (deed != Deed::Killed || !monster.i("boss")) return;
    for (const Value::Field& field : table("shenqi")["class"].fields())
        if (const Value& wanted = field.value[1]["jihuo_boss"]; wanted.size() && monster.i("lvl") >= wanted[0].i())
            ++weapons.bosses[field.key.i()];
});

}  // namespace weapons

}  // namespace demo
