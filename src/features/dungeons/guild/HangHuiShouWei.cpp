#include "config/GlobalConfig.h"
#include "features/dungeons/events.h"
#include "features/dungeons/FubenDataControl.h"
#include "features/dungeons/guild/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_shouweiUI.h"
#include "screens/widgets/Countdown.h"
#include "script/session.h"
#include "world/notices/WayOut.h"

namespace {

// Beside those who come in waves for the guild: how many have come, and what holding them off brings.
class HangHuiShouWei : public renwuyindao_shouweiUI {
public:
    HangHuiShouWei() {
        click(but_tuichu, [] { SendEvent(Events::s_exitfuben); });
        left_.overHandler(then([this] { session<WayOut>().leave(Events::s_exitfuben, lab_sj); }));
        addEvent(Events::setshowweidata, &HangHuiShouWei::setDataS);
        addEvent(Events::funbenOver, [this](int32_t id) {
            constexpr int32_t toLeave = 10;
            if (id != MAP_SHOUWEI || !parent()) return;
            *dungeons().guildEnds = 0;
            left_.stop();
            session<WayOut>().open(toLeave, Events::s_exitfuben, lab_sj);
        });
    }
    void dataSource(const Value&) override { setDataS(); }
    void removedFromStage() override { left_.stop(); }

private:
    static FubenDataControl& dungeons() { return session<FubenDataControl>(); }

    void setDataS() {
        constexpr int32_t funds = 12;
        const GuildWave& wave = *dungeons().guildWave;
        lab_dq.fillIn(wave.curr, wave.max);
        const Value& reward = table("league_tafang")["attack"][std::max(wave.curr, 1)];
        if (!reward.isNull()) {
            gezi1.show(reward["award_item"][0].i());
            gezi2.show(funds, reward.i("hanghui_zj"));
        }
        if (int32_t left = GlobalConfig::daojishi(*dungeons().guildEnds); left > 0 && parent()) left_.start(left);
    }

    Countdown left_{lab_sj, DateUtil::getPeriodTimes4};
};

const Registered<HangHuiShouWei> hangHuiShouWei;

}  // namespace
