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
constexpr int32_t notDone = -1, alreadyDone = -2047;

// Pieces of equipment that the character wears, with whichever of his classes, for at least this level.
int32_t worn(Role& role, int32_t level) {
    constexpr int32_t lastPart = 11;
    const Bag& bag = role.get<Bag>();
    int32_t count = 0;
    for (int32_t part = 1; part <= lastPart; ++part)
        count += any(role.record.funArr, [&](int32_t job) {
            const ItemRecord* piece = bag.inSlot(bag.placeOf(part, job));
            return piece && table("item")[piece->cid].i("lvl") >= level;
        });
    return count;
}

// What a task waits for: something that is done so many times, or that is so at last. Who has only to talk waits for
// nothing.
struct Goal {
    Deed deed{};
    int32_t what = 0;  // 0 is any
    int32_t times = 0;
    int32_t (*now)(Role& role, int32_t what) = nullptr;
    int32_t scene = 0;  // where it counts; 0 is anywhere
};

Goal goalOf(int32_t id) {
    const Value& row = Definitions::getTask(id)["execute"];
    if (const Value& kill = row["kill"][0]; !kill.isNull()) {
        int32_t what = kill.i("monster");  // or a scene, for all that lives there
        bool isScene = !table("scene")[what].isNull();
        return {Deed::Killed, isScene ? 0 : what, kill.i("amount"), nullptr, isScene ? what : 0};
    }
    if (int32_t item = row["use"][0].i()) return {Deed::Used, item, 1};
    if (int32_t level = row.i("levelup"))
        return {.times = level, .now = [](Role& role, int32_t) { return role.record.lvl; }};
    std::string other = row["other"][0].s("type");
    if (auto words = split(other, '_'); words.size() == 3 && words[0] == "equip")
        return {.what = Value(words[1]).i(), .times = Value(words[2]).i(), .now = worn};
    const Value& deed = row["deed"];
    constexpr std::pair<const char*, Deed> names[] = {{"gather", Deed::Gathered},
                                                      {"learn", Deed::Learned},
                                                      {"enter", Deed::Entered},
                                                      {"ask", Deed::Asked},
                                                      {"escort", Deed::Escorted}};
    for (auto [name, meant] : names)
        if (deed.s("type") == name) return {meant, deed.i("what"), deed.i("times", 1)};
    return {};
}

// Heroes are of the other gender. There is one of each class.
bool isForHero(Role& role, const Value& item) {
    int32_t job = item.i("job"), sex = item.i("sex");
    return role.get<Heroes>().isOpen(std::max(job - 1, 0)) && (!sex || sex != role.record.gender);
}

}  // namespace tasks

void reward(Role& role, const Value& task) {
    const Value& goods = task["award"]["goods"];
    Value counts = Period::scaled(goods["award_num"], task, role.server.day());
    Bag& bag = role.get<Bag>();
    for (int64_t i = 0; i < std::ssize(goods["award_item"].items()); ++i)
        if (int32_t item = goods["award_item"][i].i(); isFor(role, item)) bag.give(item, counts[i].i());
    for (int64_t i = 0; i < std::ssize(goods["hero_item"].items()); ++i)
        if (int32_t item = goods["hero_item"][i].i(); tasks::isForHero(role, table("item")[item]))
            bag.give(item, goods["hero_num"][i].i());
}

const Value& privilegeOf(const Role& role) { return table("VIP")["vip_month"][role.record.tequanLvl - 1]; }

Tasks::Tasks(Role& role) : role_(role) { open_[tasks::firstTask] = {tasks::Row::DELIVER}; }

std::vector<TaskState> Tasks::list() const {
    std::vector<TaskState> all;
    for (const auto& [id, task] : open_) all.push_back({id, task.state, task.value, tasks::goalOf(id).times});
    return all;
}

std::optional<TaskState> Tasks::ofType(int32_t type) const {
    for (const TaskState& task : list())
        if (task.id / 100000000 == type) return task;
    return {};
}

int32_t Tasks::dayOf(int32_t id) const { return valueIn(open_, id).day; }

void Tasks::tell(int32_t id, TaskPush::Change change) const {
    auto task = open_.find(id);
    if (task == open_.end()) role_.send(tasksChanged, TaskPush{change, id});
    else
        role_.send(tasksChanged, TaskPush{change, id, task->second.state, task->second.value, tasks::goalOf(id).times});
}

void Tasks::take(int32_t id) {
    const Value& row = Definitions::getTask(id);
    if (row.isNull()) throw Refused{tasks::notDone};
    Open& task = open_[id];
    if (task.state > tasks::Row::UNACCEPT) return;  // he has it already, and has done or paid some of it
    tasks::Goal goal = tasks::goalOf(id);
    // The main line doesn't make anybody do again what he has found out by himself: he may have nothing left for it.
    bool isDone = id / 100000000 == tasks::Row::T_truck && goal.deed == Deed::Asked && has(asked_, goal.what);
    task.day = role_.server.date();
    task.value = goal.now ? std::min(goal.now(role_, goal.what), goal.times) : isDone ? goal.times : 0;
    task.state = role_.record.lvl < row["accept"].i("min_level") ? tasks::Row::UNACCEPT
                 : task.value >= goal.times                      ? tasks::Row::DELIVER
                                                                 : tasks::Row::ACCEPTED;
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
    if (auto rules = OnTask::find(id / 100000000)) (*rules)(role_, id, true);
    giveUp(id);
    for (const Value& next : row["postcondition"].items()) take(next.i());
}

void Tasks::count(Deed deed, int32_t what, int32_t times) {
    if (deed == Deed::Asked && !has(asked_, what)) asked_.push_back(what);
    for (auto& [id, task] : open_) {
        if (task.state == tasks::Row::UNACCEPT && role_.record.lvl >= Definitions::getTask(id)["accept"].i("min_level"))
            return take(id);
        if (task.state != tasks::Row::ACCEPTED) continue;
        tasks::Goal goal = tasks::goalOf(id);
        if (goal.now) update(id, task, goal.now(role_, goal.what));
        else if (goal.deed == shared(deed) && (!goal.what || goal.what == what) &&
                 (!goal.scene || goal.scene == role_.record.sceneId))
            update(id, task, task.value + times);
    }
}

void Tasks::update(int32_t id, Open& task, int32_t value) {
    int32_t most = tasks::goalOf(id).times;
    value = std::min(value, most);
    if (task.value == value) return;
    task.value = value;
    if (value == most) task.state = tasks::Row::DELIVER;
    tell(id, TaskPush::Update);
}

namespace tasks {

const OnCommand all(listTasks, [](Role& role) { return role.get<Tasks>().list(); });
const OnCommand accept(Events::s_accpet, [](Role& role, int32_t id) {
    auto rules = OnTask::find(id / 100000000);
    if (!rules) throw Refused{notDone};
    (*rules)(role, id, false);
    role.get<Tasks>().take(id);
});
const OnCommand giveUp(Events::S_quitPrestigeTask, [](Role& role, int32_t id) {
    if (!OnTask::find(id / 100000000)) throw Refused{notDone};  // nobody could take it again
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
