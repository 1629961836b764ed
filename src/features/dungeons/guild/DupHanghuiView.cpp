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

// Beside the boss of the guild: whether it lives, what it leaves, and the way on.
class DupHanghuiView : public renwuyindao_guaiwudiaoluoUI {
public:
    DupHanghuiView() {
        left_.overHandler(then([this] { session<WayOut>().leave(Events::s_exitfuben, time); }));
        click(but_tuichu, [] { SendEvent(Events::s_exitfuben); });
        addEvent(Events::duphang_change, &DupHanghuiView::upDate);
    }
    void dataSource(const Value&) override {
        boss_ = floorBoss();
        buttons_.find();
        setAwaditem(award_, drops(), {}, false);
        upDate();
    }
    void removedFromStage() override { left_.stop(); }

private:
    const Value& drops() const {
        static const Value none = std::vector<Value>();
        if (!boss_) return none;
        const Value &script = table("script")[MAP_HANGHUIBOSS], &bosses = script["finish"]["boss"];
        int place = 0;
        for (int i = 0; i < static_cast<int>(bosses.size()); ++i)
            if (bosses[i].i() == boss_) place = i;
        return script["show_item"][place];
    }
    void upDate() {
        constexpr uint32_t lives = 0x42CF1C;
        const auto& dungeons = session<FubenDataControl>();
        bool isAlive = dungeons.dupHang->num > 0;
        lab_time1.text(boss_ ? table("robot")[boss_].s("name") + " " +
                                   language(isAlive ? Texts::bossAppeared : Texts::bossKilled)
                             : "");
        lab_time1.color(isAlive ? lives : Color::RED);
        SendEvent(Events::updatebossstate, boss_, isAlive);
        if (int32_t left = GlobalConfig::daojishi(*dungeons.guildEnds); left > 0 && parent()) left_.start(left);
    }

    Countdown left_{time, DateUtil::getPeriodTimes4};
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(gezi1, 3, 1, SlotLook{.offx = 8});
    FloorButtons buttons_{*this, but_jrxc, but_tuichu};
    int32_t boss_ = 0;
};

const Registered<DupHanghuiView> dupHanghuiView;
const AtStake nothing([] { return FubenDataControl::dungeonOf(MapUtil::here()) == MAP_HANGHUIBOSS; },
                      [] { return std::string(); });  // he can come back as long as others fight

}  // namespace
