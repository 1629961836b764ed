#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_shijieBOSSUI.h"
#include "screens/texts.h"
#include "session/guide/TaskGuidePlayerIntegralItem.h"
#include "world/notices/events.h"

namespace {

// Beside the boss that everybody fights at once: who hurts it most, and what the player's own wounds are worth.
class TaskGuideShijieBoss : public renwuyindao_shijieBOSSUI {
public:
    TaskGuideShijieBoss() {
        click(but_tuichu, [] { SendEvent(Events::bigactivity_exit); });
        follow(*this, timeLeft).tell([this](const std::string& left) { lab_time.text(left); });
        follow(*this, [] { return session<Battlefield>().phase.jifen; }).tell([this](int32_t wounds) {
            lab_sh.text(std::to_string(wounds));
            lab_jy.fillIn(worth(wounds, "hurt_exp"));
            lab_jb.fillIn(worth(wounds, "hurt_money"));
        });
        followRanking(*this, list_xz, shpm, lab_zjpaiming, true);
    }

private:
    static bool isOpen() {
        return any(std::array{2, 7, 12, 24}, [](int32_t id) {
            const Value& row = table("activity")[id];
            return !row.isNull() && DateUtil::OpenTimeStart(row);
        });
    }
    static std::string timeLeft() {
        constexpr int32_t notOpenText = 20014;
        if (!isOpen()) return language(notOpenText);
        const auto& battle = session<Battlefield>();
        return battle.phase.boosdied ? language(Texts::ended) : DateUtil::getPeriodTimes(battle.left());
    }
    static int64_t worth(int32_t wounds, const char* factor) {
        return static_cast<int64_t>(wounds * table("battle")[MAP_SHIJIEBOSS].d(factor));
    }
};

const Registered<TaskGuideShijieBoss> taskGuideShijieBoss;

}  // namespace
