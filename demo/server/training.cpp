#include "Deeds.h"
#include "features/activities/training/messages.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Server.h"

namespace training {

using namespace demo;

using All = XinHuoDongGanS;

constexpr int32_t notYet = -3703;

// A tenth of all experience that is bought goes there.
struct TrainingPool {
    static constexpr const char* saved = "trainingpool";
    int32_t exp = 20000;
    std::vector<TrainingRecord> records;
};

void sharePool(Role& role) {
    constexpr size_t kept = 30;
    auto& pool = role.server.get<TrainingPool>();
    int32_t share = pool.exp * table("activity_info")[All::lianzhi].i("award_percent") / 100;
    pool.exp -= share;
    pool.records.insert(pool.records.begin(), {role.record.nickname, share});
    pool.records.resize(std::min(pool.records.size(), kept));
    gainExp(role, share);
    role.send(gotTrainingShare, share);
}

int32_t start(const Server& server) { return Server::startOf(server.date() - server.day() + 1); }

const OnActivity training(
    All::lianzhi,
    [](const Role& role, int32_t place, const Value&) { return !place || takenOf(role, All::lianzhi, place - 1) > 0; },
    [](Role& role, int32_t place, const Value& row) {
        const Server& server = role.server;
        if (server.seconds() >= start(server) + table("activity_info")[All::lianzhi].i("duration_elapse"))
            throw Refused{notYet};
        OnActivity::payIngots(role, place, row);
        role.server.get<TrainingPool>().exp += row["award_num"][0].i() / 10;
        if (place + 1 == std::ssize(rowsOf(role, All::lianzhi))) sharePool(role);
    });
const OnSpecial begin(All::TrainingStart, [](Role& role) { return start(role.server); });
const OnSpecial pool(All::TrainingPool, [](Role& role) { return role.server.get<TrainingPool>().exp; });
const OnCommand records(listTrainings, [](Role& role) { return role.server.get<TrainingPool>().records; });

}  // namespace training
