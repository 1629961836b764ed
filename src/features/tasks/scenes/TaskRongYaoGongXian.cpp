#include "gamedata/Battlefield.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "renwuyindao_gongxianlistUI.h"
#include "renwuyindao_gongxianUI.h"
#include "screens/Watcher.h"

namespace {

int32_t ownPoints() { return session<Battlefield>().phase.jifen; }

// From this number of points on the player gets `bonus` percent more points for all that he does.
struct Threshold {
    int32_t points, bonus;
};
struct RYListItems : renwuyindao_gongxianlistUI {
    void dataSource(const Threshold& threshold) {
        pointsLabel.fillIn(threshold.points);
        bonusLabel.fillIn(threshold.bonus);
        gray(ownPoints() < threshold.points);
    }
};

// The panel at the left edge of the screen during the war for the dragon city. It shows the contribution of the
// player's side, his own points, and the bonus that he gets from a certain number of points on.
class TaskRongYaoGongXian : public renwuyindao_gongxianUI {
public:
    TaskRongYaoGongXian() {
        follow(*this, contributionOfOwnSide).tell([this](int32_t contribution) {
            contributionLabel.fillIn(contribution);
        });
        follow(*this, ownPoints).tell([this](int32_t points) {
            pointsLabel.fillIn(points);
            bonusList.refresh();
        });
    }
    void dataSource(const Value&) override {
        const Value& battle = table("battle")[Map_LCZC];
        const Value &points = battle["gongxian"], &rates = battle["gx_rate"];
        // The first entry of both columns is for players without a bonus.
        int32_t usualRate = rates[0].i();
        std::vector<Threshold> thresholds;
        for (int i = 1; i < static_cast<int>(points.size()); ++i)
            thresholds.push_back({points[i][0].i(), rates[i].i() - usualRate});
        sortBy(thresholds, [](const Threshold& threshold) { return -threshold.points; });
        bonusList.array<RYListItems>(std::move(thresholds));
    }

private:
    static int32_t contributionOfOwnSide() {
        const auto& sides = session<Battlefield>().contributions;
        auto ownSide = static_cast<size_t>(myself().getLongChengIndex() - 1);
        return ownSide < sides.size() ? sides[ownSide] : 0;
    }
};

const Registered<TaskRongYaoGongXian> taskRongYaoGongXian;

}  // namespace
