// Training (历练): on the first days of the server players buy experience for ingots. A tenth of it goes into a common
// pool, and a player who has bought all steps gets a share of the pool.
#include "Deeds.h"
#include "features/activities/training/messages.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"

namespace training {

using namespace demo;

using Activities = XinHuoDongGanS;

struct TrainingPool {
    static constexpr const char* saved = "trainingpool";
    int32_t exp = 20000;
    std::vector<TrainingRecord> records;
};

// Gives the player his share of the pool, and adds him to the list of players who have got one.
void sharePool(Role& role) {
    constexpr size_t mostRecords = 30;
    auto& pool = role.server.get<TrainingPool>();
    int32_t share = pool.exp * table("activity_info")[Activities::lianzhi].i("award_percent") / 100;
    pool.exp -= share;
    pool.records.insert(pool.records.begin(), {role.record.nickname, share});
    pool.records.resize(std::min(pool.records.size(), mostRecords));
    gainExp(role, share);
    role.send(gotTrainingShare, share);
}

// The second at which the server opened, and the activity began.
int32_t startOfTraining(const Server& server) { return Server::startOf(server.date() - server.day() + 1); }

// Each step can be bought once the step before it was bought.
bool isNextStep(const Role& role, int32_t place, const Value&) {
    return place == 0 || takenOf(role, Activities::lianzhi, place - 1) > 0;
}
// Buys a step: a tenth of its experience is added to the pool. The last step also brings the share of the pool.
void payStep(Role& role, int32_t place, const Value& row) {
    Server& server = role.server;
    int32_t end = startOfTraining(server) + table("activity_info")[Activities::lianzhi].i("duration_elapse");
    if (server.seconds() >= end) throw Refused{Texts::notClaimable};
    OnActivity::payIngots(role, place, row);
    int32_t experience = row["award_num"][0].i();
    server.get<TrainingPool>().exp += experience / 10;
    bool isLastStep = place + 1 == std::ssize(rowsOf(role, Activities::lianzhi));
    if (isLastStep) sharePool(role);
}
const OnActivity training(Activities::lianzhi, isNextStep, payStep);
const OnSpecial begin(Activities::TrainingStart, [](Role& role) { return startOfTraining(role.server); });
const OnSpecial pool(Activities::TrainingPool, [](Role& role) { return role.server.get<TrainingPool>().exp; });
const OnCommand records(listTrainings, [](Role& role) { return role.server.get<TrainingPool>().records; });

}  // namespace training
