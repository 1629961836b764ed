// Rewards for bosses: for those that one kills, and for those that fall to all players of the server.
#include "Bag.h"
#include "Deeds.h"
#include "features/opsactivities/bosses/messages.h"
#include "OnCommand.h"
#include "Operations.h"

using namespace demo;

namespace {

enum Refusal { notYet = -2222, bagFull = -1406 };

struct Hunter {
    static constexpr const char* saved = "hunter";
    explicit Hunter(Role&) {}
    template <class S> void body(S& s) { s(kills, taken, takenOfAll); }
    int32_t kills = 0;
    std::vector<int32_t> taken, takenOfAll;
};
struct Hunt {
    static constexpr const char* saved = "hunt";
    explicit Hunt(Server&) {}
    template <class S> void body(S& s) { s(kills); }
    int32_t kills = 0;
};

BossProgress progressOf(const Value& rows, int32_t kills, const std::vector<int32_t>& taken) {
    BossProgress progress;
    for (int32_t row : taken) progress.taken.push_back({row, 1});
    for (int32_t row = 0; row < static_cast<int32_t>(rows.size()); ++row) progress.kills.push_back({row, kills});
    return progress;
}

void take(Role& role, int32_t type, const Value& rows, int32_t kills, std::vector<int32_t>& taken, int32_t row) {
    if (runningOperationOf(role, type).isNull() || row < 0 || row >= static_cast<int32_t>(rows.size()) ||
        kills < rows[row].i("boss_num") || std::ranges::count(taken, row))
        throw Refused{notYet};
    auto& bag = role.get<Bag>();
    if (!bag.hasRoom(static_cast<int32_t>(rows[row]["award_item"].size()))) throw Refused{bagFull};
    taken.push_back(row);
    bag.reward(rows[row]["award_item"], rows[row]["award_num"]);
}

const Value& rowsFor(const char* whom) { return table("back_boss")[whom][1]; }

BossProgress own(Role& role) {
    return progressOf(rowsFor("player"), role.get<Hunter>().kills, role.get<Hunter>().taken);
}
BossProgress all(Role& role) {
    return progressOf(rowsFor("server"), role.server.get<Hunt>().kills, role.get<Hunter>().takenOfAll);
}
const OnCommand ownInfo(103015, [](Role& role) { return own(role); });
const OnCommand allInfo(103017, [](Role& role) { return all(role); });
const OnCommand takeOwn(103016, [](Role& role, int32_t row) {
    auto& hunter = role.get<Hunter>();
    take(role, ActivityVO::PlayerBoss, rowsFor("player"), hunter.kills, hunter.taken, row);
});
const OnCommand takeOfAll(103018, [](Role& role, int32_t row) {
    take(role, ActivityVO::ServerBoss, rowsFor("server"), role.server.get<Hunt>().kills, role.get<Hunter>().takenOfAll,
         row);
});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t count) {
    if (deed != Deed::Killed || !table("robot")[monster].i("boss")) return;
    role.get<Hunter>().kills += count, role.server.get<Hunt>().kills += count;
    role.send(503015, own(role)), role.send(503017, all(role));
});

}  // namespace
