#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_shijieBOSSUI.h"
#include "screens/texts.h"
#include "session/guide/TaskGuidePlayerIntegralItem.h"
#include "world/notices/events.h"

namespace {

// The panel at the left edge of the screen during the fight against the world boss (世界首领), whom all players fight
// together. It shows who has done the most damage, and what the player gets for his own damage.
class TaskGuideShijieBoss : public renwuyindao_shijieBOSSUI {
public:
    TaskGuideShijieBoss() {
        click(leaveButton, [] { SendEvent(Events::bigactivity_exit); });
        follow(*this, timeLeft).tell([this](const std::string& left) { timeLabel.text(left); });
        follow(*this, [] { return session<Battlefield>().phase.jifen; }).tell([this](int32_t damage) {
            damageLabel.text(std::to_string(damage));
            experienceLabel.fillIn(rewardFor(damage, "hurt_exp"));
            coinsLabel.fillIn(rewardFor(damage, "hurt_money"));
        });
        followRanking(*this, rankingList, noRankingImage, ownPlaceLabel, true);
    }

private:
    static bool isOpen() {
        constexpr std::array activities{2, 7, 12, 24};  // the rows with the hours of the boss
        return any(activities, [](int32_t id) {
            const Value& row = table("activity")[id];
            return !row.isNull() && DateUtil::OpenTimeStart(row);
        });
    }
    static std::string timeLeft() {
        constexpr int32_t notBegun = 20014;
        if (!isOpen()) return language(notBegun);
        const auto& battle = session<Battlefield>();
        return battle.phase.boosdied ? language(Texts::ended) : DateUtil::getPeriodTimes(battle.left());
    }
    // `column` is the name of the column with the reward for one point of damage.
    static int64_t rewardFor(int32_t damage, const char* column) {
        return static_cast<int64_t>(damage * table("battle")[MAP_SHIJIEBOSS].d(column));
    }
};

const Registered<TaskGuideShijieBoss> taskGuideShijieBoss;

}  // namespace
