#include "gamedata/Battlefield.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "renwuyindao_gongxianlistUI.h"
#include "renwuyindao_gongxianUI.h"
#include "screens/Watcher.h"

namespace {

int32_t ownPoints() { return session<Battlefield>().phase.jifen; }

struct Threshold {
    int32_t points, rate;
};
struct RYListItems : renwuyindao_gongxianlistUI {
    void dataSource(const Threshold& row) {
        lab_jf.fillIn(row.points);
        lab_jc.fillIn(row.rate);
        gray(ownPoints() < row.points);
    }
};

// In the war for the dragon city: what the player's side has done, and from how many points on he gets more of them.
class TaskRongYaoGongXian : public renwuyindao_gongxianUI {
public:
    TaskRongYaoGongXian() {
        follow(*this, ownSide).tell([this](int32_t done) { lab_gx.fillIn(done); });
        follow(*this, ownPoints).tell([this](int32_t points) {
            lab_jf.fillIn(points);
            list_gx.refresh();
        });
    }
    void dataSource(const Value&) override {
        const Value &points = table("battle")[Map_LCZC]["gongxian"], &rates = table("battle")[Map_LCZC]["gx_rate"];
        std::vector<Threshold> rows;
        for (int i = 1; i < static_cast<int>(points.size()); ++i)
            rows.push_back({points[i][0].i(), rates[i].i() - rates[0].i()});
        sortBy(rows, [](const Threshold& row) { return -row.points; });
        list_gx.array<RYListItems>(std::move(rows));
    }

private:
    static int32_t ownSide() {
        const auto& sides = session<Battlefield>().contributions;
        auto own = static_cast<size_t>(myself().getLongChengIndex() - 1);
        return own < sides.size() ? sides[own] : 0;
    }
};

const Registered<TaskRongYaoGongXian> taskRongYaoGongXian;

}  // namespace
