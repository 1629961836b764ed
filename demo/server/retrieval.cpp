// Rewards of what somebody has left out yesterday.
#include "Asked.h"
#include "Bag.h"
#include "Dungeons.h"
#include "features/welfare/retrieval/events.h"
#include "features/welfare/retrieval/Missed.h"
#include "OnCommand.h"
#include "OnMissed.h"
#include "Rebirths.h"
#include "Reincarnations.h"

namespace retrieval {

using namespace demo;

constexpr int32_t nothingLeft = -2222;

struct Retrievals {
    static constexpr const char* saved = "retrievals";
    int32_t day = 0;
    std::map<int32_t, int32_t> modes;  // of what was retrieved today
};

int32_t numberOf(Role& role, int32_t id) {
    auto& own = role.get<Retrievals>();
    auto& dungeons = role.get<Dungeons>();
    dungeons.of(id);
    if (own.day != dungeons.day) {
        own.day = dungeons.day;
        own.modes.clear();
    }
    if (auto known = own.modes.find(id); known != own.modes.end()) return Retrievable::retrieved + known->second;
    if (auto missed = OnMissed::find(id)) return missed->runs(role);
    const Value& dungeon = table("duplicate")[id];
    if (!dungeons.wasThere || role.record.lvl < dungeon.i("level")) return 0;
    auto done = dungeons.yesterday.find(id);
    return std::max(0, dungeon.i("times") - (done == dungeons.yesterday.end() ? 0 : done->second.runs));
}

Retrievable rowOf(Role& role, int32_t id) {
    auto missed = OnMissed::find(id);
    return {id, numberOf(role, id), missed && missed->task ? missed->task(role) : 0};
}

const OnCommand list(Events::S_ZiYuanZhaoHuiData, [](Role& role) {
    std::vector<Retrievable> rows;
    for (const Value::Field& row : table("back").fields()) rows.push_back(rowOf(role, row.key.i()));
    return rows;
});

const OnCommand retrieve(Events::S_ZiYuanZhaoHui, [](Role& role, Known<"back"> id, int32_t mode) {
    auto& bag = role.get<Bag>();
    Retrievable row = rowOf(role, id);
    int32_t runs = row.num;
    bool isPaid = mode == Retrievable::Ingots;
    if (runs <= 0 || runs >= Retrievable::retrieved) throw Refused{nothingLeft};
    Missed missed(
        row, runs, !isPaid,
        {role.server.day(), role.record.lvl, role.get<Reincarnations>().now.level, role.get<Rebirths>().level});
    bag.checkRoom(missed.items, missed.counts);
    if (isPaid) bag.spend(1, int64_t{runs} * id.row().i("gold"));
    bag.reward(missed.items, missed.counts);
    role.get<Retrievals>().modes[id] = isPaid ? Retrievable::Ingots : Retrievable::Free;
    return Retrieved{id, numberOf(role, id)};
});

}  // namespace retrieval
