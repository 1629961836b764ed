#include "features/guild/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/Watcher.h"
#include "world/map/MapUtil.h"
#include "zhaojibangzhongUI.h"

namespace {

constexpr int32_t siege = 19;

// A button for the leaders of a guild, with which they call its members to the siege. It is visible during the siege.
class HHZhaoJiView : public zhaojibangzhongUI {
public:
    HHZhaoJiView() {
        clickHandler(then([] { SendEvent(Events::s_hanghuizhaoji, siege); }));
        follow(*this, ZhaoJiBangZhong).tell([this](bool on) { visible(on); });
    }

private:
    static bool ZhaoJiBangZhong() {
        constexpr int32_t deputy = 1;  // the leader has 0
        const Value &row = table("activity")[siege], &hours = row["open_time"];
        bool isAtCastle = MapUtil::here() == MAP_TOLVEK || MapUtil::here() == MAP_TOLVEK_B;
        bool isRunning =
            !row.isNull() && DateUtil::gongchen(row) && DateUtil::isOpenActivity(hours[0].i(), hours[1].i());
        bool isLeader = myself().familyId && session<UserData>().hcData.state <= deputy;
        return isAtCastle && isRunning && isLeader;
    }
};

const Registered<HHZhaoJiView> hHZhaoJiView;

}  // namespace
