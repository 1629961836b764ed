#include "base/HtmlUtil.h"
#include "features/tasks/npc/TalkNpcVo.h"
#include "features/tasks/tracker/events.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "kit.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/TaskUtil.h"
#include "velm/Dialog.h"
#include "velm/UILabel.h"
#include "world/map/MapData.h"

namespace {

using Task = TaskTrackItemVO;

// The player's tasks, and in `sent` the numbers of the tasks that the client has reported as completed.
struct PackageTasks : Kit {
    static constexpr int32_t killGoblins = 100000004, killLeaders = 100000005;                  // main tasks
    static constexpr int32_t collectLeather = 600000001, taskB = 600000002, taskC = 600000003;  // others

    TaskDataManager& tasks = session<TaskDataManager>();
    std::string sent;

    PackageTasks() {
        myself().lvl = myself().faction = myself().gender = 1;
        tasks.addEvent(Events::s_task_complete,
                       [sent = &sent](int32_t task, std::optional<int32_t>) { *sent += std::to_string(task) + " "; });
    }
    // The server's message about a task: it was accepted, changed or deleted.
    void change(int32_t id, int32_t state, Task::Change change = Task::U_ADD, int32_t value = 0, int32_t total = 0) {
        tasks.updateTask({.tID = id, .tState = state, .value = value, .total = total, .exeType = change});
    }
    // Finds the rows of the tracker, with their height on the screen and their text.
    static void collect(const Node3D& node, std::vector<std::pair<double, std::string>>& rows) {
        auto* row = dynamic_cast<const View*>(&node);
        auto* track = row && row->visible() ? dynamic_cast<UILabel*>(row->getComp("lab_2")) : nullptr;
        if (track) rows.push_back({row->devicePlace(0, 0).y, removeHtml(track->text())});
        for (const auto& child : node.children()) collect(*child, rows);
    }
    // The texts of the tracker's rows from top to bottom, each followed by "|".
    std::string shown(const Node3D& tracker) {
        frame(4);
        std::vector<std::pair<double, std::string>> rows;
        collect(tracker, rows);
        std::sort(rows.begin(), rows.end());
        std::string texts;
        for (const auto& row : rows) texts += row.second + "|";
        return texts;
    }
};

// The tracker beside the scene lists the accepted tasks: the main task first, then completed ones, then the others.
TEST_F(PackageTasks, TheTrackerSaysWhatToDo) {
    change(killGoblins, Task::ACCEPTED, Task::U_ADD, 2);
    auto tracker = std::dynamic_pointer_cast<UIBase3D>(runScript("MobileTaskView"));
    screen.addChild(tracker);
    EXPECT_EQ(shown(*tracker), "击杀哥布林2/6|");  // "kill goblins"

    addRows("t_zhixian", R"({"600000002": {"name": "b", "track": {"exec": "b", "comp": "done"}},
                             "600000003": {"name": "c", "track": {"exec": "c"}}})");
    change(taskC, Task::ACCEPTED);
    change(taskB, Task::ACCEPTED);
    change(killGoblins, Task::ACCEPTED, Task::U_UPD, 3);
    EXPECT_EQ(shown(*tracker), "击杀哥布林3/6|b|c|");

    // One task is completed, and another one is accepted.
    change(taskC, Task::DELIVER, Task::U_UPD);
    change(collectLeather, Task::ACCEPTED, Task::U_ADD, 1, 5);
    EXPECT_EQ(shown(*tracker), "击杀哥布林3/6||从哥布林身上收集破皮带1/5再交给杂货商|b|")
        << "completed tasks stand before the others";
    change(killGoblins, Task::DELIVER, Task::U_UPD);
    seconds(.5);
    keepPicture("tracker");

    // Three tasks are deleted, and the next main task is accepted.
    change(taskB, Task::ACCEPTED, Task::U_DEL);
    change(taskC, Task::ACCEPTED, Task::U_DEL);
    change(killGoblins, Task::DELIVER, Task::U_DEL);
    EXPECT_EQ(shown(*tracker), "从哥布林身上收集破皮带1/5再交给杂货商|");
    change(killLeaders, Task::ACCEPTED, Task::U_ADD, 0, 4);
    EXPECT_EQ(shown(*tracker), "猎杀哥布林升级0/4|从哥布林身上收集破皮带1/5再交给杂货商|")
        << "the next main task is the first row again";
}

// A tap on the text of a task lets the player walk to its goal. A tap on the reward beside it only shows the reward.
TEST_F(PackageTasks, WhoLooksAtARewardIsntLedAway) {
    constexpr int32_t findNpc = 100000900;
    int walks = 0;
    tasks.addEvent(Events::player_automove, [count = &walks] { ++*count; });
    session<MapData>().currSceneId = MAP_VILLAGE;
    addRows("t_truck", R"({"100000900": {"name": "a", "track": {"exec": "找(10100,800500005,0,0)谈谈"},
                                         "award": {"goods": {"hero_item": [104000002], "hero_num": [1]}}}})");
    change(findNpc, Task::ACCEPTED);
    auto tracker = std::dynamic_pointer_cast<UIBase3D>(runScript("MobileTaskView"));
    screen.addChild(tracker);
    frame(4);
    auto& row = dynamic_cast<View&>(*tracker->getChildByName("main"));
    constexpr double toReward = 80;
    for (double x : {row.width() + toReward, 40.}) {
        DevicePoint place = row.devicePlace(x, 30);
        tap(place.x, place.y);
        EXPECT_EQ(walks, x < row.width());
    }
}

// The player talks to the NPC who rewards a completed task. Two taps report the task only once.
TEST_F(PackageTasks, AnNpcTakesThemIn) {
    constexpr int32_t talk = 100000002, elder = 800500003;
    session<ItemDataManager>().upDatebagLen(5);  // room for the reward
    UIopenManager::Open({"npc", 0, MenuParams::OPEN, TalkNpcVo::about({talk, Task::DELIVER}, elder)});
    frame(5);
    keepPicture("npc_talk");
    EXPECT_EQ(sent, "");
    for (int i = 0; i < 2; ++i) tap(*UIopenManager::getDiaog("npc"));
    EXPECT_EQ(sent, "100000002 ") << "the second tap doesn't send the command again";
}

}  // namespace
