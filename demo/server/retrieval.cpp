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
#include "screens/texts.h"

namespace retrieval {

using namespace demo;

struct Retrievals {
    static constexpr const char* saved = "retrievals";
    int32_t day = 0;
    std::map<int32_t, int32_t> modes;  // by feature: whether its reward was retrieved for ingots or for free today
};

// How many runs of a dungeon or another feature the player has missed yesterday and can retrieve today. After he has
// retrieved them, the client expects a special number instead: 10000 (Retrievable::retrieved) plus the mode that he has
// chosen, which is 1 for ingots and 2 for free.
int32_t missedRunsOf(Role& role, int32_t id) {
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
    return {id, missedRunsOf(role, id), task};
}

const OnCommand list(Events::S_ZiYuanZhaoHuiData, [](Role& role) {
    std::vector<Retrievable> rows;
    for (const Value::Field& row : table("back").fields()) rows.push_back(rowOf(role, row.key.i()));
    return rows;
});

// Gives the player the rewards for all runs of a dungeon or feature that he has missed yesterday. In the mode `Ingots`
// he pays for each run and gets the full rewards. In the mode `Free` he gets only a part of them.
const OnCommand retrieve(Events::S_ZiYuanZhaoHui, [](Role& role, Known<"back"> id, int32_t mode) {
    auto& bag = role.get<Bag>();
    Retrievable row = rowOf(role, id);
    if (!row.isOpen()) throw Refused{Texts::conditionsNotMet};  // nothing was missed, or it was retrieved already
    int32_t runs = row.num;
    bool isFree = mode != Retrievable::Ingots;
    Missed::Player player{role.server.day(), role.record.lvl, role.get<Reincarnations>().now.level,
                          role.get<Rebirths>().level};
    Missed missed(row, runs, isFree, player);
    bag.checkRoom(missed.items, missed.counts);
    constexpr int32_t ingots = 1;
    if (!isFree) bag.spend(ingots, int64_t{runs} * id.row().i("gold"));
    bag.reward(missed.items, missed.counts);
    role.get<Retrievals>().modes[id] = isFree ? Retrievable::Free : Retrievable::Ingots;
    return Retrieved{id, missedRunsOf(role, id)};
});

}  // namespace retrieval
