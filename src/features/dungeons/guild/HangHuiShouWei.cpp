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

// The panel that is shown while a guild defends itself against waves of monsters, with the number of the wave, the time
// that is left, and the reward.
class HangHuiShouWei : public renwuyindao_shouweiUI {
public:
    HangHuiShouWei() {
        click(leaveButton, [] { SendEvent(Events::s_exitfuben); });
        countdown_.overHandler(then([this] { session<WayOut>().leave(Events::s_exitfuben, timeLabel); }));
        addEvent(Events::setshowweidata, &HangHuiShouWei::setDataS);
        addEvent(Events::funbenOver, &HangHuiShouWei::end);
    }
    void dataSource(const Value&) override { setDataS(); }
    void removedFromStage() override { countdown_.stop(); }

private:
    static FubenDataControl& dungeons() { return session<FubenDataControl>(); }

    void end(int32_t dungeon) {
        constexpr int32_t secondsToLeave = 10;
        if (dungeon != MAP_SHOUWEI || !parent()) return;
        *dungeons().guildEnds = 0;
        countdown_.stop();
        session<WayOut>().open(secondsToLeave, Events::s_exitfuben, timeLabel);
    }
    // Shows the present wave and its reward: an item for the player, and money for the guild's funds.
    void setDataS() {
        constexpr int32_t guildFunds = 12;
        const GuildWave& wave = *dungeons().guildWave;
        waveLabel.fillIn(wave.curr, wave.max);
        const Value& reward = table("league_tafang")["attack"][std::max(wave.curr, 1)];
        if (!reward.isNull()) {
            rewardSlot.show(reward["award_item"][0].i());
            fundsSlot.show(guildFunds, reward.i("hanghui_zj"));
        }
        int32_t secondsLeft = GlobalConfig::daojishi(*dungeons().guildEnds);
        if (secondsLeft > 0 && parent()) countdown_.start(secondsLeft);
    }

    Countdown countdown_{timeLabel, DateUtil::getPeriodTimes4};
};

const Registered<HangHuiShouWei> hangHuiShouWei;

}  // namespace
