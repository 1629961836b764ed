#pragma once
#include "gamedata/TaskTrackItemVO.h"
#include "script/session.h"

#include <map>

// The task of an NPC that the player can do several times a day.
struct LoopVo {
    int32_t npcid = 0, taskid = 0, state = 0;
    int32_t num = 0, maxNum = 0;  // how often the player has done it today, and may do it
};

// The daily task. The player gets one after the other.
struct RichangVo {
    int32_t taskid = 0, state = 0;
    int32_t num = 0, buynum = 0;  // how many the player has done today, and how many additional ones he has bought

    int32_t maxNum() const;   // including all that can be bought
    int32_t havenum() const;  // how many are left today
};

// All tasks that the player has or can accept: those of the server, and the daily goals that the client shows as tasks
// (see Goal). The event "taskupdate" reports each change of a task.
class TaskDataManager : public Owner {
public:
    using Tasks = std::vector<TaskTrackItemVO>;
    enum Id : int32_t {
        none = 1000000000,  // getTaskid() when the player has done all main tasks
        noRichang = 301000001,
        Task_tishi = 400000005,  // smaller ids in the table of the side tasks are only explanations
        Task_zhuanzhi = 400000120,
        birnalid = 400000130,
        Task_lunHui = 400000140,
        Task_CangBaotu = 500000102,
        Task_FuBen = 900000001,
        Task_TaFang,
        Task_MeiRi,
        guangHuiId,
        Task_xuans,
        Task_Boss,
        Vip_Task,
        Task_skill,
        Task_tupo,
        Escorting = 999999995,
        Climbing = 999999998
    };

    Tasks& getTaskType(int32_t type) { return TaskDic[type]; }
    const std::map<int32_t, Tasks>& all() const { return TaskDic; }
    // The main task. Null when the player has done all of them.
    const TaskTrackItemVO* getTruckTask() { return first(TaskTrackItemVO::T_truck); }
    std::optional<AutoRouteVO> mainRoute();  // the way to the goal of the main task
    // Whether the main task goes on inside the closed place in which the player is, such as a dungeon.
    bool leadsOn();
    // Whether the main task is done, but the bag is too full for its reward.
    bool lacksRoom();
    // The daily task. Null when there is none.
    const TaskTrackItemVO* getRichangVo() { return first(TaskTrackItemVO::T_routine); }
    const TaskTrackItemVO* getTaskByID(int32_t id);
    // The main or side task that the player can hand in at this NPC, or null. Tasks that are repeated every day are
    // handed in in the NPC's own window.
    const TaskTrackItemVO* getTaskByNpcID(int32_t npc) const;
    int32_t getTaskid();  // the id of the main task
    // The lowest and the highest level at which a task can be accepted.
    static int32_t getTaskacceptLvl(int32_t id);
    static int32_t getTaskDelLvl(int32_t id);

    // Adds, changes or removes a task, as its `exeType` says. All changes of single tasks go through this function.
    void updateTask(TaskTrackItemVO task);
    // Replaces the tasks by the list from the server. Types that aren't in this list, such as loops and goals, stay:
    // they are set by other functions.
    void setTaskdata(const Tasks& tasks);
    // Replaces all tasks of one type.
    void upDateTaskArr(int32_t type, Tasks tasks);
    // The progress of a main task that asks the player to wear pieces of equipment.
    struct Pieces {
        int32_t worn = 0, wanted = 0;
        bool operator==(const Pieces&) const = default;
    };
    std::optional<Pieces> wornPieces();  // nothing when the main task asks for something else
    void updateTaskOther();              // reports that progress, after the player has changed his equipment

    std::optional<RichangVo> richangVo;  // nothing until the server has sent it
    void returnrcVo(const RichangVo& daily);
    void returnRichang();              // the player has bought an additional daily task
    void RichangIdChange(int32_t id);  // for scripts

    int32_t nextAchievement = 0;  // the index of the first achievement whose reward the player hasn't taken

    std::map<int32_t, LoopVo> loopDic;  // by the id of their NPC
    void addLoopVo(LoopVo loop);
    const TaskTrackItemVO* getLoopItemVo(int32_t npc);
    static int32_t getLoopMaxnumByNpc(int32_t npc);

private:
    const TaskTrackItemVO* first(int32_t type);
    void add(const TaskTrackItemVO& task);
    void update(const TaskTrackItemVO& task);
    void countDaily(TaskTrackItemVO& task) const;
    void countLoop(TaskTrackItemVO& task);

    std::map<int32_t, Tasks> TaskDic;  // by type
};
