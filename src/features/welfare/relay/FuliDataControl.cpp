// Small services of the server that no window of ours uses by itself: scripts do, by the names of the events.
#include "features/companions/tiers/Tiers.h"
#include "features/tasks/messages.h"
#include "features/welfare/relay/events.h"
#include "features/welfare/relay/messages.h"
#include "gamedata/DateUtil.h"
#include "net/BaseControl.h"
#include "screens/alerts/alerts.h"
#include "screens/Watcher.h"
#include "screens/widgets/Needed.h"
#include "script/registry.h"
#include "session/hud/events.h"
#include "world/entities/events.h"
#include "world/replication/events.h"

namespace {

const Refusal services(Silent, {Events::up_timebuynum, Events::s_newbossname});

struct FuliDataControl : BaseControl {
    FuliDataControl() {
        reply(Events::up_timebuynum,
              [](const std::vector<int32_t>& left) { SendEvent(Events::r_up_timebuynum, left); });
        reply(Events::s_newbossname,
              [](const std::vector<std::string>& names) { SendEvent(Events::updata_newbossname, names); });
        reply(Events::sendjihuomadata, [] { alertLanguage(redeemed); });
        reply(countAdmirers, [](int32_t first, int32_t second) { SendEvent(Events::r_chongbai_num, first, second); });
        reply(worshipPlayer, [] { SendEvent(Events::r_chongbai_other); });
        reply({unusedAwardAnswer, unusedLevelNews}, [] {});
        addEvent({Events::playerlvlup, Events::renturnchangetranlvl}, [] { SendEvent(Events::youshanglevelup); });
        addEvent(Events::s_kaifumubiaodata, [] {
            constexpr int32_t merged = 3000, opened = 10999;
            if (DateUtil::isHeOrOpen()) SendEvent(Events::sendawardgiftdata, merged);
            else if (DateUtil::openday() < goalDays) SendEvent(Events::sendawardgiftdata, opened);
            else SendEvent(Events::removeyoushangbut, goalButton);
        });
        addEvent(Events::s_kaifumubiao, [] {
            bool runs = !DateUtil::isHeOrOpen() && DateUtil::openday() < goalDays;
            if (runs) SendEvent(Events::showyoushangbut, 3, goalButton);
            else SendEvent(Events::removeyoushangbut, goalButton);
        });
    }
    static constexpr int32_t redeemed = 18059, goalDays = 7;
    static constexpr const char* goalButton = "btn_kaifumubiao";
};

// Scripts hear whether the player has what his wings need to become better.
struct WingMaterial : Owner {
    WingMaterial() {
        follow(*this, isThere).tell([](bool on) { SendEvent(Events::upchibangdata, on); });
        addEvent(Events::updataWingTishi, [] { SendEvent(Events::upchibangdata, isThere()); });
    }
    static bool isThere() {
        constexpr int32_t first = 103201400;
        int32_t own = Tiers::wings.own();
        const Value& row = Tiers::wings.levelOf(own ? own : first);
        return row.i("item_id") && Needed(row).isThere();
    }
};

// Rewards of three kinds, by one command.
struct SolVaneControl : BaseControl {
    SolVaneControl() {
        reply(Events::sendsolvaneaward, [](const Asked<KindAward>& award) {
            constexpr EventOf<KindAward> solvane[] = {Events::returnvmq, Events::returnsolvane, Events::returncobrell};
            if (award->isType >= 1 && award->isType <= 3) SendEvent(solvane[award->isType - 1], award);
        });
    }
};

const Controller<FuliDataControl> welfare;
const Controller<SolVaneControl> solvane;
const Controller<WingMaterial> wings;

}  // namespace
