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

// The marks for the exits of a floor: unknown, north, east, south, west.
constexpr const char* directions[] = {"未知", "北", "东", "南", "西"};

// The panel at the left edge of the screen in the maze (古墓迷阵). On each floor one exit leads on, and it is another
// one each day. The panel remembers the exits that the player has found today. He can also mark an exit of which
// another player has told him.
class NpcMofangTaskView : public renwuyindao_gumumizhenUI {
public:
    // Shows how long the maze stays open, and remembers which exit of each floor leads on.
    NpcMofangTaskView() {
        follow(*this, secondsOpen).tell([this](int32_t secondsLeft) {
            if (secondsLeft) timeLabel.fillIn(DateUtil::getPeriodTimes(secondsLeft));
            else timeLabel.text("");
        });
        click(leaveButton, [] { SendEvent(Events::bigactivity_exit); });
        click(markButton, &NpcMofangTaskView::changeMark);
        // The player has taken an exit. If this exit leads on, the event mafangmidata follows when he is on the next
        // floor.
        addEvent(Events::mofangtype, [this](int32_t exit) { lastExit_ = exit; });
        addEvent(Events::mafangmidata, &NpcMofangTaskView::markFoundExit);
        // Each day another exit leads on, so yesterday's marks are removed.
        addEvent(Events::clearmofang, [this] {
            marks_.fill(0);
            showFloor();
        });
        addEvent(Events::player_jymonster, &NpcMofangTaskView::showBoss);
    }
    void dataSource(const Value&) override { showFloor(); }

private:
    // For how many seconds the maze stays open; 0 if it is closed.
    static int32_t secondsOpen() {
        const Value& rules = table("battle")[MAP_MOFANG];
        if (!DateUtil::isToDayOpen(rules["open_day"])) return 0;
        const Value &begins = rules["ready_time"], &ends = rules["close_time"];
        for (int64_t i = 0; i < std::ssize(begins.items()); ++i) {
            int32_t begin = begins[i].i(), end = ends[i].i();
            if (DateUtil::isOpenActivity(begin, end)) return DateUtil::haveTimeNum(begin, end);
        }
        return 0;
    }
    // Whether the exits of a scene can be marked. The last digit of the scene's id is the number of the floor. Floor 0
    // is the entrance, which has no mark.
    static bool hasMark(int32_t scene = MapUtil::here()) { return scene % 10 > 0; }
    int& markOf(int32_t scene) { return marks_[static_cast<size_t>(scene % 10 - 1)]; }
    // Sets the mark of this floor to the next direction.
    void changeMark() {
        if (!hasMark()) return;
        int& mark = markOf(MapUtil::here());
        mark = (mark + 1) % static_cast<int>(std::size(directions));
        showFloor();
    }
    // Called when the player has come from `floor` to a higher one: the exit that he has taken was right.
    void markFoundExit(int32_t floor) {
        constexpr int marksOfExits[] = {2, 3, 4, 1};  // for each exit its index in `directions`
        if (hasMark(floor)) markOf(floor) = marksOfExits[std::clamp(lastExit_, 0, 3)];
    }
    void showFloor() {
        constexpr int32_t floorNames = 215304;
        bool hasBoss = MapUtil::here() == MAP_MOFANGBOSS;
        auto floor = static_cast<size_t>(MapUtil::here() % 10 - 1);
        floorLabel.text(hasBoss ? MapUtil::getScene().s("name") : languageList(floorNames, floor));
        hintLabel.text(hasBoss ? "首领" : "今日出口");
        stateLabel.text(hasBoss || !hasMark() ? "" : directions[markOf(MapUtil::here())]);
        stateLabel.color(Color::ALIVE);
        markButton.disabled(hasBoss);
    }
    void showBoss(const std::vector<EliteMonster>& bosses) {
        if (MapUtil::here() != MAP_MOFANGBOSS) return;
        bool isDead = !bosses.empty() && bosses[0].mstate > 0;
        stateLabel.text(language(isDead ? Texts::bossKilled : Texts::bossAppeared));
        stateLabel.color(isDead ? Color::RED : Color::ALIVE);
    }

    std::array<int, 9> marks_{};  // an index in `directions` for each floor
    int lastExit_ = 0;            // the exit that the player has taken last
};

const Registered<NpcMofangTaskView> npcMofangTaskView;
// The player is asked for confirmation before he leaves the maze, because the next time he begins at the first floor
// again.
const AtStake floors([] { return MapUtil::isMofang(); },
                     []() -> std::string {
                         return MapUtil::here() == MAP_MOFANG ? "" : "离开后要从第一层重新走起。确定离开吗？";
                     });

}  // namespace
