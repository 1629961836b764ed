#pragma once
#include "gamedata/TaskTrackItemVO.h"
#include "script/session.h"

#include <map>

// A task that comes back each day as often as its NPC allows.
struct LoopVo {
    int32_t npcid = 0, taskid = 0, state = 0;
    int32_t num = 0, maxNum = 0;  // times today, of how many
};

// The daily task: there is one at a time.
struct RichangVo {
    int32_t taskid = 0, state = 0;
    int32_t num = 0, buynum = 0;  // times today, and how many more were bought

    int32_t maxNum() const;
    int32_t havenum() const;  // that are left
};

// All tasks that the player has or can take: those of the server, and those that the client makes of what else there is
// to do today (see Goal). Whoever shows or follows them hears "taskupdate" with the task.
class TaskDataManager : public Owner {
public:
    using Tasks = std::vector<TaskTrackItemVO>;
    enum Id : int32_t {
        none = 1000000000,  // in the place of the main task, when all are done
        noRichang = 301000001,
        Task_tishi = 400000005,  // the first ids of their table only explain things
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
    // Nothing when there is none.
    const TaskTrackItemVO* getTruckTask() { return first(TaskTrackItemVO::T_truck); }
    std::optional<AutoRouteVO> mainRoute();  // where that leads
    bool leadsOn();                          // it has brought him behind a door, and goes on there
    bool lacksRoom();                        // the bag has none for its reward
    const TaskTrackItemVO* getRichangVo() { return first(TaskTrackItemVO::T_routine); }
    const TaskTrackItemVO* getTaskByID(int32_t id);
    // A quest that can be handed in there. What comes back each day goes through the NPC's own window.
    const TaskTrackItemVO* getTaskByNpcID(int32_t npc) const;
    int32_t getTaskid();  // of the main line
    static int32_t getTaskacceptLvl(int32_t id);
    static int32_t getTaskDelLvl(int32_t id);

    // The one way in which a task comes, changes or goes; its exeType says which.
    void updateTask(TaskTrackItemVO task);
    // The list of the server, whole. Only loops, bounties and goals have lists of their own, and keep theirs.
    void setTaskdata(const Tasks& tasks);
    // The list of one type, whole.
    void upDateTaskArr(int32_t type, Tasks tasks);
    // How many pieces of equipment the player wears, when that is what the main task asks for.
    struct Pieces {
        int32_t worn = 0, wanted = 0;
        bool operator==(const Pieces&) const = default;
    };
    std::optional<Pieces> wornPieces();
    void updateTaskOther();
    std::optional<RichangVo> richangVo;
    void returnrcVo(const RichangVo& daily);
    void returnRichang();              // one more was bought
    void RichangIdChange(int32_t id);  // for scripts

    int32_t nextAchievement = 0;  // the first whose reward isn't taken, by its place among all

    std::map<int32_t, LoopVo> loopDic;  // by their NPCs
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
