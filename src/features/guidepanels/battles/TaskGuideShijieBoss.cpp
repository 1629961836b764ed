#include "base/lists.h"
#include "features/guidepanels/host/TaskGuidePlayerIntegralItem.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_shijieBOSSUI.h"
#include "screens/Watcher.h"
#include "screens/widgets/Countdown.h"
#include "world/notices/events.h"

namespace {

// Beside the boss that everybody fights at once: who hurts it most, and what the player's own wounds are worth.
class TaskGuideShijieBoss : public renwuyindao_shijieBOSSUI {
public:
    TaskGuideShijieBoss() {
        click(but_tuichu, [] { SendEvent(Events::bigactivity_exit, true); });
        addEvent(Events::s_shijiebossuptime, &TaskGuideShijieBoss::UpBossTimedata);
        follow(*this, &TaskGuideShijieBoss::isOpen).tell([this](bool) { UpBossTimedata(); });
        addEvent(Events::s_shijiebosslistdata, [this](const std::vector<BattleRank>& ranks, int32_t) {
            if (parent()) showRanking(list_xz, shpm, lab_zjpaiming, ranks, ownPlace(ranks));
        });
    }
    void dataSource(const Value&) override {
        const auto& ranks = session<Battlefield>().ranks;
        showRanking(list_xz, shpm, lab_zjpaiming, ranks, ownPlace(ranks));
        UpBossTimedata();
    }
    void removedFromStage() override { left_.stop(); }

private:
    static bool isOpen() {
        return any(std::array{2, 7, 12, 24}, [](int32_t id) {
            const Value& row = table("activity")[id];
            return !row.isNull() && DateUtil::OpenTimeStart(row);
        });
    }
    void UpBossTimedata() {
        constexpr int32_t isClosed = 20014, isDead = 215446;
        if (!parent()) return;
        left_.stop();
        if (!isOpen()) return lab_time.text(language(isClosed));
        const auto& battle = session<Battlefield>();
        if (battle.phase.boosdied) lab_time.text(language(isDead));
        else left_.start(battle.left());
        lab_sh.text(std::to_string(battle.phase.jifen));
        lab_jy.text(worth(exp_, "hurt_exp"));
        lab_jb.text(worth(money_, "hurt_money"));
    }
    static std::string worth(const std::string& words, const char* factor) {
        double all = session<Battlefield>().phase.jifen * table("battle")[MAP_SHIJIEBOSS].d(factor);
        return fillIn(words, {std::to_string(static_cast<int64_t>(all))});
    }

    const std::string exp_ = lab_jy.text(), money_ = lab_jb.text();
    Countdown left_{lab_time, DateUtil::getPeriodTimes};
};

const Registered<TaskGuideShijieBoss> taskGuideShijieBoss;

}  // namespace
