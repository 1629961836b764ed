// Tasks: accepting them, counting what they ask for, and handing them in for a reward.
#include "Tasks.h"
#include "features/tasks/messages.h"
#include "features/tasks/tracker/events.h"
#include "session/messages.h"

#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "base/text.h"
#include "gamedata/Period.h"
#include "gamedata/TaskTrackItemVO.h"
#include "Heroes.h"
#include "OnCommand.h"
#include "Server.h"

namespace demo {

namespace tasks {

using Row = TaskTrackItemVO;

constexpr int32_t firstTask = 100000001;
constexpr int32_t notDone = -1, alreadyDone = -2047;  // the texts of refusals

// The type of a task is the first digit of its number.
int32_t typeOf(int32_t id) { return id / 100'000'000; }

// Counts the parts of his body on which the player wears equipment of at least this level. He can have several classes,
// and wears other equipment with each of them: a part counts if this is true with any class.
int32_t countWorn(Role& role, int32_t level) {
    constexpr int32_t lastPart = 11;
    const Bag& bag = role.get<Bag>();
    int32_t count = 0;
    for (int32_t part = 1; part <= lastPart; ++part) {
        bool isWorn = any(role.record.funArr, [&](int32_t job) {
            const ItemRecord* piece = bag.inSlot(bag.placeOf(part, job));
            return piece && table("item")[piece->cid].i("lvl") >= level;
        });
        if (isWorn) ++count;
    }
    return count;
}

// The goal of a task. The player either has to do something (`deed`) a number of times, or a value such as his level
// has to reach the number `times`; then `currentValue` returns this value. A task for which he only has to talk to
// somebody has an empty goal.
struct Goal {
    Deed deed{};
    int32_t what = 0;  // such as the monster or the item; 0 for any
    int32_t times = 0;
    int32_t (*currentValue)(Role& role, int32_t what) = nullptr;
    int32_t scene = 0;  // where the deed has to be done; 0 for everywhere
};

int32_t levelOf(Role& role, int32_t) { return role.record.lvl; }

// Reads the goal of a task from its row. There is a column for each kind of goal, and only one of them is filled.
Goal goalOf(int32_t id) {
    const Value& row = Definitions::getTask(id)["execute"];
    if (const Value& kill = row["kill"][0]; !kill.isNull()) {
        int32_t target = kill.i("monster"), times = kill.i("amount");
        bool isScene = !table("scene")[target].isNull();  // any monster of this scene
        if (isScene) return {.deed = Deed::Killed, .times = times, .scene = target};
        return {.deed = Deed::Killed, .what = target, .times = times};
    }
    if (int32_t item = row["use"][0].i()) return {Deed::Used, item, 1};
    if (int32_t level = row.i("levelup")) return {.times = level, .currentValue = levelOf};
    std::string type = row["other"][0].s("type");  // such as equip_60_4: four pieces of level 60
    auto words = split(type, '_');
    if (words.size() == 3 && words[0] == "equip")
        return {.what = Value(words[1]).i(), .times = Value(words[2]).i(), .currentValue = countWorn};
    constexpr std::pair<const char*, Deed> deeds[] = {{"gather", Deed::Gathered},
                                                      {"learn", Deed::Learned},
                                                      {"enter", Deed::Entered},
                                                      {"ask", Deed::Asked},
                                                      {"escort", Deed::Escorted}};
    const Value& wanted = row["deed"];
    for (auto [name, deed] : deeds)
        if (wanted.s("type") == name) return {deed, wanted.i("what"), wanted.i("times", 1)};
    return {};
}

// Whether one of the player's heroes can wear the item. He can have one hero of each class, and all of them have the
// other gender than the player.
bool isForHero(Role& role, const Value& item) {
    int32_t job = item.i("job"), gender = item.i("sex");  // 0 for all
    bool isGender = !gender || gender != role.record.gender;
    return role.get<Heroes>().isOpen(std::max(job - 1, 0)) && isGender;
}

}  // namespace tasks

// Gives the reward of a task: the items for the player's classes, and those for his heroes.
void reward(Role& role, const Value& task) {
    const Value& goods = task["award"]["goods"];
    const Value &items = goods["award_item"], &heroItems = goods["hero_item"];
    Value counts = Period::scaled(goods["award_num"], task, role.server.day());
    Bag& bag = role.get<Bag>();
    for (int64_t i = 0; i < std::ssize(items.items()); ++i) {
        int32_t item = items[i].i();
        if (isFor(role, item)) bag.give(item, counts[i].i());
    }
    for (int64_t i = 0; i < std::ssize(heroItems.items()); ++i) {
        int32_t item = heroItems[i].i();
        if (tasks::isForHero(role, table("item")[item])) bag.give(item, goods["hero_num"][i].i());
    }
}

const Value& privilegeOf(const Role& role) { return table("VIP")["vip_month"][role.record.tequanLvl - 1]; }

Tasks::Tasks(Role& role) : role_(role) { open_[tasks::firstTask] = {tasks::Row::DELIVER}; }

std::vector<TaskState> Tasks::list() const {
    std::vector<TaskState> tasks;
    for (const auto& [id, task] : open_) tasks.push_back({id, task.state, task.value, tasks::goalOf(id).times});
    return tasks;
}

std::optional<TaskState> Tasks::ofType(int32_t type) const {
    for (const TaskState& task : list())
        if (tasks::typeOf(task.id) == type) return task;
    return {};
}

int32_t Tasks::dayOf(int32_t id) const { return valueIn(open_, id).day; }

// Tells the client that a task was added, changed or deleted.
void Tasks::tell(int32_t id, TaskPush::Change change) const {
    TaskPush push{change, id};
    if (auto task = findIn(open_, id)) push = {change, id, task->state, task->value, tasks::goalOf(id).times};
    role_.send(tasksChanged, push);
}

// Gives the player a task, or begins a task that he already has, but for which his level was too low until now.
void Tasks::take(int32_t id) {
    const Value& row = Definitions::getTask(id);
    if (row.isNull()) throw Refused{tasks::notDone};
    Open& task = open_[id];
    bool isTaken = task.state > tasks::Row::UNACCEPT;
    if (isTaken) return;
    tasks::Goal goal = tasks::goalOf(id);
    // A task can require that the player uses a feature, which is noticed by the command that his client sends. If he
    // has already used the feature, a main task is done at once, because he may have no items left to use it again.
    bool isMainTask = tasks::typeOf(id) == tasks::Row::T_truck;
    bool isDone = isMainTask && goal.deed == Deed::Asked && has(asked_, goal.what);
    task.day = role_.server.date();
    task.value = isDone ? goal.times : 0;
    if (goal.currentValue) task.value = std::min(goal.currentValue(role_, goal.what), goal.times);
    bool hasLevel = role_.record.lvl >= row["accept"].i("min_level");
    if (!hasLevel) task.state = tasks::Row::UNACCEPT;
    else task.state = task.value >= goal.times ? tasks::Row::DELIVER : tasks::Row::ACCEPTED;
    tell(id, TaskPush::Add);
}

void Tasks::giveUp(int32_t id) {
    if (open_.erase(id)) tell(id, TaskPush::Delete);
}

void Tasks::finish(int32_t id) {
    if (auto task = open_.find(id); task != open_.end()) update(id, task->second, tasks::goalOf(id).times);
}

void Tasks::handIn(int32_t id) {
    auto task = open_.find(id);
    if (task == open_.end() || task->second.state != tasks::Row::DELIVER) throw Refused{tasks::notDone};
    const Value& row = Definitions::getTask(id);
    reward(role_, row);
    if (auto rules = OnTask::find(tasks::typeOf(id))) (*rules)(role_, id, true);
    giveUp(id);
    for (const Value& next : row["postcondition"].items()) take(next.i());
}

// Adds a deed of the player to the progress of all tasks that require it. Also begins a task if the player has just
// reached the level for it.
void Tasks::count(Deed deed, int32_t what, int32_t times) {
    if (deed == Deed::Asked && !has(asked_, what)) asked_.push_back(what);
    for (auto& [id, task] : open_) {
        bool hasLevel = role_.record.lvl >= Definitions::getTask(id)["accept"].i("min_level");
        bool canBegin = task.state == tasks::Row::UNACCEPT && hasLevel;
        if (canBegin) return take(id);  // at most one task begins with each deed
        if (task.state != tasks::Row::ACCEPTED) continue;
        tasks::Goal goal = tasks::goalOf(id);
        bool isDeed = goal.deed == shared(deed);  // shared() also counts monsters that the player's team has killed
        bool isWhat = !goal.what || goal.what == what;
        bool isWhere = !goal.scene || goal.scene == role_.record.sceneId;
        if (goal.currentValue) update(id, task, goal.currentValue(role_, goal.what));
        else if (isDeed && isWhat && isWhere) update(id, task, task.value + times);
    }
}

// Sets the progress of a task. The task is done when the progress has reached the number that its goal requires.
void Tasks::update(int32_t id, Open& task, int32_t value) {
    int32_t wanted = tasks::goalOf(id).times;
    value = std::min(value, wanted);
    if (task.value == value) return;
    task.value = value;
    if (value == wanted) task.state = tasks::Row::DELIVER;
    tell(id, TaskPush::Update);
}

namespace tasks {

const OnCommand all(listTasks, [](Role& role) { return role.get<Tasks>().list(); });
const OnCommand accept(Events::s_accpet, [](Role& role, int32_t id) {
    auto rules = OnTask::find(typeOf(id));
    if (!rules) throw Refused{notDone};
    (*rules)(role, id, false);
    role.get<Tasks>().take(id);
});
const OnCommand giveUp(Events::S_quitPrestigeTask, [](Role& role, int32_t id) {
    bool canBeTakenAgain = OnTask::find(typeOf(id));
    if (!canBeTakenAgain) throw Refused{notDone};
    for (const TaskState& task : role.get<Tasks>().list())
        if (task.id == id && task.state == Row::DELIVER) throw Refused{alreadyDone};
    role.get<Tasks>().giveUp(id);
});
const OnCommand handIn(handInTask, [](Role& role, int32_t id, int32_t) {
    role.get<Tasks>().handIn(id);
    return id;
});

const OnDeed counted([](Role& role, Deed deed, int32_t what, int32_t times) {
    role.get<Tasks>().count(deed, what, times);
});

}  // namespace tasks

}  // namespace demo
