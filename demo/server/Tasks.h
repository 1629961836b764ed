#pragma once
#include "base/Rows.h"
#include "Deeds.h"
#include "features/tasks/messages.h"
#include "session/messages.h"

#include <optional>

namespace demo {

// The tasks that a character has accepted. Each task is a row of the tables of tasks.
class Tasks {
public:
    static constexpr const char* saved = "tasks";
    explicit Tasks(Role& role);
    template <class S> void body(S& s) { s(open_, asked_); }

    std::vector<TaskState> list() const;
    // The first accepted task of a type. Nothing if there is none.
    std::optional<TaskState> ofType(int32_t type) const;
    int32_t dayOf(int32_t id) const;  // the day on which he has accepted the task. A daily task counts for this day
    void take(int32_t id);
    void giveUp(int32_t id);
    void finish(int32_t id);  // marks the task as done, also if something is left to do
    // Gives the player the reward of a finished task and the tasks that follow it. Throws Refused{} if it isn't
    // finished.
    void handIn(int32_t id);
    // Counts a deed of the player for all tasks that ask for it.
    void count(Deed deed, int32_t what, int32_t times);

private:
    struct Open {
        int32_t state = 0, value = 0, day = 0;
    };
    void update(int32_t id, Open& task, int32_t value);
    void tell(int32_t id, TaskPush::Change change) const;

    Role& role_;
    std::map<int32_t, Open> open_;
    std::vector<int32_t> asked_;  // commands that he has used at any time. Some tasks ask for them
};

// Gives the player the reward of a task. If his bag is full, it is sent by mail.
void reward(Role& role, const Value& task);

// The row of the player's privilege in the table. Its columns say what it allows him, for example to finish daily tasks
// at once.
const Value& privilegeOf(const Role& role);
// The player's VIP level. While he tries out a higher one, this is the higher one.
int32_t vipOf(const Role& role);

// Rules for a type of tasks, such as the daily ones. The function is called when the player accepts a task, and may
// throw Refused{}. It is called again with `isDone` when he has handed the task in.
struct OnTask : Rows<OnTask, int32_t, void (*)(Role& role, int32_t id, bool isDone)> {
    using Rows::Rows;
};

}  // namespace demo
