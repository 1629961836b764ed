#include "base/random.h"
#include "features/guidepanels/host/TaskGuidePlayerIntegralItem.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Spots.h"
#include "renwuyindao_birnalluandouUI.h"
#include "screens/widgets/Countdown.h"
#include "session/session.h"
#include "world/map/AutoRouteVO.h"

namespace {

// Beside the brawl behind masks: who is ahead, and the way to the spots that bring more.
class Task_BNLD_View : public renwuyindao_birnalluandouUI {
public:
    Task_BNLD_View() {
        list1.fillFrom(215444);
        list1.choose(then(&Task_BNLD_View::gotoSpot));
        click(but_tuichu1, [this] { showIf(!list1.visible(), list1); });
        click(but_tuichu, [] { SendEvent("zhenying_exit", true); });
        addEvent("s_shaluzhanchangtime", &Task_BNLD_View::updatetime);
        addEvent("s_shanlulistdatas", [this](const std::vector<BattleRank>& ranks, int32_t place) {
            if (parent()) showRanking(list_boss, jfpm, lab_zjpaiming, ranks, place);
        });
    }
    void dataSource(const Value&) override {
        session<Battlefield>().phase = {};  // of another battle
        showIf(false, list1);
        showRanking(list_boss, jfpm, lab_zjpaiming, {}, 0);
        for (UILabel* label : {&lab_11, &lab_jf1, &lab_zjpaiming}) label->text("");
    }
    void removedFromStage() override {
        left_.stop();
        renwuyindao_birnalluandouUI::removedFromStage();
    }

private:
    void updatetime() {
        if (!parent()) return;
        const Battlefield::Phase& phase = session<Battlefield>().phase;
        left_.start(phase.time);
        lab_jf1.text(std::to_string(phase.jifen));
    }
    void gotoSpot(int kind) {
        showIf(false, list1);
        if (auto spot = Spots::pick(table("battle")[31200]["auto_pos"][kind + 1], chance()))
            SendEvent("player_automove", AutoRouteVO{.sceneId = MapUtil::here(), .thingId = 0, .cell = spot});
    }

    Countdown left_{lab_11, DateUtil::getPeriodTimes};
};

const Registered<Task_BNLD_View> entered;

}  // namespace
