// Retrieval (资源找回): today the player can claim the rewards of dungeons and other daily features that he left out
// yesterday. For ingots he gets the full reward, and a smaller one for free.
#include "Asked.h"
#include "Bag.h"
#include "base/maps.h"
#include "Dungeons.h"
#include "features/welfare/retrieval/events.h"
#include "features/welfare/retrieval/Missed.h"
#include "OnCommand.h"
#include "OnMissed.h"
#include "Rebirths.h"
#include "Reincarnations.h"

namespace retrieval {

using namespace demo;

constexpr int32_t conditionsNotMet = -2222;  // the text of a refusal

struct Retrievals {
    static constexpr const char* saved = "retrievals";
    int32_t day = 0;
    std::map<int32_t, int32_t> modes;  // by feature: whether its reward was retrieved for ingots or for free today
};

// The missed runs of yesterday's dungeon or feature that can be retrieved. If that was done already, the result is the
// constant `retrieved` plus the mode in which it was done, as the client expects it.
int32_t numberOf(Role& role, int32_t id) {
    auto& retrievals = role.get<Retrievals>();
    auto& dungeons = role.get<Dungeons>();
    dungeons.of(id);  // begins the new day, if one has begun
    if (retrievals.day != dungeons.day) {
        retrievals.day = dungeons.day;
        retrievals.modes.clear();
    }
    if (auto mode = findIn(retrievals.modes, id)) return Retrievable::retrieved + *mode;
    if (auto missed = OnMissed::find(id)) return missed->runs(role);
    const Value& dungeon = table("duplicate")[id];
    bool couldEnter = dungeons.wasThere && role.record.lvl >= dungeon.i("level");
    if (!couldEnter) return 0;
    auto yesterday = findIn(dungeons.yesterday, id);
    int32_t runsYesterday = yesterday ? yesterday->runs : 0;
    return std::max(0, dungeon.i("times") - runsYesterday);
}

Retrievable rowOf(Role& role, int32_t id) {
    auto missed = OnMissed::find(id);
    int32_t task = missed && missed->task ? missed->task(role) : 0;
    return {id, numberOf(role, id), task};
}

const OnCommand list(Events::S_ZiYuanZhaoHuiData, [](Role& role) {
    std::vector<Retrievable> rows;
    for (const Value::Field& row : table("back").fields()) rows.push_back(rowOf(role, row.key.i()));
    return rows;
});

// Gives the rewards for all missed runs of a dungeon or feature.
const OnCommand retrieve(Events::S_ZiYuanZhaoHui, [](Role& role, Known<"back"> id, int32_t mode) {
    auto& bag = role.get<Bag>();
    Retrievable row = rowOf(role, id);
    int32_t runs = row.num;
    bool isPaid = mode == Retrievable::Ingots;
    if (runs <= 0 || runs >= Retrievable::retrieved) throw Refused{conditionsNotMet};
    Missed missed(
        row, runs, !isPaid,
        {role.server.day(), role.record.lvl, role.get<Reincarnations>().now.level, role.get<Rebirths>().level});
    bag.checkRoom(missed.items, missed.counts);
    constexpr int32_t ingots = 1;
    if (isPaid) bag.spend(ingots, int64_t{runs} * id.row().i("gold"));
    bag.reward(missed.items, missed.counts);
    role.get<Retrievals>().modes[id] = isPaid ? Retrievable::Ingots : Retrievable::Free;
    return Retrieved{id, numberOf(role, id)};
});

}  // namespace retrieval
