#include "config/GlobalConfig.h"
#include "features/dungeons/events.h"
#include "features/dungeons/FubenDataControl.h"
#include "features/dungeons/guild/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_guaiwudiaoluoUI.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "script/session.h"
#include "session/guide/floors.h"
#include "world/leaving.h"
#include "world/map/MapUtil.h"
#include "world/notices/WayOut.h"

namespace {

// The panel that is shown in the dungeon with the guild's bosses. It says whether the boss of this floor is alive, and
// what the boss drops. Buttons lead to the next floor and out.
class DupHanghuiView : public renwuyindao_guaiwudiaoluoUI {
public:
    DupHanghuiView() {
        countdown_.overHandler(then([this] { session<WayOut>().leave(Events::s_exitfuben, timeLabel); }));
        click(leaveButton, [] { SendEvent(Events::s_exitfuben); });
        addEvent(Events::duphang_change, &DupHanghuiView::upDate);
    }
    void dataSource(const Value&) override {
        boss_ = floorBoss();
        buttons_.find();
        setAwaditem(award_, drops(), {}, false);
        upDate();
    }
    void removedFromStage() override { countdown_.stop(); }

private:
    // The items that the boss of this floor drops. They stand in the table at the same place as the boss.
    const Value& drops() const {
        static const Value none = std::vector<Value>();
        if (!boss_) return none;
        const Value& script = table("script")[MAP_HANGHUIBOSS];
        const Value& bosses = script["finish"]["boss"];
        int place = 0;
        for (int i = 0; i < static_cast<int>(bosses.size()); ++i)
            if (bosses[i].i() == boss_) place = i;
        return script["show_item"][place];
    }
    void upDate() {
        constexpr uint32_t green = 0x42CF1C;
        const auto& dungeons = session<FubenDataControl>();
        bool isAlive = dungeons.dupHang->num > 0;
        std::string state = language(isAlive ? Texts::bossAppeared : Texts::bossKilled);
        bossLabel.text(boss_ ? table("robot")[boss_].s("name") + " " + state : "");
        bossLabel.color(isAlive ? green : Color::RED);
        SendEvent(Events::updatebossstate, boss_, isAlive);
        int32_t secondsLeft = GlobalConfig::daojishi(*dungeons.guildEnds);
        if (secondsLeft > 0 && parent()) countdown_.start(secondsLeft);
    }

    Countdown countdown_{timeLabel, DateUtil::getPeriodTimes4};
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 3, 1, SlotLook{.offx = 8});
    FloorButtons buttons_{*this, nextFloorButton, leaveButton};
    int32_t boss_ = 0;
};

const Registered<DupHanghuiView> dupHanghuiView;
// The player loses nothing by leaving: he can come back as long as others of his guild fight.
const AtStake nothing([] { return FubenDataControl::dungeonOf(MapUtil::here()) == MAP_HANGHUIBOSS; },
                      [] { return std::string(); });

}  // namespace
