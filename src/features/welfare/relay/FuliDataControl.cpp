// Passes answers of the server on to scripts of packages. The game's own windows don't use them.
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
    static constexpr int32_t redeemedText = 18059;
    // The button for the goals of a new server (开服目标) is shown in the first days after the opening.
    static constexpr int32_t goalDays = 7;
    static constexpr const char* goalButton = "btn_kaifumubiao";

    FuliDataControl() {
        // The answers of the server go on to scripts as events.
        reply(Events::up_timebuynum,
              [](const std::vector<int32_t>& left) { SendEvent(Events::r_up_timebuynum, left); });
        reply(Events::s_newbossname,
              [](const std::vector<std::string>& names) { SendEvent(Events::updata_newbossname, names); });
        reply(Events::sendjihuomadata, [] { alertLanguage(redeemedText); });
        reply(countAdmirers, [](int32_t first, int32_t second) { SendEvent(Events::r_chongbai_num, first, second); });
        reply(worshipPlayer, [] { SendEvent(Events::r_chongbai_other); });
        reply({unusedAwardAnswer, unusedLevelNews}, [] {});
        addEvent({Events::playerlvlup, Events::renturnchangetranlvl}, [] { SendEvent(Events::youshanglevelup); });
        // A script asks for the rewards of the goals, or for their button.
        addEvent(Events::s_kaifumubiaodata, [] {
            constexpr int32_t rewardsAfterMerge = 3000, rewardsAfterOpening = 10999;
            if (DateUtil::isHeOrOpen()) SendEvent(Events::sendawardgiftdata, rewardsAfterMerge);
            else if (hasGoals()) SendEvent(Events::sendawardgiftdata, rewardsAfterOpening);
            else SendEvent(Events::removeyoushangbut, goalButton);
        });
        addEvent(Events::s_kaifumubiao, [] {
            constexpr int buttonKind = 3;
            if (hasGoals()) SendEvent(Events::showyoushangbut, buttonKind, goalButton);
            else SendEvent(Events::removeyoushangbut, goalButton);
        });
    }
    static bool hasGoals() { return !DateUtil::isHeOrOpen() && DateUtil::openday() < goalDays; }
};

// Tells scripts whether the player has the items that the next level of his wings needs.
struct WingMaterial : Owner {
    WingMaterial() {
        follow(*this, hasItems).tell([](bool on) { SendEvent(Events::upchibangdata, on); });
        addEvent(Events::updataWingTishi, [] { SendEvent(Events::upchibangdata, hasItems()); });
    }
    static bool hasItems() {
        constexpr int32_t firstWings = 103201400;
        int32_t ownWings = Tiers::wings.own();  // 0 until the player has wings
        const Value& row = Tiers::wings.levelOf(ownWings ? ownWings : firstWings);
        return row.i("item_id") && Needed(row).isThere();
    }
};

// Tells scripts that a reward was claimed. Each of the three activities has its own event.
struct SolVaneControl : BaseControl {
    SolVaneControl() {
        reply(Events::sendsolvaneaward, [](const Asked<KindAward>& claim) {
            switch (claim->isType) {
                case 1: return SendEvent(Events::returnvmq, claim);
                case 2: return SendEvent(Events::returnsolvane, claim);
                case 3: return SendEvent(Events::returncobrell, claim);
                default: return;
            }
        });
    }
};

const Controller<FuliDataControl> welfare;
const Controller<SolVaneControl> solvane;
const Controller<WingMaterial> wings;

}  // namespace
