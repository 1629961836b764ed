#pragma once
#include "base/Rows.h"
#include "Deeds.h"
#include "features/tasks/messages.h"
#include "session/messages.h"

#include <optional>

namespace demo {

// What a character has to do, by the rows of the tables of tasks.
class Tasks {
public:
    static constexpr const char* saved = "tasks";
    explicit Tasks(Role& role);
    template <class S> void body(S& s) { s(open_, asked_); }

    std::vector<TaskState> list() const;
    // The first of a type that he has.
    std::optional<TaskState> ofType(int32_t type) const;
    int32_t dayOf(int32_t id) const;  // on which he has taken it: it counts for that one
    void take(int32_t id);
    void giveUp(int32_t id);
    void finish(int32_t id);  // whatever is left to do
    // Gives the reward, and the tasks that follow. Throws Refused when it can't be handed in.
    void handIn(int32_t id);
    // Something that one of them may wait for.
    void count(Deed deed, int32_t what, int32_t times);

private:
    struct Open {
        int32_t state = 0, value = 0, day = 0;
    };
    void update(int32_t id, Open& task, int32_t value);
    void tell(int32_t id, TaskPush::Change change) const;

    Role& role_;
    std::map<int32_t, Open> open_;
    std::vector<int32_t> asked_;  // commands that he has ever used
};

// What this task brings. What the bag has no room for comes by letter.
void reward(Role& role, const Value& task);

// What the player's privilege allows him with those that come back each day.
const Value& privilegeOf(const Role& role);
// His own VIP level, or the one that he tries.
int32_t vipOf(const Role& role);

// The rules of a type of tasks that the player takes himself. They hear when one is taken, and may refuse it, and when
// one was handed in.
struct OnTask : Rows<OnTask, int32_t, void (*)(Role& role, int32_t id, bool isDone)> {
    using Rows::Rows;
};

}  // namespace demo
