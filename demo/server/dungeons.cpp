#include "Bag.h"
#include "Deeds.h"
#include "Excursion.h"
#include "features/dungeons/messages.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "Server.h"

using namespace demo;

namespace {

enum Refusal { tooLow = -2101, noneLeft = -2102, notCleared = -2103, tooFewIngots = -1407, nothingWaits = -2104 };

// What a character has done in dungeons today, and the one that he is in.
struct Dungeons {
    static constexpr const char* saved = "dungeons";
    explicit Dungeons(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, today, cleared); }

    struct Today {
        int32_t runs = 0, bought = 0;
    };
    Today& of(int32_t id) {
        if (int32_t now = role.server.seconds() / 86400; std::exchange(day, now) != now) today.clear();
        return today[id];
    }

    Role& role;
    int32_t day = 0;
    std::map<int32_t, Today> today;
    std::map<int32_t, int32_t> cleared;

    int32_t current = 0, reward = 0;  // the one that he is in, and one that he was through
};

const Value& rowOf(int32_t id) {
    const Value& row = table("duplicate")[id];
    if (row.isNull()) throw Refused{nothingWaits};
    return row;
}

// Throws when there is no entry left, and else takes it when the dungeon is over.
void checkEntry(Role& role, int32_t id) {
    const Value& row = rowOf(id);
    Dungeons::Today& today = role.get<Dungeons>().of(id);
    if (role.record.lvl < row.i("level")) throw Refused{tooLow};
    if (today.runs >= row.i("times") + today.bought) throw Refused{noneLeft};
}

void reward(Role& role, int32_t id) { role.get<Bag>().reward(rowOf(id)["award_item"], rowOf(id)["award_num"]); }

DungeonTargets targetsIn(const Scene& scene) {
    DungeonTargets left{};
    for (const auto& thing : scene.things)
        if (auto* monster = thing->as<Monster>(); monster && monster->hp > 0)
            ++(monster->row.i("boss") ? left.bosses : left.monsters);
    return left;
}

const OnCommand enter(102101, [](Role& role, int32_t id) {
    checkEntry(role, id);
    auto& own = role.get<Dungeons>();
    auto scene = role.server.world.copy(id + 1);
    own.current = id, own.reward = 0;
    role.send(801014, targetsIn(*scene));
    role.get<Excursion>().begin(scene);
});

// Whoever has killed them all is through.
const OnDeed killed([](Role& role, Deed deed, int32_t, int32_t) {
    auto& own = role.get<Dungeons>();
    Scene* scene = role.get<Player>().scene;
    if (deed != Deed::Killed || !own.current || own.reward || !scene || scene->id != own.current + 1) return;
    DungeonTargets left = targetsIn(*scene);
    role.send(801014, left);
    if (left.monsters + left.bosses) return;
    ++own.of(own.current).runs, own.cleared[own.current] = 1;
    role.send(801011, own.reward = own.current);
});

const OnCommand claim(102119, [](Role& role, const DungeonId& dungeon) {
    auto& own = role.get<Dungeons>();
    if (own.reward != dungeon.id) throw Refused{nothingWaits};
    own.reward = 0;
    reward(role, dungeon.id);
});

const OnCommand leave(102104, [](Role& role) {
    role.get<Dungeons>().current = 0;
    role.get<Excursion>().end();
});

const OnCommand sweep(102116, [](Role& role, const DungeonId& dungeon) {
    checkEntry(role, dungeon.id);
    auto& own = role.get<Dungeons>();
    if (!own.cleared.count(dungeon.id)) throw Refused{notCleared};
    ++own.of(dungeon.id).runs;
    reward(role, dungeon.id);
});

const OnCommand buy(102120, [](Role& role, int32_t id, int32_t count) {
    const Value& row = rowOf(id);
    Dungeons::Today& today = role.get<Dungeons>().of(id);
    int32_t price = row["saodang"][1].i() * count;
    if (count <= 0 || today.bought + count > row["buy_times"][role.record.tequanLvl].i()) throw Refused{noneLeft};
    if (!role.get<Bag>().remove(row["saodang"][0].i(), price)) throw Refused{tooFewIngots};
    today.bought += count;
    return DungeonId{id, count};
});

const OnCommand records(102106, [](Role& role) {
    std::vector<DungeonRecord> all;
    auto& own = role.get<Dungeons>();
    for (const Value::Field& row : table("duplicate").fields()) {
        int32_t id = row.key.i();
        all.push_back({id, own.of(id).runs, own.reward == id, own.cleared[id], own.of(id).bought});
    }
    return all;
});
const OnCommand record(102105, [](Role& role, int32_t id) {
    auto& own = role.get<Dungeons>();
    return DungeonState{id, own.of(id).runs, own.of(id).bought, 0, own.cleared[id], 0, 0};
});

}  // namespace
