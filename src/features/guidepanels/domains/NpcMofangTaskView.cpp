#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_gumumizhenUI.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/Color.h"
#include "session/events.h"
#include "session/messages.h"
#include "world/leaving.h"
#include "world/map/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/replication/events.h"

namespace {

constexpr const char* ways[] = {"未知", "北", "东", "南", "西"};

// Beside the maze: which way led on from this floor today. The player may also mark one that somebody has told him.
class NpcMofangTaskView : public renwuyindao_gumumizhenUI {
public:
    NpcMofangTaskView() {
        follow(*this, openLeft).tell([this](int32_t left) {
            left ? lab_time.fillIn(DateUtil::getPeriodTimes(left)) : lab_time.text("");
        });
        click(but_tuichu, [] { SendEvent(Events::bigactivity_exit); });
        click(num1, [this] {
            if (!isMarked()) return;
            int& mark = markOf(MapUtil::here());
            mark = (mark + 1) % static_cast<int>(std::size(ways));
            showFloor();
        });
        addEvent(Events::mofangtype, [this](int32_t entry) { entry_ = entry; });
        addEvent(Events::mafangmidata, [this](int32_t floor) {
            constexpr int marks[] = {2, 3, 4, 1};  // of the entries, in their order
            if (isMarked(floor)) markOf(floor) = marks[std::clamp(entry_, 0, 3)];
        });
        addEvent(Events::clearmofang, [this] {
            marks_.fill(0);
            showFloor();
        });
        addEvent(Events::player_jymonster, [this](const std::vector<EliteMonster>& bosses) {
            if (MapUtil::here() != MAP_MOFANGBOSS) return;
            bool isDown = !bosses.empty() && bosses[0].mstate > 0;
            lab_bosszt.text(language(isDown ? Texts::bossKilled : Texts::bossAppeared));
            lab_bosszt.color(isDown ? Color::RED : Color::ALIVE);
        });
    }
    void dataSource(const Value&) override { showFloor(); }

private:
    static int32_t openLeft() {
        const Value& hours = table("battle")[MAP_MOFANG];
        for (int64_t i = 0; i < std::ssize(hours["ready_time"].items()) && DateUtil::isToDayOpen(hours["open_day"]);
             ++i) {
            int32_t from = hours["ready_time"][i].i(), to = hours["close_time"][i].i();
            if (DateUtil::isOpenActivity(from, to)) return DateUtil::haveTimeNum(from, to);
        }
        return 0;
    }
    // The first scene is only the way in.
    static bool isMarked(int32_t floor = MapUtil::here()) { return floor % 10 > 0; }
    int& markOf(int32_t floor) { return marks_[static_cast<size_t>(floor % 10 - 1)]; }
    void showFloor() {
        bool isDepth = MapUtil::here() == MAP_MOFANGBOSS;
        constexpr int32_t floorNames = 215304;
        auto floor = static_cast<size_t>(MapUtil::here() % 10 - 1);
        lab_qu.text(isDepth ? MapUtil::getScene().s("name") : languageList(floorNames, floor));
        lab_sm.text(isDepth ? "首领" : "今日出口");
        lab_bosszt.text(isDepth || !isMarked() ? "" : ways[markOf(MapUtil::here())]);
        lab_bosszt.color(Color::ALIVE);
        num1.disabled(isDepth);
    }

    std::array<int, 9> marks_{};
    int entry_ = 0;  // where he went last
};

const Registered<NpcMofangTaskView> npcMofangTaskView;
const AtStake floors([] { return MapUtil::isMofang(); },
                     []() -> std::string {
                         return MapUtil::here() == MAP_MOFANG ? "" : "离开后要从第一层重新走起。确定离开吗？";
                     });

}  // namespace
